#pragma once

/// A scene that plays by itself while the player watches.
class Cutscene {
public:
    static inline bool cutsceneInputLocked = false;  // one holds the player's input
};
