#pragma once
#include <optional>
#include <string>
#include <string_view>

/// Bytes as text, in the alphabet of RFC 4648 and padded with "=".
namespace base64 {

std::string encode(std::string_view bytes);
/// None when the text isn't Base64 from end to end. The padding may be missing.
std::optional<std::string> decode(std::string_view text);

}  // namespace base64
