/*
 * The flying end of a hookshot: it aims itself at posts or enemies, then tells its power what it
 * struck and whether that can hold the hook. Hidden in the hand, it shows itself when shot and
 * turns in line with the player in flight. At the end it strips off its physics and its own
 * component but leaves the object, which the power goes on moving and later destroys.
 */
#include "game/weapons/powers/hookshot_arrow.h"

#include "engine/physics/body.h"
#include "engine/physics/collision.h"
#include "engine/render/mesh_renderer.h"
#include "game/actors/game_tools.h"
#include "game/actors/player_global.h"
#include "game/core/scripts/switching.h"
#include "game/weapons/powers/hookshot.h"
#include "game/weapons/powers/low_target.h"

COMPONENT(HookshotArrow, ArrowBullet, FIELDS(enemyHomingLayers, maxPullDistance))

void HookshotArrow::onStart() {
    ArrowBullet::onStart();
    need(*this, mesh);
    if (!alive) mesh->setEnabled(false);  // in the hand
}

void HookshotArrow::SetMaster(Hookshot* m) {
    master = m;
    logInfo("SET MASTER: ", object().name, " m: ", m ? m->object().name : "");
}

void HookshotArrow::Shoot(Vec3 dir, float power) {
    ArrowBullet::Shoot(dir, power);
    startPos = object().position();
    mesh->setEnabled(true);
}

Vec3 HookshotArrow::homing(Vec3 dir) {
    constexpr float least = 0.1f;
    constexpr float thick = 0.25f;  // lower it would scrape over the floor
    if (homingAngle <= least) return dir;
    logInfo("Homing start");
    const Vec3 here = object().position();
    const auto search = [&](LayerMask among) {
        return GameTools::GetHomingObject(here, unit(dir), among, homingAngle, maxPullDistance, 0,
                                          nullptr);
    };
    // Posts come first: if one is within the angle and range, enemies aren't considered at all.
    if (const Damageable* post = search(homingLayers)) {
        logInfo("HOMING WORKED hookshot-post");
        return unit(post->object().position() - here);
    }
    const Damageable* enemy = search(enemyHomingLayers);
    const auto low = findLowEnemy(dir, enemy);
    logInfo(enemy || low ? "HOMING WORKED enemy" : "Homing failed");
    // Aims a little above the low target's place, not at its middle.
    if (low) return sinkTo(low->place + axis::up * thick);
    return enemy ? unit(enemy->object().position() - here) : dir;
}

/// Who stands before the other enemy, or is there alone.
std::optional<LowTarget> HookshotArrow::findLowEnemy(Vec3 dir, const Damageable* other) const {
    const Vec3 here = object().position();
    const auto canHold = [](const std::optional<LowTarget>& one) {
        return one && one->target->homingTarget && one->target->hookshotTarget;
    };
    auto low = findLowTarget(*this, dir, maxPullDistance);
    // A low enemy wins only if it is nearer than the other: at 4 units it beats one at 6, but at 8
    // it loses to it.
    if (canHold(low) &&
        (!other || distance(here, low->place) < distance(here, other->object().position())))
        return low;
    // The wider search beside the line is a last resort, for when the ordinary one found nobody.
    if (!other) low = findLowEnemyBeside(*this, dir, homingAngle, maxPullDistance);
    return !other && canHold(low) ? low : std::nullopt;
}

/// In line with the chain.
void HookshotArrow::onFrame() {
    ArrowBullet::onFrame();
    if (body && PlayerGlobal::instance)
        object().setRotation(
            lookAlong(flat(PlayerGlobal::instance->object().position() - object().position())));
}

void HookshotArrow::destroySelf(const Collision& collision) {
    // Recall() clears alive, so contacts that still arrive afterwards aren't reported.
    if (!alive) return;
    Damageable* target = Damageable::of(&collision.other);
    // Even something without a Damageable can hold the hook if its layer is one of these two; a
    // Damageable must allow it as well.
    const bool canHook = (!target || target->hookshotTarget) &&
                         LayerMask::of({"Hookshot", "Enemy"}).has(collision.object().layer());
    ArrowBullet::destroySelf(collision);
    if (master) master->Hit(collision.contacts.front().point, canHook, target);
}

// Replaces the removal of the whole object, which the power still holds and moves.
void HookshotArrow::deleteObject() { Recall(); }  // the power still shows it

void HookshotArrow::Recall() {
    alive = false;
    // Without body and colliders the hook can be moved through anything without striking it, and
    // without the deleter it can't time out on the way back.
    if (body) body->destroy();
    for (Collider* collider : object().getAll<Collider>()) collider->destroy();
    if (deleter) deleter->destroy();
    // Ends this component, not the object. If the power is still in its flying state, followHook()
    // finds the arrow gone and ends the shot.
    destroy();
}
