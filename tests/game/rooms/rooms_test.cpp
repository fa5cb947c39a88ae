/*
 * Checks how rooms take over from one another and what each brings along or leaves behind. The
 * fixture lays out three rooms, of which the yard has no box and serves as the outside. Tests
 * either move the player and let the physics steps decide, or call the rooms directly:
 * ActivateRoom changes at once, while EnterRoom waits for the dark if there is a fader. Each
 * change is then read from contents, lamps, fog, camera rig or lens.
 */
#include <gtest/gtest.h>

#include "engine/render/camera.h"
#include "engine/render/light.h"
#include "engine/render/mesh_renderer.h"
#include "game/core/screen_fade.h"
#include "game/core/touch_control_config.h"
#include "game/input_camera/camera/camera_movement_control.h"
#include "game/input_camera/camera/fov_zoom.h"
#include "game/input_camera/picture/fog.h"
#include "game/input_camera/picture/postprocessing_control.h"
#include "game/rooms/game_room.h"
#include "tests/game/actors/stand_in.h"
#include "tests/physics/physics_world.h"

namespace {

/// Two rooms side by side and the yard around them, each with a lamp.
class Rooms : public testing::Test {
protected:
    // Without this flag the screen would not fade, and the test of the black fade would have
    // nothing to wait for.
    Rooms() { TouchControlConfig::isInitialized = true; }

    // A width of 0 gives a room without a trigger box, which no contact can ever make the current
    // one. The lamp hangs beside the contents and not below them, so that the two can be switched
    // and checked apart.
    GameRoom& room(const std::string& name, float x, float width) {
        SceneObject& object = createObject(name);
        object.setPosition({x, 0, 0});
        if (width > 0)
            object.add<BoxCollider>([&](BoxCollider& box) {
                box.size = {width, 4, 4};
                box.isTrigger = true;
            });
        GameRoom& made = object.add<GameRoom>();
        made.contents = &createObject("Contents", &object);
        createObject("Lamp", &object).add<Light>().intensity = 3;
        return made;
    }
    void addPlayer(Vec3 place) {
        player = &createObject("Player");
        player->tag = "Player";
        player->setPosition(place);
        // A kinematic body still touches triggers but doesn't fall, so the player stays exactly
        // where a test puts him.
        player->add<Body>().isKinematic = true;
        player->add<SphereCollider>();
        makePlayer(*player);
    }
    void addFader() { fader = &world.make<ScreenFade>("Fader"); }
    // Takes the first light below the room. That is the lamp from room(), even when a test adds
    // another light later.
    static bool isLit(const GameRoom& room) {
        return room.object().getInChildren<Light>()->isEnabled();
    }

    // The world comes first because the rooms below are created in it while the members are
    // initialised in order.
    PhysicsWorld world;
    GameRoom& yard = room("Yard", 0, 0);
    GameRoom& hall = room("Hall", 0, 4);
    // The hall reaches from -2 to 2 and this one from 1.5 to 5.5, so both hold whatever stands
    // between 1.5 and 2.
    GameRoom& cellar = room("Cellar", 3.5f, 4);  // overlaps the hall by half a unit
    SceneObject* player = nullptr;
    ScreenFade* fader = nullptr;
};

}  // namespace

TEST_F(Rooms, FollowThePlayerOnceHeHasLeftTheLastOne) {
    // Makes the yard the room to fall back on when no box holds the player.
    yard.outSideRoom = true;
    addPlayer({0, 0, 0});
    world.steps(3);
    EXPECT_TRUE(hall.IsCurrentRoom());
    EXPECT_TRUE(isLit(hall));
    EXPECT_FALSE(isLit(cellar));
    EXPECT_FALSE(cellar.contents->isOn());

    // 1.75 lies in the overlap. The cellar knows that he is there, but the hall stays current
    // until he has left it.
    player->setPosition({1.75f, 0, 0});
    world.steps(20);
    EXPECT_TRUE(cellar.PlayerIsInRoom());
    EXPECT_TRUE(hall.IsCurrentRoom()) << "both hold him";

    // Only the cellar holds x = 4. The hall still counts him in after four steps and has let go
    // after seven, which is when the cellar takes over.
    player->setPosition({4, 0, 0});
    world.steps(4);
    EXPECT_TRUE(hall.PlayerIsInRoom()) << "for a moment after the last contact";
    world.steps(3);
    EXPECT_TRUE(cellar.IsCurrentRoom());
    EXPECT_FALSE(hall.contents->isOn());
    EXPECT_FALSE(isLit(hall));
    EXPECT_EQ(GameRoom::GetCurrentContents(), cellar.contents.get());

    // Neither box reaches this far, so the outside takes over.
    player->setPosition({30, 0, 0});
    world.steps(10);
    EXPECT_TRUE(yard.IsCurrentRoom());
}

TEST_F(Rooms, ShowThoseThatAreConnectedButNeverTheOutside) {
    yard.outSideRoom = true;
    hall.connectingRooms = {&yard, &cellar};
    SceneObject& hider = createObject("Hider");
    hider.setOn(false);
    cellar.voidHiders = {&hider, nullptr};
    cellar.alwaysKeepLightsOn = true;
    // The cellar is opened first so that the change to the hall has something to close. Being
    // connected keeps its contents, and alwaysKeepLightsOn goes with a lamp that still burns.
    cellar.ActivateRoom();
    hall.ActivateRoom();
    EXPECT_TRUE(cellar.contents->isOn());
    EXPECT_TRUE(isLit(cellar));
    EXPECT_TRUE(hider.isOn());
    EXPECT_FALSE(yard.contents->isOn());
    EXPECT_FALSE(isLit(yard));
}

TEST_F(Rooms, BringTheirThingsTheirCameraAndItsLens) {
    auto& rig = world.make<CameraMovementControl>("Rig");
    rig.trackTransform = &createObject("Focus");
    auto& zoom = world.make<FovZoom>("Zoom");
    SceneObject &fountain = createObject("Fountain"), &blood = createObject("Blood");
    Component& mill = createObject("Mill").add<Light>();
    const Camera& eye = createObject("Eye", &hall.object()).add<Camera>();
    hall.activateSceneObjects = {nullptr, &fountain};
    hall.activateObjects = {&mill};
    hall.bloodDecalsPool = &blood;
    hall.roomBaseCameraFov = 9;
    // Everything the hall brings must come and go together, so one expected value serves for all
    // five.
    const auto expectThere = [&](bool there) {
        for (const bool isThere :
             {fountain.isOn(), blood.isOn(), mill.isEnabled(), eye.isEnabled(), zoom.baseFov == 9})
            EXPECT_EQ(isThere, there);
    };
    hall.ActivateRoom();
    expectThere(true);
    // If this point outlived the hall, it would pull the rig towards x = 50, away from the focus
    // at 0.
    const CameraMovementControl::CamFocusPoint well{{50, 0, 0}, 1};
    rig.AddFocusPoint(well);
    cellar.ActivateRoom();
    expectThere(false);
    world.steps(1);
    EXPECT_EQ(rig.object().position().x, 0) << "what was worth a look in the hall";
}

TEST_F(Rooms, ChangeBehindABlackFade) {
    addFader();
    addPlayer({0, 0, 0});
    hall.ActivateRoom();
    world.steps(100);
    cellar.EnterRoom();
    EXPECT_TRUE(fader->IsFadingOut());
    EXPECT_TRUE(hall.IsCurrentRoom());
    while (fader->IsFadingOut()) world.steps(1);
    // The change is made one step after the fade out has ended, so the old room is never seen to
    // vanish.
    world.steps(1);
    EXPECT_TRUE(cellar.IsCurrentRoom());
    EXPECT_TRUE(fader->IsFadingIn());
    world.steps(20);
    EXPECT_FALSE(fader->IsFaded());

    // Another one by force, while a change waits for the dark.
    hall.EnterRoom();
    // This change must also cancel the waiting one. Otherwise the hall would take over within the
    // next 20 steps, and the screen would stay dark or darken again.
    yard.ActivateRoom();
    world.steps(20);
    EXPECT_TRUE(yard.IsCurrentRoom());
    EXPECT_FALSE(fader->IsFaded());

    // With the fade overridden there is no dark to wait for, so EnterRoom changes the room within
    // the call.
    fader->SetOverrideFade(true);
    hall.EnterRoom();
    EXPECT_TRUE(hall.IsCurrentRoom());
    EXPECT_FALSE(fader->IsFading());
}

TEST_F(Rooms, BringTheirAirAndLeaveTheLevels) {
    // The level's own look is kept here, apart from what surroundings() shows at the moment. The
    // yard sets no fog or ambience, so entering it has to bring these values back.
    auto& level = world.make<SceneSurroundings>("Air", [](SceneSurroundings& air) {
        air.look.fog = {0, 0, 1, 0.5f};
        air.look.ambient = {0.1f, 0.2f, 0.3f};
    });
    hall.fogColor = Colour::red;
    hall.fogNear = 20;
    hall.fogRange = 10;
    hall.ambientLightColor = Colour::white;
    auto& fog = world.make<PostprocessingControl>("Picture").object().add<Fog>();
    hall.ActivateRoom();
    EXPECT_EQ(surroundings().fog, Colour::red);
    EXPECT_EQ(fog.color, Colour::red);
    EXPECT_EQ(fog.maxDist, 10);
    EXPECT_EQ(surroundings().ambient, Colour::white);

    // The fog begins at fogNear plus the height of the rig, here 20 + 5 = 25.
    world.make<CameraMovementControl>("Rig").object().setPosition({0, 5, 0});
    cellar.fogColor = Colour::black;
    world.steps(2);
    EXPECT_EQ(fog.startDist, 25) << "from the floor up, for the present room";
    EXPECT_TRUE(fog.inUse && fog.isEnabled());
    yard.ActivateRoom();
    EXPECT_EQ(surroundings().fog, level.look.fog);
    EXPECT_FALSE(fog.isEnabled());
    EXPECT_EQ(surroundings().ambient, level.look.ambient);
}

TEST_F(Rooms, KnowTheirLightsByHeart) {
    auto& candle = createObject("Candle", &hall.object()).add<Light>();
    // Put out before the hall is first activated, so the room has to learn that this light isn't
    // one to switch on.
    candle.setEnabled(false);
    hall.ActivateRoom();
    hall.LightSwitch(false);
    EXPECT_FALSE(isLit(hall));
    hall.LightSwitch(true);
    EXPECT_TRUE(isLit(hall));
    EXPECT_FALSE(candle.isEnabled()) << "it never burned";

    const Light& lamp = *hall.object().getInChildren<Light>();
    hall.DimLights(0, 5);
    world.steps(100);
    EXPECT_LT(lamp.intensity, 0.1f);
    // The check asks for exactly 3, so the room must have kept the intensity from before the
    // dimming.
    hall.resetLightDimming();
    world.steps(10);
    EXPECT_EQ(lamp.intensity, 3);
}

TEST_F(Rooms, MeasureThemselvesByTheirMeshes) {
    // With no mesh below it the room keeps the box it was given, 4 wide around 0.
    hall.RecalcBoxTrigger();
    EXPECT_TRUE(hall.PointInsideRoom({1, 0, 0})) << "nothing below to measure";

    SceneObject& block = createObject("Block", &hall.object());
    block.setPosition({10, 1, 0});
    // The points reach from -1 to 1, so with this scale the block covers x from 8 to 12 and y from
    // 0 to 2. A measurement that forgot the scale would end at x = 11 and miss the point at 11.9.
    block.setLocalScale({2, 1, 1});
    MeshData box;
    box.points = {{-1, -1, -1}, {1, 1, 1}, {1, -1, 1}, {-1, 1, -1}};
    block.add<MeshRenderer>().mesh = Mesh::make(box);
    hall.RecalcBoxTrigger();
    world.steps(1);
    // The measured box takes the place of the old one. A second box would keep the origin inside
    // the room.
    EXPECT_EQ(hall.object().getAll<BoxCollider>().size(), 1u);
    EXPECT_TRUE(hall.PointInsideRoom({11.9f, 1.9f, 0}));
    EXPECT_FALSE(hall.PointInsideRoom({0, 0, 0}));
}
