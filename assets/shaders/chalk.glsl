// Letters written with chalk: grains are missing. Other random numbers move them (TextNoise).
kind canvas
blend alpha
value texture _MainTex white
value vector _RandomNum 0 0 0 0
value number _Missing 0.35  // share of the grains

[surface]
void paint(inout Surface s) {
    vec2 grain = floor(s.uv * 1500.0) + floor(_RandomNum.xy);
    float there = fract(sin(dot(grain, vec2(12.9898, 78.233))) * 43758.5453);
    s.alpha *= there < _Missing ? 0.6 : 1.0;
}
