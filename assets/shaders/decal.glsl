// Marks on surfaces: dirt, blood, scorched ground.
kind decal
blend alpha
value colour _Color 1 1 1 1
value texture _MainTex dot
value colour _EmissionColor 0 0 0 1
value number _Ragged 0                  // 0: the picture's own edge, 1: eaten into by noise
value texture _Noise noise

[surface]
void paint(inout Surface s) {
    vec4 picture = colourAt(_MainTex, s.uv);
    s.colour = picture.rgb * _Color.rgb;
    float bites = texture(_Noise, s.place.xz * 0.23 + s.place.y * 0.17).r * 0.7 +
                  texture(_Noise, s.place.zx * 0.9).g * 0.3;
    float ragged = smoothstep(0.42, 0.58, picture.a * 0.55 + bites * 0.6);
    s.alpha *= mix(picture.a, ragged, _Ragged) * _Color.a;
    s.glow = _EmissionColor.rgb;
}
