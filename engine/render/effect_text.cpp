/*
 * Holds the GLSL texts of the screen passes. ScreenPass joins `corners` with the common text to a
 * vertex shader, and the common text, `head` and one of the other texts to a fragment shader. The
 * uniform names are looked up by string in the effect chain, so a name changed here must change
 * there too. Several texts depend on each other: what the occlusion blur shifts, its readers shift
 * back, and the bloom texts work on each other's results.
 */
#include "engine/render/effect_text.h"

namespace effectText {

// One triangle covers the whole target without a vertex buffer. Vertices 0, 1 and 2 get `uv` (0,
// 0), (2, 0) and (0, 2), hence the clip positions (-1, -1), (3, -1) and (-1, 3). Inside the target
// `uv` runs from 0 to 1.
const char* const corners = R"(
out vec2 uv;
void main() {
    uv = vec2(gl_VertexID == 1 ? 2.0 : 0.0, gl_VertexID == 2 ? 2.0 : 0.0);
    gl_Position = vec4(uv * 2.0 - 1.0, 0, 1);
}
)";

// Comes before the text of each pass, which must not declare these names again.
const char* const head = R"(
in vec2 uv;
out vec4 result;
)";

// Alpha is passed on because `copyPicture` blends by it.
const char* const copy = R"(
uniform sampler2D picture;
void main() { result = texture(picture, uv); }
)";

// In view space, which is much cheaper than reconstructing world positions.
const char* const occlusion = R"(
uniform sampler2D depth;
uniform vec4 lens, depthLens;  // parts of the inverse projection
uniform float radius, pixelsPerUnit;

vec3 placeAt(vec2 at) {
    vec2 far = depthLens.xz * (texture(depth, at).r * 2.0 - 1.0) + depthLens.yw;
    return vec3(at * lens.xy + lens.zw, far.x) / far.y;
}

void main() {
    vec3 place = placeAt(uv);
    vec2 pixel = pictureSize.zw;
    // The normal from the nearer neighbour on each axis, since depth jumps at edges.
    vec3 left = place - placeAt(uv - vec2(pixel.x, 0)), right = placeAt(uv + vec2(pixel.x, 0)) - place;
    vec3 below = place - placeAt(uv - vec2(0, pixel.y)), above = placeAt(uv + vec2(0, pixel.y)) - place;
    vec3 across = dot(left, left) < dot(right, right) ? left : right;
    vec3 upwards = dot(below, below) < dot(above, above) ? below : above;
    vec3 normal = normalize(cross(upwards, across));

    float away = cameraForward.w > 0.0 ? 1.0 : place.z;
    vec2 reach = clamp(radius * pixelsPerUnit / away, 2.0, 60.0) * pixel;
    float turn = grainAt(gl_FragCoord.xy) * 6.2831853;
    vec2 way = vec2(cos(turn), sin(turn));
    float hidden = 0.0;
    const int samples = 9;
    for (int i = 0; i < samples; ++i) {
        vec3 there = placeAt(uv + way * reach * ((float(i) + 0.5) / float(samples))) - place;
        float length2 = dot(there, there);
        float near = max(1.0 - length2 / (radius * radius), 0.0);
        hidden += max(dot(there, normal) - 0.06 * radius, 0.0) * near / (sqrt(length2) + 0.02 * radius);
        way = vec2(-0.5 * way.x - 0.8660254 * way.y, 0.8660254 * way.x - 0.5 * way.y);  // turned by 120 degrees
    }
    result = vec4(clamp(1.0 - 2.2 * hidden / float(samples), 0.0, 1.0));
}
)";

// Box blur of 4 by 4 pixels. Its centre lies half a pixel up and to the right.
const char* const occlusionBlur = R"(
uniform sampler2D openness;
void main() {
    vec2 pixel = 1.0 / vec2(textureSize(openness, 0));
    result = 0.25 * (texture(openness, uv - 0.5 * pixel) + texture(openness, uv + 1.5 * pixel) +
                     texture(openness, uv + vec2(-0.5, 1.5) * pixel) + texture(openness, uv + vec2(1.5, -0.5) * pixel));
}
)";

// Half a pixel is subtracted to undo the shift of the blur. Full openness gives white, which
// leaves the light unchanged when multiplied; openness 0 at strength 0.5 gives the middle between
// `baseColour` and white. The grading text has the same formula for quick mode, so the two should
// change together.
const char* const occlusionApply = R"(
uniform sampler2D openness;
uniform vec4 baseColour;
uniform float strength;
void main() {
    float open = texture(openness, uv - 0.5 / vec2(textureSize(openness, 0))).r;
    result = vec4(mix(baseColour.rgb, vec3(1), mix(1.0, open, strength)), 1);
}
)";

// Blur grows with the distance from the focus: with focus 10 and opening 4 it is 2 pixels at
// distance 20 and 4 pixels at distance 5. The limit of 14 is also the radius of the spiral of 22
// samples, whose square root spreads them evenly over the disc. A sample counts if its own blur
// reaches this pixel, but its blur is held between half and twice that of the pixel. So a pixel in
// focus, with blur 0, takes nothing from its neighbours. The weights start at 1 and can't sum to
// 0.
const char* const depthOfField = R"(
uniform sampler2D light, depth;
uniform float focus, opening;  // focus distance; circle of confusion at infinity, radius in pixels

float blurAt(vec2 at) {
    vec4 there = clipToWorld * vec4(vec3(at, texture(depth, at).r) * 2.0 - 1.0, 1);
    float away = dot(there.xyz / there.w - cameraPlace.xyz, cameraForward.xyz);
    return clamp(opening * abs(away - focus) / max(away, 0.01), 0.0, 14.0);
}

void main() {
    float own = blurAt(uv);
    vec4 sum = texture(light, uv);
    float weights = 1.0;
    for (int i = 1; i <= 22; ++i) {
        float angle = float(i) * 2.39996, far = sqrt(float(i) / 22.0) * 14.0;
        vec2 at = uv + vec2(cos(angle), sin(angle)) * far * pictureSize.zw;
        float reaches = clamp(max(min(blurAt(at), own * 2.0), own * 0.5) - far + 1.0, 0.0, 1.0);
        sum += texture(light, at) * reaches;
        weights += reaches;
    }
    result = sum / weights;
}
)";

// Only the part above the threshold passes: brightness 3 at threshold 1 keeps two thirds of the
// colour. With three black samples and one of brightness 99, the weights are 1, 1, 1 and 0.01, so
// the result is about 0.33 instead of the 24.5 of a plain average. The lower limit of the divisor
// protects black pixels.
const char* const bloomFirst = R"(
uniform sampler2D light;
uniform float threshold;
void main() {
    vec2 pixel = 1.0 / vec2(textureSize(light, 0));
    vec3 sum = vec3(0);
    float weights = 0.0;
    for (float y = -1.0; y < 2.0; y += 2.0)
        for (float x = -1.0; x < 2.0; x += 2.0) {
            vec3 c = texture(light, uv + vec2(x, y) * pixel).rgb;
            if (any(isnan(c))) c = vec3(0);  // a NaN would spread over the picture
            float bright = max(c.r, max(c.g, c.b));
            // Weighted by brightness, else single bright pixels flicker.
            float weight = 1.0 / (1.0 + bright);
            sum += c * max(bright - threshold, 0.0) / max(bright, 1e-4) * weight;
            weights += weight;
        }
    result = vec4(sum / weights, 1);
}
)";

// The centre counts four times and each corner once, eight in all, so an even area keeps its
// brightness.
const char* const bloomDown = R"(
uniform sampler2D light;
void main() {
    vec2 pixel = 1.0 / vec2(textureSize(light, 0));
    vec4 sum = texture(light, uv) * 4.0;
    for (float y = -1.0; y < 2.0; y += 2.0)
        for (float x = -1.0; x < 2.0; x += 2.0) sum += texture(light, uv + vec2(x, y) * pixel);
    result = sum / 8.0;
}
)";

// Mixes instead of adding, so the glow doesn't get brighter with more steps. With three steps and
// a spread of 0.5 their shares are 0.5, 0.25 and 0.25, from the sharpest to the widest.
const char* const bloomUp = R"(
uniform sampler2D light, wider;
uniform float spread;
void main() {
    vec2 pixel = 1.0 / vec2(textureSize(wider, 0));
    vec3 sum = vec3(0);
    for (float y = -0.5; y < 1.0; y += 1.0)
        for (float x = -0.5; x < 1.0; x += 1.0) sum += texture(wider, uv + vec2(x, y) * pixel).rgb;
    result = vec4(mix(texture(light, uv).rgb, sum * 0.25, spread), 1);
}
)";

// The order matters. Fringe, occlusion, glow, exposure and the filmic curve work on linear light,
// with occlusion before glow so that the glow isn't darkened; tints, saturation, contrast,
// vignette and noise work on gamma values. The shadow tint fades with brightness and the highlight
// tint grows: at grey 0.2 their factors are 0.32 and 0.02. Colours are divided by alpha before the
// curves and multiplied again at the end. A pixel with alpha 0 but red 0.2 has `shown` 1 and is
// kept. Dithering stays on at grain 0.
const char* const grade = R"(
uniform sampler2D light, glow, openness;
uniform float glowStrength, occlusion, fringe, exposure, filmic, contrast, saturation, grain, chance;
uniform vec4 closedColour, filterColour, shadowTint, highlightTint, vignetteColour, vignetteShape;

vec3 toGamma(vec3 c) {
    // Approximation of the sRGB curve by square roots: pow is slow in software rendering.
    vec3 root = sqrt(clamp(c, 0.0, 1.0)), root4 = sqrt(root), root8 = sqrt(root4);
    return max(0.662002687 * root + 0.684122060 * root4 - 0.323583601 * root8 - 0.0225411470 * c, 0.0);
}

void main() {
    vec4 here = texelFetch(light, ivec2(gl_FragCoord.xy), 0);
    vec3 c = here.rgb;
    // Loops instead of conditions, see lampLight.
    for (int i = 0; i < (fringe > 0.0 ? 1 : 0); ++i) {
        vec2 off = (uv - 0.5) * dot(uv - 0.5, uv - 0.5) * fringe * 0.3;
        c.r = texture(light, uv - off).r;
        c.b = texture(light, uv + off).b;
    }
    for (int i = 0; i < (occlusion > 0.0 ? 1 : 0); ++i) {
        float open = texture(openness, uv - 0.5 / vec2(textureSize(openness, 0))).r;
        c *= mix(closedColour.rgb, vec3(1), mix(1.0, open, occlusion));
    }
    if (glowStrength > 0.0) c += texture(glow, uv).rgb * glowStrength;
    // Colours of see-through pictures are premultiplied by alpha.
    if (here.a > 0.001 && here.a < 1.0) c /= here.a;
    c *= exposure * filterColour.rgb;
    if (filmic > 0.0) {
        // Some crosstalk between the channels, so that bright saturated colours turn towards white.
        c = mix(c, vec3(dot(c, vec3(0.3333))), 0.1);
        c = c * (2.51 * c + 0.03) / (c * (2.43 * c + 0.59) + 0.14);
    }
    c = toGamma(c);

    float grey = dot(c, vec3(0.299, 0.587, 0.114));
    c += (shadowTint.rgb - 0.5) * (1.0 - grey) * (1.0 - grey) * 0.5;
    c += (highlightTint.rgb - 0.5) * grey * grey * 0.5;
    c = mix(vec3(grey), c, saturation);
    c = (c - 0.5) * contrast + 0.5;

    vec2 off = abs(uv - 0.5) * vignetteShape.x * 3.0;
    off.x *= mix(1.0, pictureSize.x * pictureSize.w, vignetteShape.z * 0.5);
    float inside = pow(clamp(1.0 - dot(off, off), 0.0, 1.0), vignetteShape.y * 5.0);
    c *= mix(vignetteColour.rgb, vec3(1), vignetteShape.x > 0.0 ? inside : 1.0);

    // Dithering against banding.
    c += (grainAt(gl_FragCoord.xy + chance * 97.0) - 0.5) * (grain * (1.0 - 0.6 * grey) + 1.0 / 255.0);
    // Additive light has no alpha but must be kept.
    float shown = here.a > 0.001 ? here.a : step(1e-4, max(here.r, max(here.g, here.b)));
    result = vec4(clamp(c, 0.0, 1.0) * shown, here.a);
}
)";

// FXAA: blurs along edges, whose direction follows from the brightness of the neighbours.
const char* const edges = R"(
uniform sampler2D picture;
uniform float sharpness;

float brightness(vec3 c) { return dot(c, vec3(0.299, 0.587, 0.114)); }
float brightnessAt(ivec2 pixel) {
    return brightness(texelFetch(picture, clamp(pixel, ivec2(0), textureSize(picture, 0) - 1), 0).rgb);
}

void main() {
    vec2 pixel = pictureSize.zw;
    ivec2 at = ivec2(gl_FragCoord.xy);
    vec4 here = texelFetch(picture, at, 0);
    float own = brightness(here.rgb);
    float a = brightnessAt(at + ivec2(-1, -1)), b = brightnessAt(at + ivec2(1, -1));
    float c = brightnessAt(at + ivec2(-1, 1)), d = brightnessAt(at + ivec2(1, 1));
    float least = min(own, min(min(a, b), min(c, d))), most = max(own, max(max(a, b), max(c, d)));
    vec2 along = vec2((c + d) - (a + b), (a + c) - (b + d));
    along /= min(abs(along.x), abs(along.y)) + max((a + b + c + d) * 0.03, 0.008);
    along = clamp(along, -8.0, 8.0) * pixel;
    result = here;
    // A loop, because software rendering skips empty loops, but computes both sides of a condition.
    int edges = most - least < max(0.04, most * 0.12) ? 0 : 1;
    for (int i = 0; i < edges; ++i) {
        vec3 near = 0.5 * (texture(picture, uv - along / 6.0).rgb + texture(picture, uv + along / 6.0).rgb);
        vec3 wide = 0.5 * near + 0.25 * (texture(picture, uv - along * 0.5).rgb + texture(picture, uv + along * 0.5).rgb);
        float wideBrightness = brightness(wide);
        result.rgb = wideBrightness < least || wideBrightness > most ? near : wide;
    }
    result.rgb *= 1.0 + clamp(sharpness * (own - 0.25 * (a + b + c + d)) / max(own, 0.2), -0.12, 0.12);
}
)";

}  // namespace effectText
