/*
 * Lets the hero strike, charge, roll and change weapons in a small level and measures the outcome
 * in health, charges, positions and sounds. The fixture turns him north at home; a test sets up
 * targets or blocks there, presses a control and steps the world until the blow is over. Targets
 * begin with 100 health and the sword's light blow takes 4, so 96 means one plain hit. Since he
 * moves when he strikes or rolls, backHome() comes before blows whose distance matters, and the
 * numbers of steps decide in which phase of a blow something happens.
 */
#include "engine/animation/animator.h"
#include "engine/audio/audio.h"
#include "engine/render/camera.h"
#include "engine/render/mesh_renderer.h"
#include "engine/render/screen.h"
#include "game/actors/bullet.h"
#include "game/actors/burn_debuff.h"
#include "game/actors/damageable_variants.h"
#include "game/actors/hit_back_projectile.h"
#include "game/ai/ai_brain.h"
#include "game/core/base_key.h"
#include "game/ui/hud/ui_energy_bar.h"
#include "game/weapons/inventory.h"
#include "game/weapons/melee/weapon.h"
#include "game/weapons/melee/weapon_control.h"
#include "game/weapons/player_equipment.h"
#include "game/weapons/powers/ui_arrow_charge_bar.h"
#include "game/world/objects/platforms/slam_block.h"
#include "tests/game/actors/player_level.h"

namespace {

/// Remembers who was struck last.
class Witness : public Damageable {
public:
    // Shared by all witnesses and overwritten at each hit, so after a blow through several it
    // names the one struck last.
    static inline const Witness* last = nullptr;
    bool ReceiveDamage(const Hit&) override {
        last = this;
        return true;
    }
};
COMPONENT(Witness, Damageable)

/// A weak spot that only shots reach.
class OutOfReach : public DamageableCharacter {
public:
    // Refuses by the type of damage alone; the place of the hit plays no part.
    bool CanHit(Vec3, DamageType type) override { return type == DamageType::Arrow; }
};
COMPONENT(OutOfReach, DamageableCharacter)

/// The hero with his weapons on a wide floor, looking north.
class Blows : public PlayerLevel {
protected:
    Blows() {
        // A short push of the stick turns him north, and the 20 steps after it let him come to
        // rest. He has left home a little by then.
        player->SetPosition(home);
        hands.setStick(Stick::left, {0, 1});
        world.steps(5);
        hands.setStick(Stick::left, {0, 0});
        world.steps(20);
    }
    void equip(const char* weapon) {
        PlayerEquipment::instance->SetRightHandWeapon(weapon, false);
        world.steps(2);
    }
    void backHome() {
        // Changes only his place, not the way he faces. The 30 steps let an earlier blow and his
        // movement die down.
        player->SetPosition(home);
        world.steps(30);
    }
    /// A blow at somebody who stands there, `held` steps long. Then he is out of the way again.
    bool hurts(DamageableCharacter& who, Vec3 fromHome, const char* blow = "Attack", int held = 1) {
        backHome();
        who.object().setPosition(home + fromHome);
        // Full health makes the comparison at the end tell of this blow alone, whatever the victim
        // went through before.
        who.HealToFull();
        world.steps(2);
        hands.press(blow);
        world.steps(held);
        hands.release(blow);
        world.steps(60);
        who.object().setPosition(home + axis::forward * 20.0f);
        return who.currentHealth < who.maxHealth;
    }
};

}  // namespace

TEST_F(Blows, EachWeaponHurtsAsItShould) {
    struct Case {
        const char* weapon;
        float light, charged;
    };
    DamageableCharacter& first = target({0, 0, 1.8f});
    // Damage is given in halves, which floats hold exactly, so the losses can be compared with
    // EXPECT_EQ.
    for (const Case& one :
         {Case{"sword", 4, 13.5f}, Case{"daggers", 2.5f, 10.5f}, Case{"hammer", 8, 23.5f},
          Case{"sword_heavy", 6.5f, 19.5f}, Case{"umbrella", 3, 10.5f}, Case{"spear", 6, 16.5f}}) {
        SCOPED_TRACE(one.weapon);
        equip(one.weapon);
        const auto loss = [&](auto act) {
            backHome();
            first.HealToFull();
            act();
            // The blow must be over before the loss is read and before the next weapon is taken.
            world.steps(80);
            return 100 - first.currentHealth;
        };
        EXPECT_EQ(loss([&] { hands.tap("Attack"); }), one.light);
        EXPECT_EQ(loss([&] {
                      hands.press("AttackHeavy");
                      world.steps(80);
                      hands.release("AttackHeavy");
                  }),
                  one.charged);
    }
}

TEST_F(Blows, HitWhoStandsCloseAndAside) {
    // The place given here is only for waiting; hurts() moves him beside the hero for each blow
    // and away again.
    DamageableCharacter& close = target({0, 0, 5});
    for (const char* weapon : {"sword", "daggers", "hammer", "sword_heavy", "umbrella"}) {
        SCOPED_TRACE(weapon);
        equip(weapon);
        for (const float aside : {-60.0f, 22.0f, 60.0f})
            EXPECT_TRUE(hurts(close, direction(aside))) << aside;
    }
}

TEST_F(Blows, ThoseOfTheSpearHitWhoStandsCloseBeforeHim) {
    DamageableCharacter& close = target({0, 0, 5});
    close.object().get<SphereCollider>()->radius = 0.42f;
    // The spear is tried at narrower angles than the other weapons, 0 and 22 instead of up to 60,
    // but with both kinds of blow.
    equip("spear");
    for (const char* blow : {"Attack", "AttackHeavy"})
        for (const float aside : {0.0f, 22.0f})
            EXPECT_TRUE(hurts(close, direction(aside) * 0.8f, blow, 60)) << blow << " " << aside;
}

TEST_F(Blows, OfTheSpearHitAStudBesideWhichHeStands) {
    equip("spear");
    for (const float aside : {0.0f, 35.0f}) {
        backHome();
        // A new stud for each side, since one that was unlocked by the first blow would pass the
        // second check unhit.
        const Ref<SceneObject> stud =
            spawn(templates::find("hit_stud"), home + direction(aside) * 0.85f);
        world.steps(2);
        hands.tap("Attack");
        world.steps(60);
        EXPECT_TRUE(stud->get<BaseKey>()->IsUnlocked()) << aside;
        stud->destroy();
    }
}

TEST_F(Blows, HitWhoStandsInTheArcThatIsDrawn) {
    struct Case {
        const char* weapon;
        float away, aside;
    };
    DamageableCharacter& there = target({0, 0, 5});
    there.object().get<SphereCollider>()->radius = 0.42f;
    // Each weapon has its own reach and width, and both sides are tried because a swing goes from
    // one to the other: the sword has to hit at 2.2 away and 45 degrees to the left as well as to
    // the right.
    for (const Case& one :
         {Case{"sword", 2.2f, 45}, Case{"umbrella", 2.1f, 45}, Case{"daggers", 1.8f, 45},
          Case{"sword_heavy", 2.7f, 38}, Case{"hammer", 2.7f, 38}})
        for (const float side : {-1.0f, 1.0f}) {
            SCOPED_TRACE(one.weapon);
            equip(one.weapon);
            EXPECT_TRUE(hurts(there, direction(side * one.aside) * one.away)) << side;
        }
}

TEST_F(Blows, OfAPractisedPlayerPushAlongWhatLiesLoose) {
    // Five levels are as many as the shop sells of this stat.
    Inventory::instance->SetItemCount("stat_dexterity", 5);
    Witness& crate = target<Witness>({0, 0, 1.5f});
    crate.object().add<Body>();
    backHome();
    hands.tap("Attack");
    world.steps(40);
    // The crate started 1.5 ahead, so it has to travel more than 2.5 within the 40 steps.
    EXPECT_GT(crate.object().position().z, home.z + 4);
    Inventory::instance->SetItemCount("stat_dexterity", 0);
}

TEST_F(Blows, OfAPractisedPlayerHitWhoStandsCloseAndAside) {
    DamageableCharacter& close = target({0, 0, 5});
    close.object().get<SphereCollider>()->radius = 0.4f;
    Inventory::instance->SetItemCount("stat_dexterity", 5);
    // At 0.9 ahead, 0.25 aside is about 16 degrees off his line and 0.7 about 38, so the blow is
    // tried straight on, slightly beside and well beside.
    for (const char* weapon : {"sword", "daggers", "hammer", "sword_heavy", "umbrella", "spear"})
        for (const float aside : {0.0f, 0.25f, 0.7f}) {
            SCOPED_TRACE(weapon);
            equip(weapon);
            EXPECT_TRUE(hurts(close, {aside, 0, 0.9f})) << aside;
        }
    equip("hammer");
    backHome();
    const Ref<SceneObject> stud = spawn(templates::find("hit_stud"), home + Vec3(0.25f, 0, 0.9f));
    world.steps(2);
    hands.tap("Attack");
    world.steps(60);
    EXPECT_TRUE(stud->get<BaseKey>()->IsUnlocked());
    Inventory::instance->SetItemCount("stat_dexterity", 0);
}

TEST_F(Blows, OutOfARollHitWhomHeRollsTowards) {
    // Out of reach from home; only the way he covers in the roll brings him near enough.
    DamageableCharacter& ahead = target({0, 0, 5.5f});
    for (const char* weapon : {"sword", "hammer"}) {
        SCOPED_TRACE(weapon);
        equip(weapon);
        backHome();
        ahead.HealToFull();
        hands.tap("Dodge");
        world.steps(8);
        hands.tap("Attack");
        const _Weapon& blow = *player->object().get<WeaponControl>()->rollAttack;
        for (int i = 0; i < 100; ++i) {
            // Read before the step, so that a loss of health in that step counts only if the blow
            // was already under way. A hit in the very step in which the timer starts would fail.
            const bool began = blow.slashTimer > 0;
            world.steps(1);
            if (ahead.currentHealth < 100) {
                EXPECT_TRUE(began) << "before it began";
                break;
            }
        }
        // Also catches the case in which the loop ran through its 100 steps without a hit.
        EXPECT_LT(ahead.currentHealth, 100);
        world.steps(60);
    }
}

TEST_F(Blows, ReachWhoStandsHigherOnASlope) {
    SceneObject& slope = block("Slope", home + Vec3(0, -0.5f, 4), {6, 1, 12});
    slope.setRotation(turnAbout(axis::right, -25));
    player->SetPosition(home + Vec3(0, 1.2f, 2));
    world.steps(50);
    const Vec3 here = player->object().position();
    DamageableCharacter& above = target({0, 0, 0});
    // Placed from where he came to rest on the slope, not from home. At 1.7 ahead, a slope of 25
    // degrees rises by 1.7 * tan(25) = 0.79, so the target stands on the surface too.
    above.object().setPosition(here + Vec3(0, 1.7f * std::tan(glm::radians(25.0f)), 1.7f));
    world.steps(2);
    hands.tap("Attack");
    world.steps(40);
    EXPECT_EQ(above.currentHealth, 96);
}

TEST_F(Blows, WallsProtectAndShieldsTakeTheBlow) {
    DamageableCharacter& behind = target({0, 0, 2});
    SceneObject& wall = block("Wall", home + Vec3(0, 1, 1.1f), {3, 2, 0.1f});
    const auto strike = [&] {
        backHome();
        hands.tap("Attack");
        world.steps(60);
    };
    strike();
    EXPECT_EQ(behind.currentHealth, 100);

    // The same block now becomes something that can be hurt. It has to take the blow itself, 9 - 4
    // = 5, and still keep it from the one behind.
    wall.tag = "Shield";
    wall.setLayer("Enemy");
    auto& shield = wall.add<DamageableCharacter>([](DamageableCharacter& d) { d.maxHealth = 9; });
    strike();
    EXPECT_EQ(behind.currentHealth, 100);
    EXPECT_EQ(shield.currentHealth, 5);

    // Removed at once, so that the last blow shows it was the block, and not the distance, that
    // protected him.
    wall.destroyNow();
    strike();
    EXPECT_EQ(behind.currentHealth, 96);
}

TEST_F(Blows, RingOnStoneNotOnTheGroundNorOnPeople) {
    int rings = 0;
    audio::posted.join(&player->object(),
                       [&](std::string_view event, SceneObject*) { rings += event == "SwordHit"; });
    const auto strike = [&] {
        backHome();
        // Set to zero only after he is back, so sounds from before the blow don't count.
        rings = 0;
        hands.tap("Attack");
        world.steps(60);
        return rings;
    };
    equip("sword");
    SceneObject& stone = block("Stone", home + Vec3(0, 1, 1.6f), {2, 2, 1});
    EXPECT_EQ(strike(), 1);
    // A skinned mesh below the same block makes it count as somebody, so the stone that rang
    // before has to be silent.
    createObject("Skin", &stone).add<SkinnedMeshRenderer>();
    EXPECT_EQ(strike(), 0);
    stone.destroy();
    // Ground that rises at 32 degrees in front of him lies in the way of the blade, but isn't a
    // wall.
    block("Slope", home + Vec3(0, 1.17f, 3.2f), {4, 1, 6}).setRotation(turnAbout(axis::right, -32));
    EXPECT_EQ(strike(), 0);
}

TEST_F(Blows, MeetTheNearestFirst) {
    for (const char* weapon : {"sword", "spear"})
        for (const bool nearIsOlder : {true, false}) {
            SCOPED_TRACE(weapon);
            // The older is made first. Both orders are tried so that the result can't come from
            // the order of creation: the one at 2.3 must be struck last, whether it is the older
            // or the younger.
            const float older = nearIsOlder ? 1.5f : 2.3f, younger = nearIsOlder ? 2.3f : 1.5f;
            Witness &first = target<Witness>({0, 0, older}),
                    &second = target<Witness>({0, 0, younger});
            equip(weapon);
            backHome();
            hands.tap("Attack");
            world.steps(40);
            EXPECT_EQ(Witness::last, nearIsOlder ? &second : &first);
            first.object().destroyNow();
            second.object().destroyNow();
        }
}

TEST_F(Blows, TheMouseAimsALightOneAndGoesOnToAChargedOne) {
    screen::setResolution(1280, 720, false);
    DamageableCharacter &there = target({1.8f, 0, 0}), &ahead = target({0, 0, 1.8f});
    const auto point = [&] {
        const Vec3 place = there.object().position();
        hands.movePointer(Vec2(PlayerGlobal::GetCamera()->worldToScreen(place)));
    };
    point();
    hands.press(MouseButton::left);
    hands.setStick(Stick::left, {-1, 0});  // doesn't count
    for (int i = 0; i < 60; ++i) {
        // One press held all the way gives both blows, the light one at once and the charged one
        // on release, so the aim has to be renewed for as long as it lasts.
        point();  // the camera moves
        world.steps(1);
    }
    hands.release(MouseButton::left);
    hands.setStick(Stick::left, {0, 0});
    world.steps(30);
    // 100 - 4 - 13.5 = 82.5: both blows went to the pointer's side, and the one straight ahead
    // felt neither.
    EXPECT_EQ(there.currentHealth, 100 - 4 - 13.5f);
    EXPECT_EQ(ahead.currentHealth, 100);

    world.steps(60);
    backHome();
    hands.setStick(Stick::left, {0, 1});
    world.steps(10);
    EXPECT_GT(player->object().position().z, home.z + 0.5f) << "the stick counts again";

    hands.tap("Dodge");
    world.steps(5);
    // Falls into the roll, which has to go on without turning him to the pointer.
    hands.tap(MouseButton::left);
    world.steps(2);
    EXPECT_NEAR(angleDifference(heading(player->object().forward()), 180), 0, 5)
        << "only the blow after the roll turns him";
}

TEST_F(Blows, AComboHasThreeAndTheLastIsTheLongest) {
    const WeaponControl& control = *player->object().get<WeaponControl>();
    std::vector<int> lengths;  // in steps
    for (int i = 0; i < 4; ++i) {
        hands.tap("Attack");
        world.steps(10);
        lengths.push_back(10);
        // The first 10 steps are counted already; from there each step adds one until the timer
        // has run out. The fourth press comes right after the third blow, so its number holds the
        // wait as well.
        for (; control.lightAttack->slashTimer > 0; ++lengths.back()) world.steps(1);
    }
    EXPECT_GT(lengths[2], lengths[1]);
    EXPECT_EQ(lengths[0], lengths[1]);
    EXPECT_GT(lengths[3], lengths[0]) << "kept until he has his breath back";
    world.steps(10);
    hands.tap("Attack");
    world.steps(3);
    EXPECT_TRUE(control.IsAttacking());
}

TEST_F(Blows, APressDuringOneIsKeptUntilItsEnd) {
    const _Weapon& blow = *player->object().get<WeaponControl>()->lightAttack;
    hands.tap("Attack");
    world.steps(9);
    // The timer falls during a blow. Two steps after the second press it must be lower still, so
    // the press did not start the blow afresh; ten steps later it is higher than this, so the next
    // one has begun by itself.
    const float left = blow.slashTimer;
    hands.tap("Attack");
    world.steps(2);
    EXPECT_LT(blow.slashTimer, left);
    world.steps(10);
    EXPECT_GT(blow.slashTimer, left);
}

TEST_F(Blows, GiveOneChargeBackAndOneMoreForEachFurtherPot) {
    UIArrowChargeBar& pool = *UIArrowChargeBar::instance;
    const auto gained = [&] {
        backHome();
        // Empties the pool first, so that what it holds afterwards is the gain of this one blow.
        pool.LoseCharge(int(pool.currentCharge));
        hands.tap("Attack");
        world.steps(40);
        return pool.currentCharge;
    };
    EXPECT_EQ(gained(), 0) << "of the air";
    DamageableCharacter &left = target({-0.6f, 0, 1.8f}), &right = target({0.6f, 0, 1.8f});
    // Two people struck by one blow still give a single charge, unlike the three pots below, which
    // give 1 + 2 = 3.
    EXPECT_EQ(gained(), 1);
    left.refuelArrowCharge = right.refuelArrowCharge = false;
    EXPECT_EQ(gained(), 0);
    // Struck twice at 4 each: switching the refuelling off takes nothing from the damage.
    EXPECT_EQ(left.currentHealth, 92);
    left.object().destroyNow();
    right.object().destroyNow();
    for (const float x : {-0.4f, 0.0f, 0.4f}) target<DamageSingle>({x, 0, 1.6f});
    EXPECT_EQ(gained(), 3);
}

TEST_F(Blows, AFullChargeStrikesTheFirstHardest) {
    std::vector<DamageableCharacter*> all{&target({-0.7f, 0, 1.8f}), &target({0.7f, 0, 1.8f})};
    hands.press("AttackHeavy");
    world.steps(80);
    hands.release("AttackHeavy");
    world.steps(60);
    // One of them loses 13.5 and the other 9. Both stand equally near, so which comes first is
    // left open and only the sum is checked.
    EXPECT_EQ(all[0]->currentHealth + all[1]->currentHealth, 200 - 13.5f - 9);
}

TEST_F(Blows, OneOutOfAPullIsAChargedOneUnlessItIsCancelled) {
    DamageableCharacter& ahead = target({0, 0, 1.8f});
    WeaponControl& control = *player->object().get<WeaponControl>();
    control.DashSlash();
    world.steps(80);
    EXPECT_EQ(ahead.currentHealth, 91);

    backHome();
    control.DashSlash();
    // Cancelled before it could strike. Nothing of it may remain for later, so after the roll a
    // press has to do 4 and not 9.
    control.Cancel();
    hands.tap("Dodge");
    world.steps(100);
    backHome();
    ahead.HealToFull();
    hands.tap("Attack");
    world.steps(60);
    EXPECT_EQ(ahead.currentHealth, 96) << "a plain one";
}

TEST_F(Blows, SendShotsBack) {
    SceneObject& object = world.ball("Shot", home + Vec3(0, 1, 6), 0.2f);
    object.setLayer("EnemyBullets");
    object.add<Body>([](Body& body) { body.useGravity = false; });
    Bullet& shot = object.add<Bullet>([](Bullet& one) { one.shootSpeed = 20; });
    object.add<HitBackProjectile>();
    const float before = player->GetHealth();
    shot.Shoot(-axis::forward, 1);
    hands.tap("Attack");
    // A step is 0.02 s, so at speed 20 the shot covers 0.4 in each and would need these 15 to come
    // the 6 to him. It must have been struck on the way.
    world.steps(15);
    EXPECT_GT(shot.GetVelocity().z, 20);
    EXPECT_EQ(shot.damage, 8);
    EXPECT_EQ(player->GetHealth(), before);
}

TEST_F(Blows, ByMouseSendShotsBackWhereItPointsWhereverHeWalks) {
    screen::setResolution(1280, 720, false);
    SceneObject& object = world.ball("Shot", home + Vec3(0, 1, 6), 0.2f);
    object.setLayer("EnemyBullets");
    object.add<Body>([](Body& body) { body.useGravity = false; });
    Bullet& shot = object.add<Bullet>([](Bullet& one) { one.shootSpeed = 20; });
    object.add<HitBackProjectile>();
    shot.Shoot(-axis::forward, 1);
    const Vec3 ahead = home + axis::forward * 3.0f;
    hands.movePointer(Vec2(PlayerGlobal::GetCamera()->worldToScreen(ahead)));
    hands.tap(MouseButton::left);
    // Walking west pulls against the pointer, which is 3 to the north; the shot has to fly north
    // all the same.
    hands.setStick(Stick::left, {-1, 0});
    world.steps(15);
    EXPECT_GT(shot.GetVelocity().z, 20);
}

TEST_F(Blows, AWeaponChosenDuringOneComesIntoTheHandAfterIt) {
    const WeaponControl& control = *player->object().get<WeaponControl>();
    for (const int steps : {2, 12}) {  // before it hits, and as it ends
        equip("sword");
        hands.tap("Attack");
        world.steps(steps);
        PlayerEquipment::instance->SetRightHandWeapon("hammer", true);
        // Looked at before any step is made: asking for the hammer must not take the sword out of
        // a blow that is under way.
        EXPECT_EQ(control.GetCurentWeaponId(), "sword") << steps;
        world.steps(30);
        EXPECT_EQ(control.GetCurentWeaponId(), "hammer");
    }
}

TEST_F(Blows, FeelsABlowInTheVeryStepInWhichHisWeaponWasExchanged) {
    PlayerEquipment::instance->SetRightHandWeapon("hammer", false);
    // No step lies between the exchange and this hit, so he must feel it even before the new
    // weapon has had a step of its own.
    player->object().get<Damageable>()->ReceiveDamage({.from = home});
    EXPECT_TRUE(player->JustGotHit());
}

TEST_F(Blows, AWeaponThatHasBeenExchangedStrikesNoMore) {
    for (int steps = 8; steps < 16; ++steps) {  // the blow out of the roll is about to begin
        backHome();
        equip("daggers");
        hands.tap("Dodge");
        world.steps(10);
        hands.tap("Attack");
        world.steps(steps);
        PlayerEquipment::instance->SetRightHandWeapon("sword", false);
        world.frames(1, 0.06);  // a slow frame has three steps
        world.steps(80);
        // The animator must not be left in the blow out of the roll. The exchange is tried at
        // eight successive steps, because only some of them fall just before the blow begins.
        EXPECT_EQ(player->GetAnimator()->getFloat("roll_slash"), 0) << steps;
    }
}

TEST_F(Blows, PushAsFarFromNearAsFromAfar) {
    for (const float distance : {1.2f, 2.2f}) {
        backHome();
        const Ref<SceneObject> grunt =
            spawn(templates::find("enemies/grunt"), home + Vec3(0, 0, distance));
        // Without its brain and its animation the grunt stands still, so that all of the way
        // measured afterwards comes from the push.
        grunt->get<AI_Brain>()->setEnabled(false);
        grunt->getInChildren<Animator>()->setEnabled(false);
        world.steps(20);
        const Vec3 before = grunt->position();
        grunt->get<DamageableCharacter>()->ReceiveDamage(
            {.poise = 0, .from = home, .at = before + axis::up});
        world.steps(20);
        // The push is the same 1.3 from 1.2 and from 2.2 away; it must not depend on the distance
        // to the one who strikes.
        EXPECT_NEAR(grunt->position().z - before.z, 1.3f, 0.1f) << distance;
        grunt->destroyNow();
    }
}

TEST_F(Blows, ACenserReloadsThePowersAndLeavesHealthAlone) {
    if (!UIArrowChargeBar::instance) spawn(templates::find("hud/hud"));
    world.steps(2);
    UIHealthEnergyBar::instance->SetHealthBonus(2);
    UIArrowChargeBar& pool = *UIArrowChargeBar::instance;
    pool.CreateBar(6, 1, false);
    // One charge short, so the first swing has something to reload; it fills the pool to 6 and the
    // second swing is refused.
    pool.LoseCharge(1);
    equip("censer");
    EXPECT_EQ(GameSave::currentSave->GetCountKey("max_hp"), 3);
    // The record keeps 3 while the hero has 3 + 2 = 5: taking up the censer neither stores the
    // bonus nor loses it.
    EXPECT_EQ(player->object().get<DamageableCharacter>()->maxHealth, 5);

    const auto swings = [&] {
        hands.tap("Attack");
        world.steps(5);
        const bool isSwinging = player->object().get<WeaponControl>()->IsSlashing();
        world.steps(60);
        return isSwinging;
    };
    EXPECT_TRUE(swings());
    EXPECT_EQ(pool.currentCharge, 6);
    EXPECT_FALSE(swings()) << "there is nothing to reload";
}

TEST_F(Blows, EndHoweverSkilledARecordSaysHeIs) {
    DamageableCharacter& there = target({0, 0, 1.8f});
    // Far beyond the five levels a shop sells, as a record can hold any number. Blows must still
    // hit and come to an end, and running must stay within bounds.
    for (const int level : {18, 20, 1'000'000}) {
        SCOPED_TRACE(level);
        for (const char* stat : {"stat_melee", "stat_dexterity", "stat_haste", "stat_magic"})
            Inventory::instance->SetItemCount(stat, level);
        for (const char* weapon : {"sword", "daggers"}) {
            equip(weapon);
            EXPECT_TRUE(hurts(there, {0, 0, 1.8f})) << weapon;
            EXPECT_FALSE(player->IsSlashing()) << weapon;
        }
        backHome();
        hands.setStick(Stick::left, {0, 1});
        world.steps(50);
        hands.setStick(Stick::left, {0, 0});
        const float way = distance(player->object().position(), home);
        EXPECT_GT(way, 3);
        EXPECT_LT(way, 15) << "he runs, and doesn't fly";
    }
}

TEST_F(Blows, SpareWhatTheyCannotReach) {
    const DamageableCharacter& spot = target<OutOfReach>({0, 0, 1.8f});
    hands.tap("Attack");
    world.steps(60);
    // He stands where the sword takes 4 from others, so only his CanHit() can have kept him whole.
    EXPECT_EQ(spot.currentHealth, 100);
}

TEST_F(Blows, SendARamAwayWithEachCharm) {
    block("Wall", home + Vec3(0, 1, 14), {8, 3, 1});
    for (const char* charm : {"enchant_lightning", "enchant_fire"}) {
        PlayerEquipment::instance->SetEnchant(0, ItemDatabase::instance->GetItem(charm));
        backHome();
        const auto ram = spawn(templates::find("slam_block"), home + Vec3(0, 1.6f, 3.4f));
        ram->get<SlamBlock>()->lastDirection = false;
        world.steps(5);
        hands.tap("Attack");
        world.steps(100);
        // From 3.4 the ram has to go past 11, on its way to the wall at 14, after a single blow.
        EXPECT_GT(ram->position().z, home.z + 11) << charm;
        EXPECT_FALSE(ram->getInChildren<BurnDebuff>()) << "it would be struck again and again";
        ram->destroy();
    }
    PlayerEquipment::instance->SetEnchant(0, nullptr);
}

TEST_F(Blows, OfTheHammerTurnASwitchOverOnce) {
    const Ref<SceneObject> made =
        spawn(templates::find("mansion/light_switch"), home + Vec3(0, 0, 1.7f));
    equip("hammer");
    hands.press("AttackHeavy");
    world.steps(80);
    hands.release("AttackHeavy");
    world.steps(60);
    // Read 60 steps after the release, when the whole blow is over, so the switch must have stayed
    // as it was turned.
    EXPECT_TRUE(made->get<BaseKey>()->IsUnlocked());
}
