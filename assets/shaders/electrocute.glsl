// Whoever is struck by lightning: bolts in one colour run over a body in the other.
light off
value colour _Color 0 0 0 1
value colour _Color2 0.6 0.8 1 1        // of the bolts
value number _Scale 0.07                // size of their pattern
value texture _Bolts noise

[surface]
void paint(inout Surface s) {
    vec2 at = vec2(s.place.x + s.place.z, s.place.y) * _Scale * 12.0;
    float jump = floor(seconds * 20.0) * 0.37;
    float bolts = abs(texture(_Bolts, at + jump).r + texture(_Bolts, at * 1.7 - jump).g - 1.0);
    s.colour = mix(_Color2.rgb, _Color.rgb, smoothstep(0.03, 0.12, bolts));
}
