// The mistake stands in line 6.
light off
value colour _Color 1 1 1 1
[surface]
void paint(inout Surface s) {
    s.colour = nonsense;
}
