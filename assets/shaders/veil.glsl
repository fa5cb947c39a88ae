// The shimmer in a gate between worlds.
blend alpha
depth write
light off
sides both
value colour _Color 0.45 0.85 1 1
value colour _DeepColor 0.25 0.2 0.9 1
value number _Glow 3.4
value texture _Threads noise

[surface]
void paint(inout Surface s) {
    vec2 at = s.uv * vec2(1.0, 0.45);
    float drift = texture(_Threads, at * 0.6 + vec2(0.02, -0.05) * seconds).r;
    float threads = texture(_Threads, at * vec2(2.2, 0.5) + vec2(drift * 0.35, seconds * 0.07)).g;
    float bright = smoothstep(0.35, 0.75, threads) + 0.35 * drift;
    vec2 edge = smoothstep(0.0, 0.12, s.uv) * smoothstep(1.0, 0.88, s.uv);
    s.colour = mix(_DeepColor.rgb, _Color.rgb, bright) * bright * _Glow;
    s.alpha = edge.x * mix(1.0, edge.y, 0.5) * _Color.a;
    // Threads hang: seen from above, what one has drawn them on is only mist.
    float lid = smoothstep(0.5, 0.9, abs(s.normal.y));
    s.colour = mix(s.colour, mix(_DeepColor.rgb, _Color.rgb, 0.6 + 0.3 * drift) * _Glow * 0.3, lid);
    s.alpha *= mix(1.0, 0.5, lid);
}
