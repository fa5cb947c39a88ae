// `corners`: finds the places behind props where the player is caught: a roll or a blow may bring him in
// through a gap that is narrower than he is. Where he then can't walk out is an error in the log.
#include <algorithm>

#include "game/actors/player/player_girth.h"
#include "game/playthroughs/scripted_player.h"
#include "game/playthroughs/still_level.h"
#include "game/world/plan/level_plan.h"

namespace scripted {
namespace {

bool isCorner(Vec3 place) {
    constexpr float wedged = 0.36f;
    return girth::fits(place, wedged) && girth::isTight(place);
}

/// Adds those in a cell of ground.
void findCorners(Vec3 cell, std::vector<Vec3>& found) {
    constexpr float step = 0.1f, half = 0.5f, apart = 0.7f;
    for (float x = -half; x < half; x += step)
        for (float z = -half; z < half; z += step) {
            const Vec3 place = cell + Vec3(x, 0, z);
            const auto isSame = [&](Vec3 one) { return distance(one, place) < apart; };
            if (std::ranges::none_of(found, isSame) && isCorner(place)) found.push_back(place);
        }
}

int countWaysOut(Vec3 corner) {
    constexpr int directions = 24;
    constexpr float patience = 1.5f;
    int ways = 0;
    for (int i = 0; i < directions; ++i) {
        put(corner);
        steer(direction(360.0f / directions * float(i)));
        letPass(patience);
        steer(Vec3(0));
        ways += girth::getsAway(here(), girth::players);
    }
    return ways;
}

std::string corners(const Words&) {
    constexpr int enough = 4;  // fewer are hard to find
    if (!PlayerGlobal::instance) return "there is no player here";
    calmDown();
    frameLength = usualFrame;
    const Vec3 home = here();
    std::vector<Vec3> found;
    for (const LevelPlan* plan : world().all<LevelPlan>())
        for (const Vec3& cell : plan->ground()) {
            enterRoomAt(cell);
            const std::size_t known = found.size();
            findCorners(cell, found);
            for (std::size_t i = known; i < found.size(); ++i) {
                if (countWaysOut(found[i]) < enough)
                    logError("corners: he can't walk out of ", found[i]);
            }
        }
    frameLength = longFrame;
    enterRoomAt(home);
    put(home);
    logInfo("corners: ", found.size(), " tight ones");
    return "";
}

[[maybe_unused]] const bool told = [] {
    Playthrough::addCommand("corners", corners);
    return true;
}();

}  // namespace
}  // namespace scripted
