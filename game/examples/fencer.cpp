/*
 * Joins the attack button to a swing whose clip decides when it can hit. onStep only sets the
 * trigger; the clip calls OpenHitWindow and CloseHitWindow, and between them checkHit looks for
 * targets around the blade in every step.
 */
#include "game/examples/fencer.h"

#include "engine/animation/animator.h"
#include "engine/render/line_renderer.h"
#include "game/actors/strike.h"
#include "game/core/sound_engine.h"
#include "game/input_camera/buttons.h"

COMPONENT(Fencer, Component,
          FIELDS(blade, reach, hits, salutes) CALLS(OpenHitWindow, CloseHitWindow, Salute))

void Fencer::onStart() {
    animator = object().get<Animator>();
    head = object().child("Hips/Spine/Head");
}

void Fencer::onStep() {
    if (Buttons::Tapped("Attack")) animator->setTrigger("swing");
    if (canHit) checkHit();
}

void Fencer::OpenHitWindow() {
    canHit = blade->emitting = true;
    SoundEngine::Event("SwordSwing", &object());
}

void Fencer::CloseHitWindow() { canHit = blade->emitting = false; }

void Fencer::checkHit() {
    for (const Strike::Target& one : Strike(blade->object().position(), reach)) {
        // A target that refuses the blow doesn't use it up: the search goes on with the next one.
        if (!one->ReceiveDamage({.poise = 0, .from = object().position(), .at = one.hit.point}))
            continue;
        // The trail stays on until the clip calls CloseHitWindow.
        canHit = false;  // one blow, one hit
        ++hits;
        return;
    }
}

void Fencer::Salute(SceneObject* whom) {
    constexpr float widestView = 30;  // degrees
    if (!whom || angleBetween(head->forward(), whom->position() - head->position()) > widestView)
        return;
    ++salutes;
    animator->setTrigger("salute");
}
