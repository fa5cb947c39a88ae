// Whoever is hidden, as a flat figure over what hides him.
light off
depth behind
value colour _Color 0.36 0.46 0.62 1

[points]
// Feet that sink into the ground aren't hidden.
void shape(inout Point p) { p.place += towardsCamera(p.place) * 0.7; }

[surface]
void paint(inout Surface s) { s.colour = _Color.rgb; }
