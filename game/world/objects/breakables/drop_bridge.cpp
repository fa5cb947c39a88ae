/*
 * Swings the bridge down after a blow from the front: the hit only sets a flag, and the frame
 * update turns the root by the curve.
 */
#include "game/world/objects/breakables/drop_bridge.h"

#include "engine/physics/collider.h"

COMPONENT(DropBridge, Damageable, FIELDS(curve, fallTime, root, knocked))

bool DropBridge::ReceiveDamage(const Hit& hit) {
    // 1 is straight ahead; exactly sideways gives 0 and is refused.
    const float ahead = glm::dot(unit(hit.from - object().position()), object().forward());
    logInfo("HIT DOT: ", ahead);
    if (ahead <= 0) return false;
    knocked = true;
    if (auto* box = object().get<BoxCollider>()) box->setEnabled(false);
    return true;
}

void DropBridge::onFrame() {
    constexpr float wholeFall = 100;  // degrees
    if (!knocked || tween >= 1) return;
    tween = std::min(tween + Clock::frameTime() / fallTime, 1.0f);
    if (root) root->setLocalRotation(turnAbout(axis::right, curve(tween) * wholeFall));
}
