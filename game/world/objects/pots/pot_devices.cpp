/*
 * Three separate devices: a spawner that circulates a limited set of objects, a lock that shields
 * a target and wakes its brain, and a row of lights that follows a saved count. The spawner reuses
 * what its trigger has switched off before it makes more.
 */
#include "game/world/objects/pots/pot_devices.h"

#include "engine/animation/animator.h"
#include "engine/physics/collider.h"
#include "game/core/game_save.h"
#include "game/world/objects/pots/pot.h"

COMPONENT(PotBeltSpawner, Component, FIELDS(templates, timeBetweenSpawns, spawnPoint, maxObjects))
COMPONENT(BigPotActivator, BaseLock,
          FIELDS(potBrain, damageable, anim, animationTrigger, activated))
COMPONENT(PotLights, Component, FIELDS(lightObjects))

// --- PotBeltSpawner

void PotBeltSpawner::onFrame() {
    timer += Clock::frameTime();
    if (timer < timeBetweenSpawns) return;
    // Keeps the remainder, so long frames do not slow the rate: 2.1 of 2 seconds leaves 0.1.
    timer -= timeBetweenSpawns;
    spawnNext();
}

void PotBeltSpawner::spawnNext() {
    if (templates.empty() || !spawnPoint) return;
    const Vec3 place = spawnPoint->position();
    const Quat turn = spawnPoint->localRotation();
    // Those destroyed on the way must not count towards maxObjects.
    std::erase_if(spawnedObjects, [](const Ref<SceneObject>& one) { return !one; });
    const auto resting = std::find_if(spawnedObjects.begin(), spawnedObjects.end(),
                                      [](const Ref<SceneObject>& one) { return !one->isOn(); });
    Ref<SceneObject> next;
    if (resting != spawnedObjects.end()) {
        next = *resting;
    } else if (int(spawnedObjects.size()) < maxObjects) {
        next = spawn(templates[index_], place, turn);
        if (next) spawnedObjects.push_back(next);
    }
    // Moves on even if an old object was reused or the belt was full, so the templates take turns
    // by tick and not by what was spawned.
    index_ = (index_ + 1) % templates.size();
    if (!next) return;
    next->setPose(place, turn);
    // After the pose is set, or the jump from the end of the belt would count as a hard knock.
    if (auto* pot = next->get<Pot>()) pot->ResetPosition();
    next->setOn(true);
}

void PotBeltSpawner::onTriggerEnter(Collider& other) {
    const Ref<SceneObject> one = &other.object();
    // Off, not destroyed: spawnNext finds it there and sends it round again. Objects from
    // elsewhere pass untouched.
    if (std::find(spawnedObjects.begin(), spawnedObjects.end(), one) != spawnedObjects.end())
        one->setOn(false);
}

// --- BigPotActivator

void BigPotActivator::onStep() {
    constexpr float aMoment = 0.1f;
    // Granted a moment at a time and renewed while locked, so unlocking has nothing to take back.
    if (IsLocked() && damageable) damageable->SetInvul(aMoment);
}

void BigPotActivator::onTriggerEnter(Collider& other) {
    // The tag is tested first, so that other objects do not use up the one activation.
    if (other.object().tag != "Player" || std::exchange(activated, true)) return;
    if (anim) anim->setTrigger(animationTrigger);
    // Who fell in its fight has started it already: it comes at once, as if he had struck it.
    if (IsUnlocked() && potBrain) potBrain->send("GetHit");
}

void BigPotActivator::doUnlock() {
    BaseLock::doUnlock();
    if (potBrain) potBrain->send("ExternalEngage", {}, Receiver::required);
    object().setOn(false);
    GameSave::GetSaveData()->SetKeyState("pot_dance_fight", false);
}

// --- PotLights

void PotLights::onStep() {
    constexpr float pause = 5;
    timer -= Clock::stepTime;
    // The timer starts at 0, so the first step counts at once and later ones every five seconds.
    if (timer > 0) return;
    timer = pause;
    // A negative count would turn into a huge unsigned number and light everything. A count of 3
    // lights indices 0 to 2.
    const auto plants =
        std::size_t(std::max(GameSave::GetSaveData()->GetCountKey("plant_count"), 0));
    for (std::size_t i = 0; i < lightObjects.size(); ++i)
        if (lightObjects[i]) lightObjects[i]->setOn(i < plants);
}
