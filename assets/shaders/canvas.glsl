// Pictures and letters of the interface, as they are.
kind canvas
blend alpha
value texture _MainTex white

[surface]
void paint(inout Surface s) {}
