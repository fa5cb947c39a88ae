// Still water seen from above: dark where it is deep, lights glitter on its small waves.
value colour _Color 0.08 0.22 0.27 1
value colour _SkyColor 0.45 0.62 0.72 1
value texture _Waves noise
value number _Speed 0.03
value number _Size 5                    // of the waves, in units of the world
value number _Height 0.35
value number _WobbleStrength 6          // above 6 it heaves, as after something heavy fell into it
value number _WobbleSpeed 4

[surface]
vec2 slope(vec2 at, vec2 way) {
    vec4 waves = texture(_Waves, at / _Size + way * seconds * _Speed);
    return waves.rg - 0.47;
}

void paint(inout Surface s) {
    vec2 bend = slope(s.place.xz, vec2(1, 0.4)) + slope(s.place.zx * 1.7, vec2(-0.6, 1));
    float heave = max(_WobbleStrength - 6.0, 0.0) * 0.1;
    bend += heave * vec2(sin(s.place.x * 0.7 + seconds * _WobbleSpeed), sin(s.place.z * 0.6 - seconds * _WobbleSpeed));
    s.normal = normalize(vec3(bend.x * _Height, 1, bend.y * _Height));
    float grazing = pow(1.0 - max(dot(s.normal, s.toCamera), 0.0), 3.0);
    s.colour = mix(_Color.rgb, _SkyColor.rgb, clamp(grazing * 2.0, 0.0, 1.0));
    s.shine = 0.9;
    s.roughness = 0.12;
}
