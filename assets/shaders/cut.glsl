// The line that a blow cuts into what it hits, on an upright square: it shoots out to its whole
// length (_SliceAmount2) and closes again (_SliceAmount).
blend alpha
light off
sides both
value colour _Color 1 1 1 1
value number _Glow 4
value number _SliceAmount 0
value number _SliceAmount2 1

[surface]
void paint(inout Surface s) {
    float along = s.uv.x * 2.0 - 1.0, across = abs(s.uv.y * 2.0 - 1.0);
    float length = max(_SliceAmount2, 0.01);
    float width = (1.0 - (along / length) * (along / length)) * (1.0 - _SliceAmount);
    if (across > width) discard;
    s.colour = _Color.rgb * _Glow;
    s.alpha = smoothstep(width, width * 0.3, across) * smoothstep(1.0, 0.6, _SliceAmount) * _Color.a;
}
