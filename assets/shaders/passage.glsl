// Passages below the ground: seen through it in a ring around whoever walks there.
light off
blend add
depth behind
value colour _Color 0.3 0.52 0.62 1
value colour _RimColor 0.6 1 1.1 1
value vector _SourcePoint 0 0 0 0
value number _Radius -1
part HOLES _Radius

[surface]
// None of it lies over whoever stands there.
float besideHim(vec3 place) {
    const float height = 1.7;
    vec2 behind = -normalize(towardsCamera(place).xz), way = place.xz - _SourcePoint.xz;
    return smoothstep(0.35, 0.6, distance(way, behind * clamp(dot(way, behind), 0.0, height)));
}

void paint(inout Surface s) {
    float far = distance(s.place, _SourcePoint.xyz);
#ifdef HOLES
    if (far > _Radius) discard;
#endif
    s.colour = mix(_Color.rgb * s.paint.rgb, _RimColor.rgb, smoothstep(_Radius - 0.5, _Radius, far));
    s.colour *= besideHim(s.place);
}
