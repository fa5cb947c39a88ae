#include "game/platform/sdk/android/halvane_android_callbacks.h"

#include "engine/core/base64.h"
#include "engine/data/data_folder.h"
#include "game/platform/sdk/sdk_provider.h"
#include "game/platform/sdk/service_events.h"

namespace Halvane {

using Bytes = HalvaneCloudSave::Bytes;
using CloudStatus = HalvaneCloudSave::CloudSaveStatus;

java::Object HalvaneAndroidCallback::Create() {
    return java::Object::implement(
        "halvane.api.HalvanePluginCallback", java::Object::Calls::many,
        [](const std::string&, const JavaArguments& event) {
            // Only its id: the text holds the player's access token.
            HvLog::Log("HalvaneAndroidCallback onHvEvent ",
                       HalvaneEventSenderImpl::AddHalvaneEvent(event.at(0).text().value_or("")));
        });
}

// --- Slots

std::optional<Bytes> HalvaneAndroidCloudSaveCallback::Base64DecodeToBytes(
    const std::optional<std::string>& text) {
    if (!text) return std::nullopt;
    const auto bytes = base64::decode(*text);
    if (!bytes) throw std::runtime_error("the payload is no Base64");
    return Bytes(bytes->begin(), bytes->end());
}

std::optional<std::string> HalvaneAndroidCloudSaveCallback::Base64Encode(
    const std::optional<Bytes>& bytes) {
    if (!bytes) return std::nullopt;
    return base64::encode(data::asContent(*bytes));
}

namespace {

/// One of the two copies in an answer.
struct Copy {
    explicit Copy(const java::Object& copy) {
        if (!copy) return;
        info.serverSyncTimestamp = copy.field("serverTimestamp").text();
        base64 = copy.field("data").text();
    }
    void decode() { info.data = HalvaneAndroidCloudSaveCallback::Base64DecodeToBytes(base64); }

    std::optional<std::string> base64;
    HalvaneCloudSave::SlotInfo info;
};

/// A save is too long for the log: its length, and how it begins.
std::string beginningOf(const std::string& payload) {
    return text::join("(", payload.size(), ") ",
                      payload.substr(0, HalvaneAndroidCloudSaveCallback::TEST_LOG_PAYLOAD_LEN));
}

void LogBase64String(CloudStatus status, const std::optional<std::string>& local,
                     const std::optional<std::string>& remote) {
    const auto line = [](const char* some, const char* none, const auto& payload) {
        return payload && !payload->empty() ? some + beginningOf(*payload)
                                            : none + payload.value_or("null");
    };
    HvLog::Log(" LogBase64String onResult status : ", HalvaneCloudSave::NameOf(status),
               line("\n data: ", "\n data   : ", local),
               line("\n remoteData: ", "\n remoteData: ", remote));
}

std::string describe(const HalvaneCloudSave::SlotInfo& copy) {
    return copy.serverSyncTimestamp.value_or("") + ", " +
           beginningOf(HalvaneCloudSave::BytesAsString(copy.data));
}

}  // namespace

HalvaneAndroidCloudSaveCallback::Decoded HalvaneAndroidCloudSaveCallback::decode(
    const JavaArguments& answer) {
    const java::Object& result = answer.at(0);
    Decoded decoded{CloudStatus::ErrorUnknown, {}, {}, {}};
    if (result) {
        decoded.status = CloudStatus(result.field("status").number());
        decoded.errorDescription = result.field("description").text().value_or("");
        Copy local(result.field("local")), remote(result.field("remote"));
        LogBase64String(decoded.status, local.base64, remote.base64);
        local.decode();
        remote.decode();
        decoded.local = std::move(local.info);
        decoded.remote = std::move(remote.info);
    }
    HvLog::Log(" LogDecoded onResult status : ", HalvaneCloudSave::NameOf(decoded.status),
               ", errorDescription: ", decoded.errorDescription,
               "\n local:: timestamp: ", describe(decoded.local),
               "\n remote:: timestamp: ", describe(decoded.remote));
    return decoded;
}

std::optional<HalvaneCloudSave::ConflictResolution>
HalvaneAndroidCloudSaveCallback::Decoded::conflict() const {
    if (status != CloudStatus::SlotConflict) return std::nullopt;
    return HalvaneCloudSave::ConflictResolution{local, remote};
}

HalvaneCloudSave::ReadSlotResult HalvaneAndroidReadSlotCallback::onResult(
    const JavaArguments& answer) {
    const Decoded decoded = decode(answer);
    auto conflict = decoded.conflict();
    return {decoded.status, decoded.errorDescription,
            conflict ? HalvaneCloudSave::SlotInfo() : decoded.remote, std::move(conflict)};
}

HalvaneCloudSave::SaveSlotResult HalvaneAndroidSaveSlotCallback::onResult(
    const JavaArguments& answer) {
    const Decoded decoded = decode(answer);
    return {decoded.status, decoded.errorDescription, decoded.conflict()};
}

HalvaneCloudSave::ResolveConflictResult HalvaneAndroidResolveConflictCallback::onResult(
    const JavaArguments& answer) {
    const Decoded decoded = decode(answer);
    return {decoded.status, decoded.errorDescription};
}

HalvaneCloudSave::GetSlotIdsResult HalvaneAndroidGetSlotIdsCallback::onResult(
    const JavaArguments& answer) {
    std::vector<std::string> ids;
    std::string shown;
    for (const java::Object& id : HalvaneJavaConverter::ToVector(answer.at(1))) {
        ids.push_back(id.text().value_or(""));
        shown += ids.back() + ", ";
    }
    const auto status = answer.at(0).number();
    HvLog::Log("onResult status : ", status, "         slotIds: ", shown);
    return {CloudStatus(status), std::move(ids)};
}

}  // namespace Halvane
