/*
 * Sets up a world with a renderer and a camera for tests that compare colours. A test places
 * things, calls draw() to render a frame and keep its picture, then asks at() for the colour at a
 * place in the world. Since at() reads the kept picture, later changes show only after another
 * draw().
 */
#pragma once
#include <gtest/gtest.h>

#include "engine/render/camera.h"
#include "engine/render/light.h"
#include "engine/render/mesh_renderer.h"
#include "engine/render/renderer.h"
#include "engine/render/shapes.h"
#include "tests/support/test_world.h"

/// A dark, empty stage with a camera that looks along z from ten units away, and what it sees.
/// Things made here shine by themselves, so their colours can be told without counting light.
class Stage : public TestWorld {
public:
    // The renderer may end up in another mode than the one asked for, so the constructor checks
    // and throws.
    explicit Stage(Renderer::Mode mode = Renderer::Mode::pictures)
        : renderer(add<Renderer>(Renderer::Start{mode, 200, 100})), camera(make<Camera>("Camera")) {
        // Ten units away this shows about 3.6 units up and down and 7.3 to each side.
        camera.fieldOfView = 40;
        camera.background = grey;
        camera.object().setPosition({0, 0, -10});
        surroundings().ambient = surroundings().ground = Colour::black;
        if (renderer.mode() != mode) throw std::runtime_error("this machine can't draw pictures");
    }

    static constexpr Colour grey{0.2f, 0.2f, 0.2f};

    // Black base colour and no shine leave emission as the only source of colour.
    static Material shining(Colour colour) {
        Material material = Material::make("standard");
        material.set("_Color", Colour::black);
        material.set("_Shine", 0);
        material.set("_EmissionColor", colour);
        return material;
    }
    MeshRenderer& thing(Vec3 place, Material material, MeshData shape = shapes::box(Vec3(1))) {
        auto& thing = make<MeshRenderer>("Thing");
        thing.mesh = Mesh::make(std::move(shape));
        thing.materials = std::move(material);
        thing.object().setPosition(place);
        return thing;
    }

    // A step of zero seconds draws without moving time on.
    void draw() {
        frame(0);
        picture = renderer.picture();
    }
    /// The colour in the last drawn picture where the camera sees this place.
    Colour at(Vec3 place) const {
        // Screen y counts from the bottom but picture rows from the top: in a height of 100, y =
        // 50 is row 49.
        const Vec3 pixel = camera.worldToScreen(place);
        const int x = int(pixel.x), y = picture.height - 1 - int(pixel.y);
        if (x < 0 || y < 0 || x >= picture.width || y >= picture.height)
            throw std::runtime_error("not on the picture");
        // Four bytes a pixel; the fourth is ignored.
        const std::uint8_t* p = &picture.pixels[std::size_t(y * picture.width + x) * 4];
        return {float(p[0]) / 255, float(p[1]) / 255, float(p[2]) / 255};
    }
    static float brightness(Colour c) { return (c.r + c.g + c.b) / 3; }

    Renderer& renderer;
    Camera& camera;
    Renderer::Picture picture;
};

// The worst channel decides, so a channel may be off by five steps of 255 but not six.
inline testing::AssertionResult looksLike(Colour seen, Colour expected) {
    const float off = std::max({std::abs(seen.r - expected.r), std::abs(seen.g - expected.g),
                                std::abs(seen.b - expected.b)});
    if (off < 0.02f) return testing::AssertionSuccess();
    return testing::AssertionFailure() << text::join(seen, " instead of ", expected);
}
// A macro, so that a failure is reported at the line of the test.
#define EXPECT_COLOUR(seen, expected) EXPECT_TRUE(looksLike(seen, expected))
