// A ring of light that runs out over the ground, on a level square. Bright at its front.
blend add
light off
sides both
value colour _Color 1 1 1 1
value number _Glow 2.5
value number _Width 0.22                // part of its radius

[points]
// Above the ground that it lies on.
void shape(inout Point p) { p.place += towardsCamera(p.place) * 0.1; }

[surface]
void paint(inout Surface s) {
    float behind = (0.97 - length(s.uv * 2.0 - 1.0)) / _Width;
    s.colour = _Color.rgb * _Glow;
    s.alpha = _Color.a * smoothstep(-0.08, 0.05, behind) * smoothstep(1.0, 0.0, behind);
}
