#pragma once
#include <vector>

#include "engine/render/draw_list.h"
#include "engine/render/light.h"

/// Tells the shaders of a view which lights shine into it: the suns by themselves, the lamps tile
/// by tile, so that a surface only counts those that reach its part of the screen.
class Lighting {
public:
    /// Completes the view: suns, shadow, cookie. `seen` is what the camera sees; the shadow map is
    /// fitted to it.
    void prepare(const Camera& camera, shaderText::View& view, const DrawList& seen);
    void bind() const;

private:
    struct Lamp {
        const Light* light;
        float distance;
    };
    void placeSuns(const Camera& camera, shaderText::View& view, const DrawList& seen);
    void drawShadows(const Light& sun, const Camera& camera, shaderText::View& view,
                     const DrawList& seen);
    void placeLamps(const Camera& camera, const shaderText::View& view);
    void enterTiles(int number, Vec3 place, float range, const shaderText::View& view);
    void makeShadowMap(int resolution);

    DrawList casters;
    std::vector<const Light*> suns;
    std::vector<Lamp> lamps;
    std::vector<Vec4> numbers;
    std::vector<glm::uvec4> tiles;
    int tilesAcross = 0, tilesUp = 0;

    GLuint shadowMap = 0, shadowFrame = 0, sharpSampler = 0, lampBuffer = 0, tileTexture = 0;
    int shadowSize = 0;
    Vec2 tileTextureSize{0};
    GLuint cookie = 0;
};
