/*
 * Moves all animation on by a frame. animate advances the timelines, then the animators, and
 * gathers their root motion and events in two lists, which it works off afterwards, motion first.
 * pose is a call of its own for what corrects the bones.
 */
#include "engine/animation/animation.h"

#include "engine/animation/animator_play.h"
#include "engine/animation/bends.h"
#include "engine/animation/ik.h"
#include "engine/animation/members.h"
#include "engine/animation/spring_bone.h"
#include "engine/animation/timeline_data.h"
#include "engine/physics/body.h"

namespace {

// Root motion and events reach the game after all animators have been updated: what they call may
// change or destroy animators.
std::vector<DueEvent> dueEvents;

struct Journey {
    Ref<Animator> animator;
    BoneOffset way;
};
std::vector<Journey> journeys;

template <class T>
float timeOf(const T& component, float frameTime) {
    return component.unscaledTime ? Clock::unscaledFrameTime() : frameTime;
}

void travel(Animator& animator, const BoneOffset& way) {
    SceneObject& object = animator.object();
    // The 0 leaves out the object's position: a way is turned and scaled, not shifted.
    const Vec3 move(object.toWorld() * Vec4(way.move, 0));
    // Turns the rotation from the object's own axes into those of the world, because it may be
    // applied to a parent that holds the body.
    const Quat turn = object.rotation() * way.turn * glm::inverse(object.rotation());
    bool isTaken = false;
    object.forEachWith(Hook::rootMotion, [&](Component& taker) {
        isTaken = true;
        taker.onRootMotion(move, turn);
    });
    // Whoever takes root motion replaces the movement below.
    if (isTaken) return;
    Body* body = object.getInParents<Body>();
    SceneObject& moved = body ? body->object() : object;
    if (!body || body->isKinematic) {
        moved.setPose(moved.position() + move, turn * moved.rotation());
        return;
    }
    // Moved by its velocity, so that walls stop it. The vertical part stays gravity's.
    if (way.turn != noTurn) moved.setRotation(turn * moved.rotation());
    // The turn has been made by now; without time there is no speed to work out.
    if (Clock::frameTime() <= 0) return;
    // A way of 0.1 in 0.02 s makes a speed of 5.
    Vec3 speed = move / Clock::frameTime();
    if (way.move.y == 0) speed.y = body->velocity().y;
    body->setVelocity(speed);
}

void fire(const DueEvent& event) {
    Animator* animator = event.animator.get();
    const CallArgument* argument = &event.call->argument;
    CallArgument object;
    // A named object replaces the argument of the call. The local variable keeps it until both
    // sends are done.
    if (!event.call->object.empty())
        argument = &(object = findBelow(animator->object(), event.call->object));
    const Ref<SceneObject> tells = animator->tells;  // a call may end the animator
    animator->object().send(event.call->operation, *argument);
    if (tells) tells->send(event.call->operation, *argument);
}

}  // namespace

Animation::~Animation() {
    AnimatorData::forgetAll();
    TimelineData::forgetAll();
}

void Animation::animate(float frameTime) {
    members<Timeline>.forEach(
        [&](Timeline& timeline) { timeline.advance(timeOf(timeline, frameTime)); });

    bends::takeBack();  // not before: who takes a signal sees the figures as they were shown
    members<Animator>.forEach([&](Animator& animator) {
        AnimatorPlay& play = animator.ready();
        if (!play.isBound()) play.bind(animator);
        const float seconds = animator.speed * timeOf(animator, frameTime);
        const BoneOffset way = play.advance(seconds, animator, dueEvents);
        // An animator with negative speed runs backwards, but the time that passes for the pose
        // stays positive.
        play.pose(std::abs(seconds));
        if (animator.rootMotion) journeys.push_back({&animator, way});
    });

    // An earlier journey may have destroyed this animator.
    for (const Journey& journey : journeys)
        if (journey.animator) travel(*journey.animator, journey.way);
    journeys.clear();
    // Checked anew before each event, since the one before may have destroyed the animator,
    // switched it off or made it leave the state that the event came from.
    for (const DueEvent& event : dueEvents)
        if (event.animator && event.animator->isActive() &&
            event.animator->ready().isStillIn(event.layer, event.visit))
            fire(event);
    dueEvents.clear();
}

void Animation::pose(float frameTime) {
    // Solvers first, so that the springs start from the bones as those left them.
    members<PoseSolver>.forEach([](PoseSolver& solver) { solver.solve(); });
    members<SpringBone>.forEach([&](SpringBone& bone) { bone.solve(frameTime); });
}
