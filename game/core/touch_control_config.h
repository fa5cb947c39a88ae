#pragma once
#include <map>

#include "engine/engine.h"

/// The player's layout of the on-screen controls and the graphics mode, kept in "touchconfig.sav".
/// On the first launch it measures how fast the machine draws and chooses the mode by that.
class TouchControlConfig : public Component {
public:
    /// From the middle of the screen in percent (see TouchControl).
    struct ControlOffset {
        float x = 0, y = 0;
    };
    enum class GraphicsMode { BALANCED, PERFORMANCE };
    struct TouchConfig {
        std::map<std::string, ControlOffset> offsetDictionary;  // by the control object's name
        bool dynamicJoystick = true;  // the stick's middle is where the finger comes down
        GraphicsMode graphicsMode = GraphicsMode::BALANCED;
        bool firstLoadSetupCompleted = false;
    };

    static TouchConfig touchConfig;
    /// Nothing fades in before: the first picture has its final resolution.
    static inline bool isInitialized = false;
    static inline bool doFirstLoadSetup = false;
    static inline int setupFramesToSample = 10;
    static inline int setupFramesToIgnore = 2;
    static inline int performantFpsLowerBound = 25;

    static void LoadBinary();
    static void SaveBinary();
    /// Once a frame: starts the measuring when it is due.
    static void OnUpdate();

    static void SetGraphicsMode(GraphicsMode mode);
    static void ApplyGraphicsMode();
    static void SetDynamicJoystick(bool on);
    static bool GetDynamicJoystick() { return touchConfig.dynamicJoystick; }

    static void SetOffset(const std::string& name, Vec2 offset);
    static bool OffsetExists(const std::string& name);
    static Vec2 GetOffset(const std::string& name);
    /// All controls back to where the scene has them.
    static void PopulateDefaultValues(const std::map<std::string, Vec2>& inTheScene);

private:
    static Routine FirstLoadSetup();
    static Routine measureLevel();
    static void drawAtMost(float share);
    static inline RoutineHandle probe, levelProbe;
};

ENUM_NAMES(TouchControlConfig::GraphicsMode, "BALANCED", "PERFORMANCE")
