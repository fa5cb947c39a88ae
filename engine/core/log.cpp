/*
 * Formats values as text and sends finished lines to the terminal, a file and the listeners. A
 * line is printed at once by the thread that writes it, then queued in unheard() until the main
 * thread hands it on through passOn. One lock covers the target, the queue and the list of
 * listeners.
 */
#include "engine/core/log.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <cstdio>
#include <mutex>
#include <thread>
#include <utility>
#include <vector>

#include "engine/core/log_file.h"
#include "engine/core/ref.h"

namespace text {
namespace {

template <class Number>
void appendNumber(std::string& to, Number value) {
    // Room enough for the shortest digits that read back as the same number, which is what
    // to_chars writes: 0.1f gives 0.1.
    char digits[64];
    const auto end = std::to_chars(digits, digits + sizeof digits, value).ptr;
    to.append(digits, end);
}

template <class Number>
void appendReal(std::string& to, Number value) {
    if (std::isnan(value)) {
        to += "NaN";
    } else if (std::isinf(value)) {
        to += value > 0 ? "Infinity" : "-Infinity";
    } else {
        // Negative zero equals 0 as well and so loses its sign.
        appendNumber(to, value == 0 ? Number(0) : value);
    }
}

// With one decimal, 1, 2 and 0.5 give "(1.0, 2.0, 0.5)".
void appendList(std::string& to, std::initializer_list<float> values, int decimals) {
    to += '(';
    const char* between = "";
    for (float value : values) {
        char digits[64];
        std::snprintf(digits, sizeof digits, "%s%.*f", between, decimals, double(value));
        to += digits;
        between = ", ";
    }
    to += ')';
}

}  // namespace

void append(std::string& to, std::string_view value) { to += value; }
// A null pointer reads as an empty text.
void append(std::string& to, const char* value) { to += value ? value : ""; }
void append(std::string& to, const std::string& value) { to += value; }
void append(std::string& to, bool value) { to += value ? "True" : "False"; }
void append(std::string& to, char value) { to += value; }
void append(std::string& to, int value) { appendNumber(to, value); }
void append(std::string& to, long value) { appendNumber(to, value); }
void append(std::string& to, long long value) { appendNumber(to, value); }
void append(std::string& to, unsigned value) { appendNumber(to, value); }
void append(std::string& to, unsigned long value) { appendNumber(to, value); }
void append(std::string& to, float value) { appendReal(to, value); }
void append(std::string& to, double value) { appendReal(to, value); }
void append(std::string& to, Vec2 v) { appendList(to, {v.x, v.y}, 1); }
void append(std::string& to, Vec3 v) { appendList(to, {v.x, v.y, v.z}, 1); }
void append(std::string& to, Quat q) { appendList(to, {q.x, q.y, q.z, q.w}, 1); }
void append(std::string& to, Colour c) {
    to += "RGBA";
    appendList(to, {c.r, c.g, c.b, c.a}, 3);
}

}  // namespace text

namespace logging {

bool traceOn = false;

namespace {
const std::thread::id mainThread = std::this_thread::get_id();

// Service threads log too.
std::recursive_mutex& guard() {
    // Recursive, because a listener is called under the lock and may itself write a line. Never
    // destroyed, so that it still exists for lines written while the program's statics are torn
    // down.
    static std::recursive_mutex& mutex = *new std::recursive_mutex;
    return mutex;
}
std::vector<Listener*>& listeners() {
    static std::vector<Listener*>& all = *new std::vector<Listener*>;
    return all;
}

std::FILE* target = stdout;

void print(std::FILE* to, LogLevel level, std::string_view line) {
    // A string_view need not end in a zero, hence the explicit length.
    std::fprintf(to, "%s%.*s\n", level == LogLevel::error ? "ERROR: " : "", int(line.size()),
                 line.data());
    // Whoever follows the log sees it at once, also in a pipe, and a crash takes nothing along.
    if (level != LogLevel::trace) std::fflush(to);
}

using Line = std::pair<LogLevel, std::string>;
std::vector<Line>& unheard() {
    static std::vector<Line>& all = *new std::vector<Line>;
    return all;
}
}  // namespace

void passOn() {
    const std::lock_guard lock(guard());
    // The queue is emptied before the loop: a listener that logs comes back here through write,
    // and would otherwise change the vector being walked and hear the same lines again.
    for (const auto& [level, line] : std::exchange(unheard(), {}))
        for (std::size_t i = 0; i < listeners().size(); ++i) listeners()[i]->heard(level, line);
}

void write(LogLevel level, std::string_view line) {
    const std::lock_guard lock(guard());
    print(target, level, line);
    if (level == LogLevel::error && target != stdout) print(stdout, level, line);
    unheard().emplace_back(level, line);
    // Lines of other threads stay queued until the main thread writes one or calls passOn.
    if (std::this_thread::get_id() == mainThread) passOn();
}

bool moveTo(const std::string& file) {
    const std::lock_guard lock(guard());
    // Opened before the old target is closed, so a failure leaves the log where it was.
    std::FILE* opened = std::fopen(file.c_str(), "we");
    if (!opened) return false;
    if (target != stdout) std::fclose(target);
    target = opened;
    return true;
}

// Registers its own address, which is why it can't be copied. Lines still queued at this moment
// reach it too.
Listener::Listener(Heard whatToDo) : heard(std::move(whatToDo)) {
    const std::lock_guard lock(guard());
    listeners().push_back(this);
}

Listener::~Listener() {
    // Waits for a passOn on another thread to finish, so `heard` isn't destroyed during a call.
    const std::lock_guard lock(guard());
    std::erase(listeners(), this);
}

}  // namespace logging

void logFailure(const Tracked* owner, const char* what) {
    logError(owner ? owner->path() : "(gone)", ": ", what);
}
