/*
 * Draws, aims and fires a power, and moves the bow, the pose and the camera along with it. Init
 * finds the parts; then the holder calls Held or Aiming step by step, and Release, Cancel or
 * StopAim to finish. The frame methods turn the state that those leave into what is seen. What
 * ties them together is charge: above 0 a draw is under way, so Release has something to end and
 * onFrame shows the draw instead of the aim.
 */
#include "game/weapons/powers/arrow_power.h"

#include "engine/animation/animator.h"
#include "engine/render/mesh_renderer.h"
#include "game/actors/movement/character_movement_control.h"
#include "game/core/game_save.h"
#include "game/core/sound_engine.h"
#include "game/core/spawn_part.h"
#include "game/input_camera/camera/camera_movement_control.h"
#include "game/input_camera/camera/fov_zoom.h"
#include "game/input_camera/camera/player_camera_focus.h"
#include "game/weapons/enchants/enchant_controller.h"
#include "game/weapons/inventory.h"
#include "game/weapons/powers/arrow_bullet.h"
#include "game/weapons/powers/ui_arrow_charge_bar.h"
#include "game/weapons/weapon_switcher.h"

COMPONENT(_ArrowPower, Component,
          FIELDS(arrowPrefab, timeForFullCharge, timeForSecondaryCharge, requiredCharge,
                 maxAmmoCharges, halfCharges, minChargeThreshHold, drawLength, chargeTimeModifier,
                 playerOwned, cameraShake, showBowMesh, releaseSoundId, chargeSoundId,
                 fullChargeSoundId, animationName, color, upgradedColor))

namespace {

constexpr float aimTime = 0.3f;      // seconds until the bow is there
constexpr float cameraDistance = 8;  // how far ahead the camera looks
constexpr float looseTime = 0.35f;   // seconds for which the pose of the shot is left alone
constexpr float aimingTrack = 6, usualTrack = 8;  // how fast the camera follows

}  // namespace

// --- In his hand

void _ArrowPower::Init(SceneObject& playerRoot, const Curve& curve, PlayerCameraFocus* camFocus,
                       SceneObject* leftHandBone) {
    // This can change the colour through wearColorOf while mesh is still unset, which only stores
    // it. SetColor further down puts it on the bow once the mesh is found.
    CheckUpgrades();
    cameraCurve = curve;
    focus = camFocus;
    leftHandTransform = leftHandBone;
    moveControl = playerRoot.get<CharacterMovementControl>();
    animator = playerRoot.getInChildren<Animator>();
    mesh = object().getInChildren<MeshRenderer>();
    SetColor(color);
    setBow(0, 1);
    hideMesh();
}

void _ArrowPower::onStart() {
    constexpr int mostFound = 2;
    // What the player has found must be added before CreateBar reads the maximum. A count of 3 is
    // cut to 2, so a pool of 4 becomes 6.
    maxAmmoCharges +=
        std::clamp(GameSave::GetSaveData()->GetCountKey("extra_arrow_charges"), 0, mostFound);
    if (playerOwned && UIArrowChargeBar::instance)
        UIArrowChargeBar::instance->CreateBar(maxAmmoCharges, float(requiredCharge), halfCharges);
}

void _ArrowPower::CheckUpgrades() {
    if (!playerOwned || !Inventory::instance) return;
    if (Inventory::instance->GetItemCount("upgrade_arrow") > 0) arrowIsUpgraded = true;
}

bool _ArrowPower::isArrowUpgraded() const {
    return playerOwned && shootsArrows() && WeaponSwitcher::instance &&
           WeaponSwitcher::instance->IsUpgraded("arrows");
}

void _ArrowPower::SetColor(Colour c) {
    color = c;
    if (mesh) mesh->properties.set("_Color", c);
}

void _ArrowPower::wearColorOf(std::string_view upgrade) {
    if (playerOwned && Inventory::instance && Inventory::instance->GetItemCount(upgrade) > 0)
        SetColor(upgradedColor);
}

// --- The draw

float _ArrowPower::drawTime(float seconds) const {
    // Somebody other than the player draws by the modifier alone; enchantments and dexterity are
    // left out.
    if (!playerOwned) return seconds * chargeTimeModifier;
    if (EnchantController::instance)
        seconds = EnchantController::instance->ArrowChargeTime(seconds);
    return seconds * chargeTimeModifier * Inventory::GetDexterityModifier();
}

void _ArrowPower::Held() {
    constexpr float upgradedTime = 0.75f;
    // After a draw in vain noAmmo blocks further steps until StopAim or NotCharging clears it, so
    // holding on doesn't start another draw.
    if (noAmmo || holdCooldown > 0) return;
    trackLerpSpeed(aimingTrack);
    const UIArrowChargeBar* pool = UIArrowChargeBar::instance.get();
    // Without a bar there is no pool to spend from, which counts as an empty one.
    if (!pool || pool->currentCharge < float(requiredCharge)) return drawInVain();

    // True on the first step of a draw only, as the next line lifts charge above 0. So each draw
    // makes one projectile.
    if (charge <= 0) spawnArrow();
    // With a full draw of 1 second and no other modifiers, an upgraded bow takes 0.75 seconds: a
    // step of 0.03 adds 0.04.
    charge += Clock::stepTime / drawTime(timeForFullCharge * (arrowIsUpgraded ? upgradedTime : 1));
    // A full draw is set back to 1 and passes it again on the next step. So this branch runs on
    // every step that it is held, which lets the second stage count up, and FullyCharged is called
    // again each time.
    if (charge > 1) {
        charge = 1;
        if (arrowInstance) arrowInstance->FullyCharged(fullChargeSoundId);
        if (arrowIsUpgraded) updateSecondaryCharge();
    } else if (arrowInstance && charge > minChargeThreshHold) {
        arrowInstance->MinCharged();
    }
    if (arrowInstance) arrowInstance->SetPowerCharge(charge);
    setBow(1, getGlowAmount(charge));
}

/// The bow falls back, and stays so until he lets go.
void _ArrowPower::drawInVain() {
    constexpr float faster = 5, emptyCharge = 0.4f;
    // Five times the usual speed: a draw of 1 second gets to 0.4 in 0.08 seconds. No projectile is
    // made, but charge is above 0, so the pose shows and Release still ends the draw.
    charge += faster * Clock::stepTime / drawTime(timeForFullCharge);
    if (charge <= emptyCharge) return;
    charge = emptyCharge;
    trackLerpSpeed(usualTrack);
    noAmmo = true;
    // The sound comes once; Release clears the flag, even when nothing is drawn.
    if (!std::exchange(noAmmoAlertCooldown, true)) SoundEngine::Event("NoCharge", &object());
}

void _ArrowPower::updateSecondaryCharge() {
    constexpr float upgradedTime = 0.75f;
    secondaryCharge += Clock::stepTime / drawTime(timeForSecondaryCharge * upgradedTime);
    if (secondaryCharge < 1) return;
    secondaryCharge = 1;
    // The exchange lets this through once for each arrow, though secondaryCharge stays at 1 while
    // the bow is held. spawnArrow clears the flag for the next.
    if (!std::exchange(maxSecondaryCharge, true) && arrowInstance)
        arrowInstance->FullySecondaryCharged("ArrowFullyCharged_Upgrade");
}

float _ArrowPower::getGlowAmount(float value) const {
    // The glow doesn't rise steadily. With a threshold of 0.2, a charge of 0.1 gives 1, 0.5 gives
    // 4, and a full draw drops back to 2.
    return value >= 1 ? 2 : value >= minChargeThreshHold ? 4 : 1;
}

ArrowBullet* _ArrowPower::makeArrow() {
    const Vec3 hand = leftHandTransform ? leftHandTransform->position() : object().position();
    ArrowBullet* arrow = spawnPart<ArrowBullet>(arrowPrefab, hand, object().rotation(), &object());
    if (!arrow) logError("A power's arrowPrefab has no ArrowBullet: ", path());
    return arrow;
}

void _ArrowPower::spawnArrow() {
    SoundEngine::Event(chargeSoundId, &object());
    arrowInstance = makeArrow();
    if (arrowInstance) arrowInstance->SetColor(color);
    // endDraw leaves the second stage as it was, so it has to start anew here, or a fresh arrow
    // would begin with the last one's.
    secondaryCharge = 0;
    maxSecondaryCharge = false;
    // Asked again for each arrow, so an upgrade gained meanwhile counts from the next draw on.
    // Nothing here takes it away again.
    if (isArrowUpgraded()) arrowIsUpgraded = true;
}

void _ArrowPower::lockArrowToHand() {
    constexpr float above = 0.1f;
    // Forward points away from the target, so adding it pulls the arrow back: half a draw with a
    // drawLength of 1 puts it 0.5 behind the hand.
    if (arrowInstance && leftHandTransform)
        arrowInstance->object().setPosition(leftHandTransform->position() +
                                            object().forward() * charge * drawLength +
                                            axis::up * above);
}

// --- The shot

Vec3 _ArrowPower::aim() const {
    return moveControl ? unit(moveControl->GetLastInput()) : -object().forward();
}

void _ArrowPower::Release() { Release(aim()); }

void _ArrowPower::Release(Vec3 overrideDirection) {
    noAmmoAlertCooldown = false;
    if (charge <= 0) return;
    SoundEngine::Event("ArrowChargeEnd", &object());
    // A zero direction, as when there is no input to aim by, becomes the way that the power faces.
    direction = overrideDirection == Vec3(0) ? -object().forward() : overrideDirection;
    // The shot must come before endDraw, which sets charge to 0: shootArrow would then take it for
    // too weak and destroy the arrow.
    shootArrow();
    endDraw();
    looseTimer = looseTime;
}

void _ArrowPower::shootArrow() {
    // The arrow leaves the hand first, so lockArrowToHand can't pull it back in flight and a later
    // Cancel can't destroy it.
    const Ref<ArrowBullet> arrow = std::exchange(arrowInstance, nullptr);
    if (!arrow) return;
    // Too weak a draw loses the projectile but costs no charge, as useCharge comes after this.
    if (charge < minChargeThreshHold) return arrow->object().destroy();
    SoundEngine::Event(maxSecondaryCharge ? "ArrowRelease_Upgrade" : releaseSoundId, &object());
    // It was made as a child of the power and would otherwise go on moving with it.
    arrow->object().setParent(nullptr);
    arrow->Shoot(direction, 1);
    useCharge();
    track(*arrow);
}

void _ArrowPower::useCharge() {
    if (playerOwned && UIArrowChargeBar::instance)
        UIArrowChargeBar::instance->LoseCharge(requiredCharge);
}

void _ArrowPower::Cancel() {
    if (arrowInstance) {
        arrowInstance->object().destroy();
        arrowInstance = nullptr;
        SoundEngine::Event("ArrowChargeEnd", &object());
    }
    endDraw();
}

void _ArrowPower::endDraw() {
    charge = 0;
    isAiming = false;
    trackLerpSpeed(usualTrack);
    relaxPose();
    if (focus) focus->Reset();
}

// --- The aim

void _ArrowPower::Aiming() {
    if (!CanAim()) return;
    isAiming = true;
    showMesh();
    // Time aimed doubles as how much of the bow is there: after 0.15 of 0.3 seconds, half of it.
    aimCharge = std::min(aimCharge + Clock::stepTime, aimTime);
    setBow(aimCharge / aimTime, getGlowAmount(0));
    leanCamera(cameraCurve(aimCharge), cameraDistance);
}

void _ArrowPower::StopAim() {
    constexpr float faster = 4;
    noAmmo = false;
    // StopAim may be called step after step: pose and camera are let go on the first call, while
    // the bow fades over the following ones, in 0.075 seconds from full.
    if (std::exchange(isAiming, false)) {
        relaxPose();
        if (focus) focus->Reset();
    }
    if (aimCharge <= 0) return;
    aimCharge = std::max(aimCharge - faster * Clock::stepTime, 0.0f);
    setBow(aimCharge / aimTime, getGlowAmount(0));
}

void _ArrowPower::leanCamera(float lean, float distance) {
    if (focus) focus->MoveTo(aim(), lean, distance);
}

void _ArrowPower::trackLerpSpeed(float speed) {
    if (cameraShake && CameraMovementControl::instance)
        CameraMovementControl::instance->trackLerpSpeed = speed;
}

void _ArrowPower::track(ArrowBullet& shot) {
    constexpr float pull = 0.6f;
    trackArrow = &shot;
    trackArrowPos = shot.object().position();
    // At a fade of 4 a second, 0.6 lasts 0.15 seconds; at 15 units a second the picture follows by
    // about 2.25 units at most.
    trackTween = pull;
    trackReach = 0;
}

// --- What is seen of it

void _ArrowPower::onFrame() {
    const float frame = Clock::frameTime();
    countDown(holdCooldown, frame);
    countDown(looseTimer, frame);
    followShot();
    // A draw goes before the aim, and the bow is hidden only once neither is left, so it stays
    // visible while StopAim fades it.
    if (charge > 0) {
        showMesh();
        zoomIn();
        heldChargeAnimation();
    } else {
        if (isAiming && holdCooldown <= 0 && looseTimer <= 0) heldStartAnimation();
        if (aimCharge <= 0) hideMesh();
    }
}

void _ArrowPower::onLateFrame() {
    if (mesh && leftHandTransform) mesh->object().setPosition(leftHandTransform->position());
    lockArrowToHand();
}

void _ArrowPower::zoomIn() {
    constexpr float zoomSpeed = 10, farther = 4, narrower = 0.05f, untilWide = 0.1f;
    const bool isSecondStage = charge >= 1 && secondaryCharge >= 1;
    secondZoom = isSecondStage ? std::min(secondZoom + zoomSpeed * Clock::frameTime(), 1.0f) : 0;
    // Goes on from where Aiming left the camera: at charge 0 this is aimCharge itself, so nothing
    // jumps. Aimed for 0.3 and half drawn gives 0.65, a full draw 1.
    const float lean = aimCharge + charge * (1 - aimCharge);
    leanCamera(cameraCurve(lean), cameraDistance + (arrowIsUpgraded ? farther * secondZoom : 0));
    if (!arrowIsUpgraded || !focus || !FovZoom::instance) return;
    FovZoom::instance->ResetZoom();
    FovZoom::instance->ZoomTemp(secondZoom * narrower, untilWide);
}

void _ArrowPower::followShot() {
    constexpr float fade = 4;   // a second
    constexpr float pace = 15;  // units a second: an arrow is so fast that the picture would jump
    if (trackTween <= 0) return;
    // When the arrow is gone, its last known place serves until the pull has faded.
    if (trackArrow) trackArrowPos = trackArrow->object().position();
    if (CameraMovementControl* rig =
            cameraShake ? CameraMovementControl::instance.get() : nullptr) {
        // Aiming has moved the picture ahead of him already: the shot pulls once it is farther still.
        const Vec3 main = rig->GetMainFocusPoint();
        // Only the distance along the shot counts, and an arrow still behind the focus gives 0, so
        // the picture isn't drawn backwards. With the focus 3 ahead, an arrow at 5 gives 2.
        const float ahead = std::max(dot(trackArrowPos - main, direction), 0.0f);
        trackReach = std::min(trackReach + pace * Clock::frameTime(), ahead);
        rig->SetAdditiveFocusPoint(main + trackReach * direction, trackTween);
    }
    trackTween -= fade * Clock::frameTime();
}

void _ArrowPower::heldStartAnimation() { holdPose(animationName, 0); }

void _ArrowPower::heldChargeAnimation() { holdPose(animationName, noAmmo ? 0 : charge); }

void _ArrowPower::holdPose(std::string_view state, float time) {
    constexpr float blendTime = 0.08f;
    if (!animator) return;
    // A trigger still pending from relaxPose could end the pose that is about to be held.
    animator->clearTrigger("stop_arrow");
    // Once the state plays, its time is set directly, so the pose follows the charge instead of
    // running on by itself.
    if (animator->isPlaying(state))
        animator->playAt(state, time);
    else
        animator->crossFade(state, blendTime, Animator::anyLayer, time);
}

void _ArrowPower::relaxPose() {
    if (animator) animator->setTrigger("stop_arrow");
}

void _ArrowPower::setBow(float share, float glow) {
    static const ValueName dissolveName = "_DissolveAmount", glowName = "_Glow";
    if (!mesh) return;
    // Dissolving is the opposite of being there: a share of 1 gives 0, the whole bow.
    mesh->properties.set(dissolveName, 1 - share);
    mesh->properties.set(glowName, glow);
}

void _ArrowPower::hideMesh() {
    if (mesh) mesh->setEnabled(false);
}

void _ArrowPower::showMesh() {
    if (mesh && showBowMesh) mesh->setEnabled(true);
}

void _ArrowPower::onDestroy() {
    // If it goes in the middle of a draw or an aim, the pose, the camera's focus and its speed
    // still have to be given back.
    if (charge > 0 || isAiming) endDraw();
}
