/*
 * Turns blows into slides, and collisions into damage, broken blocks or bounces. Blows, bounces
 * and the way home go through move(), which gives one velocity to both the character movement and
 * the ice control; speed() reads back the faster of the two. Meanwhile onStep() measures how long
 * the shell has lain still away from its starting place and sends it back when that takes too
 * long.
 */
#include "game/world/objects/set_pieces/smash_shell.h"

#include "engine/physics/collision.h"
#include "game/actors/game_tools.h"
#include "game/actors/movement/character_movement_control.h"
#include "game/actors/movement/ice_controller.h"
#include "game/actors/steering.h"
#include "game/core/globals.h"
#include "game/core/sound_engine.h"
#include "game/input_camera/screen_shake.h"
#include "game/world/objects/set_pieces/smash_cube.h"

COMPONENT(SmashShell, Damageable, FIELDS(returnEffect, returnTime, returnTimeOnIce))

void SmashShell::onStart() {
    Damageable::onStart();
    need(*this, movement, iceControl);
    movement->SetShouldUpdateRotation(false);
    place = object().position();
}

void SmashShell::onStep() {
    Damageable::onStep();
    countDown(invulTime, Clock::stepTime);
    constexpr float still = 0.5f, near = 1;
    const bool rests = speed() < still && distance(object().position(), place) > near;
    // A single step of movement, or lying within 1 unit of its place, sets this back to 0, so the
    // rest has to be unbroken.
    rested = rests ? rested + Clock::stepTime : 0;
    if (rested > (iceControl->IsOnIce() ? returnTimeOnIce : returnTime)) comeBack();
}

void SmashShell::comeBack() {
    rested = 0;
    // Both effects have to come before setPosition(), while the object still stands where it
    // leaves from.
    for (const Vec3& where : {object().position(), place}) spawn(returnEffect, where);
    move(Vec3(0));
    object().setPosition(place);
}

void SmashShell::move(Vec3 velocity) {
    movement->SetVelocity(velocity);
    iceControl->SetVelocity(velocity);
}

bool SmashShell::ReceiveDamage(const Hit& hit) {
    constexpr float pause = 0.3f, hitStop = 0.07f;
    constexpr float strong = 3, strongest = 1.2f;
    if (invulTime > 0) return true;
    invulTime = pause;
    // Damage of 3 or more gives 1.2 times maxSpeed; 1.5 gives half of that, 0.6 times.
    move(steeredWay() * movement->maxSpeed * std::min(1.0f, hit.damage / strong) * strongest);
    logInfo("HIT SHELL VEL: ", movement->GetVelocity());
    GameTools::Wait(hitStop);
    SoundEngine::Event(hit.damage >= strong ? "FullPowerProjectileReturn" : "ProjectileReturn",
                       &object());
    return true;
}

// --- What it runs into

float SmashShell::speed() const {
    return std::max(length(iceControl->GetVelocity()), length(movement->GetVelocity()));
}

void SmashShell::onCollisionEnter(const Collision& collision) {
    constexpr float harmful = 0.4f, poiseDamage = 10;
    const SceneObject& other = collision.object();
    if (other.tag == "Player") return;
    const Vec3 normal = collision.contacts[0].normal;
    const float share = speed() / movement->maxSpeed;
    // Has to be asked first: a SmashCube is a Damageable too and would otherwise get the ordinary
    // hit below, which isn't marked as an explosion.
    if (auto* block = other.get<SmashCube>()) {
        share > harmful ? smash(*block) : bounce(normal);
    } else if (Damageable* struck = Damageable::of(&collision.other)) {
        if (speed() > harmful)
            struck->ReceiveDamage({.damage = share + 1,
                                   .poise = poiseDamage,
                                   .from = object().position(),
                                   .at = collision.contacts[0].point});
    } else if (Globals::IsLayerSolid(other.layer())) {
        bounce(normal);
    }
}

/// A block gives way to explosions alone, and this is as good as one.
void SmashShell::smash(SmashCube& block) {
    constexpr float hitStop = 0.1f, shake = 12, damage = 10;
    constexpr int shakeSteps = 12;
    const Vec3 here = object().position();
    GameTools::Wait(hitStop);
    ScreenShake::ShakeXY(shake, shake, shakeSteps, 0, &object());
    block.ReceiveDamage(
        {.damage = damage, .poise = damage, .from = here, .type = DamageType::Explosion});
}

void SmashShell::bounce(Vec3 normal) {
    constexpr float kept = 0.8f;
    constexpr float floor = 0.7f;  // it rolls over that, also where it leans a little
    if (normal.y > floor) return;
    const Vec3 velocity = flat(iceControl->GetVelocity());
    const Vec3 side = unit(flat(normal));
    // The part that runs into the wall is turned round: 10 straight at it, with a dot of -10,
    // becomes 10 away from it and 8 after the loss. min() spares a velocity that already points
    // away, so a second contact doesn't send it back into the wall.
    move((velocity - side * 2.0f * std::min(0.0f, dot(velocity, side))) * kept);
}
