// Foam on water. Where the mesh is painted with less alpha, less of it is left.
blend alpha
light off
sides both
value colour _Color 0.93 0.98 1 0.85
value texture _SliceGuide noise         // where it opens
value vector _SliceGuideOffset 0 0
value number _Power 1                   // 0: none of it is left
value number _Edge 0.12                 // how soft the edges of its flakes are

[points]
void shape(inout Point p) { p.place += towardsCamera(p.place) * 0.05; }

[surface]
void paint(inout Surface s) {
    vec2 at = s.place.xz * 0.22 + _SliceGuideOffset.xy;
    float flakes = texture(_SliceGuide, at).g * 0.65 + texture(_SliceGuide, at.yx * 2.3 - _SliceGuideOffset.xy).r * 0.35;
    float open = smoothstep(0.3, 0.7, flakes);
    s.colour = _Color.rgb * (ambientLight.rgb + 0.35 * sunColour.rgb);
    s.alpha = _Color.a * smoothstep(open - _Edge, open + _Edge, s.paint.a * 1.15 * _Power);
}
