/*
 * Kills the hero in a small level and follows what comes after: the camera closes in, the words
 * appear, the screen fades and a new hero stands there. The fixture supplies the deadly blow and
 * access to the death screen, whose own delays are turned into steps at 50 to the second. One test
 * watches the whole sequence, one the camera in an arena that pulls it away, and one the question
 * that a level may put before the return.
 */
#include "engine/physics/collider.h"
#include "game/actors/damageable.h"
#include "game/ai/ai_brain.h"
#include "game/input_camera/camera/camera_focus.h"
#include "game/places/door_trigger.h"
#include "game/places/game_scene_manager.h"
#include "game/ui/menu/death_text.h"
#include "game/ui/menu/ui_prompt.h"
#include "game/weapons/melee/weapon_attack_references.h"
#include "game/weapons/melee/weapon_control.h"
#include "tests/game/actors/player_level.h"

namespace {

/// The hero in a small level, where he can die.
class Death : public PlayerLevel {
protected:
    // Brings health down to 1 and clears the time in which blows don't count, so that a single
    // ordinary hit is sure to kill. A failed ASSERT leaves only this helper, not the test that
    // called it.
    void kill() {
        auto& body = *player->object().get<Damageable>();
        body.ForceHealth(1);
        body.invulTimer = 0;
        const Vec3 here = player->object().position();
        body.ReceiveDamage({.poise = 0, .from = here + axis::right, .at = here});
        ASSERT_FALSE(player->IsAlive());
    }
    const DeathText& screen() { return *world.find("Screen")->get<DeathText>(); }
};

}  // namespace

TEST_F(Death, IsToldThenBringsBackAFreshHeroWithHisWeapon) {
    // This reference goes empty when the object is destroyed, which tells a newly made hero from
    // the old one brought back to health.
    const Ref<PlayerGlobal> fallen = player;
    const float usualFov =
        CameraMovementControl::instance->object().getInChildren<VirtualCamera>()->fieldOfView;
    kill();
    // Stops one step before the words are due. The view must already be narrower by then, so the
    // camera doesn't wait for the text.
    world.steps(int(screen().delayDeathTime * 50) - 1);
    EXPECT_FALSE(screen().textObj->isOn());
    EXPECT_LT(CameraMovementControl::instance->object().getInChildren<VirtualCamera>()->fieldOfView,
              usualFov);
    world.steps(5);
    EXPECT_TRUE(screen().textObj->isOn());
    EXPECT_FALSE(ScreenFade::instance->IsFaded());
    world.steps(int(screen().textTime * 50) + 5);
    EXPECT_TRUE(ScreenFade::instance->IsFaded());
    EXPECT_FALSE(screen().textObj->isOn());

    world.steps(200);
    ASSERT_TRUE(player);
    EXPECT_FALSE(fallen);
    EXPECT_TRUE(player->IsAlive());
    EXPECT_FALSE(player->InputPaused());
    EXPECT_FALSE(ScreenFade::instance->IsFaded());
    const auto* hand = player->object().get<WeaponControl>();
    ASSERT_TRUE(hand->weaponAttacks);
    // The weapon has to be in the new hero's hand, and not left where the old one fell.
    EXPECT_LT(
        distance(hand->weaponAttacks->mainWeaponModel->position(), player->object().position()), 3);
    EXPECT_EQ(world.log.errors(), std::vector<std::string>{});
}

// The hero stands 10 units from the middle of a room that reaches 15 to each side, so he is inside
// the area that draws the camera away from him. Once he dies the camera must come back to him,
// before the words appear.
TEST_F(Death, IsInThePictureAtAnArenasEdge) {
    SceneObject& arena = createObject("Arena");
    arena.setPosition(player->object().position() + axis::right * 10.0f);
    arena.add<BoxCollider>([](BoxCollider& room) {
        room.size = Vec3(30);
        room.isTrigger = true;
    });
    arena.add<CameraFocusAreaPoint>([&](CameraFocusAreaPoint& focus) {
        focus.strength = 0.9f;
        focus.trackTransform = &arena;
    });
    const auto beside = [&] {
        return distance(CameraMovementControl::instance->object().position(),
                        player->object().position());
    };
    world.steps(200);
    EXPECT_GT(beside(), 6);
    kill();
    world.steps(int(screen().delayDeathTime * 50));
    EXPECT_LT(beside(), 2);
}

TEST_F(Death, AsksFirstWhereALevelWantsIt) {
    // The first round ends in a level loaded anew, so each round makes its own prompter.
    for (const bool yes : {true, false}) {
        SCOPED_TRACE(yes);
        world.make<RespawnPrompter>("Prompter", [](RespawnPrompter& one) {
            one.thisDoorId = "again";
            one.returnSceneId = "gatehouse";
            one.returnDoorId = "gate";
        });
        world.steps(2);
        EXPECT_TRUE(RespawnPrompter::RespawnPromptScene());
        kill();
        // Eight seconds is far longer than the return takes without a question, so he can only be
        // waiting for the answer.
        world.steps(400);
        EXPECT_FALSE(player->IsAlive()) << "waits for the answer";
        EXPECT_TRUE(screen().retryPrompt->hasControl);
        EXPECT_TRUE(AI_Brain::brainsPaused);
        // Left is yes and right is no. The stick goes back to the middle before the confirming
        // press, because menus ignore that press while a stick is held.
        hands.setStick(Stick::left, {yes ? -1 : 1, 0});
        world.steps(5);
        hands.setStick(Stick::left, {0, 0});
        world.steps(2);
        hands.tap("MenuOk");
        world.steps(20);
        EXPECT_FALSE(player->IsAlive()) << "a second later";
        world.steps(150);
        EXPECT_TRUE(player->IsAlive());
        // Yes tries again in the same scene, and no leads to the return scene that the prompter
        // names.
        EXPECT_EQ(GameSceneManager::currentScene, yes ? "cell" : "gatehouse");
    }
}
