// A mark on the ground, drawn as a flat particle: a ragged blot with drops around it.
blend alpha
light off
value colour _Color 1 1 1 1
value texture _Noise noise

[points]
// Above the ground that it lies on.
void shape(inout Point p) { p.place += towardsCamera(p.place) * 0.08; }

[surface]
void paint(inout Surface s) {
    vec2 at = s.uv * 2.0 - 1.0;
    vec4 noise = texture(_Noise, at * 0.3 + s.place.xz * 0.07);
    float edge = 0.62 + (noise.r - 0.47) * 1.8 - length(at);
    float drops = smoothstep(0.62, 0.68, texture(_Noise, at * 0.9 + s.place.zx * 0.11).g) * step(length(at), 0.95);
    float blot = max(smoothstep(0.0, 0.06, edge), drops);
    if (blot <= 0.0) discard;
    vec3 light = ambientLight.rgb + 0.4 * sunColour.rgb;
    s.colour *= _Color.rgb * light * (0.8 + 0.6 * smoothstep(0.0, 0.2, edge));
    s.alpha *= blot * _Color.a;
}
