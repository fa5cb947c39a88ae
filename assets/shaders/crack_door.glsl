// A crack in the world, on an upright square: shut at a _Cutoff of 1, wide open at 0.
blend alpha
light off
sides both
value colour _Color 1 0.35 0.5 1        // around it
value colour _DeepColor 0.05 0 0.04 1   // behind it
value number _Glow 3
value number _Cutoff 1
value texture _Threads noise

[surface]
void paint(inout Surface s) {
    float open = 1.0 - clamp(_Cutoff, 0.0, 1.0), high = s.uv.y * 2.0 - 1.0;
    float tears = texture(_Threads, vec2(0.13, s.uv.y * 0.9)).r - 0.5, teeth = texture(_Threads, vec2(0.61, s.uv.y * 3.1)).g - 0.5;
    float width = open * (1.0 - pow(abs(high), 1.6)) * (0.55 + 0.5 * teeth);
    float across = abs(s.uv.x * 2.0 - 1.0 - tears * 0.5) - width;
    float line = smoothstep(0.05, 0.0, abs(across)) * smoothstep(0.0, 0.1, open), shine = smoothstep(0.5 * open, 0.0, across) * step(0.0, across);
    float inside = smoothstep(0.02, -0.02, across) * step(1e-3, width);
    float threads = texture(_Threads, s.uv * vec2(1.4, 0.7) + vec2(0.0, seconds * 0.12)).g;
    s.colour = mix(_Color.rgb * _Glow, _DeepColor.rgb + _Color.rgb * smoothstep(0.55, 0.8, threads), inside) + vec3(2.0) * line;
    s.alpha = clamp(inside + line + 0.5 * shine * shine, 0.0, 1.0) * (1.0 - pow(abs(high), 6.0));
}
