// Marks on surfaces: dirt, blood, scorched ground.
kind decal
blend alpha
value colour _Color 1 1 1 1
value texture _MainTex dot
value colour _EmissionColor 0 0 0 1

[surface]
void paint(inout Surface s) {
    vec4 picture = colourAt(_MainTex, s.uv);
    s.colour = picture.rgb * _Color.rgb;
    s.alpha *= picture.a * _Color.a;
    s.glow = _EmissionColor.rgb;
}
