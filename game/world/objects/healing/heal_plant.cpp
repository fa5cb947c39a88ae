/*
 * Takes a plant from seed to ripe fruit. HealPlant::Trigger plants the seed, starts the sprouting
 * and records the plant in the save; Anim_FullyGrown then offers the fruit, and HealFruit heals
 * the player and calls Consume on its plant. The save knows only that a seed was planted, not that
 * the fruit was eaten, so on the next start comeBackGrown goes straight to a plant with ripe
 * fruit.
 */
#include "game/world/objects/healing/heal_plant.h"

#include "engine/animation/animator.h"
#include "engine/render/light.h"
#include "game/actors/player_global.h"
#include "game/core/game_save.h"
#include "game/core/screen_fade.h"
#include "game/core/sound_engine.h"
#include "game/input_camera/gamepad_light_color_control.h"
#include "game/places/button_prompt_area.h"
#include "game/platform/achievement_control.h"
#include "game/weapons/enchants/enchant_controller.h"
#include "game/weapons/inventory.h"

COMPONENT(HealPlant, ButtonTarget,
          FIELDS(id, promptPlantSeed, fruitBone, interactable, interactableConsume, forestSpirits,
                 spotLight, hitRotation, hitTimer, grown, fullyGrown, consumed)
              CALLS(Consume, Anim_FullyGrown))
COMPONENT(HealFruit, ButtonTarget, FIELDS(flashColor, interactable))

namespace {

// Refs that the scene leaves unset are passed over, so callers need no test of their own.
void show(const Ref<SceneObject>& thing, bool on) {
    if (thing) thing->setOn(on);
}

}  // namespace

// --- HealPlant, as the level begins

void HealPlant::onStart() {
    need(*this, anim);
    anim->keepStateWhenOff = true;
    startRotation = object().rotation();
    if (spotLight) spotLight->object().setOn(false);
    if (IsGrown(*this)) return comeBackGrown();
    show(fruitBone, false);
    showSpirits(false);
}

void HealPlant::comeBackGrown() {
    anim->setBool("grown", true);
    if (promptPlantSeed) {
        promptPlantSeed->HideTrigger();
        promptPlantSeed->object().setOn(false);
    }
    // The sprouting is skipped here, so fullyGrown has to be set by hand: HealFruit::Trigger heals
    // nobody without it.
    grown = fullyGrown = true;
    show(interactable, false);
    showSpirits(true);
    show(interactableConsume, true);
}

void HealPlant::showSpirits(bool on) const {
    for (const Ref<SceneObject>& one : forestSpirits) show(one, on);
}

// --- A seed is planted

void HealPlant::Trigger() {
    ButtonTarget::Trigger();
    if (grown) return;
    SoundEngine::Event("HealthSeedPlant", &object());
    show(fruitBone, true);
    if (promptPlantSeed) promptPlantSeed->HideTrigger();
    // Set before UpdatePlant, which returns at once while it is false. It also stops a second call
    // of Trigger from planting again.
    grown = true;
    anim->setTrigger("sprout");
    UpdatePlant(*this);
}

bool HealPlant::IsGrown(const HealPlant& plant) {
    return GameSave::GetSaveData()->IsKeyUnlocked(plant.id);
}

void HealPlant::UpdatePlant(const HealPlant& plant) {
    constexpr int enough = 50;
    // The saved key makes each plant count once. It is written further down, after the count, so
    // this test must come before both.
    if (!plant.grown || IsGrown(plant)) return;
    const std::shared_ptr<GameSave> save = GameSave::GetSaveData();
    save->AddToCountKey("plant_count", 1);
    const int count = save->GetCountKey("plant_count");
    AchievementControl::SetStatValue("stat_plants", count, enough);
    // The 50th plant brings the achievement: with 49 in the save, the count read back is 50.
    if (count >= enough) AchievementControl::UnlockAchievement("ach_plants");
    logInfo("PLANT COUNT: ", count);
    save->SetKeyState(plant.id, true);
    if (!EnchantController::GrowsPlants()) Inventory::ConsumeSeeds(1);
}

void HealPlant::Anim_FullyGrown() {
    fullyGrown = grown = true;
    if (promptPlantSeed) promptPlantSeed->object().setOn(false);
    show(interactableConsume, true);
    showSpirits(true);
}

// --- The fruit is eaten

void HealPlant::Consume() {
    consumed = true;
    logInfo("PLANT CONSUMED");
    fullyGrown = false;
    anim->setTrigger("release");
    show(fruitBone, false);
    GamepadLightColorControl::GetHealed();
}

void HealPlant::onFrame() {
    constexpr float calming = 4;  // a second
    if (hitTimer <= 0) return;
    // From 1 the sway is over in a quarter of a second. At 0.5 the plant is turned halfway between
    // its own rotation and hitRotation.
    countDown(hitTimer, calming * Clock::frameTime());
    object().setRotation(blend(startRotation, hitRotation, hitTimer));
}

// --- HealFruit

void HealFruit::onStart() {
    plant = object().getInParents<HealPlant>();
    need(*this, plant);
}

void HealFruit::Trigger() {
    constexpr float flashTime = 0.3f;
    PlayerGlobal* player = PlayerGlobal::instance.get();
    if (!player || !player->IsAlive()) return;
    ButtonTarget::Trigger();
    logInfo("CONSUME");
    // Consume clears fullyGrown, so neither an unripe fruit nor one already eaten heals.
    if (!plant->IsFullyGrown()) return;
    ScreenFade::Flash(flashColor, flashTime);
    SoundEngine::Event("HealthPlantUse", &object());
    player->HealToFull();
    plant->Consume();
    show(interactable, false);
}
