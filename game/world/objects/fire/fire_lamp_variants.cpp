/*
 * Two lamps that add their own show to what a common lamp does. One swings a door open and spins a
 * lid up to speed, the other picks its sound by the number of unlocked keys and changes its
 * burning time between night and day. Both let the base do its frame first and then act on the
 * state it leaves.
 */
#include "engine/physics/collider.h"
#include "engine/render/particle_system.h"
#include "game/core/game_save.h"
#include "game/core/sound_engine.h"
#include "game/input_camera/screen_shake.h"
#include "game/rooms/fire_lamp.h"
#include "game/rooms/light_night.h"

COMPONENT(FireFurnace, FireLamp, FIELDS(hinge, hingeCurve, lid, maxLidSpeed, lidAccel))
COMPONENT(NightFireLamp, FireLamp, FIELDS(keyList))

// --- FireFurnace

void FireFurnace::didTurnOn(bool silent) {
    if (!silent) SoundEngine::Event("FurnaceActivate", &object());
    logInfo("Furnace activated, disable door collider");
    hingeCollider = hinge ? hinge->getInChildren<Collider>() : nullptr;
    if (hingeCollider) hingeCollider->setEnabled(false);
}

void FireFurnace::onFrame() {
    FireLamp::onFrame();
    if (!on) return;
    swingDoor();
    spinLid();
}

void FireFurnace::swingDoor() {
    constexpr float open = -120;  // degrees
    constexpr float swingTime = 0.5f;
    if (hingeTween >= 1) return;
    hingeTween = std::min(hingeTween + Clock::frameTime() / swingTime, 1.0f);
    if (hinge) hinge->setLocalRotation(turnAbout(axis::up, hingeCurve(hingeTween) * open));
    // The minimum above yields exactly 1, so this holds on the one frame that ends the swing;
    // later frames return early.
    if (hingeTween == 1) ScreenShake::Shake(12, 12, 0, &object());
}

void FireFurnace::spinLid() {
    if (!lid) return;
    // lidSpeed is in degrees per sixtieth of a second: at speed 2, a frame of a thirtieth turns
    // the lid by 4 degrees.
    const float sixtieths = Clock::frameTime() * 60;
    lidSpeed = std::min(lidSpeed + lidAccel * Clock::frameTime(), maxLidSpeed);
    lidAngle = repeat(lidAngle + lidSpeed * sixtieths, 360);
    lid->setLocalRotation(turnAbout(axis::forward, lidAngle));
}

// --- NightFireLamp

void NightFireLamp::didTurnOn(bool silent) {
    constexpr int enough = 6;
    // A lamp that is turned on silently, or by day, makes no sound of this kind.
    if (silent || !LightNight::nightTime) return;
    const auto save = GameSave::GetSaveData();
    const auto found = std::count_if(keyList.begin(), keyList.end(),
                                     [&](const SaveKey& id) { return save->IsKeyUnlocked(id); });
    SoundEngine::Event(found >= enough ? "TruthTorchFinal" : "TruthTorch", &object());
}

void NightFireLamp::onFrame() {
    constexpr float dayTime = 1;  // seconds
    FireLamp::onFrame();
    burnTime = LightNight::nightTime ? 0 : dayTime;
    const bool burnsDown = resetTimer > 0;
    // wasOn takes the present state while its old one is tested, so the smoke starts only on the
    // frame in which the timer has run out.
    if (std::exchange(wasOn, burnsDown) && !burnsDown && smoke) smoke->play();
    // This comes last, so at night even smoke that was started just above stays hidden.
    if (LightNight::nightTime && smoke) smoke->object().setOn(false);
}
