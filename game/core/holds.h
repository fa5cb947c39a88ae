#pragma once
#include "engine/engine.h"

/// Something that several may ask for at once: it lasts until each of them has let go or is gone.
/// Nobody needs to know the others.
class Holds {
public:
    /// False when `by` holds it already.
    bool hold(Component& by) {
        if (std::find(holders.begin(), holders.end(), &by) != holders.end()) return false;
        holders.push_back(&by);
        return true;
    }
    /// False when `by` didn't hold it.
    bool release(const Component& by) {
        std::erase_if(holders, [](const Ref<Component>& one) { return !one; });
        return std::erase_if(holders, [&](const Ref<Component>& one) { return one == &by; }) > 0;
    }
    void releaseAll() { holders.clear(); }
    explicit operator bool() const {
        return std::any_of(holders.begin(), holders.end(),
                           [](const Ref<Component>& one) { return bool(one); });
    }
    /// By somebody who isn't part of `own`.
    bool isHeldFromOutside(const SceneObject& own) const {
        return std::any_of(holders.begin(), holders.end(), [&](const Ref<Component>& one) {
            return one && !one->object().isBelow(own);
        });
    }

private:
    std::vector<Ref<Component>> holders;
};
