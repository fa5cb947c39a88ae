/*
 * Writes and parses binary messages made of parts, which begin with a byte that tells their sort.
 * The writer's constructor begins the message, callers open an object or array and then put its
 * values in order, and finish() adds what putLater has queued. The reader takes the message apart
 * in its constructor, into tables of objects, classes, texts and libraries by id, and then checks
 * the references between objects. Later lookups work on these tables, and what they copy is
 * charged to one shared budget.
 */
#include "engine/data/record_message.h"

#include <bit>

namespace {

/// The first byte of each part of a message.
enum Part : std::uint8_t {
    header = 0,
    // Gives the id of an earlier object and reuses the class description that came with it.
    objectOfKnownClass = 1,
    objectOfSystemClass = 4,
    objectOfOwnClass = 5,
    textObject = 6,
    anyArray = 7,
    reference = 9,
    nothing = 10,
    // The reader stops here, so the zeros that RecordCodec::write appends don't disturb it.
    end = 11,
    library = 12,
    fewTimesNothing = 13,  // up to 255, in one byte
    manyTimesNothing = 14,
    textArray = 17,
};

// The constructor announces the game's library under this id, and descriptions of own classes
// refer to it.
constexpr std::int32_t libraryId = 2;

constexpr std::string_view systemLibrary =
    "mscorlib, Version=4.0.0.0, Culture=neutral, PublicKeyToken=b77a5c561934e089";

/// What a small message may unfold into by referring to the same things again and again.
constexpr std::size_t mostUnfolded = 16;  // times its size

/// How far objects may stand inside each other.
constexpr int deepest = 16;

// Cuts "List`1[[…]]" at '[' to "List`1". A name without the stop character comes back whole, as
// find then gives npos.
std::string_view upTo(char stop, std::string_view name) { return name.substr(0, name.find(stop)); }

}  // namespace

MemberType MemberType::object(std::string className) {
    // The order matters: "System.String" also begins with "System." and would otherwise become a
    // system class.
    const Kind kind = className == "System.String"       ? text
                      : className.starts_with("System.") ? systemClass
                                                         : ownClass;
    return {kind, {}, std::move(className)};
}

MemberType MemberType::arrayOf(const MemberType& element) {
    // Without this line the name would become "System.String[]" and count as a system class.
    if (element.kind == text) return {texts, {}, {}};
    return object(element.className + "[]");
}

// --- writing -----------------------------------------------------------------------------------

MessageWriter::MessageWriter(std::string_view ownLibrary) : library(ownLibrary) {
    // One byte and four numbers of 4 bytes make 17 bytes. The library comes next, since it must be
    // announced before a class refers to it.
    byte(Part::header);
    put(root);
    put(-1);  // no header object
    put(1);   // version 1.0
    put(0);
    byte(Part::library);
    put(libraryId);
    name(library);
}

std::string MessageWriter::fullName(std::string_view className) const {
    const std::string_view home = className.starts_with("System.") ? systemLibrary : library;
    return "[" + std::string(className) + ", " + std::string(home) + "]";
}

void MessageWriter::beginObject(Id id, std::string_view className,
                                const std::function<std::vector<Member>()>& describe) {
    // Remembers the first object of a class. A later one writes its own id and that of the first,
    // 9 bytes in all, and `describe` is not called.
    const auto [known, isNew] = describedBy.try_emplace(std::string(className), id);
    if (!isNew) {
        byte(Part::objectOfKnownClass);
        put(id);
        put(known->second);
        return;
    }
    const MemberType type = MemberType::object(std::string(className));
    const std::vector<Member> members = describe();
    byte(type.kind == MemberType::ownClass ? Part::objectOfOwnClass : Part::objectOfSystemClass);
    put(id);
    name(className);
    put(std::int32_t(members.size()));
    // Three passes, not one: all names, then all kinds, then the details of the kinds.
    // MessageReader::describeClass takes them in the same order.
    for (const Member& member : members) name(member.name);
    for (const Member& member : members) byte(member.type.kind);
    for (const Member& member : members) describeType(member.type);
    if (type.kind == MemberType::ownClass) put(libraryId);
}

void MessageWriter::beginArray(Id id, const MemberType& element, std::int32_t length) {
    // An array of texts has a part of its own that implies its element type, so just the id and
    // the length follow.
    if (element.kind == MemberType::text) {
        byte(Part::textArray);
        put(id);
        put(length);
        return;
    }
    byte(Part::anyArray);
    put(id);
    byte(0);  // an ordinary array, counted from zero
    put(1);   // of one dimension
    put(length);
    byte(element.kind);
    describeType(element);
}

// Texts and arrays of texts add nothing, as their kind says it all.
void MessageWriter::describeType(const MemberType& type) {
    if (type.kind == MemberType::primitive) byte(type.of);
    if (type.kind == MemberType::systemClass || type.kind == MemberType::ownClass)
        name(type.className);
    if (type.kind == MemberType::ownClass) put(libraryId);
}

void MessageWriter::put(bool value) { byte(value ? 1 : 0); }

void MessageWriter::put(std::int32_t value) {
    // Lowest byte first, whatever the machine's own order: 258 becomes 2, 1, 0, 0. The unsigned
    // copy carries the plain bits of negative values, so -1 gives four bytes of 255.
    const auto bits = std::uint32_t(value);
    for (int shift = 0; shift < 32; shift += 8) byte(std::uint8_t(bits >> shift));
}

void MessageWriter::put(float value) { put(std::bit_cast<std::int32_t>(value)); }

void MessageWriter::put(std::string_view text) {
    byte(Part::textObject);
    // A text takes a new id each time, even when the same one was written before.
    put(nextId++);
    name(text);
}

// One nothing costs 1 byte, 2 to 255 cost 2, and more cost 5. Zero writes no byte, which writeList
// relies on when a list fills its room.
void MessageWriter::putNothing(std::int32_t times) {
    if (times == 1) {
        byte(Part::nothing);
    } else if (times > 255) {
        byte(Part::manyTimesNothing);
        put(times);
    } else if (times > 0) {
        byte(Part::fewTimesNothing);
        byte(std::uint8_t(times));
    }
}

void MessageWriter::putLater(std::function<void(Id)> write) {
    // The id is fixed now and handed to `write` later, so that the reference and the object agree
    // on it.
    const Id id = nextId++;
    byte(Part::reference);
    put(id);
    waiting.push_back([id, write = std::move(write)] { write(id); });
}

void MessageWriter::name(std::string_view value) {
    // The length comes in groups of seven bits, lowest first; the top bit says that more follow.
    auto length = std::uint32_t(value.size());
    // 300 is 2 * 128 + 44, so it becomes 172, which is 44 with the top bit set, and then 2.
    // Lengths below 128 take one byte.
    for (; length >= 0x80; length >>= 7) byte(std::uint8_t(length | 0x80));
    byte(std::uint8_t(length));
    bytes.insert(bytes.end(), value.begin(), value.end());
}

std::vector<std::uint8_t> MessageWriter::finish() {
    // By index, since a writer may queue more and so move the elements. What it adds goes to the
    // end, behind all that is waiting already.
    for (std::size_t i = 0; i < waiting.size(); ++i) {
        const auto write = std::move(waiting[i]);  // the list grows while it writes
        write();
    }
    byte(Part::end);
    // The buffer is given away, so a writer makes one message.
    return std::move(bytes);
}

// --- reading -----------------------------------------------------------------------------------

MessageReader::MessageReader(std::span<const std::uint8_t> message, std::string_view ownLibrary)
    : library(ownLibrary), left(message), mayUnfold(message.size() * mostUnfolded) {
    if (byte() != Part::header) throw RecordError("not a stored record");
    rootId = whole();
    whole();  // the header object, of no use here
    if (whole() != 1 || whole() != 0) throw RecordError("a stored record of an unknown version");

    while (left.empty() || left[0] != Part::end) value();

    // A reference to a text gives way to the text; every other one must lead to an object.
    for (auto& [id, object] : objects) {
        // Done after the last part, as a reference may stand before the thing that it leads to.
        for (Value& value : object.values) {
            const Link* link = std::get_if<Link>(&value);
            if (!link) continue;
            // From here on a link in an object's values means an object. `linked` is called just
            // for the exception that it throws when there is none.
            if (const auto text = texts.find(link->id); text != texts.end())
                value = text->second;
            else
                linked(value);
        }
    }
}

// The result points into the message itself. Texts and names are views of it too, so the bytes
// must outlive the reader.
std::span<const std::uint8_t> MessageReader::take(std::size_t count) {
    if (count > left.size()) throw RecordError("the stored record is cut off");
    const auto taken = left.first(count);
    left = left.subspan(count);
    return taken;
}

std::int32_t MessageReader::whole() {
    std::uint32_t bits = 0;
    int shift = 0;
    for (const std::uint8_t byte : take(4)) {
        bits |= std::uint32_t(byte) << shift;
        shift += 8;
    }
    return std::int32_t(bits);
}

std::string_view MessageReader::name() {
    std::uint64_t length = 0;
    for (int shift = 0;; shift += 7) {
        const std::uint8_t group = byte();
        length |= std::uint64_t(group & 0x7f) << shift;
        if (group < 0x80) break;
        // Five groups at most, with the shifts 0, 7, 14, 21 and 28. They can hold 35 bits, hence
        // the 64-bit sum; take then refuses a length beyond the bytes that are left.
        if (shift == 28) throw RecordError("a text's length is broken");
    }
    const auto characters = take(length);
    return {reinterpret_cast<const char*>(characters.data()), characters.size()};
}

/// One value with everything that stands inside it.
MessageReader::Value MessageReader::value() {
    std::uint8_t part = byte();
    // A library is no value, so it is noted and the next part is tried. Libraries can therefore
    // stand before any value, also inside an object.
    for (; part == Part::library; part = byte()) {
        const std::int32_t id = whole();
        libraries.emplace(id, name());
    }
    switch (part) {
        case Part::objectOfKnownClass: {
            // The two numbers are read in statements of their own because their order in the
            // message counts.
            const std::int32_t id = whole();
            const auto type = classes.find(whole());
            if (type == classes.end()) throw RecordError("an object's class is missing");
            return objectOf(type->second, id);
        }
        case Part::objectOfSystemClass:
        case Part::objectOfOwnClass: {
            const std::int32_t id = whole();
            return objectOf(describeClass(id, part == Part::objectOfOwnClass), id);
        }
        case Part::textObject: {
            const std::int32_t id = whole();
            // Kept by id as well, for the references that the constructor turns into texts.
            return texts.emplace(id, name()).first->second;
        }
        case Part::anyArray: {
            const std::int32_t id = whole();
            if (byte() != 0 || whole() != 1) throw RecordError("an array of an unknown kind");
            const std::int32_t length = whole();
            const std::uint8_t element = byte();
            // Primitive elements would stand without a part byte, but arrayOf reads its elements
            // as parts.
            if (element == MemberType::primitive) throw RecordError("an array of an unknown kind");
            // Moves past the name of the element's class; the answer is not needed.
            describeType(element);
            return arrayOf(length, id);
        }
        case Part::textArray: {
            const std::int32_t id = whole();
            return arrayOf(whole(), id);
        }
        // Not followed yet, since the target may come later in the message.
        case Part::reference: return Link{whole()};
        case Part::nothing: return Nothing{1};
        case Part::fewTimesNothing: return Nothing{byte()};
        case Part::manyTimesNothing: return Nothing{whole()};
        default: throw RecordError("a stored record with an unknown part");
    }
}

// A primitive stands bare, without a part byte, so its kind has to come from the class
// description.
MessageReader::Value MessageReader::primitive(std::uint8_t kind) {
    switch (kind) {
        case MemberType::boolean: return byte() != 0;
        case MemberType::whole: return whole();
        case MemberType::single: return std::bit_cast<float>(whole());
        default: throw RecordError("a member is of an unknown kind");
    }
}

MessageReader::Object& MessageReader::begin(std::int32_t id) {
    // Counted here and taken back at the end of objectOf and arrayOf. Sixteen levels pass and the
    // 17th throws, which bounds the recursion through value().
    if (++depth > deepest) throw RecordError("a stored record is nested too deeply");
    // Nested objects join the map while the callers hold the returned reference, so it must be a
    // map whose elements stay in place.
    const auto [object, isNew] = objects.try_emplace(id);
    if (!isNew) throw RecordError("a stored record holds an object twice");
    return object->second;
}

MessageReader::Value MessageReader::objectOf(const Class& type, std::int32_t id) {
    Object& object = begin(id);
    object.type = &type;
    // Adds one value for each member, so values[i] belongs to type.members[i]; find relies on
    // that.
    for (const Class::Member& member : type.members)
        object.values.push_back(member.kind == MemberType::primitive ? primitive(member.primitive)
                                                                     : value());
    --depth;
    return Link{id};
}

// A run of nothings just lowers `room` and is stored once an element follows it. With a length of
// 10, a run of 4 and then a text, room is 6 and the gap 10 - 6 - 0 = 4, so four nothings and the
// text are stored. Nothings at the end stay implied by `length`, so a great length takes no memory
// by itself.
MessageReader::Value MessageReader::arrayOf(std::int32_t length, std::int32_t id) {
    Object& array = begin(id);
    array.length = length;
    std::int64_t room = length;
    while (room > 0) {
        const Value element = value();
        if (const auto* nothing = std::get_if<Nothing>(&element)) {
            if (nothing->times < 1) throw RecordError("an array's length is broken");
            room -= nothing->times;
        } else {
            const std::int64_t gap = length - room - std::int64_t(array.values.size());
            if (gap < 0) throw RecordError("an array's length is broken");
            // Charged before the memory is asked for.
            unfold(std::size_t(gap));
            array.values.resize(array.values.size() + std::size_t(gap), Nothing{1});
            array.values.push_back(element);
            --room;
        }
    }
    // Catches a negative length, for which the loop didn't run, and a run past the end: a length
    // of 3 and a run of 5 leave -2.
    if (room < 0) throw RecordError("an array's length is broken");
    --depth;
    return Link{id};
}

/// What a class says of itself where its first object stands.
const MessageReader::Class& MessageReader::describeClass(std::int32_t id, bool own) {
    Class type{.name = name()};
    const std::int32_t count = whole();
    if (count < 0) throw RecordError("a class has a broken number of members");
    // A count that is too great soon meets the end of the message, as a name takes at least one
    // byte.
    for (std::int32_t i = 0; i < count; ++i) type.members.push_back({.name = name()});
    for (Class::Member& member : type.members) member.kind = byte();
    for (Class::Member& member : type.members) member.primitive = describeType(member.kind);
    // A system class keeps an empty library name, which object() expects of it.
    if (own) type.library = libraryName(whole());
    // Filed under the id of the object that the description came with, since objectOfKnownClass
    // refers to that.
    const auto [added, isNew] = classes.try_emplace(id, std::move(type));
    if (!isNew) throw RecordError("a stored record describes an object twice");
    return added->second;
}

/// What follows the kind of a member or element; the answer is the kind of a primitive.
std::uint8_t MessageReader::describeType(std::uint8_t kind) {
    switch (kind) {
        case MemberType::primitive: return byte();
        case MemberType::text:
        case MemberType::texts: return {};
        case MemberType::systemClass: name(); return {};
        case MemberType::ownClass:
            name();
            // Looked up just to make sure that the library has been announced.
            libraryName(whole());
            return {};
        default: throw RecordError("a member is of an unknown kind");
    }
}

std::string_view MessageReader::libraryName(std::int32_t id) const {
    const auto found = libraries.find(id);
    if (found == libraries.end()) throw RecordError("a class's library is missing");
    return found->second;
}

const MessageReader::Object& MessageReader::linked(const Value& value) const {
    const auto found = objects.find(get<Link>(value).id);
    if (found == objects.end()) throw RecordError("a stored record refers to a missing object");
    return found->second;
}

void MessageReader::unfold(std::size_t amount) const {
    // A message of 1000 bytes may unfold into 16000 characters and elements together. Without a
    // bound, short references to one long text could grow into huge copies. The budget isn't
    // refilled between calls, so reading the same thing twice from one reader is charged twice.
    if (amount > mayUnfold) throw RecordError("a stored record repeats itself too often");
    mayUnfold -= amount;
}

std::string MessageReader::text(const Value& value) const {
    if (isNothing(value)) return {};
    const auto found = get<std::string_view>(value);
    unfold(found.size());
    return std::string(found);
}

const MessageReader::Object& MessageReader::object(const Value& value,
                                                   std::string_view className) const {
    const Object& object = linked(value);
    const bool isOwn = !className.starts_with("System.");
    // The name is compared up to '[', so a list passes whatever its elements are; those are
    // checked when they are read. Of an own library just the name before the comma counts, so its
    // version may differ. An array has no type and fails here.
    if (!object.type || upTo('[', object.type->name) != className ||
        upTo(',', object.type->library) != (isOwn ? upTo(',', library) : ""))
        throw RecordError("a stored record of another type than " + std::string(className));
    return object;
}

// Gives the elements that were stored; nothings at the end of the array are missing from it.
std::span<const MessageReader::Value> MessageReader::array(const Value& value) const {
    const Object& array = linked(value);
    if (array.type) throw RecordError("a list's contents are no array");
    unfold(array.values.size());
    return array.values;
}

std::vector<MessageReader::Value> MessageReader::array(const Value& value,
                                                       std::int32_t count) const {
    const std::span<const Value> filled = array(value);
    // Compared with `length`, not with the number of stored elements, since nothings at the end
    // are merely implied.
    if (count < 0 || count > linked(value).length)
        throw RecordError("a list is longer than its contents");
    // With a length of 8, 4 stored elements and a count of 6, `own` is 4. The call above has
    // charged those 4, and 2 more are charged for the nothings added here. With 8 stored and a
    // count of 5, the last 3 are dropped.
    const std::size_t own = std::min(filled.size(), std::size_t(count));
    unfold(std::size_t(count) - own);
    std::vector<Value> elements(filled.begin(), filled.begin() + std::ptrdiff_t(own));
    elements.resize(std::size_t(count), Nothing{1});
    return elements;
}

const MessageReader::Value* MessageReader::find(const Object& object,
                                                std::string_view member) const {
    // `object` must have a type, as those that object() returns do.
    const auto& members = object.type->members;
    for (std::size_t i = 0; i < members.size(); ++i)
        if (members[i].name == member) return &object.values[i];
    return nullptr;
}

const MessageReader::Value& MessageReader::member(const Object& object,
                                                  std::string_view member) const {
    // For members that a list or table can't do without; find serves those that may be missing.
    if (const Value* value = find(object, member)) return *value;
    throw RecordError("a stored record lacks a list's " + std::string(member));
}
