#include "engine/core/json.h"

#include <cmath>
#include <limits>
#include <nlohmann/json.hpp>

namespace {

using Library = nlohmann::ordered_json;

Json fromLibrary(Library& value) {
    switch (value.type()) {
        case Library::value_t::boolean: return value.get<bool>();
        case Library::value_t::number_integer: return value.get<std::int64_t>();
        case Library::value_t::number_unsigned:
            if (value.get<std::uint64_t>() >
                std::uint64_t(std::numeric_limits<std::int64_t>::max()))
                return value.get<double>();
            return value.get<std::int64_t>();
        case Library::value_t::number_float: return value.get<double>();
        case Library::value_t::string: return std::move(value.get_ref<std::string&>());
        case Library::value_t::array: {
            Json::List list;
            list.reserve(value.size());
            for (Library& element : value) list.push_back(fromLibrary(element));
            return list;
        }
        case Library::value_t::object: {
            Json::Table table;
            table.reserve(value.size());
            for (auto& [name, member] : value.items())
                table.emplace_back(name, fromLibrary(member));
            return table;
        }
        default: return {};
    }
}

Library toLibrary(const Json& value) {
    if (value.isBool()) return value.toBool();
    if (value.isWhole()) return value.toInt64();
    if (value.isNumber()) return value.toDouble();
    if (value.isText()) return value.toText();
    if (value.isList()) {
        Library list = Library::array();
        for (const Json& element : value.list()) list.push_back(toLibrary(element));
        return list;
    }
    if (value.isTable()) {
        Library table = Library::object();
        for (const auto& [name, member] : value.table()) table[name] = toLibrary(member);
        return table;
    }
    return nullptr;
}

/// Texts from outside may be nested deeper than any stack; ours never are.
class DepthGuard {
public:
    bool operator()(int depth, Library::parse_event_t, Library&) {
        if (depth > 200) throw std::runtime_error("nested more than 200 deep");
        return true;
    }
};

}  // namespace

Json Json::parse(std::string_view text, std::string& error) {
    error.clear();
    try {
        Library parsed = Library::parse(text.begin(), text.end(), DepthGuard{}, true, true);
        return fromLibrary(parsed);
    } catch (const std::exception& problem) {
        // The library's own prefix says nothing to somebody who mends a file.
        error = problem.what();
        if (const auto start = error.find("parse error at "); start != std::string::npos)
            error.erase(0, start);
        return {};
    }
}

std::string Json::dump(int indent) const {
    return toLibrary(*this).dump(indent, ' ', false, Library::error_handler_t::replace);
}

bool Json::toBool(bool fallback) const {
    const bool* is = std::get_if<bool>(&value);
    return is ? *is : fallback;
}

int Json::toInt(int fallback) const {
    const std::int64_t wide = toInt64(fallback);
    const bool fits =
        wide >= std::numeric_limits<int>::min() && wide <= std::numeric_limits<int>::max();
    return fits ? int(wide) : fallback;
}

std::int64_t Json::toInt64(std::int64_t fallback) const {
    if (const auto* whole = std::get_if<std::int64_t>(&value)) return *whole;
    if (const auto* real = std::get_if<double>(&value))
        if (std::abs(*real) < 9.0e18) return std::int64_t(*real);
    return fallback;
}

double Json::toDouble(double fallback) const {
    if (const auto* real = std::get_if<double>(&value)) return *real;
    if (const auto* whole = std::get_if<std::int64_t>(&value)) return double(*whole);
    return fallback;
}

std::string Json::toText(std::string_view fallback) const {
    return std::string(isText() ? text() : fallback);
}

std::string_view Json::text() const {
    const auto* is = std::get_if<std::string>(&value);
    return is ? std::string_view(*is) : std::string_view{};
}

const Json::List& Json::list() const {
    static const List none;
    const auto* is = std::get_if<List>(&value);
    return is ? *is : none;
}

const Json::Table& Json::table() const {
    static const Table none;
    const auto* is = std::get_if<Table>(&value);
    return is ? *is : none;
}

const Json* Json::find(std::string_view member) const {
    for (const auto& [name, is] : table())
        if (name == member) return &is;
    return nullptr;
}

const Json& Json::operator[](std::string_view member) const {
    static const Json null;
    const Json* is = find(member);
    return is ? *is : null;
}

void Json::set(std::string_view member, Json member_value) {
    if (!isTable()) value = Table{};
    Table& members = std::get<Table>(value);
    for (auto& [name, is] : members) {
        if (name != member) continue;
        is = std::move(member_value);
        return;
    }
    members.emplace_back(std::string(member), std::move(member_value));
}

void Json::push(Json element) {
    if (!isList()) value = List{};
    std::get<List>(value).push_back(std::move(element));
}

const char* Json::kindName() const {
    static constexpr const char* names[] = {
        "nothing", "true or false", "a whole number", "a number", "a text", "a list", "a table"};
    return names[value.index()];
}
