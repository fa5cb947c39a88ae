// Steel that takes up power: its edges begin to shine, then all of it.
value colour _Color 1 1 1 1
value number _Shine 0.6
value number _Roughness 0.35
value number _Glow 5                    // 5 at rest, some 40 when it holds all that it can
value colour _GlowColor 0.5 0.8 1 1

[surface]
void paint(inout Surface s) {
    float power = max(_Glow - 5.0, 0.0) / 35.0;
    float rim = 1.0 - abs(dot(s.normal, s.toCamera));
    s.colour = s.paint.rgb * _Color.rgb;
    s.glow = _GlowColor.rgb * (0.06 * rim + power * (0.5 + 1.5 * power + 2.0 * rim));
    s.shine = _Shine;
    s.roughness = _Roughness;
}
