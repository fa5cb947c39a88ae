// Snow: the wind has blown it into low waves, and it sparkles.
value colour _Color 1 1 1 1
value texture _Waves noise
value number _Size 9                    // of the waves, in units of the world
value number _Height 3.6
value number _Roughness 0.8
value number _Softness 0.3

[surface]
float heightAt(vec2 at) {
    return textureLod(_Waves, at / _Size * vec2(0.55, 1.0), 2.0).r * 1.2;
}

void paint(inout Surface s) {
    const float reach = 0.4;
    vec2 at = s.place.xz;
    float here = heightAt(at);
    vec2 slope = vec2(heightAt(at + vec2(reach, 0)), heightAt(at + vec2(0, reach))) - here;
    float up = clamp(s.normal.y, 0.0, 1.0);
    s.normal = normalize(s.normal - vec3(slope.x, 0, slope.y) * _Height * up / reach);
    s.colour = _Color.rgb * s.paint.rgb * (1.0 + 0.5 * (here - 0.65) * up);
    vec2 grain = floor(at * 28.0);
    float spark = fract(sin(dot(grain, vec2(12.9898, 78.233))) * 43758.5453);
    s.glow = vec3(0.5) * step(0.9985, spark) * up;
    s.shine = 0.1;
    s.roughness = _Roughness;
    s.softness = _Softness;
}
