/*
 * Leads the player through the crack in both directions, with his input paused. Trigger() starts
 * the way in; onStart() starts the way out through letOut() if he already stands close by, for
 * instance because takeIn() has put him there. walk() then moves him at each step until shut()
 * gives his input back, closes the crack and resets the target. The shimmer of the edge runs apart
 * from this in onFrame().
 */
#include "game/places/crack_use_door.h"

#include "engine/physics/collider.h"
#include "engine/render/mesh_renderer.h"
#include "game/actors/player_global.h"
#include "game/core/game_save.h"
#include "game/core/screen_fade.h"
#include "game/places/door_trigger.h"
#include "game/places/spawning.h"

COMPONENT(CrackUseDoor, ButtonTarget,
          FIELDS(doorId, solid, doorTrigger, walkIn, walkOut, minValue, maxValue, wobbleFreq,
                 cookieGen))

namespace {
constexpr float nearby = 5;
}

// The save record alone decides, not the arrival; a crack without a doorId makes no claim.
ArrivalPlace::Claim CrackUseDoor::claim(const Arrival&) const {
    const bool isSaved = !doorId.empty() && doorId == GameSave::GetSaveData()->GetSpawnID();
    return isSaved ? Claim::savedDoor : Claim::none;
}

void CrackUseDoor::takeIn(const Arrival&) { spawning::putPlayerAt(object()); }

/// Whoever stands here by now has come through it, also by another level's door.
void CrackUseDoor::onStart() {
    need(*this, doorTrigger, solid);
    doorTrigger->Close();
    const PlayerGlobal* player = PlayerGlobal::instance.get();
    if (player && distance(player->object().position(), object().position()) < nearby) letOut();
    mRend = object().getInChildren<MeshRenderer>();
}

void CrackUseDoor::letOut() {
    constexpr float wayOut = 1, fadeInTime = 1;
    // The collider goes off before he is put here, as it fills the very gap he has to walk out of.
    solid->object().setOn(false);
    spawning::putPlayerAt(object());
    if (PlayerGlobal::instance) PlayerGlobal::instance->PauseInput_Cutscene(*this);
    // While this is set, DoorOverrider makes no claim to the player.
    DoorTrigger::spawnedAtDoor = true;
    // Set before the check for a screen fade, so that he walks out even where there is none.
    walkTimer = wayOut;
    if (!ScreenFade::instance) return;
    ScreenFade::instance->SetColor(Colour::white, false);
    ScreenFade::instance->FadeIn(fadeInTime, true);
}

void CrackUseDoor::Trigger() {
    ButtonTarget::Trigger();
    entering = true;
    if (PlayerGlobal::instance) PlayerGlobal::instance->PauseInput_Cutscene(*this);
    doorTrigger->Open();
    solid->object().setOn(false);
}

void CrackUseDoor::onStep() {
    if (PlayerGlobal::instance) walk();
}

void CrackUseDoor::onFrame() {
    if (mRend) shimmer();
}

void CrackUseDoor::walk() {
    constexpr float speedIn = 0.5f, speedOut = 0.3f;
    constexpr float patience = 3;  // seconds; then something stands in his way
    PlayerGlobal& player = *PlayerGlobal::instance;
    const auto walkTo = [&](const Ref<SceneObject>& goal, float speed) {
        if (goal) player.Cutscene_MoveTo(goal->position(), goal->position(), speed);
    };
    // A door within the level has taken him elsewhere, or he has rolled away as he pressed.
    if (entering && distance(player.object().position(), object().position()) > nearby) shut();
    // If shut() has just run, entering is false: he isn't moved, and the time of the way in goes
    // back to 0.
    if (entering) walkTo(walkIn, speedIn);
    wayIn = entering ? wayIn + Clock::stepTime : 0;
    if (wayIn > patience) doorTrigger->TakeThrough();
    if (walkTimer <= 0) return;
    walkTo(walkOut, speedOut);
    if (countDown(walkTimer, Clock::stepTime)) shut();
}

// The common end of both ways. It needs a player, which onStep() has checked before calling
// walk().
void CrackUseDoor::shut() {
    PlayerGlobal::instance->UnPauseInput_Cutscene(*this);
    entering = false;
    doorTrigger->Close();
    solid->object().setOn(true);
    Reset();
}

void CrackUseDoor::shimmer() {
    constexpr float fullTurn = glm::radians(360.0f), follow = 5;
    const float time = Clock::frameTime();
    crackShakeTimer -= time;
    // At random moments, at most wobbleFreq seconds apart, the phase jumps by up to a full turn,
    // which makes the swing uneven.
    if (crackShakeTimer <= 0 && wobbleFreq > 0) {
        crackShakeTimer = chance().range(0.0f, wobbleFreq);
        sineValue += chance().range(0.0f, fullTurn);
    }
    sineValue = std::fmod(sineValue + time, fullTurn);
    // The sine's range of -1 to 1 becomes 0 to 1: a sine of 0 gives the middle, 0.045 between 0.01
    // and 0.08.
    const float wanted = blend(minValue, maxValue, (std::sin(sineValue) + 1) / 2);
    // Covers a tenth of the gap in a frame of 0.02 seconds, so jumps of the phase don't show as
    // jumps of the edge.
    crackLerp = blend(crackLerp, wanted, time * follow);
    mRend->properties.set("_Cutoff", crackLerp);
    if (cookieGen) cookieGen->send("SetCutoff", crackLerp);
}
