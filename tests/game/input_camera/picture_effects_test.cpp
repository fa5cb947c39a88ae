/*
 * Draws a small stage through one picture effect at a time and compares the pixels, then checks
 * which of two cameras' blurs a static call reaches. Each effect is added, drawn once and removed,
 * so that no result is mixed with the one before.
 */
#include "game/input_camera/picture/picture_effects.h"

#include "game/input_camera/picture/background_blur.h"
#include "tests/render/stage.h"

TEST(PictureEffects, TakeColoursAwayShowDepthAndLayAPictureOverItself) {
    constexpr Colour orange{1, 0.5f, 0.1f};
    Stage stage;
    stage.camera.farPlane = 30;
    stage.thing({0, 0, 0}, Stage::shining(orange));
    stage.thing({3, 0, 10}, Stage::shining(orange));
    const auto with = [&]<class Effect>(auto prepare) {
        Effect& effect = stage.camera.object().add<Effect>(prepare);
        stage.draw();
        effect.setEnabled(false);
        effect.destroy();
        // Reads the picture already drawn, which outlasts the effect; the later check of the
        // farther thing depends on that too.
        return stage.at({0, 0, -0.5f});
    };
    const Colour half = with.template operator()<Grayscale>([](Grayscale&) {});
    const Colour grey = with.template operator()<Grayscale>([](Grayscale& one) { one.blend = 1; });
    EXPECT_NEAR(grey.r, grey.b, 0.01f);
    EXPECT_GT(half.r, half.b + 0.2f);
    // Orange has 0.9 between red and blue; the default blend must leave a gap of more than 0.2 and
    // less than 0.7.
    EXPECT_LT(half.r - half.b, orange.r - orange.b - 0.2f);

    const Colour near = with.template operator()<RenderDepth>([](RenderDepth&) {});
    EXPECT_NEAR(near.r, near.b, 0.01f);
    EXPECT_GT(stage.at({3, 0, 9.5f}).r, near.r + 0.05f) << "farther away";

    const Colour blurred = with.template operator()<BlackVoidRenderEffect>([](auto& one) {
        one.mat = Material::make("copy");
        one.blurMaterial = Material::make("copy");
    });
    EXPECT_COLOUR(blurred, orange);
    EXPECT_EQ(stage.log.errors(), std::vector<std::string>{});
}

TEST(BackgroundBlur, BelongsToTheCameraThatIsOnAgainAfterACutscene) {
    TestWorld world;
    auto& usual = world.make<BackgroundBlur>();
    usual.object().setOn(false);
    auto& ofCutscene = world.make<BackgroundBlur>();
    ofCutscene.object().setOn(false);
    // Made first but switched on last, so SetSize must reach this one.
    usual.object().setOn(true);
    BackgroundBlur::SetSize(1);
    EXPECT_TRUE(usual.inUse);
    EXPECT_FALSE(ofCutscene.inUse);
}
