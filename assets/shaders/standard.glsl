// Solid things: a colour, perhaps a picture, some shine, some glow, and all that happens to them.
value colour _Color 1 1 1 1
value texture _MainTex white
value vector _MainTexTiling 1 1         // how often the picture repeats
value vector _MainTexOffset 0 0
value number _Tiles 0                   // it repeats every so many units of the world; 0: by the mesh
value number _Shine 0.15                // how strongly lights are mirrored
value number _Roughness 0.6             // and how sharply: 0 wet, 1 dull
value number _Softness 0                // light reaches around: cloth, leaves, skin
value number _Variety 0                 // one object is a little lighter than the next
value number _Mottle 0                  // and each surface isn't even
value texture _MottleTex noise

// What lies in the depths fades to the colour of the void, which is another one by night.
global vec4 _GlobalFadeColor
global vec4 g_NightFadeColor
global float _Night

// Light of its own
value colour _EmissionColor 0 0 0 1
value colour _GlowColor 1 1 1 1
value number _Glow 0                    // its own colour, tinted with _GlowColor
value number _GlowMulti 1               // as often
value number _GlowStrength 0            // _GlowColor alone
same _GlowStrength _MainGlow _ShineGlow _BaseGlow _RespawnGlow _Power _Fade

// What opens holes
value number _Cutoff 0                  // where the picture is more transparent than this
value number _Alpha 1                   // 0 to 1: the surface gets thinner, pixel by pixel
same _Alpha _MainAlpha
value number _DissolveAmount 0          // 0 to 1: eaten away, with a glowing edge
same _DissolveAmount _Dissolve _Decay _SliceAmount
value number _DissolveRange 1           // the amount at which nothing is left
value number _DissolveReach 0           // it spreads from _SourcePoint and ends so far away; 0: everywhere at once
value colour _DissolveColor 1 0.5 0.2 1
value texture _DissolveTex noise
value vector _DissolveTexOffset 0 0
value number _Reveal 0                  // 1: there is nothing beyond _Radius

// What runs over it
value vector _SourcePoint 0 0 0 1       // in the world; w 1: the object's own place
same _SourcePoint _PulseOrigin
value number _Radius -1                 // of a ring of light around _SourcePoint; below 0: none
same _Radius _PulseRadius
value number _RimWidth 0.1              // of the ring, as a part of its radius
value colour _PulseColor 0.5 0.85 1 1
value number _ShineOffset 0             // 0 to 1: a bright band runs across the object
value number _ShineSize 1.5             // half the way that it runs, in units
value number _Cracked 0                 // 0 to 1: cracks spread, with light in them
same _Cracked _CrackAmount
value colour _CrackColor 1 0.45 0.15 1
value texture _CrackTex cracks
value number _RimTween 0                // 0 to 1: its outline glows
value colour _RimColor 0.6 0.9 1 1

// How its colours change
value number _Blend 0                   // 0 to 1: _Color2 covers them
value colour _Color2 1 1 1 1
value number _Saturation 1              // 0: grey
value number _FinalSaturation 1         // the same, with its glow
value number _PlayerY -1000             // darker towards this height
value number _ShowSilhouette -1         // 1: seen through whatever hides it

part SILHOUETTE _ShowSilhouette
part HOLES _Cutoff _Alpha _DissolveAmount _Reveal
part PICTURE _MainTex
part GRAIN _Variety _Mottle
part MARKS _Radius _ShineOffset _Cracked _RimTween _Blend _Saturation _FinalSaturation _PlayerY

[surface]
// Around a shape, on the side that a place of it faces.
vec2 flatOn(vec3 shapePlace) {
    vec3 n = abs(cross(dFdx(shapePlace), dFdy(shapePlace)));
    return n.y > max(n.x, n.z) ? shapePlace.xz : n.x > n.z ? shapePlace.zy : shapePlace.xy;
}

vec3 sourcePoint(Surface s) { return mix(_SourcePoint.xyz, s.objectPlace, _SourcePoint.w); }

#ifdef HOLES
void openHoles(inout Surface s, float pictureAlpha) {
    if (pictureAlpha < _Cutoff) discard;
#if BLEND == 0
    if (_Alpha < 1.0 && _Alpha <= grainAt(gl_FragCoord.xy)) discard;
#else
    s.alpha *= _Alpha;
#endif
    float far = distance(s.place, sourcePoint(s));
    if (_Reveal > 0.0 && far > _Radius) discard;

    float order = texture(_DissolveTex, flatOn(s.shapePlace) * 0.9 + _DissolveTexOffset.xy).g;
    order = smoothstep(0.22, 0.78, order);
    if (_DissolveReach > 0.0) order = order * 0.25 + 0.75 * min(far / _DissolveReach, 1.0);
    float left = order - _DissolveAmount / _DissolveRange * 1.1 + 0.0999;
    if (_DissolveAmount > 0.0 && left < 0.1) discard;
    s.glow += _DissolveColor.rgb * 4.0 * smoothstep(0.18, 0.1, left) * step(1e-4, _DissolveAmount);
}
#endif

#ifdef MARKS
float greyOf(vec3 c) { return dot(c, vec3(0.3, 0.59, 0.11)); }

void mark(inout Surface s) {
    s.colour = mix(mix(vec3(greyOf(s.colour)), s.colour, _Saturation), _Color2.rgb, _Blend);
    s.openness *= clamp(0.3 + 0.5 * (s.place.y - _PlayerY), 0.0, 1.0);

    vec3 from = s.place - sourcePoint(s);
    float ring = _Radius <= 0.0 ? 0.0 : clamp(1.0 - abs(length(from) - _Radius) / (_RimWidth * _Radius + 0.05), 0.0, 1.0);

    vec3 crack = texture(_CrackTex, flatOn(s.shapePlace) * 0.5).rgb;
    float open = clamp(_Cracked * 1.6 - crack.g * 0.6, 0.0, 1.0) * 0.3;
    float inside = smoothstep(open, open * 0.4, crack.r) * step(1e-3, open);
    s.colour *= 1.0 - 0.9 * inside;
    s.shine *= 1.0 - inside;
    s.glow += _CrackColor.rgb * smoothstep(open * 0.6, 0.0, crack.r) * step(1e-3, open) * (0.4 + 2.0 * _Cracked + 6.0 * ring);
    s.glow += _PulseColor.rgb * ring * ring;

    float band = dot(from, vec3(0.55, 0.7, 0.45)) / _ShineSize - (_ShineOffset * 2.4 - 1.2);
    s.glow += vec3(0.9) * smoothstep(0.16, 0.0, abs(band)) * smoothstep(0.0, 0.15, _ShineOffset) * smoothstep(1.0, 0.85, _ShineOffset);

    float edge = 1.0 - max(dot(s.normal, s.toCamera), 0.0);
    s.glow += _RimColor.rgb * _RimTween * 2.0 * edge * edge * edge;
    s.colour = mix(vec3(greyOf(s.colour)), s.colour, _FinalSaturation);
    s.glow = mix(vec3(greyOf(s.glow)), s.glow, _FinalSaturation);
}
#endif

float chanceOf(vec3 place) {
    return fract(sin(dot(floor(place * 7.0 + 0.5), vec3(12.9898, 78.233, 37.719))) * 43758.5453);
}

void paint(inout Surface s) {
    vec4 picture = vec4(1);
#ifdef PICTURE
    vec2 uv = s.uv * _MainTexTiling.xy;
    if (_Tiles > 0.0) {
        vec3 n = abs(s.normal);
        uv = (n.y > max(n.x, n.z) ? s.place.xz : n.x > n.z ? s.place.zy : s.place.xy) / _Tiles;
    }
    picture = colourAt(_MainTex, uv + _MainTexOffset.xy);
#endif
    s.colour = picture.rgb * _Color.rgb * s.paint.rgb;
    s.alpha *= picture.a * _Color.a;
    float deep = clamp((fogPlaces.z - s.place.y) / fogPlaces.w, 0.0, 1.0);
    vec4 fades = mix(vec4(toLinear(_GlobalFadeColor.rgb), _GlobalFadeColor.a), g_NightFadeColor, _Night);
    s.fog = mix(s.fog, fades.rgb, fades.a * max(deep, _Night));
#ifdef GRAIN
    float spots = textureLod(_MottleTex, s.place.xz * 0.11 + s.place.y * vec2(0.13, 0.07), 0.0).r;
    s.colour *= (1.0 + _Variety * (chanceOf(s.objectPlace) - 0.5)) * (1.0 + _Mottle * (spots - 0.5) * 2.0);
#endif
    s.glow = _EmissionColor.rgb + _GlowColor.rgb * (s.colour * (_Glow * _GlowMulti) + _GlowStrength);
    s.shine = _Shine;
    s.roughness = _Roughness;
    s.softness = _Softness;
#ifdef MARKS
    mark(s);
#endif
#ifdef HOLES
    openHoles(s, picture.a * s.paint.a);
#endif
}
