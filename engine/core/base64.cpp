/*
 * Turns bytes into Base64 text and back by shifting them through a 32-bit number. encode takes
 * three bytes at a time and fills up the last group with "=", while decode strips the padding and
 * goes digit by digit. Both share one table, in which a digit's place is its value.
 */
#include "engine/core/base64.h"

#include <cstdint>

namespace {

constexpr std::string_view digits =
    "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789+/";

}  // namespace

std::string base64::encode(std::string_view bytes) {
    std::string text;
    text.reserve((bytes.size() + 2) / 3 * 4);
    for (std::size_t i = 0; i < bytes.size(); i += 3) {
        const std::size_t count = std::min<std::size_t>(bytes.size() - i, 3);
        std::uint32_t bits = 0;
        for (std::size_t k = 0; k < 3; ++k)
            bits = bits << 8 | (k < count ? std::uint8_t(bytes[i + k]) : 0u);
        // A group of count bytes needs count + 1 digits: the single byte "A" gives "QQ==".
        for (std::size_t k = 0; k < 4; ++k)
            text += k <= count ? digits[bits >> (18 - 6 * k) & 63] : '=';
    }
    return text;
}

std::optional<std::string> base64::decode(std::string_view text) {
    const std::size_t length = text.size();
    while (length - text.size() < 2 && text.ends_with('=')) text.remove_suffix(1);
    // One digit left over holds 6 bits, too few for a byte.
    if (text.size() % 4 == 1 || (length != text.size() && length % 4 != 0)) return std::nullopt;
    std::string bytes;
    bytes.reserve(text.size() / 4 * 3 + 2);
    std::uint32_t bits = 0;
    int count = 0;
    for (const char c : text) {
        const std::size_t digit = digits.find(c);
        if (digit == digits.npos) return std::nullopt;
        bits = bits << 6 | std::uint32_t(digit);
        if ((count += 6) < 8) continue;
        count -= 8;
        // The cast keeps the low 8 bits; what stands above them is already written.
        bytes += char(bits >> count);
    }
    return bytes;
}
