// A block of an energy bar: fills from the left, and lights up as a whole.
kind canvas
blend alpha
value texture _MainTex white
value number _PercentFill 1
value number _OverallGlow 0
value number _MaxDistance 200  // how far its light reaches, in blocks

[surface]
void paint(inout Surface s) {
    float lit = clamp(1.0 - length(s.uv - 0.5) / _MaxDistance, 0.0, 1.0);
    s.colour = s.colour * lit + 0.5 * _OverallGlow;
    s.alpha *= step(s.uv.x, _PercentFill);
}
