/*
 * Switches that answer blows by unlocking or toggling, and show it by glow and movement.
 * ReceiveDamage decides whether a blow counts, visualUnlock sets the glow to aim for, and showGlow
 * puts a glow on the renderers. Where a part moves up or down, onStart keeps its resting place and
 * onFrame moves it towards the present state, so it also goes back when the key locks again.
 */
#include "game/world/signals/hit_key.h"

#include "engine/core/living.h"
#include "engine/render/mesh_renderer.h"
#include "engine/render/particle_system.h"
#include "game/core/sound_engine.h"
#include "game/world/signals/base_lock.h"

COMPONENT(HitKey, HitSwitch, FIELDS(levelProgressState, dropCurve))
COMPONENT(HitKeyChain, HitKey, FIELDS(endLock))
COMPONENT(HitKeyInstant, HitKey)
COMPONENT(HitKeyPair, HitKey, FIELDS(otherKeys))
COMPONENT(HitKeyToggle, HitKey)
COMPONENT(HitKeyAB, HitSwitch, FIELDS(topPart, dropCurve, hitSoundEvent))
COMPONENT(HitKeyTimed, HitSwitch,
          FIELDS(levelProgressState, resetTime, rotatingPart, rotationCurve))
COMPONENT(DamageKey, Damageable)

namespace {

constexpr float unlockedGlow = 0.4f;

template <class Part>
std::vector<Ref<Part>> findParts(const SceneObject& of) {
    const std::vector<Part*> found = of.getAllInChildren<Part>();
    return {found.begin(), found.end()};
}

void play(const std::vector<Ref<ParticleSystem>>& all) {
    for (ParticleSystem& one : living(all)) one.play();
}

void showGlowOn(const std::vector<Ref<MeshRenderer>>& all, float glow) {
    static const ValueName value = "_Glow";
    for (MeshRenderer& one : living(all)) one.properties.set(value, glow);
}

void setProgress(const std::string& state) {
    if (!state.empty()) SoundEngine::SetState("LevelProgress", state);
}

}  // namespace

// --- HitKey

void HitKey::onStart() {
    mRenderer = object().getInChildren<MeshRenderer>();
    if (mRenderer) startPos = mRenderer->object().localPosition();
    pSystem = findParts<ParticleSystem>(object());
    HitSwitch::onStart();
}

bool HitKey::ReceiveDamage(const Hit& hit) {
    // A refused blow changes nothing: these tests come before the answer, the unlocking and the
    // effects.
    if (!IsLocked() || hit.type == DamageType::Laser || !canBeHit) return false;
    answerBlow();
    ExternallyUnlock();
    play(pSystem);
    setProgress(levelProgressState);
    return true;
}

void HitKey::visualUnlock() { targetGlow = unlockedGlow; }

void HitKey::showGlow(float glow) {
    if (mRenderer) mRenderer->properties.set("_EmissionColor", glowColor * glow);
}

void HitKey::onFrame() {
    constexpr float depth = 1.5f;
    HitSwitch::onFrame();
    // Moves by one a second, so the drop and the way back take a second each.
    dropTween = moveTowards(dropTween, IsUnlocked() ? 1 : 0, Clock::frameTime());
    // The curve's value is held between 0 and 1, so the part sinks by 1.5 at most; a value of 0.5
    // puts it 0.75 below its start.
    if (mRenderer)
        mRenderer->object().setLocalPosition(startPos -
                                             axis::up * depth * clamp01(dropCurve(dropTween)));
}

// --- Its kinds

bool HitKeyChain::ReceiveDamage(const Hit& hit) {
    // Once the chain's lock is open a blow still counts as taken, but changes no key.
    if (endLock && endLock->IsUnlocked()) return true;
    return HitKey::ReceiveDamage(hit);
}

bool HitKeyInstant::ReceiveDamage(const Hit& hit) {
    constexpr float pulse = 0.1f;
    // The laser test comes first, so that toggle isn't run for a laser.
    if (hit.type == DamageType::Laser || !toggle()) return false;
    // A blow that unlocks leaves 0.1 seconds until onStep locks again; one that locks stops the
    // count.
    timer = IsUnlocked() ? pulse : 0;
    return true;
}

void HitKeyInstant::onStep() {
    HitKey::onStep();
    if (countDown(timer, Clock::stepTime)) Lock();
}

void HitKeyPair::visualUnlock() {
    HitKey::visualUnlock();
    // Unlocking this one locks the others. The list may hold this key too, so it is passed over.
    for (HitKey& other : living(otherKeys))
        if (&other != this && other.key && other.IsUnlocked()) other.Lock();
}

// --- HitKeyAB

void HitKeyAB::onStart() {
    need(*this, topPart);
    mRenderer = findParts<MeshRenderer>(object());
    topBasePos = topPart->localPosition();
    HitSwitch::onStart();
}

bool HitKeyAB::ReceiveDamage(const Hit&) {
    if (!toggle()) return false;
    if (!hitSoundEvent.empty()) SoundEngine::Event(hitSoundEvent, &object());
    return true;
}

void HitKeyAB::visualUnlock() { targetGlow = glowStrength * unlockedGlow; }

void HitKeyAB::showGlow(float glow) { showGlowOn(mRenderer, glow); }

void HitKeyAB::onFrame() {
    constexpr float height = 0.75f, speed = 2;
    HitSwitch::onFrame();
    // At speed 2 the way takes half a second. A switch without a key counts as locked.
    dropTween = moveTowards(dropTween, key && IsUnlocked() ? 1 : 0, speed * Clock::frameTime());
    topPart->setLocalPosition(topBasePos + axis::up * height * clamp01(dropCurve(dropTween)));
}

// --- HitKeyTimed

void HitKeyTimed::onStart() {
    mRenderer = findParts<MeshRenderer>(object());
    pSystem = findParts<ParticleSystem>(object());
    HitSwitch::onStart();
}

bool HitKeyTimed::ReceiveDamage(const Hit& hit) {
    constexpr float neverDead = 999;
    if (!IsLocked() || hit.type == DamageType::Laser || !canBeHit) return false;
    currentHealth = neverDead;
    answerBlow();
    ExternallyUnlock();
    play(pSystem);
    logInfo("HIT ACTIVATE");
    setProgress(levelProgressState);
    SoundEngine::Event("Timer_HitSwitchActivate", &object());
    return true;
}

/// Dark while its time runs.
void HitKeyTimed::visualUnlock() {
    targetGlow = 0;
    // A running time isn't started again. With a resetTime of zero or less no time starts, and the
    // switch stays unlocked until something else locks it.
    if (timer > 0 || resetTime <= 0) return;
    timer = resetTime;
    logInfo("Hitkeytime: unlock");
}

void HitKeyTimed::onFrame() {
    if (timer > 0) runOut();
    HitSwitch::onFrame();
}

void HitKeyTimed::runOut() {
    constexpr float wholeTurn = 360;
    logTrace("Hitkeytime: ", timer);
    // The curve gives whole turns: a value of 0.25 stands for 90 degrees.
    if (rotatingPart)
        rotatingPart->setLocalRotation(
            turnAbout(axis::up, rotationCurve(GetTimePercent()) * wholeTurn));
    if (countDown(timer, Clock::frameTime())) Lock();
}

// The end sound belongs to the locking itself, so it plays also when something other than the
// timer calls this.
void HitKeyTimed::Lock() {
    HitSwitch::Lock();
    SoundEngine::Event("Timer_HitSwitchEnd", &object());
}

void HitKeyTimed::showGlow(float glow) { showGlowOn(mRenderer, glow); }

// --- DamageKey

bool DamageKey::ReceiveDamage(const Hit&) {
    // Without a key on the object the blow still counts as received.
    if (auto* theKey = object().get<BaseKey>()) theKey->Unlock();
    return true;
}
