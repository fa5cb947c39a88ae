// Puffs of dust and smoke: round, in the light of the sky and the sun, and torn apart as they fade.
blend alpha
light off
value colour _Color 1 1 1 1
value texture _Noise noise
value number _Glow 0                    // light from within, where it is dense
value colour _GlowColor 1 0.4 0.15 1

[points]
// The ground doesn't cut off what lies on it.
void shape(inout Point p) { p.place += towardsCamera(p.place) * 0.5; }

[surface]
void paint(inout Surface s) {
    vec2 at = s.uv * 2.0 - 1.0;
    // Each puff has a place of its own in the noise, which drifts as it fades.
    vec2 from = at * 0.38 + s.objectPlace.xz * 0.37 + s.normal.xz * 0.5 + s.paint.rg * 3.0 + s.alpha * 0.1;
    vec4 noise = texture(_Noise, from) - 0.47;
    float billow = noise.r + 0.5 * noise.g;
    float dense = 1.0 - length(at) * (1.2 + billow * 2.2);
    if (dense <= 0.0) discard;

    // As if it were a heap of balls.
    vec3 side = normalize(cross(vec3(0, 1, 0), s.toCamera)), up = cross(s.toCamera, side);
    vec2 lean = at * 0.8 + noise.ba * 2.2;
    vec3 normal = normalize(-side * lean.x + up * lean.y + s.toCamera * 0.7);
    float sun = clamp(dot(normal, sunDirection.xyz) * 0.5 + 0.5, 0.0, 1.0);
    vec3 light = ambientLight.rgb * (0.9 + 0.3 * normal.y) + sunColour.rgb * sun * 0.5;

    float torn = smoothstep(0.0, 0.4, dense + billow * 0.8 - (1.0 - s.alpha) * 0.8);
    s.glow = _GlowColor.rgb * _Glow * s.alpha * s.alpha * dense;
    s.colour *= _Color.rgb * light;
    s.alpha = torn * min(s.alpha * 1.6, 0.85) * _Color.a;
}
