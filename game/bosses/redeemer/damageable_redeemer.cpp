/*
 * Makes a list of surfaces blink after a hit by swapping their materials. GetHit starts the
 * blinking with a first look, onFrame times the following ones and takes each from nextLook, and
 * at the end the materials saved in onStart return. A new hit in the middle starts the count over.
 */
#include "game/bosses/redeemer/damageable_redeemer.h"

#include "engine/core/living.h"
#include "game/core/game_config.h"
#include "game/core/globals.h"

COMPONENT(DamageableRedeemer, Component,
          FIELDS(mesh, currentDamageType, flashColor, maxFlashes, flashIntensity) CALLS(GetHit))

using DamageType = Damageable::DamageType;

namespace {
const ValueName emission = "_EmissionColor";
}

void DamageableRedeemer::onStart() {
    // An empty list stands in for a missing surface, so that both vectors keep the same indexes.
    for (const Ref<Drawable>& one : mesh)
        baseMaterial.push_back(one ? one->materials : MaterialList());
}

bool DamageableRedeemer::burns() const {
    return currentDamageType == DamageType::Fire || currentDamageType == DamageType::FireDot;
}

void DamageableRedeemer::GetHit() { flash(0.05f, burns() ? 3 : maxFlashes); }

void DamageableRedeemer::flash(float time, int flashes) {
    if (!Globals::instance || !GameConfig::CanFlashEnemies()) return;
    const Globals& globals = *Globals::instance;
    // Copied once and then reused, so the colours set here don't alter the shared materials.
    if (!flashInstance) flashInstance = globals.whiteFlashMaterial.copy();
    if (!electricInstance) electricInstance = globals.electrocuteMaterial.copy();
    flashInstance.set(
        emission, maxFlashes < 2 ? flashColor * flashIntensity
                                 : (burns() ? globals.flashBurnColor0 : globals.flashColor0) * 2);
    for (Drawable& one : living(mesh)) one.setMaterial(flashInstance);
    flashState = doneOneFlash = false;
    flashTimer = maxFlashTime = time;
    flashCount = flashes;
}

void DamageableRedeemer::onFrame() {
    // The frame that finds the flag unset takes no time off, so the first look is seen for a frame
    // even when frames are long.
    if (flashCount <= 0 || !std::exchange(doneOneFlash, true)) return;
    flashTimer -= Clock::frameTime();
    if (flashTimer > 0) return;
    nextLook();
    // Added, not assigned, so an overrun shortens the next look: 0.01 too late leaves 0.04 of 0.05
    // seconds.
    flashTimer += maxFlashTime;
    flashState = !flashState;
    // The last look is replaced at once by the saved materials, so a count of 5 shows the first
    // look and four more.
    if (--flashCount > 0) return;
    for (std::size_t i = 0; i < mesh.size(); ++i)
        if (mesh[i]) mesh[i]->materials = baseMaterial[i];
}

void DamageableRedeemer::nextLook() {
    constexpr float visible = 0.1f;
    if (!Globals::instance) return;
    const Globals& globals = *Globals::instance;
    if (currentDamageType == DamageType::Lightning) {
        // flashState swaps the two colours from look to look. The first look after a hit is still
        // the plain flash.
        const Colour dark = globals.flashColor2 * 4, bright = globals.flashLightningColor * 4;
        electricInstance.set("_Color", flashState ? bright : dark);
        electricInstance.set("_Color2", flashState ? dark : bright);
        for (Drawable& one : living(mesh)) one.setMaterial(electricInstance);
    } else if (burns()) {
        flashInstance.set(emission,
                          (flashState ? globals.flashBurnColor0 : globals.flashBurnColor1) * 2);
    } else {
        const Colour own = flashColor.a > visible ? flashColor : globals.flashColor1;
        flashInstance.set(emission, (flashState ? own : globals.flashColor2) * 2 * flashIntensity);
    }
}
