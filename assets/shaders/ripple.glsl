// Rings on water, on a level square. The higher _Cutoff, the less is left of them.
blend alpha
light off
sides both
value colour _Color 0.86 0.95 1 0.85
same _Color _BloodColor
value number _Cutoff 0
value texture _Gaps noise

[points]
// Above the waves.
void shape(inout Point p) { p.place += towardsCamera(p.place) * 0.1; }

[surface]
void paint(inout Surface s) {
    float far = length(s.uv * 2.0 - 1.0);
    float ring = smoothstep(0.075, 0.0, abs(far - 0.9)) + 0.4 * smoothstep(0.06, 0.0, abs(far - 0.62));
    float order = smoothstep(0.25, 0.75, texture(_Gaps, s.place.xz * 0.3).g);
    s.colour = _Color.rgb * (ambientLight.rgb + 0.35 * sunColour.rgb);
    s.alpha = _Color.a * ring * smoothstep(0.0, 0.4, 1.0 - _Cutoff - order * 0.4);
}
