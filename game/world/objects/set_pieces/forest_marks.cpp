/*
 * Lets two things in a level react to flags and visitors. ForestHorn polls its flag and flashes
 * away when it is set; TSACheckpoint answers a trigger by tag with a cross or a tick, and its
 * timer takes the sign down after a second.
 */
#include "game/world/objects/set_pieces/forest_marks.h"

#include "engine/core/living.h"
#include "engine/physics/collider.h"
#include "engine/render/drawable.h"
#include "game/core/game_save.h"
#include "game/core/screen_fade.h"
#include "game/core/sound_engine.h"
#include "game/platform/achievement_control.h"

COMPONENT(ForestHorn, Component, FIELDS(keyId, hornMesh))
COMPONENT(TSACheckpoint, Component, FIELDS(cross, tick))

// --- ForestHorn

bool ForestHorn::isDone() const {
    return !keyId.empty() && GameSave::GetSaveData()->IsKeyUnlocked(keyId);
}

void ForestHorn::onStart() {
    // A flag already set at the start removes the horn without a flash.
    if (isDone()) object().destroy();
}

void ForestHorn::onStep() {
    constexpr float flashTime = 0.5f;
    if (!hornMesh || !hornMesh->isEnabled() || !isDone()) return;
    // Also stops the polling above, so the flash comes once.
    hornMesh->setEnabled(false);
    ScreenFade::Flash({1, 1, 1, 0.3f}, flashTime);
}

// --- TSACheckpoint

void TSACheckpoint::show(const SceneObject* sign) {
    for (SceneObject& one : living({cross, tick})) one.setOn(&one == sign);
    timer = sign ? 1 : 0;
}

void TSACheckpoint::onStep() {
    if (countDown(timer, Clock::stepTime)) show(nullptr);
}

void TSACheckpoint::onTriggerEnter(Collider& other) {
    const std::string& who = other.object().tag;
    // While the cross is up another entry stays silent, but a spirit can still replace it.
    if (who == "Player" && !shows(cross)) {
        show(cross.get());
        SoundEngine::Event("TSA_Negative", &object());
    } else if (who == "FSpirit" && !shows(tick)) {
        show(tick.get());
        SoundEngine::Event("TSA_Positive", &object());
        AchievementControl::UnlockAchievement("ach_tsa");
    }
}
