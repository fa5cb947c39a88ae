#pragma once
#include <string>
#include <utility>
#include <vector>

#include "engine/core/field.h"

/// Values by name, in the order of the file: {"a": 1, "b": 2}.
template <class V>
using NamedValues = std::vector<std::pair<std::string, V>>;

template <class V>
struct FieldTraits<NamedValues<V>> {
    static void read(NamedValues<V>& field, const Json& from, FieldSource& source) {
        if (!from.isTable()) return source.wrong("a table", from);
        field.clear();
        for (const auto& [name, value] : from.table()) {
            source.enter(name);
            FieldTraits<V>::read(field.emplace_back(name, V()).second, value, source);
            source.leave();
        }
    }
    static void remap(NamedValues<V>& field, CopyMap& map) requires HoldsReferences<V> {
        for (auto& [name, value] : field) FieldTraits<V>::remap(value, map);
    }
    static void print(const NamedValues<V>& field, std::string& to) {
        to += '{';
        const char* between = "";
        for (const auto& [name, value] : field) {
            to += between + name + ": ";
            FieldTraits<V>::print(value, to);
            between = ", ";
        }
        to += '}';
    }
};

/// Reads the fields of plain records from a data file that is no scene. A mistake becomes one
/// line in the log: file, place in the file, what was expected, what was found.
///
///     RecordReader reader("audio/game.json");
///     reader.read("events", json["events"], bank.events);
class RecordReader : public FieldSource {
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

protected:
    /// `owner`: whose fields these are, as the line shall name it.
    void report(std::string_view owner, std::string_view expected, const Json& found) const;

private:
    std::string file;
    std::vector<std::string> steps;
};
