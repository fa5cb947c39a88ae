// Light along a line: a white core in a coloured glow. For bands: lightning, lasers, threads of power.
blend add
light off
sides both
value colour _Color 0.35 0.6 1 1
value number _Glow 3

[surface]
void paint(inout Surface s) {
    float across = 1.0 - abs(s.uv.y * 2.0 - 1.0);
    float core = smoothstep(0.62, 0.85, across);
    s.colour *= mix(_Color.rgb * across * across, vec3(1.5), core) * _Glow;
    s.alpha *= _Color.a;
}
