/*
 * Breaks a head while its body may live on: Die tells the owner, runs the base death, hides what
 * is drawn and throws the pieces about. The owner, the pieces and the range checker are each
 * optional.
 */
#include "game/enemies/rollers/damageable_head.h"

#include "engine/physics/body.h"
#include "engine/render/mesh_renderer.h"
#include "game/enemies/rollers/ai_head_roller.h"
#include "game/rooms/game_room.h"
#include "game/rooms/ranged_activation_check.h"

COMPONENT(DamageableHead, DamageableCharacter,
          FIELDS(smashedHead, smashedHeadPrefab, livingAi, rangeChecker))

void DamageableHead::Die() {
    if (livingAi) {
        // Once the owner is dead the head can't break any more; even the base Die is skipped.
        if (!livingAi->IsAlive()) return;
        livingAi->DestroyHead();
    }
    DamageableCharacter::Die();
    hide();
    if (smashedHeadPrefab) shatter();
    object().setLayer("Corpses");
}

void DamageableHead::hide() {
    if (rangeChecker)
        for (const SkinnedMeshRenderer* one : object().getAllInChildren<SkinnedMeshRenderer>())
            rangeChecker->RemoveMesh(*one);
    for (Drawable* one : object().getAllInChildren<Drawable>()) one->setEnabled(false);
}

void DamageableHead::shatter() const {
    constexpr int spin = 1000;
    const SceneObject& facing = livingAi ? livingAi->object() : object();
    const auto pieces = spawn(smashedHeadPrefab, object().position(), facing.rotation(),
                              GameRoom::GetCurrentContents());
    // Each piece gets the head's velocity times 0.5 to 1.5. Without a body they are thrown upwards
    // instead.
    const Vec3 speed = body ? body->velocity() : axis::up;
    const auto some = [] { return float(chance().range(-spin, spin)); };
    for (Body* piece : pieces->getAllInChildren<Body>()) {
        piece->setVelocity(speed * chance().range(0.5f, 1.5f));
        piece->addTorque({some(), some(), some()});
    }
    if (smashedHead) pieces->setPose(smashedHead->position(), smashedHead->rotation());
}
