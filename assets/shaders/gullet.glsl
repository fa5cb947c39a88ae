// What is seen from within a throat: the edges of the picture, in the colour of flesh. The rest is left out.
kind screen
value texture _MainTex white
value colour _Color 0.42 0.05 0.13 1
value number _Open 0.24                 // how much of the picture stays free, from its middle

[surface]
void paint(inout Surface s) {
    vec2 way = (s.uv - 0.5) * vec2(1.0, 0.8);
    float angle = atan(way.y, way.x);
    float rim = length(way) + 0.025 * sin(angle * 7.0) + 0.015 * sin(angle * 12.0 + 1.0);
    s.alpha = smoothstep(_Open, _Open + 0.2, rim);
    s.colour = mix(s.colour, _Color.rgb * (0.6 + 0.4 * sin(angle * 15.0)), s.alpha);
}
