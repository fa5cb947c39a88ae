#pragma once
#include "game/platform/halvane_save_game.h"

/// One slot: its bytes in memory, and the one routine that works on it at a time.
class HalvaneSaveGame::HalvaneSlot : public std::enable_shared_from_this<HalvaneSlot> {
public:
    explicit HalvaneSlot(std::string id) : m_SlotID(std::move(id)) {}

    const std::optional<Bytes>& Data() const { return m_Data; }
    const std::string& SlotId() const { return m_SlotID; }
    bool IsSavePending() const { return m_SavePending; }
    bool IsSaving() const { return m_SavePending && isBusy(); }
    bool Initialized() const { return m_Initialized; }

    void LoadSlot();
    void SaveSlot(Bytes data);
    void DeleteSlot();
    void OnUpdate();
    /// For leaving the game: one upload that is waited for.
    void FinishPending(std::chrono::steady_clock::time_point until);

private:
    using CloudSave = HalvaneCloudSave;

    Routine LoadSlotRoutine();
    Routine SaveSlotRoutine();
    Routine DeleteSlotRoutine(RoutineHandle before);
    /// Lets the player choose between two copies and tells the service.
    Routine resolveConflict(CloudSave::ConflictResolution conflict, bool& choseRemote);
    Routine logSlotIds();

    bool isBusy() const { return !m_SaveLoadCoroutine.isFinished(); }
    bool isCurrent() const;  // no longer after a reset of the slots
    void start(Routine routine);

    std::optional<Bytes> m_Data;
    std::string m_SlotID;
    RoutineHandle m_SaveLoadCoroutine;
    bool m_SavePending = false;
    bool m_Initialized = false;
    bool readFailed = false;  // the service may hold a copy that was never seen
    int version = 0;  // counts the changes, so that an upload knows whether it carried the last
};
