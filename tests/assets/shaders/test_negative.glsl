kind screen
value texture _MainTex white

[surface]
void paint(inout Surface s) { s.colour = 1.0 - s.colour; }
