// Light that lies on a standard surface like a second skin.
like standard

[points]
void shape(inout Point p) { p.place += p.normal * 0.03; }
