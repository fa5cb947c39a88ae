/*
 * Decides what a hit does to the player: whether it is ignored, costs health, knocks him over or
 * kills him. ReceiveDamage() filters it by his state and enchantments, lets the base class take
 * the health, then shows the hit and may call fallOver(). From there injured and injuredTimer
 * rule: onStep() counts the time down and ends it through getUp(), by itself or with a roll. Input
 * is paused in fallOver() and released in getUp() under the same key, so the two belong together.
 */
#include "game/actors/player/damageable_player.h"

#include "engine/animation/animator.h"
#include "game/actors/movement/character_knock_back.h"
#include "game/actors/player/dash_power.h"
#include "game/actors/player/player_input_control.h"
#include "game/actors/player_global.h"
#include "game/core/game_save.h"
#include "game/core/sound_engine.h"
#include "game/input_camera/buttons.h"
#include "game/input_camera/camera/fov_zoom.h"
#include "game/input_camera/gamepad_light_color_control.h"
#include "game/input_camera/picture/vignette_control.h"
#include "game/input_camera/rumble_shake.h"
#include "game/input_camera/screen_shake.h"
#include "game/input_camera/swap_control_scheme.h"
#include "game/ui/hud/ui_energy_bar.h"
#include "game/weapons/enchants/enchant_controller.h"
#include "game/weapons/melee/weapon_control.h"
#include "game/weapons/powers/weapon_offhand_control.h"

COMPONENT(DamageablePlayer, DamageableCharacter, FIELDS(stunTime, poisonCurve) CALLS(OnDeath))

namespace {

void showTouchControls(bool on) {
    if (SwapControlScheme::instance) SwapControlScheme::instance->SetTouchCameraActive(on);
}

}  // namespace

void DamageablePlayer::onStart() {
    DamageableCharacter::onStart();
    need(*this, anim, dash, knockBack, weaponControl, weaponOffhandControl);
    inputControl = object().get<PlayerInputControl>();
    showTouchControls(true);
}

// --- Hits

/// A fall counts once for all that hurts in the two seconds before it, unless that was a fall, too.
bool DamageablePlayer::hurtsNow(DamageType type) {
    // Needs the instance to exist, which ReceiveDamage() has tested before it calls this.
    const PlayerGlobal& player = *PlayerGlobal::instance;
    const bool isFall = type == DamageType::Hole || type == DamageType::Drown;
    return !isFall || !player.DidJustTakeDamage() || player.DidJustTakeDamageHole();
}

// Returns false when the hit is ignored because of what the player is doing, or because there is
// no PlayerGlobal. An invulnerable or dead player still returns true, though nothing happens to
// him.
bool DamageablePlayer::ReceiveDamage(const Hit& hit) {
    if (!PlayerGlobal::instance) return false;
    PlayerGlobal& player = *PlayerGlobal::instance;
    const bool isFall = hit.type == DamageType::Hole || hit.type == DamageType::Drown;
    // Who talks, is shown something or has been seized can't get out of the way.
    const bool isBusy =
        player.IsInputPausedCutscene() || player.IsInputPausedTalk() || player.IsSeized();
    // Falls pass even here: a pit or deep water must work on him during a talk, too.
    if ((isBusy || player.DidJustRespawn()) && !isFall) return false;
    // Drowning goes through invulnerability, and so through god mode; falling into a hole doesn't.
    if ((hit.type != DamageType::Drown && IsInvul()) || !IsAlive()) return true;

    const EnchantController* enchants = EnchantController::instance.get();
    const bool canFall = !enchants || enchants->CanGetKnockedOver(hit.type);
    const bool isHarmed = !enchants || !enchants->ImmuneTo(hit.type);
    // hurtsNow() must see the times of earlier hits, so this stands before the calls that note the
    // present one. The base class also has to take the health before IsAlive() is asked below.
    if (isHarmed && hurtsNow(hit.type))
        DamageableCharacter::ReceiveDamage(
            {.poise = hit.poise, .from = hit.from, .at = hit.at, .type = hit.type});
    // Noted even if the fall cost nothing, so that the next one isn't excused by an earlier hurt.
    if (isFall) player.SetJustTookDamageHole();
    if (isHarmed || canFall) showHit(hit.type);

    if (!IsAlive()) {  // the dead fall, whatever they wear
        if (hit.type != DamageType::Drown) fallOver(hit.from, 1, true);
    } else if (!canFall) {
        // Kept on his feet by an enchantment, he gets the same protected time as one who falls,
        // but keeps his input.
        SetInvul(stunTime);
    } else if (hit.type == DamageType::Standard || hit.type == DamageType::Lightning ||
               hit.type == DamageType::Explosion || hit.type == DamageType::Projectile ||
               hit.type == DamageType::Laser) {
        fallOver(hit.from, 1, false);
        PlayerGlobal::did(PlayerDeed::fell);
    }
    // Reached even by a hit that he is immune to, so that one interrupts his attack as well.
    stopActing();
    return true;
}

/// Nothing wakes the dead: neither a heart that falls on him nor what his last arrow earns.
void DamageablePlayer::applyHealthChange(float value) {
    if (IsAlive()) DamageableCharacter::applyHealthChange(value);
}

void DamageablePlayer::showHit(DamageType type) {
    feelHit();
    // Drowning has a sound of its own in startDrown().
    if (type != DamageType::Drown && type != DamageType::Hole)
        SoundEngine::Event("PlayerTakeDamage");
    if (GamepadLightColorControl::instance) GamepadLightColorControl::instance->GetHit();
    // Stun() calls feelHit() alone and so doesn't note a hurt.
    PlayerGlobal::instance->SetJustTookDamage();
}

void DamageablePlayer::feelHit() {
    PlayerGlobal::did(PlayerDeed::gotHit);
    if (VignetteControl::instance) VignetteControl::instance->DamageFlash(0.1f);
    FovZoom::instance->ZoomTemp(0.15f, 0.1f);
}

void DamageablePlayer::stopActing() {
    weaponControl->ClearBuffers();
    weaponControl->Cancel();
    weaponOffhandControl->Cancel();
}

void DamageablePlayer::Stun(Vec3 originPos) {
    feelHit();
    SoundEngine::Event("PlayerTakeDamage");
    fallOver(originPos, 1, false);
    stopActing();
}

void DamageablePlayer::GetSmacked(Vec3 originPos) {
    // Milder than Stun(): no flash, zoom or sound, and his weapons aren't cancelled.
    PlayerGlobal::did(PlayerDeed::gotHit);
    fallOver(originPos, 1, false);
}

// --- Down and up again

void DamageablePlayer::fallOver(Vec3 originPos, float force, bool dead) {
    constexpr float push = 12, pushTime = 0.2f;
    if (!PlayerGlobal::instance) return;
    const Vec3 way = unit(object().position() - originPos);
    // A roll tapped just before the blow would otherwise start while he is down.
    dash->ClearBuffer();
    // onStep() returns early for the dead, so it doesn't release this pause for them.
    PlayerGlobal::instance->PauseInput(*this);
    injured = true;
    playedRecover = false;
    injuredTimer = stunTime;
    // Clears what earlier actions left set, so it must come before "gethit" and "dead", which it
    // would wipe out as well.
    for (const AnimatorParameter& one : anim->parameters())
        if (one.kind == AnimatorParameter::Kind::boolean ||
            one.kind == AnimatorParameter::Kind::trigger)
            anim->setBool(one.name, false);
    anim->setTrigger("gethit");
    if (dead) anim->setBool("dead", true);
    if (dead) weaponControl->DropWeapon(way * push);
    PlayerGlobal::instance->SetRotation(lookAlong(flat(way)));
    // FacesBlow() compares with this exactly, so any change of the last input ends the match.
    towardsBlow = PlayerGlobal::instance->GetLastInput();
    SetInvul(stunTime);
    // Force scales both speed and time: 1 pushes with 12 for 0.2 seconds, 2 would push with 24 for
    // 0.4.
    knockBack->ApplyExternalVelocity(unit(flat(way)) * push * force, pushTime * force);
    rumble(0.8f, 0.8f, RumbleShake::RumbleCurve::Slow);
}

void DamageablePlayer::onStep() {
    constexpr float rollOutTime = 0.3f, recoverTime = 1;
    DamageableCharacter::onStep();
    // Renewed in each step, so up to a second of protection remains after god mode is switched
    // off.
    if (godmode) SetInvul(1);
    if (!IsAlive() || !injured) return;
    // With a stunTime of 1, he can roll out once 0.7 seconds have passed.
    if (injuredTimer <= rollOutTime && Buttons::Tapped("Dodge") && PlayerGlobal::instance) {
        getUp();
        if (dash->IsDashing()) return;  // his clip had let him go already
        // fallOver() turned him along the push, so his forward is the way out.
        PlayerGlobal::instance->SetLastInput(object().forward());  // away from the blow
        PlayerGlobal::instance->ForceRoll();
        return;
    }
    const bool isOver = countDown(injuredTimer, Clock::stepTime);
    // Fires once for each fall: a second before the end with a stunTime of 2, right in the first
    // step with 1.
    if (injuredTimer <= recoverTime && !std::exchange(playedRecover, true))
        anim->setTrigger("recover");
    if (isOver) getUp();
}

bool DamageablePlayer::FacesBlow() const {
    // The instance is used only while injured, which fallOver() sets only if there is one.
    return injured && PlayerGlobal::instance->GetLastInput() == towardsBlow;
}

void DamageablePlayer::getUp() {
    injured = false;
    if (PlayerGlobal::instance) PlayerGlobal::instance->UnPauseInput(*this);
}

void DamageablePlayer::onFrame() {
    DamageableCharacter::onFrame();
    if (VignetteControl::instance) VignetteControl::instance->SetPlayerHP(int(currentHealth));
}

// --- The end

void DamageablePlayer::Die() {  // instead of DamageableCharacter's: no ragdoll
    logInfo("DIE");
    ScreenShake::ShakeXY(15, 15, 8, 0);
    onDeathActions();
    showTouchControls(false);
    GameSave::SaveGameState();
}

void DamageablePlayer::OnDeath() { SoundEngine::Event("PlayerDeath", &object()); }

void DamageablePlayer::startDrown() {  // instead of DamageableCharacter's: PlayerGlobal does it
    SoundEngine::Event("PlayerDrown", &object());
    PlayerGlobal::did(PlayerDeed::drowned);
    rumble(0.4f, 1, RumbleShake::RumbleCurve::Slow);
}

// --- Poison, health, cheats

void DamageablePlayer::updatePoison() {
    constexpr float brighter = 1.5f, intensity = 0.5f, smoothness = 0.6f;
    if (poisonFrame) {
        // The effects grow with the stack: 2 gives a shake of 7 and a zoom of 0.2.
        ScreenShake::Shake(poisonStack * 3 + 1, 4, 0);
        FovZoom::instance->Zoom(poisonStack * 0.1f, 1);
        if (VignetteControl::instance)
            VignetteControl::instance->LerpTo(poisonVignetteShift * brighter, intensity, smoothness,
                                              poisonCurve(poisonStack));
    }
    DamageableCharacter::updatePoison();
}

void DamageablePlayer::SetMaxHP(float mh) {
    maxHealth = mh;
    // Lowered first: with 5 health and a new maximum of 4 he has 4 before the healing starts.
    currentHealth = std::min(currentHealth, maxHealth);
    HealToFull();
}

void DamageablePlayer::SetHealthBonus(int newHp) {
    UIEnergyBar* bar = UIHealthEnergyBar::instance.get();
    // The bar works out the new maximum, so without one the bonus changes nothing.
    if (!bar) return;
    bar->SetHealthBonus(newHp);
    bar->SetValue(int(currentHealth));
    // Read after the bar has taken the bonus; this also heals him fully.
    SetMaxHP(float(bar->maxHealth));
}

void DamageablePlayer::SetGodMode(bool value) {
    // Takes effect in the next onStep(), which grants the invulnerability.
    godmode = value;
    logInfo("<color=green>SET GOD MODE: </color>", godmode);
}

void DamageablePlayer::ToggleGodMode() {
    godmode = !godmode;
    logInfo("<color=green>TOGGLE GOD MODE: </color>", godmode);
}
