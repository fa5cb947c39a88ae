/*
 * Works out in each frame where cameras stand and how wide they see. Virtual cameras are in a
 * shared list while they are in the world, and the live one is picked from it. A brain turns a
 * change of the live one into a new blend entry and folds its entries into one pose, unless a
 * timeline's shot is set, which goes first.
 */
#include "engine/render/virtual_camera.h"

#include "engine/animation/members.h"
#include "engine/render/camera.h"

COMPONENT(VirtualCamera, Component,
          FIELDS(priority, fieldOfView, follow, followOffset, lookAt, blendTime, blendCurve))
COMPONENT(VirtualCameraExtension, Component)
COMPONENT(CameraBrain, ShotBlender, FIELDS(leader))

namespace {

/// In the order in which they were switched on.
std::vector<VirtualCamera*> switchedOn;

/// How far a camera's rotation is off the way to what it aims at.
Quat offTarget(const CameraState& state) {
    // No turn when the state looks straight at its target; otherwise what is left, such as a roll,
    // measured from the line of sight.
    return glm::conjugate(lookAlong(*state.lookAt - state.position)) * state.rotation;
}

}  // namespace

CameraState blend(const CameraState& a, const CameraState& b, float share) {
    CameraState state{blend(a.position, b.position, share), blend(a.rotation, b.rotation, share),
                      blend(a.fieldOfView, b.fieldOfView, share)};
    if (!a.lookAt || !b.lookAt) return state;
    // A narrow view would lose its target if place and rotation went their ways by themselves.
    state.lookAt = blend(*a.lookAt, *b.lookAt, share);
    // Aims from the blended place at the blended target, then adds the blended deviation: two
    // states that look straight at their targets give one that does so, too.
    state.rotation =
        lookAlong(*state.lookAt - state.position) * blend(offTarget(a), offTarget(b), share);
    return state;
}

// --- VirtualCamera

void VirtualCamera::joinWorld() { switchedOn.push_back(this); }
void VirtualCamera::leaveWorld() { std::erase(switchedOn, this); }

VirtualCamera* VirtualCamera::live() {
    VirtualCamera* best = nullptr;
    for (VirtualCamera* camera : switchedOn)
        if (!best || camera->priority >= best->priority) best = camera;
    return best;
}

CameraState VirtualCamera::state() {
    SceneObject& place = object();
    // Moved before it is turned, since the direction to the target depends on the new place.
    if (follow) place.setPosition(follow->position() + followOffset);
    if (lookAt) place.setRotation(lookAlong(lookAt->position() - place.position()));

    // Extensions get this copy and not the object's pose, so a shake put into it doesn't add up
    // over the frames.
    CameraState state{place.position(), place.rotation(), fieldOfView};
    if (lookAt) state.lookAt = lookAt->position();
    const std::vector<Component*>& parts = place.components();
    for (std::size_t i = 0; i < parts.size(); ++i)
        if (parts[i]->isActive() && parts[i]->type().isA(typeOf<VirtualCameraExtension>()))
            guarded(*parts[i], [&](Component& extension) {
                static_cast<VirtualCameraExtension&>(extension).afterAim(state);
            });
    return state;
}

// --- CameraBrain

void CameraBrain::joinWorld() { members<CameraBrain>.join(*this); }

void CameraBrain::leaveWorld() {
    members<CameraBrain>.leave(*this);
    ways.clear();  // a cut when it is enabled again
}

/// Only noted here: what the shots follow may still move in this frame.
void CameraBrain::showShots(SceneObject* from, SceneObject& to, float share) {
    shotBefore = from;
    shot = &to;
    shotShare = share;
}

// With no ways left, the next live camera becomes the first entry, which blendWays shows without a
// blend.
void CameraBrain::endShots() {
    shotBefore = shot = nullptr;
    ways.clear();
}

void CameraBrain::follow() {
    object().setPose(leader->object().position(), leader->object().rotation());
    Camera* own = object().get<Camera>();
    const Camera* other = leader->object().get<Camera>();
    if (own && other) own->fieldOfView = other->fieldOfView;
}

void CameraBrain::update(float time) {
    CameraState state;
    if (shot) {
        state = stateOf(*shot);
        if (shotBefore) state = blend(stateOf(*shotBefore), state, shotShare);
    } else {
        VirtualCamera* live = VirtualCamera::live();
        if (live && (ways.empty() || ways.back().to != live))
            ways.push_back({live, {}, live->blendTime, live->blendCurve});
        if (ways.empty()) return;
        state = blendWays(time);
    }
    object().setPose(state.position, state.rotation);
    if (Camera* camera = object().get<Camera>()) camera->fieldOfView = state.fieldOfView;
}

CameraState CameraBrain::stateOf(SceneObject& place) const {
    if (auto* camera = place.getInChildren<VirtualCamera>(true)) return camera->state();
    const Camera* own = object().get<Camera>();
    return {place.position(), place.rotation(), own ? own->fieldOfView : CameraState().fieldOfView};
}

// Folds from the oldest entry to the newest, each blended over the result of those before it. If C
// becomes live while A still blends to B, the list is A, B, C, and C starts from the mix of A and
// B. Once B has arrived, A is dropped.
CameraState CameraBrain::blendWays(float time) {
    CameraState state;
    std::size_t arrived = 0;
    for (std::size_t i = 0; i < ways.size(); ++i) {
        Way& way = ways[i];
        // A camera that is off or gone lends its last state, so that blends from it can go on.
        if (way.to && way.to->isActive()) way.state = way.to->state();
        way.passed += time;
        // A blend time of 0 ends here at once and doesn't reach the division.
        if (i == 0 || way.passed >= way.time) {
            arrived = i;
            state = way.state;
        } else {
            state = blend(state, way.state, way.curve(way.passed / way.time));
        }
    }
    ways.erase(ways.begin(), ways.begin() + std::ptrdiff_t(arrived));
    return state;
}

void VirtualCameras::present() {
    const auto isLed = [](const CameraBrain& brain) {
        return brain.leader && brain.leader->isActive();
    };
    // Brains that aren't led go first, so that followers copy this frame's pose and not the last
    // one's.
    members<CameraBrain>.forEach([&](CameraBrain& brain) {
        if (!isLed(brain)) brain.update(Clock::frameTime());
    });
    members<CameraBrain>.forEach([&](CameraBrain& brain) {
        if (isLed(brain)) brain.follow();
    });
}
