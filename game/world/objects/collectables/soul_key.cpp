/*
 * Frees a soul in stages that the frame update runs through: a pause after the trigger, the
 * speech, then the rise. The trigger pauses the player and darkens screen and room; the end of the
 * speech brings the screen back and starts the rise, which also lights the room again. Only at the
 * top is the key unlocked and the player released. At the start a soul that was freed before is
 * removed.
 */
#include "game/world/objects/collectables/soul_key.h"

#include "engine/animation/animator.h"
#include "engine/core/living.h"
#include "engine/render/drawable.h"
#include "engine/render/light.h"
#include "game/actors/player_global.h"
#include "game/ai/ai_look_at_ik.h"
#include "game/core/base_key.h"
#include "game/core/game_save.h"
#include "game/core/screen_fade.h"
#include "game/core/sound_engine.h"
#include "game/story/dialogue/npc_character.h"

COMPONENT(SoulKey, ButtonTarget,
          FIELDS(exitCurve, roomLight, endIntensity, counterKeyId, isCollected)
              CALLS(DimTheLights, RevertLights))

void SoulKey::onStart() {
    need(*this, key, text);
    anim = object().getInChildren<Animator>();
    lookIk = object().getInChildren<AILookAtIK>();
    // Only parts whose first material has this value are kept, since the rise writes it to them.
    for (Drawable* one : object().getAllInChildren<Drawable>())
        if (one->materials[0].knows("_NoiseDirection")) renderers.push_back(one);
    startPos = object().position();
    if (!wasFreed()) return;
    key->Unlock();  // he may have left before it had risen
    object().destroy();
}

/// Who has heard its words has freed it, also if he left before it rose.
bool SoulKey::wasFreed() const {
    if (key->IsUnlocked()) return true;
    // Without words, or with words that unlock nothing, the key alone decides.
    if (text->speech_id.empty()) return false;
    const SaveKey& said = text->speech_id.front().unlocks;
    return !said.empty() && GameSave::GetSaveData()->IsKeyUnlocked(said);
}

void SoulKey::Trigger() {
    constexpr float darkness = 0.35f, fadeTime = 1.5f;
    ButtonTarget::Trigger();
    if (PlayerGlobal::instance) PlayerGlobal::instance->PauseInput_Cutscene(*this);
    if (lookIk) lookIk->SetMasterWeight(0);
    if (ScreenFade::instance) {
        ScreenFade::instance->SetColor(Colour::black.withAlpha(darkness), false);
        ScreenFade::instance->FadeOut(fadeTime, false);
    }
    DimTheLights();
    // The speech starts when this runs out, together with the fade of the screen.
    textTimer = fadeTime;
    const auto save = GameSave::GetSaveData();
    save->AddToCountKey("crow_soul_count", 1);
    if (!counterKeyId.empty()) save->AddToCountKey(counterKeyId, 1);
}

void SoulKey::onFrame() {
    const float time = Clock::frameTime();
    if (countDown(textTimer, time)) speak();
    // The text is asked only after it has been started here, and the second flag keeps the soul
    // from leaving twice.
    if (wait && !isCollected && text->IsCompleted()) leave();
    if (isCollected && riseTween < 1) rise(time);
    constexpr float dimming = 0.25f;  // a second
    if (dimLightsTween > 0) {
        countDown(dimLightsTween, time * dimming);
        // The tween falls from 1 to 0 in 4 seconds while the darkness rises from 0 to 1.
        room.dim(darkness = 1 - dimLightsTween);
    }
}

void SoulKey::speak() {
    wait = true;
    text->Trigger();
}

void SoulKey::leave() {
    constexpr float fadeTime = 1;
    SoundEngine::Event("CrowGhostFly", &object());
    SoundEngine::Event("CrowSoulResume", &object());
    if (ScreenFade::instance) ScreenFade::instance->FadeIn(fadeTime, false);
    if (anim) anim->setTrigger("rise");
    isCollected = true;
    // Stops the dimming where it is; otherwise it would work against the rise, which lights the
    // room.
    dimLightsTween = 0;
}

// Lasts 2 seconds. The curve's value is clamped, so the soul stays between its start and 10 above
// it.
void SoulKey::rise(float time) {
    constexpr float speed = 0.5f, height = 10, glow = 10, blur = 5;
    static const ValueName glowName = "_Glow", blurName = "_NoiseDirection";
    riseTween = std::min(riseTween + time * speed, 1.0f);
    const float share = clamp01(exitCurve(riseTween));
    object().setPosition(startPos + axis::up * height * share);
    for (Drawable& one : living(renderers)) {
        one.properties.set(glowName, glow + glow * riseTween);
        one.properties.set(blurName, axis::up * blur * share);
    }
    // The smaller value avoids a jump: if the room had reached only 0.5, it stays there for the
    // first half of the rise and then gets lighter.
    room.dim(std::min(darkness, 1 - riseTween));
    if (riseTween < 1) return;
    key->Unlock();
    if (PlayerGlobal::instance) PlayerGlobal::instance->UnPauseInput_Cutscene(*this);
    object().setOn(false);
}

// --- The room

void SoulKey::DimTheLights() {
    dimLightsTween = 1;
    room.lampsKeep = 0.25f;
    // The lamps keep a share, not a fixed brightness: an end of 0.5 for a lamp of 2 gives 0.25. A
    // lamp at 0 can't be divided by and leaves the default.
    if (roomLight && roomLight->intensity > 0) room.lampsKeep = endIntensity / roomLight->intensity;
    room.remember(object(), roomLight ? std::vector{roomLight} : std::vector<Ref<Light>>());
}

void SoulKey::RevertLights() {
    // Without this the next frame would go on dimming and undo the line below.
    dimLightsTween = 0;
    room.dim(0);
}
