// The small signs of the interface. A dark rim keeps them readable on any ground, and they are
// sharp at any size.
kind canvas
blend alpha
value texture _MainTex white
value number _Sign 0
value number _Rim 0.16  // how wide, in halves of the sign

[surface]
float circle(vec2 p, vec2 centre, float radius) { return length(p - centre) - radius; }

float line(vec2 p, vec2 from, vec2 to, float width) {
    vec2 way = to - from;
    return distance(p, from + way * clamp(dot(p - from, way) / dot(way, way), 0.0, 1.0)) - width;
}

// A circle that runs out into a tip.
float drop(vec2 p, vec2 centre, float radius, vec2 tip) {
    vec2 way = tip - centre;
    float far = length(way);
    vec2 up = way / far, q = p - centre;
    vec2 at = vec2(abs(dot(q, vec2(up.y, -up.x))), dot(q, up));
    float slope = radius / far, side = sqrt(1.0 - slope * slope);
    float along = dot(at, vec2(-slope, side));
    if (along < 0.0) return length(at) - radius;
    if (along > side * far) return length(at - vec2(0, far));
    return dot(at, vec2(side, slope)) - radius;
}

// A part of a ring around the upward axis; `opening` is the cosine of half its angle.
float arc(vec2 p, vec2 centre, float radius, float opening, float width) {
    vec2 q = vec2(abs(p.x - centre.x), p.y - centre.y);
    vec2 end = radius * vec2(sqrt(1.0 - opening * opening), opening);
    bool isBetween = q.y > opening * length(q);
    return (isBetween ? abs(length(q) - radius) : distance(q, end)) - width;
}

vec2 diagonal(vec2 p) { return vec2(p.x - p.y, p.x + p.y) * 0.7071; }

float bow(vec2 p) {
    p = diagonal(p);
    float stave = arc(p, vec2(0, -0.5), 0.95, 0.62, 0.11);
    float string = min(line(p, vec2(-0.74, 0.09), vec2(0, -0.42), 0.035), line(p, vec2(0.74, 0.09), vec2(0, -0.42), 0.035));
    float arrow = min(line(p, vec2(0, -0.78), vec2(0, 0.7), 0.085), drop(p, vec2(0, 0.62), 0.2, vec2(0, 1.12)));
    return min(min(stave, string), arrow);
}

float bomb(vec2 p) {
    float ball = circle(p, vec2(-0.12, -0.2), 0.62);
    float shine = arc(diagonal(p - vec2(-0.12, -0.2)), vec2(0), 0.4, 0.8, 0.055);
    float fuse = min(line(p, vec2(0.2, 0.26), vec2(0.38, 0.46), 0.13), line(p, vec2(0.38, 0.46), vec2(0.5, 0.66), 0.05));
    return min(min(max(ball, 0.05 - shine), fuse), circle(p, vec2(0.6, 0.76), 0.14));
}

float hook(vec2 p) {
    p = diagonal(p);
    float shaft = line(p, vec2(0, -0.55), vec2(0, 0.7), 0.1);
    float prongs = arc(p, vec2(0, 0.2), 0.6, 0.15, 0.11);
    float points = drop(vec2(abs(p.x), p.y), vec2(0.6, 0.22), 0.15, vec2(0.5, -0.3));
    float ring = abs(circle(p, vec2(0, -0.78), 0.2)) - 0.08;
    return min(min(shaft, prongs), min(points, ring));
}

float flame(vec2 p) {
    float tongues = min(drop(p, vec2(0.04, -0.32), 0.54, vec2(0.12, 0.95)), drop(p, vec2(-0.26, -0.3), 0.36, vec2(-0.5, 0.42)));
    return max(tongues, 0.06 - drop(p, vec2(0.03, -0.48), 0.2, vec2(0.06, 0.16)));
}

float key(vec2 p) {
    p = diagonal(p);
    float bow = abs(circle(p, vec2(0, 0.5), 0.3)) - 0.1;
    float shaft = line(p, vec2(0, 0.15), vec2(0, -0.85), 0.085);
    float teeth = min(line(p, vec2(0, -0.8), vec2(0.26, -0.8), 0.08), line(p, vec2(0, -0.48), vec2(0.2, -0.48), 0.08));
    return min(min(bow, shaft), teeth);
}

float soul(vec2 p) {
    float body = min(drop(p, vec2(0, -0.22), 0.56, vec2(0.3, 0.92)), drop(p, vec2(-0.1, -0.1), 0.4, vec2(-0.34, 0.5)));
    float eyes = circle(vec2(abs(p.x), p.y), vec2(0.2, -0.2), 0.09);
    return max(body, -eyes);
}

float seed(vec2 p) {
    vec2 q = diagonal(p);
    float leaf = length(vec2(abs(q.x) + 0.45, q.y - 0.05)) - 0.95;
    float rib = line(q, vec2(0, -0.5), vec2(0, 0.35), 0.035);
    return min(max(leaf, 0.03 - rib), line(q, vec2(0, -0.7), vec2(0, -0.95), 0.07));
}

float charge(vec2 p) {
    vec2 q = abs(p);
    return (q.x + q.y - 0.72) * 0.7071 - 0.06;
}

float sword(vec2 p) {
    p = diagonal(p);
    float blade = max(line(p, vec2(0, -0.1), vec2(0, 0.9), 0.1), 0.012 - line(p, vec2(0, 0), vec2(0, 0.7), 0.0));
    return min(min(blade, line(p, vec2(-0.3, -0.25), vec2(0.3, -0.25), 0.07)), line(p, vec2(0, -0.3), vec2(0, -0.85), 0.07));
}

// Three quick cuts.
float cuts(vec2 p) {
    float first = drop(p, vec2(-0.5, -0.5), 0.09, vec2(0.1, 0.85)), second = drop(p, vec2(-0.05, -0.65), 0.11, vec2(0.55, 0.75));
    return min(min(first, second), drop(p, vec2(0.42, -0.6), 0.08, vec2(0.85, 0.4)));
}

// A foot with a wing.
float haste(vec2 p) {
    float shoe = min(line(p, vec2(-0.25, -0.6), vec2(0.45, -0.62), 0.17), line(p, vec2(-0.22, -0.55), vec2(-0.12, 0.1), 0.2));
    float wing = min(drop(p, vec2(-0.3, 0.05), 0.12, vec2(-0.9, 0.75)), drop(p, vec2(-0.35, -0.12), 0.1, vec2(-0.95, 0.35)));
    return min(shoe, min(wing, drop(p, vec2(-0.38, -0.28), 0.08, vec2(-0.9, 0.0))));
}

float magic(vec2 p) {
    vec2 q = abs(p);
    float star = (pow(q.x, 0.55) + pow(q.y, 0.55) - 0.95) * 0.6;
    return min(star, circle(p, vec2(0.62, 0.6), 0.1));
}

float turn(vec2 p) {
    float ring = arc(vec2(-p.x, -p.y), vec2(0), 0.58, -0.45, 0.12);
    return min(ring, drop(p, vec2(0.38, 0.52), 0.26, vec2(-0.1, 0.85)));
}

float padlock(vec2 p) {
    vec2 q = abs(p - vec2(0, -0.25)) - vec2(0.46, 0.36);
    float body = length(max(q, 0.0)) + min(max(q.x, q.y), 0.0) - 0.08;
    float shackle = min(arc(p, vec2(0, 0.3), 0.32, 0.0, 0.09), line(vec2(abs(p.x), p.y), vec2(0.32, 0.3), vec2(0.32, 0.1), 0.09));
    return min(max(body, 0.0 - circle(p, vec2(0, -0.2), 0.11)), shackle);
}

float tick(vec2 p) { return min(line(p, vec2(-0.6, -0.05), vec2(-0.18, -0.48), 0.13), line(p, vec2(-0.18, -0.48), vec2(0.65, 0.5), 0.13)); }

float up(vec2 p) {
    vec2 q = vec2(abs(p.x), p.y);
    return min(line(q, vec2(0, 0.6), vec2(0.45, 0.12), 0.13), line(q, vec2(0, 0.5), vec2(0, -0.6), 0.13));
}

float ring(vec2 p) { return abs(circle(p, vec2(0), 0.72)) - 0.13; }

void paint(inout Surface s) {
    vec2 p = (s.uv - 0.5) * 2.3;
    int number = int(_Sign);
    float away = number == 1 ? bow(p) : number == 2 ? bomb(p) : number == 3 ? hook(p) : number == 4 ? flame(p) :
                 number == 5 ? key(p) : number == 6 ? soul(p) : number == 7 ? seed(p) :
                 number == 9 ? sword(p) : number == 10 ? cuts(p) : number == 11 ? haste(p) : number == 12 ? magic(p) :
                 number == 13 ? turn(p) : number == 14 ? padlock(p) : number == 15 ? tick(p) : number == 16 ? up(p) :
                 number == 17 ? ring(p) : charge(p);
    float pixel = 2.3 * fwidth(s.uv.x);
    float inside = clamp(0.5 - away / pixel, 0.0, 1.0);
    float rim = 0.7 * smoothstep(_Rim + pixel, 0.0, away);
    // Lit from above.
    vec3 colour = s.colour * mix(0.82, 1.08, clamp(0.5 + 0.5 * p.y, 0.0, 1.0));
    float covered = max(inside, rim);
    s.colour = colour * inside / max(covered, 0.001);
    s.alpha *= covered;
}
