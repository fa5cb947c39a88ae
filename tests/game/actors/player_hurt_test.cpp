/*
 * Checks what a hit costs the player, when it knocks him over and how long he is safe afterwards.
 * Nearly everything goes through hit(), which strikes him from behind and returns the health he
 * lost; the tests then step the world and strike again to find out whether he can be hurt. With 50
 * steps to the second, the counts between two hits mark where his protection still holds or has
 * run out. He begins with three points, so the number of costly hits in a test is limited.
 */
#include "game/actors/player/damageable_player.h"

#include "engine/render/screen_effects.h"
#include "game/core/base_key.h"
#include "game/input_camera/picture/vignette_control.h"
#include "game/weapons/enchants/enchant_controller.h"
#include "game/weapons/inventory_item.h"
#include "game/weapons/melee/weapon_control.h"
#include "tests/game/actors/player_level.h"

using DamageType = Damageable::DamageType;

namespace {

/// The hero as others hurt him.
class PlayerHurt : public PlayerLevel {
protected:
    // The enchants are static and would outlive a test, so they are cleared both before and after.
    PlayerHurt() { EnchantController::enchantIds = {}; }
    ~PlayerHurt() override { EnchantController::enchantIds = {}; }

    /// What it costs him.
    float hit(DamageType type) {
        const Vec3 here = player->object().position();
        const float before = body.currentHealth;
        // The damage of 5 is deliberately more than the one point a hit is expected to cost. The
        // blow comes from one unit behind on the z axis, so away from it means towards greater z.
        body.ReceiveDamage(
            {.damage = 5, .poise = 0, .from = here - axis::forward, .at = here, .type = type});
        return before - body.currentHealth;
    }
    DamageablePlayer& body = *player->object().get<DamageablePlayer>();
};

}  // namespace

TEST_F(PlayerHurt, EachHitCostsOneAndSomeKnockHimOver) {
    const struct {
        DamageType type;
        bool knocksOver;
    } cases[] = {{DamageType::Standard, true},   {DamageType::Explosion, true},
                 {DamageType::Projectile, true}, {DamageType::Laser, true},
                 {DamageType::Arrow, false},     {DamageType::Fire, false},
                 {DamageType::Poison, false}};
    int falls = 0;  // as the companion hears of them
    PlayerGlobal::did.join(&player->object(),
                           [&](PlayerDeed deed) { falls += deed == PlayerDeed::fell; });
    for (const auto& one : cases) {
        SCOPED_TRACE(int(one.type));
        // The seven cases cost ten points in all: four times one, and three times two where the
        // second hit counts as well. He could not bear that without fresh health for each case.
        body.SetMaxHP(5);
        falls = 0;
        EXPECT_EQ(hit(one.type), 1);
        EXPECT_EQ(falls, one.knocksOver);
        EXPECT_EQ(body.IsInjured(), one.knocksOver);
        EXPECT_EQ(player->InputPaused(), one.knocksOver);
        // After 1.1 seconds a hit that didn't knock him over protects him no longer, while a fall
        // still does.
        world.steps(55);
        EXPECT_EQ(hit(DamageType::Arrow), one.knocksOver ? 0 : 1) << "who lies there is safe";
        world.steps(120);
        EXPECT_FALSE(body.IsInjured() || player->InputPaused());
    }
}

TEST_F(PlayerHurt, OneEmberDoesNotBurnHimToDeath) {
    player->SetPosition(home);
    world.steps(2);
    spawn(templates::find("fire_ember"), home + axis::up * 0.5f);
    world.steps(30);
    EXPECT_EQ(player->GetHealth(), 2);
    // Eight more seconds cost just one more point, so the ember harms him twice at most in this
    // time.
    world.steps(400);
    EXPECT_EQ(player->GetHealth(), 1);
}

TEST_F(PlayerHurt, EachHitThatHeFeelsReddensThePicture) {
    SceneObject& picture = createObject("Picture");
    const auto& edges = picture.add<Vignette>();
    picture.add<VignetteControl>([](VignetteControl& it) { it.damageColor = Colour::red; });
    world.steps(2);
    // Wants no red at all before the step and some after it, so the first flash must have faded
    // fully before the second is tried; hence the 150 steps.
    const auto reddens = [&] {
        const float before = edges.colour.r;
        world.steps(1);
        return before == 0 && edges.colour.r > 0;
    };
    hit(DamageType::Standard);
    EXPECT_TRUE(reddens());
    world.steps(150);
    body.Stun(player->object().position() - axis::forward);
    EXPECT_TRUE(reddens()) << "without harm, too";
}

TEST_F(PlayerHurt, AFallRightAfterABlowIsFreeTheNextOneIsNot) {
    hit(DamageType::Standard);
    world.steps(75);
    // This fall comes 1.5 seconds after the blow and is free. The next, 0.4 seconds later, costs a
    // point.
    EXPECT_EQ(hit(DamageType::Hole), 0);
    world.steps(20);
    EXPECT_EQ(hit(DamageType::Hole), 1);
}

TEST_F(PlayerHurt, HeIsSafeForAMomentAfterHeIsFreeWhateverHeDoes) {
    for (const bool rolls : {false, true}) {
        // Lets the protection from the round before run out, or the first hit of this one might
        // not count.
        world.steps(150);
        player->HealToFull();
        hit(DamageType::Standard);
        // He can move again after 47 steps but is still safe at 47 + 20 = 67, and rolling must not
        // cut that short.
        world.steps(47);
        EXPECT_FALSE(player->InputPaused());
        if (rolls) hands.tap("Dodge");
        world.steps(20);
        EXPECT_EQ(hit(DamageType::Standard), 0);
    }
}

TEST_F(PlayerHurt, NothingButAFallHurtsWhoTalksOrIsShownSomething) {
    const auto expectHurt = [&](bool isHurt) {
        // Fire hurts without knocking over and a projectile does both, so the pair covers both
        // kinds of hit. The 60 steps after each keep one hit's protection from hiding the next.
        for (const DamageType type : {DamageType::Fire, DamageType::Projectile}) {
            EXPECT_EQ(hit(type), isHurt);
            EXPECT_EQ(body.IsInjured(), isHurt && type == DamageType::Projectile);
            world.steps(60);
        }
    };
    player->PauseInput_Cutscene(body);
    expectHurt(false);
    EXPECT_EQ(hit(DamageType::Hole), 1);
    player->UnPauseInput_Cutscene(body);
    world.steps(60);
    player->PauseInput_Talk(body);
    expectHurt(false);
    player->UnPauseInput_Talk(body);
    world.steps(40);
    // The fall, the fire and the projectile take 1 + 1 + 1 points, all he has. Another hit in this
    // test would find nothing left to take.
    expectHurt(true);
}

TEST_F(PlayerHurt, WhoIsHeldOrGoesUnderLosesNothingMore) {
    auto& door = world.make<BaseKey>("Door");
    player->PauseInput(door);
    EXPECT_EQ(hit(DamageType::Explosion), 0);
    player->UnPauseInput(door);

    EXPECT_EQ(hit(DamageType::Drown), 1);
    player->StartDrowning();
    // Otherwise the protection from the drowning hit would explain the zero, and not his being
    // under water.
    world.steps(60);  // the second after a hit is over
    ASSERT_TRUE(player->IsDrowning());
    EXPECT_EQ(hit(DamageType::Explosion), 0);
}

TEST_F(PlayerHurt, HeRollsOutOfItOnlyNearItsEnd) {
    hit(DamageType::Standard);
    for (const bool late : {false, true}) {
        // The early try comes 10 steps after the blow and is ignored; the late one comes at 10 + 3
        // + 35 = 48, about when he is free again.
        world.steps(late ? 35 : 10);
        const float before = player->object().position().z;
        hands.tap("Dodge");
        world.steps(3);
        EXPECT_EQ(player->IsDashing(), late);
        EXPECT_EQ(player->object().position().z > before + 0.1f, late) << "away from the blow";
    }
}

TEST_F(PlayerHurt, StopsWhatHeWasDoing) {
    const WeaponControl& weapon = *player->object().get<WeaponControl>();
    hands.press("AttackHeavy");
    world.steps(10);
    ASSERT_TRUE(weapon.IsChargingHeavy());
    // No step follows the release, so it is the hit that ends the charge. An arrow does it, though
    // it doesn't knock him over.
    hands.release("AttackHeavy");
    hit(DamageType::Arrow);
    EXPECT_FALSE(weapon.IsChargingHeavy());
}

TEST_F(PlayerHurt, MightKeepsHimOnHisFeetUntilHeDies) {
    EnchantController::instance->SetEnchant(0, ItemDatabase::instance->GetItem("enchant_might"));
    EXPECT_EQ(hit(DamageType::Standard), 1);
    EXPECT_FALSE(body.IsInjured());
    world.steps(30);
    EXPECT_EQ(hit(DamageType::Standard), 0) << "safe as if he had fallen";
    // 30 + 45 = 75 steps after the first hit he can be hurt again, so the last point is really
    // taken.
    world.steps(45);
    body.ForceHealth(1);
    hit(DamageType::Standard);
    EXPECT_TRUE(body.IsInjured()) << "the dead don't stand";
    // Neither way of healing may bring him back once he has died.
    player->HealToFull();
    body.AddHealth(1);
    EXPECT_FALSE(player->IsAlive()) << "he has fallen into a heart";
}
