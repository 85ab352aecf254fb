// The guide's darkness, with a lit place in it. The uniforms stand before this text; all lengths are pixels.
void main() {
    vec2 away = abs(gl_FragCoord.xy - vec2(gui_x, gui_y)) / vec2(gui_wide, gui_height);
    float darkness = smoothstep(0.9, 1.5, pow(pow(away.x, 4.0) + pow(away.y, 4.0), 0.25));
    gl_FragColor = vec4(0.0, 0.0, 0.0, darkness * gui_opacity / 255.0);
}
