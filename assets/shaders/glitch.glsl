// A picture that comes apart: strips move sideways and lose their colours.
kind screen
value texture _MainTex white
value number _Power 0                   // 0 to 1

[surface]
float chance(float of) { return fract(sin(of * 127.1 + floor(seconds * 14.0) * 31.7) * 43758.5453); }

void paint(inout Surface s) {
    float strip = floor(s.uv.y * mix(6.0, 40.0, chance(1.0)));
    float push = (chance(strip) - 0.5) * step(1.0 - _Power, chance(strip + 0.5)) * _Power * 0.2;
    vec2 at = s.uv + vec2(push, 0);
    s.colour = vec3(texture(_MainTex, at + vec2(0.01 * _Power, 0)).r, texture(_MainTex, at).g,
                    texture(_MainTex, at - vec2(0.01 * _Power, 0)).b);
}
