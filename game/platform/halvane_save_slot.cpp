/*
 * Carries one slot's record between memory and the service through routines that run one at a
 * time. Saves and deletes change memory at once and set a flag; OnUpdate starts the matching
 * routine once the slot is free, and a failed upload leaves its flag set for another try. The
 * version goes up with each save or delete, so a routine can tell after a wait whether its data is
 * still the latest. While readFailed holds nothing is uploaded, since the service may hold a
 * record that was never seen. What can't get through is also copied to the disk.
 */
#include "game/platform/halvane_save_slot.h"

#include "engine/data/data_folder.h"
#include "game/platform/cloud_save_conflict_resolution_menu.h"
#include "game/platform/halvane_plugin_manager.h"

// The steps of a slot's read, upload and delete. Every wait tests its condition at once and then
// once a frame; nothing here holds the game up.

using CloudStatus = HalvaneCloudSave::CloudSaveStatus;
using ConflictMenu = CloudSaveConflictResolutionMenu;

void HalvaneSaveGame::HalvaneSlot::start(Routine routine) {
    m_SaveLoadCoroutine = HalvaneCoroutineContainer::GetInstance().startRoutine(std::move(routine));
}

void HalvaneSaveGame::HalvaneSlot::OnUpdate() {
    const bool isPlayerAsked = ConflictMenu::instance && ConflictMenu::instance->menuOwned;
    // The count stands at 0 while the player is being asked, as the time taken to choose is no
    // failure of the service.
    pendingFor = m_SavePending && !isPlayerAsked ? pendingFor + Clock::unscaledFrameTime() : 0;
    // Has to come before the busy test, or a slot whose routine is still waiting for an answer
    // would never get its copy here.
    if (isUnanswered()) KeepCopy();
    if (isBusy()) return;
    // DeleteSlot drops the pending save, so one that is pending beside a delete came later. The
    // delete goes first, or it would remove that newer record.
    if (deleteDue)
        start(DeleteSlotRoutine());
    else if (m_SavePending)
        start(SaveSlotRoutine());
}

// --- Reading

void HalvaneSaveGame::HalvaneSlot::LoadSlot() {
    logInfo("[BRQX] HalvaneSaveGame.LoadSlot called. ", m_SlotID);
    if (!isBusy()) start(LoadSlotRoutine());
    logInfo("[BRQX] HalvaneSaveGame.LoadSlot completed ", m_SlotID);
}

Routine HalvaneSaveGame::HalvaneSlot::LoadSlotRoutine() {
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
        logInfo("[BRQX] [Halvane] ", m_SlotID, " ReadSaveSlot status Ok.");
    } else if (result.status == CloudStatus::SlotConflict && result.conflictResolution) {
        logInfo("[BRQX] [Halvane] Cloud read slot conflict for ", m_SlotID, ". Resolving.\n");
        bool keepRemote = false;  // nothing has been played yet that would have to start anew
        co_await resolveConflict(*result.conflictResolution, version, keepRemote);
    } else if (result.status == CloudStatus::SlotConflict) {
        // Makes the next save read again before it uploads, so that an unseen record isn't
        // overwritten.
        readFailed = true;
        logError("[BRQX] [Halvane] ", m_SlotID,
                 " ReadSaveSlot status SlotConflict - conflictResolution is null?");
    } else if (result.status == CloudStatus::ErrorUnknownSlotId) {
        // readFailed stays false here: a slot that the service doesn't know has nothing to lose,
        // and the first save may go straight up.
        logInfo("[BRQX] [Halvane] Cloud Read Slot load with saveId:", m_SlotID,
                " was unsuccessful - Proceeding anyway as this is a suspected unused/new slot");
    } else {
        readFailed = true;
        logInfo("[BRQX] [Halvane] Cloud config save slot unsuccessful. saveId:", m_SlotID,
                " Reason: ", CloudSave::NameOf(result.status), "\n");
    }
    logInfo("INITTTLIZE");
    // Set after failures as well, since InitializeSlots waits for it before it turns to the next
    // slot.
    m_Initialized = true;
}

// --- A choice between two copies

Routine HalvaneSaveGame::HalvaneSlot::letPlayerChoose(CloudSave::ConflictResolution conflict,
                                                      bool& keepRemote) {
    // The menu serves one slot at a time.
    const Ref<ConflictMenu>& menu = ConflictMenu::instance;
    co_await until([&] { return menu && menu->GetMenu(); });
    menu->PopulateMenuInfo(conflict, m_SlotID);
    menu->ShowMenu();
    co_await until([&] { return menu->state != ConflictMenu::State::UNDECIDED; });
    // The menu stays in use after this; both callers close it when they are done with the answer.
    keepRemote = menu->state == ConflictMenu::State::KEEP_REMOTE;
}

// versionOfLocal tells which version of m_Data the conflict's local copy stands for. If version 4
// conflicts and the game saves version 5 while the menu is open, keeping the local copy leaves
// m_Data and the pending flag alone, and 5 is uploaded next. Choosing the remote copy discards 5
// as well.
Routine HalvaneSaveGame::HalvaneSlot::resolveConflict(CloudSave::ConflictResolution conflict,
                                                      int versionOfLocal, bool& keepRemote) {
    co_await letPlayerChoose(conflict, keepRemote);
    const auto task = CloudSave::ResolveConflict(
        m_SlotID, keepRemote ? CloudSave::CloudSaveResolution::KeepRemote
                             : CloudSave::CloudSaveResolution::KeepLocal);
    co_await completed(task);
    if (task.GetResult().status != CloudStatus::Ok) {
        logError("[BRQX] [Halvane] Cloud dictionary load ResolveConflict() failure: ",
                 CloudSave::NameOf(task.GetResult().status));
    } else if (keepRemote || version == versionOfLocal) {
        m_Data = (keepRemote ? conflict.remote : conflict.local).data;
        m_SavePending = false;
    }  // else what was saved since is newer than both and still has to be uploaded
    ConflictMenu::instance->CloseAndResetMenu();
}

// --- Writing

void HalvaneSaveGame::HalvaneSlot::SaveSlot(Bytes data) {
    m_Data = std::move(data);
    m_SavePending = true;
    ++version;
}

Routine HalvaneSaveGame::HalvaneSlot::SaveSlotRoutine() {
    bool keepRemote = false;
    if (readFailed) co_await readAgain(keepRemote);
    if (!readFailed && !keepRemote) co_await upload(keepRemote);
    IsStuck() ? KeepCopy() : dropCopy();
    // All that was played meanwhile belongs to the other copy: the game starts anew from this one.
    // The slot is gone afterwards.
    if (keepRemote) HalvanePluginManager::ResetAllDataAndReset();
}

/// What the service holds must not be lost to the first upload.
Routine HalvaneSaveGame::HalvaneSlot::readAgain(bool& keepRemote) {
    const auto task = CloudSave::ReadSlot(m_SlotID);
    co_await completed(task);
    const CloudSave::ReadSlotResult& found = task.GetResult();
    const std::optional<Bytes>& theirs = found.slotInfo.data;
    if (found.status == CloudStatus::Ok && theirs && !theirs->empty() && theirs != m_Data) {
        // The service reported Ok, so this conflict is put together for the menu alone and isn't
        // resolved with the service: keeping the local copy simply lets the upload follow.
        CloudSave::ConflictResolution conflict;
        conflict.local.data = m_Data;
        conflict.remote = found.slotInfo;
        co_await letPlayerChoose(std::move(conflict), keepRemote);
        ConflictMenu::instance->CloseAndResetMenu();
    }
    // A conflict that the service itself knows of comes up with the upload.
    readFailed = found.status != CloudStatus::Ok && found.status != CloudStatus::SlotConflict &&
                 found.status != CloudStatus::ErrorUnknownSlotId;
}

Routine HalvaneSaveGame::HalvaneSlot::upload(bool& keepRemote) {
    const int uploaded = version;
    CloudSave::SlotInfo info;
    info.data = m_Data;
    const auto task = CloudSave::SaveSlot(m_SlotID, std::move(info));
    co_await completed(task);
    const CloudSave::SaveSlotResult& result = task.GetResult();
    if (result.status == CloudStatus::Ok) {
        // Say version 7 went up: if the game saved version 8 meanwhile, the flag stays set and the
        // next round uploads 8.
        if (version == uploaded) m_SavePending = false;
        lastFailure = CloudStatus::Ok;
        logInfo("[BRQX] [Halvane] Cloud dictionary save success.");
    } else if (result.status != CloudStatus::SlotConflict) {
        // Still pending: the next frame tries again, and a service that is down fails again.
        const bool isNews = std::exchange(lastFailure, result.status) != result.status;
        // A failure is news when its status differs from that of the last result, so a service
        // that stays down is reported as an error once and not at each try.
        co_await logFailure(text::join("write unsuccessful. slotId: ", m_SlotID,
                                       " Reason: ", CloudSave::NameOf(result.status),
                                       ", ErrorDescription: ", result.errorDescription),
                            isNews);
    } else if (result.conflictResolution) {
        logInfo("[BRQX] [Halvane] Cloud read slot conflict for ", m_SlotID, ". Resolving.\n");
        co_await resolveConflict(*result.conflictResolution, uploaded, keepRemote);
    }
}

/// Repeated failures go to the trace level.
Routine HalvaneSaveGame::HalvaneSlot::logFailure(std::string what, bool isNews) {
    const auto say = [isNews](const std::string& line) {
        isNews ? logError(line) : logTrace(line);
    };
    say("[BRQX] [Halvane] Cloud dictionary " + what);
    const auto task = CloudSave::GetSlotIds();
    co_await completed(task);
    const CloudSave::GetSlotIdsResult& listing = task.GetResult();
    std::string ids;
    if (listing.slotIds)
        for (const std::string& id : *listing.slotIds) ids += (ids.empty() ? "" : " ") + id;
    say(text::join(
        "[BRQX] [Halvane] GetSlotIds result. Status = ", CloudSave::NameOf(listing.status),
        ". Slots (", listing.slotIds ? listing.slotIds->size() : 0, ") = <", ids, ">"));
}

// --- What doesn't get through

void HalvaneSaveGame::HalvaneSlot::KeepCopy() {
    // This may be called in every frame while the trouble lasts, yet a version is written at most
    // once: the exchange notes the present version and returns the one noted before.
    if (!m_Data || std::exchange(copiedVersion, version) == version) return;
    if (copy.empty()) {
        std::error_code ignored;  // of a folder that nobody may look into
        int number = 1;           // copies of earlier runs stay: their games may still be wanted
        // With SLOT1.unsaved1 left from an earlier run this picks SLOT1.unsaved2. Later versions
        // overwrite the same file, as the name stays until dropCopy clears it. On an error exists
        // gives false, which ends the search.
        do {
            copy = data::folder() / "slots" / text::join(m_SlotID, ".unsaved", number++);
        } while (std::filesystem::exists(copy, ignored));
        logInfo("What slot ", m_SlotID, " should hold is kept in ", copy.string());
    }
    data::write(copy, data::asContent(*m_Data));
}

void HalvaneSaveGame::HalvaneSlot::dropCopy() {
    if (copy.empty()) return;
    std::error_code ignored;
    std::filesystem::remove(copy, ignored);
    copy.clear();
}

// --- Deleting

void HalvaneSaveGame::HalvaneSlot::DeleteSlot() {
    m_SavePending = false;
    dropCopy();
    // An empty record, not none: reads get no old data and Exists answers false.
    m_Data.emplace();
    // A conflict that is just being settled sees by this that its local copy is outdated, and
    // doesn't put it back into m_Data.
    ++version;
    // Waits for a running upload, which would otherwise bring the slot back.
    deleteDue = true;
    OnUpdate();
}

Routine HalvaneSaveGame::HalvaneSlot::DeleteSlotRoutine() {
    // Cleared before the request, so that a delete asked for during the wait isn't lost.
    deleteDue = false;
    const auto task = CloudSave::DeleteSlot(m_SlotID);
    co_await completed(task);
    const CloudSave::DeleteSlotResult& result = task.GetResult();
    if (result.status == CloudStatus::Ok) {
        // Nothing is left on the service that an upload could overwrite unseen.
        readFailed = false;
        logInfo("[BRQX] [Halvane] Cloud delete for slot ", m_SlotID, " success.");
    } else {
        co_await logFailure(text::join("delete unsuccessful. slotId: ", m_SlotID,
                                       " Reason: ", CloudSave::NameOf(result.status),
                                       ", ErrorDescription: ", result.errorDescription));
    }
}

// --- Leaving the game

std::optional<Halvane::SdkTask<HalvaneCloudSave::SaveSlotResult>>
HalvaneSaveGame::HalvaneSlot::RequestWhatIsDue() {
    // Reading again and asking the player would take too long here, so the record goes to the disk
    // instead of over one that was never read.
    if (m_SavePending && readFailed) {
        logError("The slot ", m_SlotID, " was not stored: what it held before was never read");
        KeepCopy();
        return std::nullopt;
    }
    // A save beside a due delete is the newer of the two and replaces the record anyway, so it
    // alone is sent.
    if (m_SavePending) return CloudSave::SaveSlot(m_SlotID, {m_Data, {}});
    if (deleteDue) return CloudSave::DeleteSlot(m_SlotID);
    return std::nullopt;
}
