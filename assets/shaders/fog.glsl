// Fog that fills what lies below the camera by more than a distance; for early image effects.
kind screen
value texture _MainTex white
value texture _NoiseTex noise
value number _StartDist 280
value number _Max 40                    // over so many units it gets thick
value number _YMulti 40                 // how large its billows are
value colour _FogColor 1 1 1 1
value colour _VoidColor 0 0 0 1         // where there is nothing at all

[surface]
void paint(inout Surface s) {
    vec3 place = placeAt(s.uv);
    vec3 at = place - cameraForward.xyz * (place.y / min(cameraForward.y, -0.01));
    float billow = texture(_NoiseTex, at.xz / max(_YMulti, 0.01) + seconds * vec2(0.006, 0.003)).r - 0.5;
    float deep = (cameraPlace.y - place.y - _StartDist) / max(_Max, 0.01) + billow * 0.3;
    float fog = smoothstep(0.0, 1.0, deep) * _FogColor.a;
    s.colour = mix(s.colour, toLinear(_FogColor.rgb), fog);
    if (texture(sceneDepth, s.uv).r >= 1.0) s.colour = toLinear(_VoidColor.rgb);
}
