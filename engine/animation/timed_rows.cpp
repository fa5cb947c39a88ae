#include "engine/animation/timed_rows.h"

namespace {

bool readArgument(TimedCall& call, const Json& from, FieldSource& source) {
    if (from.isBool()) return call.argument = from.toBool(), true;
    if (from.isWhole()) return call.argument = from.toInt(), true;
    if (from.isNumber()) return call.argument = from.toFloat(), true;
    if (from.isText()) return call.argument = from.toText(), true;
    if (from.isList()) {
        Vec3 vector;
        FieldTraits<Vec3>::read(vector, from, source);
        return call.argument = vector, true;
    }
    if (const Json* colour = from.find("colour")) {
        Colour value;
        FieldTraits<Colour>::read(value, *colour, source);
        return call.argument = value, true;
    }
    if (const Json* object = from.find("object")) {
        call.argument = static_cast<SceneObject*>(nullptr);
        call.object = object->toText();
        return true;
    }
    return false;
}

}  // namespace

void FieldTraits<TimedCall>::read(TimedCall& field, const Json& from, FieldSource& source) {
    const Json::List& row = from.list();
    if (row.size() < 2 || row.size() > 3 || !row[0].isNumber() || !row[1].isText())
        return source.wrong("[time, \"Operation\"] or [time, \"Operation\", argument]", from);
    field.time = row[0].toFloat();
    field.operation = row[1].toText();
    if (row.size() == 3 && !readArgument(field, row[2], source))
        source.wrong("an argument that an operation can take", row[2]);
}
