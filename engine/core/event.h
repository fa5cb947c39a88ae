#pragma once
#include <algorithm>
#include <functional>
#include <memory>
#include <vector>

#include "engine/core/log.h"
#include "engine/core/ref.h"

/// A list of listeners. Joining and leaving are safe at any time, also while the event is being
/// raised: who has left hears nothing more, who joins hears the next one. A listener that fails is
/// a line in the log, and the others still hear it.
template <class... Values>
class Event {
public:
    using Listener = std::function<void(Values...)>;

    /// Listens until `leave` is called with the same owner, or until the owner is gone.
    void join(Tracked* owner, Listener listener) {
        forgetGone();  // many come and go before an event that is seldom raised
        listeners.push_back(std::make_shared<Entry>(Entry{owner, std::move(listener)}));
    }
    void leave(const Tracked* owner) {
        for (auto& entry : listeners)
            if (entry->owner == owner) entry->left = true;
        std::erase_if(listeners, [](const auto& entry) { return entry->left; });
    }
    void operator()(Values... values) {
        const auto now = listeners;
        for (const auto& entry : now) {
            try {
                if (!entry->left && entry->owner) entry->listener(values...);
            } catch (const std::exception& failure) {
                logFailure(entry->owner.get(), failure.what());
            }
        }
        forgetGone();
    }
    bool empty() const { return listeners.empty(); }

private:
    struct Entry {
        Ref<Tracked> owner;
        Listener listener;
        bool left = false;
    };
    void forgetGone() {
        std::erase_if(listeners, [](const auto& entry) { return !entry->owner; });
    }
    std::vector<std::shared_ptr<Entry>> listeners;
};
