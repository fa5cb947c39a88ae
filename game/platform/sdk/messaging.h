#pragma once
#include <string>

#include "engine/engine.h"

namespace Halvane {

/// Hands the service what arrives from the device's notifications.
class HalvaneMessaging {
public:
    enum class MessagingEventType {
        PushNotificationReceived,
        PushNotificationPresented,
        PushNotificationAcknowledged,
        PushNotificationDismissed,
        PushNotificationIgnored,
        LocalNotificationScheduled
    };
    static const char* NameOf(MessagingEventType type);

    static void OnPushToken(const std::string& pushDeviceToken);
    static void OnMessagingEvent(MessagingEventType eventType, const std::string& jsonString);
    static void OnDeeplinkReceived(const std::string& deepLinkURL, bool processedByGame);
};

/// Switches the layout of a second screen that serves as a controller, where there is one.
class SecondScreenInputController {
public:
    static void SetActiveLayout(const std::string& layoutName);
};

/// Keeps the link that the game was last opened with.
class HalvaneDeepLinkHandler : public Component {
public:
    static inline Ref<HalvaneDeepLinkHandler> Instance;
    static constexpr const char* noLink = "[none]";

    std::string deeplinkURL = noLink;

    void onDeepLinkActivated(std::string url);

    void onCreate() override;
};

}  // namespace Halvane
