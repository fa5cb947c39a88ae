#pragma once
#include "engine/animation/animator.h"
#include "engine/physics/body.h"
#include "game/actors/movement/character_knock_back.h"
#include "game/actors/movement/ground_sensor.h"
#include "game/actors/movement/ice_controller.h"
#include "game/actors/movement/moving_platform.h"
#include "game/actors/player/damageable_player.h"
#include "game/actors/player/dash_power.h"
#include "game/actors/player/input_lock.h"
#include "game/actors/player/ladder_climber.h"
#include "game/actors/player/player_animation.h"
#include "game/actors/player/player_input_control.h"
#include "game/actors/player/player_movement_control.h"
#include "game/actors/player/plunging_attack.h"
#include "game/actors/player_global.h"
#include "game/weapons/melee/weapon_control.h"
#include "game/weapons/powers/weapon_offhand_control.h"

/// Adds what is missing, and leaves it off.
template <class... Part>
void giveParts(SceneObject& somebody) {
    const auto off = [](Component& part) { part.setEnabled(false); };
    ((somebody.get<Part>() ? void() : void(somebody.add<Part>(off))), ...);
}

/// Makes somebody the player for all others. He has each part of the real one and can be paused, but
/// does only what he could do before: he stays where the test puts him.
inline PlayerGlobal& makePlayer(SceneObject& somebody = createObject("Player")) {
    if (!somebody.get<Animator>())
        somebody.add<Animator>([](Animator& animator) {
            animator.data = "player";
            animator.setEnabled(false);
        });
    giveParts<Body, GroundSensor, CharacterKnockBack, MovingPlatformRider, IceController,
              DamageablePlayer, DashPower, InputLock, LadderClimber, PlungingAttack, WeaponControl,
              WeaponOffhandControl, PlayerMovementControl>(somebody);
    somebody.add<PlayerAnimation>([&](PlayerAnimation& animation) {
        animation.movement = somebody.get<CharacterMovementControl>();
        animation.setEnabled(false);
    });
    if (!somebody.get<PlayerInputControl>()) somebody.add<PlayerInputControl>();
    return somebody.add<PlayerGlobal>(
        [&](PlayerGlobal& player) { player.playerVisuals = &somebody; });
}
