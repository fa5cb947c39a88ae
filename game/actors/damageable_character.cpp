/*
 * Turns a hit into all that a character shows of it: lost health, blood, a push, flashes, cracks
 * and finally death, with a ragdoll or by drowning. ReceiveDamage stores the damage type first,
 * because flash colours, death and corpse read it later; then it goes on to feelHit or
 * handleNoHealth and starts the flash. onStep runs the timers for invulnerability, cracks and
 * sinking, while onFrame plays the flash on swapped materials. A ragdoll takes over pose, hit and
 * burn before this object is destroyed.
 */
#include "game/actors/damageable_character.h"

#include "engine/animation/animator.h"
#include "engine/core/living.h"
#include "engine/physics/body.h"
#include "engine/render/particle_system.h"
#include "game/actors/burn_debuff.h"
#include "game/actors/corpses/enemy_drop.h"
#include "game/actors/corpses/ragdoll_clone.h"
#include "game/actors/corpses/ragdoll_control.h"
#include "game/actors/movement/character_knock_back.h"
#include "game/actors/movement/character_movement_control.h"
#include "game/ai/ai_brain.h"
#include "game/core/game_config.h"
#include "game/core/globals.h"
#include "game/core/scripts/shine.h"
#include "game/core/sound_engine.h"
#include "game/input_camera/rumble_shake.h"
#include "game/input_camera/screen_shake.h"
#include "game/rooms/game_room.h"
#include "game/ui/hud/ui_energy_bar.h"

COMPONENT(DamageableCharacter, Damageable,
          FIELDS(maxInvulTime, mesh, maxFlashes, flashColor, flashIntensity, electricScale,
                 crackAppearanceCurve, maxCrackTime, crackFluxPower, decayParticles, healthBar,
                 bloodVoumePrefab, bloodVolumeSpawnOffset, bloodVolumeScaleModifier,
                 characterDiameter, decativateOnDeath, deactivateObjectOnDeath, deathPrefab,
                 dropPrefab, ragDollPrefab, drownTween, drownDelay)
              CALLS(DieWithRagDoll, ResetCracks, SetCrackAmount, RemoveInvul))

namespace {

using RumbleCurve = RumbleShake::RumbleCurve;

constexpr float flashTime = 0.05f;

bool isFire(Damageable::DamageType type) {
    return type == Damageable::DamageType::Fire || type == Damageable::DamageType::FireDot;
}

}  // namespace

void DamageableCharacter::onStart() {
    // A second run would refill the health through Damageable::onStart.
    if (std::exchange(doneInit, true)) return;  // who forces a flash comes before it
    Damageable::onStart();
    if (auto* animator = object().get<Animator>()) animator->keepStateWhenOff = true;
    body = object().get<Body>();
    control = object().get<CharacterMovementControl>();
    knockBack = object().get<CharacterKnockBack>();
    shineScript = object().get<Shine>();
    deathFriction = chance().range(0.86f, 0.94f);
    setCrackAmount(0);
}

Vec3 DamageableCharacter::GetCentrePoint() const {
    return control ? control->GetCentrePoint() : Vec3(0);
}

// --- Hits

bool DamageableCharacter::ReceiveDamage(const Hit& hit) {
    constexpr float alwaysHurts = 0.5f;  // burns and the like don't wait
    constexpr float push = 12, pushTime = 0.2f;
    // Explosions have a timer of their own, so a blast can hurt right after a sword blow and the
    // other way round. Drowning heeds neither timer.
    const bool isInvul = hit.type == DamageType::Explosion ? IsInvulExp()
                         : hit.type == DamageType::Drown   ? false
                                                           : IsInvul();
    // While he is invulnerable, a burn of 0.5 gets through and a blow of 1 is refused.
    if (!finishedStartup || hit.damage <= 0 || (isInvul && hit.damage > alwaysHurts)) return false;
    SoundEngine::Switch("SwordCollision", soundHitType);
    currentDamageType = hit.type;
    // Light damage and drowning get this far even on the dead. They count as hits, but must not
    // kill him again.
    if (!IsAlive()) return true;

    const Vec3 dir = unit(flat(hit.at - hit.from));  // however high the blow came from
    // The sinking starts even if health is left, and updateDrown destroys him at its end.
    if (hit.type == DamageType::Drown) startDrown();
    applyHealthChange(-hit.damage);
    if (!IsAlive()) {
        handleNoHealth(hit.at, dir, hit.from);
    } else {
        feelHit(hit.at, dir, hit.type);
        // Force scales both speed and duration: 1 gives 12 for 0.2 seconds, 2 gives 24 for 0.4.
        if (knockBack)
            knockBack->ApplyExternalVelocity(dir * push * hit.force, pushTime * hit.force);
        if (hit.type != DamageType::FireDot) object().send("GetHit");
        // Only for survivors: the hurt sound, the loss of poise and the just-hit timer don't come
        // with a killing blow.
        Damageable::ReceiveDamage(hit);
    }
    flashFor(hit.type);
    return true;
}

void DamageableCharacter::feelHit(Vec3 hitPos, Vec3 dir, DamageType type) {
    // A burn tick must not set invulTimer, or burning would protect him from real blows.
    if (type == DamageType::FireDot) return;
    if (type != DamageType::Drown) {
        bleed(hitPos + dir * characterDiameter, dir, 0.8f);
        ScreenShake::ShakeXY(6, 6, 4, 0);
        rumble(0.2f, 0.1f, RumbleCurve::Fast);
    }
    (type == DamageType::Explosion ? explosionInvulTimer : invulTimer) = maxInvulTime;
}

void DamageableCharacter::bleed(Vec3 at, Vec3 dir, float scale) const {
    if (!bloodVoumePrefab || !GameConfig::ShowBlood()) return;
    const Ref<SceneObject> blood =
        spawn(bloodVoumePrefab, at + bloodVolumeSpawnOffset, lookAlong(-dir));
    blood->setLocalScale(Vec3(bloodVolumeScaleModifier * scale));
}

void DamageableCharacter::RemoveInvul() {
    constexpr float pause = 0.1f;
    // For 0.1 seconds after a removal further calls do nothing, so the invulnerability from a hit
    // in between holds.
    if (justRemovedInvul > 0) return;
    invulTimer = explosionInvulTimer = 0;
    justRemovedInvul = pause;
}

void DamageableCharacter::applyHealthChange(float value) {
    Damageable::applyHealthChange(value);
    // The bar gets whole numbers, rounded down: 2.5 shows as 2.
    if (healthBar) healthBar->SetValue(int(currentHealth));
    updateCracksPropBlock();
}

void DamageableCharacter::onStep() {
    Damageable::onStep();
    countDown(invulTimer, Clock::stepTime);
    countDown(explosionInvulTimer, Clock::stepTime);
    // A dead body slides to a halt. Each step keeps 86 to 94 percent of the level speed, so at 0.9
    // about a third is left after ten steps. The fall is left to gravity.
    if (!IsAlive() && body) {
        const Vec3 speed = body->velocity();
        body->setVelocity({speed.x * deathFriction, speed.y, speed.z * deathFriction});
    }
    updateCracks();
    updateDrown();
}

// --- Flashes

void DamageableCharacter::flashFor(DamageType type) {
    // Characters with a single flash would hardly show lightning, so they get five short ones for
    // it, and one long one for an explosion. Fire and poison have fixed counts for everybody.
    const bool once = maxFlashes == 1;
    if (isFire(type)) return flash(flashTime, 3);
    if (type == DamageType::Poison) return flash(flashTime, 5);
    if (once && type == DamageType::Lightning) return flash(flashTime, 5);
    if (once && type == DamageType::Explosion) return flash(0.2f, 1);
    flash(flashTime, maxFlashes);
}

void DamageableCharacter::ForceFlash(int count, DamageType type) {
    // Named with its class, so that only this start runs and not that of a derived class. The
    // later regular start then finds doneInit set and keeps the flash.
    DamageableCharacter::onStart();
    flash(flashTime, isFire(type) ? 3 : count);
}

void DamageableCharacter::flash(float time, int flashes) {
    // Set before the return below, so the cracks flare up even where maxFlashes is 0.
    crackTimer = maxCrackTime;
    if (flashes <= 0) return;
    // Must come before flashCount is set: it tells by the old count whether the meshes wear their
    // own materials or still those of a flash.
    initMeshes();
    doneOneFlash = flashState = false;
    flashCount = flashes;
    maxFlashTime = flashTimer = time;
    show(firstLook());
}

void DamageableCharacter::onFrame() {
    countDown(justRemovedInvul, Clock::frameTime());
    if (flashCount <= 0) {
        if (!IsAlive()) updateCorpse();
        return;
    }
    // The first frame is not counted, so even after a long frame the first look is seen.
    if (!std::exchange(doneOneFlash, true)) return;
    flashTimer -= Clock::frameTime();
    if (flashTimer > 0) return;
    show(nextLook());
    // Adding keeps the overshoot: a timer at -0.01 restarts at 0.04, and the rhythm does not
    // drift.
    flashTimer += maxFlashTime;
    flashState = !flashState;
    // With three flashes one sees firstLook and two of nextLook; the third is replaced at once by
    // the base materials.
    if (--flashCount == 0) resetFlash();
}

DamageableCharacter::FlashLook DamageableCharacter::firstLook() const {
    if (!Globals::instance) return {};
    const Globals& globals = *Globals::instance;
    if (isFire(currentDamageType)) return {globals.flashBurnColor0 * 2};
    // With a single flash lightning looks electric from the start. The others begin in a plain
    // colour and turn electric with nextLook.
    if (maxFlashes <= 1) {
        if (currentDamageType == DamageType::Lightning)
            return {globals.flashColor2 * 4, globals.flashLightningColor * 4, true};
        return {flashColor * flashIntensity};
    }
    if (currentDamageType == DamageType::Poison) return {globals.flashPoisonColor0 * 2};
    if (currentDamageType == DamageType::Lightning) return {globals.flashLightningColor * 2};
    return {globals.flashColor0 * 2 * flashIntensity};
}

DamageableCharacter::FlashLook DamageableCharacter::nextLook() const {
    constexpr float visible = 0.1f;
    if (!Globals::instance) return {};
    const Globals& globals = *Globals::instance;
    switch (currentDamageType) {
        case DamageType::Fire:
        case DamageType::FireDot:
            return {(flashState ? globals.flashBurnColor0 : globals.flashBurnColor1) * 2};
        case DamageType::Poison:
            return {(flashState ? globals.flashPoisonColor0 : globals.flashPoisonColor1) * 2};
        case DamageType::Lightning: {
            const Colour dark = globals.flashColor2 * 4, bright = globals.flashLightningColor * 4;
            return flashState ? FlashLook{bright, dark, true} : FlashLook{dark, bright, true};
        }
        default: break;
    }
    // An own colour with an alpha of 0.1 or less counts as not set, and the common one is used.
    const Colour own = flashColor.a > visible ? flashColor : globals.flashColor1;
    return {(flashState ? own : globals.flashColor2) * 2 * flashIntensity};
}

void DamageableCharacter::show(const FlashLook& look) {
    if (!Globals::instance || !GameConfig::CanFlashEnemies()) return;
    Material& worn = look.isElectric ? electricInstance : flashInstance;
    // Copied from the common material when first needed and then kept, so the colours set below
    // are his own.
    if (!worn)
        worn = (look.isElectric ? Globals::instance->electrocuteMaterial
                                : Globals::instance->whiteFlashMaterial)
                   .copy();
    if (!worn) return;
    if (look.isElectric) {
        worn.set("_Scale", electricScale);
        worn.set("_Color", look.colour);
        worn.set("_Color2", look.second);
    } else {
        worn.set("_EmissionColor", look.colour);
    }
    for (Drawable& drawable : living(mesh)) drawable.setMaterial(worn);
}

void DamageableCharacter::initMeshes() {
    if (flashCount > 0) return;  // he wears the flash
    // One entry for each mesh, empty ones included, since ResetMaterialMesh pairs the two lists by
    // index.
    baseMaterial.clear();
    for (const Ref<Drawable>& drawable : mesh)
        baseMaterial.push_back(drawable ? drawable->materials : MaterialList());
}

void DamageableCharacter::resetFlash() {
    ResetBaseMaterial();
    flashCount = 0;
    updateCracksPropBlock();
}

void DamageableCharacter::ResetBaseMaterial() {
    for (int i = 0; i < int(baseMaterial.size()); ++i) ResetMaterialMesh(i);
}

void DamageableCharacter::ResetMaterialMesh(int index) {
    const auto at = std::size_t(index);
    if (at < baseMaterial.size() && at < mesh.size() && mesh[at])
        mesh[at]->materials = baseMaterial[at];
}

// --- Cracks

void DamageableCharacter::setCrackAmount(float c) {
    constexpr float firstDecay = 0.2f, decayRate = 40;
    static const ValueName cracked = "_Cracked";
    const float shown = crackAppearanceCurve(c);
    if (shineScript) shineScript->SetCracked(shown);
    for (Drawable& drawable : living(mesh)) drawable.properties.set(cracked, shown);
    // The particles follow the plain amount, not the curve: 0.7 gives a rate of (0.7 - 0.2) * 40 =
    // 20. Up to 0.2 the rate stays as it was.
    if (decayParticles && c > firstDecay) decayParticles->rate = (c - firstDecay) * decayRate;
}

void DamageableCharacter::updateCracksPropBlock() { setCrackAmount(lostHealth()); }

void DamageableCharacter::ResetCracks() {
    // Makes sure that shineScript has been found before the cracks are cleared on it.
    DamageableCharacter::onStart();
    setCrackAmount(0);
}

void DamageableCharacter::updateCracks() {
    if (crackTimer <= 0) return;
    countDown(crackTimer, Clock::stepTime);
    // A flare on top of the lasting cracks: with lostHealth() at 0.5 and a crackFluxPower of 0.3
    // it sinks from nearly 0.8 back to 0.5. The division holds, as crackTimer is above 0 only when
    // set from a positive maxCrackTime.
    setCrackAmount(crackTimer / maxCrackTime * crackFluxPower + lostHealth());
}

// --- The end

void DamageableCharacter::handleNoHealth(Vec3 hitPos, Vec3 dir, Vec3 originPos) {
    constexpr float throwSpeed = 20, ragdollSpeed = 10, ragdollRise = 4;
    if (currentDamageType != DamageType::Drown && currentDamageType != DamageType::FireDot)
        bleed(hitPos + dir * characterDiameter, dir, 1.1f);
    spawn(deathPrefab, &object());
    spawn(dropPrefab, object().position());

    const Vec3 away = unit(flat(hitPos - originPos));
    // Before Die(), so that the drop is in place when "OnDeath" is sent.
    if (currentDamageType == DamageType::Drown) keepSoulOf(ragDollPrefab);
    // Also before Die(), which hands this velocity to becomeRagdollCorpse. The speed lies between
    // 20 and 26.
    if (body) body->setVelocity(away * throwSpeed * chance().range(1.0f, 1.3f));
    Die();
    // Last of the steps that need this object, because a spawned ragdoll ends with its
    // destruction.
    if (body) spawnRagDoll(away * ragdollSpeed + axis::up * ragdollRise);
    rumble(0.8f, 0.15f, RumbleCurve::Linear);
}

/// He leaves no corpse in the deep. The soul that it would let go is his own then.
void DamageableCharacter::keepSoulOf(const Ref<SceneObject>& corpse) {
    const auto* drop = corpse ? corpse->getInChildren<EnemyDrop>(true) : nullptr;
    if (!drop) return;
    auto* own = object().get<EnemyDrop>();
    // A drop that he already has is reused, and its prefab replaced by that of the corpse.
    if (!own) own = &object().add<EnemyDrop>();
    own->soulDropPrefab = drop->soulDropPrefab;
}

void DamageableCharacter::Die() {
    // Both handleNoHealth and DieWithRagDoll come here; shake, sounds and message happen once.
    if (std::exchange(calledDie, true)) return;
    if (body) becomeRagdollCorpse(body->velocity());
    // Fully cracked whatever his health, since DieWithRagDoll can end him with some left.
    setCrackAmount(1);
    ScreenShake::ShakeXY(15, 15, 8, 0);
    onDeathActions();
    if (playDefaultEnemyKillSound) SoundEngine::Event("EnemyKill", &object());
    if (!soundDeathType.empty()) SoundEngine::Event(soundDeathType, &object());
}

void DamageableCharacter::onDeathActions() {
    // Sent while the components in decativateOnDeath are still on.
    object().send("OnDeath");
    // Has to follow setCrackAmount(1) in Die(), which has just set the rate to 0.8 * 40 = 32.
    if (decayParticles) decayParticles->rate = 0;
    for (Component& one : living(decativateOnDeath)) one.setEnabled(false);
    if (body) body->useGravity = true;
    object().setLayer("Corpses");
    for (SceneObject& child : object().children()) child.setLayer("Corpses");
    if (deactivateObjectOnDeath) object().destroy();
}

void DamageableCharacter::DieWithRagDoll() {
    Die();
    // No blow to follow here, so the bones get just a slight push downwards.
    if (body) spawnRagDoll(-axis::up);
}

void DamageableCharacter::spawnRagDoll(Vec3 speed) {
    constexpr int maskSpin = 1000;
    if (!ragDollPrefab || currentDamageType == DamageType::Drown) return;
    const Ref<SceneObject> ragdoll = spawn(ragDollPrefab, object().position(), object().rotation());
    // Copies the pose while this object still exists.
    if (auto* clone = ragdoll->get<RagdollClone>()) clone->Generate(&object());
    for (Body* bone : ragdoll->getAllInChildren<Body>()) {
        // Each bone draws its own factor, so the corpse tumbles instead of flying stiffly: a speed
        // of 10 becomes 5 to 15.
        bone->setVelocity(speed * chance().range(0.5f, 1.5f));
        const auto spin = [] { return float(chance().range(-maskSpin, maskSpin)); };
        if (bone->object().name == "mask") bone->addTorque({spin(), spin(), spin()});
    }
    corpseTransform = ragdoll;
    if (SceneObject* contents = GameRoom::GetCurrentContents()) ragdoll->setParent(contents);
    // Before destroy(), because the burn hangs below this object and has to move to the corpse
    // first.
    handOver(*ragdoll);
    resetFlash();
    object().destroy();
}

/// The corpse shows the same hit and burns on.
void DamageableCharacter::handOver(SceneObject& ragdoll) {
    auto* corpse = ragdoll.get<RagdollControl>();
    // The corpse has only just been spawned, and GetBody() below finds nothing until Init() has
    // run.
    if (corpse) corpse->Init();
    const Vec3 here = object().position();
    if (auto* damageable = ragdoll.get<Damageable>()) {
        // Set by hand, since hits before its start would be refused and the corpse would not show
        // this one.
        damageable->finishedStartup = true;
        damageable->ReceiveDamage(
            {.poise = 0, .from = here, .type = currentDamageType, .force = 0});
    }
    auto* burn = object().getInChildren<BurnDebuff>();
    if (!burn) return;
    if (corpse && corpse->GetBody()) {
        burn->object().setParent(&corpse->GetBody()->object());
        burn->object().setLocalPosition(Vec3(0));
    }
    burn->EndBurn();
}

// --- Drowning

void DamageableCharacter::startDrown() {
    constexpr float drownTime = 8;
    // Further drowning hits don't start the eight seconds anew.
    if (drownTimer > 0) return;
    drownTimer = drownTime;
    // Kinematic, so that physics doesn't work against the positions set in updateDrown. With a
    // delay this waits until the sinking begins.
    if (drownDelay <= 0 && body) body->isKinematic = true;
    if (auto* brain = object().getInChildren<AI_Brain>()) brain->setEnabled(false);
    auto* animator = object().getInChildren<Animator>();
    if (!animator) return;
    using Kind = AnimatorParameter::Kind;
    // Cleared so that no parameter still set leads the animator out of "Drown" again.
    for (const AnimatorParameter& one : animator->parameters())
        if (one.kind == Kind::boolean || one.kind == Kind::trigger)
            animator->setBool(one.name, false);
    animator->play("Drown");
}

void DamageableCharacter::updateDrown() {
    constexpr float slowest = 1;
    if (drownTimer <= 0) return;
    // The delay is part of the eight seconds: after a delay of 2 he sinks for 6.
    if (drownDelay > 0) {
        countDown(drownDelay, Clock::stepTime);
    } else {
        // drownTween is the sinking speed and loses 1 a second down to 1: from 3 that takes two
        // seconds. A value set below 1 stays.
        if (drownTween > slowest) drownTween = std::max(slowest, drownTween - Clock::stepTime);
        if (body) body->isKinematic = true;
        object().setPosition(object().position() - axis::up * drownTween * Clock::stepTime);
    }
    if (countDown(drownTimer, Clock::stepTime)) object().destroy();
}
