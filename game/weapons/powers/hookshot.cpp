/*
 * Fires a hook, then moves the player to it or the hook back to him. Release() starts the flight
 * and pauses the player's input, and the hook reports its impact through Hit(), which chooses
 * between pull and recall. Steps watch the hook's range and the wish to strike, while late frames
 * move things and draw the chain. Flight, pull and recall all finish in endPull(), which gives the
 * input back. The hook's object outlives its arrow component, so the two are held separately.
 */
#include "game/weapons/powers/hookshot.h"

#include "engine/animation/animator.h"
#include "engine/render/line_renderer.h"
#include "game/actors/damageable.h"
#include "game/actors/movement/ice_controller.h"
#include "game/actors/player_global.h"
#include "game/core/sound_engine.h"
#include "game/input_camera/buttons.h"
#include "game/input_camera/rumble_shake.h"
#include "game/weapons/powers/hookshot_arrow.h"
#include "game/weapons/powers/hookshot_post.h"

COMPONENT(Hookshot, _ArrowPower, FIELDS(maxPullDistance, maxPullTime, state))

void Hookshot::onStart() {
    _ArrowPower::onStart();
    iceControl = PlayerGlobal::instance->object().get<IceController>();
    need(*this, chain, iceControl);
    chain->properties.set("_Color", color);
}

void Hookshot::CheckUpgrades() {
    wearColorOf("upgrade_hook");
    if (chain) chain->properties.set("_Color", color);
}

bool Hookshot::IsPullingPlayer() const {
    // True also while the hook flies out or back and the player stands still, but false in
    // slashPulling, although pull() still moves him then.
    return state != State::idle && state != State::slashPulling;
}

void Hookshot::heldStartAnimation() { holdPose("Arrow", 0); }

// --- The hook flies

void Hookshot::Release(Vec3 overrideDirection) {
    // A draw that was too short is cancelled. A charge of exactly 0 passes.
    if (charge > 0 && charge <= minChargeThreshHold) return Cancel();
    // Taken before the base's Release(), after which arrowInstance may no longer refer to the
    // hook.
    const Ref<HookshotArrow> hook =
        arrowInstance ? arrowInstance->object().get<HookshotArrow>() : nullptr;
    if (hook) animator->setBool("hookshot", true);
    _ArrowPower::Release(overrideDirection);
    if (!hook || !PlayerGlobal::instance) return;
    state = State::flying;
    hookArrow = hook;
    hookArrowObj = &hook->object();
    hook->SetMaster(this);
    startHookshotPos = PlayerGlobal::instance->object().position();
    PlayerGlobal::instance->PauseInput(*this);
    animator->clearTrigger("stop_arrow");
    animator->play("Hookshot");
}

void Hookshot::onStep() {
    constexpr float untilHurt = 0.1f;
    if (state == State::flying) followHook();
    if (state != State::pulling || !PlayerGlobal::instance) return;
    iceControl->SetIsHookShotting();
    // Renewed each step of the pull, so the protection ends shortly after it.
    PlayerGlobal::instance->SetInvul(untilHurt);
    slashOnTheWay();
}

void Hookshot::followHook() {
    constexpr float least = 0.01f;
    if (!hookArrow) return endPull();  // it is gone
    const float away = distance(object().position(), hookArrow->object().position());
    // The last value before the flight ends sets how long pull and recall take. At 10 of 20 units
    // it is 0.5, so a pull takes 0.6 * 0.5 = 0.3 seconds. The minimum keeps those divisions from
    // dividing by zero.
    distancePercent = std::max(away / maxPullDistance, least);
    if (away >= maxPullDistance) recallHook();
}

void Hookshot::recallHook() {
    logInfo("HOOK: Recall: ", state == State::pulling);
    if (hookArrow) hookArrow->Recall();
    SoundEngine::Event("HookShotReturn", &object());
    // During a recall this is the far end, where the hook turned back, not a place for the player.
    if (hookArrowObj) pullTarget = hookArrowObj->position();
    state = State::recalling;
    recallTween = 1;
}

void Hookshot::Hit(Vec3 p, bool canHook, Damageable* dmg) {
    // One hook can report several contacts; the first one moves the state on, and the rest are
    // dropped here.
    if (state != State::flying) return logInfo("Hook hit DUPLICATE");
    logInfo("HOOK HIT: ", canHook, " recallTween ", recallTween,
            " DamageTarget: ", dmg ? dmg->object().name : "NULL");
    if (!canHook) {
        SoundEngine::Event("HookShotHit", &object());
        return recallHook();
    }
    SoundEngine::Event("HookShotGrab", &object());
    if (hookArrow) hookArrow->Recall();
    startHookshotPos = PlayerGlobal::instance->object().position();
    // Kept at the player's own height, so the pull runs level unless a post adds an offset.
    pullTarget = {p.x, startHookshotPos.y, p.z};
    if (const auto* post = dmg ? dmg->object().get<HookshotPost>() : nullptr)
        pullTarget += post->offset;
    direction = unit(pullTarget - startHookshotPos);
    // One unit short: from 0 to a hook at 10, the target is 9.
    pullTarget -= direction;  // beside it
    trackTransform = dmg ? &dmg->object() : nullptr;
    if (trackTransform) {
        // Offsets from the target rather than fixed places, so that followTarget() can keep up if
        // it moves.
        pullTrackOffset = pullTarget - trackTransform->position();
        hookTrackOffset = p - trackTransform->position();
    }
    state = State::pulling;
    pullTween = 0;
    isSlashing = wantsSlash = false;
    rumble(0.5f, 0.1f);
}

// --- It pulls

void Hookshot::slashOnTheWay() {
    constexpr float reach = 5;  // before the end of the way: a blow needs a moment
    // A tap is remembered from anywhere on the way, and the blow comes once the player is within
    // reach of the end.
    wantsSlash |= Buttons::Tapped("Attack") || Buttons::Tapped("MouseSlash");
    const float left = distance(PlayerGlobal::instance->object().position(), pullTarget);
    if (isSlashing || !wantsSlash || left > reach) return;
    isSlashing = true;
    PlayerGlobal::instance->DashSlash(direction);
}

void Hookshot::onLateFrame() {
    _ArrowPower::onLateFrame();
    if (!PlayerGlobal::instance) return;
    if (state == State::pulling || state == State::slashPulling) {
        followTarget();
        pull();
    }
    if (state == State::recalling) recall();
    // Last, so the chain is drawn between the places that were set above.
    showChain();
}

void Hookshot::followTarget() {
    if (!trackTransform) return;
    const Vec3 now = trackTransform->position() + pullTrackOffset;
    // Follows the target sideways but keeps the height chosen when the hook struck.
    pullTarget = {now.x, pullTarget.y, now.z};
    if (hookArrowObj) hookArrowObj->setPosition(trackTransform->position() + hookTrackOffset);
}

void Hookshot::pull() {
    constexpr float slower = 1.5f, shareOfTheWay = 0.9f;
    constexpr float slashEnd = 0.7f, coyoteTime = 0.25f;
    PlayerGlobal& player = *PlayerGlobal::instance;
    const bool hasSlashed = state == State::slashPulling;
    // Blocks a new aim until NotHoldingAim() clears it, so a button still held doesn't start one
    // when the pull ends.
    alreadyAimingFlag = true;
    if (!isSlashing) holdPose("Hookshot_fly", 0);
    // After a slash the rest runs at two thirds of the rate: the last 30% then takes as long as
    // 45% would have.
    pullTween += Clock::frameTime() / (maxPullTime * distancePercent * (hasSlashed ? slower : 1));
    pullTween = std::min(pullTween, 1.0f);
    // A full tween covers 90% of the way: with the target 9 units off, the player stops at 8.1.
    player.object().setPosition(blend(startHookshotPos, pullTarget, pullTween * shareOfTheWay));
    player.SetVelocity(Vec3(0));
    player.SetForward(-direction);
    if (pullTween >= 1) return endPull();
    // With a slash under way, the hook is let go once, after 70% of the pull; the player finishes
    // the way without it.
    if (!isSlashing || hasSlashed || pullTween <= slashEnd) return;
    letGoOfHook();
    player.SetCoyoteTime(coyoteTime);
    state = State::slashPulling;
}

void Hookshot::recall() {
    constexpr float faster = 0.5f;
    // Twice as fast as a pull over the same distance: 0.15 seconds for 10 of 20 units.
    recallTween -= Clock::frameTime() / (faster * maxPullTime * distancePercent);
    if (recallTween <= 0) return endPull();
    if (hookArrowObj)
        hookArrowObj->setPosition(blend(startHookshotPos + axis::up, pullTarget, recallTween));
}

void Hookshot::letGoOfHook() {
    if (hookArrowObj) hookArrowObj->destroy();
    hookArrowObj = nullptr;
    SoundEngine::Event("HookShotEnd", &object());
}

void Hookshot::endPull() {
    logInfo("Hookshot - end pull");
    if (PlayerGlobal::instance) PlayerGlobal::instance->UnPauseInput(*this);
    // In slashPulling the hook has been let go already, and a second call would repeat its sound.
    if (state != State::slashPulling) letGoOfHook();
    state = State::idle;
    trackTransform = nullptr;
    relaxPose();
    StopAim();
}

void Hookshot::showChain() {
    const bool isOut = hookArrowObj && IsPullingPlayer();
    chain->setEnabled(isOut);
    if (!isOut) return;
    const Vec3 hand = leftHandTransform->position();
    chain->points = {hand, hookArrowObj->position()};
}

void Hookshot::onDestroy() {
    _ArrowPower::onDestroy();
    // The hook's object is destroyed here as well, so it doesn't stay behind when the power goes
    // during a flight or pull.
    if (hookArrowObj) hookArrowObj->destroy();
    if (animator) animator->setBool("hookshot", false);
}
