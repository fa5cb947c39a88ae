#pragma once
#include <cstdint>
#include <string>
#include <string_view>
#include <utility>
#include <variant>
#include <vector>

/// A value of a JSON text. Reading never throws: a missing member is a null value, and each
/// `to…` answers its fallback when the value is of another kind.
class Json {
public:
    using List = std::vector<Json>;
    using Table = std::vector<std::pair<std::string, Json>>;  // in the order of the text

    Json() = default;
    Json(bool value) : value(value) {}
    Json(int value) : value(std::int64_t(value)) {}
    Json(std::int64_t value) : value(value) {}
    Json(float value) : value(double(value)) {}
    Json(double value) : value(value) {}
    Json(const char* value) : value(std::string(value)) {}
    Json(std::string value) : value(std::move(value)) {}
    Json(std::string_view value) : value(std::string(value)) {}
    Json(List value) : value(std::move(value)) {}
    Json(Table value) : value(std::move(value)) {}

    /// Comments are allowed. On failure the result is null and `error` says where and what.
    static Json parse(std::string_view text, std::string& error);
    std::string dump(int indent = -1) const;

    bool isNull() const { return value.index() == 0; }
    bool isBool() const { return value.index() == 1; }
    bool isWhole() const { return value.index() == 2; }
    bool isNumber() const { return value.index() == 2 || value.index() == 3; }
    bool isText() const { return value.index() == 4; }
    bool isList() const { return value.index() == 5; }
    bool isTable() const { return value.index() == 6; }

    bool toBool(bool fallback = false) const;
    int toInt(int fallback = 0) const;
    std::int64_t toInt64(std::int64_t fallback = 0) const;
    float toFloat(float fallback = 0) const { return float(toDouble(fallback)); }
    double toDouble(double fallback = 0) const;
    std::string toText(std::string_view fallback = {}) const;
    /// The text without a copy; empty for other kinds.
    std::string_view text() const;

    /// Elements of a list; empty for other kinds.
    const List& list() const;
    /// Members of a table; empty for other kinds.
    const Table& table() const;
    bool has(std::string_view member) const { return find(member) != nullptr; }
    const Json* find(std::string_view member) const;
    const Json& operator[](std::string_view member) const;

    /// Adds or replaces a member; a null value becomes a table first.
    void set(std::string_view member, Json member_value);
    /// Adds to a list; a null value becomes a list first.
    void push(Json element);

    /// "a text", "a number", …: for lines that say what was found.
    const char* kindName() const;

private:
    std::variant<std::monostate, bool, std::int64_t, double, std::string, List, Table> value;
};
