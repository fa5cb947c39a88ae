// A shaft of light or a halo: strongest at its foot and in its middle, gone at the edges.
blend add
light off
sides both
value colour _Color 1 0.85 0.6 1
value number _Glow 0.5
value texture _Dust noise

[surface]
void paint(inout Surface s) {
    float across = 1.0 - abs(s.uv.x * 2.0 - 1.0);
    float along = 1.0 - s.uv.y;
    float dust = 0.7 + 0.6 * texture(_Dust, s.place.xz * 0.07 + vec2(0.01, 0.02) * seconds).r;
    s.colour = _Color.rgb * _Glow * dust;
    s.alpha = _Color.a * smoothstep(0.0, 1.0, across) * along * along * smoothstep(0.0, 0.05, s.uv.y);
}
