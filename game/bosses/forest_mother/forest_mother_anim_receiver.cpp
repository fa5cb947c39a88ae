/*
 * Passes the events of her clips on to the boss and the flower base, adding screen shakes, and
 * plays the sounds that belong to them. Since several vines send the same event, `once` and the
 * counters let a sound through a single time, and a shared timer clears them all after a quiet
 * spell. The boss filters repeated impacts herself. While `animate` is set, each frame also writes
 * the dissolve amount into all drawables below.
 */
#include "game/bosses/forest_mother/forest_mother_anim_receiver.h"

#include "engine/render/drawable.h"
#include "game/bosses/forest_mother/flower_base.h"
#include "game/bosses/forest_mother/forest_mother.h"
#include "game/core/sound_engine.h"
#include "game/input_camera/screen_shake.h"

COMPONENT(ForestMotherAnimReceiver, Component,
          FIELDS(animate, dissolve)
              CALLS(Anim_StartSpin, Anim_HyperStart, Anim_EndSpin, Anim_StartSlowSpin,
                    Anim_VineLifting, Anim_VineOffFloor, Anim_Land, Anim_VineSlam,
                    Anim_StartSlamDamage, Anim_EndSlamDamage, Anim_Shoot, Anim_SlamPrep,
                    Anim_SlowSlam, Anim_PrepSmallSpin, Anim_StartHyperSpin, Anim_LiftUpStart,
                    Anim_BombCharge, Anim_EndHyper, Anim_PlaySound))

void ForestMotherAnimReceiver::onStart() {
    master = object().getInParents<ForestMother>();  // her remains are without her, and only wither
    need(*this, flowerBase);
}

void ForestMotherAnimReceiver::onFrame() {
    static const ValueName sliceAmount = "_SliceAmount";
    countDown(endHyperTimer, Clock::frameTime());
    // Each sound that passes `once` starts this timer anew, so the marks are cleared together,
    // after the last of them and not one by one.
    if (countDown(vineResetTimer, Clock::frameTime())) forgetSounds();
    if (!animate) return;
    for (Drawable* one : object().getAllInChildren<Drawable>())
        one->properties.set(sliceAmount, dissolve);
}

// --- Her base

void ForestMotherAnimReceiver::Anim_StartSpin() { flowerBase->StartSpin(); }

void ForestMotherAnimReceiver::Anim_HyperStart() { flowerBase->StartHyperSpin(); }

void ForestMotherAnimReceiver::Anim_EndSpin() { flowerBase->EndSpin(false); }

void ForestMotherAnimReceiver::Anim_VineLifting() {
    // The base stands still from here on, and does not turn to its rest either, until a new spin
    // starts. It needs EndSpin to have come before, since the stop is looked at only while `spin`
    // is false.
    flowerBase->HardStop();
    ScreenShake::ShakeXY(4, 20, 8, 0);
}

// --- She herself

void ForestMotherAnimReceiver::Anim_StartSlowSpin() {
    ScreenShake::ShakeXY(8, 30, 12, 0);
    // The vines have landed. VinesDown(true) is what lets spinSlowly begin the sweep once the base
    // stands.
    master->AllVinesSlamImpact();
    master->VinesDown(true);
}

void ForestMotherAnimReceiver::Anim_VineOffFloor() { master->OffFloor(); }

void ForestMotherAnimReceiver::Anim_Land() {
    ScreenShake::ShakeXY(4, 20, 16, 0);
    master->Land();
}

void ForestMotherAnimReceiver::Anim_VineSlam() {
    ScreenShake::ShakeXY(4, 20, 8, 0);
    master->VineSlamImpact();
}

void ForestMotherAnimReceiver::Anim_StartSlamDamage() { master->StartSlamDamage(); }

void ForestMotherAnimReceiver::Anim_EndSlamDamage() { master->EndSlamDamage(); }

void ForestMotherAnimReceiver::Anim_Shoot() { master->ShootSpore(); }

// --- Sounds

void ForestMotherAnimReceiver::sound(std::string_view name) { SoundEngine::Event(name, &object()); }

void ForestMotherAnimReceiver::once(bool& done, std::string_view name) {
    // A repeated event returns before the timer is touched, so it cannot put off the clearing.
    if (std::exchange(done, true)) return;
    vineResetTimer = 1;
    sound(name);
}

void ForestMotherAnimReceiver::forgetSounds() {
    slamPrepCount = 0;
    playedSlam = playedDrop = playedPrep = false;
    didSmallSpin = didHyperSpin = didLiftUp = bombCharge = false;
}

void ForestMotherAnimReceiver::Anim_SlamPrep() {
    constexpr const char* sounds[] = {"PlantBossAttackDrop1", "PlantBossAttackDrop2",
                                      "PlantBossAttackDrop3", "PlantBossAttackDrop4"};
    // Longer than the pause between two slams, so the count goes on through a volley and starts at
    // zero again after a longer rest.
    vineResetTimer = 3;
    ++slamPrepCount;
    logInfo("SLAM: ", slamPrepCount);
    // Two vines report each slam, so only odd counts sound: 1 plays the first sound, 3 the second,
    // 5 the third and 7 the fourth. Later ones are silent until the count is cleared.
    if (slamPrepCount % 2 == 1 && slamPrepCount < 8) sound(sounds[slamPrepCount / 2]);
}

void ForestMotherAnimReceiver::Anim_SlowSlam(int value) {
    logInfo("Slow Slam: ", value);
    if (value == 1)
        once(playedDrop, "PlantBossAttackDrop4");
    else if (value == 2)
        once(playedSlam, "PlantBossAttackSlam4");
    else
        once(playedPrep, "PlantBossAttackPrep4");
}

void ForestMotherAnimReceiver::Anim_EndHyper() {
    // This event has its own half second, apart from the shared timer, so that forgetSounds cannot
    // let a second vine repeat the sound.
    if (endHyperTimer > 0) return;
    endHyperTimer = 0.5f;
    sound("PlantBossSpinAttackEnd");
}

void ForestMotherAnimReceiver::Anim_PlaySound(std::string_view name) {
    logInfo("PLAYSOUND: ", name);
    sound(name);
}
