/*
 * Hands an item to the player once and then takes it out of the level. Trigger does the
 * bookkeeping in one go: counters, achievements, flag, inventory and save. What follows is show,
 * run by onFrame: an item with a speech to give is posed in the player's hand until the speech is
 * completed, any other starts to shrink at once. Both ways end in leave, which removes the object
 * when the shrinking and finalTimer are both over.
 */
#include "game/world/objects/drop_item.h"

#include "engine/render/camera.h"
#include "engine/render/particle_system.h"
#include "game/actors/player/point_of_interest.h"
#include "game/actors/player_global.h"
#include "game/core/game_save.h"
#include "game/core/sound_engine.h"
#include "game/input_camera/camera/fov_zoom.h"
#include "game/places/button_prompt_area.h"
#include "game/platform/achievement_control.h"
#include "game/ui/hud/ui_count.h"
#include "game/weapons/inventory.h"

COMPONENT(DropItem, ButtonTarget,
          FIELDS(itemId, quantity, uniqueId, soundId, speech, heightOffset, zoomCurve,
                 itemRotationAxis, spinDelayTimer, pickUpJingleEvent))

// --- Lying there

bool DropItem::wasTaken() const {
    return !uniqueId.empty() && GameSave::GetSaveData()->IsKeyUnlocked(flag());
}

void DropItem::onCreate() {
    if (itemId != "seed" || uniqueId.empty()) return;
    if (wasTaken()) return object().destroy();
    logInfo("Seed: Added");
    activeSeedList.push_back(this);
}

void DropItem::onStart() {
    if (wasTaken()) return object().destroy();
    prompt = object().getInChildren<ButtonPromptArea>();
    particles = object().getInChildren<ParticleSystem>();
    poi = object().getInChildren<PointOfInterest>();
    size = object().localScale();
}

void DropItem::onDestroy() {
    // The list is static and would otherwise keep a seed that goes away with its level untaken.
    // Refs that have become null are swept out as well.
    std::erase_if(activeSeedList, [this](const Ref<DropItem>& one) { return !one || one == this; });
}

// --- Taken

bool DropItem::isFirst(const char* counter) const {
    // Counts first and asks afterwards, so the first find reads 1 and passes, the second reads 2
    // and does not. Call it once per find.
    GameSave::GetSaveData()->AddToCountKey(counter, 1);
    return GameSave::GetSaveData()->GetCountKey(counter) <= 1;
}

void DropItem::Trigger() {
    if (pickedUp) return;
    // Seeds and currency count up even when they have no speech. Other ids skip these counters and
    // are explained each time they have one.
    const bool isExplained = itemId == "seed"       ? isFirst("seed_total_collected")
                             : itemId == "currency" ? isFirst("soul_bundles_collected")
                                                    : true;
    doSpeech = speech && isExplained;
    showSouls = doSpeech && itemId == "currency";
    countFinds();
    if (doSpeech)
        startPose();
    else
        shrink = true;
    if (!doSpeech || itemId == "seed")
        if (particles) particles->stop();
    std::erase(activeSeedList, Ref<DropItem>(this));
    if (poi) poi->setEnabled(false);
    if (prompt) prompt->object().destroy();
    ButtonTarget::Trigger();
    getPickedUp();

    if (!uniqueId.empty()) GameSave::GetSaveData()->SetKeyState(flag(), true);
    if (!soundId.empty()) SoundEngine::Event(soundId, &object());
    if (Inventory::instance) Inventory::instance->AddItem(itemId, quantity, true);
    // Comes last, so that the flag, the counters and the new item all go into the same save.
    GameSave::SaveGameState();
}

void DropItem::countFinds() const {
    const auto found = [](const char* counter, const char* stat, int all, const char* achievement) {
        GameSave::GetSaveData()->AddToCountKey(counter, 1);
        const int count = GameSave::GetSaveData()->GetCountKey(counter);
        AchievementControl::SetStatValue(stat, count, all);
        if (count >= all) AchievementControl::UnlockAchievement(achievement);
    };
    if (itemId.find("trinket") != itemId.npos)
        found("trinket_collect_count", "stat_trinkets", 24, "ach_shiny");
    for (const char* weapon : {"daggers", "umbrella", "hammer", "sword_heavy"})
        if (itemId == weapon) found("weapon_count", "stat_weapons", 4, "ach_weapons");
    if (itemId == "trinket_trowel") AchievementControl::UnlockAchievement("ach_pothead");
}

// --- Held up

void DropItem::startPose() {
    object().setParent(nullptr);  // the place where it lay may vanish meanwhile
    SoundEngine::Event(pickUpJingleEvent, &object());
    PlayerGlobal* player = PlayerGlobal::instance.get();
    if (!player) return;
    player->PauseInput_Cutscene(*this);
    player->PlayAnimTrigger("pickupitem");
    player->SetPickingUpItem(true);
}

void DropItem::pose(float time) {
    constexpr float slow = 0.1f, quick = 2;
    PlayerGlobal* player = PlayerGlobal::instance.get();
    if (!player) return;
    // His hands are up, or something has kept him from lifting them.
    constexpr float longest = 2;
    // There are two stages. Until playerSpin is set, the item rides in the hand at a quarter of
    // its size and the zoom creeps; then the speech starts, once, and the zoom hurries. After 2 s
    // of waiting zoomValue is about 0.2, and the other 0.8 takes 0.4 s.
    waited += time;
    if (!playerSpin && (player->CanSpin() || waited > longest)) {
        player->SetCanSpin(false);
        playerSpin = true;
        startPlayerRotation = player->object().rotation();
        speech->Trigger();
    }
    // During the delay nothing below runs, so the item stays where the last frame put it. The cast
    // drops the result of countDown.
    if (playerSpin && spinDelayTimer > 0) return void(countDown(spinDelayTimer, time));
    zoomValue = std::min(zoomValue + (playerSpin ? quick : slow) * time, 1.0f);
    updateZoom();
    placeInHand(*player);
    if (!playerSpin) return;
    constexpr float spin = 90;
    itemAngle += spin * time;
    object().setRotation(turnAbout(itemRotationAxis, itemAngle));
    turnPlayer(time);
}

void DropItem::placeInHand(const PlayerGlobal& player) {
    constexpr float smaller = 0.25f;
    const SceneObject* hand = player.GetWeaponBone();
    if (!hand) return;
    object().setPosition(hand->position() + axis::up * (playerSpin ? heightOffset : 0));
    object().setLocalScale(size * (playerSpin ? 1 : smaller));
}

/// Towards whoever looks.
void DropItem::turnPlayer(float time) {
    constexpr float turnTime = 0.01f, aside = 10;
    const Camera* camera = PlayerGlobal::GetCamera();
    if (!camera) return;
    // With turnTime at 0.01 a frame of 1/60 s adds 1.67, clamped to 1. The turn is done in one
    // such frame, and later frames follow the camera.
    angleTween = std::min(angleTween + time / turnTime, 1.0f);
    PlayerGlobal& player = *PlayerGlobal::instance;
    const Vec3 way = flat(player.object().position() - camera->object().position());
    player.SetRotation(
        blend(startPlayerRotation, fromEuler({0, heading(way) + aside, 0}), angleTween));
}

void DropItem::updateZoom() {
    constexpr float most = 0.5f;
    if (FovZoom::instance) FovZoom::instance->Zoom(zoomCurve(zoomValue) * most, 1);
}

void DropItem::endSpeech() {
    doSpeech = false;
    PlayerGlobal* player = PlayerGlobal::instance.get();
    if (!player) return;
    player->PlayAnimTrigger("endanim");
    player->SetPickingUpItem(false);
    player->UnPauseInput_Cutscene(*this);
}

void DropItem::onFrame() {
    if (!pickedUp) return;
    const float time = Clock::frameTime();
    // Taken before pose runs, so a speech that pose starts in this frame is asked for its end in
    // the next one at the earliest.
    const bool wasExplained = !doSpeech || !speech || speech->IsCompleted();
    if (doSpeech) pose(time);
    if (showSouls) UICount::Show("SOULS", 1);
    if (shrink && timer > 0) {
        constexpr float speed = 4;
        timer = std::max(timer - speed * time, 0.0f);
        object().setLocalScale(size * timer);
    }
    if (wasExplained) leave(time);
}

void DropItem::leave(float time) {
    // Shrinking takes 0.25 s. A plain item is out of sight long before finalTimer has used up its
    // 1.5 s, yet the object lives on until then. A posed one is held for those 1.5 s after its
    // speech and shrinks afterwards, about 1.75 s in all.
    if (countDown(finalTimer, time)) {
        if (particles) particles->stop();
        if (doSpeech) endSpeech();
        showSouls = false;
        shrink = true;
    }
    if (timer <= 0 && finalTimer <= 0) endDestroy();
}
