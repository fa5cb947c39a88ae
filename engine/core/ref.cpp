#include "engine/core/ref.h"

#include <cstdio>
#include <cstdlib>
#include <deque>
#include <stdexcept>

// Slot 0 keeps generation 0 for ever: it is what an empty reference looks at.
std::uint32_t Tracked::generations[slotCount];

namespace {

struct Slots {
    std::uint32_t next = 1;
    std::deque<std::uint32_t> free;
};

// Never destroyed: statics of the game may hold tracked things until the very end.
Slots& slots() {
    static Slots& all = *new Slots;
    return all;
}

}  // namespace

Tracked::Tracked() {
    Slots& all = slots();
    // The longest unused slot first, so that a generation number takes longest to come round.
    constexpr std::size_t restingSlots = 1024;
    if (all.free.size() > restingSlots || (all.next == slotCount && !all.free.empty())) {
        slot = all.free.front();
        all.free.pop_front();
    } else if (all.next < slotCount) {
        slot = all.next++;
        generations[slot] = 1;
    } else {
        std::fputs("Out of room: more than four million living objects and components\n", stderr);
        std::abort();
    }
}

Tracked::~Tracked() {
    if (++generations[slot] == 0) generations[slot] = 1;
    slots().free.push_back(slot);
}

void followedEmptyReference() {
    throw std::runtime_error("followed a reference to something that is gone or was never set");
}
