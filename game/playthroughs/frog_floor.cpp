// How the player of a playthrough keeps his feet dry on the frogs' floor, whose tiles come and go.
#include "game/playthroughs/frog_floor.h"

#include <algorithm>
#include <deque>
#include <map>

#include "engine/physics/physics.h"
#include "game/ai/ai_brain.h"
#include "game/bosses/frog_king/fat_frog_boss.h"
#include "game/bosses/frog_king/frog_septre.h"
#include "game/bosses/frog_king/frog_tile.h"

namespace scripted {
namespace {

constexpr float tileSize = 4;

// A tile that shakes is still there but already counts as lost, so no search here picks it as a
// goal or leads over it.
bool isFirm(const FrogTile& tile) { return tile.IsActive() && !tile.IsShaking(); }

/// From the nearest firm tile of a place.
const FrogTile* firmTileAt(Vec3 place) {
    // Stays null when no tile is firm, so callers must check.
    const FrogTile* best = nullptr;
    float nearest = 1e6f;
    for (const FrogTile* tile : world().all<FrogTile>()) {
        const float away = length(flat(tile->object().position() - place));
        if (!isFirm(*tile) || away >= nearest) continue;
        nearest = away;
        best = tile;
    }
    return best;
}

/// The next tile on the shortest way.
const FrogTile* stepTowards(const FrogTile& from, const FrogTile& to) {
    // For tiles 4 apart the limit is 4.4: those side by side pass, while diagonal ones, about 5.7
    // away, don't.
    constexpr float beside = tileSize * 1.1f;
    // The search spreads from the goal back to the start, so each entry names the following tile
    // towards the goal, and the start's entry is the answer. It also marks which tiles have been
    // reached.
    std::map<const FrogTile*, const FrogTile*> leadsOn{{&to, &to}};
    for (std::deque<const FrogTile*> edge{&to}; !edge.empty(); edge.pop_front()) {
        if (edge.front() == &from) return leadsOn[&from];
        for (const FrogTile* next : world().all<FrogTile>()) {
            const Vec3 way = next->object().position() - edge.front()->object().position();
            if (length(flat(way)) > beside || !isFirm(*next) || leadsOn.contains(next)) continue;
            leadsOn[next] = edge.front();
            edge.push_back(next);
        }
    }
    // The firm tiles don't connect the two.
    return nullptr;
}

/// The fat frog shows where he comes down.
Vec3 wayFromLanding() {
    constexpr float near = 4.8f, steps[] = {1.3f, 2.6f}, between = 30;
    const std::vector<FatFrogBoss*> frogs = world().all<FatFrogBoss>();
    const SceneObject* sign = frogs.empty() ? nullptr : frogs.front()->landingSign.get();
    if (!sign || !sign->isOn()) return Vec3(0);
    const auto awayFrom = [&](Vec3 place) { return length(flat(place - sign->position())); };
    // Starting with his own distance means that a direction counts only if it takes him farther
    // from the sign than he is now.
    float farthest = awayFrom(here());
    Vec3 best{0};
    if (farthest > near) return best;
    for (float angle = 0; angle < 360; angle += between) {
        const Vec3 way = direction(angle), there = here() + way * steps[1];
        // Both the halfway point and the end need ground, or he would step into a gap between
        // them.
        if (!isGround(here() + way * steps[0]) || !isGround(there) || awayFrom(there) <= farthest)
            continue;
        farthest = awayFrom(there);
        best = way;
    }
    return best;
}

std::optional<physics::Hit> floorBelow() {
    constexpr float depth = 2;
    return physics::ray(here() + axis::up, -axis::up, depth, LayerMask::of({"World"}));
}

}  // namespace

Vec3 wayToFirmGround() {
    constexpr float tilted = 0.15f;
    const auto floor = floorBelow();
    if (!floor) return Vec3(0);
    // The flat part of the normal points downhill, so he goes the opposite way. This comes before
    // any thought of landings or shaking.
    if (const Vec3 downhill = flat(floor->normal); length(downhill) > tilted)
        return -unit(downhill);
    const auto* tile = floor->collider->object().get<FrogTile>();
    if (!tile) return Vec3(0);
    if (const Vec3 way = wayFromLanding(); way != Vec3(0)) return way;
    if (!tile->IsShaking()) return Vec3(0);
    const FrogTile* firm = firmTileAt(here());
    // The tile under him shakes and so can't be the one found.
    return firm ? unit(flat(firm->object().position() - here())) : Vec3(0);
}

Vec3 wayOverTiles(Vec3 goal) {
    constexpr float besideIt = tileSize * 1.3f;  // the sceptre's corner is no tile
    const FrogTile* first = firmTileAt(here());
    const auto wayTo = [](const FrogTile& tile) { return flat(tile.object().position() - here()); };
    // Past this line there is a firm tile, so the later search from the goal finds one too.
    if (!first || length(wayTo(*first)) > besideIt) return scripted::wayTo(goal);
    if (length(flat(goal - here())) < tileSize) return unit(flat(goal - here()));
    // More than 2.8 from the middle he is hardly on that tile, so he gets onto it before following
    // a path that starts there.
    if (length(wayTo(*first)) > tileSize * 0.7f) return unit(wayTo(*first));
    const FrogTile* last = firmTileAt(goal);
    const FrogTile* next = first == last ? nullptr : stepTowards(*first, *last);
    // Without a next tile, either both ends share one or no path exists; he then heads straight
    // for the goal.
    return next ? unit(wayTo(*next)) : unit(flat(goal - here()));
}

std::optional<Vec3> findSceptre(const AI_Brain& foe) {
    constexpr int few = 4;
    const std::vector<FrogTile*> tiles = world().all<FrogTile>();
    const auto isGone = [](const FrogTile* tile) { return !tile->IsActive(); };
    // Three missing tiles aren't enough, four are.
    if (std::ranges::count_if(tiles, isGone) < few) return std::nullopt;
    if (isGround(foe.object().position())) return std::nullopt;
    const std::vector<FrogSeptre*> sceptres = world().all<FrogSeptre>();
    if (sceptres.empty()) return std::nullopt;
    return sceptres.front()->object().position();
}

}  // namespace scripted
