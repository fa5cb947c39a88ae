/*
 * Translates the service's events into changes of the game, and changed save keys into the
 * service's progress events. Init registers a receiver that silences the sound under the overlay
 * and passes changes of the user to ProcessUserStateChange. That sets hasProfile, which the
 * reading of the save slots waits for, and the dialogue language, and starts the game anew when
 * the player has left or been replaced. CheckTelemetry stands apart from this and works from the
 * key's id and the game's config.
 */
#include "game/platform/halvane_plugin_manager.h"

#include "engine/audio/audio.h"
#include "game/core/game_config.h"
#include "game/core/game_save.h"
#include "game/core/languages.h"
#include "game/platform/halvane_save_game.h"
#include "game/platform/sdk/service_events.h"

using Halvane::HalvaneSdk;

namespace {

std::string shortened(const std::string& playerId) {
    constexpr std::size_t shownLength = 16;
    if (playerId.size() <= shownLength) return playerId;
    return text::join(playerId.substr(0, shownLength), "...(", playerId.size(), ")");
}

std::string describe(const HalvaneSdk::Locale& locale) {
    return text::join(locale.language, "-", locale.country, "-", locale.variant);
}

class EventConsumer : public Halvane::HalvaneEventReceiver {
public:
    void OnHalvaneUIVisible() override { audio::suspend(); }
    void OnHalvaneUIHidden() override { audio::wake(); }
    void OnUserStateChange(const HalvaneSdk::HalvaneSdkState& sdkState) override {
        const auto& profile = sdkState.currentProfile;
        logInfo("[BRQX] [Halvane] Current User Info: ",
                profile ? text::join(", locale=", describe(profile->locale),
                                     ", playerId=", shortened(profile->playerId), " }")
                        : "null");
        HalvanePluginManager::ProcessUserStateChange(sdkState);
    }
};

}  // namespace

void HalvanePluginManager::Init() {
    // The flag is set and its former value tested in one go, so a second call registers no second
    // receiver while the flag stands.
    if (std::exchange(isInitialized, true)) return;
    Halvane::Event::RegisterEventReceiver(std::make_shared<EventConsumer>());
}

void HalvanePluginManager::OnUpdate() { HalvaneSaveGame::OnUpdate(); }

// startAnew must hold a function by now, as calling an empty std::function throws. The slots go
// before it is called, so that the game finds none of the former player's records on its way back.
void HalvanePluginManager::ResetAllDataAndReset() {
    logInfo("[BRQX] [Halvane] ResetAllDataAndReset");
    isInitialized = false;
    HalvaneSaveGame::Uninitialize();
    GameSave::currentSave.reset();  // must not be saved into a slot of the next player
    startAnew();
}

// --- Who plays

bool HalvanePluginManager::WasLoggedOut(const HalvaneSdk::HalvaneSdkState& sdkState) {
    // At the first sign-in there is no previous profile, so none of these three tests holds and
    // the game goes on.
    return !sdkState.currentProfile && sdkState.previousProfile;
}
bool HalvanePluginManager::NewProfileIsTheSame(const HalvaneSdk::HalvaneSdkState& sdkState) {
    return sdkState.currentProfile && sdkState.previousProfile &&
           sdkState.currentProfile->playerId == sdkState.previousProfile->playerId;
}
bool HalvanePluginManager::NewProfileIsDifferent(const HalvaneSdk::HalvaneSdkState& sdkState) {
    // Both profiles are tested again because the negated test also holds when one of them is
    // absent.
    return sdkState.currentProfile && sdkState.previousProfile && !NewProfileIsTheSame(sdkState);
}

void HalvanePluginManager::ProcessUserStateChange(const HalvaneSdk::HalvaneSdkState& sdkState) {
    // Hides the member of the same name within this method; that one is called by
    // ResetAllDataAndReset.
    bool startAnew = false;
    hasProfile = sdkState.currentProfile.has_value();
    if (WasLoggedOut(sdkState)) {
        logInfo("[BRQX] [Halvane] User was just logged out. Resetting the game.");
        startAnew = true;
    } else if (NewProfileIsTheSame(sdkState)) {
        logInfo("[BRQX] [Halvane] User State Changed, but the profile is the same as before.");
    } else if (NewProfileIsDifferent(sdkState)) {
        logInfo("[BRQX] [Halvane] User State Changed, and the new profile is different.");
        startAnew = true;
    }

    if (hasProfile) {
        const HalvaneSdk::Locale& locale = sdkState.currentProfile->locale;
        profileLanguage = GetLanguageStringFromHalvaneLocale(locale);
        logInfo("[BRQX] [Halvane] Halvane profile language ", locale.language,
                " defaulting to game language: ", profileLanguage);
    } else {
        logInfo("[BRQX] [Halvane] No profile. Defaulting the game language to English");
        profileLanguage = "English";
    }
    // Comes last, so that hasProfile and profileLanguage already describe the new state when the
    // game starts anew.
    if (startAnew) ResetAllDataAndReset();
}

std::string HalvanePluginManager::GetLanguageStringFromHalvaneLocale(
    const HalvaneSdk::Locale& locale) {
    logInfo("[BRQX] [Halvane] GetLanguageStringFromHalvaneLocale: ", describe(locale));
    std::string code = locale.language;
    for (char& c : code) c = char(std::tolower(static_cast<unsigned char>(c)));
    // Just the language part counts: country and variant are ignored, and an empty or unlisted
    // code ends in English.
    for (const LanguageFacts& one : languages)
        if (!code.empty() && code == one.profileCode) return one.name;
    return "English";
}

// --- Progress for the service

void HalvanePluginManager::CheckTelemetry(std::string_view keyId) {
    using namespace Halvane;
    // The events of the first experience stop once the config has ftueComplete, so the completing
    // one below needs this call to come before that flag is set.
    const bool firstTime = !GameConfig::gameConfig.ftueComplete;
    const auto send = [](const InGameEvent& event) {
        try {
            HalvaneSdk::LogInGameEvent(event);
        } catch (const std::exception& failure) {  // no boss lives on because of that
            logError("The service didn't take ", event.name, ": ", failure.what());
        }
    };
    const auto checkpoint = [&](int number, const char* name, const char* type) {
        send(ProgressCheckpointComplete(number, name, type, ""));
    };

    if (keyId == "cts_bus") {
        send(NewGameStart());
        if (firstTime) send(FirstTimeUserExperienceStart());
    } else if (keyId == "cts_handler" && firstTime) {
        send(FirstTimeUserExperienceStepComplete(1, "Handler", "Chat with Chandler the Handler"));
    } else if (keyId == "fomo_intro" && firstTime) {
        send(FirstTimeUserExperienceStepComplete(
            2, "ForestMotherIntro", "Met the tutorial boss. Once it is slain the FTUE completes."));
    } else if (keyId == "bosskill_forestmother" && firstTime) {
        send(FirstTimeUserExperienceComplete());
    } else if (keyId == "c_grandead") {
        checkpoint(1, "BOSS_GRANDMA", "Defeated Grandma boss.");
    } else if (keyId == "c_frogdead") {
        checkpoint(2, "BOSS_FROG", "Defeated Frog boss.");
    } else if (keyId == "c_yetidead") {
        checkpoint(3, "BOSS_BETTY", "Defeated Betty boss.");
    } else if (keyId == "c_oldcrowdead") {
        checkpoint(4, "BOSS_GREYCROW", "Defeated the Grey Crow.");
    } else if (keyId == "c_loddead") {
        // The final boss yields two events, the fifth checkpoint and then the end of the game.
        checkpoint(5, "BOSS_LORDOFDOORS", "Final boss has been defeated.");
        send(GameComplete());
    }
}
