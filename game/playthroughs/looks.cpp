// `remember`: what the picture is like where the player stands. `recognise` at the same place, later: a fight
// has left nothing behind that draws the camera, or changes the light or the colours.
#include <set>

#include "engine/render/camera.h"
#include "engine/render/light.h"
#include "engine/render/screen_effects.h"
#include "game/playthroughs/scripted_player.h"

namespace scripted {
namespace {

struct Looks {
    Vec2 place{0};    // where he is in the picture
    float width = 0;  // of what it shows, in degrees
    Colour light;
    std::set<std::string> effects;

    static Looks now();
    /// Empty: none.
    std::string changeSince(const Looks& before) const;
};
Looks remembered;

Looks Looks::now() {
    const Camera& camera = *PlayerGlobal::GetCamera();
    Looks looks{Vec2(camera.worldToView(here())), camera.fieldOfView, surroundings().ambient, {}};
    for (const ScreenEffect* one : world().all<ScreenEffect>())
        if (one->isActive() && one->inUse) looks.effects.insert(one->type().name);
    return looks;
}

std::string Looks::changeSince(const Looks& before) const {
    constexpr float aside = 0.2f, wider = 1, brighter = 0.05f;
    if (distance(place, before.place) > aside)
        return text::join("he was at ", before.place, " of the picture and is at ", place);
    if (std::abs(width - before.width) > wider)
        return text::join("the picture was ", before.width, " wide and is ", width);
    if (std::abs(light.g - before.light.g) > brighter)
        return text::join("the light was ", before.light, " and is ", light);
    return effects == before.effects ? "" : "the picture has other effects";
}

Routine remember(Words) {
    constexpr float comesToRest = 3;  // seconds
    co_await pause(comesToRest);
    remembered = Looks::now();
}

/// Flashes and fades pass.
Routine recognise(Words) {
    std::string change = "?";
    for (int seconds = 10; seconds > 0 && !change.empty(); --seconds) {
        co_await pause(1);
        change = Looks::now().changeSince(remembered);
    }
    if (!change.empty()) giveUp(change + ", at");
}

[[maybe_unused]] const bool told = [] {
    Playthrough::addTask("remember", remember);
    Playthrough::addTask("recognise", recognise);
    return true;
}();

}  // namespace
}  // namespace scripted
