/*
 * Holds the smaller parts around the gravedigger: a block against homing bullets, the noise and
 * shake of a shockwave, a corpse that dissolves, a tutorial opponent and the sound of tears. Each
 * keeps its own state. In the tutorial a WaitFor call opens a lesson, and the next fitting hit
 * closes it, starts its cutscene and ends its prompt.
 */
#include "game/bosses/gravedigger/gravedigger_helpers.h"

#include "engine/core/living.h"
#include "engine/render/mesh_renderer.h"
#include "engine/render/particle_system.h"
#include "game/actors/player_global.h"
#include "game/bosses/gravedigger/ai_gravedigger.h"
#include "game/core/sound_engine.h"
#include "game/input_camera/screen_shake.h"
#include "game/story/cutscenes/cutscene.h"
#include "game/ui/hud/text_3d_area.h"

COMPONENT(DamageableGravedigger, DamageableCharacter)
COMPONENT(ShockwaveBullet, Bullet, FIELDS(shootEvent, destroyEvent))
COMPONENT(GravediggerCorpse, Component, FIELDS(maxTime, particleSys) CALLS(Trigger))
COMPONENT(GravediggerDamageable, DamageableCharacter,
          FIELDS(slashDoneCutscene, heavyDoneCutscene, rollDoneCutscene, tutPromptHeavy,
                 tutPromptRoll)
              CALLS(WaitForMelee, WaitForHeavy, WaitForHeavyNoPrompt, WaitForRoll, Anim_StepWalk))
COMPONENT(TearTracker, Component)

void DamageableGravedigger::IsBeingHomedOn(Bullet* bullet) {
    auto* master = object().get<AI_Gravedigger>();
    if (master && bullet) master->TryBlock(*bullet);
}

// --- ShockwaveBullet

void ShockwaveBullet::Shoot(Vec3 dir, float power) {
    Bullet::Shoot(dir, power);
    if (!shootEvent.empty()) SoundEngine::Event(shootEvent, &object());
}

void ShockwaveBullet::onStep() {
    Bullet::onStep();
    // Shakes anew on each step, so the ground trembles for as long as the wave exists.
    ScreenShake::ShakeXY(1, 1, 8, 0);
}

void ShockwaveBullet::onDestroy() {
    if (!destroyEvent.empty()) SoundEngine::Event(destroyEvent, &object());
}

// --- GravediggerCorpse

void GravediggerCorpse::onStart() {
    for (auto* one : object().getAllInChildren<SkinnedMeshRenderer>()) mesh.push_back(one);
}

void GravediggerCorpse::Trigger() {
    // A second call would repeat the sound and the particles, so only the first counts.
    if (std::exchange(done, true)) return;
    SoundEngine::Event("GravediggerDissolve", &object());
    if (particleSys) particleSys->play();
}

void GravediggerCorpse::onFrame() {
    static const ValueName amount = "_SliceAmount";
    if (!done || tween >= 1) return;
    // Capped at 1, where the updates stop. With a maxTime of 2, a frame of 0.1 seconds adds 0.05.
    tween = std::min(tween + Clock::frameTime() / maxTime, 1.0f);
    for (SkinnedMeshRenderer& one : living(mesh)) one.properties.set(amount, tween);
}

// --- GravediggerDamageable

void GravediggerDamageable::onStart() {
    DamageableCharacter::onStart();
    waitForMelee = true;
}

void GravediggerDamageable::onDestroy() { logInfo("GRAVEDIGGER DESTROY: ", object().position()); }

bool GravediggerDamageable::ReceiveDamage(const Hit& hit) {
    constexpr float endless = 999;
    // Refilled before the base class takes the hit, so damage doesn't add up from hit to hit.
    SetHealth(endless);
    // learn() uses the player without a check, so the instance is tested first.
    if (PlayerGlobal::instance && learn()) PlayerGlobal::instance->SetVelocity(Vec3(0));
    return DamageableCharacter::ReceiveDamage(hit);
}

/// Whether the player has just done what he waits for.
bool GravediggerDamageable::learn() {
    const auto done = [](bool& waiting, const Ref<Cutscene>& next,
                         const Ref<Text3DAreaTriggered>& hint) {
        waiting = false;
        if (next) next->Trigger();
        if (hint) hint->End();
        return true;
    };
    // The order matters: a heavy hit that is waited for closes that lesson and leaves a waiting
    // melee lesson open. Melee comes last because it accepts any hit.
    if (waitForHeavy && PlayerGlobal::instance->IsDoingHeavyAttack()) {
        didHeavy = true;
        return done(waitForHeavy, heavyDoneCutscene, tutPromptHeavy);
    }
    if (waitForRoll && PlayerGlobal::instance->IsDoingRollingAttack()) {
        didRoll = true;
        return done(waitForRoll, rollDoneCutscene, tutPromptRoll);
    }
    return waitForMelee && done(waitForMelee, slashDoneCutscene, nullptr);
}

void GravediggerDamageable::WaitForHeavy() {
    if (didHeavy) return;
    logInfo("Wait For Heavy");
    waitForHeavy = true;
    if (tutPromptHeavy) tutPromptHeavy->Trigger();
}

void GravediggerDamageable::WaitForHeavyNoPrompt() {
    logInfo("Wait For Heavy No Prompt");
    // Ignores didHeavy, unlike WaitForHeavy, so the lesson can be asked for again.
    waitForHeavy = true;
}

void GravediggerDamageable::WaitForRoll() {
    if (didRoll) return;
    waitForRoll = true;
    if (tutPromptRoll) tutPromptRoll->Trigger();
}

void GravediggerDamageable::Anim_StepWalk() {
    SoundEngine::Event("GravediggerWalkStep", &object());
}

// --- TearTracker

void TearTracker::onStart() {
    for (auto* one : object().getAllInChildren<ParticleSystem>()) particles.push_back(one);
}

void TearTracker::onStep() {
    int count = 0;
    for (ParticleSystem& one : living(particles)) count += one.count();
    // More particles than last time means a new tear; several in one step still make one sound.
    if (count > currentParticleCount) SoundEngine::Event("Gravedigger_FightIntro_Tear", &object());
    currentParticleCount = count;
}

// Takes a fallen tear off at once. If 3 were counted, one lands and vanishes and another starts,
// the next count of 3 is above 2 and is heard.
void TearTracker::onParticleCollision(SceneObject&) { --currentParticleCount; }
