/*
 * Lets a key be taken once and counts it in the save record. Trigger starts the timer, onFrame
 * lifts the key while the timer runs from 1 to 0, and burst then leaves the sparks behind,
 * destroys the object, records the gain and saves. The static methods read and change the count of
 * a kind.
 */
#include "game/world/signals/collectable_key.h"

#include "engine/core/living.h"
#include "engine/render/particle_system.h"
#include "game/core/game_save.h"
#include "game/core/screen_fade.h"
#include "game/core/scripts/switching.h"
#include "game/core/sound_engine.h"
#include "game/effects/movers.h"
#include "game/input_camera/screen_shake.h"
#include "game/rooms/game_room.h"

COMPONENT(CollectableKey, ButtonTarget,
          FIELDS(keyId, keyType, jumpCurve, glowMesh, glow, maxExtraGlow, explosionParticles,
                 trailParticles))

// --- How many the player has

static const char* counterOf(KeyType type) { return enumName(type); }

int CollectableKey::KeyCount(KeyType type) {
    return GameSave::GetSaveData()->GetCountKey(counterOf(type));
}

void CollectableKey::GainKey(KeyType type) {
    GameSave::GetSaveData()->IncreaseCountKey(counterOf(type), 1);
}

bool CollectableKey::UseKey(KeyType type) {
    // Asked first, so that the count doesn't go below zero here.
    if (!CanUnlock(type)) return false;
    GameSave::GetSaveData()->IncreaseCountKey(counterOf(type), -1);
    return true;
}

// --- One of them

void CollectableKey::onStart() {
    if (!keyId.empty() && GameSave::GetSaveData()->IsKeyUnlocked(keyId)) object().destroy();
    if (glowMesh) glowMesh->ownMaterial().set("_BaseGlow", glow);
    itemFloat = object().getInChildren<ItemFloater>();
}

void CollectableKey::Trigger() {
    ButtonTarget::Trigger();
    // A second trigger during the jump would start it again from the raised place.
    if (std::exchange(collected, true)) return;
    SoundEngine::Event("KeyCollect", &object());
    destroyTimer = 1;
    startPos = object().position();
    if (trailParticles) trailParticles->play();
}

void CollectableKey::onFrame() {
    constexpr float jumpTime = 1.5f;
    if (destroyTimer <= 0) return;
    jump(Clock::frameTime());
    // The timer is a share, not seconds: divided by jumpTime, the way from 1 to 0 takes 1.5
    // seconds.
    if (countDown(destroyTimer, Clock::frameTime() / jumpTime)) burst();
}

void CollectableKey::jump(float time) {
    constexpr float jumpHeight = 5, spinGain = 20, fastestSpin = 360;
    // Halfway, after 0.75 seconds, the curve is read at 0.5; a value of 0.8 there lifts the key by
    // 4.
    const float height = jumpCurve(1 - destroyTimer);
    object().setPosition(startPos + axis::up * height * jumpHeight);
    if (glowMesh)
        glowMesh->ownMaterial().set("_BaseGlow", glow + (1 - destroyTimer) * maxExtraGlow);
    if (itemFloat)
        itemFloat->rotationSpeed =
            std::min(itemFloat->rotationSpeed + height * time * spinGain, fastestSpin);
}

void CollectableKey::burst() {
    constexpr float flashAlpha = 0.4f, flashTime = 0.3f;
    if (explosionParticles) explosionParticles->play();
    if (trailParticles) trailParticles->stop();
    // Must come before destroy, or particles below this object would go with it.
    leaveSparks();
    ScreenShake::Shake(8, 10, 0);
    if (glowMesh) {
        const Colour colour = glowMesh->ownMaterial().colour("_GlowColor");
        ScreenFade::Flash(colour.withAlpha(flashAlpha), flashTime);
    }
    object().destroy();
    GainKey(keyType);
    // The count drops when a key is used, but this flag stays and keeps the key from coming back.
    if (!keyId.empty()) GameSave::GetSaveData()->SetKeyState(keyId, true);
    GameSave::SaveGameState();
}

/// They outlive the key.
void CollectableKey::leaveSparks() const {
    constexpr float flight = 3;  // seconds
    for (ParticleSystem& one : living({explosionParticles, trailParticles})) {
        // Particles on the key's own object can't be moved without moving the key.
        if (&one.object() == &object()) continue;
        one.object().setParent(GameRoom::GetCurrentContents());
        one.object().add<TimedDelete>([](TimedDelete& end) { end.timer = flight; });
    }
}
