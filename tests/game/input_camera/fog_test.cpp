/*
 * Drives a camera's fog through PostprocessingControl and also draws it directly on a stage.
 * SetFogColor takes a target colour and a fade time; stepping the world carries the fade on, and
 * whether the Fog is enabled follows from the colour. The last test hands the fog over from one
 * camera's control to another's.
 */
#include "game/input_camera/picture/fog.h"

#include "game/input_camera/picture/postprocessing_control.h"
#include "tests/render/stage.h"

TEST(Fog, FadesAndIsOffOnceNothingIsLeftOfIt) {
    TestWorld world;
    auto& picture = world.make<PostprocessingControl>();
    Fog& fog = picture.object().add<Fog>();
    picture.SetFogColor(Colour::red, 0);
    picture.SetFogColor(Colour::clear, 1);
    // Twenty-five steps are about half of a fade of length 1, so the alpha has gone from 1 to
    // about 0.5; thirty more take it past the end.
    world.steps(25);
    EXPECT_NEAR(fog.color.a, 0.5f, 0.05f);
    EXPECT_TRUE(fog.isEnabled());
    world.steps(30);
    EXPECT_EQ(fog.color, Colour::clear);
    EXPECT_FALSE(fog.isEnabled());
    picture.SetFogColor(Colour::white, 1);
    EXPECT_TRUE(fog.isEnabled());
    world.steps(55);
    EXPECT_EQ(fog.color, Colour::white);
}

TEST(Fog, CoversWhatLiesDeepBelowTheCamera) {
    Stage stage;
    stage.camera.object().setPose({0, 10, 0}, fromEuler({90, 0, 0}));
    stage.thing({-1, 0, 0}, Stage::shining(Colour::red));
    stage.thing({3, -20, 0}, Stage::shining(Colour::red));
    stage.camera.object().add<Fog>([](Fog& fog) {
        fog.inUse = true;
        fog.startDist = 15;
        fog.maxDist = 5;
        fog.color = {0, 0, 1};
        fog.voidColor = {0, 1, 0};
    });
    stage.draw();
    EXPECT_COLOUR(stage.at({-1, 0.5f, 0}), Colour::red);
    // The camera looks straight down from y 10, so this point is 29.5 away, past startDist 15,
    // while the red one at 9.5 lies before it.
    EXPECT_COLOUR(stage.at({3, -19.5f, 0}), Colour(0, 0, 1));
    EXPECT_COLOUR(stage.at({0, 0, 3}), Colour(0, 1, 0));
    EXPECT_EQ(stage.log.errors(), std::vector<std::string>{});
}

TEST(Fog, LiesBeforeWhicheverCameraShowsTheLevel) {
    TestWorld world;
    SceneObject& intro = createObject("Intro");
    intro.setOn(false);
    auto& usual = world.make<PostprocessingControl>("Usual");
    usual.object().add<Fog>();
    usual.SetFogColor(Colour::red, 0);
    SceneObject& view = createObject("View", &intro);
    const Fog& fog = view.add<Fog>();
    view.add<PostprocessingControl>();
    EXPECT_EQ(PostprocessingControl::instance.get(), &usual);
    usual.SetFocusPoint(&intro, 1);
    // The view's own control takes over here, with the usual one's red, and the usual one loses
    // its focus.
    intro.setOn(true);
    EXPECT_EQ(fog.color, Colour::red);
    EXPECT_FALSE(usual.focusObject) << "nobody would take it back there";
    usual.object().setOn(false);
    usual.object().setOn(true);
    EXPECT_EQ(PostprocessingControl::instance.get(), &usual);
}
