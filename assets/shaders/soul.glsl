// A soul: its edges are drawn out into threads along _NoiseDirection.
like ghost
value vector _NoiseDirection 0 0 0

[points]
void shape(inout Point p) {
    float threads = fract(sin(dot(floor(p.place.xz * 9.0), vec2(12.9898, 78.233))) * 43758.5453);
    p.place += _NoiseDirection.xyz * threads * threads * 0.5;
    p.place.x += sin(seconds * 2.0 + p.place.y * 4.0) * 0.03 * clamp(p.place.y - p.objectPlace.y, 0.0, 1.0);
}
