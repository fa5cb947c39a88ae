/*
 * Plays the shrine's glow and darkens the room around it through a few tweens that the scene
 * starts. The scene's calls only set state: first the room fades to dark, then the glow rises and
 * the item is triggered, and at the end the room gets light again while the glow fades. An
 * unlocked key skips all this at the start and shows the used state.
 */
#include "game/world/objects/collectables/crow_shrine.h"

#include "engine/animation/animator.h"
#include "engine/core/living.h"
#include "engine/render/drawable.h"
#include "game/core/base_key.h"
#include "game/core/sound_engine.h"
#include "game/input_camera/camera/camera_focus.h"
#include "game/story/dialogue/npc_character.h"
#include "game/world/objects/collectables/item_heart_container.h"

COMPONENT(CrowShrine, Component,
          FIELDS(eyes, glowColor, glowAmbience, glowIntensity, glowCurve, lineGlowCurve, glowTime,
                 shrine, roomLights, animControl, sinePower, preCollectTime)
              CALLS(StartLightFade, StartGlow, EndShrine, forceLightsOn))

void CrowShrine::onStart() {
    need(*this, camFocus, item, shrine, theKey);
    anim = object().getInChildren<Animator>();
    // The eyes are painted with this colour, so its alpha must be 0 before they are shown.
    glowColor.a = 0;
    showEyes(0);
    if (shrine) {
        shrine->properties.set("_Glow", 0.0f);
        shrine->properties.set("_GlowColor", glowColor);
        shrine->properties.set("_Cutoff", 1.0f);
    }
    if (theKey->IsUnlocked(true)) standUsed();
}

void CrowShrine::standUsed() {
    glowColor.a = 1;
    showEyes(1);
    camFocus->setEnabled(false);
    if (auto* voice = object().getInChildren<NPCCharacter>()) voice->object().destroy();
    if (anim && !animControl.empty()) anim->data = animControl;
}

// The first eye's material is changed and then given to the others; if the first is missing, no
// eye is touched.
void CrowShrine::showEyes(float emission) {
    if (eyes.empty() || !eyes.front()) return;
    Material material = eyes.front()->ownMaterial();
    material.set("_Color", glowColor);
    material.set("_EmissionColor", glowColor * emission);
    for (Drawable& one : living(eyes))
        if (&one != eyes.front()) one.setMaterial(material);
}

// --- Its scene

void CrowShrine::StartLightFade() {
    // It rests at 1, where the frame update leaves it alone; 0 starts the fade, which takes 2
    // seconds by default.
    preCollectTween = 0;
    room.ambience = glowAmbience;
    room.lampsKeep = 0.4f;
    room.remember(object(), roomLights);
}

void CrowShrine::StartGlow() {
    SoundEngine::Event("CrowShrineGlow", &object());
    inside = true;
    item->Trigger();
}

void CrowShrine::EndShrine() {
    finished = true;
    inside = false;
}

void CrowShrine::forceLightsOn() { room.dim(0); }

// --- Every frame

void CrowShrine::onFrame() {
    constexpr float focusStrength = 0.6f;
    const float time = Clock::frameTime();
    if (preCollectTween < 1) {
        preCollectTween = std::min(preCollectTween + time / preCollectTime, 1.0f);
        room.dim(preCollectTween);
    }
    if (finished && finTween < 1) {
        // The camera's pull weakens from 0.6 towards 0 within a second, as the light returns.
        camFocus->strength = (1 - finTween) * focusStrength;
        finTween = std::min(finTween + time, 1.0f);
        room.dim(1 - finTween);
    }
    glowUp(time);
}

void CrowShrine::glowUp(float time) {
    constexpr float pulseSpeed = 1.5f, fading = 4;  // a second
    // Wrapping at a full turn keeps the phase small without a jump in the sine.
    sineValue = std::fmod(sineValue + time * pulseSpeed, glm::two_pi<float>());
    if (inside) {
        // The lines take twice as long as the eyes: 2 seconds for a glow time of 1.
        lineGlow = std::min(lineGlow + time / (2 * glowTime), 1.0f);
        tween = std::min(tween + time / glowTime, 1.0f);
        glowColor.a = glowCurve(tween);
        showEyes(glowColor.a * (glowIntensity + std::sin(sineValue) * sinePower));
        shrine->properties.set("_Cutoff", lineGlowCurve(lineGlow));
    } else if (tween > 0) {
        // From full glow this takes a quarter of a second; the eyes aren't repainted and keep
        // their last colour.
        tween = std::max(tween - time * fading, 0.0f);
        glowColor.a = tween;
    } else {
        return;
    }
    shrine->properties.set("_Glow", glowColor.a);
}
