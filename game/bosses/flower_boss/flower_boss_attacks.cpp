/*
 * Holds what the flower boss does within his states: the dash, the roots, the last stand and the
 * end. In a dash each step pushes him along dashVector, and collisions either turn that vector or
 * send him to the centre. There settle() is asked every step until the vines hold, and then roots
 * are sent out until every vine is injured. The timer is shared, and its meaning depends on the
 * state: time left to aim in a dash, time until the head moves in the last stand.
 */
#include "engine/core/living.h"
#include "engine/physics/body.h"
#include "engine/physics/collision.h"
#include "engine/render/drawable.h"
#include "engine/render/light.h"
#include "game/actors/movement/character_movement_control.h"
#include "game/actors/player_global.h"
#include "game/ai/ai_pathfinder.h"
#include "game/bosses/flower_boss/flower_boss.h"
#include "game/bosses/flower_boss/grow_bush.h"
#include "game/bosses/flower_boss/root_attack.h"
#include "game/bosses/flower_boss/vine_tentacle.h"
#include "game/core/globals.h"
#include "game/core/spawn_part.h"
#include "game/input_camera/screen_shake.h"

// --- He spins at the player, from wall to wall

void FlowerBoss::prepareDash() {
    constexpr float friction = 0.9f;  // a step
    sound("PlantStartSpinPhase");
    explodeBushes();
    // Once set it stays set, even if his health should rise again. Exactly half does not count.
    lessThanHalfHP = lessThanHalfHP || GetHealthPercent() < 0.5f;
    control->slowDownMultiplier = friction;
}

/// False once he turns at `factor` times his usual speed.
bool FlowerBoss::spinUp(float factor) {
    // At a factor of 20 the limit is 900 degrees a second, gained at 1800 a second. Friction in
    // turn() pulls him below it again, so the dash keeps calling this.
    if (rotationSpeed >= slamRotationSpeed * factor) return false;
    rotationSpeed += slamRotationAccel * factor * Clock::stepTime;
    return true;
}

void FlowerBoss::startDash() {
    constexpr float friction = 0.95f, longest = 10;
    bigDashFailsafe = longest;
    hitWallCount = 0;
    // While this runs, dash() aims anew each step; afterwards he keeps his line and can be dodged.
    timer = 0.1f;
    control->SetVelocity(Vec3(0));
    control->slowDownMultiplier = friction;
    aim();
}

void FlowerBoss::aim() {
    // Without a player the last direction stays.
    if (!PlayerGlobal::instance) return;
    dashVector = unit(flat(toPlayer()));
}

void FlowerBoss::dash() {
    constexpr float push = 0.7f, pushWhenHurt = 0.9f;  // speed gained a step
    spinUp(20);
    // Ends a dash that meets no wall to stop it. Bounces do not wind it up again, so it bounds the
    // whole dash.
    if (countDown(bigDashFailsafe, Clock::stepTime)) {
        SetState(GoToCentre);
        return;
    }
    if (timer > 0) aim();
    control->SetVelocity(
        flat(body->velocity()) + dashVector * (lessThanHalfHP ? pushWhenHurt : push), true);
}

void FlowerBoss::onCollisionEnter(const Collision& collision) {
    if (state == AIState::Dash) bump(collision);
}

/// A wall may be one with the floor on which he spins.
void FlowerBoss::onCollisionStay(const Collision& collision) {
    if (state == AIState::Dash) bump(collision);
}

void FlowerBoss::bump(const Collision& collision) {
    constexpr float aboveFloor = 0.5f;
    const Vec3 here = object().position();
    for (const ContactPoint& contact : collision.contacts) {
        logTrace("CollisionPoint: ", contact.point.y, " this Y: ", here.y);
        // Skips the floor: with him at height 0, a contact at 0.1 is passed over and one at 0.8
        // counts. The first that counts is the only one handled.
        if (contact.point.y <= here.y + aboveFloor) continue;
        logTrace("Collision 1");
        if (Globals::IsLayerSolid(collision.object().layer())) {
            // The wall must lie against his way. After a bounce he may still touch it while
            // heading off, and that is no new hit.
            if (dot(contact.normal, dashVector) < 0) bounce();
        } else if (collision.object().tag == "Player") {
            if (Damageable* player = Damageable::of(&collision.other))
                player->ReceiveDamage({.poise = 5, .from = here, .at = contact.point});
            glanceOff(unit(flat(contact.normal)));
        }
        return;
    }
}

/// Like a top: he would push the player through the wall behind him.
void FlowerBoss::glanceOff(Vec3 away) {
    // Ends the aiming, or the next step would point him straight at the player again.
    timer = 0;
    // Takes out the part of his way that leads into the player, and nothing if he already moves
    // off. Head on, with a way of (0, 0, 1) and away (0, 0, -1), nothing is left, and the sideways
    // part added next sends him along (-1, 0, 0).
    dashVector -= away * std::min(dot(dashVector, away), 0.0f);
    dashVector = unit(dashVector + Vec3(away.z, 0, -away.x) * 0.5f);
    // Only the direction changes; he keeps the speed he had.
    control->SetVelocity(dashVector * length(flat(body->velocity())), true);
}

void FlowerBoss::bounce() {
    constexpr int mostBounces = 4;  // the next wall ends it
    // Entering and staying both report the same wall, so one touch would otherwise use up several
    // bounces.
    if (hitWallTimer > 0) return;
    hitWallTimer = 0.1f;
    logInfo("Collision 2");
    ScreenShake::ShakeVector({dashVector.x, dashVector.y}, 20, 12, -1);
    sound("PlantHitWall");
    // In good health the first wall ends the dash. Hurt, he bounces off four, and the fifth ends
    // it.
    if (!lessThanHalfHP || hitWallCount >= mostBounces) {
        SetState(GoToCentre);
        return;
    }
    ++hitWallCount;
    // Gives him half a second to follow the player before his new line is fixed.
    timer = 0.5f;
    aim();
}

// --- Back in the middle he digs his tentacles in

void FlowerBoss::goToCentre() {
    constexpr float friction = 0.85f;
    control->slowDownMultiplier = friction;
    control->SetVelocity(Vec3(0));
    walkToCentre();
    timer = 1.5f;
}

void FlowerBoss::walkToCentre() {
    constexpr float nearEnough = 2;
    if (roomCenter) pathfinder->MoveToPoint(roomCenter->position(), nearEnough);
}

/// True once he has stopped there and every tentacle holds.
bool FlowerBoss::settle() {
    constexpr float standing = 0.1f, braking = 0.9f;
    // The stages go in order: land, arrive, brake, dig in. Each holds up the later ones by
    // returning false.
    if (!groundFlag) return false;
    if (pathfinder->IsMoving()) {
        // A failed path is asked for again, or he would wait for it without end.
        if (pathfinder->PathFailed()) walkToCentre();
        return false;
    }
    logTrace("body.velocity: ", body->velocity(), " mag: ", length(body->velocity()));
    const Vec3 speed = flat(body->velocity());
    if (length(speed) > standing) {
        control->SetVelocity(speed * braking, true);
        return false;
    }
    rotationSpeed *= braking;
    // Called in each step from here on; it does nothing while the vines are already rooting.
    vines->StartRooting();
    return vines->IsFullyRooted();
}

void FlowerBoss::growBushes() {
    struct Ring {
        float radius;
        int step;  // degrees
        float delay;
        const char* sound;
    };
    // Steps of 18, 10 and 10 degrees make rings of 20, 36 and 36 bushes, and the delays let them
    // come up from the inside outwards.
    constexpr Ring rings[] = {{7, 18, 0, "PlantBushRowAppear1"},
                              {9, 10, 0.5f, "PlantBushRowAppear2"},
                              {11, 10, 1, "PlantBushRowAppear3"}};
    for (const Ring& ring : rings)
        for (int angle = 0; angle < 360; angle += ring.step) {
            const Vec3 place =
                object().position() + turnAbout(axis::up, float(angle)) * Vec3(ring.radius, 0, 0);
            auto* bush = spawnPart<GrowBush>(bushPrefab, place);
            if (!bush) continue;
            bush->delay = ring.delay;
            // One bush speaks for the whole ring, and the sound is heard on the boss.
            if (angle == 0) bush->PlaySound(ring.sound, &object());
            bushList.emplace_back(bush);
        }
}

void FlowerBoss::explodeBushes() {
    for (GrowBush& bush : living(bushList)) bush.DestroySelf();
    bushList.clear();
}

// --- He hangs on them, and roots hunt below him

void FlowerBoss::startRootAttack() {
    rootList.clear();
    sound("PlantBurrowerRise");
    control->SetVelocity(Vec3(0), true);
    // onFrame() lifts him while he hangs, so the movement control has to let go until
    // endRootAttack().
    control->setEnabled(false);
    rootTimer = 1;
}

RootAttack* FlowerBoss::spawnRoot(SceneObject& place) {
    auto* root = spawnPart<RootAttack>(rootPrefab, place.position());
    if (root) root->SetTracking(&place);
    return root;
}

void FlowerBoss::attackWithRoots() {
    if (vines->AllInjured()) {
        sound("PlantFinalLegHit");
        vines->HealVines();
        // Destroyed at once, without sinking or firing.
        for (RootAttack& root : living(rootList)) root.object().destroy();
        SetState(BeatAbout);
        return;
    }
    if (!countDown(rootTimer, Clock::stepTime)) return;
    rootTimer = 1;
    if (trackers.empty()) return;
    // Checked here rather than after the increment, so a list that has become shorter is also
    // covered. With three trackers the order is 0, 1, 2, 0.
    if (rootIndex >= trackers.size()) rootIndex = 0;
    const Ref<SceneObject>& tracker = trackers[rootIndex++];
    // A tracker that is gone still uses up its turn.
    if (RootAttack* root = tracker ? spawnRoot(*tracker) : nullptr) rootList.emplace_back(root);
}

/// He falls.
void FlowerBoss::endRootAttack() {
    vines->EndRooting();
    control->setEnabled(true);
}

// --- The last stand

void FlowerBoss::startLastStand() {
    rootList.clear();
    sound("PlantVineDig");
    rootTimer = 1;
    // Makes the first step of the stand choose a side for the head.
    timer = 0;
    weakSpot->object().setOn(true);
}

void FlowerBoss::standLast() {
    constexpr float rootSpeed = 40, rootAcceleration = 0.2f, headSpeed = 4;
    if (countDown(rootTimer, Clock::stepTime)) {
        rootTimer = 1;
        RootAttack* root =
            PlayerGlobal::instance ? spawnRoot(PlayerGlobal::instance->object()) : nullptr;
        if (root) {
            // At a friction of 0.98 a gain of 0.2 a step levels off near 9.8, so on a straight run
            // friction holds it well below 40.
            root->maxSpeed = rootSpeed;
            root->acceleration = rootAcceleration;
        }
    }
    if (timer <= 0) flopHead();
    // The goal itself creeps round him by a tenth of a degree a step, so the head sways between
    // two falls.
    headPos = turnAbout(axis::up, 0.1f) * headPos;
    head->setLocalPosition(blend(head->localPosition(), headPos, Clock::stepTime * headSpeed));
}

/// It falls to another side of him.
void FlowerBoss::flopHead() {
    constexpr float reach = 7, height = 2;
    timer = 4;
    Vec3 side = unit(Vec3(chance().range(-1.0f, 1.0f), 0, chance().range(-1.0f, 1.0f)));
    // Two zeros have no direction, and the head would sink into him.
    if (side == Vec3(0)) side = axis::right;
    headPos = side * reach + axis::up * height;
}

// --- His end

/// With him goes all that could still hurt somebody.
void FlowerBoss::witherAround() {
    weakSpot->object().setOn(false);
    vines->EndRooting();
    explodeBushes();
    // Searches the world, because the roots of the last stand are not in rootList.
    for (RootAttack* root : world().all<RootAttack>()) root->Wither();
    clearShots();
    hideBossHealth();
}

void FlowerBoss::shedPetals(Vec3 place) const {
    constexpr float large = 3;
    const Ref<SceneObject> petals = spawn(petalsPrefab, place, fromEuler({-90, 0, 0}));
    if (petals) petals->setLocalScale(Vec3(large));
}

/// He sinks into himself, and falls to dust.
Routine FlowerBoss::collapse() {
    constexpr float sinking = 1.3f, fading = 1.2f;  // seconds
    constexpr float flat = 0.45f, broad = 1.25f;    // what becomes of his size
    static const ValueName gone = "_SliceAmount";
    shedPetals(head->position());
    // Within this routine flat is the number above and not the function. The head ends nearer the
    // middle, at 60 percent of its distance.
    const Vec3 high = head->localPosition(), low{high.x * 0.6f, 0.5f, high.z * 0.6f};
    for (float tween = 0; tween < 1; co_await nextFrame()) {
        tween = std::min(tween + Clock::frameTime() / sinking, 1.0f);
        // Squared, so he starts slowly: at half the time only a quarter is done.
        const float sunk = tween * tween;
        head->setLocalPosition(blend(high, low, sunk));
        object().setLocalScale(blend(Vec3(1), Vec3(broad, flat, broad), sunk));
    }
    ScreenShake::ShakeXY(4, 30, 16, 0, &object());
    shedPetals(object().position() + axis::up);
    // The lamps have no slice amount and would go on shining while he fades.
    for (Light* lamp : object().getAllInChildren<Light>()) lamp->setEnabled(false);
    const std::vector<Drawable*> all = object().getAllInChildren<Drawable>();
    for (float tween = 0; tween < 1; co_await nextFrame()) {
        tween = std::min(tween + Clock::frameTime() / fading, 1.0f);
        for (Drawable* one : all) one->properties.set(gone, tween);
    }
    object().destroy();
}
