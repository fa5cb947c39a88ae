/*
 * Walks through UTF-8 text one character at a time and builds such text again. next does the
 * decoding and the other readers loop over it, so they agree on what counts as one character. A
 * position is found by walking from the start, which takes longer the further in it lies.
 */
#include "engine/core/characters.h"

#include <clocale>
#include <cwctype>

char32_t characters::next(std::string_view text, std::size_t& at) {
    constexpr char32_t broken = 0xFFFD;
    // Reads 0 behind the end. That is no continuation byte, so a sequence cut off there counts as
    // broken.
    const auto byte = [&](std::size_t i) { return i < text.size() ? (unsigned char)text[i] : 0u; };
    const unsigned first = byte(at);
    if (first < 0x80) return ++at, first;
    const int more = first >= 0xF0 ? 3 : first >= 0xE0 ? 2 : 1;
    char32_t code = first & (0x3Fu >> more);
    for (int i = 1; i <= more; ++i) {
        if ((byte(at + std::size_t(i)) & 0xC0) != 0x80) return ++at, broken;
        code = code << 6 | (byte(at + std::size_t(i)) & 0x3F);
    }
    constexpr char32_t least[] = {0, 0x80, 0x800, 0x10000};
    const bool isSurrogate = code >= 0xD800 && code < 0xE000;
    // Refuses stray continuation bytes, surrogates and codes written longer than needed: E0 80 80
    // would give 0, but three bytes start at 0x800.
    if (first < 0xC2 || first > 0xF4 || code < least[more] || code > 0x10FFFF || isSurrogate)
        return ++at, broken;
    at += std::size_t(more) + 1;
    return code;
}

int characters::count(std::string_view text) {
    int count = 0;
    for (std::size_t at = 0; at < text.size(); ++count) next(text, at);
    return count;
}

char32_t characters::at(std::string_view text, int position) {
    if (position < 0) return 0;
    for (std::size_t at = 0; at < text.size();)
        if (const char32_t code = next(text, at); position-- == 0) return code;
    return 0;
}

void characters::append(std::string& to, char32_t c) {
    if (c < 0x80) {
        to += char(c);
        return;
    }
    const int more = c < 0x800 ? 1 : c < 0x10000 ? 2 : 3;
    constexpr unsigned lead[] = {0, 0xC0, 0xE0, 0xF0};
    // For U+20AC more is 2, which gives E2 82 AC.
    to += char(lead[more] | c >> (6 * more));
    for (int i = more - 1; i >= 0; --i) to += char(0x80 | (c >> (6 * i) & 0x3F));
}

std::string characters::upper(std::string_view text) {
    // Made once and kept. If the locale is missing, letters stay as they are.
    static const locale_t letters = newlocale(LC_CTYPE_MASK, "C.UTF-8", nullptr);
    std::string result;
    for (std::size_t at = 0; at < text.size();) {
        const char32_t code = next(text, at);
        append(result, letters ? char32_t(towupper_l(std::wint_t(code), letters)) : code);
    }
    return result;
}
