// A round glow about a thing, on a sphere: brightest in its middle.
blend add
light off
value colour _GlowColor 1 0.8 0.35 1
value number _BaseGlow 30

[surface]
void paint(inout Surface s) {
    float facing = clamp(dot(s.normal, s.toCamera), 0.0, 1.0);
    s.colour = _GlowColor.rgb * _BaseGlow * 0.011;
    s.alpha = facing * facing * facing * facing;
}
