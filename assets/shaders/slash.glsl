// The arc that a blade leaves in the air, on a level square around its bearer. While _Cutoff goes
// from 0 to 1 the blade draws it from one end to the other, then it thins out behind the blade.
blend alpha
light off
sides both
value colour _Color 1 1 1 1
value number _Glow 1.4
value number _Cutoff 1
value number _Arc 140                   // degrees
value number _Width 0.45                // part of the radius
value texture _Streaks noise

[surface]
void paint(inout Surface s) {
    vec2 from = s.uv * 2.0 - 1.0;
    float radius = length(from), along = atan(from.x, -from.y) / radians(_Arc) + 0.5;
    float blade = min(_Cutoff * 3.0, 1.0), end = max(_Cutoff * 1.5 - 0.5, 0.0);
    if (_Cutoff >= 1.0 || along < end || along > blade) discard;

    float shape = smoothstep(end, mix(blade, 1.0, 0.2), along) * smoothstep(1.0, 0.85, along);
    float width = _Width * shape, across = (1.0 - radius) / width;
    if (width < 0.02 || across < 0.0 || across > 1.0) discard;

    // Bright where the point of the blade went, torn towards its bearer.
    float edge = smoothstep(0.28, 0.04, across) * smoothstep(0.0, 0.05, across);
    float streaks = texture(_Streaks, vec2(radius * 3.0, along * 0.3)).r;
    float torn = smoothstep(0.0, 0.5, streaks + 0.25 - across) * (1.0 - across);
    s.colour = mix(_Color.rgb * _Glow, vec3(2.5), edge * edge * shape);
    s.alpha = clamp(edge + 0.8 * torn, 0.0, 1.0) * smoothstep(0.0, 0.3, shape) * (1.0 - _Cutoff * _Cutoff) * _Color.a;
}
