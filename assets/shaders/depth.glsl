// Shows how far away things are.
kind screen
value texture _MainTex white
value number _DepthLevel 0.5

[surface]
void paint(inout Surface s) { s.colour = vec3(pow(depthAt(s.uv) / depthRange.y, _DepthLevel)); }
