#pragma once
#include <algorithm>
#include <vector>

#include "engine/scene/scene_object.h"

/// The components that take part in one hook, densely and always in the order of their creation:
/// who is switched off and on again comes back to its old place.
class HookList {
public:
    void add(Component& component, std::uint32_t serial) {
        const auto place = find(serial);
        if (place < entries.size() && serials[place] == serial) {
            entries[place] = &component;
            --holes;
        } else if (place == entries.size()) {
            entries.push_back(&component);
            serials.push_back(serial);
        } else {
            latecomers.push_back({serial, &component});
        }
    }

    void remove(std::uint32_t serial) {
        std::erase_if(latecomers, [&](const auto& one) { return one.first == serial; });
        const auto place = find(serial);
        if (place == entries.size() || serials[place] != serial || !entries[place]) return;
        entries[place] = nullptr;
        ++holes;
    }

    /// Who joins meanwhile has its first turn in the next run. A hook may run the list, too: one
    /// that comes before a camera draws, when it draws another camera's picture.
    template <class Run>
    void run(Run run) {
        const bool isInside = std::exchange(isRunning, true);
        if (!isInside) tidy();
        const std::size_t count = entries.size();
        for (std::size_t i = 0; i < count;) {
            Component* now = nullptr;
            try {
                for (; i < count; ++i)
                    if ((now = entries[i])) run(*now);
            } catch (const std::exception& failure) {
                logFailure(now, failure.what());
                ++i;
            }
        }
        isRunning = isInside;
    }

private:
    std::size_t find(std::uint32_t serial) const {
        if (serials.empty() || serial > serials.back()) return serials.size();
        return std::size_t(std::lower_bound(serials.begin(), serials.end(), serial) -
                           serials.begin());
    }

    void tidy() {
        if (latecomers.empty() && holes * 4 <= entries.size()) return;
        std::vector<std::pair<std::uint32_t, Component*>> all = std::move(latecomers);
        latecomers.clear();
        std::sort(all.begin(), all.end());
        const auto late = std::ptrdiff_t(all.size());
        for (std::size_t i = 0; i < entries.size(); ++i)
            if (entries[i]) all.push_back({serials[i], entries[i]});
        std::inplace_merge(all.begin(), all.begin() + late, all.end());
        entries.clear();
        serials.clear();
        holes = 0;
        for (const auto& [serial, component] : all) {
            serials.push_back(serial);
            entries.push_back(component);
        }
    }

    std::vector<Component*> entries;  // holes are none
    std::vector<std::uint32_t> serials;
    std::vector<std::pair<std::uint32_t, Component*>> latecomers;
    std::size_t holes = 0;
    bool isRunning = false;
};
