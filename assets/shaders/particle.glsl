// Smoke, dust, drops, lines: seen through, without shadow.
blend alpha
light off
sides both
value colour _Color 1 1 1 1
value texture _MainTex dot
value vector _MainTexTiling 1 1
value vector _MainTexOffset 0 0
value number _Glow 1                    // times its colour
value colour _EmissionColor 0 0 0 1     // light on top
value number _Hardness 0                // 1: its edge is sharp, not as soft as the picture
value number _Lit 0                     // 1: as bright as the sky and the sun make it
part SKYLIT _Lit
part HARD _Hardness

[surface]
void paint(inout Surface s) {
    vec4 picture = colourAt(_MainTex, s.uv * _MainTexTiling.xy + _MainTexOffset.xy);
    vec3 colour = _Color.rgb * _Glow;
#ifdef SKYLIT
    colour *= mix(vec3(1), ambientLight.rgb + 0.35 * sunColour.rgb, _Lit);
#endif
#ifdef HARD
    picture.a = mix(picture.a, smoothstep(0.25, 0.4, picture.a), _Hardness);
#endif
    s.colour *= picture.rgb * (colour + _EmissionColor.rgb);
    s.alpha *= picture.a * _Color.a;
}
