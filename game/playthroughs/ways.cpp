// What the player of a playthrough does on his way, from `walk` to `heal` (docs/playthroughs.md).
#include <stdexcept>

#include "engine/input/scripted_input.h"
#include "game/actors/player_global.h"
#include "game/playthroughs/fights.h"
#include "game/playthroughs/foes.h"

namespace scripted {
namespace {

// --- Walking

/// Tells when he is there, and whether he gets nearer.
class Arrival {
public:
    explicit Arrival(const Words& words) : goal(placeIn(words)), close(number(words, 2, 0.35f)) {}

    const Vec3 goal;

    /// Somebody may stand in the very place: beside it is there, too.
    bool isThere() {
        constexpr float beside = 1.5f, besideAfter = 1.5f, patience = 20;
        const float toGo = length(flat(goal - here()));
        const float now = Clock::unscaledTime();
        if (toGo < nearest - 0.05f) nearest = toGo, nearestWhen = now;
        const float sinceThen = now - nearestWhen;
        if (sinceThen > patience)
            throw std::runtime_error(text::join("the player gets no farther than ", here()));
        return toGo < close || (toGo < beside && sinceThen > besideAfter);
    }
    /// What he did meanwhile was no walk.
    void startAgain() { nearest = 1e6f; }

private:
    const float close;
    float nearest = 1e6f, nearestWhen = 0;
};

Routine walkOn(Words words, bool knowsPath) {
    co_await frame();
    Arrival arrival(words);
    while (!arrival.isThere()) {
        steer(knowsPath ? wayTo(arrival.goal) : unit(flat(arrival.goal - here())));
        co_await frame();
    }
    steer(Vec3(0));
}

Routine walk(Words words) { return walkOn(std::move(words), true); }
Routine straight(Words words) { return walkOn(std::move(words), false); }

Routine go(Words words) {
    constexpr float range = 9, fightsFor = 12, walksFor = 5;  // seconds: some can't be beaten
    co_await frame();
    Arrival arrival(words);
    float fought = 0, walksUntil = 0;
    while (!arrival.isThere()) {
        const float now = Clock::unscaledTime();
        if (now > walksUntil && foes::isSomebodyComing(here())) {
            co_await makeMove({here(), range});
            arrival.startAgain();
            fought += Clock::unscaledTime() - now;
            if (fought > fightsFor) fought = 0, walksUntil = now + walksFor;
        } else {
            steer(wayTo(arrival.goal));
            co_await frame();
        }
    }
    steer(Vec3(0));
}

// --- What he does there

Routine talk(Words words) {
    constexpr float readsFor = 0.5f;
    const float isSure = number(words, 0, 0.7f);
    co_await frame();
    for (float free = 0, read = 0; free < isSure; co_await frame()) {
        const float passed = Clock::unscaledFrameTime();
        const bool isHeld = PlayerGlobal::instance->InputPaused();
        free = isHeld ? 0 : free + passed;
        read = isHeld ? read + passed : 0;
        if (read < readsFor) continue;
        read = 0;
        press("Action");
    }
}

Routine take(Words words) {
    constexpr float stands = 0.45f, looks = 0.4f;
    co_await go(std::move(words));
    co_await pause(stands);
    press("Action");
    co_await pause(looks);
    co_await talk({});
}

Routine hit(Words words) {
    constexpr float turns = 0.1f, blowTakes = 0.45f;
    co_await frame();
    const Vec3 goal = placeIn(words);
    for (int left = int(number(words, 2, 1)); left > 0; --left) {
        steer(unit(flat(goal - here())));
        co_await pause(turns);
        steer(Vec3(0));
        press("Attack");
        co_await pause(blowTakes);
    }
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

// --- His hearts

std::string heal(const Words&) {
    static struct Heart : Tracked {
    } heart;
    PlayerGlobal::did.leave(&heart);
    PlayerGlobal::did.join(&heart, [](PlayerDeed deed) {
        if (deed != PlayerDeed::gotHit || PlayerGlobal::instance->GetHealth() > 1) return;
        PlayerGlobal::instance->HealToFull();
        logInfo("Playthrough: the player has all his hearts again");
    });
    return "";
}

[[maybe_unused]] const bool told = [] {
    Playthrough::addTask("walk", walk);
    Playthrough::addTask("go", go);
    Playthrough::addTask("straight", straight);
    Playthrough::addTask("take", take);
    Playthrough::addTask("talk", talk);
    Playthrough::addTask("hit", hit);
    Playthrough::addTask("shoot", shoot);
    Playthrough::addCommand("heal", heal);
    return true;
}();

}  // namespace
}  // namespace scripted
