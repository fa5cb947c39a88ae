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

#include "engine/input/scripted_input.h"
#include "engine/physics/body.h"
#include "engine/physics/collider.h"
#include "engine/physics/physics.h"
#include "game/actors/movement/ground_sensor.h"
#include "game/actors/player/player_movement_control.h"
#include "game/actors/player_global.h"
#include "game/core/globals.h"
#include "game/core/screen_fade.h"
#include "game/places/door_trigger.h"
#include "game/places/game_room.h"
#include "game/playthroughs/scripted_player.h"
#include "game/world/plan/level_plan.h"

namespace scripted {
namespace {

/// The game's own frames, long ones: nobody watches.
void letPass(int frames) {
    constexpr double seconds = 0.14;
    for (int i = 0; i < frames; ++i) world().frame(seconds);
}

PlayerGlobal& player() { return *PlayerGlobal::instance; }

// --- The level stands still

/// What would fight, talk, hurt or lead away.
constexpr const char* busy[] = {"DoorTrigger",
                                "DoorTransitionTrigger",
                                "CrackUseDoor",
                                "ForestBuggy",
                                "Cutscene",
                                "NPCTrigger",
                                "MessageTrigger",
                                "PlayerAreaTriggerKey",
                                "EnemyWaveController",
                                "SpikeTrap",
                                "RotatorLaser",
                                "EyeLaser",
                                "AI_Brain"};

/// What would rise or fall below him.
constexpr const char* moving[] = {"Elevator", "RaisingPlatform", "FallingPlatform", "DropPlatform",
                                  "SlamBlock"};

/// Near these he gets away by other means than his feet.
constexpr const char* exits[] = {
    "DoorTrigger",  "CrackUseDoor",     "ForestBuggy", "Ladder",          "VineLadder", "Elevator",
    "HookshotPost", "MushroomPlatform", "HitKey",      "ButtonTargetKey", "FrogLever",  "Bush"};

std::vector<const Type*> typesOf(std::span<const char* const> names) {
    std::vector<const Type*> found;
    for (const char* name : names) {
        found.push_back(types::find(name));
        if (!found.back()) throw std::runtime_error(text::join("flood.cpp knows no ", name));
    }
    return found;
}

std::vector<Component*> findAll(std::span<const char* const> names) {
    const std::vector<const Type*> kinds = typesOf(names);
    std::vector<Component*> found = world().all<Component>(true);
    std::erase_if(found, [&](const Component* one) {
        return std::ranges::none_of(kinds,
                                    [&](const Type* kind) { return one->type().isA(*kind); });
    });
    return found;
}

std::vector<Vec3> findExits() {
    std::vector<Vec3> found;
    for (const Component* one : findAll(exits)) {
        found.push_back(one->object().position());
        for (const SceneObject& child : one->object().children()) found.push_back(child.position());
    }
    return found;
}

void calmDown() {
    for (Component* one : findAll(busy)) one->object().setOn(false);
    for (Component* one : findAll(moving)) one->setEnabled(false);
    if (ScreenFade::instance) ScreenFade::instance->overrideFade = true;
    player().SetGodMode(true);
}

void put(Vec3 place) {
    if (player().InputPaused()) player().UnPauseInput_Cutscene();
    player().HealToFull();  // water hurts whatever he is
    player().object().setPosition(place);
    if (Body* body = player().object().get<Body>()) body->setVelocity(Vec3(0));
    auto& movement = *player().object().get<PlayerMovementControl>();
    movement.SetVelocity(Vec3(0));
    movement.SetVerticalSpeed(0);
}

// --- Where he gets to

enum class End { ground, wedged, platform, caught, lost };

class Flood {
public:
    explicit Flood(float stride) : stride(stride) {}

    /// From each start in turn, unless he has been there already; at most so many places.
    void run(const std::vector<Vec3>& starts, std::size_t most = 100000) {
        home = starts.front();
        for (const Vec3& start : starts) {
            if (known.contains(keyOf(start))) continue;
            put(start);
            letPass(3);
            Vec3 place;
            // Something may stand there that pushes him elsewhere.
            if (follow(place) != End::ground || distance(place, start) > stride) continue;
            remember(place);
            while (!waiting.empty() && places.size() < most) {
                const int next = waiting.front();
                waiting.pop_front();
                explore(next);
            }
        }
    }
    void report(const std::vector<Vec3>& exits) const;
    std::size_t size() const { return places.size(); }

private:
    using Key = std::tuple<int, int, int>;
    struct Place {
        Vec3 at;
        std::set<int> next;    // places that he gets to from here
        bool hasExit = false;  // onto something that moves
    };

    Key keyOf(Vec3 place) const {
        const auto cell = [](float at, float size) { return int(std::floor(at / size + 0.5f)); };
        return {cell(place.x, stride), cell(place.y, 1), cell(place.z, stride)};
    }
    int remember(Vec3 place) {
        const auto [found, isNew] = known.try_emplace(keyOf(place), int(places.size()));
        if (isNew) {
            places.push_back({place});
            waiting.push_back(found->second);
        }
        return found->second;
    }
    void explore(int from);
    End follow(Vec3& place);

    const float stride;
    Vec3 home{0};
    std::vector<Place> places;
    std::map<Key, int> known;
    std::deque<int> waiting;
};

void enterRoomAt(Vec3 place) {
    GameRoom* outside = nullptr;
    for (const Ref<GameRoom>& room : GameRoomManager::roomList) {
        if (!room) continue;
        if (room->outSideRoom) outside = room.get();
        if (!room->object().get<Collider>() || !room->PointInsideRoom(place + axis::up)) continue;
        if (!room->IsCurrentRoom()) room->ActivateRoom();
        return;
    }
    if (outside && !outside->IsCurrentRoom()) outside->ActivateRoom();
}

/// Rolls carry him over gaps as if he stood, and some floors fall with him.
bool stands(Vec3 before) {
    constexpr float falls = 0.05f;
    const auto* sensor = player().object().get<GroundSensor>();
    return sensor->onGround && sensor->coyoteTime <= 0 && !player().IsDashing() &&
           here().y > before.y - falls;
}

End Flood::follow(Vec3& place) {
    constexpr int longest = 45, wayBack = 150, lets = 3;  // frames
    constexpr float deep = 60;
    for (int frame = 0; frame < longest; ++frame) {
        const Vec3 before = std::exchange(place, here());
        if (player().IsDrowning() || !player().CanCollide()) {
            steer(Vec3(0));
            player().OverrideSafePos(home);
            for (int i = 0; i < wayBack && (player().IsDrowning() || !player().CanCollide()); ++i)
                letPass(1);
            return End::caught;
        }
        if (player().IsOnMovingPlatform()) return End::platform;
        if (frame > 0 && stands(before)) return End::ground;
        if (frame == lets) steer(Vec3(0));
        letPass(1);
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

void Flood::explore(int from) {
    const Vec3 start = places[std::size_t(from)].at;
    const int walks = std::max(2, int(std::ceil(stride * 1.5f)));  // frames
    constexpr int rolls = 4;
    enterRoomAt(start);
    for (int eighth = 0; eighth < 16; ++eighth) {
        const float angle = glm::radians(45.0f * float(eighth % 8));
        const Vec3 way{std::sin(angle), 0, std::cos(angle)};
        const bool isRoll = eighth >= 8;
        if (isRoll && !isRollWorthwhile(start, way)) continue;
        put(start);
        steer(way);
        if (isRoll) {
            letPass(1);
            put(start);
            press("Dodge");
        }
        letPass(isRoll ? rolls : walks);
        Vec3 end;
        const End how = follow(end);
        steer(Vec3(0));
        if (how == End::ground ||
            how == End::wedged) {          // who is wedged in may well get on from there
            const int to = remember(end);  // may move all places in memory
            places[std::size_t(from)].next.insert(to);
        } else if (how == End::platform) {
            places[std::size_t(from)].hasExit = true;
        } else if (how == End::lost) {
            logError("flood: from ", start, " he falls for ever, ", isRoll ? "rolling" : "walking",
                     " towards ", start + way * 3.0f);
            put(home);
            letPass(2);
        }
    }
}

// --- What is wrong

using Ways = std::vector<std::vector<int>>;  // from each place to others

std::set<int> reach(int from, const Ways& ways) {
    std::vector<int> all{from};
    std::set<int> seen{from};
    for (std::size_t i = 0; i < all.size(); ++i)
        for (const int next : ways[std::size_t(all[i])])
            if (seen.insert(next).second) all.push_back(next);
    return seen;
}

/// In large steps he misses narrow ways.
bool isLeftOnCloserLook(Vec3 place) {
    constexpr std::size_t most = 150;
    Flood flood(1);
    flood.run({place}, most);
    return flood.size() >= most;
}

/// A part that some way leads into, and none out of.
void Flood::report(const std::vector<Vec3>& exits) const {
    constexpr float near = 2.5f;
    constexpr std::size_t smallest = 20;  // places
    logInfo("flood: ", places.size(), " places");
    Ways on(places.size()), back(places.size());
    for (std::size_t from = 0; from < places.size(); ++from)
        for (const int to : places[from].next) {
            on[from].push_back(to);
            back[std::size_t(to)].push_back(int(from));
        }
    const auto isLeft = [&](int at) {
        const Place& place = places[std::size_t(at)];
        return place.hasExit || std::ranges::any_of(exits, [&](Vec3 exit) {
                   return distance(exit, place.at) < near;
               });
    };
    std::set<int> judged;
    for (int from = 0; from < int(places.size()); ++from) {
        if (judged.contains(from)) continue;
        const std::set<int> ahead = reach(from, on), before = reach(from, back);
        std::set<int> part;  // from each of its places he gets to each other
        std::ranges::set_intersection(ahead, before, std::inserter(part, part.end()));
        judged.insert(part.begin(), part.end());
        const auto entrance =
            std::ranges::find_if(before, [&](int at) { return !part.contains(at); });
        const bool isScenery = before.size() < smallest;  // ground that nobody gets to
        if (part.size() < ahead.size() || entrance == before.end() || isScenery ||
            std::ranges::any_of(part, isLeft) || isLeftOnCloserLook(places[std::size_t(from)].at))
            continue;
        logError("flood: who gets from ", places[std::size_t(*entrance)].at, " to ",
                 places[std::size_t(from)].at, " is locked in, in ", part.size(), " places");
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
    const std::vector<Vec3> starts = findStarts(), exits = findExits();
    calmDown();
    letPass(10);
    Flood flood(number(words, 0, 1));
    flood.run(starts);
    flood.report(exits);
    return "";
}

[[maybe_unused]] const bool told = [] {
    Playthrough::addCommand("flood", flood);
    Playthrough::addCommand("put", [](const Words& words) -> std::string {
        const Vec3 place{number(words, 0), number(words, 1), number(words, 2)};
        enterRoomAt(place);
        player().SetPosition(place);
        return "";
    });
    return true;
}();

}  // namespace
}  // namespace scripted
