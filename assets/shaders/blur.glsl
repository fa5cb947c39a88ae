// One pass of a soft blur, across or upwards.
kind screen
value texture _MainTex white
value vector _Step 0.002 0              // from one sample to the next, as part of the picture

[surface]
void paint(inout Surface s) {
    vec4 sum = texture(_MainTex, s.uv) * 0.2270;
    for (float i = 1.0; i < 4.5; i += 1.0) {
        float weight = i < 1.5 ? 0.1946 : i < 2.5 ? 0.1216 : i < 3.5 ? 0.0541 : 0.0162;
        sum += (texture(_MainTex, s.uv + _Step.xy * i) + texture(_MainTex, s.uv - _Step.xy * i)) * weight;
    }
    s.colour = sum.rgb;
    s.alpha = sum.a;
}
