// `duel Yeti 120` and `duel Yeti 120 strike`: how long somebody lasts against a player who learns when his
// blows land, or one who only strikes, and how often he hurts him. One line in the log. `duel Knight 120
// learn 20` leaves alone who is farther away than that.
#include <map>
#include <memory>
#include <sstream>

#include "game/actors/damageable.h"
#include "game/actors/player_global.h"
#include "game/ai/ai_brain.h"
#include "game/playthroughs/fights.h"
#include "game/playthroughs/foes.h"

namespace scripted {
namespace {

/// What one of them did, and how often he hurt the player, who can't be beaten meanwhile.
class Score {
public:
    void watch(const AI_Brain* foe) {
        PlayerGlobal& player = *PlayerGlobal::instance;
        const int now = player.GetHealth();
        if (now < playersHealth) {
            ++hits;
            ++hitsDuring[state];
            lost += playersHealth - now;
            player.HealToFull();
        }
        playersHealth = player.GetHealth();
        if (!foe) return;
        if (foe->dmg) health = foe->dmg->currentHealth;
        if (!std::exchange(isKnown, true) || foe->GetState() != state) ++moves[foe->GetState()];
        state = foe->GetState();
    }
    std::string text() const {
        std::ostringstream line;
        line << hits << " hits, " << foes::countLessons() - lessonsBefore << " of them new ("
             << lost << " health) during";
        tell(hitsDuring, line);
        line << ", has " << health << " left;";
        tell(moves, line);
        return line.str();
    }

private:
    using Moves = std::map<AI_Brain::AIState, int>;

    static void tell(const Moves& moves, std::ostream& to) {
        for (const auto& [move, times] : moves) to << ' ' << enumName(move) << ' ' << times;
    }

    int playersHealth = 0;
    int hits = 0, lost = 0;
    int lessonsBefore = foes::countLessons();
    float health = 0;
    bool isKnown = false;
    AI_Brain::AIState state{};
    Moves moves, hitsDuring;
};

struct Duel {
    Arena arena;
    float range;  // within which he counts
    Score score;
    float lastSeen = 0;
};

/// Beside the player's moves, some of which take longer than one of his foe's.
Routine keepScore(std::shared_ptr<Duel> duel) {
    for (;;) {
        const AI_Brain* foe = foes::nearest(duel->arena.middle, duel->range, duel->arena.name);
        if (foe) duel->lastSeen = Clock::time();
        duel->score.watch(foe);
        co_await nextFrame();
    }
}

Routine fightDuel(Words words) {
    constexpr float around = 40, wherever = 200;  // units; some take a long run-up
    constexpr float isSure = 6;                   // seconds; some vanish for a moment
    const std::string name = words.at(0);
    const bool onlyStrikes = words.size() > 2 && words[2] == "strike";
    co_await frame();
    const float begin = Clock::time(), end = begin + number(words, 1);
    const Arena arena{here(), number(words, 3, around), name, !onlyStrikes};
    const auto duel = std::make_shared<Duel>(arena, number(words, 3, wherever));
    duel->lastSeen = begin;
    RoutineHandle score = Routines::start(*PlayerGlobal::instance, keepScore(duel));
    while (Clock::time() < std::min(end, duel->lastSeen + isSure)) co_await makeMove(duel->arena);
    steer(Vec3(0));
    score.stop();
    logInfo("DUEL ", name, onlyStrikes ? " strike" : " learn",
            Clock::time() < end ? ": beaten after " : ": stands after ", duel->lastSeen - begin,
            " s, ", duel->score.text());
}

[[maybe_unused]] const bool told = [] {
    Playthrough::addTask("duel", fightDuel);
    return true;
}();

}  // namespace
}  // namespace scripted
