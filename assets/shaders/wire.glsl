// A channel in the ground that fills with light, from the object's place along its x and its z.
value number _Percent 0                 // 0 to 1: how far
value number _Length 4                  // of the whole way, in units
value colour _Color 0.05 0.06 0.09 1
value colour _LightColor 0.35 0.75 1 1

[surface]
void paint(inout Surface s) {
    float along = (abs(s.shapePlace.x) + abs(s.shapePlace.z)) / _Length;
    float lit = smoothstep(0.0, 0.03, _Percent * 1.04 - along);
    float head = smoothstep(0.12, 0.0, abs(_Percent - along)) * step(0.001, _Percent) * step(_Percent, 0.999);
    s.colour = _Color.rgb;
    s.glow = _LightColor.rgb * (1.6 * lit + 3.0 * head);
}
