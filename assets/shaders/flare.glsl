// The flash of a blow: a white heart with uneven rays, on a particle or a square.
blend add
light off
sides both
value colour _Color 1 0.75 0.45 1
value number _Glow 3
value number _Rays 9

[surface]
float rayAt(float angle, float count) {
    float at = angle * count;
    float far = 0.35 + 0.65 * fract(sin(floor(at) * 12.9898 + count) * 43758.5453);
    float middle = 1.0 - abs(fract(at) * 2.0 - 1.0);
    return far * middle * middle;
}

void paint(inout Surface s) {
    vec2 at = s.uv * 2.0 - 1.0;
    float radius = length(at), angle = atan(at.y, at.x) / 6.2831853 + 0.5;
    float ray = max(rayAt(angle, _Rays), rayAt(fract(angle + 0.04), _Rays * 0.5 + 1.0));
    float bright = smoothstep(0.0, 0.25, 0.16 + 0.85 * ray - radius);
    float heart = smoothstep(0.42, 0.05, radius);
    s.colour *= mix(_Color.rgb, vec3(1), heart) * _Glow * (0.6 + heart);
    s.alpha *= max(bright, heart) * smoothstep(1.0, 0.7, radius) * _Color.a;
}
