/*
 * Keeps the picture's middle from going far behind the level's edges. A wall enters itself with
 * the rig every frame; in its late frame the rig asks each for its HoldBack, adds up the answers
 * and forgets the walls again. The box only records the points nearest to the rig's focus.
 */
#include "game/input_camera/camera/camera_limits.h"

#include "engine/physics/collider.h"

COMPONENT(CameraPlane, Component, FIELDS(size, falloff, curve, hardCut, tweenPower))
COMPONENT(CameraBox, Component, FIELDS(falloff))
COMPONENT(CameraPath, Component, CALLS(GainFocus, LoseFocus))

namespace {

/// The nearest point of a box on the object.
Vec3 nearestPoint(const SceneObject& object, Vec3 centre, Vec3 size, Vec3 point) {
    // Clamped in the object's own space, so the box may be turned.
    const Vec3 half = size * 0.5f, inside = object.pointToLocal(point) - centre;
    return object.pointToWorld(centre + glm::clamp(inside, -half, half));
}

}  // namespace

void CameraPlane::onFrame() {
    if (CameraMovementControl* rig = CameraMovementControl::instance.get()) rig->Limit(*this);
}

Vec3 CameraPlane::HoldBack(Vec3 focus, bool atOnce) {
    // After a cut the wall takes hold at once; otherwise its influence creeps up and the picture
    // doesn't jerk.
    const float tween = atOnce ? 1 : Clock::frameTime() * tweenPower;
    useInfluence = blend(useInfluence, influenceAt(focus), tween);
    const float behind = -glm::dot(focus - object().position(), object().forward());
    if (behind <= 0 || useInfluence <= 0) return Vec3(0);
    // With a falloff of 10 and a curve that ends at 1, a focus 15 behind may stay 10 behind, so 5
    // are taken back at full influence.
    const float allowed = falloff * curve(std::min(behind / falloff, 1.0f));
    return object().forward() * (behind - allowed) * useInfluence;
}

/// 1 where the falloff ends, more before it unless `hardCut` says that 1 is enough.
float CameraPlane::influenceAt(Vec3 focus) const {
    constexpr float height = 20;
    const float way = distance(focus, nearestPoint(object(), Vec3(0), {size, height, 0}, focus));
    // With a falloff of 10 and no hardCut this gives 2 on the wall, 1 at 10 away and 0 at 20. A
    // hardCut of 5 moves the 1 out to 15 and the 0 to 25.
    const float influence = 1 - (way - falloff - std::max(hardCut, 0.0f)) / falloff;
    return std::max(hardCut > 0 ? std::min(influence, 1.0f) : influence, 0.0f);
}

void CameraBox::onFrame() {
    constexpr float near = 0.1f;
    const CameraMovementControl* rig = CameraMovementControl::instance.get();
    const BoxCollider* box = object().get<BoxCollider>();
    if (!rig || !box) return;
    inner = nearestPoint(object(), box->centre, box->size, rig->GetFocusPos());
    const Vec3 away = rig->GetFocusPos() - inner;
    // Right at the box the direction has no usable length, so `outer` keeps its last value.
    if (length(away) > near)
        outer = nearestPoint(object(), box->centre, box->size + Vec3(2, 0, 2) * falloff,
                             inner + unit(away) * falloff);
}
