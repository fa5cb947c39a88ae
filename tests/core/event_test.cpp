/*
 * Checks that joining a new listener lets go of a handler whose owner is gone, leaving one holder
 * of the pointer.
 */
#include "engine/core/event.h"

#include <gtest/gtest.h>

namespace {
struct Owner : Tracked {};
}  // namespace

TEST(Event, KeepsNothingOfListenersThatAreGoneThoughItIsNeverRaised) {
    Event<> event;
    const auto kept = std::make_shared<int>();
    {
        Owner gone;
        event.join(&gone, [kept] {});
    }
    Owner next;
    event.join(&next, [] {});
    EXPECT_EQ(kept.use_count(), 1);
}
