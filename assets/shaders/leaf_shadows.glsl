// What a light shines through: the shadows of leaves, swaying.
kind screen
value texture _MainTex leaves
value number _SineValue 0               // -1 to 1: how far they are bent
value number _XScroll 0.25
value number _Cutoff 0                  // what is darker is black

[surface]
void paint(inout Surface s) {
    // Whole waves, so that the picture still fits itself.
    vec2 wave = sin(6.2831853 * (s.uv.yx * vec2(2, 1) + vec2(0, 0.3)) + seconds * 0.7);
    vec2 at = s.uv + _XScroll * (0.1 * _SineValue * vec2(1, 0.3) + 0.06 * wave);
    vec3 light = texture(_MainTex, at).rgb;
    s.colour = light * step(_Cutoff, light.g);
}
