#pragma once
#include <functional>
#include <memory>
#include <string>

#include "game/platform/sdk/halvane_sdk.h"

// What the service tells on its own: its overlay comes and goes, players sign in and out. Events
// arrive as JSON on any thread and reach the game on the main thread, once a frame.

namespace Halvane {

/// Who wants to hear the service; the game registers one.
class HalvaneEventReceiver {
public:
    virtual ~HalvaneEventReceiver() = default;
    virtual void OnHalvaneUIVisible() = 0;
    virtual void OnHalvaneUIHidden() = 0;
    virtual void OnUserStateChange(const HalvaneSdk::HalvaneSdkState& sdkState) = 0;
};

class Event {
public:
    static constexpr const char* ON_USER_STATE_CHANGE = "onUserStateChange";
    static constexpr const char* ON_HALVANE_UI_VISIBLE = "onHalvaneUiVisible";
    static constexpr const char* ON_HALVANE_UI_HIDDEN = "onHalvaneUiHidden";

    struct HalvaneEvent {
        std::string eventId;
        std::string eventMsg;
    };
    /// Takes the place of an earlier one.
    static void RegisterEventReceiver(std::shared_ptr<HalvaneEventReceiver> eventReceiver);
};

class HalvaneEventSenderImpl {
public:
    /// Any thread. A text that isn't an event is dropped with one line in the log. Answers the
    /// event's id, which may be logged; the text may hold an access token.
    static std::string AddHalvaneEvent(const std::string& hvEvent);
    /// Without a receiver the events wait: the service may know the player before the game asks.
    static void DispatchEventsToGameApp();
    static void RegisterEventReceiver(std::shared_ptr<HalvaneEventReceiver> receiver);

    static bool WasLoggedIn(const HalvaneSdk::HalvaneSdkState& state);
    static bool WasLoggedOut(const HalvaneSdk::HalvaneSdkState& state);

private:
    static void dispatch(const Event::HalvaneEvent& event);
    static void dispatchUserState(const std::string& message, HalvaneEventReceiver& receiver);
};

/// Answers that other threads have for the main thread.
class ResponseManager {
public:
    using ResponseDispatcher = std::function<void()>;
    static void AddNewResponseFromAnyThread(ResponseDispatcher response);
    static void DispatchResponseOnUiThread();
};

}  // namespace Halvane
