// Light in the air: sparks, beams, halos. Adds to what lies behind.
blend add
light off
sides both
value colour _Color 1 1 1 1
value texture _MainTex dot
value number _Glow 1

[surface]
void paint(inout Surface s) {
    vec4 picture = colourAt(_MainTex, s.uv) * _Color;
    s.colour *= picture.rgb * _Glow;
    s.alpha *= picture.a;
}
