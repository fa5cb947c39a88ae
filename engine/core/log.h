#pragma once
#include <functional>
#include <string>
#include <string_view>

#include "engine/core/maths.h"

// Lines at information and error level are exact texts that tests and tools may read. An error line
// ends a playthrough.
// Whatever comes every frame or step belongs to the trace level, which is off by default
// and then costs one test.

enum class LogLevel { trace, info, error };

class Tracked;

namespace text {
// How values read in log lines and in the console.
void append(std::string& to, std::string_view value);
void append(std::string& to, const char* value);
void append(std::string& to, const std::string& value);
void append(std::string& to, bool value);
void append(std::string& to, char value);
void append(std::string& to, int value);
void append(std::string& to, long value);
void append(std::string& to, long long value);
void append(std::string& to, unsigned value);
void append(std::string& to, unsigned long value);
void append(std::string& to, float value);
void append(std::string& to, double value);
void append(std::string& to, Vec2 value);
void append(std::string& to, Vec3 value);
void append(std::string& to, Quat value);
void append(std::string& to, Colour value);

/// All the values one after the other: join("CurrentScene: ", name).
template <class... Values>
std::string join(const Values&... values) {
    std::string result;
    (append(result, values), ...);
    return result;
}
}  // namespace text

namespace logging {
extern bool traceOn;
void write(LogLevel level, std::string_view line);

/// Sees every line that is written, until it goes out of scope. Hears on the main thread only:
/// lines of others come with its next one or the next frame.
class Listener {
public:
    using Heard = std::function<void(LogLevel, std::string_view)>;
    explicit Listener(Heard heard);
    ~Listener();
    Listener(const Listener&) = delete;
    Listener& operator=(const Listener&) = delete;

private:
    friend void write(LogLevel, std::string_view);
    friend void passOn();
    Heard heard;
};
/// Tells the listeners what other threads have written.
void passOn();
}  // namespace logging

template <class... Values>
void logInfo(const Values&... values) {
    logging::write(LogLevel::info, text::join(values...));
}
template <class... Values>
void logError(const Values&... values) {
    logging::write(LogLevel::error, text::join(values...));
}
template <class... Values>
void logTrace(const Values&... values) {
    if (logging::traceOn) logging::write(LogLevel::trace, text::join(values...));
}

/// An exception out of the game's code: one error line that begins with the path of the component
/// or object to which that code belongs.
void logFailure(const Tracked* owner, const char* what);
