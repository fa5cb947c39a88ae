#pragma once
#include <algorithm>
#include <vector>

#include "engine/scene/scene_object.h"

/// Components of one kind that take their turn every frame, in the order in which they joined.
/// Joining and leaving are safe while one of them has its turn, and who fails doesn't keep the
/// others from theirs.
template <class T>
class Members {
public:
    void join(T& member) { all.push_back(&member); }
    void leave(T& member) {
        const auto found = std::find(all.begin(), all.end(), &member);
        if (found != all.end()) *found = nullptr;
    }
    /// Who joins meanwhile waits for the next round.
    template <class Visit>
    void forEach(Visit visit) {
        std::erase(all, nullptr);
        const std::size_t count = all.size();
        for (std::size_t i = 0; i < count; ++i)
            if (T* member = all[i]) guarded(*member, [&](Component&) { visit(*member); });
    }

private:
    std::vector<T*> all;
};

/// All of one kind in the world, whether anything runs them or not.
template <class T>
inline Members<T> members;
