// A rope of two twisted vines with leaves along a band, one turn for each length of the texture. High up
// it fades, where it would only cross the picture.
blend alpha
sides both
value colour _Color 0.46 0.36 0.2 1
value colour _LeafColor 0.3 0.5 0.2 1
value number _FadesFrom 4               // heights in the world
value number _FadesTo 9

[surface]
void paint(inout Surface s) {
    float turn = s.uv.x * 6.2831853, across = s.uv.y * 2.0 - 1.0;
    float first = abs(across - 0.3 * sin(turn)), second = abs(across + 0.3 * sin(turn));
    float strand = min(first, second);
    bool inFront = (cos(turn) > 0.0) == (first < second);
    float rope = smoothstep(0.34, 0.28, strand);
    vec2 leaf = vec2(fract(s.uv.x * 0.5) - 0.5, across - (fract(floor(s.uv.x * 0.5) * 0.5) > 0.2 ? 0.6 : -0.6));
    float leaves = smoothstep(1.0, 0.8, length(leaf * vec2(7.0, 2.6)));
    s.colour = mix(_Color.rgb * (inFront ? 1.0 : 0.6) * (1.0 - strand), _LeafColor.rgb, leaves);
    s.alpha = max(rope, leaves) * smoothstep(_FadesTo, _FadesFrom, s.place.y);
}
