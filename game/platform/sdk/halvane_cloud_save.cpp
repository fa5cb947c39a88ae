/*
 * Gives the game static access to its cloud slots and turns statuses and bytes into text for
 * logging. The slot operations hold no state: each one asks SdkProvider for the implementation and
 * returns that implementation's task as it is. Errors of an operation are therefore found in the
 * task's result, not here.
 */
#include "game/platform/sdk/halvane_cloud_save.h"

#include "game/platform/sdk/sdk_api.h"
#include "game/platform/sdk/sdk_provider.h"

using Halvane::SdkProvider;

// The switch has no default, so a compiler that checks enums can warn when a new status isn't
// listed. A number without an enumerator leaves the switch and is written in digits: 1011 gives
// "1011".
std::string HalvaneCloudSave::NameOf(CloudSaveStatus status) {
    switch (status) {
        case CloudSaveStatus::Ok: return "Ok";
        case CloudSaveStatus::SlotConflict: return "SlotConflict";
        case CloudSaveStatus::ErrorUnknown: return "ErrorUnknown";
        case CloudSaveStatus::ErrorUnknownSlotId: return "ErrorUnknownSlotId";
        case CloudSaveStatus::ErrorSlotLimitExceeded: return "ErrorSlotLimitExceeded";
        case CloudSaveStatus::ErrorNetwork: return "ErrorNetwork";
        case CloudSaveStatus::ErrorPlatformNotInitialized: return "ErrorPlatformNotInitialized";
        case CloudSaveStatus::ErrorUserProfileNotSelected: return "ErrorUserProfileNotSelected";
        case CloudSaveStatus::ErrorInterruptedByProfileSwitch:
            return "ErrorInterruptedByProfileSwitch";
        case CloudSaveStatus::ErrorSizeLimitExceeded: return "ErrorSizeLimitExceeded";
        case CloudSaveStatus::ErrorIO: return "ErrorIO";
        case CloudSaveStatus::ErrorInternal: return "ErrorInternal";
        case CloudSaveStatus::ErrorValidation: return "ErrorValidation";
    }
    return std::to_string(int(status));
}

// Each byte becomes two digits, high half first: 0x4F gives 4 and 15, so "4F". Three characters
// are reserved for each byte, one more in total than needed, as the first has no dash. Present but
// empty bytes give an empty string, which keeps them apart from "null".
std::string HalvaneCloudSave::BytesAsString(const std::optional<Bytes>& bytes) {
    if (!bytes) return "null";
    static constexpr char digits[] = "0123456789ABCDEF";
    std::string text;
    text.reserve(bytes->size() * 3);
    for (const std::uint8_t byte : *bytes) {
        if (!text.empty()) text += '-';
        text += digits[byte >> 4];
        text += digits[byte & 15];
    }
    return text;
}

Halvane::SdkTask<HalvaneCloudSave::SaveSlotResult> HalvaneCloudSave::SaveSlot(
    const std::string& slotId, SlotInfo slotInfo) {
    // Moved because the slot's bytes can be large and aren't needed here afterwards.
    return SdkProvider::GetSdk().SaveSlot(slotId, std::move(slotInfo));
}
Halvane::SdkTask<HalvaneCloudSave::ReadSlotResult> HalvaneCloudSave::ReadSlot(
    const std::string& slotId) {
    return SdkProvider::GetSdk().ReadSlot(slotId);
}
Halvane::SdkTask<HalvaneCloudSave::DeleteSlotResult> HalvaneCloudSave::DeleteSlot(
    const std::string& slotId) {
    return SdkProvider::GetSdk().DeleteSlot(slotId);
}
Halvane::SdkTask<HalvaneCloudSave::GetSlotIdsResult> HalvaneCloudSave::GetSlotIds() {
    return SdkProvider::GetSdk().GetSlotIds();
}
Halvane::SdkTask<HalvaneCloudSave::ResolveConflictResult> HalvaneCloudSave::ResolveConflict(
    const std::string& slotId, CloudSaveResolution resolution) {
    return SdkProvider::GetSdk().ResolveConflict(slotId, resolution);
}
