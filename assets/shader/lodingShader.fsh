// The title picture comes alive: sunbeams wander, motes rise from the meadow, and now and then a gleam crosses the logo.
// It covers the whole screen, so it keeps to four look-ups and has no branch and no sine.
uniform sampler2D p_shaderPosTextrue;  // where each of the three happens, in red, green and blue
uniform sampler2D p_noise_lightning;   // soft patches
uniform sampler2D p_noise_fire;        // the motes

// Where the picture and those three lie in their textures: x, y, width, height.
uniform vec4 p_textrue_pos1;
uniform vec4 p_shadertextrue_pos2;
uniform vec4 p_noiselightning_pos3;
uniform vec4 p_fire_pos4;

uniform float phase;  // from 0 to 1 in two minutes; whole multiples of it go round without a jump

const vec2 kSun = vec2(0.2, 0.37);
const vec2 kAspect = vec2(1.775, 1.0);
const vec3 kSunlight = vec3(1.0, 0.86, 0.58);

// A little inside the frame, whose neighbours in the sheet must not show.
vec2 inFrame(vec4 frame, vec2 share) {
    return frame.xy + frame.zw * (0.005 + 0.99 * share);
}

// From 1 to 0 and back, once for each whole number.
vec2 swing(vec2 x) {
    return abs(fract(x) * 2.0 - 1.0);
}

void main() {
    vec4 color = texture2D(u_texture, v_uv);
    vec2 at = (v_uv - p_textrue_pos1.xy) / p_textrue_pos1.zw;
    vec3 places = texture2D(p_shaderPosTextrue, inFrame(p_shadertextrue_pos2, at)).rgb;

    vec2 fromSun = normalize((at - kSun) * kAspect + 0.0001);
    float beam = texture2D(p_noise_lightning, inFrame(p_noiselightning_pos3, swing(fromSun * 0.3 + phase * vec2(2.0, 1.0)))).r;

    vec2 breeze = swing(at.yx * 1.5 + phase * vec2(12.0, 9.0));
    breeze *= breeze * (3.0 - 2.0 * breeze);
    vec2 drift = at * kAspect * 1.5 + breeze * 0.06 + phase * vec2(-3.0, 7.0);
    vec3 mote = texture2D(p_noise_fire, inFrame(p_fire_pos4, fract(drift))).rgb;

    float sweep = fract(phase * 20.0) * 2.0;
    float gleam = max(1.0 - abs(at.x + at.y * 0.25 - sweep) * 28.0, 0.0) * smoothstep(0.55, 0.8, min(color.r, color.g * 1.3));

    vec3 light = kSunlight * beam * places.r * 0.4 + mote * places.g * (0.6 + 0.4 * breeze.y) + gleam * places.b * 0.85;
    gl_FragColor = vec4(color.rgb + light * (1.0 - color.rgb), color.a) * v_color;
}
