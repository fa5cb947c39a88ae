#pragma once
#include <deque>
#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <stdexcept>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/log.h"
#include "engine/core/ref.h"
#include "engine/core/routine.h"

class ScriptedInput;

/// Follows a text file through the real game: one command a line, `#` starts a comment, texts with
/// spaces stand in double quotes.
///
///     scene examples/basin                first line: starts there, not where the game does
///     wait 1.5                            seconds, also while game time stands still
///     wait log "Active Room: Hall"        a line with this text, after the last one waited for
///     wait value Gate Door.open True      a field, as the console prints it
///     expect log "…"    expect no log "…"    expect value Gate Door.open True
///     expect scene lvl_HallOfDoors        is open
///     call Gate Open                      an operation of one of the object's components
///     call Keeper Say "hello"             with a text
///     until value Stud Key.active True    what stands between this line and
///     again                               its "again" is done until it holds: 30 times at most
///     allow error "…"                     any other error line ends the playthrough
///
/// Other parts add their own commands: buttons, the save record, pictures. A wait that takes more
/// than its patience (30 seconds) and an expectation that doesn't hold end it with one line.
class Playthrough : public Tracked {
public:
    using Words = std::vector<std::string>;
    /// Empty when all went well, else what was wrong.
    using Command = std::function<std::string(const Words& arguments)>;
    /// What `wait NAME …` and `expect NAME …` test.
    using Condition = std::function<bool(const Words& arguments)>;
    using Task = Routine (*)(Words arguments);
    /// What a task throws that can't be done: the playthrough ends, or the next round of its "until"
    /// begins.
    struct InVain : std::runtime_error {
        using std::runtime_error::runtime_error;
    };

    explicit Playthrough(const std::string& file);

    static void addCommand(std::string name, Command command);
    static void addCondition(std::string name, Condition condition);
    /// A command that takes time. One that throws ends the playthrough.
    static void addTask(std::string name, Task task);
    /// The player's hands, which `press` and `stick` move.
    static ScriptedInput& hands();
    /// Others, which play on from here; none: the usual ones.
    static void setHands(std::unique_ptr<ScriptedInput> others);

    /// Empty: where the game starts.
    const std::string& startScene() const { return firstScene; }
    /// Once a frame, with the unscaled seconds that have gone by.
    void advance(float seconds);
    /// The program ends; lines that are left didn't hold.
    void end();
    bool isFinished() const { return finished; }
    bool hasHeld() const { return finished && problem.empty(); }
    std::string path() const override { return name; }

private:
    struct Line {
        int number;
        Words words;
        int round = 0;  // of an "until"
    };

    void read(const std::string& content);
    /// True when the line is done with.
    bool run(const Line& line, float seconds);
    /// True when the task is done with.
    bool runTask(const Line& line, Task kind, const Words& arguments);
    Routine attempt(Routine task);
    /// An "until": lays what it repeats out once more behind itself, or leaves it out.
    void repeat(const Line& line);
    /// The "again" after the line that runs now; the end where none repeats what stands there.
    std::deque<Line>::iterator findAgain();
    /// Not yet; fails when that has been so for too long.
    bool waitOn(const Line& line, float seconds, float patience);
    /// None when nobody knows what is asked.
    std::optional<bool> test(const Words& words, std::size_t from);
    void fail(const Line& line, std::string_view why);
    void hear(LogLevel level, std::string_view line);

    static constexpr float waitsFor = 30, tasksTake = 900;

    std::string name;
    std::string firstScene;
    std::deque<Line> lines;
    std::vector<std::string> heard;
    std::size_t heardAndWaitedFor = 0;
    std::vector<std::string> allowedErrors;
    std::string unexpectedError;
    float waited = 0;
    std::optional<RoutineHandle> task;  // the one that runs
    std::string wasInVain;              // why the last one was
    bool finished = false;
    std::string problem;
    logging::Listener listener;
};
