#pragma once
#include <span>
#include <string>
#include <string_view>

#include "engine/data/record_codec.h"

/// What the records that the game stores have in common.
namespace stored_records {

inline constexpr RecordCodec codec{
    "Veilgate, Version=0.0.0.0, Culture=neutral, PublicKeyToken=null"};

/// Now: "2021-07-20T12:34:56.1234567Z".
std::string timeStamp();
/// As the machine calls itself.
std::string deviceModel();

/// Puts a copy of what a slot holds aside, before the next save takes its place: perhaps somebody
/// can still make sense of it. Says where it is; false when there is no room for it.
bool keepUnreadable(std::string_view slot, std::span<const std::uint8_t> bytes);

}  // namespace stored_records
