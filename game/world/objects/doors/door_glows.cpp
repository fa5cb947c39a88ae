/*
 * Drives shader values for two independent glows. AncientDoorLights follows a key: unlocked within
 * the first steps it is fully lit at once and silent, unlocked later it brightens in two phases
 * and ends with a sound. DoorSecretGlow decides once, at its start, whether to show at all, and
 * then only pulses.
 */
#include "game/world/objects/doors/door_glows.h"

#include "engine/render/mesh_renderer.h"
#include "game/core/base_key.h"
#include "game/core/game_save.h"
#include "game/core/sound_engine.h"

COMPONENT(AncientDoorLights, Component, FIELDS(delay, maxGlow, key, tween, soundId))
COMPONENT(DoorSecretGlow, Component,
          FIELDS(keysToCheck, seedsToCheck, plantsToCheck, truthKeysToCheck, glowSineSpeed))

// --- AncientDoorLights

void AncientDoorLights::onStart() {
    need(*this, mesh);
    if (!key) key = object().get<BaseKey>();
    setGlow(0);
}

void AncientDoorLights::setGlow(float value) const {
    static const ValueName alpha = "_Alpha", strength = "_GlowStrength";
    mesh->properties.set(alpha, baseGlow);
    // With both at 1 the strength is 0.9 of maxGlow. The base alone, before the main glow starts,
    // gives 0.1 of it.
    mesh->properties.set(strength, maxGlow * (0.8f * value + 0.1f * baseGlow));
}

void AncientDoorLights::onStep() {
    // The window is counted in steps. After it has passed, an unlocking is left to onFrame, which
    // animates it.
    if (initTimeWindow <= 0) return;
    --initTimeWindow;
    if (key && !key->IsUnlocked(true)) return;
    initTimeWindow = 0;
    logInfo("ANCIENT key open");
    // A glow of 1 also makes onFrame return early, so neither the brightening nor the sound
    // follows.
    glow = baseGlow = 1;
    setGlow(tween(1));
}

void AncientDoorLights::onFrame() {
    constexpr float panelTime = 2;  // seconds
    if (glow >= 1 || (key && key->IsLocked())) return;
    const float time = Clock::unscaledFrameTime();
    baseGlow = std::min(baseGlow + time / panelTime, 1.0f);
    // The base glow rises at once over two seconds, while the main glow waits for the delay and
    // then takes one second. With a delay of 3 it is full after about 4 seconds.
    if (dTimer < delay) {
        dTimer += time;
    } else {
        glow = std::min(glow + time, 1.0f);
        if (glow >= 1) {
            // With a short delay the base glow lags behind: at a delay of 0 it has only reached
            // about 0.5 here, so it is brought to full.
            baseGlow = 1;
            SoundEngine::Event(soundId, &object());
        }
    }
    setGlow(tween(glow));
}

// --- DoorSecretGlow

void DoorSecretGlow::onStart() {
    thisMesh = object().get<MeshRenderer>();
    // Not asked again later, so the glow stays until the next start even if the last secret is
    // found meanwhile.
    if (!GameSave::GetSaveData()->IsKeyUnlocked("c_loddead") || !hasSecretLeft())
        object().setOn(false);
}

bool DoorSecretGlow::hasSecretLeft() const {
    const std::shared_ptr<GameSave> save = GameSave::GetSaveData();
    const auto isMissing = [&](const std::string& id) {
        if (save->IsKeyUnlocked(id)) return false;
        logInfo("Missing Key: ", id);
        return true;
    };
    // The search stops at the first id that is missing, so the log names just that one. Empty seed
    // ids are skipped, because the prefix would turn them into a real key name.
    return std::ranges::any_of(keysToCheck, isMissing) ||
           std::ranges::any_of(
               seedsToCheck,
               [&](const SaveKey& id) { return !id.empty() && isMissing("drop_" + id); }) ||
           std::ranges::any_of(plantsToCheck, isMissing) ||
           std::ranges::any_of(truthKeysToCheck, isMissing);
}

void DoorSecretGlow::onFrame() {
    static const ValueName alpha = "_Alpha";
    // Wraps after a full turn of the sine, so the pulse has no jump; the alpha swings between 0.5
    // and 0.7.
    glowSine = repeat(glowSine + Clock::frameTime() * glowSineSpeed, 6.2831853f);
    if (thisMesh) thisMesh->properties.set(alpha, 0.6f + 0.1f * std::sin(glowSine));
}
