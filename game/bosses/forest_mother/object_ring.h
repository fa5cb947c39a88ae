#pragma once
#include "engine/engine.h"

class Animator;

/// A ring of animated things around its object's own axis, x. They open and close one after the
/// other.
class ObjectRing : public Component {
public:
    // --- Set by the template
    Ref<SceneObject> prefab;  // with an animator that knows "open"
    int count = 0;
    float timeBetweenCalls = 0.02f;  // seconds from one to the next

    void Open() { call(true); }
    void Close() { call(false); }
    /// They stay as they are.
    void Die();

    void onStart() override;
    void onStep() override;

private:
    void call(bool on);

    std::vector<Ref<Animator>> animators;
    int currentIndex = 9999;  // whose turn it is; from `count` on nobody's
    float timer = 0;
    bool open = false;
};
