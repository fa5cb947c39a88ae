// `spar enemies/grunt 60 circle`: what somebody does to the player who stands, circles or strikes, and
// what is done to him. One line in the log tells; tools/spar.sh asks all enemies.
#include <stdexcept>

#include "engine/scene/scenes.h"
#include "game/actors/damageable_character.h"
#include "game/actors/player_global.h"
#include "game/playthroughs/scripted_player.h"
#include "game/world/objects/drop_soul.h"

namespace scripted {
namespace {

// The tally of one fight. Blows are found by comparing health with the last call of watch, so
// several between two calls count as one. Both healths start at 0, which lets the first call only
// take the measure.
struct Bout {
    int hits = 0, isHit = 0;
    float diesAfter = 0;  // seconds
    bool isLost = false;  // far below the floor
    float floor = 0;
    Vec3 lastFooting{0};

    int playersHealth = 0;
    float health = 0;

    void watch(SceneObject& enemy, float since) {
        constexpr float belowFloor = -3;
        PlayerGlobal& player = *PlayerGlobal::instance;
        if (player.GetHealth() < playersHealth) {
            // Healed before his health is stored below, so the next blow is measured from full
            // hearts and he outlasts the bout.
            ++hits;
            player.HealToFull();
        }
        playersHealth = player.GetHealth();
        // With the floor at 0, an enemy at -0.1 still has footing, one at -1 no longer, and one at
        // -3.5 is lost for good. The log then names the last place before the fall.
        if (enemy.position().y > floor - 0.2f) lastFooting = enemy.position();
        isLost = isLost || enemy.position().y < floor + belowFloor;
        float now = 0;
        // Each part counts as no less than zero: parts at 5 and -2 make 5, so damage beyond death
        // doesn't lower the sum.
        for (const Damageable* part : enemy.getAllInChildren<Damageable>(true))
            now += std::max(part->currentHealth, 0.0f);
        if (now < health) ++isHit;
        health = now;
        const auto* dmg = enemy.getInChildren<Damageable>();
        if (dmg && !dmg->IsAlive()) diesAfter = since;
    }
};

// One step of an attack, to be called again and again. Out of reach it only steers and returns at
// once; within reach it strikes and waits for the blow. He halts where there is no ground one unit
// ahead.
Routine strikeAt(Vec3 enemy) {
    constexpr float reach = 2, blowTakes = 0.4f;
    const Vec3 way = flat(enemy - here());
    steer(isGround(here() + unit(way)) ? unit(way) : Vec3(0));
    if (length(way) > reach) co_return;
    press("Attack");
    co_await pause(blowTakes);
}

// Sideways around the middle, plus a pull back to the radius: at distance 4 the pull is 0, at 6 it
// is 2 inwards, at 2 it is 2 outwards. On the middle itself, forward stands in for the missing
// direction.
void circle(Vec3 middle) {
    constexpr float radius = 4, pace = 0.38f;
    const Vec3 out = flat(here() - middle);
    const Vec3 outwards = out == Vec3(0) ? axis::forward : unit(out);
    steer(pace * unit(Vec3(outwards.z, 0, -outwards.x) + outwards * (radius - length(out))));
}

/// Blows push him, and this floor has edges.
void stand(Vec3 home) {
    constexpr float pushed = 2;
    const Vec3 way = flat(home - here());
    steer(length(way) > pushed ? unit(way) : Vec3(0));
}

Routine spar(Words words) {
    constexpr float away = 7, untilSoul = 5, belowFloor = 3;
    if (words.size() < 3) throw std::runtime_error("spar needs an enemy, seconds and a manner");
    const std::string manner = words[2];
    co_await frame();
    const Vec3 home = here();
    const Ref<SceneObject> enemy =
        spawn(templates::find(words[0]), home + axis::forward * away, turnAbout(axis::up, 180));
    if (!enemy) throw std::runtime_error("spar: no enemy " + words[0]);
    Bout bout;
    bout.floor = home.y;
    const float begin = Clock::unscaledTime(), end = begin + number(words, 1);
    // In the manner `strike` a pass can last a whole blow, so the watch looks less often than once
    // a frame.
    while (enemy && bout.diesAfter <= 0 && !bout.isLost && Clock::unscaledTime() < end) {
        bout.watch(*enemy, Clock::unscaledTime() - begin);
        // Put back home once he is more than 3 below it, so that a fall doesn't end the bout.
        if (here().y < home.y - belowFloor) PlayerGlobal::instance->object().setPosition(home);
        if (manner == "stand") stand(home);
        if (manner == "circle") circle(home);
        if (manner == "strike") co_await strikeAt(enemy->position());
        co_await frame();
    }
    steer(Vec3(0));
    // An enemy that has vanished counts as dead, even if no call of watch saw it die.
    const bool isDead = !enemy || bout.diesAfter > 0;
    const float diedAt = Clock::unscaledTime();
    bool leavesSoul = false;
    // A soul may take a while to appear, so it is awaited for up to 5 seconds, but only after a
    // death.
    while (isDead && !leavesSoul && Clock::unscaledTime() < diedAt + untilSoul) {
        leavesSoul = world().first<DropSoul>() != nullptr;
        PlayerGlobal::instance->HealToFull();  // halves of the dead one go on
        co_await frame();
    }
    logInfo("SPAR ", words[0], " ", manner, ": hits ", bout.hits, ", is hit ", bout.isHit,
            bout.isLost ? text::join(", LEAVES THE LEVEL at ", bout.lastFooting) : "",
            isDead ? ", dies after " : ", lives ", Clock::unscaledTime() - begin,
            leavesSoul ? " s, leaves a soul" : " s");
}

[[maybe_unused]] const bool told = [] {
    Playthrough::addTask("spar", spar);
    return true;
}();

}  // namespace
}  // namespace scripted
