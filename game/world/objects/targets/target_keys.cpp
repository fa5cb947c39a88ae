/*
 * Lets one target of a pair put out the other, and shows a timed target's share of time as lit
 * rings. visualUnlock() calls Relock() on the partner, which doesn't call back, so the two can't
 * go round in circles.
 */
#include "game/world/objects/targets/target_keys.h"

#include "engine/render/mesh_renderer.h"
#include "game/core/base_key.h"

COMPONENT(TargetFlip, HitKey, FIELDS(otherKey, mesh))
COMPONENT(TargetKey, HitKeyTimed, FIELDS(rings))

// --- TargetFlip

void TargetFlip::onStart() {
    if (mesh) mesh->setEnabled(false);
    HitKey::onStart();
}

void TargetFlip::visualUnlock() {
    HitKey::visualUnlock();
    if (mesh) mesh->setEnabled(true);
    if (otherKey) otherKey->Relock();
}

void TargetFlip::Relock() {
    if (mesh) mesh->setEnabled(false);
    key = object().get<BaseKey>();
    if (key && key->IsUnlocked()) key->Lock();
}

// --- TargetKey

void TargetKey::onFrame() {
    HitKeyTimed::onFrame();
    const float percent = GetTimePercent();
    // Rounded down: 0.6 of 4 rings is 2.4, so 2 are lit; from 1 on they all are.
    const float lit = percent < 1 ? std::floor(percent * float(rings.size())) : float(rings.size());
    for (std::size_t i = 0; i < rings.size(); ++i)
        if (rings[i]) rings[i]->setEnabled(float(i) < lit);
}
