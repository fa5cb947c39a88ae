/*
 * Lays out records, enumerations, lists and tables as objects of a message, and takes them apart
 * again. Nested records and enumerations are written where their owner's member stands; lists and
 * tables leave a reference there and write themselves when the message is finished. These late
 * writers hold pointers into the record, so it must stay alive and unchanged until
 * MessageWriter::finish() returns. Members and elements go through a Kind, so this code needs no
 * knowledge of their C++ types.
 */
#include "engine/data/record_kinds.h"

#include <algorithm>
#include <bit>

namespace stored {

namespace {

using Id = MessageWriter::Id;
using Members = std::vector<MessageWriter::Member>;

constexpr std::string_view listName = "System.Collections.Generic.List`1";
constexpr std::string_view tableName = "System.Collections.Generic.Dictionary`2";
constexpr std::string_view pairName = "System.Collections.Generic.KeyValuePair`2";
constexpr std::string_view comparerName = "System.Collections.Generic.GenericEqualityComparer`1";

MemberType whole(const MessageWriter& to) { return kind<std::int32_t>.type(to); }

/// The name of a class made for other types: "List`1[[System.String, …]]".
std::string madeFor(std::string_view className, const MessageWriter& to,
                    std::initializer_list<const Kind*> kinds) {
    std::string name(className);
    for (const Kind* kind : kinds) {
        // The name has its first length just before the first kind: a bracket opens there, and a
        // comma parts the later ones. Two kinds give "Name[[A, library],[B, library]]", the inner
        // brackets coming from fullName.
        name += name.size() == className.size() ? "[" : ",";
        name += to.fullName(kind->type(to).className);
    }
    return name + "]";
}

/// How wide a table's index is. Readers take any width from the number of pairs up; tables grow
/// through these.
std::int32_t hashSize(std::int32_t pairs) {
    // 0 to 3 pairs give 3, 4 give 7, and 920, past the last step, gives 920 itself.
    for (const std::int32_t size : {3, 7, 17, 37, 89, 197, 431, 919})
        if (pairs <= size) return size;
    return pairs;
}

}  // namespace

// The description is asked for when a class first appears in the message, but the values follow in
// any case, in the order of `type.members`. That order alone ties a value to its name. Without a
// record each member gets a null and writes its empty form.
void writeRecord(MessageWriter& to, Id id, const Class& type, const void* record) {
    to.beginObject(id, type.name, [&] {
        Members members;
        for (const Member& member : type.members)
            members.push_back({member.name, member.kind->type(to)});
        return members;
    });
    for (const Member& member : type.members)
        member.kind->write(to, record ? static_cast<const char*>(record) + member.offset : nullptr);
}

int readRecord(const MessageReader& from, const MessageReader::Value& stored, const Class& type,
               void* record) {
    // Throws when the class is another one. RecordCodec::read takes a count of 0 as a failure,
    // while a nested record accepts it.
    const auto& object = from.object(stored, type.name);
    int found = 0;
    for (const Member& member : type.members) {
        const auto* value = from.find(object, member.name);
        if (!value) continue;
        member.kind->read(from, *value, static_cast<char*>(record) + member.offset);
        ++found;
    }
    return found;
}

// An enumeration is an object with a single whole member, so it needs a class description like a
// record.
void writeEnum(MessageWriter& to, const Class& type, std::int32_t value) {
    to.beginObject(to.idInPlace(), type.name, [&] { return Members{{"value__", whole(to)}}; });
    to.put(value);
}

std::int32_t readEnum(const MessageReader& from, const MessageReader::Value& stored,
                      const Class& type) {
    return from.get<std::int32_t>(from.member(from.object(stored, type.name), "value__"));
}

// --- lists -------------------------------------------------------------------------------------

MemberType listType(const MessageWriter& to, const Kind& element) {
    return MemberType::object(madeFor(listName, to, {&element}));
}

void writeList(MessageWriter& to, const Kind& element, Elements elements) {
    // A list makes room for four elements, then for twice as many whenever it is full.
    const std::size_t room =
        elements.count == 0 ? 0 : std::bit_ceil(std::max<std::size_t>(elements.count, 4));

    // Runs after writeList has returned, so `elements` and `room` are copied. `element` may stay a
    // reference because kind<T> lives as long as the program.
    const auto writeElements = [&to, &element, elements, room](Id id) {
        const MemberType type = element.type(to);
        to.beginArray(id, type, std::int32_t(room));
        for (std::size_t i = 0; i < elements.count; ++i)
            element.write(to, elements.first + i * elements.size);
        // Five elements give a room of 8, so 3 places are left over. For texts one run of nothings
        // covers them; other elements are written one by one in their empty form, a record with
        // all its members.
        if (type.kind == MemberType::text)
            to.putNothing(std::int32_t(room - elements.count));
        else
            for (std::size_t i = elements.count; i < room; ++i) element.write(to, nullptr);
    };
    to.putLater([&to, &element, elements, writeElements](Id id) {
        to.beginObject(id, listType(to, element).className, [&] {
            return Members{{"_items", MemberType::arrayOf(element.type(to))},
                           {"_size", whole(to)},
                           {"_version", whole(to)}};
        });
        // The values follow the order of the members above. The array itself comes after the list,
        // as finish() works through its queue in order.
        to.putLater(writeElements);
        to.put(std::int32_t(elements.count));
        to.put(std::int32_t(elements.count));  // a change for each element that was added
    });
}

std::vector<MessageReader::Value> readList(const MessageReader& from,
                                           const MessageReader::Value& stored) {
    if (from.isNothing(stored)) return {};
    const auto& list = from.object(stored, listName);
    // The array may have more room than the list uses, so _size decides how many elements count.
    return from.array(from.member(list, "_items"),
                      from.get<std::int32_t>(from.member(list, "_size")));
}

// --- tables ------------------------------------------------------------------------------------

MemberType tableType(const MessageWriter& to, const Kind& element) {
    return MemberType::object(madeFor(tableName, to, {&kind<std::string>, &element}));
}

void writeTable(MessageWriter& to, const Kind& element, std::vector<Pair> pairs) {
    const auto pairType = [&to, &element] {
        return MemberType::object(madeFor(pairName, to, {&kind<std::string>, &element}));
    };
    // Taken before the pairs move into writePairs below.
    const auto count = std::int32_t(pairs.size());

    const auto writeComparer = [&to](Id id) {
        to.beginObject(id, madeFor(comparerName, to, {&kind<std::string>}),
                       [] { return Members{}; });
    };
    const auto writePairs = [&to, &element, pairType, pairs = std::move(pairs)](Id id) {
        const MemberType type = pairType();
        to.beginArray(id, type, std::int32_t(pairs.size()));
        for (const Pair& pair : pairs) {
            // The pairs stand inside the array itself, not behind references. The first of its
            // class describes it, and the others refer back to that one.
            to.beginObject(to.idInPlace(), type.className, [&] {
                return Members{{"key", kind<std::string>.type(to)}, {"value", element.type(to)}};
            });
            to.put(pair.key);
            element.write(to, pair.value);
        }
    };
    to.putLater([&to, &element, count, pairType, writeComparer, writePairs](Id id) {
        to.beginObject(id, tableType(to, element).className, [&] {
            return Members{
                {"Version", whole(to)},
                {"Comparer", MemberType::object(madeFor(comparerName, to, {&kind<std::string>}))},
                {"HashSize", whole(to)},
                {"KeyValuePairs", MemberType::arrayOf(pairType())}};
        });
        to.put(count);  // a change for each pair that was added
        to.putLater(writeComparer);
        to.put(hashSize(count));
        to.putLater(writePairs);
    });
}

// The values are handed back undecoded, since the caller knows their type. They must be read while
// `from` and its bytes are still there.
std::vector<std::pair<std::string, MessageReader::Value>> readTable(
    const MessageReader& from, const MessageReader::Value& stored) {
    std::vector<std::pair<std::string, MessageReader::Value>> table;
    if (from.isNothing(stored)) return table;
    // A table that never held anything has no pairs at all.
    const auto* pairs = from.find(from.object(stored, tableName), "KeyValuePairs");
    if (!pairs) return table;
    for (const auto& element : from.array(*pairs)) {
        const auto& pair = from.object(element, pairName);
        table.emplace_back(from.text(from.member(pair, "key")), from.member(pair, "value"));
    }
    return table;
}

}  // namespace stored
