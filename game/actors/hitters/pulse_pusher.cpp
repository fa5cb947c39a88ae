#include "game/actors/hitters/pulse_pusher.h"

#include <array>

#include "engine/physics/physics.h"
#include "engine/render/particle_system.h"
#include "game/actors/movement/character_movement_control.h"

COMPONENT(PulsePusher, Component,
          FIELDS(interval, maxRadius, power, falloff, minEmit, maxEmit) CALLS(SetPulse))

void PulsePusher::onStart() { particles = object().getInChildren<ParticleSystem>(); }

void PulsePusher::SetPulse(bool value) {
    if (value && !isPulsing) timer = 0;
    isPulsing = value;
}

void PulsePusher::onStep() {
    if (!isPulsing) return;
    timer -= Clock::stepTime / interval;
    if (timer <= 0) pulse();
    for (const Ref<CharacterMovementControl>& one : characters)
        if (one) push(one->object());
}

void PulsePusher::pulse() {
    timer = 1;
    if (particles) particles->emit(chance().range(minEmit, maxEmit));
    characters.clear();
    std::array<physics::Hit, 50> hits;
    const std::size_t found =
        physics::sphereSweep(object().position(), maxRadius, axis::up, 0.1f, hits);
    for (std::size_t i = 0; i < found; ++i) {
        const SceneObject& one = hits[i].collider->object();
        auto* movement = one.tag == "Player" ? one.get<CharacterMovementControl>() : nullptr;
        const bool isKnown =
            std::find(characters.begin(), characters.end(), Ref(movement)) != characters.end();
        if (movement && !isKnown) characters.push_back(movement);
    }
}

void PulsePusher::push(SceneObject& character) const {
    constexpr float wallDistance = 1.15f;  // times his own
    const Vec3 here = object().position(), way = character.position() - here;
    const float length = glm::length(way);
    if (unit(way) == Vec3(0) ||
        physics::ray(here, way, length * wallDistance, LayerMask::of({"World"})))
        return;
    character.setPosition(character.position() + unit(way) * (maxRadius / length) *
                                                     Clock::stepTime * falloff(1 - timer) * power);
}
