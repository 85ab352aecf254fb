// A fighter who hides in the shadows: dark violet, with waves of light that run down.
void main() {
    vec4 color = texture2D(u_texture, v_uv) * v_color;
    float grey = dot(color.rgb, vec3(0.3, 0.59, 0.11));
    float wave = smoothstep(0.75, 1.0, sin(v_uv.y * 40.0 + YY_SinTime.x * 3.0));
    vec3 shadow = mix(vec3(0.1, 0.05, 0.24) * color.a, vec3(0.72, 0.6, 1.0) * color.a, grey * 0.8 + wave * 0.2);
    gl_FragColor = vec4(shadow, color.a);
}
