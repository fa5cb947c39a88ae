// Takes the colours away.
kind screen
value texture _MainTex white
value number _Blend 0.5

[surface]
void paint(inout Surface s) { s.colour = mix(s.colour, vec3(dot(s.colour, vec3(0.3, 0.59, 0.11))), _Blend); }
