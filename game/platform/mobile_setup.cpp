#include "game/platform/mobile_setup.h"

#include "game/core/touch_control_config.h"

void MobileSetup::FirstTimeInitialisation() {
    logInfo("[BRQX] First time initialization. Start off with graphics in Performance mode.");
    TouchControlConfig::touchConfig.graphicsMode = TouchControlConfig::GraphicsMode::PERFORMANCE;
}
