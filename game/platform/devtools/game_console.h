#pragma once
#include "engine/engine.h"

class Text;
class TextField;

/// A command line for whoever develops the game: "AddSouls(100)" goes to the receiver, "Gate.Open()"
/// to the object of that name. It exists only in a run with --tools.
class GameConsole : public Component {
public:
    static inline Ref<GameConsole> instance;
    static constexpr int maxLines = 20;  // that are shown
    static constexpr const char* timeFormat = "%H:%M:%S";

    // Set by the scene.
    Ref<SceneObject> messageReceiver;  // none: the console's own object
    bool showTimes = true;
    bool logToEngine = false;    // every line also goes to the game's log
    Ref<SceneObject> child;      // the panel
    Ref<SceneObject> keyScreen;  // lists the flags of the save record
    Ref<Text> keyText;

    bool show = false, show2 = false;

    static void EnterText(const std::string& line);
    static void Log(const std::string& line);
    void ConsoleShow();
    void ConsoleShow2();

    void onCreate() override;
    void onFrame() override;

private:
    void execute(const std::string& line);
};

/// What was typed and answered, the newest line below.
class GameConsoleLog : public Component {
public:
    static inline Ref<GameConsoleLog> instance;

    struct LogLine {
        std::string line, time;
    };
    std::vector<LogLine> logLines;  // since the start

    static void AddLine(const std::string& line);
    static void Refresh();
    /// The newest is 0 with `inverseIndex`; empty outside the list.
    static std::string GetInput(int index, bool inverseIndex);
    static int MaxInputLines() { return instance ? int(instance->logLines.size()) : 0; }

    void onCreate() override {
        if (!instance) instance = this;  // else it goes with a second console
    }

private:
    Ref<Text> logText;
};

/// Hands the console what was typed into the field on its object. Up and down bring older lines back.
class GameConsoleInput : public Component {
public:
    static inline Ref<GameConsoleInput> instance;

    static void SetText(const std::string& line);

    void onStart() override;
    void onCreate() override;
    void onFrame() override;

private:
    void recall(int older);
    Ref<TextField> field;
    int recalled = -1;
};
