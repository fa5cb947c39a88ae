// The moment of a great explosion: two colours, light and shadow change places, rays from the middle.
kind screen
value texture _MainTex white
value number _Power 0                   // 0 to 1
value colour _LightColor 1 0.96 0.85 1
value colour _DarkColor 0.08 0.03 0.12 1

[surface]
void paint(inout Surface s) {
    vec2 way = s.uv - 0.5;
    float angle = atan(way.y, way.x);
    float rays = step(0.5, fract(sin(floor(angle * 24.0)) * 43758.5)) * smoothstep(0.1, 0.6, length(way));
    float bright = dot(s.colour, vec3(0.3, 0.59, 0.11));
    float drawn = step(0.35 + 0.3 * rays, bright);
    if (_Power > 0.5) drawn = 1.0 - drawn;
    s.colour = mix(s.colour, mix(_DarkColor.rgb, _LightColor.rgb, drawn), clamp(_Power * 2.0, 0.0, 1.0));
}
