// Stone that carries snow wherever it looks up.
value colour _Color 1 1 1 1
value colour _SnowColor 0.86 0.89 1 1
value number _Bare 0.35                 // where the wind has swept it off: none to everywhere
value number _Mottle 0.22               // as in `standard`
value number _Shine 0.12
value number _Roughness 0.55
value texture _Drifts noise

[surface]
void paint(inout Surface s) {
    float spots = textureLod(_Drifts, s.place.xz * 0.11 + s.place.y * vec2(0.13, 0.07), 0.0).r;
    s.colour = _Color.rgb * s.paint.rgb * (1.0 + _Mottle * (spots - 0.5) * 2.0);
    float drift = textureLod(_Drifts, s.place.xz * 0.1 + 0.3, 2.0).r + 0.1 * textureLod(_Drifts, s.place.xz * 0.5, 1.0).g;
    float lies = smoothstep(0.35, 0.75, s.normal.y) * smoothstep(_Bare, _Bare + 0.1, drift);
    s.colour = mix(s.colour, _SnowColor.rgb, lies);
    s.shine = _Shine * (1.0 - 0.7 * lies);
    s.roughness = mix(_Roughness, 0.95, lies);
    s.softness = 0.2 * lies;
}
