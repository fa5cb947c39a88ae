#pragma once
#include <exception>
#include <optional>
#include <string>

#include "game/platform/sdk/in_game_event.h"

namespace Halvane {

class Stats;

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

    // Corners for ShowHalvaneMenu, and as old as it.
    [[deprecated("TOP_LEFT is now deprecated.")]] static constexpr int TOP_LEFT = 1;
    [[deprecated("TOP_RIGHT is now deprecated.")]] static constexpr int TOP_RIGHT = 2;
    [[deprecated("BOTTOM_LEFT is now deprecated.")]] static constexpr int BOTTOM_LEFT = 3;
    [[deprecated("BOTTOM_RIGHT is now deprecated.")]] static constexpr int BOTTOM_RIGHT = 4;
    [[deprecated("CENTER_RIGHT is now deprecated.")]] static constexpr int CENTER_RIGHT = 5;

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
    static Stats GetHalvaneStats();
};

/// What the service's statuses have in common; each kind of answer has its own list.
enum class StatusCode {
    Ok = 0,
    ErrorUnknown = 1000,
    ErrorNotFound = 1001,
    ErrorSlotLimitExceeded = 1002,
    ErrorNetwork = 1003,
    ErrorPlatformNotInitialized = 1004,
    ErrorUserProfileNotSelected = 1005,
    ErrorInterruptedByProfileSwitch = 1006,
    ErrorSizeLimitExceeded = 1007,
    ErrorIO = 1008,
    ErrorInternal = 1009,
    ErrorValidation = 1010,
    ErrorTimedOut = 1011,
    ErrorUnavailable = 1012,
    ErrorCustomStart = 2000
};

}  // namespace Halvane
