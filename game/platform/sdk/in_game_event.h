/*
 * Describes progress events as a type name plus a JSON object of properties. An event is built
 * with its values, and the service asks it for ToJson() through the base class when it is logged.
 * Events without properties inherit the empty object, those with some assemble it with EventJson,
 * and Custom passes on text that it was given.
 */
#pragma once
#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace Halvane {

/// A progress event for the service: its type name, and its own properties as compact JSON.
class InGameEvent {
public:
    explicit InGameEvent(std::string name) : name(std::move(name)) {}
    virtual ~InGameEvent() = default;
    // The default for events that consist of their name alone.
    virtual std::string ToJson() const { return "{}"; }

    const std::string name;

    /// Only double quotes are escaped; the service expects the rest as it is.
    static std::string EscapeJSONString(std::string_view text);
};

/// Puts the members of an event together. A missing value, and one that equals its declared
/// default, is left out.
class EventJson {
public:
    // The value's type picks the overload. An int would be ambiguous between double and bool, and
    // a bare string literal would choose bool, since a pointer converts to bool before any class
    // conversion is considered. Pass a double or a std::string.
    EventJson& add(std::string_view key, double value);
    EventJson& add(std::string_view key, bool value);
    // Without declaredDefault only a missing value is skipped.
    EventJson& add(std::string_view key, const std::optional<std::string>& value,
                   std::optional<std::string_view> declaredDefault = {});
    EventJson& add(std::string_view key, const std::vector<std::string>& values);
    EventJson& add(std::string_view key, const std::map<std::string, std::string>& values);
    // Returns a new string, so it may outlive the temporary builder at the end of a chain. With no
    // members it gives {}.
    std::string text() const { return '{' + members + '}'; }

private:
    EventJson& addText(std::string_view key, std::string_view text);
    // The members so far, separated by commas and without the outer braces; empty means that the
    // next one needs no comma.
    std::string members;
};

class NewGameStart : public InGameEvent {
public:
    NewGameStart() : InGameEvent("game.inGame.NewGameStart") {}
};

class FirstTimeUserExperienceStart : public InGameEvent {
public:
    FirstTimeUserExperienceStart() : InGameEvent("game.inGame.FTUEStart") {}
};

// Step 3 named "Jump" with an empty description gives {"stepNumber":3,"stepName":"Jump"}.
class FirstTimeUserExperienceStepComplete : public InGameEvent {
public:
    FirstTimeUserExperienceStepComplete(double stepNumber, std::optional<std::string> stepName,
                                        std::optional<std::string> stepDesc)
        : InGameEvent("game.inGame.FTUEStepComplete"),
          stepNumber(stepNumber),
          stepName(std::move(stepName)),
          stepDesc(std::move(stepDesc)) {}
    std::string ToJson() const override;

    const double stepNumber;
    const std::optional<std::string> stepName;
    std::optional<std::string> stepDesc;
};

class FirstTimeUserExperienceComplete : public InGameEvent {
public:
    FirstTimeUserExperienceComplete() : InGameEvent("game.inGame.FTUEComplete") {}
};

// The description is left out when missing or empty; name and type only when missing, so an empty
// name is still sent.
class ProgressCheckpointComplete : public InGameEvent {
public:
    ProgressCheckpointComplete(double checkpointNumber, std::optional<std::string> checkpointName,
                               std::optional<std::string> checkpointType,
                               std::optional<std::string> checkpointDesc)
        : InGameEvent("game.inGame.ProgressCheckpointComplete"),
          checkpointNumber(checkpointNumber),
          checkpointName(std::move(checkpointName)),
          checkpointType(std::move(checkpointType)),
          checkpointDesc(std::move(checkpointDesc)) {}
    std::string ToJson() const override;

    const double checkpointNumber;
    const std::optional<std::string> checkpointName;
    const std::optional<std::string> checkpointType;
    std::optional<std::string> checkpointDesc;
};

class GameComplete : public InGameEvent {
public:
    GameComplete() : InGameEvent("game.inGame.GameComplete") {}
};

/// Any other event, with JSON made elsewhere.
class Custom : public InGameEvent {
public:
    Custom(std::string name, std::string json)
        : InGameEvent(std::move(name)), json(std::move(json)) {}
    // Handed on unchecked, so the caller must supply a complete JSON object.
    std::string ToJson() const override { return json; }

private:
    std::string json;
};

}  // namespace Halvane
