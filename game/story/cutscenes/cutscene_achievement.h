#pragma once
#include "engine/engine.h"

/// Beside a cutscene or somebody who talks: what the player has achieved with it.
class CutsceneAchievement : public Component {
public:
    std::string achievementId;

    void Unlock() const;
};
