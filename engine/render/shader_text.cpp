/*
 * Supplies the GLSL text that is set around the functions of a shader file to make a whole
 * program. A vertex text sets objectAt, places the point and hands values on under names that
 * begin with "at". The matching fragment text fills a Surface from them, lets the file's paint
 * function change it and turns the outcome into a pixel. Names such as objectAt, SLOTS, BLEND, LIT
 * and paint are used here without being declared, so they must stand in front of the text that
 * uses them. Array sizes and uniform names have to agree with shader_text.h, since the compiler of
 * neither language can compare the two.
 */
#include "engine/render/shader_text.h"

namespace shaderText {

// Must come first in a program: GLSL ES accepts the version only on the very first line, which is
// why this string, unlike most others here, doesn't start with a line break. onShadowMap moves the
// place along its normal before it applies the three rows, which keeps lit surfaces from shadowing
// themselves; x and y of the result are the place on the map and z is the depth to compare.
// toLinear approximates the sRGB curve by a polynomial whose factors add up to 1, so that white
// stays white.
const char* const common = R"(#version 300 es
precision highp float;
precision highp int;
precision highp sampler2D;
precision highp sampler2DShadow;
precision highp usampler2D;

// The struct View.
uniform mat4 worldToClip, clipToWorld;
uniform vec4 cameraPlace, cameraForward, pictureSize, depthRange;
uniform vec4 ambientLight, groundLight, fogColour, fogPlaces;
uniform vec4 shadowX, shadowY, shadowZ, shadowMeasures, cookieRight, cookieUp;
uniform vec4 sunDirection, sunColour;
uniform vec4 secondSunDirection, secondSunColour, thirdSunDirection, thirdSunColour;
layout(std140) uniform Objects { vec4 objects[1024]; };

// Wraps every 1000 seconds: frequencies of whole thousandths continue without a jump.
#define seconds cameraPlace.w

struct Point {
    vec3 place, normal;
    vec2 uv;
    vec4 paint;
    vec3 objectPlace;
};
struct Surface {
    vec3 place, normal, toCamera, objectPlace;
    vec3 shapePlace;  // in mesh space, before skinning
    vec2 uv;
    vec4 paint;
    vec3 colour;
    float alpha;
    vec3 glow;
    float shine, roughness, softness, openness;
    vec3 fog;         // what it fades to
};

vec3 towardsCamera(vec3 place) {
    return cameraForward.w > 0.0 ? -cameraForward.xyz : normalize(cameraPlace.xyz - place);
}

// Where a place lies in the shadow map, and on the sun's cookie.
vec3 onShadowMap(vec3 place, vec3 normal) {
    vec4 from = vec4(place + normal * shadowMeasures.z, 1);
    return vec3(dot(shadowX, from), dot(shadowY, from), dot(shadowZ, from));
}
vec2 onCookie(vec3 place) { return vec2(dot(place, cookieRight.xyz), dot(place, cookieUp.xyz)); }

// Interleaved gradient noise, 0 to 1.
float grainAt(vec2 pixel) { return fract(52.9829189 * fract(dot(pixel, vec2(0.06711056, 0.00583715)))); }

vec3 toLinear(vec3 c) { return c * (c * (c * 0.305306011 + 0.682171111) + 0.012522878); }
vec4 colourAt(sampler2D picture, vec2 uv) {
    vec4 c = texture(picture, uv);
    return vec4(toLinear(c.rgb), c.a);
}
)";

// The rows of the transform hold the object's axes as columns, and their w the object's place. A
// vector times a matrix gives the dot product with each column, which undoes the rotation without
// an inverse, as long as the axes are perpendicular. The axes are normalized first, so scale is
// not undone: in an object scaled by 2, a place 2 units to its right gives x = 2, not 1.
const char* const object = R"(
// From the world to the object's own space, in units of the world.
vec3 inObject(vec3 place) {
    vec4 row0 = objects[objectAt], row1 = objects[objectAt + 1], row2 = objects[objectAt + 2];
    mat3 axes = mat3(normalize(vec3(row0.x, row1.x, row2.x)), normalize(vec3(row0.y, row1.y, row2.y)),
                     normalize(vec3(row0.z, row1.z, row2.z)));
    return (place - vec3(row0.w, row1.w, row2.w)) * axes;
}
)";

// Instance number times SLOTS finds the instance's first vector; with 4 slots, the 1024 vectors
// hold 256 instances. For skinned meshes the weighted bone rows replace the object's transform, so
// the four weights must add up to 1 or the place shrinks towards the origin. Cofactors keep
// normals perpendicular under uneven scale: stretched by 2 along x, a normal keeps its x while y
// and z double. They also change its length, so users normalize it. shape runs before the shadow
// and clip places are computed, and moved points thus get matching ones.
const char* const points = R"(
layout(location = 0) in vec3 pointPlace;
layout(location = 1) in vec3 pointNormal;
layout(location = 2) in vec2 pointUv;
layout(location = 3) in vec4 pointPaint;
#ifdef SKINNED
layout(location = 4) in uvec4 pointBones;
layout(location = 5) in vec4 pointWeights;
layout(std140) uniform Bones { vec4 bones[768]; };
#endif
out vec3 atPlace;
out vec3 atShapePlace;
out vec3 atNormal;
out vec2 atUv;
out vec4 atPaint;
#ifdef PLACED_BY_POINTS
out vec3 atShadow;
out vec2 atCookie;
#endif
invariant gl_Position;  // equal in the program of the depth prepass

void main() {
    objectAt = gl_InstanceID * SLOTS;
#ifdef SKINNED
    vec4 row0 = vec4(0), row1 = vec4(0), row2 = vec4(0);
    for (int i = 0; i < 4; ++i) {
        int bone = int(pointBones[i]) * 3;
        row0 += bones[bone] * pointWeights[i];
        row1 += bones[bone + 1] * pointWeights[i];
        row2 += bones[bone + 2] * pointWeights[i];
    }
#else
    vec4 row0 = objects[objectAt], row1 = objects[objectAt + 1], row2 = objects[objectAt + 2];
#endif
    vec4 from = vec4(pointPlace, 1);
    // By the cofactors of the matrix; they reverse the normal of mirrored objects, whose winding is
    // reversed as well.
    vec3 turned = vec3(dot(cross(row1.xyz, row2.xyz), pointNormal), dot(cross(row2.xyz, row0.xyz), pointNormal),
                       dot(cross(row0.xyz, row1.xyz), pointNormal));

    Point p;
    p.place = vec3(dot(row0, from), dot(row1, from), dot(row2, from));
    p.normal = turned;
    p.uv = pointUv;
    p.paint = pointPaint;
    p.objectPlace = vec3(row0.w, row1.w, row2.w);
#ifdef HAS_SHAPE
    shape(p);
#endif
    atPlace = p.place;
    atShapePlace = pointPlace;
    atNormal = p.normal;
    atUv = p.uv;
    atPaint = p.paint;
#ifdef PLACED_BY_POINTS
    // What is seen from behind is lit from behind.
    atShadow = onShadowMap(p.place, normalize(p.normal) * (dot(p.normal, sunDirection.xyz) < 0.0 ? -1.0 : 1.0));
    atCookie = onCookie(p.place);
#endif
    gl_Position = worldToClip * vec4(p.place, 1);
}
)";

// Adds up ambient light, suns and the lamps of the pixel's tile. Each lamp takes three vectors, so
// 240 hold 80. A tile has four words of four bytes, each byte a lamp's number plus 1, lowest byte
// first: 0x0302 means lamp 1 at vector 3, then lamp 2 at vector 6. Bytes must follow each other
// without gaps, as a zero below a used byte would give a negative index. The macros for
// onShadowMap and onCookie have to come after the functions in common, or they would rewrite those
// definitions.
const char* const light = R"(
layout(std140) uniform Lights { vec4 lights[240]; };
uniform sampler2DShadow shadowMap, sharpShadowMap;  // the same map, filtered linearly and by the nearest texel
uniform usampler2D lightTiles;
uniform sampler2D sunCookie;

#ifdef PLACED_BY_POINTS  // each value that a pixel doesn't read saves time
in vec3 atShadow;
in vec2 atCookie;
#define onShadowMap(place, normal) atShadow
#define onCookie(place) atCookie
#endif

float sunReaches(vec3 place, vec3 normal) {
    if (shadowMeasures.x <= 0.0) return 1.0;
    vec3 at = onShadowMap(place, normal);
    vec2 outside = abs(at.xy - 0.5);
    if (max(outside.x, outside.y) > 0.5 || at.z > 1.0) return 1.0;
    at.z -= shadowMeasures.w;
    float texel = shadowMeasures.y;
#ifdef QUICK
    // A pixel is as large as the soft edge.
    vec3 near = vec3(0.7 * texel, -0.7 * texel, 0);
    float open = 0.5 * (texture(sharpShadowMap, at + near.xyz) + texture(sharpShadowMap, at + near.yxz));
    return mix(1.0, open, shadowMeasures.x);
#else
    // Four corners tell whether the pixel is near the edge of a shadow. Most aren't.
    vec3 far = vec3(2.0 * texel, -2.0 * texel, 0);
    float sum = texture(sharpShadowMap, at + far.yyz) + texture(sharpShadowMap, at + far.xyz) +
                texture(sharpShadowMap, at + far.yxz) + texture(sharpShadowMap, at + far.xxz);
    // Edges get four filtered samples on a rotated grid.
    int samples = sum <= 0.0 || sum >= 4.0 ? 0 : 4;
    if (samples > 0) sum = 0.0;
    vec2 off = vec2(0.6, 1.7) * texel;
    for (int i = 0; i < samples; ++i) {
        sum += texture(shadowMap, at + vec3(off, 0));
        off = vec2(-off.y, off.x);
    }
    return mix(1.0, sum * 0.25, shadowMeasures.x);
#endif
}

// Specular highlight: a rational approximation of Blinn-Phong, since pow is slow in software
// rendering.
float glint(Surface s, vec3 toLight, float sharpness) {
    vec3 between = toLight + s.toCamera;
    float along = dot(s.normal, between), along2 = max(along * along, 1e-4);
    float lobe = along2 / (along2 + 0.5 * sharpness * (dot(between, between) - along2));
    return s.shine * (sharpness + 8.0) * 0.04 * lobe * lobe;
}

// Of all but the first sun.
float smallGlint(Surface s, vec3 toLight, float sharpness) {
#ifdef QUICK
    return 0.0;
#else
    return glint(s, toLight, sharpness);
#endif
}

vec3 lampLight(Surface s, int at, float sharpness) {
    vec4 place = lights[at];
    vec3 way = place.xyz - s.place, sum = vec3(0);
    float far = dot(way, way) * place.w;
    // Loops instead of conditions: software rendering computes both sides of a condition, but skips
    // empty loops.
    for (int i = 0; i < (far < 1.0 ? 1 : 0); ++i) {
        vec4 colour = lights[at + 1], aim = lights[at + 2];
        vec3 toLight = normalize(way);
        float edge = 1.0 - far * far;
        float cone = clamp((dot(-toLight, aim.xyz) - colour.w) * aim.w, 0.0, 1.0);
        float facing = clamp(dot(s.normal, toLight) * (1.0 - s.softness) + s.softness, 0.0, 1.0);
        float reach = edge * edge * cone / (1.0 + 12.0 * far);
        sum = colour.rgb * (reach * facing) * (s.colour + smallGlint(s, toLight, sharpness));
    }
    return sum;
}

// From a sun without shadows.
vec3 fillLight(Surface s, vec3 toLight, vec3 colour, float sharpness) {
    float soft = max(s.softness, 0.35);
    float facing = clamp(dot(s.normal, toLight) * (1.0 - soft) + soft, 0.0, 1.0);
    return colour * facing * (s.colour + smallGlint(s, toLight, sharpness));
}

#ifdef QUICK  // to choose between sizes of the picture costs as much as two of them
#define COOKIE(picture, at) textureLod(picture, at, 1.0)
#else
#define COOKIE texture
#endif

vec3 lightOn(Surface s) {
    vec3 around = mix(groundLight.rgb, ambientLight.rgb, s.normal.y * 0.5 + 0.5);
    vec3 sum = s.colour * around * s.openness;
    float sharpness = exp2(1.0 + 9.0 * (1.0 - s.roughness));
    // The first sun throws shadows, the others fill them.
    float facing = clamp(dot(s.normal, sunDirection.xyz) * (1.0 - s.softness) + s.softness, 0.0, 1.0);
    vec3 sun = sunColour.rgb * facing * sunReaches(s.place, s.normal);
    for (float i = 0.0; i < cookieRight.w; i += 1.0)
        sun *= COOKIE(sunCookie, onCookie(s.place)).rgb;
    sum += sun * (s.colour + glint(s, sunDirection.xyz, sharpness));
    for (float i = 1.0; i < min(sunColour.w, 2.0); i += 1.0)
        sum += fillLight(s, secondSunDirection.xyz, secondSunColour.rgb, sharpness);
    for (float i = 2.0; i < sunColour.w; i += 1.0)
        sum += fillLight(s, thirdSunDirection.xyz, thirdSunColour.rgb, sharpness);
    uvec4 tile = texelFetch(lightTiles, ivec2(gl_FragCoord.xy) / 32, 0);
    while (tile.x != 0u) {
        sum += lampLight(s, int((tile.x & 255u) - 1u) * 3, sharpness);
        tile.x >>= 8;
        if (tile.x == 0u) tile = uvec4(tile.yzw, 0);
    }
    return sum;
}
)";

// surfaceHere gives every field a value, so that paint needs to set just what differs. Fog reads
// s.place after paint. With a start of 10 and an end of 50, a distance of 30 gives half the
// maximum density, and depth below the fog's height adds to it; start and end must differ and the
// depth must not be 0. Each blend mode fades to what leaves the background unchanged: added
// colours to black (2), multiplied ones to white (3). Others fade to s.fog.
const char* const surface = R"(
in vec3 atPlace;
in vec3 atShapePlace;
in vec3 atNormal;
in vec2 atUv;
in vec4 atPaint;
layout(location = 0) out vec4 result;

float fogAt(vec3 place) {
    float far = (distance(place, cameraPlace.xyz) - fogPlaces.x) / (fogPlaces.y - fogPlaces.x);
    float deep = (fogPlaces.z - place.y) / fogPlaces.w;
    return fogColour.w * (1.0 - (1.0 - clamp(far, 0.0, 1.0)) * exp(-2.0 * max(deep, 0.0)));
}

Surface surfaceHere() {
    Surface s;
    s.place = atPlace;
    s.shapePlace = atShapePlace;
    s.normal = normalize(gl_FrontFacing ? atNormal : -atNormal);
    s.uv = atUv;
    s.paint = atPaint;
    s.toCamera = towardsCamera(atPlace);
    s.objectPlace = vec3(objects[objectAt].w, objects[objectAt + 1].w, objects[objectAt + 2].w);
    s.colour = s.paint.rgb;
    s.alpha = s.paint.a;
    s.glow = vec3(0);
    s.shine = 0.0;
    s.roughness = 0.6;
    s.softness = 0.0;
    s.openness = 1.0;
    s.fog = fogColour.rgb;
    return s;
}

void show(Surface s) {
#ifdef LIT
    vec3 colour = lightOn(s) + s.glow;
#else
    vec3 colour = s.colour + s.glow;
#endif
    float fog = fogAt(s.place);
#if BLEND == 2
    colour *= 1.0 - fog;
#elif BLEND == 3
    colour = mix(colour, vec3(1), fog);
#else
    colour = mix(colour, s.fog, fog);
#endif
#if BLEND == 0
    result = vec4(colour, 1);
#else
    result = vec4(colour, s.alpha);
#endif
}

void main() {
    Surface s = surfaceHere();
    paint(s);
    show(s);
}
)";

// Has no colour output, since depth is all that counts. Without HOLES the main function is empty
// and the pixel costs next to nothing; with it, paint runs for the sake of its discard. Fields for
// lighting, such as glow and shine, stay unset here, so a hole must not depend on them. toCamera
// is a fixed direction upwards because the shadow map isn't seen from the camera.
const char* const shadow = R"(
in vec3 atPlace;
in vec3 atShapePlace;
in vec3 atNormal;
in vec2 atUv;
in vec4 atPaint;

void main() {
#ifdef HOLES
    Surface s;
    s.place = atPlace;
    s.shapePlace = atShapePlace;
    s.normal = atNormal;
    s.uv = atUv;
    s.paint = atPaint;
    s.colour = atPaint.rgb;
    s.alpha = atPaint.a;
    s.toCamera = vec3(0, 1, 0);
    s.objectPlace = vec3(objects[objectAt].w, objects[objectAt + 1].w, objects[objectAt + 2].w);
    paint(s);
#endif
}
)";

// Draws the box's back faces, so that it also works with the camera inside it.
const char* const decal = R"(
uniform sampler2D sceneDepth;
layout(location = 0) out vec4 result;

void main() {
    vec2 on = gl_FragCoord.xy * pictureSize.zw;
    float depth = texture(sceneDepth, on).r;
    vec4 there = clipToWorld * vec4(vec3(on, depth) * 2.0 - 1.0, 1);
    vec3 place = there.xyz / there.w;
    vec3 across = dFdx(place), upwards = dFdy(place);

    vec4 row0 = objects[objectAt], row1 = objects[objectAt + 1], row2 = objects[objectAt + 2];
    vec3 from = place - vec3(row0.w, row1.w, row2.w);
    vec3 x = vec3(row0.x, row1.x, row2.x), y = vec3(row0.y, row1.y, row2.y), z = vec3(row0.z, row1.z, row2.z);
    vec3 inBox = vec3(dot(from, x) / dot(x, x), dot(from, y) / dot(y, y), dot(from, z) / dot(z, z));
    vec3 outside = abs(inBox);
    if (depth >= 1.0 || max(outside.x, max(outside.y, outside.z)) > 0.5) discard;

    Surface s;
    s.place = place;
    s.shapePlace = inBox;
    s.normal = normalize(cross(across, upwards));
    s.toCamera = towardsCamera(place);
    if (dot(s.normal, s.toCamera) < 0.0) s.normal = -s.normal;
    float facing = -dot(s.normal, normalize(z));
    s.uv = inBox.xy + 0.5;
    s.paint = vec4(1);
    s.objectPlace = vec3(row0.w, row1.w, row2.w);
    s.colour = vec3(1);
    s.alpha = DECAL_STRENGTH * clamp((facing - DECAL_FACING) * 5.0, 0.0, 1.0);
    s.glow = vec3(0);
    s.shine = 0.0;
    s.roughness = 0.6;
    s.softness = 0.0;
    s.openness = 1.0;
    paint(s);
#ifdef LIT
    result = vec4(lightOn(s) + s.glow, s.alpha);
#else
    result = vec4(s.colour + s.glow, s.alpha);
#endif
}
)";

// depthAt gives the distance along the view direction, not along the ray to the pixel. Stored
// depth 0 gives the near plane and 1 the far plane; between them perspective is far from linear:
// with planes at 1 and 100, a depth of 0.5 lies at 200 / 101, about 2 units away. Orthographic
// depth is linear, hence its own branch. placeAt needs the division by w to undo the perspective.
const char* const depth = R"(
uniform sampler2D sceneDepth;
float depthAt(vec2 uv) {
    float depth = texture(sceneDepth, uv).r * 2.0 - 1.0;
    float near = depthRange.x, far = depthRange.y;
    if (cameraForward.w > 0.0) return mix(near, far, depth * 0.5 + 0.5);
    return 2.0 * near * far / (far + near - depth * (far - near));
}
vec3 placeAt(vec2 uv) {
    vec4 there = clipToWorld * vec4(vec3(uv, texture(sceneDepth, uv).r) * 2.0 - 1.0, 1);
    return there.xyz / there.w;
}
)";

// Needs _MainTex from the shader's declarations and, for a canvas, sceneDepth from the depth text
// in front of it. A canvas uses its instance vectors differently from objects: the first is the
// visible area as lowest and highest corner, the second switches the test against the scene's
// depth (x) and light (y). The grain is divided by alpha because blending multiplies by it again:
// at alpha 0.5 it is doubled here and arrives as half a step of 8 bits either way. The minimum of
// 0.02 keeps nearly transparent pixels from getting wild values.
const char* const flat = R"(
in vec2 atUv;
#ifdef CANVAS
in vec4 atPaint;
in vec2 atCanvasPlace;
#endif
layout(location = 0) out vec4 result;

void main() {
    Surface s;
    s.uv = atUv;
#ifdef CANVAS
    vec4 area = objects[objectAt];
    if (any(lessThan(atCanvasPlace, area.xy)) || any(greaterThan(atCanvasPlace, area.zw))) discard;
    // What lies on a slanting surface isn't hidden by its next pixel.
    float slant = 2.0 * fwidth(gl_FragCoord.z);
    if (objects[objectAt + 1].x > 0.0 &&
        gl_FragCoord.z > texture(sceneDepth, gl_FragCoord.xy * pictureSize.zw).r + slant + 1e-6) discard;
    s.paint = atPaint;
#else
    s.paint = vec4(1);
#endif
    vec4 picture = texture(_MainTex, atUv) * s.paint;
    s.colour = picture.rgb;
    s.alpha = picture.a;
    s.glow = vec3(0);
    paint(s);
    result = vec4(s.colour + s.glow, s.alpha);
#ifdef CANVAS
    bool isLight = objects[objectAt + 1].y > 0.0;  // its alpha only says what it covers
    if (isLight) result.rgb *= s.paint.a;
    // Dithering against banding.
    result.rgb += (grainAt(gl_FragCoord.xy) - 0.5) / (255.0 * (isLight ? 1.0 : max(s.alpha, 0.02)));
#endif
}
)";

// objectAt stays 0, so one draw call has one set of values. A screen shader reads no point data:
// numbers 0, 1 and 2 give the uvs (0, 0), (2, 0) and (0, 2) and so the clip places (-1, -1), (3,
// -1) and (-1, 3). This one triangle covers the screen, the visible part has uvs from 0 to 1, and
// there is no diagonal where pixels are shaded twice. Canvas points have attribute locations of
// their own: 1 is the uv here, but the normal in the text for objects.
const char* const screenPoints = R"(
out vec2 atUv;
#ifdef CANVAS
layout(location = 0) in vec3 pointPlace;
layout(location = 1) in vec2 pointUv;
layout(location = 2) in vec4 pointPaint;
layout(location = 3) in vec2 pointCanvasPlace;
out vec4 atPaint;
out vec2 atCanvasPlace;
#endif

void main() {
    objectAt = 0;
#ifdef CANVAS
    atUv = pointUv;
    atPaint = pointPaint;
    atCanvasPlace = pointCanvasPlace;
    gl_Position = worldToClip * vec4(pointPlace, 1);
#else
    atUv = vec2(gl_VertexID == 1 ? 2.0 : 0.0, gl_VertexID == 2 ? 2.0 : 0.0);
    gl_Position = vec4(atUv * 2.0 - 1.0, 0, 1);
#endif
}
)";

// Written in the format of a shader file, with declarations before the functions. The stripes
// depend on nothing but the pixel's position, so they show on meshes without uvs or textures, and
// without light they stay visible in the dark. They repeat every 16 pixels along x + y: a sum of 4
// gives 0.25 and is dark, 12 gives 0.75 and is magenta.
const char* const standIn = R"(light off
[surface]
void paint(inout Surface s) {
    float band = step(0.5, fract((gl_FragCoord.x + gl_FragCoord.y) * 0.0625));
    s.colour = mix(vec3(0.02), vec3(1, 0, 1), band);
}
)";

}  // namespace shaderText
