// What the player of a playthrough does on his way, from `walk` to `heal` (docs/playthroughs.md).
#include "game/playthroughs/ways.h"

#include <stdexcept>

#include "engine/input/scripted_input.h"
#include "engine/scene/inspect.h"
#include "engine/scene/scenes.h"
#include "game/actors/player_global.h"
#include "game/places/button_prompt_area.h"
#include "game/playthroughs/fights.h"
#include "game/playthroughs/foes.h"
#include "game/rooms/game_room.h"
#include "game/rooms/light_night.h"

namespace scripted {
namespace {

// --- Walking

/// Tells in each frame of a walk whether it is over.
class Walk {
public:
    static constexpr float usuallyClose = 0.35f;

    explicit Walk(Vec3 goal, float close = usuallyClose) : goal(goal), close(close) {}
    explicit Walk(const Words& words) : Walk(placeIn(words), number(words, 2, usuallyClose)) {}

    const Vec3 goal;
    bool hasLeft = false;  // through a doorway
    float patience = 10;   // seconds without getting nearer

    /// Somebody may stand in the very place: beside it is there, too. Throws once he gets no nearer.
    bool isOver() {
        constexpr float beside = 1.5f, besideAfter = 1.5f;
        const float passed = countFrame();
        if (hasLeft) return true;
        const float toGo = length(flat(goal - here()));
        inVain += passed;
        if (toGo < nearest - 0.05f) nearest = toGo, inVain = 0;
        if (toGo < close || (toGo < beside && inVain > besideAfter)) return true;
        if (inVain > patience) giveUp("the player gets no farther than");
        return false;
    }
    /// He has hardly moved for a second.
    bool isBlocked() const { return stood > 1 && !PlayerGlobal::instance->InputPaused(); }

private:
    float countFrame() {
        constexpr float longestFrame = 0.2f, leap = 4, step = 0.4f;
        const float passed = Clock::unscaledTime() - std::exchange(when, Clock::unscaledTime());
        const Vec3 before = std::exchange(last, here());
        const bool wasInTheAir = !std::exchange(stands, PlayerGlobal::instance->IsOnGround());
        if (passed > longestFrame) return passed;  // he did something else meanwhile
        const bool isFall =                        // leads back, also who took no damage
            wasInTheAir || PlayerGlobal::instance->DidJustTakeDamageHole();
        hasLeft =
            player != PlayerGlobal::instance.get() || (distance(before, last) > leap && !isFall);
        stood += passed;
        if (distance(last, stoodAt) > step) stoodAt = last, stood = 0;
        return passed;
    }

    const float close;
    const PlayerGlobal* const player = PlayerGlobal::instance.get();
    float when = Clock::unscaledTime();
    Vec3 last = here(), stoodAt = last;
    bool stands = true;
    float stood = 0, nearest = 1e6f, inVain = 0;
};

/// Lets the stick go; who has come through a doorway waits until he may act.
Routine stop(const Walk& way) {
    constexpr float arrives = 0.7f, longest = 8;
    steer(Vec3(0));
    for (float free = 0, left = longest; way.hasLeft && free < arrives && left > 0;) {
        co_await frame();
        const float passed = Clock::unscaledFrameTime();
        free = PlayerGlobal::instance->InputPaused() ? 0 : free + passed;
        left -= passed;
    }
}

Routine walk(Words words) {
    co_await frame();
    Walk way(words);
    while (!way.isOver()) {
        steer(wayTo(way.goal));
        co_await frame();
    }
    co_await stop(way);
}

Routine straight(Words words) {
    co_await frame();
    co_await goStraight(placeIn(words));
}

Routine go(Words words) {
    constexpr float range = 9, blowTakes = 0.4f, rollTakes = 0.5f, rollLength = 4;
    constexpr float fightsFor = 12, walksFor = 5;  // seconds: some can't be beaten
    constexpr float goesRoundFor = 0.5f;
    constexpr int blowsBefore = 4;
    co_await frame();
    Walk way(words);
    way.patience = 45;
    float fought = 0, walksUntil = 0;
    float aside = 120;  // degrees
    int blows = 0;
    while (!way.isOver()) {
        const float now = Clock::unscaledTime();
        if (now > walksUntil && foes::isSomebodyComing(here())) {
            co_await makeMove({here(), range});
            fought += Clock::unscaledTime() - now;
            if (fought > fightsFor) fought = 0, walksUntil = now + walksFor;
        } else {
            const Vec3 ahead = wayTo(way.goal);
            steer(ahead);
            if (way.isBlocked() && blows == blowsBefore) {  // by a corner, or what lies there
                blows = 0;
                steer(turnAbout(axis::up, aside) * ahead);
                aside = -aside;
                co_await pause(goesRoundFor);
            } else if (way.isBlocked()) {  // by bushes, or a pot
                ++blows;
                press("Attack");
                co_await pause(blowTakes);
            } else if (PlayerGlobal::instance->DidJustTakeDamage() && isFree(ahead, rollLength)) {
                press("Dodge");  // through what has hurt him
                co_await pause(rollTakes);
            }
            co_await frame();
        }
    }
    co_await stop(way);
}

}  // namespace

Routine goStraight(Vec3 goal, float close) {
    Walk way(goal, close);
    while (!way.isOver()) {
        steer(unit(flat(goal - here())));
        co_await frame();
    }
    co_await stop(way);
}

/// Until he may act, or for so long that he may not.
Routine wake() {
    constexpr float longest = 10;
    for (float left = longest; PlayerGlobal::instance->InputPaused() && left > 0;
         left -= Clock::unscaledFrameTime())
        co_await frame();
}

Routine strikeAt(Vec3 goal) {
    constexpr float turns = 0.1f, blowTakes = 0.4f;
    constexpr int mostPresses = 3;  // somebody may hit him as he presses
    bool struck = false;
    for (int presses = 0; !struck; ++presses) {
        if (presses == mostPresses) giveUp("the player can't strike at");
        co_await wake();
        steer(unit(flat(goal - here())));
        co_await pause(turns);
        press("Attack");
        co_await frame();  // the blow goes where the stick points
        steer(Vec3(0));
        for (float left = blowTakes; left > 0; left -= Clock::unscaledFrameTime()) {
            struck = struck || PlayerGlobal::instance->IsSlashing();
            co_await frame();
        }
    }
}

namespace {

/// Of `until at 23.5 -17`: whether he stands near there.
bool isAt(const Words& words) {
    return PlayerGlobal::instance && length(flat(placeIn(words) - here())) < number(words, 2, 1.5f);
}

/// Of `until room Cellar`.
bool isRoom(const Words& words) {
    const GameRoom* room = GameRoom::currentRoom.get();
    return !words.empty() && room && room->object().name == words[0];
}

/// Of `until time night`.
bool isTime(const Words& words) {
    return !words.empty() && words[0] == (LightNight::nightTime ? "night" : "day");
}

// --- What he does there

Routine talk(Words words) {
    constexpr float readsFor = 0.5f;
    const float isSure = number(words, 0, 0.7f);
    co_await frame();
    for (float free = 0, read = 0; free < isSure; co_await frame()) {
        const float passed = Clock::unscaledFrameTime();
        const bool isHeld = PlayerGlobal::instance->InputPaused() &&
                            !PlayerGlobal::instance->DidJustTakeDamage();  // nor by a blow
        free = PlayerGlobal::instance->InputPaused() ? 0 : free + passed;
        read = isHeld ? read + passed : 0;
        if (read < readsFor) continue;
        read = 0;
        press("Action");
    }
}

/// Something near him has taken his "Action", and says so for a moment.
bool isAnswered() {
    const auto prompts = world().all<ButtonPromptArea>();
    return std::any_of(prompts.begin(), prompts.end(), [](const ButtonPromptArea* one) {
        return one->triggered && one->timer > 0 && one->timer < 1;
    });
}

Routine take(Words words) {
    constexpr float stands = 0.45f, looks = 0.4f;
    constexpr int mostPresses = 3;  // somebody may hit him as he presses
    bool taken = false;
    for (int presses = 0; !taken; ++presses) {
        if (presses == mostPresses) giveUp("nothing takes the player's \"Action\" at");
        co_await go(words);
        co_await pause(stands);
        co_await wake();
        press("Action");
        for (float left = looks; left > 0; left -= Clock::unscaledFrameTime()) {
            co_await frame();
            taken = taken || isAnswered();
        }
    }
    co_await talk({});
}

/// Through a door that opens to "Action". One that was never used comes up at the first.
Routine enter(Words words) {
    constexpr float opens = 1.5f;
    constexpr int mostPresses = 10;
    if (words.size() != 3) throw std::runtime_error("needs a scene and a place");
    const std::string scene = words[0];
    const Words door(words.begin() + 1, words.end());
    for (int presses = 0; !scenes::isOpen(scene); ++presses) {
        if (presses == mostPresses) giveUp("no door opens to the player at");
        co_await go(door);
        if (scenes::isOpen(scene)) break;  // the last press has led him through
        press("Action");
        co_await pause(opens);
        co_await wake();  // he may be on his way through
    }
    co_await talk({});
}

Routine hit(Words words) {
    co_await frame();
    const Vec3 goal = placeIn(words);
    for (int left = int(number(words, 2, 1)); left > 0; --left) co_await strikeAt(goal);
}

Routine roll(Words words) {
    constexpr float turns = 0.1f, rollTakes = 0.6f;
    co_await frame();
    steer(unit(flat(placeIn(words) - here())));
    co_await pause(turns);
    press("Dodge");
    co_await pause(rollTakes);
    steer(Vec3(0));
}

Routine shoot(Words words) {
    constexpr float turns = 0.15f, usualDraw = 0.6f, settles = 0.2f, lowers = 0.3f;
    co_await frame();
    const Vec3 way = unit(flat(placeIn(words) - here()));
    ScriptedInput& hands = Playthrough::hands();
    steer(way);
    hands.press("LockMoveAim");
    co_await pause(turns);
    hands.press("Shoot");
    co_await pause(number(words, 2, usualDraw));
    hands.release("Shoot");
    co_await pause(settles);
    hands.release("LockMoveAim");
    steer(Vec3(0));
    co_await pause(lowers);
}

// --- The game as such

/// From the title into the first save.
Routine begin(Words) {
    constexpr float titleTakes = 1.5f, menuTakes = 0.6f, arrives = 0.7f;
    const auto rest = [](float seconds) -> Routine {
        const float end = Clock::unscaledTime() + seconds;
        co_await until([&] { return Clock::unscaledTime() >= end; });
    };
    const auto isMenuOpen = [] {
        return inspect::value(inspect::find("Interface/Saves"), "SaveMenu.hasControl") == "True";
    };
    co_await until([] { return scenes::isOpen("TitleScreen"); });
    co_await rest(titleTakes);
    press("MenuOk");
    co_await until(isMenuOpen);
    for (int presses = 0; presses < 2; ++presses) {
        co_await rest(menuTakes);
        press("MenuOk");
    }
    co_await until([] { return !scenes::isOpen("TitleScreen") && PlayerGlobal::instance; });
    co_await rest(arrives);
    co_await talk({});
}

std::string heal(const Words&) {
    static struct Heart : Tracked {
    } heart;
    PlayerGlobal::did.leave(&heart);
    PlayerGlobal::did.join(&heart, [](PlayerDeed deed) {
        if (deed == PlayerDeed::gotHit) healInTime();
    });
    isHealed = true;
    return "";
}

[[maybe_unused]] const bool told = [] {
    Playthrough::addTask("walk", walk);
    Playthrough::addTask("go", go);
    Playthrough::addTask("straight", straight);
    Playthrough::addTask("take", take);
    Playthrough::addTask("talk", talk);
    Playthrough::addTask("enter", enter);
    Playthrough::addTask("begin", begin);
    Playthrough::addTask("hit", hit);
    Playthrough::addTask("roll", roll);
    Playthrough::addTask("shoot", shoot);
    Playthrough::addCommand("heal", heal);
    Playthrough::addCondition("at", isAt);
    Playthrough::addCondition("room", isRoom);
    Playthrough::addCondition("time", isTime);
    return true;
}();

}  // namespace
}  // namespace scripted
