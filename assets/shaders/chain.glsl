// The links of a chain along a band: two for each length of the texture, the second on its edge.
blend alpha
light off
sides both
value colour _Color 0.7 0.76 0.88 1

[surface]
void paint(inout Surface s) {
    vec2 place = vec2(fract(s.uv.x), s.uv.y * 2.0 - 1.0);
    float round = length(vec2((place.x - 0.3) / 0.36, place.y));
    float ring = smoothstep(0.45, 0.6, round) * smoothstep(1.0, 0.85, round);
    float edge = smoothstep(0.3, 0.2, abs(place.y)) * smoothstep(0.5, 0.56, place.x);
    s.colour = _Color.rgb * (0.7 + 0.3 * place.y);
    s.alpha = max(ring, edge);
}
