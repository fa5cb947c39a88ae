#pragma once
#include "game/platform/halvane_save_game.h"

/// One slot: its bytes in memory, and the one routine that works on it at a time. The routine ends
/// with the slot, so that nothing of one player's reaches the next one's slots.
class HalvaneSaveGame::HalvaneSlot {
public:
    explicit HalvaneSlot(std::string id) : m_SlotID(std::move(id)) {}
    ~HalvaneSlot() { m_SaveLoadCoroutine.stop(); }
    HalvaneSlot(const HalvaneSlot&) = delete;

    const std::optional<Bytes>& Data() const { return m_Data; }
    const std::string& SlotId() const { return m_SlotID; }
    bool IsSavePending() const { return m_SavePending; }
    bool IsSaving() const { return m_SavePending && isBusy(); }
    bool Initialized() const { return m_Initialized; }

    void LoadSlot();
    void SaveSlot(Bytes data);
    void DeleteSlot();
    void OnUpdate();

    /// What the service holds couldn't be read, and nothing has been played since.
    bool IsOutOfReach() const { return readFailed && !m_Data; }
    /// What is pending doesn't get through, and the player should know.
    bool IsStuck() const {
        return m_SavePending &&
               (readFailed || lastFailure != CloudSave::CloudSaveStatus::Ok || isUnanswered());
    }
    /// Puts what is pending into a file of the data folder, so that no session is lost.
    void KeepCopy();

    /// For leaving the game, when routines run no more: asks the service for what is still due.
    /// None when nothing is.
    std::optional<Halvane::SdkTask<HalvaneCloudSave::SaveSlotResult>> RequestWhatIsDue();

private:
    using CloudSave = HalvaneCloudSave;

    Routine LoadSlotRoutine();
    Routine SaveSlotRoutine();
    Routine DeleteSlotRoutine();

    // Parts of them. `keepRemote` becomes true when the player wants the service's copy.
    Routine readAgain(bool& keepRemote);
    Routine upload(bool& keepRemote);
    Routine resolveConflict(CloudSave::ConflictResolution conflict, int versionOfLocal,
                            bool& keepRemote);
    Routine letPlayerChoose(CloudSave::ConflictResolution conflict, bool& keepRemote);
    Routine logFailure(std::string what, bool isNews = true);

    void dropCopy();

    /// The service may also never say anything.
    bool isUnanswered() const {
        constexpr float patience = 10;
        return pendingFor > patience;
    }
    bool isBusy() const { return !m_SaveLoadCoroutine.isFinished(); }
    void start(Routine routine);

    std::optional<Bytes> m_Data;
    std::string m_SlotID;
    RoutineHandle m_SaveLoadCoroutine;
    bool m_SavePending = false;
    float pendingFor = 0;  // seconds, those of a question to the player left out
    bool m_Initialized = false;
    bool deleteDue = false;
    bool readFailed = false;  // the service may hold a copy that was never seen
    int version = 0;  // counts the changes: an upload has to know whether it carried the last
    std::filesystem::path copy;  // of what doesn't get through; empty without one
    int copiedVersion = 0;
    CloudSave::CloudSaveStatus lastFailure = CloudSave::CloudSaveStatus::Ok;
};
