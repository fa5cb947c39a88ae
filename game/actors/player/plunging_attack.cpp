/*
 * Carries a dive attack through hanging, falling and landing. Plunge() pauses the input and starts
 * the hang; onStep() drives the fall until ground, a grate or somebody's head leads to impact(),
 * which strikes and starts landingTimer. That timer, the clip or Stop() then leads to finish(),
 * which gives the input back. isPlunging stays true through the landing, so no second dive can
 * begin before its end.
 */
#include "game/actors/player/plunging_attack.h"

#include "engine/animation/animator.h"
#include "engine/physics/body.h"
#include "engine/physics/physics.h"
#include "engine/render/particle_system.h"
#include "game/actors/hitters/slam_impact.h"
#include "game/actors/movement/character_movement_control.h"
#include "game/actors/movement/ground_sensor.h"
#include "game/actors/player/dash_power.h"
#include "game/actors/player/feather_particle_controller.h"
#include "game/actors/player_global.h"
#include "game/core/globals.h"
#include "game/core/sound_engine.h"
#include "game/input_camera/rumble_shake.h"
#include "game/input_camera/screen_shake.h"
#include "game/rooms/sewer_control.h"

COMPONENT(PlungingAttack, Component, FIELDS(impactPrefab, color, impactOffset))

namespace {

constexpr float fallSpeed = 70;

}  // namespace

void PlungingAttack::onStart() { need(*this, movement, dashPower, anim, feathers, sensor, body); }

bool PlungingAttack::canDoPlunge() const {
    constexpr float lowest = 3;  // above the ground
    // With solid ground 2 below him the ray hits and nothing happens; with 5 it finds none and he
    // may dive. Without Globals there are no layers to ask for, so the answer is no.
    return !isPlunging && Globals::instance &&
           !physics::ray(object().position(), -axis::up, lowest, Globals::instance->solidLayers);
}

void PlungingAttack::Plunge() {
    constexpr float hangTime = 0.9f;
    constexpr float feathersTime = 10;  // or until he lands
    if (!canDoPlunge()) return;
    currentSewer = nullptr;
    logInfo("Plunge");
    SoundEngine::Event("PlungingAttackStart", &object());
    dashPower->CancelRoll();
    isPlunging = true;
    movement->SetVelocity(Vec3(0), true);
    // Held in this component's name; finish() has to release it under the same one.
    PlayerGlobal::instance->PauseInput(*this);
    anim->setTrigger("plunge");
    timer = hangTime;
    feathers->Emit(0.2f, 0.4f, feathersTime);
    plungingCancelTimer = 0;
    heldSteps = 0;
}

void PlungingAttack::DoPlunge() {
    if (!isPlunging) return;
    // The clip may cut the hang short. With time left on the timer, hang() would set the speed
    // back to 0 in the next step.
    timer = 0;
    movement->SetVerticalSpeed(fallSpeed);
}

void PlungingAttack::onStep() {
    constexpr float longest = 4;  // seconds without a landing
    hang();
    // Comes before the test of isPlunging, so the step in which the landing runs out ends here and
    // does not fall or strike again.
    if (countDown(landingTimer, Clock::stepTime)) finish();
    if (!isPlunging) return;
    fall();
    // While he lands, the tests below are skipped: the ground is still under him and would set off
    // another impact in each step.
    if (landingTimer > 0) return;
    if (sensor->IsOnGround()) return impact();
    if (isHeldUp()) return landOnHead();
    plungingCancelTimer += Clock::stepTime;
    // The hang counts too: after its 0.9 seconds about 3.1 are left for the fall. Without this
    // limit a dive that meets nothing would keep his input paused.
    if (plungingCancelTimer <= longest) return;
    logInfo("Cancel plunging attack");
    feathers->Stop();
    Stop();
}

/// On somebody's head, which is no ground.
bool PlungingAttack::isHeldUp() {
    constexpr float slow = fallSpeed / 10;
    constexpr int surely = 3;
    // The dive goes at 70, so less than 7 downwards counts as held up. The hang is slow on purpose
    // and is left out by its timer.
    const bool isSlow = timer <= 0 && -body->velocity().y < slow;
    // The slow steps must follow each other: two slow ones and a fast one start again from 0.
    heldSteps = isSlow ? heldSteps + 1 : 0;
    return heldSteps >= surely;
}

/// The blow goes all the way down, as if nobody had been in the way.
void PlungingAttack::landOnHead() {
    constexpr float blend = 0.02f;
    // heldSteps is still at least 3 here, which makes ground() look for the floor below instead of
    // striking at the height of the head.
    impact();
    anim->crossFade("PlungeLand", blend);
}

void PlungingAttack::hang() {
    if (timer <= 0) return;
    // The speed is 0 while he hangs and 70 from the step in which the timer runs out, so the dive
    // begins even if the clip never calls DoPlunge().
    movement->SetVerticalSpeed(countDown(timer, Clock::stepTime) ? fallSpeed : 0);
}

void PlungingAttack::fall() {
    constexpr float pull = 4;  // a second, to the middle of a grate
    body->setVelocity({0, body->velocity().y, 0});
    if (!currentSewer) {
        constexpr float knees = 0.5f;  // from his soles it would begin inside what he has just hit
        // Reaches as far below his soles as one step of the fall: with steps of 0.02 seconds that
        // is 1.4, and the ray is 1.9 long.
        const auto below = physics::ray(object().position() + axis::up * knees, -axis::up,
                                        knees + fallSpeed * Clock::stepTime);
        SewerControl* sewer =
            below && below->collider ? below->collider->object().get<SewerControl>() : nullptr;
        if (!sewer) return;
        impact();
        // From now on the search above is skipped, so one dive enters a grate once; the later
        // steps of the landing only draw him to its middle.
        currentSewer = sewer;
        sewer->EnterSewer();
    }
    const Vec3 here = object().position();
    Vec3 middle = currentSewer->object().position();
    // His own height is kept, so the pull works sideways only and leaves the fall alone.
    middle.y = here.y;
    object().setPosition(blend(here, middle, pull * Clock::stepTime));
}

void PlungingAttack::impact() {
    constexpr float landingTime = 1;
    constexpr float enchantDamage = 1, enchantRange = 12;
    SoundEngine::Event("PlungingAttackLand", &object());
    feathers->Stop();
    landingTimer = landingTime;
    ScreenShake::ShakeXY(4, 20, 12, 0);
    rumble(1, 0.5f, RumbleShake::RumbleCurve::Fast);
    PlayerGlobal::did(PlayerDeed::slammed);
    if (impactPrefab) slam();
    // Whom lightning has struck first the blow itself would spare.
    PlayerGlobal::instance->HeavyEnchantEffect(object().position(), enchantDamage, enchantRange);
}

Vec3 PlungingAttack::ground() const {
    constexpr float tallest = 4;
    const Vec3 here = object().position();
    if (heldSteps == 0 || !Globals::instance) return here;
    // Looks at most 4 down from where he is held; over a deeper drop the blow stays at his own
    // height.
    const auto floor = physics::ray(here, -axis::up, tallest, Globals::instance->solidLayers);
    return floor ? floor->point : here;
}

void PlungingAttack::slam() {
    constexpr float poiseDamage = 3;
    constexpr float glow = 2;
    const Ref<SceneObject> made = spawn(impactPrefab, ground() + object().forward() * impactOffset,
                                        turnAbout(axis::right, -90));
    if (auto* hit = made->get<SlamImpact>()) {
        hit->damageType = Damageable::DamageType::Slam;
        hit->AoeDamageCast(PlayerGlobal::instance->GetPlungingDamage(), poiseDamage);
    }
    for (ParticleSystem* particles : made->getAllInChildren<ParticleSystem>()) {
        if (particles->object().name != "GlowBits") continue;
        Material material = particles->ownMaterial();
        material.set("_EmissionColor", color * glow);
        logInfo(" CHANGE COLOR: ", material.name());
        return;
    }
}

// --- The end

void PlungingAttack::finish() {
    isPlunging = false;
    currentSewer = nullptr;
    PlayerGlobal::instance->UnPauseInput(*this);
}

void PlungingAttack::HolsterWeapon() {
    logInfo("HOLSTER WEAPON");
    // The clip may end before the landing's second is over. A timer left running would call
    // finish() again later and could end the pause of a new dive.
    landingTimer = 0;
    finish();
}

void PlungingAttack::Stop() {
    movement->SetVerticalSpeed(0);
    // The fall is stopped in any case, but the input is released only if a dive is holding it.
    if (!isPlunging) return;
    timer = landingTimer = 0;
    finish();
}
