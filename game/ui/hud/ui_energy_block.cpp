/*
 * Turns a block's charge, which changes at once, into a picture that follows over time. GainCharge
 * and UseCharge set the flag; each late frame fill moves fillTween towards it, glow works out the
 * light and the pulse, and draw writes the results to the image and its material. Blocks are
 * chained through previousBlock, so a row fills one after another.
 */
#include "game/ui/hud/ui_energy_block.h"

#include "engine/ui/image.h"

COMPONENT(UIEnergyBlock, Component, FIELDS(empty, fillTime, pulseScale))

void UIEnergyBlock::onStart() { need(*this, image); }

void UIEnergyBlock::onCreate() {
    image = object().getInChildren<Image>();
    // Each block needs a material of its own, as draw writes this block's fill and glow into it.
    if (image->material) image->material = image->material.copy();
}

void UIEnergyBlock::GainCharge() {
    charged = true;
    if (empty) empty->setOn(false);
    SetColor(color);
}

void UIEnergyBlock::UseCharge() {
    charged = false;
    if (empty) empty->setOn(true);
}

void UIEnergyBlock::SetColor(Colour colour) {
    color = colour;
    if (image) image->colour = colour;  // none yet while the display is off
}

void UIEnergyBlock::SetIsLast(bool last, bool oneHp) {
    // The bar calls this every step, so the reaction restarts only when the block becomes the
    // last; otherwise it would be held at 0.
    if (last && !isLast) reactionTween = 0;
    isLast = last;
    setPulse(oneHp);
}

void UIEnergyBlock::setPulse(bool pulse) {
    // Looks at the old state before it is overwritten: a new pulse starts from 0, a running one
    // goes on, and the call after its end clears what is left.
    if (!shouldPulse) pulseTimer = 0;
    shouldPulse = pulse;
}

void UIEnergyBlock::SetFullGlow(float value, float fadeTime) {
    glowValue = value;
    glowFadeTime = fadeTime;
}

void UIEnergyBlock::onLateFrame() {
    const float time = Clock::frameTime();
    fill(time);
    glow(time);
    draw();
}

void UIEnergyBlock::fill(float time) {
    constexpr float snapsToFull = 0.85f, flashTime = 0.3f;
    // A charged block also drains while the one before it isn't full. With a fillTime of 1 s,
    // emptying takes 0.5 s and filling about 0.85 s, after which it jumps to full with a flash.
    if (!charged || (previousBlock && !previousBlock->IsFull())) {
        fillTween = std::max(fillTween - 2 * time / fillTime, 0.0f);
        return;
    }
    if (fillTween == 1) return;
    fillTween += time / fillTime;
    if (fillTween < snapsToFull) return;
    fillTween = 1;
    SetFullGlow(1, flashTime);
}

void UIEnergyBlock::glow(float time) {
    constexpr float speed = 4, pulseTime = 0.5f;
    glowValue = std::max(glowValue - time / glowFadeTime, 0.0f);
    // Holds back the steady glow and the pulse for 1 / 4 = 0.25 s after the block has become the
    // last.
    if (reactionTween < 1) {
        reactionTween += speed * time;
        return;
    }
    lastTween = moveTowards(lastTween, isLast && fillTween == 1 ? 1 : 0, speed * time);
    if (!shouldPulse) return;
    pulseTimer -= time / pulseTime;
    // Falls from 1 to 0 in half a second and wraps, so -0.1 becomes 0.9. The block jumps to its
    // largest size and shrinks back twice a second.
    if (pulseTimer < 0) pulseTimer += 1;
}

void UIEnergyBlock::draw() {
    constexpr float lastGlow = 0.25f;
    constexpr float wide = 200, narrow = 2;  // how far the light of a filled block reaches
    object().setLocalScale(Vec3(1 + pulseScale * std::max(pulseTimer, 0.0f)));
    // Stays on after the charge is lost until the fill has run out, so the draining can be seen.
    image->setEnabled(charged || fillTween > 0);
    image->material.set("_PercentFill", fillTween);
    image->material.set("_OverallGlow", glowValue + lastTween * lastGlow);
    image->material.set("_MaxDistance", fillTween == 1 ? wide : narrow);
}
