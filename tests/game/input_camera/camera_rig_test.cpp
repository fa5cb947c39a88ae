/*
 * Checks where the camera rig stands, how it turns and what its lens shows while focus points,
 * rails, soft walls, cutscenes and shakes act on it. The fixture builds a chain in which the rig
 * carries the pivot and the pivot the lens: position is read from the first, rotation from the
 * second and field of view from the third. Tests move the hero or add something that pulls, let
 * steps or frames pass and compare. Several of them switch the rig off for a while, to see that
 * nothing gathers up meanwhile.
 */
#include <gtest/gtest.h>

#include "engine/physics/collider.h"
#include "engine/render/camera.h"
#include "engine/render/virtual_camera.h"
#include "game/core/game_config.h"
#include "game/core/game_save.h"
#include "game/input_camera/camera/camera_focus.h"
#include "game/input_camera/camera/camera_limits.h"
#include "game/input_camera/camera/camera_rail.h"
#include "game/input_camera/camera/camera_rotation_control.h"
#include "game/input_camera/camera/fov_zoom.h"
#include "game/input_camera/camera/other_cameras.h"
#include "game/input_camera/camera/soft_pull.h"
#include "game/input_camera/rumble_shake.h"
#include "game/input_camera/screen_shake.h"
#include "game/story/cutscenes/camera_focus_sequences.h"
#include "tests/game/actors/stand_in.h"
#include "tests/game/core/memory_store.h"
#include "tests/support/test_world.h"

namespace {

/// The rig with its pivot and lens, following something.
class CameraRig : public testing::Test {
protected:
    CameraRig() {
        // The save is static, so each test gets a new one and finds nothing that an earlier test
        // has noted in it.
        GameSave::currentSave = std::make_shared<GameSave>("slot1");
        rig = &world.make<CameraMovementControl>("Rig", [&](CameraMovementControl& r) {
            r.trackTransform = &hero;
            // So quick that the rig is on its target within a few steps, which lets the tests
            // compare places exactly.
            r.trackLerpSpeed = 100;
        });
        pivot = &createObject("Pivot", &rig->object()).add<CameraRotationControl>();
        lens = &createObject("Lens", &pivot->object()).add<VirtualCamera>([](VirtualCamera& c) {
            // 7 is the field of view that the zooms below start from and return to.
            c.fieldOfView = 7;
        });
        zoom = &world.make<FovZoom>("Zoom");
        world.steps(3);
    }

    // Makes a point that draws the rig by its strength, as a share of the way: 0.5 takes it half
    // way there, 1 all of it.
    CameraFocusObject& focus(Vec3 place, float strength) {
        SceneObject& object = createObject("Focus");
        object.setPosition(place);
        return object.add<CameraFocusObject>([&](CameraFocusObject& f) { f.strength = strength; });
    }
    Vec3 shown() const { return rig->object().position(); }
    void goBehindSoftWall() {
        world.make<CameraPlane>("Wall", [](CameraPlane& wall) {
            wall.curve = Curve::line(0, 0, 1, 0.5f);
            wall.hardCut = 2;
        });
        hero.setPosition({0, 0, -8});
        // Long enough for the wall's hold to settle, so that the tests start from a rig at rest.
        world.steps(200);
    }

    MemoryStore store;
    TestWorld world;
    // Made in its initialiser, so world has to be declared above it.
    SceneObject& hero = createObject("Hero");
    CameraMovementControl* rig = nullptr;
    CameraRotationControl* pivot = nullptr;
    VirtualCamera* lens = nullptr;
    FovZoom* zoom = nullptr;
};

}  // namespace

TEST_F(CameraRig, IsDrawnByAllPointsOfAFrameInTheirOrder) {
    hero.setPosition({10, 0, 0});
    world.steps(3);
    EXPECT_EQ(shown(), Vec3(10, 0, 0));
    // Half the way from the hero at 10 to the point at 20 gives 15.
    CameraFocusObject& half = focus({20, 0, 0}, 0.5f);
    world.steps(2);
    EXPECT_EQ(shown(), Vec3(15, 0, 0));
    // Points work one after the other on the result so far. The full strength of this later one
    // wipes out the 15; in the other order the end would be (10, 0, 4).
    CameraFocusObject& all = focus({0, 0, 8}, 1);
    world.steps(2);
    EXPECT_EQ(shown(), Vec3(0, 0, 8));

    // Its pull fades out and it then switches itself off, which leaves the rig to the
    // half-strength point again.
    all.Kill(0.1f);
    world.steps(10);
    EXPECT_FALSE(all.isEnabled());
    EXPECT_EQ(shown(), Vec3(15, 0, 0));
    half.object().destroy();
    world.steps(2);
    EXPECT_EQ(shown(), Vec3(10, 0, 0));

    rig->ClearAllFocusPoints(true);
    EXPECT_EQ(shown(), Vec3(10, 0, 0)) << "for a moment there is nothing to look at";
}

TEST_F(CameraRig, PulsesOfTheLensRunInRealTime) {
    // With a time scale of 0 no game time passes, so any change of the lens below comes from real
    // time.
    Clock::setTimeScale(0);
    zoom->Zoom(0.5f, 2);
    EXPECT_EQ(lens->fieldOfView, 3.5f);
    // 61 frames are about 1 of the 2 seconds, half way back from 3.5 to 7: 5.25.
    world.frames(61, 1.0 / 60);
    EXPECT_NEAR(lens->fieldOfView, 5.25f, 0.05f);
    zoom->ZoomTemp(0.9f, 1);
    world.frames(60, 1.0 / 60);
    EXPECT_NEAR(lens->fieldOfView, 7, 0.05f) << "the other one was ignored";
    Clock::setTimeScale(1);
}

TEST_F(CameraRig, SeesMoreInAZoomAreaAndThenWhatTheNextRoomWants) {
    PlayerGlobal& player = makePlayer();
    SceneObject& area = createObject("Area");
    // The box reaches 5 to each side, so the player at 50 is well outside it later on.
    area.add<BoxCollider>([](BoxCollider& box) { box.isTrigger = true, box.size = Vec3(10); });
    area.add<CameraZoomArea>([](CameraZoomArea& one) { one.zoomFov = 12; });
    world.steps(3);
    EXPECT_NEAR(lens->fieldOfView, 12, 0.2f);
    player.object().setPosition({50, 0, 0});
    // The new base is set while the lens is still wide. It has to go from 12 straight to 9,
    // without a detour by the old 7: 10.5 is the middle, reached after half of the 54 steps.
    zoom->SetBaseFov(9);
    world.steps(27);
    EXPECT_NEAR(lens->fieldOfView, 10.5f, 0.2f) << "on the way";
    world.steps(27);
    EXPECT_EQ(lens->fieldOfView, 9);
}

TEST_F(CameraRig, TurnsBackAfterARailLetsGo) {
    for (int i = 0; i < 200; ++i) {
        // A rail has to ask anew in each step. When the loop ends, so does the override, and the
        // pivot turns back by itself.
        CameraRotationControl::OverrideRotation(350, 5);
        world.steps(1);
    }
    // The difference of angles is compared because the short way leads to -10, which is the same
    // direction as 350.
    EXPECT_NEAR(angleDifference(pivot->object().localRotation() == noTurn
                                    ? 0
                                    : toEuler(pivot->object().localRotation()).y,
                                350),
                0, 0.5f)
        << "the shorter way round";
    EXPECT_FALSE(pivot->IsRotating()) << "prompts stay along a rail";
    world.steps(60);
    EXPECT_NEAR(angleDifference(toEuler(pivot->object().localRotation()).y, 0), 0, 0.1f);
    EXPECT_FALSE(pivot->IsRotating());
}

TEST_F(CameraRig, TurnsSoftlyOntoARailAlsoAfterADeathOnIt) {
    for (int i = 0; i < 100; ++i) {
        CameraRotationControl::OverrideRotation(24, 5);
        world.steps(1);
    }
    // The pivot dies with the override at work. The new one must start without what was left of
    // it: one gentle step may turn it by less than 2 degrees, where a leftover would throw it
    // close to 24.
    pivot->object().destroyNow();
    pivot = &createObject("Pivot", &rig->object()).add<CameraRotationControl>();
    world.steps(3);
    CameraRotationControl::OverrideRotation(24, 1);
    world.steps(1);
    EXPECT_LT(toEuler(pivot->object().localRotation()).y, 2);
}

TEST_F(CameraRig, ShowsWhatAKeyHasOpenedOnce) {
    PlayerGlobal& player = makePlayer();
    BaseKey& lever = world.make<BaseKey>("Lever", [](BaseKey& k) { k.uniqueId = "lever"; });
    SceneObject& gate = createObject("Gate");
    gate.setPosition({50, 0, 0});
    gate.add<CameraFocusTrigger>([&](CameraFocusTrigger& show) {
        show.key = {&lever};
        show.focusTime = 1;
    });
    world.steps(5);
    EXPECT_FALSE(player.InputPaused());
    lever.Unlock();
    world.steps(20);
    // His input is already paused, but the rig may move only when the screen is dark, or the jump
    // to the gate would be seen.
    EXPECT_TRUE(player.IsInputPausedCutscene());
    EXPECT_EQ(shown(), hero.position()) << "not before it is dark";
    world.steps(30);
    EXPECT_EQ(shown(), Vec3(50, 0, 0));
    EXPECT_FALSE(player.object().isOn());
    world.steps(90);
    EXPECT_EQ(shown(), hero.position());
    EXPECT_TRUE(player.object().isOn());
    world.steps(30);
    EXPECT_FALSE(player.InputPaused());

    // Locking and opening the key again is a second unlocking, and it must not start the show
    // another time.
    lever.Lock();
    world.steps(2);
    lever.Unlock();
    world.steps(10);
    EXPECT_FALSE(player.InputPaused()) << "he has seen it";

    // Another trigger with the same key, which is open from the start, stands for coming back to
    // the level.
    createObject("TheNextVisit").add<CameraFocusTrigger>([&](CameraFocusTrigger& show) {
        show.key = {&lever};
        show.baseUnlockDelay = 0.1f;
    });
    world.steps(20);
    EXPECT_FALSE(player.InputPaused());
}

TEST_F(CameraRig, StaysWithWhoTalksAndShowsAfterwardsWhatAKeyHasOpened) {
    PlayerGlobal& player = makePlayer();
    BaseKey& lever = world.make<BaseKey>("Lever", [](BaseKey& k) { k.uniqueId = "lever"; });
    createObject("Cut").add<CameraFocusTrigger>([&](auto& show) { show.key = {&lever}; });
    createObject("Glide").add<CameraFocusTriggerMove>([&](auto& show) { show.key = {&lever}; });
    world.steps(5);
    // The talk begins before the key opens, so both triggers have to wait, the one that cuts and
    // the one that glides.
    player.PauseInput_Talk(lever);
    lever.Unlock();
    world.steps(60);
    EXPECT_FALSE(player.IsInputPausedCutscene());
    // The item is picked up before the talk ends. There is no moment between the two in which a
    // trigger might start.
    player.SetPickingUpItem(true);  // what he was told of
    player.UnPauseInput_Talk(lever);
    world.steps(60);
    EXPECT_FALSE(player.IsInputPausedCutscene());
    player.SetPickingUpItem(false);
    world.steps(25);
    EXPECT_TRUE(player.IsInputPausedCutscene());
}

TEST_F(CameraRig, GlidesToWhatAKeyHasOpenedAndComesBack) {
    PlayerGlobal& player = makePlayer();
    BaseKey& lever = world.make<BaseKey>("Lever", [](BaseKey& k) { k.uniqueId = "lever"; });
    // Called twice: the second gate finds the key already open, as on a later visit.
    const auto makeGate = [&] {
        SceneObject& gate = createObject("Gate");
        gate.setPosition({50, 0, 0});
        gate.add<CameraFocusTriggerMove>([&](CameraFocusTriggerMove& show) {
            show.key = {&lever};
            show.focusTime = 1;
        });
    };
    makeGate();
    world.steps(5);
    lever.Unlock();
    world.steps(30);
    EXPECT_TRUE(player.IsInputPausedCutscene());
    EXPECT_NEAR(shown().x, 25, 3) << "half way";
    // After 54 steps it is nearly at the gate, and five steps later it is back at the hero, so the
    // way back is far quicker than the way there.
    world.steps(24);
    EXPECT_GT(shown().x, 45);
    world.steps(5);
    EXPECT_EQ(shown(), hero.position());
    EXPECT_FALSE(player.InputPaused());

    makeGate();  // the next visit
    world.steps(20);
    EXPECT_FALSE(player.InputPaused());
    EXPECT_EQ(shown(), hero.position());
}

TEST_F(CameraRig, StaysWhereNothingPullsIt) {
    hero.setPosition({10, 0, 0});
    world.steps(3);
    // With neither focus points nor the hero pulling, there is no target left. The rig must keep
    // its place and not fall back to the origin.
    rig->CanTrackFocus(false);
    rig->SetMainFocusStrength(0);
    hero.setPosition({40, 0, 0});
    world.steps(5);
    EXPECT_EQ(shown(), Vec3(10, 0, 0));
}

TEST_F(CameraRig, GoesOnlySomeWayBehindASoftWall) {
    world.make<CameraPlane>("Wall", [](CameraPlane& wall) {  // at 0, looks along z
        wall.curve = Curve::line(0, 0, 1, 0.5f);
        wall.hardCut = 50;
        wall.tweenPower = 100;
    });
    const struct {
        float followed, shown;
    } cases[] = {{6, 6}, {-4, -2}, {-10, -5}, {-30, -5}, {2, 2}};
    for (const auto& one : cases) {
        hero.setPosition({0, 0, one.followed});
        world.steps(5);
        EXPECT_NEAR(shown().z, one.shown, 0.01f) << one.followed;
        EXPECT_NEAR(rig->GetFocusPos().z, one.followed, 0.01f)
            << "the wall knows how far it would be";
    }

    hero.setPosition({0, 0, -10});
    world.steps(5);
    // The wall goes on working while the rig is off. What it does in those five steps must not add
    // up and show when the rig comes back.
    rig->setEnabled(false);
    world.steps(5);
    rig->setEnabled(true);
    world.steps(1);
    EXPECT_NEAR(shown().z, -5, 0.01f) << "the wall has held for each step in which it stood still";
}

TEST_F(CameraRig, ASoftWallHoldsNothingBackAlongItself) {
    world.make<CameraPlane>("Wall", [](CameraPlane& wall) {
        wall.size = 1000;
        wall.curve = Curve::line(0, 0, 1, 0.5f);
        wall.tweenPower = 100;
    });
    hero.setPosition({0, 0, -8});
    world.steps(5);
    hero.setPosition({10, 0, -8});  // as a boss who pulls and is suddenly elsewhere
    for (int i = 0; i < 3; ++i) {
        world.steps(1);
        // Checked after each step and not only at the end, since a wall that also held sideways
        // would show as a lag on the way.
        EXPECT_NEAR(shown().x, rig->GetFocusPos().x, 0.01f);
    }
    EXPECT_NEAR(shown().x, 10, 0.01f);
}

TEST_F(CameraRig, NothingOfTheOldPlacePullsBehindADoor) {
    goBehindSoftWall();
    ASSERT_GT(shown().z, -7) << "the wall holds";
    // The new place is far behind the same wall, so whatever remained of its hold would show as a
    // distance from -200.
    rig->SetPosition({0, 0, -200}, false);
    world.steps(1);
    EXPECT_NEAR(shown().z, -200, 0.01f);
}

TEST_F(CameraRig, SoftWallsDontAddUpWhileItStandsStill) {
    goBehindSoftWall();
    const Vec3 before = shown();
    rig->setEnabled(false);
    world.steps(50);
    rig->setEnabled(true);
    world.steps(1);
    EXPECT_NEAR(shown().z, before.z, 0.1f);
}

TEST_F(CameraRig, ThePictureGoesSoftlyToWhatBeginsToPull) {
    lens->object().add<SoftPull>();
    // Run at three frame rates, since a softening that counted frames instead of time would pass
    // at one and be too quick or too slow at another.
    for (const int rate : {20, 60, 144}) {
        hero.setPosition(Vec3(0));
        // The state is asked for in each frame, as in the measurement below, so that the picture
        // has come to rest at the hero before it starts.
        for (int i = 0; i < rate; ++i) world.frame(1.0 / rate), lens->state();
        Vec3 before = lens->state().position;
        const auto fastest = [&] {  // units a second, for two seconds
            float most = 0;
            for (int i = 0; i < 2 * rate; ++i) {
                world.frame(1.0 / rate);
                const Vec3 now = lens->state().position;
                // The way made in one frame times the rate gives units a second: 0.1 in a frame at
                // 60 is 6. The exchange also leaves the last position in before, which the checks
                // after each call read.
                most = std::max(most, distance(now, std::exchange(before, now)) * float(rate));
            }
            return most;
        };
        CameraFocusObject& boss = focus({10, 0, 0}, 0.5f);
        EXPECT_LT(fastest(), 12) << rate;
        EXPECT_NEAR(before.x, 5, 0.1f);
        boss.object().destroy();
        EXPECT_LT(fastest(), 12) << rate;
        EXPECT_NEAR(before.x, 0, 0.1f);
        CameraFocusObject& shot = focus({2, 0, 0}, 0.5f);
        EXPECT_LT(fastest(), 12) << "a small pull at " << rate;
        shot.object().destroy();
        // Called just to let two seconds pass, so that the picture is back at rest before the cut.
        fastest();

        hero.setPosition({100, 0, 0});
        for (int i = 0; i < 5; ++i) world.frame(1.0 / rate);
        EXPECT_NEAR(lens->state().position.x, 100, 1) << "a cut stays a cut";
        for (const float elsewhere : {200, 100}) {  // a look at another place, and back
            // The rig is off while the other place is shown and on again for the cut back to the
            // hero at 100. Neither jump may be softened.
            rig->setEnabled(elsewhere == 100);
            rig->CutTo({elsewhere, 0, 0});
            world.frame(1.0 / rate);
            EXPECT_NEAR(lens->state().position.x, elsewhere, 1);
        }
    }
}

TEST_F(CameraRig, WhoMayActStaysInThePicture) {
    PlayerGlobal& player = makePlayer(hero);
    Camera* camera = nullptr;
    // The fixture's rig is switched off, as this test needs one that carries a real Camera to ask
    // where the hero appears in the picture.
    rig->setEnabled(false);
    rig = &world.make<CameraMovementControl>("RigWithCamera", [&](CameraMovementControl& r) {
        r.trackTransform = &hero;
        createObject("Pivot", &r.object()).add<CameraRotationControl>();
        camera = &createObject("View", &r.object()).add<Camera>();
        camera->fieldOfView = 7;
        // As far up as back and tilted by 45 degrees, the view is aimed exactly at the rig's own
        // place.
        camera->object().setLocalPosition({0, 76, -76});
        camera->object().setLocalRotation(fromEuler({45, 0, 0}));
    });
    for (const Vec3& boss : {Vec3(0, 0, 40), Vec3(0, 0, -40), Vec3(60, 0, 0), Vec3(-60, 5, 30)}) {
        CameraFocusObject& pull = focus(boss, 1);
        world.steps(5);
        // Feet and head are checked, and each has to lie between 0.01 and 0.99 of the picture,
        // although the boss pulls with full strength.
        for (const float height : {0.0f, 1.6f}) {
            const Vec3 seen = camera->worldToView(hero.position() + axis::up * height);
            EXPECT_NEAR(seen.x, 0.5f, 0.49f) << height;
            EXPECT_NEAR(seen.y, 0.5f, 0.49f) << height;
        }
        player.PauseInput_Cutscene(*rig);
        world.steps(2);
        EXPECT_EQ(shown(), boss) << "a cutscene may look elsewhere";
        // Holding up an item brings the hero back into view even within the cutscene, now between
        // 0.15 and 0.85 of the height. When he puts it away, the rig returns to the boss.
        player.SetPickingUpItem(true);
        world.steps(60);
        const Vec3 find = camera->worldToView(hero.position() + axis::up * 2.2f);
        EXPECT_NEAR(find.y, 0.5f, 0.35f) << "what he holds up has room above it for his words";
        player.SetPickingUpItem(false);
        world.steps(30);
        EXPECT_EQ(shown(), boss);
        player.UnPauseInput_Cutscene(*rig);
        pull.object().destroy();
    }
}

TEST_F(CameraRig, ForgetsARailThatGoesWhileItStandsStill) {
    SceneObject& ends = createObject("Ends");
    ends.setPosition({8, 0, 0});
    SceneObject& object = createObject("Rail");
    object.add<BoxCollider>([](BoxCollider& box) { box.size = Vec3(40); });
    object.add<CameraRail>([&](CameraRail& rail) {
        rail.point1 = &object;
        rail.point2 = &ends;
        // A curve of 1 throughout gives the rail its full pull wherever the hero is in the box.
        rail.tweenCurve = Curve({{0, 1}, {1, 1}});
    });
    world.steps(2);
    rig->SetCutsceneMode(true);
    world.steps(2);
    // The rail vanishes while the rig is in cutscene mode. If the rig still held on to it
    // afterwards, it would not come back to the hero.
    object.destroy();
    world.steps(1);
    rig->SetCutsceneMode(false);
    world.steps(2);
    EXPECT_EQ(shown(), hero.position());
}

TEST_F(CameraRig, ABlastIsFeltInTheHandOnItsSide) {
    auto& rumble = world.make<RumbleShake>();
    SceneObject& eye = createObject("Eye", &pivot->object());
    eye.add<Camera>();
    // Left and right are judged from the camera with this tag: a blast one unit to its right gives
    // 1, one to its left -1.
    eye.tag = "MainCamera";
    GameConfig::gameConfig.rumbleFlag = true;
    for (const float side : {-1.0f, 1.0f}) {
        rumble.RumbleRanged(1, shown() + eye.right() * side, 1, 10,
                            RumbleShake::RumbleCurve::Linear);
        EXPECT_NEAR(rumble.rumbleSide, side, 0.01f);
    }
    GameConfig::gameConfig.rumbleFlag = false;
}

TEST_F(CameraRig, ACutscenesCameraShakesHoweverLittleThePlayerWants) {
    auto& shake = createObject("Shake", &pivot->object()).add<ScreenShake>();
    SceneObject& shot = *spawn(templates::find("shot"));
    auto& extension = *shot.get<VirtualScreenShake>();
    world.steps(1);
    for (const float wanted : {0.0f, 1.0f}) {
        // The player's wish scales how far the shaking object is moved, down to nothing at 0,
        // while the camera of a cutscene gets the whole offset.
        ScreenShake::MasterShake = wanted;
        ScreenShake::Shake(20, 50, 20);
        world.steps(3);
        // A new state each time, so that its position afterwards is nothing but the offset.
        CameraState state;
        extension.afterAim(state);
        EXPECT_GT(length(state.position), 0);
        EXPECT_EQ(state.position, shake.GetOffset());
        EXPECT_EQ(shake.object().localPosition(), shake.GetOffset() * wanted);
    }
    Clock::setTimeScale(0);
    const Vec3 before = shake.GetOffset();
    world.frames(3);
    EXPECT_EQ(shake.GetOffset(), before) << "a pause stands still";
}

TEST_F(CameraRig, ATremblingLensRestsInAPause) {
    zoom->Shake(0.5f, 25, -1);
    world.steps(2);
    EXPECT_LT(lens->fieldOfView, 7);
    Clock::setTimeScale(0);
    world.frames(2);
    // The lens goes back to its plain 7 in a pause and doesn't stop at whatever width the
    // trembling had just reached.
    EXPECT_EQ(lens->fieldOfView, 7);
}

TEST_F(CameraRig, ARecoilIsMeasuredAsAllShakesAre) {
    auto& shake = createObject("Shake", &pivot->object()).add<ScreenShake>();
    world.steps(1);
    ScreenShake::MasterShake = 1;
    ScreenShake::Recoil(axis::right, 25, 50);
    float farthest = 0;
    for (int i = 0; i < 50; ++i) {
        world.steps(1);
        // The largest offset on the way is kept, since the recoil has swung back by the end and
        // its last position would say little.
        farthest = std::max(farthest, length(shake.GetOffset()));
    }
    EXPECT_GT(farthest, 0);
    // The strength of 25 is turned into a distance by ShakeUnits, and half of that is the farthest
    // it may go.
    EXPECT_LE(farthest, 25 * shake.ShakeUnits / 2);
}

TEST_F(CameraRig, HasThePictureAgainOnceACameraVanishesThatHadIt) {
    SceneObject& place = createObject("Place");
    const SceneObject& eye = createObject("Eye", &place).add<Camera>().object();
    SwitchCamera& other = place.add<SwitchCamera>();
    // The camera goes off as soon as SwitchCamera is added, before any step has run.
    EXPECT_FALSE(eye.isOn()) << "or a player who starts with the level takes it for his own";
    world.steps(1);
    other.GainFocus(0, 0);
    EXPECT_TRUE(eye.isOn());
    // Switching the place off takes the focus away for good. When it comes back, its camera has to
    // stay dark until it gains the focus anew.
    place.setOn(false);
    place.setOn(true);
    EXPECT_FALSE(eye.isOn());
}
