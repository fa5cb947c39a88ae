/*
 * Takes a prompt from the player's arrival through his press and its confirmation to the target's
 * reset. The stage lies in triggered and timer: not triggered and below 0 isn't ready, 0 is ready,
 * triggered and below 1 is confirming, triggered and 1 waits for the target. The trigger callbacks
 * keep the shared list areasAroundPlayer, from which Nearest() picks the one area that may show
 * its prompt and take the press. onStep() reads the press, onFrame() moves the stages on, and
 * onLateFrame() places the screen copy of the place's name.
 */
#include "game/places/button_prompt_area.h"

#include "engine/physics/collider.h"
#include "engine/render/camera.h"
#include "engine/render/screen.h"
#include "engine/ui/text.h"
#include "game/actors/player_global.h"
#include "game/core/button_target.h"
#include "game/core/game_save.h"
#include "game/core/sound_engine.h"
#include "game/input_camera/buttons.h"
#include "game/places/area_name.h"
#include "game/ui/hud/button_prompt.h"
#include "game/ui/hud/loc_text_mesh.h"
#include "game/ui/hud/ui_canvas.h"
#include "game/ui/hud/ui_count.h"
#include "game/weapons/enchants/enchant_controller.h"
#include "game/weapons/inventory.h"

COMPONENT(ButtonPromptArea, Component,
          FIELDS(buttonPromptTemplate, buttonPos, prompt, target, outTween, animTime, lockInput,
                 onlyOnce, canBeTriggeredInInit, maxResetTime, seedRequirement, soulRequirement,
                 requiredKey, unlocksKey, requiredKeyToShowPlaceName, uiText, timer)
              CALLS(HideTrigger))

namespace {

bool isPlayer(const Collider& other) { return other.object().tag == "Player"; }

// A missing player counts as paused, so code behind this check may use PlayerGlobal::instance
// directly.
bool isPlayerPaused() {
    const PlayerGlobal* player = PlayerGlobal::instance.get();
    return !player || player->InputPaused();
}

}  // namespace

// --- Life

void ButtonPromptArea::onStart() { setUp(); }

// Also called from onFrame(), so a prompt that couldn't be made at the start is tried again; once
// there is one, nothing is done twice.
void ButtonPromptArea::setUp() {
    if (button) return;
    button = ButtonPrompt::Make(buttonPromptTemplate, buttonPos, prompt);
    if (!button) return;
    // SetSubject() may have been called before there was a prompt to hold the subject.
    if (!subject.empty()) button->SetPrompt(prompt, subject);
    findPlaceName();
    copyPlaceNameToScreen();
}

void ButtonPromptArea::SetSubject(const std::string& textId) {
    subject = textId;
    if (button) button->SetPrompt(prompt, subject);
}

void ButtonPromptArea::onEnable() {
    if (button) button->object().setOn(true);
}

void ButtonPromptArea::onDisable() {
    // An area that is off must leave the shared list, or Nearest() could still pick it and a press
    // meant for a neighbour would be lost.
    setInRange(false);
    hidePlaceName();
    if (!button) return;
    button->object().setOn(false);
    button->ForceHide();
}

void ButtonPromptArea::onDestroy() {
    if (button) button->object().destroy();
    if (deleteCanvasRef) deleteCanvasRef->destroy();
}

// --- The player comes and goes

bool ButtonPromptArea::hasRequiredKey() const {
    return GameSave::GetSaveData()->IsKeyUnlocked(requiredKey);
}

void ButtonPromptArea::onTriggerEnter(Collider& other) {
    if (!isPlayer(other)) return;
    // Asked again at each entry until the key is there; onTriggerStay() relies on this answer and
    // doesn't ask itself.
    if (!keyUnlocked) keyUnlocked = hasRequiredKey();
    welcomePlayer();
}

void ButtonPromptArea::onTriggerStay(Collider& other) {
    constexpr float showTime = 1;
    if (!isPlayer(other) || !keyUnlocked || !button || isPlayerPaused()) return;
    if (seedRequirement > 0) UICount::Show("SEEDS", showTime);
    if (soulRequirement > 0) UICount::Show("SOULS", showTime);
    // Repeated while he stays, because he may have been paused when he entered, and because
    // another area may have become the nearest one since.
    welcomePlayer();
}

void ButtonPromptArea::welcomePlayer() {
    if (!keyUnlocked || triggered || !button || isPlayerPaused()) return;
    setInRange(true);
    showPrompt();
}

void ButtonPromptArea::setInRange(bool isInside) {
    // onTriggerStay() comes here again and again; only a real change touches the list, so an area
    // is in it once at most.
    if (std::exchange(inRange, isInside) == isInside) return;
    if (isInside)
        areasAroundPlayer.push_back(this);
    else
        std::erase(areasAroundPlayer, this);
}

/// Where several overlap, a press works only one of them; also while that one still confirms it.
const ButtonPromptArea* ButtonPromptArea::Nearest() {
    const ButtonPromptArea* nearest = nullptr;
    float nearestAway = INFINITY;
    for (const Ref<ButtonPromptArea>& area : areasAroundPlayer) {
        // Needs a player as soon as the list has an entry; showPrompt() and onStep() get here only
        // after isPlayerPaused() has ruled out a missing one.
        const float away =
            distance(area->object().position(), PlayerGlobal::instance->object().position());
        // An area that waits for its target leaves the press to its neighbour, even if that one is
        // farther away. One still confirming has a timer below 1 and keeps its neighbours silent.
        // At equal distance the area entered first wins.
        if (area->timer >= 1 || away >= nearestAway) continue;  // the first waits for its target
        nearest = area.get();
        nearestAway = away;
    }
    return nearest;
}

void ButtonPromptArea::showPrompt() {
    // Each area around the player runs this for itself, so those that aren't the nearest hide
    // their prompts here.
    if (!hidden && !button->IsResizing()) button->SetVisible(Nearest() == this);
}

void ButtonPromptArea::onTriggerExit(Collider& other) {
    if (!isPlayer(other) || !button) return;
    button->SetVisible(false);
    setInRange(false);
}

void ButtonPromptArea::HideTrigger() {
    if (button) button->SetVisible(false);
    hidden = true;
}

// --- He presses "Action"

void ButtonPromptArea::onStep() {
    if (!std::exchange(initialised, true)) init();
    if (isPlayerPaused() || cutscene) return;
    // A negative timer rises to exactly 0, where the confirmation starts. In the condition below,
    // payRequirement() must stay last: it spends souls, which may happen only for a press that
    // this area really takes.
    if (timer < 0)
        timer = std::min(timer + Clock::stepTime, 0.0f);
    else if (!triggered && inRange && Buttons::Tapped("Action") && Nearest() == this &&
             payRequirement())
        setTriggered();
}

void ButtonPromptArea::init() {
    keyUnlocked = hasRequiredKey();
    // A target found triggered at the first step isn't triggered a second time: timer 1 skips the
    // confirmation, and waitForTarget() takes over until the target has reset.
    if (!target || !target->IsTriggered() || !canBeTriggeredInInit) return;
    triggered = true;
    timer = 1;
}

bool ButtonPromptArea::payRequirement() const {
    const Inventory* inventory = Inventory::instance.get();
    if (seedRequirement > 0) {
        // Without an inventory the count is -1, which fails every requirement, as those asked for
        // are above 0.
        const int seeds = inventory ? inventory->GetSeedCount() : -1;
        logInfo("p seeds: ", seeds);
        return seeds >= seedRequirement || EnchantController::GrowsPlants();
    }
    if (soulRequirement > 0) {
        // Checked before anything is spent: with 2 souls and a price of 3 the press fails and he
        // keeps both.
        if (!inventory || inventory->GetSoulCount() < soulRequirement) return false;
        Inventory::ConsumeSouls(soulRequirement);
    }
    return true;
}

void ButtonPromptArea::setTriggered() {
    triggered = true;
    resetTimer = maxResetTime;
    if (lockInput && target) {
        PlayerGlobal::instance->PauseInput(*target);
        PlayerGlobal::instance->CancelRoll();
    }
    SoundEngine::Event("PromptConfirm", &object());
}

// --- The press is confirmed, the target works, the prompt comes back

void ButtonPromptArea::onFrame() {
    if (!PlayerGlobal::instance) return;
    setUp();
    const float time = Clock::frameTime();
    if (button && isPlayerPaused()) button->SetVisible(false);
    // confirm() can bring the timer to 1, and then the wait for the target begins in this same
    // frame. forgetPress() clears triggered, so the line after it does nothing.
    if (triggered && timer < 1) hasLostPlayer() ? forgetPress() : confirm(time);
    if (triggered && timer >= 1) waitForTarget(time);
    fadePlaceName(time);
}

void ButtonPromptArea::confirm(float time) {
    // With an animTime of 0.3, two frames of 0.15 seconds confirm the press; an animTime of 0
    // confirms it at once and avoids the division. The cap makes the comparison with exactly 1
    // below reliable.
    timer = animTime > 0 ? std::min(timer + time / animTime, 1.0f) : 1;
    // At the end the contents get their full size back, whatever the curve ends on, so that the
    // prompt's next showing isn't shrunk.
    scaleContents(timer < 1 ? outTween(timer) : 1);
    if (timer == 1) triggerTarget();
}

/// The prompt scales itself, too: this is for what lies in it.
void ButtonPromptArea::scaleContents(float size) const {
    SceneObject* contents = button ? button->object().child(0) : nullptr;
    if (contents) contents->setLocalScale(Vec3(size));
}

/// Who runs on into a doorway, or dies, before the press is confirmed has worked nothing: he would
/// talk, or hold up what he has found, somewhere else.
bool ButtonPromptArea::hasLostPlayer() const {
    const PlayerGlobal& player = *PlayerGlobal::instance;
    return !player.IsAlive() || (!lockInput && player.IsSeized());
}

void ButtonPromptArea::forgetPress() {
    triggered = false;
    timer = 0;
    scaleContents(1);
}

void ButtonPromptArea::triggerTarget() {
    if (target) target->Trigger();
    if (!unlocksKey.empty()) GameSave::GetSaveData()->SetKeyState(unlocksKey, true);
    if (onlyOnce) HideTrigger();
    if (button) button->ForceHide();
}

void ButtonPromptArea::waitForTarget(float time) {
    // Without a target there is no reset to wait for, and the area stays triggered. Otherwise
    // resetTimer runs only while the target isn't triggered and the player isn't paused.
    if (!target || target->IsTriggered() || isPlayerPaused()) return;
    countDown(resetTimer, time);
    // With onlyOnce, triggered stays set, which also keeps onStep() from taking another press.
    if (resetTimer > 0 || onlyOnce) return;
    logInfo("RESET");
    // Must come before showPrompt(): with the timer still at 1, Nearest() would pass over this
    // area and its prompt would stay hidden.
    timer = 0;
    triggered = false;
    if (inRange) showPrompt();
}

// --- The name of the place behind it

void ButtonPromptArea::findPlaceName() {
    // Runs once, when the prompt is made, so the key for the name is asked only then. A null
    // placeNameText afterwards means that there is no name to show.
    placeNameText = object().getInChildren<Text>();
    if (!placeNameText) return;
    const LocTextMesh* words = placeNameText->object().get<LocTextMesh>();
    if (words && words->locId.empty()) {
        placeNameText->object().destroy();
        placeNameText = nullptr;
    } else if (!GameSave::GetSaveData()->IsKeyUnlocked(requiredKeyToShowPlaceName)) {
        placeNameText->object().setOn(false);
        placeNameText = nullptr;
    } else {
        placeNameText->colour = placeNameTextColor;
    }
}

void ButtonPromptArea::copyPlaceNameToScreen() {
    if (!placeNameText || !uiText || !uiText->object().isOn()) {
        // Null switches off fadePlaceName() and onLateFrame(), which both need the copy.
        uiText = nullptr;
        return;
    }
    deleteCanvasRef = UI_Canvas::instance->AddButtonPrompt(uiText->object());
    if (deleteCanvasRef) deleteCanvasRef->name = "CANVAS_DoorText: " + placeNameText->text;

    uiLocText = uiText->object().get<LocTextMesh>();
    const LocTextMesh* words = placeNameText->object().get<LocTextMesh>();
    if (!uiLocText || !words) return;
    uiLocText->locId = words->locId;
    uiLocText->setEnabled(true);
    // The text in the world goes off but still lends its position and rotation to the copy. The
    // copy is turned on again in onLateFrame(), once its alpha is above 0.
    placeNameText->object().setOn(false);
    uiText->object().setOn(false);
}

void ButtonPromptArea::fadePlaceName(float time) {
    if (!placeNameText || !uiText) return;
    const bool isWanted = inRange && !AreaName::isWriting();  // one name at a time
    // The step is the frame's time, so a full fade takes one second.
    placeNameTextColor.a = moveTowards(placeNameTextColor.a, isWanted ? 1 : 0, time);
    placeNameText->colour = uiText->colour = placeNameTextColor;
}

/// Nothing fades while the area is off: its name would stay on the screen.
void ButtonPromptArea::hidePlaceName() {
    placeNameTextColor.a = 0;
    if (placeNameText) placeNameText->colour = placeNameTextColor;
    if (uiText) uiText->colour = placeNameTextColor;
}

void ButtonPromptArea::onLateFrame() {
    constexpr float targetScreenHeight = 440;               // at which the copy has its own size
    constexpr float promptHeight = 0.048f;                  // of the screen's
    constexpr float roomBelow = 0.064f, topMargin = 0.03f;  // the same
    const Camera* camera = Camera::main();
    if (!placeNameText || !uiText || !camera || placeNameTextColor.a == 0) return;
    if (uiLocText) uiLocText->object().setOn(true);
    const SceneObject& place = placeNameText->object();
    SceneObject& copy = uiText->object();
    Vec3 onScreen = camera->worldToScreen(place.position());
    if (button && button->isVisible)  // from far away both would be at the same height
        onScreen.y = std::max(
            onScreen.y, button->object().position().y + promptHeight * float(screen::height()));
    // At a height of 1000 the limit is 970. With the prompt at 940 the name would lie at 988, so
    // it moves below the prompt, to 876.
    const float top = (1 - topMargin) * float(screen::height());
    if (onScreen.y > top)  // under the prompt there is always room
        onScreen.y = button && button->isVisible
                         ? button->object().position().y - roomBelow * float(screen::height())
                         : top;
    copy.setPosition({onScreen.x, onScreen.y, copy.position().z});
    // At a height of 880 the copy has twice its own size.
    copy.setLocalScale(Vec3(float(screen::height()) / targetScreenHeight));
    // The place's rotation as seen from the camera, so the flat copy tilts as the text in the
    // world would.
    copy.setRotation(glm::inverse(camera->object().rotation()) * place.rotation());
}
