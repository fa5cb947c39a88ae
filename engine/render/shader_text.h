#pragma once
#include <glm/mat4x4.hpp>
#include <glm/vec4.hpp>

// What surrounds the functions of a shader file, and the places where the renderer puts things.

namespace shaderText {

/// Uniform blocks.
enum Block { objectBlock, boneBlock, lightBlock };
inline constexpr int objectVectors = 1024;  // in one draw call
inline constexpr int mostBones = 256;
inline constexpr int mostLights = 80;
inline constexpr int mostSuns = 3;

/// Then a shader's time begins anew: in days it would grow too coarse for smooth motion.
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

/// One tile of the screen names up to 16 lights that reach into it.
inline constexpr int tileSize = 32;

/// What every program knows about the picture that is drawn.
struct View {
    glm::mat4 worldToClip, clipToWorld;
    glm::vec4 cameraPlace;    // w: seconds
    glm::vec4 cameraForward;  // w: 1 when orthographic
    glm::vec4 pictureSize;    // pixels, then 1 / pixels
    glm::vec4 depthRange;     // near and far plane
    glm::vec4 ambient, ground;
    glm::vec4 fog;                        // w: how much it hides at most
    glm::vec4 fogPlaces;                  // start, end, height, depth
    glm::vec4 shadowX, shadowY, shadowZ;  // from a place to the shadow map
    glm::vec4 shadow;                     // strength, texel, bias by normal, bias
    glm::vec4 cookieRight, cookieUp;      // from a place to the cookie; w: 1 with cookie
    /// Of each sun: direction, colour. The first one throws the shadows, w of its colour is their
    /// number.
    glm::vec4 suns[mostSuns * 2];
};

extern const char* const common;   // both stages
extern const char* const object;   // both stages, once they know which object it is
extern const char* const points;   // vertex stage
extern const char* const light;    // fragment stage
extern const char* const surface;  // fragment stage: the main function of each kind
extern const char* const shadow;
extern const char* const decal;
extern const char* const depth;  // what canvas and screen can ask about the scene
extern const char* const flat;   // canvas and screen
extern const char* const screenPoints;

/// What a missing shader looks like.
extern const char* const standIn;

}  // namespace shaderText
