// Stone that takes shape out of nothing, and still glows for a while.
value colour _Color 1 1 1 1
value number _Dissolve 0         // 1: nothing is there yet
value number _GlowStrength 0
value colour _GlowColor 0.45 0.8 1 1
value texture _Grain noise
holes _Dissolve

[surface]
void paint(inout Surface s) {
    float grain = texture(_Grain, s.place.xy * 0.23 + s.place.z * 0.11).g;
    s.colour = _Color.rgb * s.paint.rgb * (0.88 + 0.24 * grain);
    s.glow = _GlowColor.rgb * _GlowStrength * (0.15 + 0.25 * grain);
    s.shine = 0.12;
    s.roughness = 0.55;
#ifdef HOLES
    float left = grain * 0.8 + 0.15 - _Dissolve;
    if (left < 0.0) discard;
    s.glow += _GlowColor.rgb * 5.0 * smoothstep(0.12, 0.0, left);
#endif
}
