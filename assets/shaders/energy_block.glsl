// A block of an energy bar: fills from the left, and lights up as a whole. The part that is not
// filled shows its slot.
kind canvas
blend alpha
value texture _MainTex white
value number _PercentFill 1
value number _OverallGlow 0
value number _MaxDistance 200  // how far its light reaches, in blocks
value number _Aspect 1.2       // width by height

[surface]
void paint(inout Surface s) {
    const float slant = 0.22, radius = 0.2, rimWidth = 0.16;
    vec2 p = (s.uv - 0.5) * vec2(_Aspect, 1.0) * 2.3;
    p.x -= slant * p.y;
    vec2 beyond = abs(p) - vec2(_Aspect - slant, 1.0) + radius;
    float away = length(max(beyond, 0.0)) + min(max(beyond.x, beyond.y), 0.0) - radius;
    float pixel = 2.3 * fwidth(s.uv.y);
    float inside = clamp(0.5 - away / pixel, 0.0, 1.0);
    float slot = 0.62 * smoothstep(rimWidth + pixel, 0.0, away);

    float across = 0.5 + 0.5 * p.x / (_Aspect - slant);
    float filled = inside * clamp(0.5 + (_PercentFill * 1.02 - 0.01 - across) / (2.0 * fwidth(across)), 0.0, 1.0);
    float lit = clamp(1.0 - length(s.uv - 0.5) / _MaxDistance, 0.0, 1.0);
    vec3 colour = s.colour * lit * mix(0.78, 1.1, clamp(0.5 + 0.5 * p.y, 0.0, 1.0)) + 0.4 * _OverallGlow;

    float covered = max(filled, slot);
    s.colour = colour * filled / max(covered, 0.001);
    s.alpha *= covered;
}
