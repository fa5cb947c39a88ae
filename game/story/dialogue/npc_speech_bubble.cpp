/*
 * Opens a bubble, reveals a line in it and keeps it within the picture. ShowText lays out the
 * whole line with transparent letters and sets charId to 0; once tween has reached 1, onFrame
 * raises the letters' alpha one step after another and charId counts them. The flags open and
 * hushed set the goal for tween, which drives the scale through openCurve. After that, onLateFrame
 * places the canvas anew from the pose that findParts stored.
 */
#include "game/story/dialogue/npc_speech_bubble.h"

#include "engine/render/camera.h"
#include "engine/render/screen.h"
#include "engine/ui/rectangle.h"
#include "engine/ui/text.h"
#include "game/actors/player_global.h"
#include "game/core/dialogue_manager.h"
#include "game/core/sound_engine.h"
#include "game/core/ui_control.h"
#include "game/input_camera/controller_icons.h"
#include "game/places/area_name.h"
#include "game/story/cutscenes/sound_event_list.h"
#include "game/story/dialogue/npc_body_language.h"

COMPONENT(NPCSpeechBubble, Component,
          FIELDS(next, openCurve, timeToOpen, lettersPerSecond, overrideLocalSpeed, fullWords, mute,
                 text, nameText, box, tail, open, tween, charId, integerInjectionValue)
              CALLS(SetIntegerInjectionValue))

void NPCSpeechBubble::onCreate() {
    findParts();
    setScale(0);
}

// The canvas's place and scale are stored once, because onLateFrame overwrites both. Working from
// the current values instead would add up the shifts frame after frame.
void NPCSpeechBubble::findParts() {
    if (SceneObject* above = object().parent()) {
        parentCanvas = above->get<Canvas>();
        place = above->localPosition();
        size = above->localScale();
    }
    subObj = object().child(0);
}

void NPCSpeechBubble::onStart() {
    need(*this, text);
    animator = object().get<NPCAnimator>();
    sounds = object().get<SoundEventList>();
    cameraControl = object().get<NPCCameraControl>();
}

// --- Opening and closing

void NPCSpeechBubble::Open(bool forceReset) {
    open = true;
    if (forceReset) tween = 0;
    setScale(openCurve(tween));
    if (AreaName::lastShown) AreaName::lastShown->ForceStop(0.5f);
}

void NPCSpeechBubble::Close() {
    open = false;
    setLetters(0);  // it keeps its size while it shrinks
    if (cameraControl) cameraControl->Reset();
    PlayerGlobal* player = PlayerGlobal::instance.get();
    if (player && player->IsInputPausedTalk()) player->InvokeRollCooldown();
}

void NPCSpeechBubble::ForceClose() {
    Close();
    tween = 0;
    setScale(openCurve(0));
}

// An open bubble stays switched on even at size 0, where its curve may begin; a closed one is
// switched off only when it has shrunk to nothing.
void NPCSpeechBubble::setScale(float size) {
    const bool isSeen = open || size > 0;
    if (subObj) subObj->setOn(isSeen);
    if (parentCanvas) parentCanvas->setEnabled(isSeen);
    object().setLocalScale(Vec3(size));
}

void NPCSpeechBubble::onFrame() {
    const float time = Clock::frameTime();
    animateOpening(time);
    if (FullyOpen()) updateShowText(time);
}

// With timeToOpen at 0.2, a frame of 0.02 seconds moves tween by 0.1. Hushing shrinks the bubble
// but leaves it open with charId untouched, so the typing stops and later goes on from the same
// letter.
void NPCSpeechBubble::animateOpening(float time) {
    const float goal = open && !hushed ? 1 : 0;
    if (tween == goal) return;
    tween = moveTowards(tween, goal, time / timeToOpen);
    setScale(tween > 0 ? openCurve(tween) : 0);
}

void NPCSpeechBubble::onLateFrame() {
    constexpr float nearer = 12;  // units towards the camera
    // Shares of half the picture's height
    constexpr float margin = 0.05f;
    constexpr float smallest = 0.0017f;   // a unit of the canvas: its letters stay readable
    constexpr Vec2 display{0.9f, 0.32f};  // health and powers, drawn over all bubbles
    const Camera* camera = PlayerGlobal::GetCamera();
    const bool isSeen = parentCanvas && parentCanvas->isEnabled() && parentCanvas->inWorld;
    if (!isSeen || !camera || !screen::size().y) return;
    SceneObject& canvas = parentCanvas->object();
    const SceneObject& view = camera->object();
    const Vec3 speaker = canvas.parent() ? canvas.parent()->pointToWorld(place) : place;
    const Vec3 way = view.position() - speaker;
    // Moving closer and shrinking by the same share keeps the apparent size. For a speaker 48
    // units away the share is 12 / 48 = 0.25, so the scale becomes 0.75; at 10 units the limit of
    // 0.5 holds, which keeps the canvas from reaching the camera.
    const float closer = std::min(nearer / length(way), 0.5f);
    canvas.setLocalScale(size * (1 - closer));

    Vec3 seen = view.pointToLocal(speaker + way * closer);
    const float height = seen.z * std::tan(glm::radians(camera->fieldOfView) / 2);
    // At a half height of 10 the least scale is 0.017; a canvas at 0.01 is enlarged 1.7 times.
    // This must come before the box is measured, or the limits below would use the old size.
    const float tooSmall = height * smallest / canvas.worldScale().x;
    if (tooSmall > 1) canvas.setLocalScale(canvas.localScale() * tooSmall);
    const Vec2 boxSize = box ? box->extent() * canvas.worldScale().x : Vec2(0);
    const float edge = height * (1 - margin), side = edge * screen::size().x / screen::size().y;
    // The box is taken to rise from this point, so its height is kept free at the top. The lower
    // edge is applied last and wins when the box is too tall for both.
    seen.y = std::max(std::min(seen.y, edge - boxSize.y), -edge);
    const bool isBesideDisplay =
        !UI_Control::IsHidden() && seen.y + boxSize.y > height * (1 - display.y);
    const float left = isBesideDisplay ? height * display.x - side : -side;
    const float speakerX = seen.x, half = boxSize.x / 2;
    // The right limit is applied last: a box too wide for the space beside the display covers the
    // display rather than leave the picture. One wider than the picture ends up in the middle.
    seen.x = std::min(std::max(seen.x, left + half), std::max(side - half, 0.0f));
    canvas.setPose(view.pointToWorld(seen), view.rotation());
    pointAt((speakerX - seen.x) / canvas.worldScale().x);
}

/// Its tail goes with the speaker, as far as the box is wide.
void NPCSpeechBubble::pointAt(float aside) const {
    constexpr float corner = 50;
    if (!tail || !box) return;
    // A box 300 wide lets the tail go 100 to either side; below 100 it stays in the middle.
    const float farthest = std::max(box->extent().x / 2 - corner, 0.0f);
    Vec3 at = tail->localPosition();
    at.x = std::clamp(aside, -farthest, farthest);
    tail->setLocalPosition(at);
}

// --- The line

void NPCSpeechBubble::ShowText(std::string_view line) {
    charId = 0;
    textTimer = 0;
    ShowNext(false);
    if (const Font font = DialogueManager::GetCurrentDialogueFont(); font) text->font = font;
    if (const Font font = DialogueManager::GetCurrentDialogueNPCNameFont(); font && nameText)
        nameText->font = font;
    text->glyphs = ControllerIcons::GetSpriteAsset();
    // The marks for animation, sound and camera call act during this parse, so they take effect
    // when the line is set, not when the typing gets to them. SkipTextAhead therefore loses none
    // of them.
    speech = SpeechMarkup::parse(ControllerIcons::ParseString(line), integerInjectionValue,
                                 [this](std::string_view what) { act(what); });
    text->text = speech.text;  // the bubble has its size before the letters come
    setLetters(0);
}

void NPCSpeechBubble::setLetters(float alpha) const {
    if (!text) return;
    for (int i = 0; i < text->characterCount(); ++i) text->setAlpha(i, alpha);
}

void NPCSpeechBubble::act(std::string_view what) {
    if (what == "anim" && animator) animator->NextAnimation();
    if (what == "sound" && sounds) sounds->PlayNextEvent();
    if (what == "camera" && cameraControl) cameraControl->NextCamera();
}

bool NPCSpeechBubble::IsFinished() const { return charId >= text->characterCount(); }

void NPCSpeechBubble::ShowNext(bool on) {
    if (next) next->setOn(on);
}

void NPCSpeechBubble::SkipTextAhead() {
    charId = text->characterCount();
    setLetters(1);
}

void NPCSpeechBubble::updateShowText(float time) {
    if (!std::exchange(didPlayFirstSound, true) && sounds) sounds->PlayFirstSound();
    moveLetters(time);
    type(time);
}

// The frame's time is added once, then spent on as many letters as it pays for, and the rest is
// kept. At 40 letters a second a letter costs 0.025, so a frame of 0.06 shows two and leaves 0.01.
// With fullWords the same rate counts words.
void NPCSpeechBubble::type(float time) {
    while (charId < text->characterCount()) {
        const std::size_t source = std::size_t(text->character(charId).source);
        const bool isMarked =
            !overrideLocalSpeed && !fullWords && source < speech.charSpeedList.size();
        const float wait = 1 / (isMarked ? speech.charSpeedList[source] : lettersPerSecond);
        textTimer += std::exchange(time, 0.0f);
        if (textTimer < wait) return;
        textTimer -= wait;
        fullWords ? addWord() : addLetter();
    }
}

void NPCSpeechBubble::addLetter() {
    text->setAlpha(charId, 1);
    if (!mute && text->character(charId).isVisible)
        SoundEngine::Event("DialogueLetterAppear", &object());
    ++charId;
}

void NPCSpeechBubble::addWord() {
    // With the blank behind it.
    bool isOver = false;
    while (charId < text->characterCount() && !isOver) {
        isOver = !text->character(charId).isVisible;
        text->setAlpha(charId++, 1);
    }
    if (!mute) SoundEngine::Event("DialogueWordAppear", &object());
}

void NPCSpeechBubble::moveLetters(float time) {
    constexpr Vec2 shakeDistance{0.8f, 2};
    constexpr float wobbleHeight = 3, wobbleSpeed = 5;  // units; radians a second, and one a letter
    if (speech.charShakeList.empty() && speech.charWobbleList.empty()) return;
    sineTime += time * wobbleSpeed;
    // The binary search needs ascending positions, which SpeechMarkup delivers by adding them in
    // reading order.
    const auto contains = [](const std::vector<int>& list, int position) {
        return std::binary_search(list.begin(), list.end(), position);
    };
    for (int i = 0; i < text->characterCount(); ++i) {
        // The lists count positions in the marked-up string, rich tags included, so they are
        // compared with the letter's source and not with i.
        const int source = text->character(i).source;
        if (contains(speech.charShakeList, source))
            text->setOffset(
                i, shakeDistance * Vec2(chance().range(-1.0f, 1.0f), chance().range(-1.0f, 1.0f)));
        else if (contains(speech.charWobbleList, source))
            text->setOffset(i, {0, std::sin(sineTime + float(source)) * wobbleHeight});
    }
}
