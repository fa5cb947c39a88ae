/*
 * Plays the ending in the order of its calls: the soul power goes, then the lights, then the body.
 * Each call starts a change that runs over many steps, so the tests look at it before, during and
 * after. The results are read from shader properties and light colours, since nothing else shows
 * them.
 */
#include "game/story/cutscenes/end_cutscene.h"

#include "engine/render/light.h"
#include "engine/render/mesh_renderer.h"
#include "tests/game/actors/player_level.h"

using Endings = PlayerLevel;

TEST_F(Endings, HeDissolvesAndTheKeyHoleGoesOutWithAllColours) {
    SceneObject& object = createObject("Fallen");
    const auto& body = createObject("Body", &object).add<MeshRenderer>();
    SceneObject& keyHole = createObject("KeyHole");
    const auto& light = keyHole.add<MeshRenderer>();
    SceneObject& room = createObject("Room");
    auto& wall = room.add<MeshRenderer>();
    wall.materials = Material::find("stone");
    auto& lamp = room.add<Light>();
    // Red has nothing in common with grey, so isGrey, which compares only red and blue, can't be
    // true before the colours have drained.
    lamp.colour = surroundings().ambient = Colour::red;
    auto& shine = createObject("Shine").add<Light>();
    auto& ending = object.add<EndCutscene>([&](EndCutscene& made) {
        made.world = {&room};
        made.glowCurve = made.dissolveCurve = Curve::line(0, 0, 1, 1);
        made.dissolveTime = 2;
        made.keyHole = &keyHole;
        made.keyHoleLight = &shine;
        made.pinkKeyColor = {1, 0, 0, 1};
        made.blueKeyColor = {0, 0, 1, 1};
    });
    const auto isGrey = [](Colour colour) { return colour.r == colour.b; };
    const auto bodyHas = [&](const char* name) { return body.properties.number(name); };
    const auto shines = [&] { return light.properties.colour("_EmissionColor"); };
    // The cracks grow without any call, while dissolving has to wait for StartDissolve.
    world.steps(50);
    EXPECT_NEAR(bodyHas("_CrackAmount"), 0.34f, 0.03f) << "from the beginning";
    EXPECT_EQ(bodyHas("_DissolveAmount"), 0);

    ending.LoseSoulPower();
    world.steps(1);
    // Brighter than the 1 in pinkKeyColor, so the key hole flares up before it settles on exactly
    // the blue.
    EXPECT_GT(shines().r, 2);
    world.steps(110);
    EXPECT_EQ(shines().r, 0);
    EXPECT_EQ(shines().b, 1);
    EXPECT_EQ(shine.colour, shines());

    ending.LightsOut();
    world.steps(50);
    EXPECT_EQ(bodyHas("_FinalSaturation"), 1) << "while it flickers";
    EXPECT_EQ(wall.properties.number("_FinalSaturation"), 1);
    // The key hole has gone dark by now, but the colours are still on their way out.
    world.steps(75);
    EXPECT_LT(shines().b, 0.01f);
    EXPECT_LT(bodyHas("_FinalSaturation"), 0.7f);
    world.steps(100);
    EXPECT_EQ(bodyHas("_FinalSaturation"), 0);
    EXPECT_EQ(wall.properties.number("_FinalSaturation"), 0);
    EXPECT_TRUE(isGrey(lamp.colour));
    EXPECT_TRUE(isGrey(surroundings().ambient));

    ending.StartDissolve();
    world.steps(45);
    EXPECT_TRUE(keyHole.isOn());
    world.steps(10);
    EXPECT_FALSE(keyHole.isOn()) << "once he glows";
    // 55 steps of a fiftieth of a second are 1.1 of the 2 seconds in dissolveTime, which makes
    // 0.55 on a straight curve.
    EXPECT_NEAR(bodyHas("_DissolveAmount"), 0.55f, 0.05f);
}
