// What is seen through a keyhole.
kind screen
value texture _MainTex white
value colour _Color 0.03 0.025 0.03 1

[surface]
void paint(inout Surface s) {
    vec2 p = (s.uv - vec2(0.5, 0.6)) * vec2(1.78, 1.0);
    float ring = length(p) - 0.26;
    float slot = max(abs(p.x) - 0.09 + p.y * 0.16, max(p.y, -0.5 - p.y));
    s.colour = mix(s.colour, _Color.rgb, smoothstep(0.0, 0.012, min(ring, slot)));
}
