#pragma once
#include "engine/engine.h"

class Text;

/// Which build of the game this is.
class BuildInfo {
public:
    static constexpr unsigned BUILD_NUMBER = 56;
    static unsigned number() { return BUILD_NUMBER; }
    static std::string version();
};

/// Shows the version in the text on its object.
class BuildTracker : public Component {
public:
    Ref<Text> text;
    void onStart() override;
};

/// A mark for scenes; does nothing.
class BootupMark : public Component {};

/// There is no store in this edition.
class StoreManager : public Component {
public:
    static inline const bool Initialized = false;
};
