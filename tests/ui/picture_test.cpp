#include <gtest/gtest.h>

#include "engine/render/renderer.h"
#include "engine/ui/interface.h"
#include "engine/ui/pointer.h"
#include "tests/support/test_world.h"

namespace {

TEST(InterfacePicture, ShowsLanguages) {
    TestWorld world;
    Renderer& renderer = world.add<Renderer>(
        Renderer::Start{.mode = Renderer::Mode::pictures, .width = 1920, .height = 1080});
    world.add<Interface>();
    world.open("languages");
    pointer::handle({.position = {1500, 600}});
    world.frames(30);
    EXPECT_TRUE(renderer.savePicture("/tmp/uiprev/real.png"));
    std::printf("%d calls\n", renderer.counts().drawCalls);
    EXPECT_EQ(world.log.errors(), std::vector<std::string>{});
}

}  // namespace
