/*
 * Carries out the calls that scene data wires to an event, and reads and prints them. Each call
 * finds its object, picks its argument and goes to the components whose type knows the operation
 * by name. Failures end in the log, so one bad entry doesn't keep the later ones from running.
 */
#include "engine/scene/call_list.h"

RECORD(WiredCall, FIELDS(object, call, argument, with))

namespace {

void run(const WiredCall& wired) {
    SceneObject* const object = wired.object.get();
    if (!object) return;
    const CallArgument argument = wired.with ? CallArgument(wired.with.get()) : wired.argument;
    // Taken before the components are asked, so an operation of theirs with this name isn't
    // reached. A number counts as a switch, too: 0 is off, 2 is on; a text throws, and the list
    // logs it.
    if (wired.call == "setOn") return object->setOn(types::argumentAs<bool>(argument));

    bool answered = false;
    // A call may end the object or change its components: the loop checks this reference first and
    // reads the size anew each time.
    const Ref<SceneObject> still = object;
    for (std::size_t i = 0; still && i < object->components().size(); ++i) {
        Component& component = *object->components()[i];
        const Call* call = component.type().call(wired.call);
        if (!call) continue;
        answered = true;
        guarded(component, *call, argument);
    }
    if (!answered) logError(object->path(), ": nothing here answers to \"", wired.call, '"');
}

using Wired = FieldTraits<std::vector<WiredCall>>;

}  // namespace

void CallList::operator()() const {
    // A copy: the calls may end the component that holds the list.
    const std::vector<WiredCall> now = calls;
    for (const WiredCall& wired : now) {
        try {
            run(wired);
        } catch (const std::exception& failure) {
            logError("the call of \"", wired.call, "\": ", failure.what());
        }
    }
}

// Whole numbers are told from others: 2 is kept as an int, 2.5 as a float. argumentAs converts
// later, so 2.5 reaches an operation that takes an int as 2. Lists set the variant to their type
// before its parts are read in place.
void FieldTraits<CallArgument>::read(CallArgument& field, const Json& from, FieldSource& source) {
    const std::size_t parts = from.list().size();
    if (from.isBool())
        field = from.toBool();
    else if (from.isWhole())
        field = from.toInt();
    else if (from.isNumber())
        field = from.toFloat();
    else if (from.isText())
        field = from.toText();
    else if (parts == 3)
        FieldTraits<Vec3>::read(field.emplace<Vec3>(), from, source);
    else if (parts == 4)
        FieldTraits<Colour>::read(field.emplace<Colour>(), from, source);
    else
        source.wrong("true, false, a number, a text or a list of 3 or 4 numbers", from);
}

void FieldTraits<CallArgument>::print(const CallArgument& field, std::string& to) {
    std::visit(
        [&]<class V>(const V& value) {
            if constexpr (std::is_same_v<V, std::monostate>)
                to += "nothing";
            else if constexpr (std::is_same_v<V, SceneObject*>)
                to += value ? value->path() : "none";
            else
                text::append(to, value);
        },
        field);
}

void FieldTraits<CallList>::read(CallList& field, const Json& from, FieldSource& source) {
    Wired::read(field.calls, from, source);
}
void FieldTraits<CallList>::remap(CallList& field, CopyMap& map) { Wired::remap(field.calls, map); }
void FieldTraits<CallList>::print(const CallList& field, std::string& to) {
    Wired::print(field.calls, to);
}
