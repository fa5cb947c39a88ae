#include "game/platform/halvane_save_slot.h"

#include "game/platform/cloud_save_conflict_resolution_menu.h"
#include "game/platform/halvane_plugin_manager.h"

// The steps of a slot's read, upload and delete. Every wait tests its condition at once and then
// once a frame; nothing here holds the game up. Each routine keeps its slot alive by itself.

using CloudStatus = HalvaneCloudSave::CloudSaveStatus;
using ConflictMenu = CloudSaveConflictResolutionMenu;

namespace {

ConflictMenu* conflictMenu() {
    SceneObject* object = world().find("HalvaneGameObject");
    return object ? object->get<ConflictMenu>() : nullptr;
}

template <class Task>
auto completed(const Task& task) {
    return until([task] { return task.IsCompleted(); });
}

}  // namespace

void HalvaneSaveGame::HalvaneSlot::start(Routine routine) {
    m_SaveLoadCoroutine = HalvaneCoroutineContainer::GetInstance().startRoutine(std::move(routine));
}

bool HalvaneSaveGame::HalvaneSlot::isCurrent() const {
    return std::any_of(Slots.begin(), Slots.end(),
                       [&](const auto& slot) { return slot.get() == this; });
}

// --- Reading

void HalvaneSaveGame::HalvaneSlot::LoadSlot() {
    logInfo("[BRQX] HalvaneSaveGame.LoadSlot called. ", m_SlotID);
    if (!isBusy()) start(LoadSlotRoutine());
    logInfo("[BRQX] HalvaneSaveGame.LoadSlot completed ", m_SlotID);
}

Routine HalvaneSaveGame::HalvaneSlot::LoadSlotRoutine() {
    const auto self = shared_from_this();
    logInfo("[BRQX] HalvaneSaveGame.LoadSlotRoutineCalled. ", m_SlotID);
    co_await until([] { return HalvanePluginManager::hasProfile; });
    logInfo("[BRQX] HalvaneSaveGame.LoadSlotRoutine completed. ", m_SlotID);
    const auto task = CloudSave::ReadSlot(m_SlotID);
    logInfo("[BRQX] HalvaneSaveGame.LoadSlotRoutine loadTask. ", m_SlotID);
    co_await completed(task);
    logInfo("[BRQX] HalvaneSaveGame.LoadSlotRoutine loadTask completed. ", m_SlotID);

    const CloudSave::ReadSlotResult& result = task.GetResult();
    if (result.status == CloudStatus::Ok) {
        m_Data = result.slotInfo.data;
        m_SavePending = false;
        logInfo("[BRQX] [Halvane] ", m_SlotID, " ReadSaveSlot status Ok.");
    } else if (result.status == CloudStatus::SlotConflict && result.conflictResolution) {
        logInfo("[BRQX] [Halvane] Cloud read slot conflict for ", m_SlotID, ". Resolving.\n");
        bool choseRemote = false;
        co_await resolveConflict(*result.conflictResolution, choseRemote);
    } else if (result.status == CloudStatus::SlotConflict) {
        readFailed = true;
        logError("[BRQX] [Halvane] ", m_SlotID,
                 " ReadSaveSlot status SlotConflict - conflictResolution is null?");
    } else if (result.status == CloudStatus::ErrorUnknownSlotId) {
        logInfo("[BRQX] [Halvane] Cloud Read Slot load with saveId:", m_SlotID,
                " was unsuccessful - Proceeding anyway as this is a suspected unused/new slot");
    } else {
        readFailed = true;
        logInfo("[BRQX] [Halvane] Cloud config save slot unsuccessful. saveId:", m_SlotID,
                " Reason: ", CloudSave::NameOf(result.status), "\n");
    }
    logInfo("INITTTLIZE");
    m_Initialized = true;
}

// --- A choice between two copies

Routine HalvaneSaveGame::HalvaneSlot::resolveConflict(CloudSave::ConflictResolution conflict,
                                                      bool& choseRemote) {
    // The menu serves one slot at a time.
    Ref<ConflictMenu> menu;
    co_await until([&] {
        menu = conflictMenu();
        return menu && menu->GetMenu();
    });
    menu->PopulateMenuInfo(conflict, m_SlotID);
    menu->ShowMenu();
    co_await until([&] { return !menu || menu->state != ConflictMenu::State::UNDECIDED; });
    if (!menu) co_return;

    choseRemote = menu->state == ConflictMenu::State::KEEP_REMOTE;
    const auto task = CloudSave::ResolveConflict(
        m_SlotID, choseRemote ? CloudSave::CloudSaveResolution::KeepRemote
                              : CloudSave::CloudSaveResolution::KeepLocal);
    co_await completed(task);
    if (task.GetResult().status == CloudStatus::Ok) {
        m_Data = (choseRemote ? conflict.remote : conflict.local).data;
        m_SavePending = false;
    } else {
        logError("[BRQX] [Halvane] Cloud dictionary load ResolveConflict() failure: ",
                 CloudSave::NameOf(task.GetResult().status));
    }
    if (menu) menu->CloseAndResetMenu();
}

// --- Writing

void HalvaneSaveGame::HalvaneSlot::SaveSlot(Bytes data) {
    m_Data = std::move(data);
    m_SavePending = true;
    ++version;
}

void HalvaneSaveGame::HalvaneSlot::OnUpdate() {
    if (m_SavePending && !isBusy()) start(SaveSlotRoutine());
}

Routine HalvaneSaveGame::HalvaneSlot::SaveSlotRoutine() {
    const auto self = shared_from_this();
    bool choseRemote = false;

    // What the service holds was never seen: it must not be lost to the first upload.
    if (readFailed) {
        const auto again = CloudSave::ReadSlot(m_SlotID);
        co_await completed(again);
        const CloudSave::ReadSlotResult& found = again.GetResult();
        const bool isThere = found.status == CloudStatus::Ok && found.slotInfo.data &&
                             !found.slotInfo.data->empty() && found.slotInfo.data != m_Data;
        readFailed =
            found.status != CloudStatus::Ok && found.status != CloudStatus::ErrorUnknownSlotId;
        if (readFailed) co_return;  // still pending: the next frame tries again
        if (isThere) {
            co_await resolveConflict({{m_Data, {}}, found.slotInfo}, choseRemote);
            m_SavePending = !choseRemote;
            if (choseRemote && isCurrent()) HalvanePluginManager::ResetAllDataAndReset();
            co_return;
        }
    }

    const int uploaded = version;
    const auto task = CloudSave::SaveSlot(m_SlotID, {m_Data, {}});
    co_await completed(task);
    const CloudSave::SaveSlotResult& result = task.GetResult();
    if (result.status == CloudStatus::Ok) {
        m_SavePending = version != uploaded;
        logInfo("[BRQX] [Halvane] Cloud dictionary save success.");
    } else if (result.status == CloudStatus::SlotConflict) {
        if (!result.conflictResolution) co_return;
        logInfo("[BRQX] [Halvane] Cloud read slot conflict for ", m_SlotID, ". Resolving.\n");
        co_await resolveConflict(*result.conflictResolution, choseRemote);
        // All that was played meanwhile is the other copy's: the game starts anew from this one.
        if (choseRemote && isCurrent()) HalvanePluginManager::ResetAllDataAndReset();
    } else {
        logError("[BRQX] [Halvane] Cloud dictionary write unsuccessful. slotId: ", m_SlotID,
                 " Reason: ", CloudSave::NameOf(result.status),
                 ", ErrorDescription: ", result.errorDescription);
        co_await logSlotIds();
    }
}

Routine HalvaneSaveGame::HalvaneSlot::logSlotIds() {
    const auto task = CloudSave::GetSlotIds();
    co_await completed(task);
    const std::vector<std::string> ids =
        task.GetResult().slotIds.value_or(std::vector<std::string>{});
    std::string joined;
    for (const std::string& id : ids) joined += (joined.empty() ? "" : " ") + id;
    logError(
        "[BRQX] [Halvane] GetSlotIds result. Status = ", CloudSave::NameOf(task.GetResult().status),
        ". Slots (", ids.size(), ") = <", joined, ">");
}

void HalvaneSaveGame::HalvaneSlot::FinishPending(std::chrono::steady_clock::time_point deadline) {
    if (!m_SavePending) return;
    if (readFailed)
        return logError("The slot ", m_SlotID,
                        " was not stored: what it held before was never read");
    const auto task = CloudSave::SaveSlot(m_SlotID, {m_Data, {}});
    if (task.Wait(deadline) && task.GetResult().status == CloudStatus::Ok)
        m_SavePending = false;
    else
        logError("The slot ", m_SlotID, " was not stored before the game was left");
}

// --- Deleting

void HalvaneSaveGame::HalvaneSlot::DeleteSlot() {
    m_SavePending = false;
    m_Data.emplace();
    ++version;
    start(DeleteSlotRoutine(m_SaveLoadCoroutine));
}

Routine HalvaneSaveGame::HalvaneSlot::DeleteSlotRoutine(RoutineHandle before) {
    const auto self = shared_from_this();
    // An upload that arrived after the delete would bring the slot back.
    co_await until([&] { return before.isFinished(); });
    const auto task = CloudSave::DeleteSlot(m_SlotID);
    co_await completed(task);
    const CloudSave::DeleteSlotResult& result = task.GetResult();
    if (result.status == CloudStatus::Ok) {
        readFailed = false;
        logInfo("[BRQX] [Halvane] Cloud delete for slot ", m_SlotID, " success.");
    } else {
        logError("[BRQX] [Halvane] Cloud dictionary delete unsuccessful. slotId: ", m_SlotID,
                 " Reason: ", CloudSave::NameOf(result.status),
                 ", ErrorDescription: ", result.errorDescription);
        co_await logSlotIds();
    }
}
