#pragma once
#include <string>
#include <vector>

#include "engine/core/field.h"
#include "engine/core/type.h"
#include "engine/scene/scene_object.h"

/// One operation that scene data wires to an event.
struct WiredCall {
    Ref<SceneObject> object;
    std::string call;
    CallArgument argument;
    Ref<SceneObject> with;  // in place of `argument`: an object of the scene
};

/// What happens on an event, told in scene data:
///
///     "clicked": [{"object": "../Menu", "call": "Open", "argument": 2},
///                 {"object": "/Room/Gate", "call": "setOn", "argument": false}]
///
/// Every component of the object that has the operation gets the call, also while the object is
/// off. "setOn" switches the object itself. An argument is true or false, a number, a text, or a
/// list of 3 numbers (a vector) or 4 (a colour).
class CallList {
public:
    std::vector<WiredCall> calls;

    /// In their order. A call that nothing answers to, or that fails, is a line in the log.
    void operator()() const;
    bool empty() const { return calls.empty(); }
};

template <>
struct FieldTraits<CallArgument> {
    static void read(CallArgument& field, const Json& from, FieldSource& source);
    static void print(const CallArgument& field, std::string& to);
};

template <>
struct FieldTraits<CallList> {
    static void read(CallList& field, const Json& from, FieldSource& source);
    static void remap(CallList& field, CopyMap& map);
    static void print(const CallList& field, std::string& to);
};
