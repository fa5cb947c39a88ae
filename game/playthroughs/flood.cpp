// `flood`: finds the places of a level that lose the player. From each that he can reach he walks and
// rolls in eight directions. Where he falls for ever, or gets and can't leave again, is an error in
// the log. `flood 2` takes only one place in each two units: a quarter of the time. `put 12 0 -30`
// lets one look at such a place.
#include <algorithm>
#include <deque>
#include <map>
#include <set>
#include <span>
#include <stdexcept>
#include <tuple>

#include "engine/core/living.h"
#include "engine/physics/collider.h"
#include "engine/physics/physics.h"
#include "game/actors/movement/ground_sensor.h"
#include "game/actors/player/player_movement_control.h"
#include "game/actors/player_global.h"
#include "game/core/globals.h"
#include "game/places/door_trigger.h"
#include "game/playthroughs/scripted_player.h"
#include "game/playthroughs/still_level.h"
#include "game/world/plan/level_plan.h"

namespace scripted {
namespace {

/// Near these he gets away by other means than his feet.
constexpr const char* exits[] = {
    "DoorTrigger",  "CrackUseDoor",     "ForestBuggy", "Ladder",          "VineLadder", "Elevator",
    "HookshotPost", "MushroomPlatform", "HitKey",      "ButtonTargetKey", "FrogLever",  "Bush"};

std::vector<Vec3> findExits() {
    std::vector<Vec3> found;
    for (const Component* one : findAll(exits)) {
        found.push_back(one->object().position());
        for (const SceneObject& child : one->object().children()) found.push_back(child.position());
    }
    return found;
}

// --- Where he gets to

/// A step or a roll.
struct Deed {
    Vec3 way;
    bool isRoll;
};

enum class End { ground, wedged, platform, caught, lost };

/// Rolls carry him over gaps as if he stood, and some floors fall with him.
bool stands(Vec3 before) {
    constexpr float falls = 0.05f;
    const auto* sensor = player().object().get<GroundSensor>();
    return sensor->onGround && sensor->coyoteTime <= 0 && !player().IsDashing() &&
           here().y > before.y - falls;
}

End follow(Vec3& place, Vec3 home) {
    constexpr float longest = 6.3f, wayBack = 21, lets = 0.42f;  // seconds
    constexpr float deep = 60, moment = 0.14f;
    for (float passed = 0; passed < longest; passed += moment) {
        const Vec3 before = std::exchange(place, here());
        if (player().IsDrowning() || !player().CanCollide()) {
            steer(Vec3(0));
            player().OverrideSafePos(home);
            for (float left = wayBack;
                 left > 0 && (player().IsDrowning() || !player().CanCollide()); left -= moment)
                letPass(moment);
            return End::caught;
        }
        if (player().IsOnMovingPlatform()) return End::platform;
        if (passed > 0 && stands(before)) return End::ground;
        if (passed >= lets) steer(Vec3(0));
        letPass(moment);
    }
    return place.y < home.y - deep ? End::lost : End::wedged;
}

/// On flat ground and before a high wall a roll shows nothing new.
bool isRollWorthwhile(Vec3 from, Vec3 way) {
    constexpr float farthest = 6.5f, step = 0.7f, high = 2.2f, kerb = 0.45f, climbs = 1.9f;
    for (float ahead = step; ahead < farthest; ahead += step) {
        const Vec3 above = from + way * ahead + axis::up * high;
        const auto floor =
            physics::ray(above, -axis::up, high + kerb, Globals::instance->floorLayers);
        if (!floor) return true;
        if (floor->point.y > from.y + kerb) return floor->point.y < from.y + climbs;
    }
    return false;
}

End carryOut(Deed deed, Vec3 start, float walkTakes, Vec3 home, Vec3& end) {
    constexpr float turns = 0.14f, rollTakes = 0.56f;
    put(start);
    steer(deed.way);
    if (deed.isRoll) {
        letPass(turns);
        put(start);
        press("Dodge");
    }
    letPass(deed.isRoll ? rollTakes : walkTakes);
    const End how = follow(end, home);
    steer(Vec3(0));
    return how;
}

std::string tell(Vec3 start, Deed deed) {
    return text::join("flood: from ", start, ", ", deed.isRoll ? "rolling" : "walking", " towards ",
                      start + deed.way * 3.0f, ", he ");
}

class Flood {
public:
    explicit Flood(float stride) : stride(stride) {}

    /// From each start in turn, unless he has been there already; at most so many places.
    void run(const std::vector<Vec3>& starts, std::size_t most = 100000) {
        home = starts.front();
        for (const Vec3& start : starts) {
            if (known.contains(keyOf(start))) continue;
            put(start);
            letPass(0.42f);
            Vec3 place;
            constexpr float pushed = 0.1f;  // by something that stands there
            if (follow(place, home) != End::ground || length(flat(place - start)) > pushed)
                continue;
            remember(place);
            while (!waiting.empty() && places.size() < most) {
                const int next = waiting.front();
                waiting.pop_front();
                explore(next);
                places[std::size_t(next)].isExplored = true;
            }
        }
    }
    void report(const std::vector<Vec3>& exits) const;
    std::size_t size() const { return places.size(); }

private:
    using Key = std::tuple<int, int, int>;
    struct Place {
        Vec3 at;
        bool isSafe = false;  // a fall leads back to here
        bool isExplored = false;
        std::map<int, Deed> next;  // places that he gets to from here, and how
        bool hasExit = false;      // onto something that moves
    };

    Key keyOf(Vec3 place) const {
        const auto cell = [](float at, float size) { return int(std::floor(at / size + 0.5f)); };
        return {cell(place.x, stride), cell(place.y, 1), cell(place.z, stride)};
    }
    int remember(Vec3 place) {
        const auto [found, isNew] = known.try_emplace(keyOf(place), int(places.size()));
        if (isNew) {
            places.push_back({place, distance(player().GetSafePos(), place) < stride});
            waiting.push_back(found->second);
        }
        return found->second;
    }
    void explore(int from);
    std::set<int> findFree(const std::vector<Vec3>& exits) const;
    bool strugglesFree(Vec3 place, const std::set<int>& free) const;
    bool isLockedIn(Vec3 start, Deed deed, const std::set<int>& part,
                    const std::set<int>& free) const;

    const float stride;
    Vec3 home{0};
    std::vector<Place> places;
    std::map<Key, int> known;
    std::deque<int> waiting;
};

void Flood::explore(int from) {
    const Vec3 start = places[std::size_t(from)].at;
    const float walkTakes = std::max(0.28f, stride * 0.21f);
    enterRoomAt(start);
    for (int eighth = 0; eighth < 16; ++eighth) {
        const float angle = glm::radians(45.0f * float(eighth % 8));
        const Deed deed{{std::sin(angle), 0, std::cos(angle)}, eighth >= 8};
        if (deed.isRoll && !isRollWorthwhile(start, deed.way)) continue;
        Vec3 end;
        const End how = carryOut(deed, start, walkTakes, home, end);
        if (how == End::ground ||
            how == End::wedged) {          // who is wedged in may well get on from there
            const int to = remember(end);  // may move all places in memory
            places[std::size_t(from)].next.try_emplace(to, deed);
        } else if (how == End::platform ||
                   (how == End::caught && !places[std::size_t(from)].isSafe)) {
            places[std::size_t(from)].hasExit = true;
        } else if (how == End::lost) {
            logError(tell(start, deed), "falls for ever");
            put(home);
            letPass(0.3f);
        }
    }
}

// --- What is wrong

using Ways = std::vector<std::vector<int>>;  // from each place to others

std::set<int> reach(std::vector<int> from, const Ways& ways) {
    std::set<int> seen(from.begin(), from.end());
    for (std::size_t i = 0; i < from.size(); ++i)
        for (const int next : ways[std::size_t(from[i])])
            if (seen.insert(next).second) from.push_back(next);
    return seen;
}

/// Back to where he began, or to where he gets on by other means than his feet.
std::set<int> Flood::findFree(const std::vector<Vec3>& exits) const {
    constexpr float near = 2.5f;
    Ways back(places.size());
    std::vector<int> ends;
    for (int from = 0; from < int(places.size()); ++from) {
        const Place& place = places[std::size_t(from)];
        for (const auto& [to, deed] : place.next) back[std::size_t(to)].push_back(from);
        const auto isNear = [&](Vec3 exit) { return distance(exit, place.at) < near; };
        if (from == 0 || !place.isExplored || place.hasExit || std::ranges::any_of(exits, isNear))
            ends.push_back(from);
    }
    return reach(std::move(ends), back);
}

/// As a player does who thinks that he is stuck: rolls, and slides along what stands in his way.
bool Flood::strugglesFree(Vec3 place, const std::set<int>& free) const {
    constexpr float aside = 0.5f, moment = 0.1f, tries = 0.7f;  // seconds
    constexpr float same = 0.7f;  // nothing that keeps two places apart is as thin
    constexpr int directions = 12;
    const auto isHere = [&](int one) {
        return distance(places[std::size_t(one)].at, here()) < same;
    };
    for (int i = 0; i < directions; ++i) {
        const auto lean = [&](float more, float seconds) {
            const float angle = glm::radians(360.0f / directions * float(i)) + more;
            steer({std::sin(angle), 0, std::cos(angle)});
            for (; seconds > 0; seconds -= moment) {
                letPass(moment);
                if (std::ranges::any_of(free, isHere)) return true;
            }
            return false;
        };
        put(place);
        lean(0, moment);
        press("Dodge");
        const bool isFree = lean(0, tries) || lean(aside, tries) || lean(-aside, tries);
        steer(Vec3(0));
        if (isFree) return true;
    }
    return false;
}

/// Whether that way leads him there in a player's frames, too, and he stays there.
bool Flood::isLockedIn(Vec3 start, Deed deed, const std::set<int>& part,
                       const std::set<int>& free) const {
    constexpr float same = 1.5f, walkTakes = 1;
    enterRoomAt(start);
    Vec3 end;
    const End how = carryOut(deed, start, walkTakes, home, end);
    const auto isThere = [&](int place) {
        return distance(places[std::size_t(place)].at, end) < same;
    };
    return (how == End::ground || how == End::wedged) && std::ranges::any_of(part, isThere) &&
           !strugglesFree(end, free) && std::ranges::none_of(part, [&](int place) {
               return strugglesFree(places[std::size_t(place)].at, free);
           });
}

/// The ways to where none leads out of. In large steps he confuses the two sides of a wall, and
/// misses narrow ways: there it is looked at again from the entrance.
void Flood::report(const std::vector<Vec3>& exits) const {
    constexpr std::size_t closeBy = 400;  // places
    const std::set<int> free = findFree(exits);
    Ways on(places.size());
    for (std::size_t from = 0; from < places.size(); ++from)
        for (const auto& [to, deed] : places[from].next) on[from].push_back(to);
    constexpr float beside = 4;
    std::set<int> told;
    for (const int from : free) {
        const Place& entrance = places[std::size_t(from)];
        for (const auto& [to, deed] : entrance.next) {
            const auto isHere = [&, to = to](int one) {
                return distance(places[std::size_t(one)].at, places[std::size_t(to)].at) < beside;
            };
            if (free.contains(to) || std::ranges::any_of(told, isHere)) continue;
            const std::set<int> part = reach({to}, on);
            if (stride > 1) {
                Flood again(1);
                again.run({entrance.at}, closeBy);
                again.report(exits);
            } else {
                frameLength = usualFrame;
                const bool isLocked = isLockedIn(entrance.at, deed, part, free);
                frameLength = longFrame;
                if (!isLocked) continue;
                logError(tell(entrance.at, deed), "gets to ", places[std::size_t(to)].at,
                         " and never out again");
            }
            told.insert(part.begin(), part.end());
        }
    }
}

/// Where he stands, where doors let him in, and all ground, also that behind shut gates.
std::vector<Vec3> findStarts() {
    std::vector<Vec3> starts{here()};
    for (const DoorTrigger* door : world().all<DoorTrigger>(true))
        if (const SceneObject* spawn = door->object().child(0)) starts.push_back(spawn->position());
    for (const LevelPlan* plan : world().all<LevelPlan>()) {
        const std::vector<Vec3> ground = plan->ground();
        starts.insert(starts.end(), ground.begin(), ground.end());
    }
    return starts;
}

std::string flood(const Words& words) {
    if (!PlayerGlobal::instance) return "there is no player here";
    const std::vector<Vec3> starts = findStarts(), exits = findExits();
    calmDown();
    Flood flood(number(words, 0, 1));
    flood.run(starts);
    logInfo("flood: ", flood.size(), " places");
    flood.report(exits);
    return "";
}

[[maybe_unused]] const bool told = [] {
    Playthrough::addCommand("flood", flood);
    return true;
}();

}  // namespace
}  // namespace scripted
