#pragma once
#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "game/platform/sdk/sdk_task.h"

/// Named slots of bytes that the service keeps for the player. Every operation answers at once
/// with a task. What a slot holds is the game's business.
class HalvaneCloudSave {
public:
    using Bytes = std::vector<std::uint8_t>;

    /// The service's number is carried through, so others than these can appear.
    enum class CloudSaveStatus {
        Ok = 0,
        SlotConflict = 1,
        ErrorUnknown = 1000,
        ErrorUnknownSlotId = 1001,
        ErrorSlotLimitExceeded = 1002,
        ErrorNetwork = 1003,
        ErrorPlatformNotInitialized = 1004,
        ErrorUserProfileNotSelected = 1005,
        ErrorInterruptedByProfileSwitch = 1006,
        ErrorSizeLimitExceeded = 1007,
        ErrorIO = 1008,
        ErrorInternal = 1009,
        ErrorValidation = 1010
    };
    /// The status's name, or its number when it has none.
    static std::string NameOf(CloudSaveStatus status);

    enum class CloudSaveResolution { KeepLocal, KeepRemote };

    /// For the log: "4F-6B", or "null".
    static std::string BytesAsString(const std::optional<Bytes>& bytes);

    struct SlotInfo {
        std::optional<Bytes> data;
        std::optional<std::string> serverSyncTimestamp;
    };
    struct ConflictResolution {
        SlotInfo local;   // the copy on the device
        SlotInfo remote;  // the copy on the service
    };
    struct ReadSlotResult {
        CloudSaveStatus status = CloudSaveStatus::Ok;
        std::string errorDescription;
        SlotInfo slotInfo;
        std::optional<ConflictResolution> conflictResolution;
    };
    struct SaveSlotResult {
        CloudSaveStatus status = CloudSaveStatus::Ok;
        std::string errorDescription;
        std::optional<ConflictResolution> conflictResolution;
    };
    using DeleteSlotResult = SaveSlotResult;
    struct ResolveConflictResult {
        CloudSaveStatus status = CloudSaveStatus::Ok;
        std::string errorDescription;
    };
    struct GetSlotIdsResult {
        CloudSaveStatus status = CloudSaveStatus::Ok;
        std::optional<std::vector<std::string>> slotIds;
    };

    static Halvane::SdkTask<SaveSlotResult> SaveSlot(const std::string& slotId, SlotInfo slotInfo);
    static Halvane::SdkTask<ReadSlotResult> ReadSlot(const std::string& slotId);
    static Halvane::SdkTask<DeleteSlotResult> DeleteSlot(const std::string& slotId);
    static Halvane::SdkTask<GetSlotIdsResult> GetSlotIds();
    static Halvane::SdkTask<ResolveConflictResult> ResolveConflict(const std::string& slotId,
                                                                   CloudSaveResolution resolution);
};
