#pragma once
#include "engine/engine.h"

/// Something that several may ask for at once: it lasts until each of them has let go or is gone.
/// Nobody needs to know the others.
class Holds {
public:
    void hold(Component& by) {
        release(by);
        holders.push_back(&by);
    }
    void release(const Component& by) {
        std::erase_if(holders, [&](const Ref<Component>& one) { return !one || one == &by; });
    }
    bool isHeldBy(const Component& one) const {
        return std::find(holders.begin(), holders.end(), &one) != holders.end();
    }
    explicit operator bool() const {
        return std::any_of(holders.begin(), holders.end(),
                           [](const Ref<Component>& one) { return bool(one); });
    }

private:
    std::vector<Ref<Component>> holders;
};
