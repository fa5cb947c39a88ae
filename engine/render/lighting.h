#pragma once
#include <vector>

#include "engine/render/draw_list.h"
#include "engine/render/light.h"

/// Lights and shadow map of one view. Lamps are listed for each tile of the screen, so that a pixel
/// only computes those that can reach it.
class Lighting {
public:
    /// Fills in the view's suns, shadow and cookie. The shadow map is fitted to the bounds of
    /// `seen`.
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
    /// The shadows of what rests alone, and a number for all that made them: see takeOutMoving.
    GLuint stillMap = 0, stillFrame = 0;
    std::uint64_t stillShadows = 0;
    int shadowSize = 0;
    Vec2 tileTextureSize{0};
    GLuint cookie = 0;
};
