/*
 * Passes pushes, messaging events and deep links from the device on to whichever SdkApi is in use,
 * logging each first. A separate component remembers the last link opened; it stores and logs the
 * link but doesn't forward it to the service.
 */
#include "game/platform/sdk/messaging.h"

#include "engine/core/links.h"
#include "game/platform/sdk/sdk_api.h"
#include "game/platform/sdk/sdk_provider.h"

namespace Halvane {

const char* HalvaneMessaging::NameOf(MessagingEventType type) {
    // Indexed by the enum's value, so the names must keep the order of MessagingEventType, and a
    // new type needs its entry here.
    static constexpr const char* names[] = {
        "PushNotificationReceived",  "PushNotificationPresented", "PushNotificationAcknowledged",
        "PushNotificationDismissed", "PushNotificationIgnored",   "LocalNotificationScheduled"};
    return names[std::size_t(type)];
}

void HalvaneMessaging::OnPushToken(const std::string& pushDeviceToken) {
    // The token itself lets others send to this device: it stays out of the log.
    logInfo("OnPushToken arrived");
    SdkProvider::GetSdk().OnPushToken(pushDeviceToken);
}

void HalvaneMessaging::OnMessagingEvent(MessagingEventType eventType,
                                        const std::string& jsonString) {
    logInfo("onMessagingEvent ", NameOf(eventType));
    SdkProvider::GetSdk().OnMessagingEvent(eventType, jsonString);
}

void HalvaneMessaging::OnDeeplinkReceived(const std::string& deepLinkURL, bool processedByGame) {
    logInfo("OnDeeplinkReceived deepLinkURL=", deepLinkURL, " processedByGame=", processedByGame);
    SdkProvider::GetSdk().OnDeeplinkReceived(deepLinkURL, processedByGame);
}

void SecondScreenInputController::SetActiveLayout(const std::string& layoutName) {
    try {
        // NotImplemented can come from either call: HalvaneSdkImpl throws when asked for the
        // controller, the dummy only when the layout is set. Other exceptions pass through.
        SdkHolder::hvsdk().GetSecondScreenInputController()->SetActiveLayout(layoutName);
    } catch (const NotImplemented&) {
        HvLog::Log("SecondScreenInputController - Not supported on current platform");
    }
}

COMPONENT(HalvaneDeepLinkHandler, Component, CALLS(onDeepLinkActivated))

void HalvaneDeepLinkHandler::onCreate() {
    HvLog::Log("HalvaneDeepLinkHandler awake");
    // Only the first handler lives on. A later one leaves before joining, so no link is handled
    // twice.
    if (Instance) return object().destroy();
    Instance = this;
    links::opened.join(this, [this](const std::string& url) { onDeepLinkActivated(url); });
    // A link that was there before this handler joined is fetched here, through the same path as
    // later ones.
    if (!links::ofStart.empty()) onDeepLinkActivated(links::ofStart);
    object().keepAcrossLoads();
}

void HalvaneDeepLinkHandler::onDeepLinkActivated(std::string url) {
    deeplinkURL = std::move(url);
    logInfo("deeplinkURL = ", deeplinkURL);
}

}  // namespace Halvane
