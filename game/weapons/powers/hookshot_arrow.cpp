#include "game/weapons/powers/hookshot_arrow.h"

#include "engine/physics/body.h"
#include "engine/physics/collision.h"
#include "engine/render/mesh_renderer.h"
#include "game/actors/game_tools.h"
#include "game/actors/player_global.h"
#include "game/core/scripts/switching.h"
#include "game/weapons/powers/hookshot.h"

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
    if (homingAngle <= least) return dir;
    logInfo("Homing start");
    const Vec3 here = object().position();
    const auto search = [&](LayerMask among) {
        return GameTools::GetHomingObject(here, unit(dir), among, homingAngle, maxPullDistance, 0,
                                          nullptr);
    };
    const Damageable* target = search(homingLayers);
    if (target)
        logInfo("HOMING WORKED hookshot-post");
    else if ((target = search(enemyHomingLayers)))
        logInfo("HOMING WORKED enemy");
    else
        logInfo("Homing failed");
    return target ? unit(target->object().position() - here) : dir;
}

/// In line with the chain.
void HookshotArrow::onFrame() {
    ArrowBullet::onFrame();
    if (body && PlayerGlobal::instance)
        object().setRotation(
            lookAlong(flat(PlayerGlobal::instance->object().position() - object().position())));
}

void HookshotArrow::destroySelf(const Collision& collision) {
    if (!alive) return;
    Damageable* target = Damageable::of(&collision.other);
    const bool canHook = (!target || target->hookshotTarget) &&
                         LayerMask::of({"Hookshot", "Enemy"}).has(collision.object().layer());
    ArrowBullet::destroySelf(collision);
    if (master) master->Hit(collision.contacts.front().point, canHook, target);
}

void HookshotArrow::deleteObject() { Recall(); }  // the power still shows it

void HookshotArrow::Recall() {
    alive = false;
    if (body) body->destroy();
    for (Collider* collider : object().getAll<Collider>()) collider->destroy();
    if (deleter) deleter->destroy();
    destroy();
}
