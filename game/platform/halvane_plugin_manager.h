#pragma once
#include <functional>
#include <string>

#include "game/platform/sdk/halvane_sdk.h"

/// The game's ear for the service: knows whether somebody has signed in and in which language,
/// silences the game under the service's overlay, starts the game anew for another player, and
/// turns certain save keys into the service's progress events.
class HalvanePluginManager {
public:
    static inline bool isInitialized = false;
    static inline bool hasProfile = false;
    static inline std::string profileLanguage = "English";  // as the dialogue names languages

    static void Init();
    static bool InitializedAndReady() { return isInitialized && hasProfile; }
    static void OnUpdate();
    /// Leads the game back to its start, for another player. Set before anybody signs in.
    static inline std::function<void()> startAnew;
    static void ResetAllDataAndReset();
    /// A save key has changed, either way.
    static void CheckTelemetry(std::string_view keyId);

    static void ProcessUserStateChange(const Halvane::HalvaneSdk::HalvaneSdkState& sdkState);
    static bool WasLoggedOut(const Halvane::HalvaneSdk::HalvaneSdkState& sdkState);
    static bool NewProfileIsTheSame(const Halvane::HalvaneSdk::HalvaneSdkState& sdkState);
    static bool NewProfileIsDifferent(const Halvane::HalvaneSdk::HalvaneSdkState& sdkState);
    static std::string GetLanguageStringFromHalvaneLocale(
        const Halvane::HalvaneSdk::Locale& locale);
};
