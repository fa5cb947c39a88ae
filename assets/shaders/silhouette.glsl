// Whoever is hidden, as a flat figure over what hides him; below the ground in his own colours.
light off
depth behind
value colour _Color 0.36 0.46 0.62 1
global float _Underground  // 1 while the player walks there

[points]
// Feet that sink into the ground aren't hidden.
void shape(inout Point p) { p.place += towardsCamera(p.place) * 0.7; }

[surface]
void paint(inout Surface s) {
    vec3 own = s.paint.rgb * (0.9 + 0.5 * normalize(s.normal).y);
    s.colour = mix(_Color.rgb, own, _Underground);
}
