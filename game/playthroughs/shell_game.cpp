// `shell_game`: keeps his eyes on the ghost's pot and smashes it, until the PotParty is won.
#include <stdexcept>

#include "game/playthroughs/ways.h"
#include "game/world/objects/pots/pot_party.h"

namespace scripted {
namespace {

/// From outside of the two rows, so that no other pot breaks; around their end, if need be.
Routine smash(Vec3 pot, Vec3 middle) {
    constexpr float reach = 1.7f, outside = 2.5f, end = 4.2f, exactly = 0.1f;
    const float side = pot.z > middle.z ? 1.0f : -1.0f;
    const float before = here().z > middle.z ? 1.0f : -1.0f;
    if (before != side) {
        co_await goStraight(middle + Vec3(-end, 0, before * outside));
        co_await goStraight(middle + Vec3(-end, 0, side * outside));
    }
    co_await goStraight({pot.x, pot.y, middle.z + side * outside}, exactly);
    co_await goStraight(pot + axis::forward * side * reach, exactly);
    co_await strikeAt(pot);
}

Vec3 middleOf(const std::vector<PartyPot*>& pots) {
    Vec3 sum{0};
    for (const PartyPot* pot : pots) sum += pot->object().position();
    return sum / float(pots.size());
}

Routine playShellGame(Words) {
    constexpr float isSure = 0.4f;
    co_await frame();
    auto* party = world().first<PotParty>();
    if (!party) throw std::runtime_error("there is no PotParty here");
    for (float calm = 0; !party->won; co_await frame()) {
        const bool mayStrike = party->partyActive && party->canSmash && party->selectedPot;
        calm = mayStrike ? calm + Clock::frameTime() : 0;
        if (calm < isSure) continue;
        co_await smash(party->selectedPot->object().position(),
                       middleOf(party->object().getAllInChildren<PartyPot>()));
        calm = 0;
    }
}

[[maybe_unused]] const bool told = [] {
    Playthrough::addTask("shell_game", playShellGame);
    return true;
}();

}  // namespace
}  // namespace scripted
