// Somebody's spirit: what is farther from _SourcePoint than _Dissolve is gone, and its edge glows.
blend alpha
depth write
light off
value colour _Color 0.5 0.75 1 1
value number _Glow 1.2
value number _Dissolve 20               // units
value vector _SourcePoint 0 0 0 0
value texture _Shreds noise
part HOLES _Dissolve

[surface]
void paint(inout Surface s) {
    float edge = 1.0 - max(dot(s.normal, s.toCamera), 0.0), burns = 0.0;
#ifdef HOLES
    float shreds = texture(_Shreds, s.shapePlace.xy * 0.35 + s.shapePlace.zz * 0.2).r;
    float left = _Dissolve - distance(s.place, _SourcePoint.xyz) - shreds * 1.2;
    if (left < 0.0) discard;
    burns = smoothstep(0.35, 0.0, left);
#endif
    s.colour = _Color.rgb * _Glow * (0.25 + edge * edge) + vec3(2.0) * burns;
    s.alpha = clamp(0.25 + 0.7 * edge * edge + burns, 0.0, 1.0) * _Color.a;
}
