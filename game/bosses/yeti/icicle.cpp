/*
 * Carries a piece of ice from one point to another over fallTime, then hides it and destroys it
 * two seconds later; Fall has to set both points before the first frame.
 */
#include "game/bosses/yeti/icicle.h"

#include "engine/core/living.h"
#include "engine/render/mesh_renderer.h"
#include "game/core/sound_engine.h"
#include "game/input_camera/screen_shake.h"

COMPONENT(Icicle, Component, FIELDS(fallTime, smashPrefab, shadow, shadowScale))

void Icicle::onStart() {
    need(*this, shadow);
    for (MeshRenderer* one : object().getAllInChildren<MeshRenderer>()) mesh.push_back(one);
}

void Icicle::Fall(Vec3 from, Vec3 to) {
    startPos = from;
    endPos = to;
    shadowPos = to + axis::up * 0.05f;
    SoundEngine::Event("BettyFallingSnowballAppear", &object());
}

void Icicle::onFrame() {
    // Also marks that it has landed: while this runs, the fall is skipped and smash() cannot
    // happen twice.
    if (killTimer > 0) {
        if (countDown(killTimer, Clock::frameTime())) object().destroy();
        return;
    }
    timer += Clock::frameTime() / fallTime;
    object().setPosition(blend(startPos, endPos, timer));
    // Set again in each frame, so the shadow stays on the ground even if it hangs from the falling
    // ice.
    shadow->setPosition(shadowPos);
    shadow->setLocalScale(Vec3(shadowScale(timer)));
    if (timer >= 1) smash();
}

void Icicle::smash() {
    SoundEngine::Event("BettyFallingSnowballLand", &object());
    ScreenShake::ShakeXY(4, 40, 8, 0);
    spawn(smashPrefab, endPos, turnAbout(axis::up, chance().range(0.0f, 360.0f)));
    killTimer = 2;  // so that its sound ends
    for (MeshRenderer& one : living(mesh)) one.setEnabled(false);
}
