#pragma once
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/engine.h"
#include "game/core/platform_save_game.h"
#include "game/platform/sdk/halvane_cloud_save.h"

/// Where the routines of the save layer live: they survive scene loads.
class HalvaneCoroutineContainer : public Component {
public:
    static inline Ref<HalvaneCoroutineContainer> instance;
    static HalvaneCoroutineContainer& GetInstance();
};

/// Keeps the game's slots in memory and brings every change to the service in the background,
/// again and again until it has arrived. Reads and writes of the game never wait.
class HalvaneSaveGame : public SaveGameInterface {
public:
    class HalvaneSlot;

    static inline const std::vector<std::string> SlotNames{"SLOT1", "SLOT2", "CONFIG"};
    static inline bool IsInitialized = false;  // all slots have been read

    std::filesystem::path PersistentDataPath() const override;
    std::optional<Bytes> ReadAllBytes(std::string_view slotId) override;
    void Delete(std::string_view slotId) override;
    bool Exists(std::string_view slotId) override;
    void Save(Bytes bytes, std::string_view slotId) override;

    /// The service may hold a record that it didn't hand out.
    static bool IsOutOfReach(std::string_view slotId);

    /// Reads all slots from the service, one after another.
    static void Init();
    /// Once a frame: starts the uploads that are due.
    static void OnUpdate();
    /// Forgets all slots, for another player.
    static void Uninitialize();
    /// When the game is left: brings what is pending to the service, and waits at most so long.
    /// False when something did not arrive.
    static bool FinishPendingSlots(double seconds);

private:
    static Routine InitializeSlots();
    static void tellPlayer(bool isStuck);
    static HalvaneSlot* find(std::string_view slotId, const char* attempt);

    static std::vector<std::unique_ptr<HalvaneSlot>> Slots;
    static inline RoutineHandle initializeSlotsCoroutine;
    static inline Ref<SceneObject> notice;
};
