// A band of light that sweeps over the picture. The frame lies at "frame" (x, y, width, height) in its texture.
uniform vec4 frame;
uniform float sweep;

void main() {
    vec4 color = texture2D(u_texture, v_uv) * v_color;
    vec2 inFrame = (v_uv - frame.xy) / frame.zw;
    float band = 1.0 - smoothstep(0.0, 0.3, abs(inFrame.x + inFrame.y - sweep));
    gl_FragColor = vec4(mix(color.rgb, vec3(color.a), band * 0.8), color.a);
}
