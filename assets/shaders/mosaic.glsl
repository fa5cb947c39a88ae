// Many small pieces that lie each at its own angle: the leaves of a hedge, gravel.
value colour _Color 1 1 1 1
value number _Size 0.12                 // of a piece, in units
value number _Tilt 0.7                  // how far they turn aside
value number _Variety 0.35              // one is lighter than the next
value number _Gaps 0.6                  // how dark it is between them
value number _Mottle 0.3                // and larger spots
value number _Shine 0.05                // as in `standard`
value number _Roughness 0.7
value number _Softness 0
value texture _Pieces cracks

[surface]
vec2 flatOn(vec3 place, vec3 n) { return n.y > max(n.x, n.z) ? place.xz : n.x > n.z ? place.zy : place.xy; }

void paint(inout Surface s) {
    vec3 n = abs(s.normal);
    vec2 on = flatOn(s.place, n);
    // How large a pixel is: where the side changes, `on` itself leaps, which would draw a line.
    vec2 across = flatOn(dFdx(s.place), n), down = flatOn(dFdy(s.place), n);
    // Two layers, the second one turned, hide that the picture repeats.
    float scale = 1.0 / (_Size * 6.0);
    mat2 turned = mat2(0.6, 0.8, -0.8, 0.6) * 0.83;
    vec2 at = on * scale;
    vec2 upper = textureGrad(_Pieces, at, across * scale, down * scale).rg;
    vec2 lower = textureGrad(_Pieces, turned * at + 0.37, turned * across * scale, turned * down * scale).rg;
    bool isUpper = upper.g > 0.35;
    vec2 piece = isUpper ? upper : lower;
    float spots = textureLod(_Pieces, on * 0.021, 0.0).g;

    s.colour = _Color.rgb * s.paint.rgb * (1.0 + _Variety * (piece.g - 0.5)) * (1.0 + _Mottle * (spots - 0.5));
    s.colour *= 1.0 - _Gaps * (1.0 - smoothstep(0.0, 0.25, piece.r)) - (isUpper ? 0.0 : 0.4 * _Gaps);
    vec2 aside = fract(piece.g * vec2(17.3, 31.7)) - 0.5;
    s.normal = normalize(s.normal + _Tilt * vec3(aside.x, 0.25, aside.y));
    s.shine = _Shine;
    s.roughness = _Roughness;
    s.softness = _Softness;
}
