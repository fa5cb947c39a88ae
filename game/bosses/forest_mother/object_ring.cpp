/*
 * Spawns `count` copies of a prefab, spread evenly over a full turn, then lets `call` restart a
 * walk through their animators that `onStep` advances by one per interval.
 */
#include "game/bosses/forest_mother/object_ring.h"

#include "engine/animation/animator.h"
#include "engine/core/living.h"

COMPONENT(ObjectRing, Component, FIELDS(prefab, count, timeBetweenCalls) CALLS(Open, Close, Die))

void ObjectRing::onStart() {
    for (int i = 0; i < count; ++i) {
        const Ref<SceneObject> one = spawn(prefab, object().position(), noTurn, &object());
        if (!one) return;
        // With a `count` of 4 they stand at 0, 90, 180 and 270 degrees.
        one->setLocalRotation(fromEuler({360.0f * float(i) / float(count), 0, 90}));
        animators.push_back(one->getInChildren<Animator>());
    }
}

void ObjectRing::call(bool on) {
    open = on;
    currentIndex = 0;
    timer = timeBetweenCalls;
}

void ObjectRing::onStep() {
    if (currentIndex >= int(animators.size())) return;
    timer -= Clock::stepTime;
    if (timer > 0) return;
    timer = timeBetweenCalls;
    // The index moves on even past an animator that is gone.
    if (const auto& next = animators[std::size_t(currentIndex++)]) next->setBool("open", open);
}

void ObjectRing::Die() {
    for (Animator& one : living(animators)) one.setEnabled(false);
}
