// Grass and leaves: light shines through them, and the wind moves their tips.
sides both
value colour _Color 0.35 0.45 0.25 1
value colour _TipColor 0.7 0.75 0.4 1
value number _Sway 0.12                 // of a tip, in units
value number _Height 0.7                // where the tips are
global vec4 _Wind                       // direction, strength; without wind only a breath
global vec4 _Positions[100]             // of those who walk through it, 2 above the ground
global float _PositionArray             // how many they are

[points]
void shape(inout Point p) {
    float up = clamp((p.place.y - p.objectPlace.y) / _Height, 0.0, 1.5);
    // Whole waves in 1000 seconds.
    float gust = sin(seconds * 1.70274 + p.place.x * 0.6 + p.place.z * 0.4) + 0.5 * sin(seconds * 4.10292 + p.place.x * 2.3);
    vec2 way = mix(vec2(0.6, 0.3), _Wind.xz, clamp(_Wind.w, 0.0, 1.0));
    p.place.xz += way * (gust * 0.5 + 0.6 * _Wind.w) * _Sway * up * up * (1.0 + _Wind.w);
    for (int i = 0; i < int(_PositionArray); ++i) {
        vec3 off = p.place - _Positions[i].xyz + vec3(0, 2, 0);
        float near = smoothstep(1.0, 0.25, length(off)) * min(up, 1.0);
        p.place += vec3(normalize(off.xz + 1e-4) * 0.4, -0.3).xzy * near;
    }
    p.uv.y = up;
}

[surface]
void paint(inout Surface s) {
    s.colour = mix(_Color.rgb, _TipColor.rgb, clamp(s.uv.y, 0.0, 1.0)) * s.paint.rgb;
    s.normal = normalize(s.normal * 0.35 + vec3(0, 1, 0));
    s.softness = 0.4;
    s.openness = 0.5 + 0.5 * clamp(s.uv.y, 0.0, 1.0);
}
