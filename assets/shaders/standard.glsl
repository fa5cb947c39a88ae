// Solid things: a colour, perhaps a picture, some shine, some glow.
value colour _Color 1 1 1 1
value texture _MainTex white
value colour _EmissionColor 0 0 0 1     // light of its own
value number _Glow 0                    // its own colour as light, on top
value number _Shine 0.15                // how strongly lights are mirrored
value number _Roughness 0.6             // and how sharply: 0 wet, 1 dull
value number _Softness 0                // light reaches around: cloth, leaves, skin
value number _Tiles 0                   // the picture repeats every so many units of the world; 0: by the mesh
value number _Variety 0                 // one object is a little lighter than the next
value number _Mottle 0                  // and each surface isn't even
value number _Cutoff 0                  // holes where the picture is more transparent than this
value number _DissolveAmount 0          // 0 to 1: eaten away by noise, with a glowing edge
value colour _DissolveColor 1 0.5 0.2 1
value texture _DissolveTex noise
holes _Cutoff _DissolveAmount

[surface]
float chanceOf(vec3 place) {
    return fract(sin(dot(floor(place * 7.0 + 0.5), vec3(12.9898, 78.233, 37.719))) * 43758.5453);
}

void paint(inout Surface s) {
    vec2 uv = s.uv;
    if (_Tiles > 0.0) {
        vec3 n = abs(s.normal);
        uv = n.y > max(n.x, n.z) ? s.place.xz : n.x > n.z ? s.place.zy : s.place.xy;
        uv /= _Tiles;
    }
    vec4 picture = colourAt(_MainTex, uv);
#ifdef HOLES
    if (_Cutoff > 0.0 && picture.a * s.paint.a < _Cutoff) discard;
#endif

    s.colour = picture.rgb * _Color.rgb * s.paint.rgb;
    s.colour *= 1.0 + _Variety * (chanceOf(s.objectPlace) - 0.5);
    if (_Mottle > 0.0) {
        float spots = texture(_DissolveTex, s.place.xz * 0.11 + s.place.y * vec2(0.13, 0.07)).r;
        s.colour *= 1.0 + _Mottle * (spots - 0.5) * 2.0;
    }
    s.glow = _EmissionColor.rgb + s.colour * _Glow;
    s.shine = _Shine;
    s.roughness = _Roughness;
    s.softness = _Softness;

#ifdef HOLES
    if (_DissolveAmount > 0.0) {
        float left = texture(_DissolveTex, s.uv * 0.7 + s.place.xz * 0.2).g * 1.2 - 0.1 - _DissolveAmount * 1.1;
        if (left < 0.0) discard;
        s.glow += _DissolveColor.rgb * 4.0 * smoothstep(0.08, 0.0, left);
    }
#endif
}
