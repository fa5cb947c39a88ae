// Smoke, dust, drops, lines: seen through, without shadow or light.
blend alpha
light off
sides both
value colour _Color 1 1 1 1
value texture _MainTex dot

[surface]
void paint(inout Surface s) {
    vec4 picture = colourAt(_MainTex, s.uv) * _Color;
    s.colour *= picture.rgb;
    s.alpha *= picture.a;
}
