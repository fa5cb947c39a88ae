// The sign on the ground where somebody is about to appear, on a level square: rings, letters
// between them and two squares. It is drawn while _Cutoff goes from 0 to 1.
blend alpha
light off
sides both
value colour _Color 1 0.22 0.4 1
value number _Glow 1.4
value number _Cutoff 1

[points]
// Above the ground that it lies on.
void shape(inout Point p) { p.place += towardsCamera(p.place) * 0.1; }

[surface]
float lineAt(float far, float width) { return smoothstep(width, width * 0.3, abs(far)); }

// Three by three dots, other ones for each letter.
float letterAt(vec2 at, float which) {
    vec2 cell = floor(at * 3.0);
    float isOn = step(0.45, fract(sin(dot(cell, vec2(12.99, 78.23)) + which * 37.7) * 43758.5));
    vec2 inside = abs(fract(at * 3.0) - 0.5);
    return isOn * smoothstep(0.5, 0.35, max(inside.x, inside.y));
}

float squareAt(vec2 at, float turn) {
    vec2 turned = abs(mat2(cos(turn), sin(turn), -sin(turn), cos(turn)) * at);
    return max(turned.x, turned.y);
}

void paint(inout Surface s) {
    vec2 at = s.uv * 2.0 - 1.0;
    float radius = length(at), round = fract(atan(at.y, at.x) / 6.2831853 + seconds * 0.02);
    float drawn = smoothstep(round - 0.02, round + 0.02, _Cutoff * 1.06 - 0.03);

    float rings = lineAt(radius - 0.95, 0.03) + lineAt(radius - 0.72, 0.022);
    const float letters = 18.0;
    vec2 inLetter = vec2(fract(round * letters) * 1.5 - 0.25, (radius - 0.765) / 0.14);
    float isLetter = step(abs(inLetter.x - 0.5), 0.5) * step(abs(inLetter.y - 0.5), 0.5);
    rings += isLetter * letterAt(inLetter, floor(round * letters));

    float grown = 0.5 * smoothstep(0.2, 1.0, _Cutoff), turn = seconds * 0.4;
    float squares = lineAt(squareAt(at, turn) - grown, 0.022) + lineAt(squareAt(at, 0.7854 - turn) - grown, 0.022);

    // Dark ground lets it be seen in the sun, too.
    float lines = min(rings * drawn + squares * step(0.05, grown), 1.0), ground = smoothstep(1.0, 0.8, radius) * 0.45 * _Cutoff;
    s.colour = _Color.rgb * _Glow * mix(0.06, 1.0, lines);
    s.alpha = max(lines, ground);
}
