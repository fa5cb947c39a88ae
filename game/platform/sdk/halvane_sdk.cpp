/*
 * Forwards the game's static calls to the implementation that SdkHolder gives at the time of each
 * call. Nothing is stored or caught here, so what an implementation throws reaches the game.
 */
#include "game/platform/sdk/halvane_sdk.h"

#include "game/platform/sdk/sdk_api.h"
#include "game/platform/sdk/sdk_provider.h"

namespace Halvane {

bool HalvaneSdk::IsInitialized() { return SdkProvider::IsInitialized(); }
void HalvaneSdk::ShowHalvaneMenu(int location) { SdkHolder::hvsdk().ShowHalvaneMenu(location); }
void HalvaneSdk::HideHalvaneMenu() { SdkHolder::hvsdk().HideHalvaneMenu(); }
void HalvaneSdk::ShowHalvaneAccessButton() { SdkHolder::hvsdk().ShowHalvaneAccessButton(); }
void HalvaneSdk::HideHalvaneAccessButton() { SdkHolder::hvsdk().HideHalvaneAccessButton(); }
void HalvaneSdk::SetLocale(const Locale& locale) { SdkHolder::hvsdk().SetLocale(locale); }
void HalvaneSdk::LogHandledException(const std::exception& exception) {
    SdkHolder::hvsdk().LogHandledException(exception);
}
void HalvaneSdk::LeaveBreadcrumb(const std::string& message) {
    SdkHolder::hvsdk().LeaveBreadcrumb(message);
}
void HalvaneSdk::SendCLEvent(const std::string& clTypeName, const std::string& eventDataJson) {
    SdkHolder::hvsdk().SendCLEvent(clTypeName, eventDataJson);
}
void HalvaneSdk::LogInGameEvent(const InGameEvent& inGameEvent) {
    // Sends the event's name and JSON through SendCLEvent, the same pair that the Android
    // LogInGameEvent passes to Java.
    SdkHolder::hvsdk().SendCLEvent(inGameEvent.name, inGameEvent.ToJson());
}
// This is the version of the native library; that of the engine binding is a separate call of the
// implementation.
std::string HalvaneSdk::GetSdkVersion() { return SdkHolder::hvsdk().GetNativeSdkVersion(); }
Stats HalvaneSdk::GetHalvaneStats() { return {}; }

}  // namespace Halvane
