#pragma once

/// What the program does before its first scene.
class MobileSetup {
public:
    /// Starts with the light graphics; a stored choice of the player takes their place later.
    static void FirstTimeInitialisation();
};
