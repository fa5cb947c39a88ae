/*
 * Answers the game's reads and writes from slots in memory and drives their traffic with the
 * service. Init starts a routine that reads the slots one after another; OnUpdate lets them start
 * their uploads and deletes once a frame and watches for one that stays stuck. FinishPendingSlots
 * blocks while it waits for answers, which suits the moment when the game is left. Before Init and
 * after Uninitialize there are no slots, and calls by id find nothing.
 */
#include "game/platform/halvane_save_game.h"

#include <chrono>

#include "engine/data/data_folder.h"
#include "game/core/touch_control_config.h"
#include "game/platform/cloud_save_conflict_resolution_menu.h"
#include "game/platform/halvane_save_slot.h"

COMPONENT(HalvaneCoroutineContainer, Component)

std::vector<std::unique_ptr<HalvaneSaveGame::HalvaneSlot>> HalvaneSaveGame::Slots;

HalvaneCoroutineContainer& HalvaneCoroutineContainer::GetInstance() {
    if (!instance) instance = world().first<HalvaneCoroutineContainer>(true);
    if (!instance) {
        SceneObject& host = createObject("HalvaneCoroutines");
        instance = &host.add<HalvaneCoroutineContainer>();
        host.keepAcrossLoads();
    }
    return *instance;
}

// --- What the game asks of its store

HalvaneSaveGame::HalvaneSlot* HalvaneSaveGame::find(std::string_view slotId, const char* attempt) {
    // The pointer holds until Slots is cleared; callers treat a null one as a slot without a
    // record.
    for (const auto& slot : Slots)
        if (slot->SlotId() == slotId) return slot.get();
    logError("[BRQX] [Halvane] Tried to ", attempt, " HalvaneSaveGame HalvaneSlot ", slotId,
             " but it wasn't present in Slots.");
    return nullptr;
}

std::filesystem::path HalvaneSaveGame::PersistentDataPath() const { return data::folder(); }

std::optional<Bytes> HalvaneSaveGame::ReadAllBytes(std::string_view slotId) {
    logInfo("[BRQX] [Halvane] ReadAllBytes() attempt for ", slotId);
    const HalvaneSlot* slot = find(slotId, "read");
    return slot ? slot->Data() : std::nullopt;
}

void HalvaneSaveGame::Delete(std::string_view slotId) {
    if (HalvaneSlot* slot = find(slotId, "erase data of")) slot->DeleteSlot();
}

bool HalvaneSaveGame::Exists(std::string_view slotId) {
    const HalvaneSlot* slot = find(slotId, "check Exists() on");
    // A deleted slot keeps an empty record in memory, which counts as absent here though
    // ReadAllBytes still returns it.
    return slot && slot->Data() && !slot->Data()->empty();
}

void HalvaneSaveGame::Save(Bytes bytes, std::string_view slotId) {
    logInfo("[BRQX] [Halvane] Save() attempt for ", slotId);
    if (HalvaneSlot* slot = find(slotId, "save")) slot->SaveSlot(std::move(bytes));
}

bool HalvaneSaveGame::IsOutOfReach(std::string_view slotId) {
    // Not done through find, which would log an error for a slot that isn't there.
    return std::any_of(Slots.begin(), Slots.end(), [&](const auto& slot) {
        return slot->SlotId() == slotId && slot->IsOutOfReach();
    });
}

// --- The slots as a whole

void HalvaneSaveGame::Init() {
    logInfo("[BRQX] HalvaneSaveGame.Init() Called");
    // A second call while the slots are still being read starts nothing.
    if (!IsInitialized && initializeSlotsCoroutine.isFinished()) {
        logInfo("[BRQX] Past !IsInitialized && initializeSlotsCoroutine == null");
        initializeSlotsCoroutine =
            HalvaneCoroutineContainer::GetInstance().startRoutine(InitializeSlots());
    }
    logInfo("[BRQX] HalvaneSaveGame.Init() completed ");
}

Routine HalvaneSaveGame::InitializeSlots() {
    logInfo("[BRQX] HalvaneSaveGame.InitializeSlots()");
    Slots.clear();
    for (const std::string& name : SlotNames) {
        // The unique_ptr keeps the slot's address when the vector grows, and the slot's routines
        // rely on that.
        HalvaneSlot& slot = *Slots.emplace_back(std::make_unique<HalvaneSlot>(name));
        slot.LoadSlot();
        co_await until([&] { return slot.Initialized(); });
    }
    // Means that the reads have ended, not that they succeeded: a slot counts as initialized after
    // a failed read too.
    IsInitialized = true;
    logInfo("[BRQX] HalvaneSaveGame.InitializeSlots successfully completed ");
}

void HalvaneSaveGame::OnUpdate() {
    bool isStuck = false;
    for (const auto& slot : Slots) {
        slot->OnUpdate();
        isStuck = isStuck || slot->IsStuck();
    }
    tellPlayer(isStuck);
    TouchControlConfig::OnUpdate();
}

/// A hiccup needs no words; a game that isn't saved does.
void HalvaneSaveGame::tellPlayer(bool isStuck) {
    constexpr float patience = 5;
    static float stuckFor = 0;
    // One frame without a stuck slot sets the count back to 0, so two spells of 3 seconds don't
    // add up. Unscaled time also runs while the game is paused.
    stuckFor = isStuck ? stuckFor + Clock::unscaledFrameTime() : 0;
    if (stuckFor > patience && !notice) {
        notice = spawn(templates::find("unsaved_notice"));
        if (notice) {
            notice->keepAcrossLoads();
            const data::Obstacle why = data::obstacle();
            const char* reason = why == data::Obstacle::diskFull         ? "WhenDiskIsFull"
                                 : why == data::Obstacle::writeProtected ? "WhenWriteProtected"
                                                                         : "Words";
            for (const char* words : {"Words", "WhenDiskIsFull", "WhenWriteProtected"})
                if (SceneObject* one = notice->child(words))
                    one->setOn(std::string_view(words) == reason);
        }
    } else if (!isStuck && notice) {
        notice->destroy();
    }
}

void HalvaneSaveGame::Uninitialize() {
    logInfo("[BRQX] [Halvane] Clearing and resetting HalvaneSaveGame");
    // Stopped first, since the routine holds a reference to a slot that the next lines destroy.
    initializeSlotsCoroutine.stop();
    initializeSlotsCoroutine = {};
    Slots.clear();
    IsInitialized = false;
    // A slot may have gone in the middle of its question.
    const auto& menu = CloudSaveConflictResolutionMenu::instance;
    if (menu && menu->menuOwned) menu->CloseAndResetMenu();
}

bool HalvaneSaveGame::FinishPendingSlots(double seconds) {
    using namespace std::chrono;
    // One deadline for all slots together: 2.5 seconds give 2500 ms in total, however many tasks
    // are waited for.
    const auto deadline = steady_clock::now() + milliseconds(int(seconds * 1000));
    std::vector<std::pair<HalvaneSlot*, Halvane::SdkTask<HalvaneCloudSave::SaveSlotResult>>> asked;
    bool isAllStored = true;
    // All requests go out before the first wait, so they run side by side. No task can mean that
    // nothing was due or that the slot must not be uploaded; a save still pending tells the
    // second.
    for (const auto& slot : Slots) {
        if (const auto task = slot->RequestWhatIsDue())
            asked.emplace_back(slot.get(), *task);
        else if (slot->IsSavePending())
            isAllStored = false;
    }
    for (const auto& [slot, task] : asked) {
        if (task.Wait(deadline) && task.GetResult().status == HalvaneCloudSave::CloudSaveStatus::Ok)
            continue;
        logError("The slot ", slot->SlotId(), " was not stored before the game was left");
        // A delete that failed has no record to keep.
        if (slot->IsSavePending()) slot->KeepCopy();
        isAllStored = false;
    }
    return isAllStored;
}
