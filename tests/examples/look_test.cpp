/*
 * Draws the court without a window and checks the colours of a few places in it. Each place is
 * turned into a pixel by the main camera and averaged over its surroundings. The comparisons are
 * between channels or with a rough limit, so small changes of the light don't break them.
 */
#include <gtest/gtest.h>

#include "engine/animation/animation.h"
#include "engine/render/camera.h"
#include "engine/render/renderer.h"
#include "engine/render/screen.h"
#include "tests/support/test_world.h"

namespace {

/// The colour in the middle of a small area around a place in the world.
Colour seenAt(const Renderer::Picture& picture, Vec3 place) {
    const Vec3 pixel = Camera::main()->worldToScreen(place);
    Colour sum;
    for (int y = -2; y <= 2; ++y)
        for (int x = -2; x <= 2; ++x) {
            // Rows count from the top, screen heights from the bottom. Five rows of five pixels
            // are added, each divided by 25 and by 255, so a wholly white area gives 1 in each
            // channel.
            const int row = picture.height - 1 - int(pixel.y) + y, column = int(pixel.x) + x;
            const std::uint8_t* p =
                &picture.pixels.at(std::size_t(row * picture.width + column) * 4);
            sum = sum + Colour(float(p[0]), float(p[1]), float(p[2])) * (1 / (25 * 255.0f));
        }
    return sum;
}

TEST(Look, TheCourtIsSeenAsItShouldBe) {
    TestWorld world;
    world.add<Animation>();
    auto& renderer = world.add<Renderer>(
        Renderer::Start{.mode = Renderer::Mode::pictures, .width = 640, .height = 360});
    world.open("look");
    // The screen gets the size of the picture, so that the camera's pixels are also the picture's.
    screen::setResolution(640, 360, false);
    world.frames(3);
    const Renderer::Picture picture = renderer.picture();

    const Colour cloak = seenAt(picture, world.find("Wanderer")->position() + Vec3(0, 1, -0.3f));
    EXPECT_GT(cloak.r, 2 * cloak.g) << text::join(cloak);
    const Colour veil = seenAt(picture, world.find("Veil")->position());
    EXPECT_GT(veil.b, 0.6f) << text::join(veil);
    const Colour stone = seenAt(picture, {1.5f, 0, -2}), water = seenAt(picture, {-11, -1.3f, -3});
    EXPECT_GT(stone.r, stone.b) << text::join(stone);  // the warm sun
    EXPECT_LT(water.r, water.b) << text::join(water);
    EXPECT_EQ(world.log.errors(), std::vector<std::string>{});
}

}  // namespace
