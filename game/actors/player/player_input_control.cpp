#include "game/actors/player/player_input_control.h"

#include "game/input_camera/swap_control_scheme.h"

COMPONENT(PlayerInputControl, Component)

void PlayerInputControl::onFrame() {
    countDown(unpauseTalkTimer, Clock::frameTime());
    // Asked in every frame: whoever held a pause may be gone.
    const bool hidden = hidesControls();
    if (std::exchange(controlsHidden, hidden) == hidden) return;
    if (SwapControlScheme::instance)
        SwapControlScheme::instance->SetNonMenuControlsVisible(!hidden);
}
