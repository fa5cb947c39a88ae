/*
 * Moves players away from itself in repeating pulses. A pulse picks those within maxRadius when it
 * begins, and they alone are pushed until the next one; whoever comes closer in between has to
 * wait for that.
 */
#include "game/actors/hitters/pulse_pusher.h"

#include "engine/core/living.h"
#include "engine/physics/physics.h"
#include "engine/render/particle_system.h"
#include "game/actors/movement/character_movement_control.h"

COMPONENT(PulsePusher, Component,
          FIELDS(interval, maxRadius, power, falloff, minEmit, maxEmit) CALLS(SetPulse))

void PulsePusher::onStart() { particles = object().getInChildren<ParticleSystem>(); }

void PulsePusher::SetPulse(bool value) {
    // Passing true again while it runs doesn't restart the pulse.
    if (value && !isPulsing) timer = 0;
    isPulsing = value;
}

void PulsePusher::onStep() {
    if (!isPulsing) return;
    timer -= Clock::stepTime / interval;
    if (timer <= 0) pulse();
    for (CharacterMovementControl& one : living(characters)) push(one.object());
}

void PulsePusher::pulse() {
    timer = 1;
    if (particles) particles->emit(chance().range(minEmit, maxEmit));
    characters.clear();
    for (SceneObject* one : world().findAllWithTag("Player"))
        if (auto* movement = one->get<CharacterMovementControl>();
            movement && distance(one->position(), object().position()) < maxRadius)
            characters.push_back(movement);
}

void PulsePusher::push(SceneObject& character) const {
    constexpr float wallDistance = 1.15f;  // times his own
    constexpr float aboveFloor = 0.5f;
    const Vec3 here = object().position(), way = flat(character.position() - here);
    const float length = glm::length(way);
    // Somebody exactly above or below has no direction, and the division by length would fail. The
    // ray goes a little past him, 4.6 units for one 4 away, so a wall close behind him stops the
    // push too.
    if (unit(way) == Vec3(0) || physics::ray(here + axis::up * aboveFloor, way,
                                             length * wallDistance, LayerMask::of({"World"})))
        return;
    // A maxRadius of 6 at distance 2 gives a factor of 3; with power 2, falloff 1 and a step of
    // 0.02 seconds he moves 0.12 units.
    character.setPosition(character.position() + unit(way) * (maxRadius / length) *
                                                     Clock::stepTime * falloff(1 - timer) * power);
}
