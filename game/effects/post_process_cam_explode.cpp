/*
 * Starts the flash by setting the timer that onFrame counts down; a call during a flash starts it
 * over with the new length.
 */
#include "game/effects/post_process_cam_explode.h"

#include "game/core/game_config.h"

COMPONENT(PostProcessCam_Explode, Component)

void PostProcessCam_Explode::Explode(float t) {
    if (!instance || !GameConfig::CanFlashFullscreen()) return;
    logInfo("START ANIME EXPLODE: ", t);
    instance->timer = instance->maxTime = t;
}
