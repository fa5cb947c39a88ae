/*
 * Plays the hero's left-hand powers in a whole level: bow, fireball, bombs and hookshot, and the
 * enchants that act with them. Tests equip a power, press the same buttons a player would and let
 * the world step, then read the targets' health, the charges left in the pool or the state of the
 * hookshot. The order of presses matters: aiming comes before drawing, and the shot is let go
 * before the aim. Targets are placed relative to the hero's home and begin with 100 health, and
 * the pool begins with four charges.
 */
#include "engine/audio/audio.h"
#include "engine/render/camera.h"
#include "engine/render/screen.h"
#include "engine/ui/canvas.h"
#include "game/actors/burn_debuff.h"
#include "game/actors/damageable_variants.h"
#include "game/actors/hitters/explosion.h"
#include "game/bosses/frog_king/fat_frog_boss.h"
#include "game/bosses/frog_king/fat_frog_mouth.h"
#include "game/bosses/gravedigger/gravedigger_helpers.h"
#include "game/core/base_key.h"
#include "game/input_camera/camera/camera_movement_control.h"
#include "game/rooms/fire_lamp.h"
#include "game/rooms/game_room.h"
#include "game/ui/hud/power_touch_button.h"
#include "game/weapons/enchants/enchant_lightning.h"
#include "game/weapons/inventory_item.h"
#include "game/weapons/player_equipment.h"
#include "game/weapons/powers/arrow_power.h"
#include "game/weapons/powers/fire_arrow.h"
#include "game/weapons/powers/hookshot.h"
#include "game/weapons/powers/hookshot_arrow.h"
#include "game/weapons/powers/hookshot_post.h"
#include "game/weapons/powers/ui_arrow_charge_bar.h"
#include "game/weapons/powers/weapon_offhand_control.h"
#include "game/weapons/weapon_switcher.h"
#include "game/world/objects/cobweb.h"
#include "game/world/objects/platforms/mushroom_platform.h"
#include "tests/game/actors/player_level.h"

namespace {

/// Steps aside from every blow.
class Dancer : public Damageable {
    // The false tells the arrow that its blow didn't land, so it may fly on.
    bool ReceiveDamage(const Hit&) override { return false; }
};
COMPONENT(Dancer, Damageable)

/// Refuses fire, as the frog king's sceptre does.
class FireProof : public Damageable {
public:
    // The type of the last blow that was let in. Fire is turned away before it is noted, so this
    // keeps its earlier value then.
    DamageType felt = DamageType::Standard;
    bool feels = false;
    bool FeelsElements() const override { return feels; }
    bool ReceiveDamage(const Hit& hit) override {
        if (hit.type == DamageType::Fire) return false;
        felt = hit.type;
        return true;
    }
};
COMPONENT(FireProof, Damageable)

/// The hero with his powers on a wide floor, looking north.
class Powers : public PlayerLevel {
protected:
    Powers() {
        // The walk turns him north. He then comes to rest and is put back, so that distances from
        // home hold exactly.
        hands.press(Key::w);
        world.steps(3);
        hands.release(Key::w);
        world.steps(20);
        player->SetPosition(home);
        world.steps(2);
    }
    template <class T = _ArrowPower>
    T& equip(const char* power) {
        PlayerEquipment::instance->SetLeftHandWeapon(power, false, false);
        world.steps(2);
        return *player->object().getInChildren<T>();
    }
    // The stick is tilted just long enough to turn him; he goes on facing that way after it is
    // centred, and the next shot follows.
    void aimAlong(Vec2 stick) {
        hands.setStick(Stick::left, stick);
        world.steps(3);
        hands.setStick(Stick::left, {0, 0});
    }
    // Leaves both buttons held, so a test can look at the drawn bow or choose how to let go.
    void draw(int steps) {
        hands.press("LockMoveAim");
        world.steps(2);
        hands.press("Shoot");
        world.steps(steps);
    }
    void shoot(int steps = 60) {
        draw(steps);
        // The shot goes first. Releasing the aim two steps ahead of it would put the arrow away
        // unshot.
        hands.release("Shoot");
        world.steps(2);
        hands.release("LockMoveAim");
    }
    static float charges() { return UIArrowChargeBar::instance->GetChargeCount(); }
};

}  // namespace

TEST_F(Powers, AShotCostsAChargeAndHitsWhereHeAims) {
    DamageableCharacter &ahead = target({0, 0, 8}), &beside = target({3, 0, 8});
    shoot();
    world.steps(30);
    EXPECT_EQ(ahead.currentHealth, 96);
    EXPECT_EQ(charges(), 3);

    // The stick points along 0.37 to 1, close to the 3 to 8 at which the second target stands.
    aimAlong({0.37f, 1});
    shoot();
    world.steps(30);
    EXPECT_EQ(beside.currentHealth, 96);
    EXPECT_EQ(ahead.currentHealth, 96);

    shoot(1);  // too weak
    world.steps(30);
    // The first two shots brought the pool from 4 to 2. The one that was too weak neither flew nor
    // cost anything.
    EXPECT_EQ(charges(), 2);
    EXPECT_EQ(beside.currentHealth, 96);
    shoot(3);  // a tap
    world.steps(30);
    EXPECT_EQ(beside.currentHealth, 92);
}

TEST_F(Powers, AnArrowTurnsToTheNearestUnlessItFliesAtSomebody) {
    // The nearer one stands about 9 degrees off the line, within what an arrow turns to. As long
    // as somebody stands straight ahead, the arrow leaves it alone even though it is closer.
    DamageableCharacter &ahead = target({0, 0, 13}), &nearer = target({1.1f, 0, 7});
    shoot();
    world.steps(30);
    EXPECT_EQ(ahead.currentHealth, 96);
    ahead.object().destroy();
    shoot();
    world.steps(30);
    EXPECT_EQ(nearer.currentHealth, 96);
}

TEST_F(Powers, AnArrowSinksToWhatIsLowUnlessItFliesAtSomebodyBehind) {
    DamageableCharacter& low = target({0, -0.9f, 8});
    low.homingTarget = false;  // as pots
    shoot();
    world.steps(30);
    EXPECT_EQ(low.currentHealth, 96);
    // With somebody in the straight line the arrow no longer sinks, so the low one keeps the 96
    // left by the first shot.
    const DamageableCharacter& behind = target({0, 0, 13});
    shoot();
    world.steps(30);
    EXPECT_EQ(low.currentHealth, 96);
    EXPECT_EQ(behind.currentHealth, 96);
}

TEST_F(Powers, TheHookSinksToLowEnemiesAndFliesOverPots) {
    const Hookshot& hookshot = equip<Hookshot>("hookshot");
    DamageableCharacter& low = target({0, -0.9f, 8});
    // The pot has to come first: once the hook holds an enemy it pulls him away from home, and the
    // distances no longer fit.
    for (const bool isEnemy : {false, true}) {
        low.homingTarget = isEnemy;
        shoot(30);
        while (hookshot.state == Hookshot::State::flying) world.steps(1);
        EXPECT_EQ(hookshot.state == Hookshot::State::pulling, isEnemy);
        world.steps(60);
    }
}

TEST_F(Powers, AFireballSinksBehindAnEdge) {
    equip("fire");
    // The ledge is 2 high and ends 1 in front of home, so he shoots from its top at somebody on
    // the floor 9 away.
    block("Ledge", home + Vec3(0, 1, -1), {4, 2, 4});
    player->SetPosition(home + Vec3(0, 2, 0));
    world.steps(5);
    const DamageableCharacter& below = target({0, 0, 9});
    shoot();
    world.steps(60);
    EXPECT_EQ(below.currentHealth, 97);
}

TEST_F(Powers, ShotsHitWhatNobodyBumpsInto) {
    DamageableCharacter& vine = target({0, 0, 8});
    vine.object().get<Collider>()->isTrigger = true;
    // The wall stands between him and the vine. The first shot shows that arrows which hit
    // triggers are still stopped by solid things.
    SceneObject& wall = block("Wall", home + Vec3(0, 1, 6.8f), {3, 2, 0.2f});
    shoot();
    world.steps(30);
    EXPECT_EQ(vine.currentHealth, 100);
    wall.destroy();
    shoot();
    world.steps(30);
    EXPECT_EQ(vine.currentHealth, 96);
}

// Each direction stands for one power. A tap towards one he hasn't unlocked, or while his input is
// paused, leaves the choice as it was.
TEST_F(Powers, OnlyWhatHeHasCanBeChosen) {
    const auto choose = [&](const char* direction) {
        hands.tap(direction);
        world.steps(3);
        return PlayerEquipment::instance->GetLeftHandWeapon()->id;
    };
    EXPECT_EQ(choose("DPad Right"), "arrow");
    WeaponSwitcher::instance->UnlockBombs();
    EXPECT_EQ(choose("DPad Left"), "arrow");
    EXPECT_EQ(choose("DPad Right"), "bombs");
    EXPECT_EQ(GameSave::currentSave->arrowId, "bombs");
    player->PauseInput(*player);
    EXPECT_EQ(choose("DPad Up"), "bombs");
    player->UnPauseInput(*player);
    EXPECT_EQ(choose("DPad Up"), "arrow");
}

TEST_F(Powers, TheButtonOnTheScreenComesWithThePower) {
    const Ref<SceneObject> button = spawn(templates::find("touch_power"));
    button->get<PowerTouchButton>()->direction = 1;
    const CanvasGroup& group = *button->get<CanvasGroup>();
    world.steps(2);
    // Until the power is unlocked the button is both invisible and deaf to touches. Afterwards it
    // is shown, and it grows more opaque when its power is the chosen one.
    EXPECT_EQ(group.alpha, 0);
    EXPECT_FALSE(group.takesPointer);
    WeaponSwitcher::instance->UnlockBombs();
    world.steps(2);
    EXPECT_TRUE(group.takesPointer);
    const float resting = group.alpha;
    WeaponSwitcher::instance->TrySwitchWeapon(1);
    world.steps(2);
    EXPECT_GT(group.alpha, resting);
}

TEST_F(Powers, LettingGoOfTheAimPutsTheArrowAway) {
    const _ArrowPower& bow = equip("arrow");
    draw(40);
    EXPECT_TRUE(bow.GetArrowInstance());
    hands.release("LockMoveAim");
    world.steps(3);
    EXPECT_FALSE(bow.GetArrowInstance() || bow.IsCharging());
    hands.release("Shoot");
    world.steps(5);
    // An arrow put away costs nothing, and releasing Shoot afterwards doesn't fire one.
    EXPECT_EQ(charges(), 4);
}

TEST_F(Powers, HitWhoWalksAcross) {
    constexpr float pace = 5;
    for (const auto& [power, away] : {std::pair{"arrow", 4.0f}, {"arrow", 9.0f}, {"bombs", 4.0f}})
        for (const float side : {-1.0f, 1.0f}) {
            equip(power);
            // Refilled each round, since six rounds with arrows and bombs would use up the pool.
            UIArrowChargeBar::instance->GainCharge(10);
            draw(60);
            // He appears only when the bow is drawn and walks off at the release, so a shot at the
            // place where he was would miss him at 5 units a second.
            DamageableCharacter& walker = target({0, 0, away});
            walker.object().get<SphereCollider>()->centre.y = 1.2f;
            walker.object().get<SphereCollider>()->radius = 0.42f;
            Body& body = walker.object().add<CharacterBody>();
            hands.release("Shoot");
            for (int step = 0; step < 30; ++step) {
                // Set again before each step, so that neither friction nor gravity changes his
                // pace.
                body.setVelocity(axis::right * pace * side);
                world.steps(1);
            }
            EXPECT_LT(walker.currentHealth, 100) << power << " at " << away;
            hands.release("LockMoveAim");
            walker.object().destroy();
            world.steps(30);
        }
}

TEST_F(Powers, ABombStopsAtADoorBeforeHisNose) {
    equip("bombs");
    // The near face is 0.55 in front of him. A bomb that started farther out than that would begin
    // beyond the door.
    block("Door", home + Vec3(0, 1, 0.65f), {3, 2, 0.2f});
    DamageableCharacter& behind = target({0, 0, 8});
    shoot();
    world.steps(60);
    EXPECT_EQ(behind.currentHealth, 100);
}

TEST_F(Powers, ThePictureDoesNotJumpAtAShot) {
    draw(60);
    world.steps(60);
    const SceneObject& rig = CameraMovementControl::instance->object();
    float last = rig.position().z;
    hands.release("Shoot");
    for (int i = 0; i < 10; ++i) {
        world.steps(1);
        // Compares with the step before and not with the start: the camera may glide, but may not
        // move half a unit at once.
        EXPECT_NEAR(rig.position().z, last, 0.5f) << i;
        last = rig.position().z;
    }
    EXPECT_NEAR(rig.position().y, 0, 0.2f);
}

TEST_F(Powers, AnArrowFliesPastWhomNothingHurtsNow) {
    DamageableCharacter &safe = target({0, 0, 5}), &behind = target({0, 0, 9});
    safe.SetInvul(10);
    shoot();
    world.steps(30);
    EXPECT_EQ(safe.currentHealth, 100);
    EXPECT_EQ(behind.currentHealth, 96);
}

TEST_F(Powers, AnArrowHurtsNeitherBehindAShieldNorWhereItNeverWas) {
    // The offset is added to home, so this one stands one unit below the world's origin, where its
    // middle would meet an arrow that had briefly been at zero.
    DamageableCharacter &shielded = target({0, 0, 8}), &atTheOrigin = target(-home - axis::up);
    SceneObject& shield = block("Shield", home + Vec3(0, 1, 7.2f), {3, 2, 0.2f});
    shield.tag = "Shield";
    shield.get<Collider>()->isTrigger = true;  // others can walk through it
    shoot();
    aimAlong({1, 0});
    shoot();
    // Long enough for both arrows to be gone, the one that met the shield and the one shot into
    // the open.
    world.steps(150);
    EXPECT_FALSE(world.first<ArrowBullet>());
    EXPECT_EQ(shielded.currentHealth, 100);
    EXPECT_EQ(atTheOrigin.currentHealth, 100);
}

TEST_F(Powers, OnlyABurningArrowTurnsToALamp) {
    DamageableCharacter& ahead = target({0, 0, 12});
    SceneObject& brazier = world.ball("Brazier", home + Vec3(1.5f, 1, 8));
    brazier.setLayer("NoArrows");
    const FireLamp& lamp = brazier.add<FireLamp>();
    shoot();
    world.steps(30);
    // The brazier is unlit and about 11 degrees off the line. A plain arrow ignores it and flies
    // straight on to the target.
    EXPECT_EQ(ahead.currentHealth, 96);

    // The lit torch stands beside the path, so the next arrow catches fire in passing. Now it
    // turns to the brazier and lights it.
    SceneObject& torch = world.ball("Torch", home + Vec3(0.7f, 1, 4));
    torch.setLayer("NoArrows");
    torch.add<FireLamp>().startLit = true;
    world.steps(2);
    shoot();
    world.steps(30);
    EXPECT_TRUE(lamp.IsOn());
}

TEST_F(Powers, AnArrowBurnsWhomItHitsFromBehindAFireAndPassesWhoStepsAside) {
    SceneObject& torch = world.ball("Torch", home + Vec3(0.7f, 1, 4));
    torch.setLayer("NoArrows");
    torch.add<FireLamp>().startLit = true;
    SceneObject& dancer = createObject("Dancer");
    dancer.setPosition(home + Vec3(0, 1, 7));
    dancer.setLayer("Enemy");
    dancer.add<SphereCollider>();
    dancer.add<Dancer>().canPotentiallyDodge = true;
    DamageableCharacter& behind = target({0, 0, 12});
    createObject("Flames", &behind.object()).add<BurnDebuff>();
    world.steps(2);
    shoot();
    world.steps(30);
    EXPECT_LT(behind.currentHealth, 97);
    // The arrow alone would already take the health to 96, so the log is what shows that the
    // target was set on fire.
    EXPECT_TRUE(world.log.has("BURN: Init burn debuff: Target"));
}

TEST_F(Powers, TheUpgradedBowHitsTwiceAsHardWhenHeWaits) {
    GameSave::currentSave->SetKeyState("upgraded_arrows", true);
    DamageableCharacter& ahead = target({0, 0, 8});
    float health = 100;
    // Thirty steps of drawing give the plain 4, ninety give 8. The health expected is carried
    // along: 96, 88, 80.
    for (const auto& [steps, damage] : {std::pair{30, 4}, {90, 8}, {90, 8}}) {
        shoot(steps);
        world.steps(60);
        EXPECT_EQ(ahead.currentHealth, health -= float(damage));
    }
}

TEST_F(Powers, LettingGoOfEverythingAtOnceStillShoots) {
    DamageableCharacter& ahead = target({0, 0, 8});
    draw(60);
    // Both are released within the same step, unlike in shoot(), and the shot still counts.
    hands.release("LockMoveAim");
    hands.release("Shoot");
    world.steps(30);
    EXPECT_EQ(ahead.currentHealth, 96);
}

TEST_F(Powers, HeAimsOnlyOnFirmGroundAndWhileHeMayAct) {
    const _ArrowPower& bow = equip("arrow");
    DamageableCharacter& talker = target({0, 0, 2});
    draw(20);
    EXPECT_TRUE(bow.IsCharging());
    player->PauseInput_Talk(talker);
    world.steps(2);
    EXPECT_FALSE(bow.IsCharging());
    player->UnPauseInput_Talk(talker);
    // The buttons were held throughout the talk, so he begins to draw again without a new press.
    world.steps(40);
    EXPECT_TRUE(bow.IsCharging());
    player->SetPosition(home + Vec3(0, 12, 0));
    world.steps(20);
    EXPECT_FALSE(bow.IsCharging());
}

TEST_F(Powers, WithoutChargesTheBowOnlySaysSo) {
    const _ArrowPower& bow = equip("arrow");
    int alerts = 0;
    audio::posted.join(&player->object(), [&](std::string_view event, SceneObject*) {
        alerts += event == "NoCharge";
    });
    UIArrowChargeBar::instance->LoseCharge(4);
    for (int i = 1; i <= 2; ++i) {
        draw(60);
        EXPECT_FALSE(bow.GetArrowInstance());
        hands.release("Shoot");
        world.steps(5);
        // One alert for each attempt, although the button is held for sixty steps.
        EXPECT_EQ(alerts, i);
    }
}

TEST_F(Powers, ABowDrawnInVainStaysSoUntilHeLetsGo) {
    const _ArrowPower& bow = equip("arrow");
    for (const char* how : {"Shoot", "MouseShoot"}) {
        UIArrowChargeBar::instance->LoseCharge(int(charges()));
        hands.press("LockMoveAim");
        hands.press(how);
        world.steps(60);
        EXPECT_TRUE(bow.noAmmo) << how;
        UIArrowChargeBar::instance->GainCharge(1);  // as from a fireball that comes back
        world.steps(60);
        // The charge came while the button was still held. Sixty steps later the bow is not even
        // half drawn; he has to release it and press again.
        EXPECT_LT(bow.charge, 0.5f) << how;
        hands.release(how);
        hands.release("LockMoveAim");
        world.steps(30);
    }
}

TEST_F(Powers, TheMouseAimsAtWhatLiesUnderIt) {
    screen::setResolution(1280, 720, false);
    DamageableCharacter& there = target({-5, 0, 4});
    const auto point = [&] {
        // Aims one above the target's foot. The point on the screen has to be worked out again at
        // each step, as the camera moves while he draws.
        hands.movePointer(
            Vec2(PlayerGlobal::GetCamera()->worldToScreen(there.object().position() + axis::up)));
    };
    point();
    hands.press("MouseShoot");
    for (int i = 0; i < 60; ++i) {
        point();  // the camera moves
        world.steps(1);
    }
    hands.release("MouseShoot");
    world.steps(30);
    EXPECT_EQ(there.currentHealth, 96);
}

TEST_F(Powers, AFireballHitsEachOnItsWayOnce) {
    equip("fire");
    DamageableCharacter &first = target({0, 0, 6}), &second = target({0.8f, 0, 10}),
                        &third = target({1.2f, 0, 14});
    shoot();
    world.steps(60);
    // One hit takes 3, so 97 also shows that nobody was struck twice while the ball passed
    // through.
    for (const auto* one : {&first, &second, &third}) EXPECT_EQ(one->currentHealth, 97);
}

TEST_F(Powers, AFireballStartsBeforeAScreenAtHisNose) {
    equip("fire");
    block("Screen", home + Vec3(0, 1, 0.65f), {3, 2, 0.2f});
    const DamageableCharacter& behind = target({0, 0, 2});
    shoot();
    world.steps(30);
    EXPECT_EQ(behind.currentHealth, 100);
}

TEST_F(Powers, AFireballDoesNotReachThroughWalls) {
    equip("fire");
    target({0, 0, 14});  // keeps it from turning into the wall
    const DamageableCharacter& behind = target({1.2f, 0, 8});
    // The thin wall stands at 0.6 to the side, between the ball's path and the target at 1.2. Once
    // it is gone the same shot hits, which shows that the wall and not the distance had protected
    // the target.
    SceneObject& wall = block("Wall", home + Vec3(0.6f, 1.5f, 8), {0.1f, 3, 2});
    shoot();
    world.steps(60);
    EXPECT_EQ(behind.currentHealth, 100);
    wall.destroy();
    shoot();
    world.steps(60);
    EXPECT_EQ(behind.currentHealth, 97);
}

TEST_F(Powers, FireOpensAWayThroughCobwebs) {
    SceneObject& web = block("Web", home + Vec3(0, 1, 6), {3, 2, 0.2f});
    web.setLayer("Default");
    const Ref<Cobweb> cobweb = &web.add<Cobweb>();
    const auto isClosed = [&] { return web.get<Collider>()->isEnabled(); };
    shoot();
    world.steps(30);
    EXPECT_TRUE(isClosed());
    equip("fire");
    shoot();
    world.steps(40);
    // The way is free as soon as the web burns, and the ball is spent on it. The web itself
    // vanishes later, which is why the reference is looked at after another 250 steps.
    EXPECT_FALSE(isClosed());
    EXPECT_FALSE(world.first<FireArrow>());
    world.steps(250);
    EXPECT_FALSE(cobweb);
}

TEST_F(Powers, AFireballThatComesBackGivesItsChargeBack) {
    equip("fire");
    shoot();
    world.steps(10);
    EXPECT_EQ(charges(), 3);
    auto* ball = world.first<FireArrow>();
    ASSERT_TRUE(ball);
    // Turned round by hand, the ball flies back to him. He catches it and the pool returns from 3
    // to 4.
    ball->ChangeDirection(-ball->shootVector, 1);
    world.steps(40);
    EXPECT_EQ(charges(), 4);
    EXPECT_FALSE(world.first<FireArrow>());
}

TEST_F(Powers, AFireballEndsWhenHeIsHitAndObeysNobodyWithoutCharges) {
    equip("fire");
    // One charge is left and goes into the ball. The second attempt therefore has nothing to
    // spend, and the ball must keep its way although he now aims east.
    UIArrowChargeBar::instance->LoseCharge(3);
    shoot();
    const Ref<FireArrow> ball = world.first<FireArrow>();
    ASSERT_TRUE(ball);
    const Vec3 way = ball->shootVector;
    aimAlong({1, 0});
    shoot(20);
    ASSERT_TRUE(ball) << "still flying";
    EXPECT_EQ(ball->shootVector, way);
    player->object().get<DamageableCharacter>()->ReceiveDamage({.poise = 0, .from = home});
    world.steps(1);
    EXPECT_FALSE(ball);
}

TEST_F(Powers, AFireballEndsWithItsRoomAndWithItsPower) {
    for (const bool byRoom : {true, false}) {
        equip("fire");
        shoot();
        const Ref<FireArrow> ball = world.first<FireArrow>();
        ASSERT_TRUE(ball);
        // The ball has to end in both cases: when another room becomes active, and when he changes
        // to another power.
        if (byRoom)
            world.make<GameRoom>("Next").ActivateRoom();
        else
            equip("arrow");
        world.steps(2);
        EXPECT_FALSE(ball) << byRoom;
    }
}

TEST_F(Powers, HeFinishesHisBlowBeforeHeAims) {
    DamageableCharacter& near = target({0, 0, 1.8f});
    hands.tap("Attack");
    world.steps(2);
    hands.press("LockMoveAim");
    world.steps(2);
    EXPECT_FALSE(player->object().get<WeaponOffhandControl>()->IsAiming());
    // The aim button stays down all the while, so he takes aim by himself once the blow is over.
    world.steps(60);
    EXPECT_LT(near.currentHealth, 100);
    EXPECT_TRUE(player->object().get<WeaponOffhandControl>()->IsAiming());
}

TEST_F(Powers, WhatHeFindsMakesThePoolLarger) {
    // Each find adds one to the four he begins with, up to two: 4 + 1 = 5, but 4 + 9 stops at 6.
    // Equipping takes up the new size and fills it.
    for (const auto& [found, expected] : {std::pair{1, 5.0f}, {9, 6.0f}}) {
        GameSave::currentSave->SetCountKey("extra_arrow_charges", found);
        equip("arrow");
        EXPECT_EQ(charges(), expected);
    }
}

TEST_F(Powers, ABombReachesBehindShields) {
    equip("bombs");
    DamageableCharacter& behind = target({0, 0, 8});
    block("Shield", home + Vec3(0, 1, 7), {3, 2, 0.2f}).tag = "Shield";
    shoot();
    world.steps(60);
    // The blast takes 8 from whoever is behind the shield and leaves the thrower whole. A bomb
    // costs two charges.
    EXPECT_EQ(behind.currentHealth, 92);
    EXPECT_EQ(player->GetHealth(), 3);
    EXPECT_EQ(charges(), 2);
    shoot();
    draw(10);
    EXPECT_FALSE(player->IsChargingArrow()) << "too early for the next";
}

TEST_F(Powers, TheFrogSwallowsBombsOnlyWhenHeSucks) {
    DamageableCharacter& frog = target({0, 0, 20});
    auto& brain = frog.object().add<FatFrogBoss>();
    SceneObject& mouth = world.ball("Mouth", home + Vec3(0, 1, 8), 1);
    mouth.add<FatFrogMouth>().target = &frog;
    // Two bombs use up the four charges, so no refill is needed. A swallowed bomb stuns the frog
    // and leaves no explosion; otherwise it goes off as usual.
    for (const bool sucks : {true, false}) {
        brain.SetState(sucks ? AI_Brain::AIState::PrepShoot : AI_Brain::AIState::Idle);
        equip("bombs");
        shoot();
        world.steps(40);
        EXPECT_EQ(brain.state == AI_Brain::AIState::Stunned, sucks);
        EXPECT_EQ(world.first<Explosion>() != nullptr, !sucks);
    }
}

TEST_F(Powers, TheBombsUpgradeSparesThePlayer) {
    block("Wall", home + Vec3(0, 1, 2.5f), {3, 2, 0.2f});
    // The upgraded bomb has to be first: he comes out of it with all 3 health, so a loss in the
    // second round is due to the plain bomb.
    for (const bool isUpgraded : {true, false}) {
        GameSave::currentSave->SetKeyState("upgraded_bombs", isUpgraded);
        equip("bombs");
        shoot();
        world.steps(60);
        EXPECT_EQ(player->GetHealth() == 3, isUpgraded);
    }
}

TEST_F(Powers, TheHookPullsHimToPostsAndComesBackFromWalls) {
    const Hookshot& hookshot = equip<Hookshot>("hookshot");
    const auto away = [&] { return player->object().position().z - home.z; };
    SceneObject& wall = block("Wall", home + Vec3(0, 1, 10), {3, 2, 1});
    // While the hook is out his input is paused. Sixty steps are enough for the way out and back,
    // or for the pull, after which he can act again.
    const auto throwHook = [&] {
        shoot(30);
        EXPECT_EQ(hookshot.state, Hookshot::State::flying);
        EXPECT_TRUE(player->InputPaused());
        world.steps(60);
        EXPECT_EQ(hookshot.state, Hookshot::State::idle);
        EXPECT_FALSE(player->InputPaused());
    };
    throwHook();
    EXPECT_NEAR(away(), 0, 0.3f);

    // Removed at once and not at the end of a step, as the next throw follows without one in
    // between.
    wall.destroyNow();
    throwHook();  // as far as it reaches
    EXPECT_NEAR(away(), 0, 0.3f);

    SceneObject& post = createObject("Post");
    post.setPosition(home + Vec3(1, 0, 12));
    post.setLayer("Hookshot");
    post.add<CapsuleCollider>([](CapsuleCollider& pole) { pole.centre.y = 1; });
    post.add<HookshotPost>();
    throwHook();
    EXPECT_GT(away(), 8);
    // Four throws' worth of hooking, or fewer, would show in the pool if it cost anything; it is
    // still full.
    EXPECT_EQ(charges(), 4);
}

TEST_F(Powers, APullIsAsLongAtAnyFrameRate) {
    const Hookshot& hookshot = equip<Hookshot>("hookshot");
    SceneObject& post = createObject("Post");
    post.setPosition(home + Vec3(0, 0, 10));
    post.setLayer("Hookshot");
    post.add<CapsuleCollider>([](CapsuleCollider& pole) { pole.centre.y = 1; });
    post.add<HookshotPost>();
    for (const int rate : {20, 60, 144}) {
        player->SetPosition(home);
        world.steps(10);
        shoot(30);
        while (hookshot.state == Hookshot::State::flying) world.steps(1);
        float seconds = 0;
        // Counts the time of the frames in which he is pulled. At 20 frames a second 0.3 seconds
        // are six frames, at 144 about 43, so the tolerance of 0.05 is one frame at the slowest
        // rate. He has to cover the same 7.7 units at each rate.
        for (; hookshot.state == Hookshot::State::pulling; seconds += 1.0f / float(rate))
            world.frames(1, 1.0 / rate);
        EXPECT_NEAR(seconds, 0.3f, 0.05f) << rate;
        EXPECT_NEAR(player->object().position().z - home.z, 7.7f, 0.2f) << rate;
    }
}

TEST_F(Powers, TheHookHoldsOnToEnemiesUnlessTheyAreSlippery) {
    const Hookshot& hookshot = equip<Hookshot>("hookshot");
    DamageableCharacter& enemy = target({0, 0, 12});
    // The slippery one goes first, as the hook then comes back empty and he stays at home for the
    // second round.
    for (const bool isSlippery : {true, false}) {
        enemy.hookshotTarget = !isSlippery;
        draw(30);
        hands.release("Shoot");
        world.steps(2);
        while (hookshot.state == Hookshot::State::flying) world.steps(1);
        EXPECT_EQ(hookshot.state == Hookshot::State::pulling, !isSlippery);
        // Moved aside by 4 after the hook has met it. If he is being pulled, he must follow to the
        // new place and not to where it was hit.
        enemy.object().setPosition(home + Vec3(4, 0, 12));
        const int health = player->GetHealth();
        world.steps(3);
        player->object().get<DamageableCharacter>()->ReceiveDamage(
            {.poise = 0, .from = home, .type = Damageable::DamageType::Arrow});
        EXPECT_EQ(player->GetHealth() == health, !isSlippery) << "nothing hurts him on the way";
        world.steps(60);
        EXPECT_EQ(player->object().position().x > home.x + 3, !isSlippery) << "it moved";
        // The aim button is still down. After a pull he can't aim again until it has been
        // released; after a miss he can.
        EXPECT_EQ(hookshot.CanAim(), isSlippery) << "he must let go first";
        hands.release("LockMoveAim");
        world.steps(2);
        EXPECT_TRUE(hookshot.CanAim());
        enemy.object().setPosition(home + Vec3(0, 0, 12));
        world.steps(100);
    }
}

TEST_F(Powers, HeCanStrikeOnTheWay) {
    const Hookshot& hookshot = equip<Hookshot>("hookshot");
    DamageableCharacter& enemy = target({0, 0, 12});
    shoot(30);
    while (hookshot.state != Hookshot::State::pulling) world.steps(1);
    // Taken when the pull begins, so that any harm done by the hook itself isn't credited to the
    // sword.
    const float health = enemy.currentHealth;
    world.steps(15);
    hands.tap("Attack");
    world.steps(60);
    EXPECT_LT(enemy.currentHealth, health);
    EXPECT_FALSE(player->InputPaused());
}

TEST_F(Powers, AHookThatVanishesLetsHimGo) {
    const Hookshot& hookshot = equip<Hookshot>("hookshot");
    shoot(30);
    // Taken away in mid-flight. The power has to notice and give him his input back, as nothing
    // will return to end the throw.
    world.first<HookshotArrow>()->object().destroy();
    world.steps(3);
    EXPECT_EQ(hookshot.state, Hookshot::State::idle);
    EXPECT_FALSE(player->InputPaused());
}

TEST_F(Powers, LightningLeapsFromWhomHeStrikesToAllAround) {
    DamageableCharacter &struck = target({0, 0, 2}), &near = target({4, 0, 6}),
                        &far = target({0, 0, 12});
    auto& lightning = player->object().add<Enchant_Lightning>();
    world.steps(1);
    struck.SetInvul(1);  // as after the blow
    lightning.ActiveAbility(struck, 6);
    EXPECT_EQ(struck.currentHealth, 100);
    // Half of the 6 leaps over. The near one is about 5.7 from whoever was struck and the far one
    // 10, which is out of reach; the hero is close by but spared.
    EXPECT_EQ(near.currentHealth, 97);
    EXPECT_EQ(far.currentHealth, 100);
    EXPECT_EQ(player->GetHealth(), 3);
}

TEST_F(Powers, WhatWithstandsFireIsStillStruckByAnArrowOfHimWhoWearsIt) {
    PlayerEquipment::instance->SetEnchant(0, ItemDatabase::instance->GetItem("enchant_fire"));
    FireProof& ahead = target<FireProof>({0, 0, 8});
    shoot();
    world.steps(30);
    // The fire is refused and then the arrow itself is let in. For one who feels elements the
    // refusal is final, so the value reset below stays as it is.
    EXPECT_EQ(ahead.felt, Damageable::DamageType::Arrow);
    ahead.felt = Damageable::DamageType::Standard;
    ahead.feels = true;
    shoot();
    world.steps(30);
    EXPECT_EQ(ahead.felt, Damageable::DamageType::Standard) << "his fire is lost on the living";
    // Taken off again so that the charm doesn't remain worn when the next test begins.
    PlayerEquipment::instance->SetEnchant(0, nullptr);
}

TEST_F(Powers, LightningLeapsToNothingThatAnswersABlow) {
    const Ref<SceneObject> struck = spawn(templates::find("pots/board_pot"),
                                          home + axis::forward * 2.0f),
                           beside = spawn(templates::find("pots/board_pot"), home + Vec3(3, 0, 2)),
                           tree =
                               spawn(templates::find("gardens/lone_tree"), home + Vec3(-3, 0, 2));
    const auto& teacher = target<GravediggerDamageable>({-2, 0, 4.5f});
    PlayerEquipment::instance->SetEnchant(0, ItemDatabase::instance->GetItem("enchant_lightning"));
    world.steps(5);
    hands.setStick(Stick::left, {0, 1});
    world.steps(2);
    hands.setStick(Stick::left, {0, 0});
    hands.tap("Attack");
    world.steps(40);
    EXPECT_FALSE(struck);
    EXPECT_TRUE(beside) << "some have to break one after the other";
    // The reference is empty once the tree is destroyed, so this has to stop the test before the
    // tree is used.
    ASSERT_TRUE(tree);
    EXPECT_TRUE(tree->get<Damageable>()->IsAlive()) << "which one is of dust has to be found out";
    EXPECT_TRUE(teacher.waitForMelee) << "he hasn't been shown a blow yet";
    PlayerEquipment::instance->SetEnchant(0, nullptr);
}

TEST_F(Powers, LightningHurtsEnemiesAsLevelsHaveThem) {
    // A grunt as levels spawn it, with its own layers and colliders, where other tests use a plain
    // target. How much it loses isn't laid down, only that it does.
    const auto grunt = spawn(templates::find("enemies/grunt"), home + Vec3(3, 0, 3));
    auto& lightning = player->object().add<Enchant_Lightning>();
    world.steps(5);
    auto& dmg = *grunt->get<DamageableCharacter>();
    const float before = dmg.currentHealth;
    lightning.ActiveHeavyAbility(home, 2, 6);
    EXPECT_LT(dmg.currentHealth, before);
}

TEST_F(Powers, AGhostOfTheArrowBouncesOffOnce) {
    PlayerEquipment::instance->SetEnchant(0, ItemDatabase::instance->GetItem("enchant_bounce"));
    block("Wall", home + Vec3(0, 1, 6.5f), {40, 2, 1});
    DamageableCharacter& aroundTheCorner = target({10, 0, 2});
    // At 45 degrees the arrow meets the wall's face, 6 ahead, at (6, 6). Thrown back from there it
    // passes (10, 2), where the target stands. The ghost takes 2, half of an arrow's 4, and is
    // gone after that one bounce.
    aimAlong({1, 1});
    shoot();
    world.steps(60);
    EXPECT_EQ(aroundTheCorner.currentHealth, 98);
    EXPECT_FALSE(world.first<ArrowBullet>());
    PlayerEquipment::instance->SetEnchant(0, nullptr);
}

TEST_F(Powers, HisCharmsDoNothingForAnArrowThatHitsHim) {
    PlayerEquipment& equipment = *PlayerEquipment::instance;
    equipment.SetEnchant(0, ItemDatabase::instance->GetItem("enchant_fire"));
    equipment.SetEnchant(1, ItemDatabase::instance->GetItem("enchant_bounce"));
    const int before = player->GetHealth();
    const auto arrow = spawn(templates::find("enemies/ghoul_arrow"), home + Vec3(0, 1, 6));
    world.steps(1);
    // The spawned arrow has to be freed for the physics to move it before it is shot at him.
    arrow->get<Body>()->isKinematic = false;
    arrow->get<ArrowBullet>()->Shoot({0, 0, -1}, 1);
    world.steps(300);
    EXPECT_EQ(player->GetHealth(), before - 1);
    EXPECT_FALSE(world.first<BurnDebuff>()) << "his own charm burns him";
    for (const int slot : {0, 1}) equipment.SetEnchant(slot, nullptr);
}

TEST_F(Powers, ABombTurnsOverWhatABlowDoes) {
    equip("bombs");
    const auto isTurned = [&](const char* kind, auto isOn) {
        const Ref<SceneObject> made = spawn(templates::find(kind), home + Vec3(0, 0, 7));
        UIArrowChargeBar::instance->GainCharge(4);
        world.steps(2);
        const bool before = isOn(*made);
        bool isTurned = false;
        shoot();
        for (int i = 0; i < 60; ++i) {
            world.steps(1);
            // Looked at after every step, because something that turns back by itself would seem
            // untouched at the end.
            isTurned = isTurned || isOn(*made) != before;
        }
        made->destroy();
        return isTurned;
    };
    const auto isUnlocked = [](SceneObject& one) { return one.get<BaseKey>()->IsUnlocked(); };
    EXPECT_TRUE(isTurned("mansion/light_switch", isUnlocked));
    EXPECT_TRUE(isTurned("fortress/pulse_stud", isUnlocked));
    EXPECT_TRUE(isTurned("fortress/mushroom",
                         [](SceneObject& one) { return one.get<MushroomPlatform>()->up; }));
}

TEST_F(Powers, TheHookWorksATargetButDoesNotHoldOnToIt) {
    equip("hookshot");
    const Ref<SceneObject> made = spawn(templates::find("ring_target"), home + Vec3(0, 0, 8));
    shoot();
    world.steps(60);
    EXPECT_TRUE(made->get<BaseKey>()->IsUnlocked());
    // The ring counts as hit, yet he is not drawn towards it, although it stands 8 away.
    EXPECT_LT(distance(player->object().position(), home), 1);
}
