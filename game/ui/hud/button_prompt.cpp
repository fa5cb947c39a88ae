/*
 * Shows a box with words and button signs over an anchor in the world. Make spawns it, gives it a
 * canvas and sets its text; from then on SetVisible only changes the state, and onLateFrame moves
 * and scales the box to match. A change of language or device, noticed in onFrame, builds the text
 * again, which hides the prompt and measures the box anew. Visibility and temporary hiding are
 * kept apart, so a prompt comes back by itself when the camera has stopped turning.
 */
#include "game/ui/hud/button_prompt.h"

#include "engine/render/camera.h"
#include "engine/render/screen.h"
#include "engine/ui/rectangle.h"
#include "engine/ui/text.h"
#include "game/actors/player_global.h"
#include "game/core/sound_engine.h"
#include "game/input_camera/buttons.h"
#include "game/input_camera/camera/camera_rotation_control.h"
#include "game/input_camera/controller_icons.h"
#include "game/ui/hud/ui_canvas.h"

COMPONENT(ButtonPrompt, Component,
          FIELDS(worldAnchor, prompt, textPrompt, bgTrans, tweenCurveX, tweenCurve, appearTime))

namespace {
constexpr float reTriggerTime = 0.2f;
// Sizes are meant for a screen 600 pixels high: at 1080 the factor is 1.8.
float scaleModifier() { return float(screen::height()) / 600; }

// An id without lines gives an empty string; several lines are joined with nothing between them.
std::string wordsOf(const std::string& textId) {
    std::string whole;
    if (const std::vector<std::string>* lines = DialogueManager::GetLines(textId))
        for (const std::string& line : *lines) whole += line;
    return whole;
}

/// Who stands behind a thing keeps his head free.
float heightOverPlayer(const Camera& camera) {
    constexpr float overHead = 2.5f;
    const PlayerGlobal* player = PlayerGlobal::instance.get();
    if (!player) return 0;
    return camera.worldToScreen(player->object().position() + axis::up * overHead).y;
}

}  // namespace

void ButtonPrompt::onStart() { need(*this, bgTrans, textPrompt); }

Ref<ButtonPrompt> ButtonPrompt::Make(const Ref<SceneObject>& from, const Ref<SceneObject>& anchor,
                                     const std::string& textId) {
    if (!from || !UI_Canvas::instance) return nullptr;
    const Ref<SceneObject> made = spawn(from);
    auto* prompt = made->get<ButtonPrompt>();
    if (!prompt) return nullptr;
    prompt->SetCanvas(UI_Canvas::instance->AddButtonPrompt(*made));
    prompt->worldAnchor = anchor;
    prompt->SetPrompt(textId);
    prompt->Init();
    return prompt;
}

// Called by Make and again on every frame, so a prompt that was not made by Make is set up too.
// The flag lets the work happen once.
void ButtonPrompt::Init() {
    if (std::exchange(didInit, true)) return;
    contents = object().child(0);
    object().setRotation(noTurn);
    object().setLocalScale({0, 0, 1});
    showContents(false);
}

void ButtonPrompt::showContents(bool on) {
    if (contents) contents->setOn(on);
}

// The canvas was added for this prompt alone, so it goes with it.
void ButtonPrompt::onDestroy() {
    if (canvas) canvas->destroy();
}

// --- The text

void ButtonPrompt::SetPrompt(const std::string& textId, const std::string& subjectId) {
    constexpr float measureTime = 0.1f;
    prompt = textId;
    subject = subjectId;
    // onLateFrame measures again until this time has run out, not just once here.
    resize = measureTime;
    buildText();
}

std::string ButtonPrompt::words() const {
    return wordsOf(prompt) + (subject.empty() ? "" : ": " + wordsOf(subject));
}

void ButtonPrompt::buildText() {
    // These three are what onFrame compares; if they were not stored, it would build the text
    // again on every frame.
    currentLanguage = DialogueManager::GetCurrentLanguage();
    deviceType = Buttons::GetDeviceType();
    deviceClass = Buttons::GetDeviceClass();
    if (!prompt.empty() && DialogueManager::instance) UpdateText(words());
    measureBox();
}

// Building hides the prompt, so it is done only when the parsed words differ from those shown.
void ButtonPrompt::Refresh() {
    if (textPrompt && textPrompt->text != ControllerIcons::ParseString(words())) buildText();
}

void ButtonPrompt::UpdateText(const std::string& text) {
    textPrompt->font = DialogueManager::GetCurrentButtonPromptFont();
    textPrompt->glyphs = ControllerIcons::GetSpriteAsset();
    textPrompt->text = ControllerIcons::ParseString(text);
}

void ButtonPrompt::measureBox() {
    constexpr float textScale = 0.3f;  // of the box in the template; the text has its own
    constexpr float margin = 100;
    // A text 60 wide gives a box of 60 / 0.3 + 100 = 300.
    bgTrans->size.x = textPrompt->measuredWidth() / textScale + margin;
    // Whoever shows the prompt while it is being measured sees it hidden again; IsResizing tells
    // when that is over.
    SetVisible(false);
    object().setLocalScale({0, 0, 1});
}

// Uses the box's own scale and not that of the object, which is 0 while the prompt is hidden.
Vec2 ButtonPrompt::sizeOnScreen() const {
    return bgTrans->extent() * Vec2(bgTrans->object().localScale()) * scaleModifier();
}

// --- Showing

void ButtonPrompt::SetVisible(bool visible) {
    // For 0.2 seconds after a hide both directions are refused, and the call is not remembered:
    // the owner has to ask again.
    if (visible == isVisible || reTriggerTimer > 0) return;
    SoundEngine::Event("PromptAppear", &object());
    isVisible = visible;
    visibleTween = 0;
    if (!visible)
        reTriggerTimer = reTriggerTime;
    else if (!tempHide)
        showContents(true);
}

void ButtonPrompt::ForceHide() {
    isVisible = false;
    // At 1 the shrinking counts as finished, so the next animate keeps the scale at 0 and switches
    // the contents off.
    visibleTween = 1;
    reTriggerTimer = reTriggerTime;
    object().setLocalScale(Vec3(0));
}

void ButtonPrompt::SetTempHide(bool hide) {
    // The new value is stored even when the prompt is invisible; SetVisible reads it afterwards.
    if (std::exchange(tempHide, hide) == hide || !isVisible) return;
    visibleTween = 0;
    if (!hide) showContents(true);
}

void ButtonPrompt::onFrame() {
    Init();
    const bool isCurrent = currentLanguage == DialogueManager::GetCurrentLanguage() &&
                           deviceType == Buttons::GetDeviceType() &&
                           Buttons::SameDevice(deviceClass, Buttons::GetDeviceClass());
    if (!isCurrent) buildText();
    const CameraRotationControl* camera = CameraRotationControl::instance.get();
    const PlayerGlobal* player = PlayerGlobal::instance.get();
    SetTempHide((camera && camera->IsRotating()) || (player && player->IsInputPausedMenu()));
}

void ButtonPrompt::onLateFrame() {
    const float time = Clock::unscaledFrameTime();  // it also goes when the game is paused
    followAnchor();
    if (resize > 0) {
        countDown(resize, time);
        measureBox();
    }
    animate(time);
    countDown(reTriggerTimer, time);
}

void ButtonPrompt::followAnchor() {
    const Camera* camera = Camera::main();
    if (!worldAnchor || !camera || !contents || !contents->isOn()) return;
    const Vec3 place = camera->worldToScreen(worldAnchor->position());
    // The larger height wins: with the thing at 300 and the place over the player at 420, the
    // prompt stands at 420.
    object().setPosition(
        {place.x, std::max(place.y, heightOverPlayer(*camera)), object().position().z});
}

// Appearing follows the two curves, going shrinks evenly from 1 to 0. The cap at exactly 1 makes
// the comparison below reliable; only then are the contents switched off, so the shrinking is
// seen.
void ButtonPrompt::animate(float time) {
    visibleTween = std::min(visibleTween + time / appearTime, 1.0f);
    Vec2 scale{1 - visibleTween};
    if (isVisible && !tempHide)
        scale = {tweenCurveX(visibleTween), tweenCurve(visibleTween)};
    else if (visibleTween == 1)
        showContents(false);
    object().setLocalScale(Vec3(scale * scaleModifier(), 1));
}
