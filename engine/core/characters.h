#pragma once
#include <cstddef>
#include <string>
#include <string_view>

/// Texts are UTF-8. Where the game speaks of a position in a text it counts characters, never
/// bytes; these are the operations that do so.
namespace characters {

int count(std::string_view text);
/// The character that begins at the byte `at`, which moves on behind it. Broken bytes count as one
/// U+FFFD each.
char32_t next(std::string_view text, std::size_t& at);
/// 0 outside the text.
char32_t at(std::string_view text, int position);
void append(std::string& to, char32_t character);
/// In capital letters, in every script that has them.
std::string upper(std::string_view text);

}  // namespace characters
