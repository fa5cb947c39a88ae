#include <gtest/gtest.h>

#include "game/ai/ai_brain.h"
#include "game/core/screen_fade.h"
#include "game/ui/title/title_screen.h"

namespace {

/// Tests share one process, as games after each other do: nothing of one reaches into the next.
class FreshRun : public testing::EmptyTestEventListener {
    void OnTestStart(const testing::TestInfo&) override {
        TitleScreen::ClearRun();
        AI_Brain::brainsPaused = false;  // as after a level has loaded
        ScreenFade::storedFadeColor = {};
        ScreenFade::fadeLocked = false;
    }
};

[[maybe_unused]] const bool listens =
    (testing::UnitTest::GetInstance()->listeners().Append(new FreshRun), true);

}  // namespace
