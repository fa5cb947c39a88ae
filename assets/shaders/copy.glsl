// A whole picture as it is.
kind screen
value texture _MainTex white

[surface]
void paint(inout Surface s) {}
