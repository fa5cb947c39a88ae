/*
 * Carries what the service reports from the thread it arrives on to the receiver that the game has
 * registered. Incoming JSON is reduced to an id and a message and put in a locked queue; the
 * dispatch takes the events out in order of arrival and picks the receiver's method by id. A user
 * state is parsed a second time at that point, because its message is itself JSON text. Closures
 * for the main thread go through a second queue of the same kind, whether or not a receiver is
 * there.
 */
#include "game/platform/sdk/service_events.h"

#include <deque>
#include <mutex>

#include "engine/core/json.h"
#include "game/platform/sdk/sdk_api.h"
#include "game/platform/sdk/sdk_provider.h"

namespace Halvane {
namespace {

// First in, first out. An element is moved out under the lock and used after the lock is gone, so
// a handler may add to the very queue it is called from.
template <class Element>
class SharedQueue {
public:
    void add(Element element) {
        const std::lock_guard lock(guard);
        elements.push_back(std::move(element));
    }
    std::optional<Element> take() {
        const std::lock_guard lock(guard);
        if (elements.empty()) return std::nullopt;
        Element oldest = std::move(elements.front());
        elements.pop_front();
        return oldest;
    }

private:
    std::mutex guard;
    std::deque<Element> elements;
};

SharedQueue<Event::HalvaneEvent> eventQueue;
SharedQueue<ResponseManager::ResponseDispatcher> responseQueue;
// Unlike the queues it has no lock, so registering and dispatching belong on the same thread.
std::shared_ptr<HalvaneEventReceiver> gameAppEventReceiver;

/// None without a player id: the service sends empty profiles for nobody.
std::optional<HalvaneSdk::HalvaneProfile> readProfile(const Json& json) {
    if (json["playerId"].text().empty()) return std::nullopt;
    const Json& locale = json["locale"];
    return HalvaneSdk::HalvaneProfile{
        json["gamerProfileId"].toText(),
        json["loggingId"].toText(),
        json["halvaneAccessToken"].toText(),
        {locale["language"].toText(), locale["country"].toText(), locale["variant"].toText()},
        json["playerId"].toText()};
}

std::string playerIdOf(const std::optional<HalvaneSdk::HalvaneProfile>& profile) {
    return profile ? profile->playerId : "";
}

/// Who plays matters more than whose name stands in crash reports: the game waits for it.
void refreshCrashReporter() {
    // A failure derived from std::exception ends here as a log line, and dispatchUserState still
    // goes on to the receiver.
    try {
        SdkProvider::GetSdk().UpdateCrashReporterConfig();
    } catch (const std::exception& failure) {
        logError("The crash reporter keeps its old configuration: ", failure.what());
    }
}

}  // namespace

void Event::RegisterEventReceiver(std::shared_ptr<HalvaneEventReceiver> eventReceiver) {
    HalvaneEventSenderImpl::RegisterEventReceiver(std::move(eventReceiver));
}

void HalvaneEventSenderImpl::RegisterEventReceiver(std::shared_ptr<HalvaneEventReceiver> receiver) {
    gameAppEventReceiver = std::move(receiver);
    // Comes after the assignment, so that the implementation finds the receiver in place.
    // Registering null tells it nothing and leaves later events waiting in the queue.
    if (gameAppEventReceiver) SdkProvider::GetSdk().OnEventReceiverRegistered();
}

std::string HalvaneEventSenderImpl::AddHalvaneEvent(const std::string& hvEvent) {
    std::string error;
    const Json json = Json::parse(hvEvent, error);
    if (!json.isTable()) {
        logError("A service event is not a JSON object and was dropped");
        return "";
    }
    // When both are there, eventId wins and eventName is ignored.
    const char* idName = json.has("eventId") ? "eventId" : "eventName";
    std::string id = json[idName].toText();
    eventQueue.add({id, json["eventMsg"].toText()});
    return id;
}

// Compares presence only: a state with a profile on both sides is neither a login nor a logout.
bool HalvaneEventSenderImpl::WasLoggedIn(const HalvaneSdk::HalvaneSdkState& state) {
    return state.currentProfile && !state.previousProfile;
}
bool HalvaneEventSenderImpl::WasLoggedOut(const HalvaneSdk::HalvaneSdkState& state) {
    return !state.currentProfile && state.previousProfile;
}

void HalvaneEventSenderImpl::DispatchEventsToGameApp() {
    // The receiver is looked at anew in each round, since a callback may have removed it; the
    // events left over then stay queued. Events added during the drain are still delivered by it.
    while (gameAppEventReceiver) {
        const auto event = eventQueue.take();
        if (!event) return;
        // The event has already left the queue, so one whose handler throws is not delivered
        // again.
        dispatch(*event);
    }
}

void HalvaneEventSenderImpl::dispatch(const Event::HalvaneEvent& event) {
    HvLog::Log("HalvaneEventSenderImpl ", event.eventId);
    // Kept alive while it is called: it may register another in its place.
    const auto receiver = gameAppEventReceiver;
    if (event.eventId == Event::ON_HALVANE_UI_HIDDEN) {
        HvLog::Log("HalvaneEventSenderImpl ON_HALVANE_UI_HIDDEN");
        receiver->OnHalvaneUIHidden();
    } else if (event.eventId == Event::ON_USER_STATE_CHANGE) {
        HvLog::Log("HalvaneEventSenderImpl ON_USER_STATE_CHANGE");
        dispatchUserState(event.eventMsg, *receiver);
    } else if (event.eventId == Event::ON_HALVANE_UI_VISIBLE) {
        HvLog::Log("HalvaneEventSenderImpl ON_HALVANE_UI_VISIBLE");
        receiver->OnHalvaneUIVisible();
    } else {
        // Ends the drain for this frame; what stands behind it comes in the next.
        throw NotImplemented();
    }
}

void HalvaneEventSenderImpl::dispatchUserState(const std::string& message,
                                               HalvaneEventReceiver& receiver) {
    std::string error;
    const Json json = Json::parse(message, error);
    if (!json.isTable()) return logError("A user state is not a JSON object and was dropped");
    const HalvaneSdk::HalvaneSdkState state{readProfile(json["currentProfile"]),
                                            readProfile(json["previousProfile"])};
    HvLog::Log("  currentPlayerId=", playerIdOf(state.currentProfile));
    HvLog::Log("  previousPlayerId=", playerIdOf(state.previousProfile));
    if (WasLoggedIn(state) || WasLoggedOut(state)) refreshCrashReporter();
    receiver.OnUserStateChange(state);
}

void ResponseManager::AddNewResponseFromAnyThread(ResponseDispatcher response) {
    responseQueue.add(std::move(response));
}

// A response that adds another gets it run in this same call, as the loop ends only on an empty
// queue.
void ResponseManager::DispatchResponseOnUiThread() {
    while (const auto response = responseQueue.take()) (*response)();
}

}  // namespace Halvane
