/*
 * Plays a script against the running game and decides whether it held. The constructor splits the
 * file into lines of words; advance() then takes them from the front of a queue, as many in a
 * frame as are done at once, and stays on a line that has to wait. Loops work by copying their
 * lines further down the queue, so there is no jump back. Meanwhile hear() collects the log, which
 * tests search and in which an error that isn't allowed ends the playthrough. Commands, conditions
 * and tasks come from tables shared by the whole program.
 */
#include "engine/app/playthrough.h"

#include <algorithm>
#include <cstdlib>
#include <sstream>

#include "engine/core/assets.h"
#include "engine/input/scripted_input.h"
#include "engine/scene/inspect.h"
#include "engine/scene/scenes.h"

namespace {

// Built at first use, so other parts can add to these tables during static initialisation, in
// whatever order that runs.
std::map<std::string, Playthrough::Command, std::less<>>& commands() {
    static std::map<std::string, Playthrough::Command, std::less<>> all;
    return all;
}
std::map<std::string, Playthrough::Condition, std::less<>>& conditions() {
    static std::map<std::string, Playthrough::Condition, std::less<>> all;
    return all;
}
std::map<std::string, Playthrough::Task, std::less<>>& tasks() {
    static std::map<std::string, Playthrough::Task, std::less<>> all;
    return all;
}

// Quotes join text to the word they touch, and # inside them is plain text. The line call Keeper
// Say "hello there" # greets gives four words, the last being hello there.
Playthrough::Words split(std::string_view line) {
    Playthrough::Words words;
    std::string word;
    bool quoted = false, inWord = false;
    for (char c : line) {
        if (c == '"') {
            quoted = !quoted;
            // Makes "" count as an empty word instead of nothing.
            inWord = true;
        } else if (!quoted && c == '#') {
            break;
        } else if (!quoted && (c == ' ' || c == '\t' || c == '\r')) {
            if (inWord) words.push_back(std::exchange(word, {}));
            inWord = false;
        } else {
            word += c;
            inWord = true;
        }
    }
    if (inWord) words.push_back(word);
    return words;
}

}  // namespace

Playthrough::Playthrough(const std::string& file)
    : name(file), listener([this](LogLevel level, std::string_view line) { hear(level, line); }) {
    if (const auto content = assets::read(file))
        read(*content);
    else
        fail({}, "can't be read");
}

void Playthrough::addCommand(std::string name, Command command) {
    commands()[std::move(name)] = std::move(command);
}
void Playthrough::addCondition(std::string name, Condition condition) {
    conditions()[std::move(name)] = std::move(condition);
}
void Playthrough::addTask(std::string name, Task task) { tasks()[std::move(name)] = task; }

void Playthrough::read(const std::string& content) {
    std::istringstream stream(content);
    std::string line;
    // Counts empty lines and comments too, so that a failure names the line as an editor shows it.
    for (int number = 1; std::getline(stream, line); ++number)
        if (Words words = split(line); !words.empty()) lines.push_back({number, std::move(words)});
    if (lines.empty() || lines.front().words[0] != "scene" || lines.front().words.size() != 2)
        return;
    firstScene = lines.front().words[1];
    // Taken off because run() knows no such command; "scene" further down stays and is treated
    // like other words.
    lines.pop_front();
}

void Playthrough::hear(LogLevel level, std::string_view line) {
    heard.emplace_back(line);
    if (level != LogLevel::error) return;
    const bool allowed =
        std::any_of(allowedErrors.begin(), allowedErrors.end(),
                    [&](const auto& text) { return line.find(text) != line.npos; });
    if (!allowed && unexpectedError.empty()) unexpectedError = line;
}

void Playthrough::advance(float seconds) {
    while (!finished) {
        // A copy, because repeat() and runTask() change the queue while they still use the line.
        const Line line = lines.empty() ? Line{} : lines.front();
        const bool isDone = unexpectedError.empty() && !lines.empty() && run(line, seconds);
        if (finished) return;
        // Checked after the line has run, so an error that its own command logs is blamed on it.
        if (!unexpectedError.empty()) return fail(line, "an error was logged: " + unexpectedError);
        if (lines.empty()) {
            finished = true;
            logInfo("Playthrough ", name, ": held");
            return;
        }
        if (!isDone) return hands().goOn();
        lines.pop_front();
        waited = 0;
        // A frame's time counts for one wait only. With frames of 0.25 seconds, two lines "wait 1"
        // take four frames each: the second begins at 0 in the frame that ends the first.
        seconds = 0;
    }
}

// A line that has failed may answer true as well; advance() looks at finished before it uses the
// answer.
bool Playthrough::run(const Line& line, float seconds) {
    const Words& words = line.words;
    if (words[0] == "wait" && words.size() == 2) {
        char* end = nullptr;
        const float wanted = std::strtof(words[1].c_str(), &end);
        // strtof stops at the first character that isn't part of a number, so anything left over
        // makes the line fail.
        if (*end) fail(line, "needs a number of seconds");
        waited += seconds;
        return *end || waited >= wanted;
    }
    if (words[0] == "wait" && words.size() > 2) {
        const auto holds = test(words, 1);
        if (!holds) fail(line, "asks for something unknown");
        return !holds || *holds || waitOn(line, seconds, waitsFor);
    }
    if (words[0] == "expect" && words.size() > 2) {
        // With "no" the condition starts one word later: in "expect no log X" it is words[2].
        const bool wanted = words[1] != "no";
        const auto holds = test(words, wanted ? 1 : 2);
        if (!holds)
            fail(line, "asks for something unknown");
        else if (*holds != wanted)
            fail(line, "doesn't hold");
        return true;
    }
    if (words[0] == "until" && words.size() > 2) {
        repeat(line);
        return true;
    }
    // Nothing to do: the next round, if there is one, already stands behind this line.
    if (words[0] == "again") return true;
    if (words[0] == "allow" && words.size() == 3 && words[1] == "error") {
        allowedErrors.push_back(words[2]);
        return true;
    }
    if (words[0] == "call" && (words.size() == 3 || words.size() == 4)) {
        SceneObject* object = inspect::find(words[1]);
        const CallArgument argument = words.size() == 4 ? CallArgument(words[3]) : CallArgument();
        if (!object || object->send(words[2], argument) == 0)
            fail(line, "nobody there can do that");
        return true;
    }
    const Words arguments(words.begin() + 1, words.end());
    // Tasks come before commands, so a task hides a command of the same name.
    if (const auto kind = tasks().find(words[0]); kind != tasks().end()) {
        return runTask(line, kind->second, arguments) || waitOn(line, seconds, tasksTake);
    }
    const auto command = commands().find(words[0]);
    if (command == commands().end()) {
        fail(line, "is not a command");
    } else if (std::string why = command->second(arguments); !why.empty()) {
        fail(line, why);
    }
    return true;
}

bool Playthrough::runTask(const Line& line, Task kind, const Words& arguments) {
    // Started once and then looked at every frame, while the line stays at the front.
    if (!task) task = Routines::start(*this, attempt(kind(arguments)));
    if (!task->isFinished()) return false;
    task.reset();
    const std::string why = std::exchange(wasInVain, {});
    if (why.empty()) return true;
    const auto again = findAgain();
    if (again == lines.end()) {
        fail(line, why);
    } else {
        logInfo("Playthrough: ", why);
        // Drops the rest of this round. Its "again" stays and passes, and then the copied "until"
        // behind it tests anew.
        lines.erase(lines.begin() + 1, again);
    }
    return true;
}

// Turns the exception into a text that runTask() reads once the task has finished. Only InVain is
// caught here.
Routine Playthrough::attempt(Routine task) {
    try {
        co_await task;
    } catch (const InVain& why) {
        wasInVain = why.what();
    }
}

std::deque<Playthrough::Line>::iterator Playthrough::findAgain() {
    // Starts at 1 for the loop that the current line is in. An inner "until" raises it to 2 and
    // its "again" lowers it to 1, so only the next one matches.
    int open = 1;  // loops in between have their own
    return std::find_if(lines.begin() + 1, lines.end(), [&](const Line& one) {
        if (one.words[0] == "until") ++open;
        return one.words[0] == "again" && --open == 0;
    });
}

// Leaves its own line at the front, since advance() removes that. While the condition doesn't
// hold, "until C, A, again" becomes "until C, A, again, until C, A, again", the second with its
// round one higher. At round 30 the body has run 30 times and the loop fails.
void Playthrough::repeat(const Line& line) {
    constexpr int mostRounds = 30;
    const auto holds = test(line.words, 1);
    const auto again = findAgain();
    if (!holds || again == lines.end()) {
        fail(line, holds ? "has no \"again\"" : "asks for something unknown");
    } else if (*holds) {
        lines.erase(lines.begin() + 1, again + 1);
    } else if (line.round == mostRounds) {
        fail(line, "was tried in vain");
    } else {
        // Copied out first, because inserting into the deque makes iterators into it invalid.
        // Inner loops haven't run yet at this point, so their copies start at round 0.
        std::vector<Line> block(lines.begin(), again + 1);
        ++block.front().round;
        lines.insert(again + 1, block.begin(), block.end());
    }
}

bool Playthrough::waitOn(const Line& line, float seconds, float patience) {
    waited += seconds;
    if (waited > patience) fail(line, "waited in vain");
    return false;
}

std::optional<bool> Playthrough::test(const Words& words, std::size_t from) {
    const std::string& what = words[from];
    const Words arguments(words.begin() + std::ptrdiff_t(from) + 1, words.end());
    if (what == "log" && arguments.size() == 1) {
        const bool waiting = words[0] == "wait";
        // A wait goes on behind the line that the last one found, so waiting twice for one text
        // needs two such lines. The others search all that was heard since the start.
        for (std::size_t i = waiting ? heardAndWaitedFor : 0; i < heard.size(); ++i) {
            if (heard[i].find(arguments[0]) == std::string::npos) continue;
            if (waiting) heardAndWaitedFor = i + 1;
            return true;
        }
        return false;
    }
    if (what == "value" && arguments.size() == 3)
        return inspect::value(inspect::find(arguments[0]), arguments[1]) == arguments[2];
    if (what == "scene" && arguments.size() == 1) return scenes::isOpen(arguments[0]);
    const auto condition = conditions().find(what);
    if (condition == conditions().end()) return std::nullopt;
    return condition->second(arguments);
}

void Playthrough::end() {
    if (!finished) fail(lines.empty() ? Line{} : lines.front(), "the game ended before");
}

// Sets finished before it logs. advance() checks that first, so this error line can't cause a
// second failure if hear() gets it too.
void Playthrough::fail(const Line& line, std::string_view why) {
    finished = true;
    problem = text::join("Playthrough ", name, ": ");
    if (line.number > 0) problem += text::join("line ", line.number, ": ");
    for (const std::string& word : line.words) problem += word + ' ';
    problem += text::join(line.words.empty() ? "" : "- ", why);
    logError(problem);
}
