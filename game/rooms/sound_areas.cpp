/*
 * Turns places and events of a level into calls to SoundEngine. The place components watch the
 * player's position or the contacts of their colliders, while AnimPlaySound and
 * AudioChangeStateOnDeath wait to be called. They share no state; what each remembers serves to
 * start or stop a sound once instead of on every frame or contact.
 */
#include "game/rooms/sound_areas.h"

#include "engine/core/living.h"
#include "engine/physics/collider.h"
#include "game/actors/player_global.h"
#include "game/core/sound_engine.h"

COMPONENT(SoundArea, Component, FIELDS(id))
COMPONENT(SoundFadeBox, Component, FIELDS(parameterId, point1, point2))
COMPONENT(SoundEnterExit, Component, FIELDS(enterId, exitId))
COMPONENT(SoundBox, Component, FIELDS(eventOnEnter, eventOnExit))
COMPONENT(AnimPlaySound, Component, FIELDS(repeatable) CALLS(PlaySound))
COMPONENT(AudioChangeStateOnDeath, Component, FIELDS(stateId, newState) CALLS(OnDeath))

// --- SoundArea

void SoundArea::onStart() {
    for (Collider* collider : object().getAllInChildren<Collider>()) colliders.push_back(collider);
    target = &createObject("_SoundTarget", &object());
}

void SoundArea::onFrame() {
    if (!PlayerGlobal::instance || !target) return;
    const Vec3 player = PlayerGlobal::instance->object().position();
    Vec3 nearest = object().position();
    float shortest = std::numeric_limits<float>::infinity();
    for (Collider& collider : living(colliders)) {
        const Vec3 point = collider.closestPoint(player);
        const float way = distance(point, player);
        if (way >= shortest) continue;
        shortest = way;
        nearest = point;
    }
    target->setPosition(nearest);
    // Started only after the move, so that the sound begins at the right point.
    if (!std::exchange(isSounding, true)) SoundEngine::Event(id, target.get());
}

// --- SoundFadeBox

void SoundFadeBox::onStart() { need(*this, point1, point2); }

void SoundFadeBox::onTriggerStay(Collider& other) {
    if (other.object().tag != "Player" || parameterId.empty()) return;
    const Vec3 way = point2->position() - point1->position();
    const float length = glm::length(way);
    // Points in the same place would mean a division by 0 below.
    if (length == 0) return;
    const Vec3 gone = other.object().position() - point1->position();
    // Projects his way onto the line, so steps to the side don't count. With points 10 apart, a
    // player 4 along and 3 aside gives 40 / 100 = 0.4; beyond the ends it stays at 0 or 1.
    SoundEngine::SetFloat(parameterId, clamp01(glm::dot(gone, way) / (length * length)));
}

// --- SoundEnterExit, SoundBox

void SoundEnterExit::onTriggerStay(Collider& other) {
    constexpr int stepsAContact = 2, most = 5;
    if (other.object().tag != "Player") return;
    if (pCount == 0) SoundEngine::Event(enterId);
    // A contact adds 2 and a step takes 1, so the count climbs while he stays, and a single missed
    // contact doesn't end it. Once he has left, exitId follows within 5 steps.
    pCount = std::min(pCount + stepsAContact, most);
}

void SoundEnterExit::onStep() {
    if (pCount > 0 && --pCount == 0) SoundEngine::Event(exitId);
}

void SoundBox::onTriggerEnter(Collider&) { SoundEngine::Event(eventOnEnter); }
void SoundBox::onTriggerExit(Collider&) { SoundEngine::Event(eventOnExit); }

// --- AnimPlaySound, AudioChangeStateOnDeath

void AnimPlaySound::PlaySound(std::string_view id) {
    const bool mayRepeat = std::find(repeatable.begin(), repeatable.end(), id) != repeatable.end();
    // lastId changes only when something sounds: of a, a, b, a the second is dropped and the last
    // is heard.
    if (id == lastId && !mayRepeat) return;
    SoundEngine::Event(id, &object());
    lastId = id;
}

void AudioChangeStateOnDeath::OnDeath() { SoundEngine::SetState(stateId, newState); }
