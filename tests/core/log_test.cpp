/*
 * Checks that a listener hears another thread's lines only once its own thread logs, and in order,
 * and that traces are dropped unless switched on.
 */
#include "engine/core/log.h"

#include <gtest/gtest.h>

#include <thread>

#include "tests/support/test_world.h"

namespace {

TEST(Log, ListenersHearOtherThreadsOnTheirOwn) {
    const LogWatch log;
    std::thread([] { logInfo("from elsewhere"); }).join();
    EXPECT_FALSE(log.has("elsewhere"));
    logInfo("from here");
    EXPECT_EQ(log.all(), (std::vector<std::string>{"from elsewhere", "from here"}));
}

TEST(Log, WhatComesEveryFrameIsToldOnlyWhenAskedFor) {
    const LogWatch log;
    logTrace("a step");
    logging::traceOn = true;
    logTrace("another");
    // The switch is global, so it is put back for later tests.
    logging::traceOn = false;
    EXPECT_EQ(log.all(), std::vector<std::string>{"another"});
}

}  // namespace
