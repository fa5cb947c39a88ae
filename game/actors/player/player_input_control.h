#pragma once
#include "game/core/holds.h"

/// Tells whether the player may act. Actions, cutscenes, talks and menus each pause him on their
/// own; he acts when none of them does.
class PlayerInputControl : public Component {
public:
    Holds inputPaused;  // by what he does or suffers himself, as a plunge or drowning
    Holds cutscenePauses;
    Holds talkPauses;
    Holds menuPauses;
    float unpauseTalkTimer = 0;  // the press that ended a talk does nothing else

    bool IsPaused() const { return inputPaused || hidesControls(); }
    bool IsPausedForTalk() const { return talkPauses || unpauseTalkTimer > 0; }

    void onFrame() override;

private:
    bool hidesControls() const { return cutscenePauses || IsPausedForTalk() || menuPauses; }
    bool controlsHidden = false;  // those on the touch screen
};
