/*
 * Turns JSON text into Json values and back, with nlohmann's library doing the lexing and the
 * writing. Json::parse lets the library walk the text and call a JsonBuilder, which keeps the
 * lists and tables that are still open on a stack and puts each finished value into the one around
 * it. Json::dump goes the other way by first copying the whole tree into the library's type. The
 * other methods work on the variant inside Json: readers check the kind it holds, while set and
 * push change the kind if they must.
 */
#include "engine/core/json.h"

#include <cmath>
#include <limits>
#include <nlohmann/json.hpp>

namespace {

using Library = nlohmann::ordered_json;

/// Builds the value while the library reads the text.
class JsonBuilder : public nlohmann::json_sax<Library> {
public:
    Json result;
    std::string error;

    bool null() override { return add({}); }
    bool boolean(bool value) override { return add(value); }
    bool number_integer(number_integer_t value) override { return add(std::int64_t(value)); }
    bool number_unsigned(number_unsigned_t value) override {
        constexpr auto largest = std::uint64_t(std::numeric_limits<std::int64_t>::max());
        // The library reports whole numbers without a minus here. 9223372036854775808 is one too
        // large for the signed type, so it is kept as a double, and toInt64 later answers its
        // fallback for it.
        return value > largest ? add(double(value)) : add(std::int64_t(value));
    }
    bool number_float(number_float_t value, const string_t&) override { return add(value); }
    bool string(string_t& value) override { return add(std::move(value)); }
    bool binary(binary_t&) override { return false; }

    bool start_object(std::size_t) override { return begin(Json::Table()); }
    bool start_array(std::size_t) override { return begin(Json::List()); }
    bool key(string_t& name) override {
        // The name waits in the entry of its own table, so it survives whatever is nested below:
        // in {"a": {"b": 1}} the "a" is needed only when the inner table ends.
        open.back().member = std::move(name);
        return true;
    }
    bool end_object() override { return end(); }
    bool end_array() override { return end(); }

    bool parse_error(std::size_t, const std::string&,
                     const nlohmann::detail::exception& problem) override {
        error = problem.what();
        return false;
    }

private:
    struct Open {
        Json value;
        std::string member;  // of a table: the name that was read last
    };

    // Answering false makes the library stop reading, and parse then fails with the error set
    // here.
    bool begin(Json value) {
        // Texts from outside may be nested deeper than any stack; ours never are.
        constexpr std::size_t deepest = 200;
        if (open.size() > deepest) {
            error = "nested more than 200 deep";
            return false;
        }
        open.push_back({std::move(value), {}});
        return true;
    }
    // Takes the finished value off the stack first, so that add finds the surrounding value on
    // top, or an empty stack for the outermost one.
    bool end() {
        Json value = std::move(open.back().value);
        open.pop_back();
        return add(std::move(value));
    }
    // A name that comes twice in a table keeps its first place but gets the last value, because
    // set replaces.
    bool add(Json value) {
        if (open.empty())
            result = std::move(value);
        else if (open.back().value.isList())
            open.back().value.push(std::move(value));
        else
            open.back().value.set(open.back().member, std::move(value));
        return true;
    }

    std::vector<Open> open;
};

// isWhole must be asked before isNumber, which is true for whole numbers as well; otherwise 5
// would be written as 5.0. Calls itself once per level of nesting.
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

}  // namespace

Json Json::parse(std::string_view text, std::string& error) {
    JsonBuilder builder;
    const bool isWhole = Library::sax_parse(text.begin(), text.end(), &builder,
                                            nlohmann::detail::input_format_t::json, true, true);
    error = std::move(builder.error);
    // The library's own prefix says nothing to somebody who mends a file.
    if (const auto start = error.find("parse error at "); start != std::string::npos)
        error.erase(0, start);
    // After a failure the builder may hold half a value, which is dropped here.
    return isWhole ? std::move(builder.result) : Json();
}

std::string Json::dump(int indent) const {
    // With `replace`, bytes that are not valid UTF-8 become the replacement character; by default
    // the library would throw.
    return toLibrary(*this).dump(indent, ' ', false, Library::error_handler_t::replace);
}

bool Json::toBool(bool fallback) const {
    const bool* is = std::get_if<bool>(&value);
    return is ? *is : fallback;
}

// A number outside the range of int gives the fallback instead of being cut: 3000000000 does,
// while 2.9 becomes 2.
int Json::toInt(int fallback) const {
    const std::int64_t wide = toInt64(fallback);
    const bool fits =
        wide >= std::numeric_limits<int>::min() && wide <= std::numeric_limits<int>::max();
    return fits ? int(wide) : fallback;
}

std::int64_t Json::toInt64(std::int64_t fallback) const {
    if (const auto* whole = std::get_if<std::int64_t>(&value)) return *whole;
    // The limit lies just below 2^63, about 9.22e18, beyond which the conversion would be
    // undefined. NaN fails the comparison and ends at the fallback too.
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
    // Shared by all calls, so a reference can be returned even when there is no list.
    static const List none;
    const auto* is = std::get_if<List>(&value);
    return is ? *is : none;
}

const Json::Table& Json::table() const {
    static const Table none;
    const auto* is = std::get_if<Table>(&value);
    return is ? *is : none;
}

// Looks through the members one by one. The pointer goes into the table's vector, so adding a
// member may leave it dangling.
const Json* Json::find(std::string_view member) const {
    for (const auto& [name, is] : table())
        if (name == member) return &is;
    return nullptr;
}

// A missing member gives a lasting null value, so lookups can be chained: in value["a"]["b"] the
// second one also finds nothing when "a" is missing.
const Json& Json::operator[](std::string_view member) const {
    static const Json null;
    const Json* is = find(member);
    return is ? *is : null;
}

void Json::set(std::string_view member, Json member_value) {
    // Whatever else was held, be it a text or a list, is lost here.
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
    // In the order of the variant's types, since its index picks the name; a new kind needs its
    // place in both, and in the is… tests.
    static constexpr const char* names[] = {
        "nothing", "true or false", "a whole number", "a number", "a text", "a list", "a table"};
    return names[value.index()];
}
