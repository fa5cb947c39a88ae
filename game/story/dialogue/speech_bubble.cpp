/*
 * Keeps a called-out bubble at its speaker's place on the screen and grows or shrinks it towards a
 * goal. The goal is the scene's own scale, or zero during a talk with the player or after
 * FlagForDelete. A flagged bubble destroys itself once it has shrunk to nothing, and one whose
 * speaker is gone does so at once.
 */
#include "game/story/dialogue/speech_bubble.h"

#include "engine/render/camera.h"
#include "engine/ui/rectangle.h"
#include "game/actors/player_global.h"

COMPONENT(SpeechBubble, Component,
          FIELDS(npc, bubble, tail, anchorRight) CALLS(SetSize, FlagForDelete))

void SpeechBubble::onStart() {
    fullSize = object().localScale().x;
    // The full size has to be read before this line sets the scale to zero, or the bubble could
    // not grow back after the talk.
    if (isHushed()) object().setLocalScale(Vec3(0));
    // Forced, because an anchorRight of false already equals the initial currentAnchor and the
    // layout would be skipped.
    checkAnchor(true);
}

void SpeechBubble::SetSize(Vec3 size) {
    if (bubble) bubble->size = Vec2(size);
}

/// Whoever talks with the player has the word: a call would lie over what he says.
bool SpeechBubble::isHushed() {
    return PlayerGlobal::instance && PlayerGlobal::instance->IsInputPausedTalk();
}

void SpeechBubble::onLateFrame() {
    constexpr float changePerSecond = 5;
    if (!npc) return object().destroy();
    if (const Camera* camera = PlayerGlobal::GetCamera()) {
        const Vec3 place = camera->worldToScreen(npc->position());
        object().setPosition({place.x, place.y, object().position().z});
    }
    checkAnchor(false);
    const float goal = deleteSelf || isHushed() ? 0 : fullSize;
    // From a full size of 1 it takes 0.2 seconds to vanish; a larger bubble takes longer.
    const float size =
        moveTowards(object().localScale().x, goal, changePerSecond * Clock::frameTime());
    object().setLocalScale(Vec3(size));
    if (deleteSelf && size <= 0) object().destroy();
}

void SpeechBubble::checkAnchor(bool force) {
    constexpr float overlap = 0.2f;  // of its width
    constexpr Vec3 tailLeft{30, 10, 0}, tailRight{0, 10, 0};
    if (!force && anchorRight == currentAnchor) return;
    currentAnchor = anchorRight;
    const float side = anchorRight ? 1 : 0;
    if (bubble) {
        bubble->pivot = {side, 0};
        Vec3 place = bubble->object().localPosition();
        place.x = bubble->width() * (anchorRight ? overlap : -overlap);
        bubble->object().setLocalPosition({place.x, place.y, 0});
    }
    if (!tail) return;
    tail->pivot = {side, 0};
    tail->object().setLocalScale({anchorRight ? 1 : -1, 1, 1});
    tail->object().setLocalPosition(anchorRight ? tailRight : tailLeft);
}
