/*
 * Stages two small scenes around the frog king. In the first, a step callback watches one enemy's
 * health and sends a second enemy into the fight once. In the second, two clip events set flags,
 * and each frame moves a grate by the shared `tween`, up to a frog's head and back into the
 * ground. The second event also starts the countdown to his dialogue, and disabling the component
 * settles whatever was under way.
 */
#include "game/bosses/frog_king/frog_area.h"

#include "game/actors/damageable.h"
#include "game/actors/player_global.h"
#include "game/core/sound_engine.h"
#include "game/enemies/fighters/ai_stilt_grunt.h"
#include "game/input_camera/screen_shake.h"
#include "game/story/dialogue/npc_character.h"

COMPONENT(FrogDuels, Component, FIELDS(stiltGrunt, jumper))
COMPONENT(FrogSewerChat, Component,
          FIELDS(sewerGrate, frogHatBone, sewerBaseTransform, addCurve, dialogue)
              CALLS(Anim_StartSewerLift, Anim_EndSewerLift))

// --- FrogDuels

void FrogDuels::onStart() {
    if (stiltGrunt) stiltDamageable = stiltGrunt->object().get<Damageable>();
}

/// Also when the first one falls at once.
void FrogDuels::onStep() {
    constexpr float half = 0.5f;
    if (jumperStarted || !jumper) return;
    // Exactly half counts as beaten: 0.5 is not above 0.5. Without a Damageable the test is
    // skipped and the jumper starts at the first step.
    if (stiltDamageable && stiltDamageable->GetCurrentHealthPercent() > half) return;
    jumperStarted = true;
    jumper->object().send("StartFight", {}, Receiver::required);
}

// --- FrogSewerChat

void FrogSewerChat::onStart() { need(*this, frogHatBone, sewerBaseTransform); }

void FrogSewerChat::Anim_StartSewerLift() {
    if (std::exchange(on, true)) return;
    SoundEngine::Event("SwampKing_FloorTileAppear", &object());
}

void FrogSewerChat::Anim_EndSewerLift() {
    constexpr float untilTalk = 2;
    if (std::exchange(end, true)) return;
    // The fall starts from the head even if the lift was still on its way. At pace 2 it takes half
    // a second, so he talks about a second and a half after the grate lands.
    tween = 1;
    sewerChatTimer = untilTalk;
    SoundEngine::Event("SwampKing_FloorTileDisappear", &object());
}

void FrogSewerChat::onFrame() {
    constexpr float pace = 2, fallHeight = 10, liftHeight = 4;
    waitForTalk();
    if (end) {
        if (tween <= 0) return;
        tween = std::max(tween - pace * Clock::frameTime(), 0.0f);
        if (tween == 0 && !std::exchange(allDone, true)) ScreenShake::ShakeXY(4, 12, 12, 0);
        place(fallHeight);
    } else if (on) {
        tween = std::min(tween + pace * Clock::frameTime(), 1.0f);
        place(liftHeight);
    }
}

/// Whoever has gone on meanwhile hears him when he comes back: his words hold the player.
void FrogSewerChat::waitForTalk() {
    constexpr float earshot = 9;
    const float time = Clock::frameTime();
    const PlayerGlobal* player = PlayerGlobal::instance.get();
    const bool hasLeft =
        player && distance(player->object().position(), object().position()) > earshot;
    // Holds the timer just short of its end while the player is away, so it can still run out on
    // his return.
    if (hasLeft && sewerChatTimer <= time) return;
    if (!countDown(sewerChatTimer, time) || !dialogue) return;
    playedSewerDialogue = true;
    dialogue->Trigger();
    SoundEngine::Event("SwampKing_FloorTileExtra", &object());
}

void FrogSewerChat::place(float height) {
    if (!sewerGrate) return;
    const Vec3 base = sewerBaseTransform->position();
    // The extra height is weighted by `tween` again in the blend, so it fades out towards the
    // ground.
    const Vec3 top = frogHatBone->position() + axis::up * addCurve(tween) * height;
    sewerGrate->setPose(blend(base, top, tween),
                        blend(sewerBaseTransform->rotation(), frogHatBone->rotation(), tween));
}

/// Cut short: the grate lies in the ground again, and nobody waits for his words.
void FrogSewerChat::onDisable() {
    if (!on && !end) return;
    // With `end` set and `tween` at 0, later clip events can neither move the grate nor start the
    // talk timer.
    end = true;
    tween = 0;
    if (sewerGrate && sewerBaseTransform)
        sewerGrate->setPose(sewerBaseTransform->position(), sewerBaseTransform->rotation());
    if (!playedSewerDialogue || !dialogue) return;
    if (PlayerGlobal::instance) PlayerGlobal::instance->UnPauseInput_Talk(*dialogue);
    dialogue->object().destroy();
}
