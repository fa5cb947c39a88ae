// A ring of light that grows over water and floor around _SourcePoint, on a large level square.
blend add
light off
sides both
value colour _PulseColor 1 0.72 0.3 1
value vector _SourcePoint 0 0 0 0
value number _Radius 0
value number _RimWidth 0.1              // as a part of its radius
value number _Glow 2.5

[surface]
void paint(inout Surface s) {
    float off = abs(length(s.place.xz - _SourcePoint.xz) - _Radius);
    s.colour = _PulseColor.rgb * _Glow;
    s.alpha = _PulseColor.a * smoothstep(_RimWidth * _Radius + 0.3, 0.0, off);
}
