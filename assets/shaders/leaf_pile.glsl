// Leaves on the ground: pressed down and aside where somebody is, at _SourcePoint.
like standard
sides both
value vector _Shake 0 0                 // how the trodden ones slide
value number _Reach 1.1                 // how far from there

[points]
void shape(inout Point p) {
    vec2 from = p.place.xz - _SourcePoint.xz;
    float near = smoothstep(_Reach, 0.2, length(from)) * step(_SourcePoint.w, 0.5);
    p.place.y = mix(p.place.y, p.objectPlace.y + 0.03, 0.8 * near);
    p.place.xz += (normalize(from + 1e-4) * 0.22 + _Shake.xy * 0.12) * near;
}
