/*
 * Both components collect the texts below them at the start, make them invisible and later raise
 * their alpha along the tween curve. Text3DArea goes one way: once active it runs to the end, and
 * merely halts while the player's input is paused. Text3DAreaTriggered goes both ways and fades
 * out after End or during such a pause.
 */
#include "game/ui/hud/text_3d_area.h"

#include "engine/core/living.h"
#include "engine/physics/collider.h"
#include "engine/ui/text.h"
#include "game/actors/player_global.h"

COMPONENT(Text3DArea, Component, FIELDS(timeToShow, delay, tween) CALLS(showText))
COMPONENT(Text3DAreaTriggered, Component, FIELDS(tween) CALLS(Trigger, End))

namespace {

void setAlpha(const std::vector<Ref<Text>>& texts, float alpha) {
    for (Text& text : living(texts)) text.colour = text.colour.withAlpha(alpha);
}

std::vector<Ref<Text>> hiddenTextsBelow(const SceneObject& object) {
    std::vector<Ref<Text>> texts;
    for (Text* text : object.getAllInChildren<Text>()) texts.push_back(text);
    setAlpha(texts, 0);
    return texts;
}

}  // namespace

void Text3DArea::onStart() { texts = hiddenTextsBelow(object()); }

void Text3DArea::onTriggerEnter(Collider& other) {
    if (other.object().tag == "Player") showText();
}

void Text3DArea::onFrame() {
    // This wait runs from the first frames and not from the trigger, so a player who enters later
    // sees the fade begin at once.
    if (delay > 0) {
        countDown(delay, Clock::frameTime());
        return;
    }
    const PlayerGlobal* player = PlayerGlobal::instance.get();
    // std::min below ends the timer at exactly 1, so this comparison holds and the colours are no
    // longer written.
    if (!active || timer == 1 || !player || player->InputPaused()) return;
    timer = std::min(timer + Clock::frameTime() / timeToShow, 1.0f);
    setAlpha(texts, tween(timer));
}

void Text3DAreaTriggered::onStart() { texts = hiddenTextsBelow(object()); }

void Text3DAreaTriggered::Trigger() {
    object().setOn(true);
    active = true;
}

void Text3DAreaTriggered::onFrame() {
    constexpr float speed = 0.5f;
    const PlayerGlobal* player = PlayerGlobal::instance.get();
    const bool shows = active && player && !player->InputPaused();
    // At half the range a second, a full fade takes two seconds either way.
    alpha = moveTowards(alpha, shows ? 1 : 0, speed * Clock::frameTime());
    setAlpha(texts, tween(alpha));
}
