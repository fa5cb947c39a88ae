/*
 * Drops the hero from measured heights and checks when a fall becomes a plunge, whom the landing
 * hurts and what ends it. The tests place him through strikeFrom, which also presses the button,
 * then step the world until he should be down. The end is judged by two readings together, since a
 * plunge that is over but still holds the input would leave him stuck.
 */
#include "game/actors/player/plunging_attack.h"

#include "engine/render/mesh_renderer.h"
#include "game/rooms/sewer_control.h"
#include "game/weapons/player_equipment.h"
#include "tests/game/actors/player_level.h"

namespace {

/// The hero in the air, who presses "Attack".
class Plunges : public PlayerLevel {
protected:
    // Two steps follow the press, so a caller can ask isPlunging at once.
    void strikeFrom(Vec3 place) {
        player->SetPosition(place);
        world.steps(4);
        hands.tap("Attack");
        world.steps(2);
    }
    bool isPlunging() const { return player->object().get<PlungingAttack>()->IsPlunging(); }
};

}  // namespace

TEST_F(Plunges, StrikeAllAroundWhereHeLandsFromHighEnough) {
    const DamageableCharacter &near = target({1.5f, 0, 0}), &far = target({0, 0, 7});
    // From 3 up no plunge begins and near keeps his 100; from 6 up one does, so the limit lies
    // between.
    strikeFrom(home + Vec3(0, 3, 0));
    EXPECT_FALSE(isPlunging());
    world.steps(50);
    EXPECT_EQ(near.currentHealth, 100);

    strikeFrom(home + Vec3(0, 6, 0));
    EXPECT_TRUE(isPlunging());
    world.steps(60);
    EXPECT_LT(near.currentHealth, 100);
    EXPECT_EQ(far.currentHealth, 100);
    world.steps(60);
    EXPECT_FALSE(isPlunging() || player->InputPaused());
}

TEST_F(Plunges, EndWithAHitOrWhenThereIsNoGround) {
    const Vec3 above = home + Vec3(0, 6, 0);
    strikeFrom(above);
    player->object().get<DamageableCharacter>()->ReceiveDamage(
        {.poise = 0, .from = above, .type = Damageable::DamageType::Arrow});
    EXPECT_FALSE(isPlunging() || player->InputPaused());

    // No ground is near here, so the plunge has to end without a landing.
    strikeFrom({300, 900, 0});
    EXPECT_TRUE(isPlunging());
    world.steps(210);
    EXPECT_FALSE(isPlunging() || player->InputPaused());
}

TEST_F(Plunges, BreakThroughAGrateButNotThroughWhatCoversIt) {
    SceneObject& passage = world.make<MeshRenderer>("Passage").object();
    SceneObject& grate = block("Grate", home + axis::up, {3, 0.2f, 3});
    grate.add<SewerControl>([&](SewerControl& made) { made.sewerRoot = &passage; });
    // Its centre is 0.2 above the grate's, which is also their thickness, so it lies flush on top
    // and is met first.
    SceneObject& veil = block("Veil", home + axis::up * 1.2f, {3, 0.2f, 3});
    strikeFrom(home + Vec3(0, 7, 0));
    world.steps(120);
    EXPECT_FALSE(SewerControl::currentSewerControl);
    veil.destroy();
    strikeFrom(home + Vec3(0, 7, 0));
    world.steps(120);
    EXPECT_TRUE(SewerControl::currentSewerControl);
}

TEST_F(Plunges, StrikeBeforeHimWhereTheHammerFalls) {
    const DamageableCharacter &ahead = target({0, 0, 3.2f}), &behind = target({0, 0, -3.2f});
    PlayerEquipment::instance->SetRightHandWeapon("hammer", false);
    player->SetPosition(home);
    // A short push forward turns him towards positive z, so that ahead is really before him.
    hands.setStick(Stick::left, {0, 1});
    world.steps(5);
    hands.setStick(Stick::left, {0, 0});
    world.steps(20);
    strikeFrom(home + Vec3(0, 6, 0));
    world.steps(90);
    EXPECT_LT(ahead.currentHealth, 90);
    EXPECT_GT(behind.currentHealth, 90) << "only its lightning leaps there";
}
