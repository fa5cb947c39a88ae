/*
 * Lets a shielded knight take blows from chosen sides and checks when his health suffers, how he
 * turns to the player and how he dies. The fixture meets the knight in its constructor, and
 * strikeFrom clears his invulnerability before it deals a blow, so that blows can follow one
 * another without a pause. Its result tells whether the blow was taken, not whether it hurt: a
 * shield may take it whole, so the tests compare health separately.
 */
#include "game/enemies/grimace/ai_grimace_knight.h"
#include "game/enemies/grimace/damageable_grimace_knight.h"
#include "tests/game/enemies/foes.h"

class Grimace : public Foes {
protected:
    Grimace() : knight(meet<AI_GrimaceKnight>("enemies/grimace_knight", {0, 0, 4})) {
        player->SetGodMode(true);
    }
    bool strikeFrom(Vec3 side, Damageable::DamageType type = Damageable::DamageType::Standard) {
        const Vec3 here = knight.object().position();
        damageable().SetInvul(0);
        return damageable().ReceiveDamage({.damage = blow,
                                           .poise = 0,
                                           .from = here + knight.object().rotation() * side,
                                           .at = here,
                                           .type = type,
                                           .force = 0});
    }
    DamageableGrimaceKnight& damageable() {
        return *knight.object().get<DamageableGrimaceKnight>();
    }

    static constexpr float blow = 4;  // of the sword
    AI_GrimaceKnight& knight;
};

TEST_F(Grimace, HisShieldsTakeTwoBlowsAndBreakAtTheThird) {
    ASSERT_TRUE(within(2, [&] { return knight.IsDefending(); }));
    const float health = damageable().currentHealth;
    for (int i = 0; i < 2; ++i) EXPECT_TRUE(strikeFrom({0, 0, 1}));
    // Two blows of 4 must leave exactly 8, and the same 8 has to be found forty frames later.
    EXPECT_EQ(damageable().shieldStamina, 2 * blow);
    world.frames(40, Clock::stepTime);
    EXPECT_EQ(damageable().shieldStamina, 2 * blow) << "they mend only after a second";
    EXPECT_TRUE(strikeFrom({0, 0, 1}));
    EXPECT_EQ(damageable().currentHealth, health);
    ASSERT_TRUE(within(2, [&] { return knight.defenceBroken > 0; }));
    // The opening is awaited in order: first the broken defence, then the bite. After that the
    // very blow that the shields took before costs him health.
    ASSERT_TRUE(within(4, [&] { return knight.didBite; }));
    EXPECT_TRUE(strikeFrom({0, 0, 1}));
    EXPECT_LT(damageable().currentHealth, health);
}

TEST_F(Grimace, HeNeverBitesTwiceInARow) {
    for (int i = 0; i < 20; ++i) {
        // The defence is kept broken, so the bite just made is what must hold back the next one.
        // Twenty rounds give a choice by chance the opportunity to show itself.
        knight.defenceBroken = 10;
        knight.didBite = true;
        knight.anim_BiteEnd();
        EXPECT_NE(knight.state, State::PrepAttack);
    }
}

TEST_F(Grimace, OnlyWhatBurnsHurtsHimFromBehind) {
    const float health = damageable().currentHealth;
    EXPECT_TRUE(strikeFrom({0, 0, -1}));
    EXPECT_TRUE(strikeFrom({1, 0, 0.5f}));
    EXPECT_EQ(damageable().currentHealth, health);
    EXPECT_TRUE(strikeFrom({0, 0, -1}, Damageable::DamageType::Fire));
    EXPECT_LT(damageable().currentHealth, health);
}

TEST_F(Grimace, HeTurnsHisShieldsToThePlayer) {
    ASSERT_TRUE(within(2, [&] { return knight.IsDefending(); }));
    for (const float side : {3.0f, -3.0f}) {
        // Set 3 aside and 1 behind, the player starts at a product of about -0.32 with the
        // knight's forward. It has to rise above 0.2, so he must really turn, once to either side.
        player->object().setPosition(knight.object().position() +
                                     knight.object().rotation() * Vec3(side, 0, -1));
        EXPECT_TRUE(within(5, [&] {
            const Vec3 way = player->object().position() - knight.object().position();
            return dot(unit(way), knight.object().forward()) > 0.2f;
        }));
        world.frames(50, Clock::stepTime);
    }
}

TEST_F(Grimace, ADeadOneLeavesACorpseASecondLater) {
    const Ref<SceneObject> alive = &knight.object();
    // Half a point of health is less than one blow of 4, so the next one kills.
    damageable().SetHealth(0.5f);
    EXPECT_TRUE(strikeFrom({0, 0, 1}, Damageable::DamageType::Projectile));
    EXPECT_EQ(knight.state, State::Dead);
    EXPECT_FALSE(knight.SetState(State::Chase));
    world.frames(40, Clock::stepTime);
    EXPECT_TRUE(alive);
    // He is still there after forty frames, 0.8 of a second, and must be gone by about 1.3.
    EXPECT_TRUE(within(0.5f, [&] { return !alive; }));
    EXPECT_TRUE(world.find("GrimaceCorpse") != nullptr);
}
