#pragma once
#include <string>
#include <vector>

#include "engine/core/field.h"

/// Reads the fields of plain records from a data file that is no scene. A mistake becomes one
/// line in the log: file, place in the file, what was expected, what was found.
///
///     RecordReader reader("audio/game.json");
///     reader.read("events", json["events"], bank.events);
class RecordReader final : public FieldSource {
public:
    explicit RecordReader(std::string fileName) : file(std::move(fileName)) {}

    /// Leaves the field as it is when the file doesn't have it.
    template <class V>
    void read(std::string member, const Json& from, V& field) {
        if (from.isNull()) return;
        enter(std::move(member));
        FieldTraits<V>::read(field, from, *this);
        leave();
    }

    void wrong(std::string_view expected, const Json& found) override;
    /// Data files name no objects.
    Tracked* find(std::string_view name, const Type& type) override;
    void enter(std::string step) override { steps.push_back(std::move(step)); }
    void leave() override { steps.pop_back(); }

private:
    std::string file;
    std::vector<std::string> steps;
};
