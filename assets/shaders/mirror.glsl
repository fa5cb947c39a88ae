// Polished ground or still water that shows what another camera sees from below.
value colour _Color 0.12 0.15 0.2 1
value texture _ReflectionTex black
value matrix _ProjMatrix                // from the object's space to the picture
value number _ReflectTween 0            // how much of it is seen
value texture _Waves noise
value number _WobbleStrength 0.01

[surface]
void paint(inout Surface s) {
    vec4 on = _ProjMatrix * vec4(inObject(s.place), 1);
    vec2 bend = (texture(_Waves, s.place.xz * 0.2 + seconds * 0.02).rg - 0.47) * _WobbleStrength;
    s.colour = _Color.rgb;
    s.shine = 0.5;
    s.roughness = 0.2;
    s.glow = toLinear(texture(_ReflectionTex, on.xy / on.w + bend).rgb) * _ReflectTween * 0.7;
}
