light off
blend most
[surface]
void paint(inout Surface s) {}
