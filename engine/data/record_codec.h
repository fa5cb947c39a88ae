#pragma once
#include <algorithm>
#include <bit>
#include <cstddef>

#include "engine/core/for_each.h"
#include "engine/data/record_kinds.h"

// Stored records are plain structs. A line beside the struct names its class in the message and
// its members, in their order there:
//
//     STORED_RECORD(GameSave::IntKey, "GameSave+IntKey", id, value)
//
// A member is a bool, an int, a float, a text, another record, an enumeration, or a list
// (std::vector) or table by name (std::map) of texts or records.

#define STORED_RECORD(Struct, className, ...)                                   \
    template <>                                                                 \
    struct stored::Record<Struct> {                                             \
        using Self = Struct;                                                    \
        static constexpr Member members[] = {EACH(STORED_MEMBER, __VA_ARGS__)}; \
        static constexpr Class type{className, members};                        \
    };
#define STORED_MEMBER(member) memberOf<decltype(Self::member)>(#member, offsetof(Self, member))

#define STORED_ENUM(Enum, className)                \
    template <>                                     \
    struct stored::Record<Enum> {                   \
        static constexpr Class type{className, {}}; \
    };

/// Turns records into messages and back. `library` is the one that the messages say the game's
/// classes belong to.
class RecordCodec {
public:
    explicit constexpr RecordCodec(std::string_view library) : library(library) {}

    /// The message and zeros after it, up to the size of the buffer that it grew in.
    template <class T>
    std::vector<std::uint8_t> write(const T& record) const {
        MessageWriter message(library);
        stored::writeRecord(message, MessageWriter::root, stored::Record<T>::type, &record);
        std::vector<std::uint8_t> bytes = message.finish();
        bytes.resize(std::bit_ceil(std::max<std::size_t>(bytes.size(), 256)));
        return bytes;
    }

    /// Members that the message lacks keep their value in `defaults`. Throws RecordError unless
    /// the bytes begin with a whole message that holds a record of this type.
    template <class T>
    T read(std::span<const std::uint8_t> bytes, T defaults = {}) const {
        const MessageReader message(bytes, library);
        if (!stored::readRecord(message, message.root(), stored::Record<T>::type, &defaults))
            throw RecordError("the stored record has none of the expected members");
        return defaults;
    }

private:
    std::string_view library;
};
