/*
 * Shows the tablets that were found as glowing eyes and opens a door in stages when the player
 * triggers it. The eyes follow the save: countEyes() reads it each frame until the set is
 * complete, which also brings up the prompt. Once the player is near, the eyes light up in turn.
 * Trigger() only sets a flag and sees to the records; openDoor() does the moving in later frames.
 * The lists set by the scene and eyeList share one index.
 */
#include "game/world/objects/truth/truth_shrine.h"

#include "engine/core/living.h"
#include "engine/render/mesh_renderer.h"
#include "game/actors/player_global.h"
#include "game/core/game_save.h"
#include "game/core/sound_engine.h"
#include "game/input_camera/screen_shake.h"
#include "game/places/button_prompt_area.h"
#include "game/platform/achievement_control.h"
#include "game/story/cutscenes/cutscene_achievement.h"

COMPONENT(TruthShrine, ButtonTarget,
          FIELDS(eyes, keylist, colorList, glowDelay, glowPower, sineSpeed, maxSine, sineDelay,
                 sineCurve, movingDoor, endDoorTransform, doorOpenMaxTime, doorOpenCurve,
                 rumblePower, promptArea))

namespace {

/// Three shards make a tablet. Older records may hold all of them without it.
void joinShards() {
    constexpr int all = 3;
    GameSave& save = *GameSave::GetSaveData();
    for (const char* shard : {"drop_truthshard_1", "drop_truthshard_2", "drop_truthshard_3"})
        if (!save.IsKeyUnlocked(shard)) return;
    // The count marks the joining as done, so later visits don't write the save or the achievement
    // again.
    if (save.GetCountKey("truth_shard") >= all) return;
    save.SetKeyState("drop_truthtablet_7", true);
    save.SetCountKey("truth_shard", all);
    AchievementControl::SetStatValue("stat_owls", all, all);
    AchievementControl::UnlockAchievement("ach_owls");
    GameSave::SaveGameState();
}

}  // namespace

void TruthShrine::onStart() {
    need(*this, movingDoor, promptArea);
    // Has to come before countEyes(), which reads the tablet that this may unlock.
    joinShards();
    // doorPlace keeps the first position for wake(), while startDoorPos moves on with each stage.
    startDoorPos = doorPlace = movingDoor->position();
    startScale = movingDoor->localScale();
    findEyes();
    countEyes();
    logInfo("Unlocked Count: ", unlockedCounter);
}

void TruthShrine::findEyes() {
    for (std::size_t i = 0; i < keylist.size(); ++i) {
        Eye eye;
        // Shifts each eye's shimmer against the one before: with 0.3 they begin at 0, 0.3 and 0.6.
        eye.sineGlowValue = sineDelay * float(i);
        eye.colour = i < colorList.size() ? colorList[i] : Colour::white;
        if (i < eyes.size() && eyes[i]) {
            for (MeshRenderer* one : eyes[i]->getAllInChildren<MeshRenderer>(true))
                if (one->object().name != "EyeStone1") eye.renderers.push_back(one);
        }
        // Added even when the scene has no eye for this key, so that the index still matches
        // keylist.
        eyeList.push_back(std::move(eye));
    }
}

/// A tablet may also be found in the shrine's own level.
void TruthShrine::countEyes() {
    const std::shared_ptr<GameSave> save = GameSave::GetSaveData();
    // Counted afresh, because this runs again in every frame until the set is complete.
    unlockedCounter = 0;
    for (std::size_t i = 0; i < eyeList.size(); ++i) {
        eyeList[i].unlocked = save->IsKeyUnlocked("drop_" + keylist[i]);
        unlockedCounter += eyeList[i].unlocked;
        if (i < eyes.size() && eyes[i]) eyes[i]->setOn(eyeList[i].unlocked);
    }
    promptArea->object().setOn(isComplete());
}

// --- The player opens it

void TruthShrine::Trigger() {
    ButtonTarget::Trigger();
    // Lets the opening begin once only. A second trigger ends here.
    if (std::exchange(open, true)) return;
    SoundEngine::Event("TruthShrineOpen", &object());
    if (const auto* achievement = object().get<CutsceneAchievement>()) achievement->Unlock();
    constexpr int all = 7;
    const std::shared_ptr<GameSave> save = GameSave::GetSaveData();
    const int count = save->GetCountKey("truth_tablet_count");
    // The count is only ever raised: a record with 5 becomes 7, one with 7 or more stays and
    // nothing is saved.
    if (count >= all) return;
    logInfo("Backup truth tablet set count to 7, was: ", count);
    save->SetCountKey("truth_tablet_count", all);
    GameSave::SaveGameState();
}

void TruthShrine::openDoor() {
    constexpr int shakeSteps = 10;
    // An index past the last stage means that the door has arrived.
    if (!open || doorPosIndex >= endDoorTransform.size()) return;
    // A stage without a time of its own takes one second.
    const float seconds = doorPosIndex < doorOpenMaxTime.size() ? doorOpenMaxTime[doorPosIndex] : 1;
    doorOpenTween = std::min(doorOpenTween + Clock::frameTime() / seconds, 1.0f);
    // An empty stage moves nothing, but it still takes its time and shakes.
    if (const SceneObject* stage = endDoorTransform[doorPosIndex].get()) {
        const float share = doorOpenCurve(doorOpenTween);
        movingDoor->setPosition(blend(startDoorPos, stage->position(), share));
        movingDoor->setLocalScale(blend(startScale, stage->localScale(), share));
    }
    ScreenShake::Shake(rumblePower(doorOpenTween), shakeSteps, 0);
    if (doorOpenTween >= 1) reachStage();
}

void TruthShrine::reachStage() {
    constexpr int lastSteps = 24;
    if (++doorPosIndex >= endDoorTransform.size()) return ScreenShake::ShakeXY(2, 8, lastSteps, 0);
    // The next stage starts from where the door really stands, so it doesn't jump even if the
    // curve doesn't end at 1.
    startDoorPos = movingDoor->position();
    startScale = movingDoor->localScale();
    doorOpenTween = 0;
}

// --- Its eyes

void TruthShrine::onFrame() {
    // Comes before the check for a player, so an opening door keeps moving without one.
    openDoor();
    if (!PlayerGlobal::instance) return;
    if (!isComplete()) countEyes();
    if (!doGlow) wake();
    // Each glowDelay seconds one more eye gets its turn. Eyes that are still locked use up theirs
    // too and stay dark in shine().
    if (doGlow && glowIndex < int(eyeList.size())) {
        glowTween += Clock::frameTime() / glowDelay;
        if (glowTween >= 1) {
            glowTween = 0;
            ++glowIndex;
        }
    }
    for (std::size_t i = 0; i < eyeList.size(); ++i) shine(eyeList[i], int(i) < glowIndex);
}

void TruthShrine::wake() {
    constexpr float near = 18;
    const Vec3 player = PlayerGlobal::instance->object().position();
    if (unlockedCounter == 0 || distance(player, doorPlace) >= near) return;
    doGlow = true;
    SoundEngine::Event("TruthTabletsGlimmer", &object());
}

void TruthShrine::shine(Eye& eye, bool lit) const {
    static const ValueName emission = "_EmissionColor";
    constexpr float fadeTime = 0.2f;
    const float time = Clock::frameTime();
    eye.sineGlowValue = repeat(eye.sineGlowValue + time * sineSpeed, maxSine);
    // A full fade takes 0.2 seconds, so a frame of 0.02 moves it by 0.1.
    eye.glowValue = moveTowards(eye.glowValue, lit && eye.unlocked ? 1.0f : 0.0f, time / fadeTime);
    // Divided by maxSine, the phase runs from 0 to 1 over the curve. With a curve value of 0.5 and
    // a glowPower of 1 the shimmer is 1.25.
    const float shimmer = 0.5f * sineCurve(eye.sineGlowValue / maxSine) + glowPower;
    const Colour light = (eye.colour * (eye.glowValue * shimmer)).withAlpha(1);
    for (MeshRenderer& one : living(eye.renderers)) one.properties.set(emission, light);
}
