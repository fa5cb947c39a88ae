/*
 * Runs a headless stage frame by frame and checks where the real camera ends up while virtual ones
 * compete for it. CameraStage puts a brain on the stage's camera, and shot() makes the candidates
 * among which the brain chooses. Time passes only through the frame calls, so a blend's share can
 * be worked out from the seconds given, and a frame of 0 applies changes without moving a blend
 * on. The last case lets a timeline choose the shots in place of the priorities.
 */
#include "engine/render/virtual_camera.h"

#include <fstream>

#include "engine/animation/animation.h"
#include "engine/core/assets.h"
#include "tests/render/stage.h"

namespace {

class Shake : public VirtualCameraExtension {
public:
    Vec3 offset{0};
    void afterAim(CameraState& state) override {
        state.position += offset;
        // The point looked at moves by the same offset as the camera, so the direction of view
        // stays the same. Moving the position alone would also turn the camera. A state without
        // such a point is left as it is.
        if (state.lookAt) *state.lookAt += offset;
    }
};
COMPONENT(Shake, VirtualCameraExtension)

/// A camera with a brain, and virtual ones for it.
class CameraStage : public Stage {
public:
    CameraStage() : Stage(Renderer::Mode::headless) {
        add<Animation>();
        add<VirtualCameras>();
        camera.object().add<CameraBrain>();
    }
    // Priority, curve and place are set in the callback that make() gets, so the caller receives a
    // shot that is already set up.
    VirtualCamera& shot(std::string name, Vec3 place, int priority) {
        return make<VirtualCamera>(std::move(name), [&](VirtualCamera& shot) {
            shot.priority = priority;
            shot.blendCurve = Curve();
            shot.object().setPosition(place);
        });
    }
    Vec3 place() const { return camera.object().position(); }
};

TEST(VirtualCamera, OneGoesAlongWithAnotherAlsoInACutscene) {
    CameraStage stage;
    auto& display = stage.make<Camera>("Display");
    display.object().add<CameraBrain>(
        [&](CameraBrain& brain) { brain.leader = stage.camera.object().get<CameraBrain>(); });
    stage.shot("Rig", {0, 0, 0}, 10);
    VirtualCamera& far = stage.shot("Far", {50, 0, 0}, 0);
    far.fieldOfView = 12;
    // Far has priority 0 against Rig's 10 and is shown all the same, because shots handed over
    // directly go before the priorities. The display has no shots of its own and copies both place
    // and field of view from its leader.
    stage.camera.object().get<CameraBrain>()->showShots(nullptr, far.object(), 1);
    stage.frame(0.1);
    EXPECT_EQ(display.object().position(), Vec3(50, 0, 0));
    EXPECT_EQ(display.fieldOfView, 12);
}

TEST(VirtualCamera, TheHighestPriorityIsLiveAndReachedInItsTime) {
    CameraStage stage;
    stage.frame(0.1);
    EXPECT_EQ(stage.place(), Vec3(0, 0, -10));  // nobody asks it to move

    VirtualCamera& rig = stage.shot("Rig", {0, 0, 0}, 10);
    rig.fieldOfView = 10;
    VirtualCamera& talk = stage.shot("Talk", {8, 0, 0}, 0);
    talk.fieldOfView = 30;
    stage.frame(0.1);
    EXPECT_EQ(stage.place(), Vec3(0));  // the first one needs no way
    EXPECT_EQ(stage.camera.fieldOfView, 10);

    talk.priority = 100;
    // Two frames of 0.25 s bring the blend half-way: x is 8 * 0.5 = 4 and the field of view 10 +
    // (30 - 10) * 0.5 = 20.
    stage.frames(2, 0.25);
    EXPECT_NEAR(stage.place().x, 4, 1e-4f);
    EXPECT_NEAR(stage.camera.fieldOfView, 20, 1e-4f);
    rig.object().setPosition({0, 2, 0});  // the one that is left goes on moving
    // No time passes, so the share stays at one half: half of (0, 2, 0) and half of (8, 0, 0) give
    // (4, 1, 0).
    stage.frame(0);
    EXPECT_LT(distance(stage.place(), {4, 1, 0}), 1e-4f);

    // Half-way there another takes over: no jump. That one ends, and the camera still arrives.
    VirtualCamera& door = stage.shot("Door", {4, 9, 0}, 100);
    stage.frame(0);
    EXPECT_LT(distance(stage.place(), {4, 1, 0}), 1e-4f);
    stage.frame(0.25);
    door.object().destroy();
    // These frames add up to 1.25 s, enough for the way back to Talk to be over, which is why the
    // place is compared exactly.
    stage.frames(5, 0.25);
    EXPECT_EQ(stage.place(), Vec3(8, 0, 0));

    // The blend time of the shot that comes in counts: with 0 Rig is reached within a frame that
    // takes no time.
    rig.blendTime = 0;
    talk.object().setOn(false);
    stage.frame(0);
    EXPECT_EQ(stage.place(), Vec3(0, 2, 0));
    // With no shot left the camera stays where the last one put it.
    rig.object().setOn(false);
    stage.frame(0.1);
    EXPECT_EQ(stage.place(), Vec3(0, 2, 0));
}

TEST(VirtualCamera, ANarrowOneKeepsItsTargetInViewOnTheWayAround) {
    CameraStage stage;
    SceneObject& hero = createObject("Hero");
    const auto look = [&](VirtualCamera& shot) {
        shot.follow = shot.lookAt = &hero;
        // The hero still stands at the origin, so the shot's own place serves as its offset from
        // the hero.
        shot.followOffset = shot.object().position();
        shot.fieldOfView = 7;
    };
    look(stage.shot("South", {0, 60, -60}, 1));
    // This frame makes South live first. Without it East would be the first shot, which is reached
    // at once, and there would be no way around to look at.
    stage.frame(0);
    look(stage.shot("East", {60, 60, 0}, 2));
    for (int i = 0; i < 12; ++i) {
        hero.setPosition({0.5f * float(i), 0, 3});
        stage.frame(0.1);
        // The middle of the picture is (0.5, 0.5). The depth is taken from the result itself, so
        // only the two picture axes are compared.
        const Vec3 seen = stage.camera.worldToView(hero.position());
        EXPECT_LT(distance(seen, {0.5f, 0.5f, seen.z}), 0.01f) << i;
    }
    EXPECT_LT(distance(stage.place(), hero.position() + Vec3(60, 60, 0)), 1e-3f);
}

TEST(VirtualCamera, ExtensionsChangeThePictureAndNotTheRig) {
    CameraStage stage;
    VirtualCamera& rig = stage.shot("Rig", {1, 0, 0}, 1);
    auto& shake = rig.object().add<Shake>();
    shake.offset = {0, 0.5f, 0};
    // Several frames, because an offset written back into the rig would add up: three times 0.5
    // would lift it to 1.5.
    stage.frames(3);
    EXPECT_EQ(stage.place(), Vec3(1, 0.5f, 0));
    EXPECT_EQ(rig.object().position(), Vec3(1, 0, 0));
    shake.setEnabled(false);
    stage.frame(0);
    EXPECT_EQ(stage.place(), Vec3(1, 0, 0));
}

TEST(VirtualCamera, ATimelinesShotsGoBeforeEveryPriority) {
    // Declared before the stage and so destroyed after it.
    const TemporaryFolder assets;
    std::filesystem::create_directories(assets.path / "timelines");
    std::ofstream(assets.path / "timelines/talk.json") << R"({"duration": 3, "tracks": [
        {"kind": "camera", "object": "Camera", "shots": [
            {"at": 0, "camera": "Wide"}, {"at": 1, "camera": "Close", "blend": 1}]}]})";
    assets::addRoot(assets.path);
    CameraStage stage;
    stage.shot("Rig", {0, 0, 0}, 50);
    stage.shot("Wide", {2, 0, 0}, 0).fieldOfView = 20;
    // Close is a plain object without a virtual camera; the timeline takes its place as a shot by
    // name alone.
    SceneObject& close = createObject("Close");
    close.setPosition({4, 0, 0});
    auto& timeline = stage.make<Timeline>("Talk", [](Timeline& t) { t.data = "talk"; });
    stage.frame(0);
    timeline.play();
    stage.frame(0.25);
    EXPECT_EQ(stage.place(), Vec3(2, 0, 0));
    EXPECT_EQ(stage.camera.fieldOfView, 20);
    // The timeline is now at 1.5 s, half-way through the blend that starts at 1 and takes 1 s: x
    // is (2 + 4) / 2 = 3.
    stage.frames(5, 0.25);
    EXPECT_EQ(stage.place(), Vec3(3, 0, 0));
    close.setPosition({6, 0, 0});
    stage.frames(4, 0.25);
    EXPECT_EQ(stage.place(), Vec3(6, 0, 0));
    // This leads to 3.25 s, past the duration of 3, so the priorities count again and Rig has the
    // camera back.
    stage.frames(3, 0.25);
    EXPECT_EQ(stage.place(), Vec3(0));
    EXPECT_EQ(stage.log.errors(), std::vector<std::string>{});
}

}  // namespace
