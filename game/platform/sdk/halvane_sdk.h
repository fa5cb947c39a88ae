#pragma once
#include <exception>
#include <optional>
#include <string>

#include "game/platform/sdk/in_game_event.h"

namespace Halvane {

/// The game's way to the service. Every call goes to the one implementation of this run.
class HalvaneSdk {
public:
    struct Locale {
        std::string language, country, variant;
    };
    struct HalvaneProfile {
        std::string gamerProfileId;  // older keys; playerId takes their place
        std::string loggingId;
        std::string halvaneAccessToken;  // never logged
        Locale locale;
        std::string playerId;
    };
    struct HalvaneSdkState {
        std::optional<HalvaneProfile> currentProfile;
        std::optional<HalvaneProfile> previousProfile;
    };

    // Corners for the old menu.
    static constexpr int TOP_LEFT = 1, TOP_RIGHT = 2, BOTTOM_LEFT = 3, BOTTOM_RIGHT = 4,
                         CENTER_RIGHT = 5;

    /// An implementation exists; says nothing about the service being reachable.
    static bool IsInitialized();
    [[deprecated(
        "ShowHalvaneMenu is now deprecated. Please use ShowHalvaneAccessButton.")]] static void
    ShowHalvaneMenu(int location);
    [[deprecated(
        "HideHalvaneMenu is now deprecated. Please use HideHalvaneAccessButton.")]] static void
    HideHalvaneMenu();
    static void ShowHalvaneAccessButton();
    static void HideHalvaneAccessButton();
    static void SetLocale(const Locale& locale);
    static void LogHandledException(const std::exception& exception);
    static void LeaveBreadcrumb(const std::string& message);
    [[deprecated("SendCLEvent is now deprecated. Please use LogInGameEvent instead.")]] static void
    SendCLEvent(const std::string& clTypeName, const std::string& eventDataJson);
    static void LogInGameEvent(const InGameEvent& inGameEvent);
    static std::string GetSdkVersion();
};

}  // namespace Halvane
