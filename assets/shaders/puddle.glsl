// Water that rain has left on a floor: a mirror with an uneven edge, on a level plane.
like mirror
blend alpha

[surface]
void paint(inout Surface s) {
    vec4 on = _ProjMatrix * vec4(inObject(s.place), 1);
    vec2 bend = textureLod(_Waves, s.place.xz * 0.2 + seconds * 0.02, 0.0).rg - 0.47;
    vec2 middle = abs(s.uv * 2.0 - 1.0);
    float shore = textureLod(_Waves, s.place.xz * 0.09, 0.0).g * 0.9 + textureLod(_Waves, s.place.xz * 0.31, 0.0).r * 0.25 - 0.62;
    float deep = 1.0 - length(middle) + shore;
    s.colour = _Color.rgb * 0.5;
    s.shine = 0.08;
    s.roughness = 0.12;
    s.glow = toLinear(texture(_ReflectionTex, on.xy / on.w + bend * _WobbleStrength).rgb) * _ReflectTween * 0.75;
    s.alpha = smoothstep(0.0, 0.12, deep) * smoothstep(1.0, 0.94, max(middle.x, middle.y)) * 0.85 * _Color.a;
}
