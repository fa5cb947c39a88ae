/*
 * Turns typed lines into calls on scene objects and shows what was typed and answered.
 * GameConsoleInput takes the line from its field on Enter and passes it to GameConsole::EnterText,
 * which logs it and then executes it. Log lines end up in GameConsoleLog, which stores them all,
 * redraws the latest ones and is also the list that Up and Down walk through. The three parts
 * reach each other through their static instances, and the static log calls do nothing while no
 * log exists.
 */
#include "game/platform/devtools/game_console.h"

#include <ctime>

#include "engine/input/input.h"
#include "engine/scene/inspect.h"
#include "engine/ui/text.h"
#include "game/actors/player_global.h"
#include "game/core/game_save.h"
#include "game/input_camera/buttons.h"
#include "game/platform/devtools/text_field.h"
#include "game/platform/devtools/typed_number.h"
#include "game/ui/pause/ui_menu_pause_controller.h"

COMPONENT(GameConsole, Component,
          FIELDS(messageReceiver, showTimes, logToEngine, child, keyScreen, keyText)
              CALLS(ConsoleShow, ConsoleShow2))
COMPONENT(GameConsoleLog, Component)
COMPONENT(GameConsoleInput, Component)

namespace {

// There is always at least one part, and each separator begins a new one, even an empty one:
// "AddSouls(100)" split at "()" gives "AddSouls", "100" and "".
std::vector<std::string> split(const std::string& text, std::string_view separators) {
    std::vector<std::string> parts(1);
    for (const char c : text)
        if (separators.find(c) == separators.npos)
            parts.back() += c;
        else
            parts.emplace_back();
    return parts;
}

// The order decides the type: whole numbers are tried before fractions so that "100" goes out as
// an int. Case matters only for plain text, which is passed on as typed; "TRUE" becomes a bool.
CallArgument argumentIn(const std::string& text) {
    if (const auto whole = numberIn<int>(text)) return *whole;
    if (const auto number = numberIn<float>(text)) return *number;
    std::string lower;
    for (const char c : text) lower += char(std::tolower(static_cast<unsigned char>(c)));
    if (lower == "true" || lower == "false") return lower == "true";
    return text;
}

std::string timeOfDay() {
    const std::time_t now = std::time(nullptr);
    std::tm local{};
    localtime_r(&now, &local);
    char text[16];
    // The string is built from the buffer and the length that strftime returns; the eight
    // characters of the format fit easily into 16.
    return {text, std::strftime(text, sizeof text, GameConsole::timeFormat, &local)};
}

}  // namespace

// --- GameConsole

/// One is enough, though a scene that has its own is opened with --tools, or again.
void GameConsole::onCreate() {
    // A second console takes its whole root object with it and leaves `instance` alone, so the
    // static calls keep reaching the first.
    if (instance) return object().root().destroy();
    instance = this;
    object().root().keepAcrossLoads();
}

void GameConsole::EnterText(const std::string& line) {
    Log(line);
    if (instance) instance->execute(line);
}

void GameConsole::Log(const std::string& line) {
    GameConsoleLog::AddLine(line);
    if (instance && instance->logToEngine) logInfo(line);
}

// "Gate.Open(1)" splits into "Gate.Open", "1" and "", then into "Gate" and "Open", so Open is sent
// to Gate with 1. Without a dot the receiver is used, or this object if none is set.
void GameConsole::execute(const std::string& line) {
    const std::vector<std::string> parts = split(line, "()");
    // A line without a bracket is a single part: it has been logged but calls nothing.
    if (parts.size() < 2) return;
    const std::vector<std::string> head = split(parts[0], ".");
    SceneObject* target = messageReceiver ? messageReceiver.get() : &object();
    if (head.size() > 1) target = inspect::find(head[0]);
    if (!target) return Log("Object [" + head[0] + "] doesn't exist!");
    const std::string& operation = head.size() > 1 ? head[1] : head[0];
    logInfo("Execute: ", operation);
    // One argument at most is sent: of "1,2" only the 1.
    const std::string argument = split(parts[1], ",")[0];
    if (target->send(operation, argumentIn(argument)) == 0)
        Log("Nothing there answers to " + operation);
}

void GameConsole::ConsoleShow() {
    show = !show;
    if (child) child->setOn(show);
    const auto& player = PlayerGlobal::instance;
    if (player) show ? player->PauseInput(*this) : player->UnPauseInput(*this);
    // The key that ends a line is that of the pause, too.
    UIMenuPauseController::writtenTo = show ? this : nullptr;
}

void GameConsole::ConsoleShow2() {
    show2 = !show2;
    if (keyScreen) keyScreen->setOn(show2);
    Buttons::PauseInput(show2);
    if (!keyText) return;
    // The list is rebuilt at each toggle, so flags that change while it is open appear the next
    // time.
    keyText->text.clear();
    if (!GameSave::currentSave) return;
    for (const auto& [key, isSet] : GameSave::currentSave->boolKeys) keyText->text += key + " | ";
}

void GameConsole::onFrame() {
    if (input::wentDownInFrame(Key::f1)) ConsoleShow();
    if (input::wentDownInFrame(Key::f2)) ConsoleShow2();
    // A level that was loaded from here has another player.
    const auto& player = PlayerGlobal::instance;
    if (show && player && !player->InputPaused()) player->PauseInput(*this);
}

// --- GameConsoleLog

void GameConsoleLog::AddLine(const std::string& line) {
    if (!instance) return;
    instance->logLines.push_back({line, '[' + timeOfDay() + ']'});
    Refresh();
}

void GameConsoleLog::Refresh() {
    if (!instance) return;
    Ref<Text>& shown = instance->logText;
    // Looked up on first use and again whenever the reference has become empty.
    if (!shown) shown = instance->object().getInChildren<Text>(true);
    if (!shown) return;
    const std::vector<LogLine>& lines = instance->logLines;
    const bool times = GameConsole::instance && GameConsole::instance->showTimes;
    shown->text.clear();
    // Shows the last maxLines lines: 25 start at 5. The subtraction is done in int because 3 - 20
    // would wrap around in an unsigned type; it is then raised to 0.
    for (std::size_t i = std::size_t(std::max(int(lines.size()) - GameConsole::maxLines, 0));
         i < lines.size(); ++i)
        shown->text += (times ? lines[i].time : "") + " > " + lines[i].line + '\n';
}

std::string GameConsoleLog::GetInput(int index, bool inverseIndex) {
    // With five lines, inverse index 0 is place 4, the newest.
    const int count = MaxInputLines(), place = inverseIndex ? count - 1 - index : index;
    return place >= 0 && place < count ? instance->logLines[std::size_t(place)].line : "";
}

// --- GameConsoleInput

void GameConsoleInput::onStart() { need(*this, field); }

void GameConsoleInput::onCreate() {
    if (!instance) instance = this;
    field = object().get<TextField>();
}

void GameConsoleInput::SetText(const std::string& line) {
    if (instance && instance->field) instance->field->SetText(line);
}

void GameConsoleInput::onFrame() {
    field->Activate();
    if (input::wentDownInFrame(Key::upArrow)) recall(1);
    if (input::wentDownInFrame(Key::downArrow)) recall(-1);
    if (!input::wentDownInFrame(Key::enter) || field->text.empty()) return;
    // Copied first, because clearing the field would lose the line before it is executed.
    const std::string line = field->text;
    field->SetText("");
    recalled = -1;
    GameConsole::EnterText(line);
}

void GameConsoleInput::recall(int older) {
    // -1 stands for the empty field. With three lines Up goes 0, 1, 2 and stays there, and Down
    // leads back to -1. With no lines both bounds are -1, so the range stays valid.
    recalled = std::clamp(recalled + older, -1, GameConsoleLog::MaxInputLines() - 1);
    SetText(recalled < 0 ? "" : GameConsoleLog::GetInput(recalled, true));
}
