#pragma once
#include <glm/mat4x4.hpp>
#include <glm/vec4.hpp>

// The text around the functions of a shader file, and the bindings that it relies on.

namespace shaderText {

/// Uniform blocks.
enum Block { objectBlock, boneBlock, lightBlock };
inline constexpr int objectVectors = 1024;  // in one draw call
inline constexpr int mostBones = 256;
inline constexpr int mostLights = 80;
inline constexpr int mostSuns = 3;

/// Shader time wraps after this: as a float it would get too coarse for smooth motion in days.
inline constexpr double secondsPeriod = 1000;

/// Texture units; a shader's own textures come first.
enum Unit {
    ownUnits = 8,
    shadowUnit = 8,
    tileUnit,
    cookieUnit,
    sharpShadowUnit,
    depthUnit,
    globalUnit
};

/// In pixels. Each tile of the screen lists up to 16 lights.
inline constexpr int tileSize = 32;

/// Uniforms that all programs share.
struct View {
    glm::mat4 worldToClip, clipToWorld;
    glm::vec4 cameraPlace;    // w: seconds
    glm::vec4 cameraForward;  // w: 1 when orthographic
    glm::vec4 pictureSize;    // pixels, then 1 / pixels
    glm::vec4 depthRange;     // near and far plane
    glm::vec4 ambient, ground;
    glm::vec4 fog;                        // w: maximum density
    glm::vec4 fogPlaces;                  // start, end, height, depth
    glm::vec4 shadowX, shadowY, shadowZ;  // rows of the matrix from world to shadow map
    glm::vec4 shadow;                     // strength, texel, bias by normal, bias
    glm::vec4 cookieRight, cookieUp;      // from world to cookie coordinates; w: 1 with a cookie
    /// Direction and colour of each sun; w of a colour: number of suns. The first casts the
    /// shadows.
    glm::vec4 suns[mostSuns * 2];
};

extern const char* const common;   // both stages
extern const char* const object;   // both stages, after objectAt
extern const char* const points;   // vertex stage
extern const char* const light;    // fragment stage
extern const char* const surface;  // fragment stage: the main function of each kind
extern const char* const shadow;
extern const char* const decal;
extern const char* const depth;  // functions for canvas and screen shaders
extern const char* const flat;   // canvas and screen
extern const char* const screenPoints;

/// A shader for missing and broken ones.
extern const char* const standIn;

}  // namespace shaderText
