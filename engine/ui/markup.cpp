/*
 * Splits a text into characters that each carry their size, boldness, colour and place in the
 * source. readMarkup offers what follows a '<' to readTag, which changes the Style or yields a
 * sprite number; what it refuses stays in the text as ordinary characters. readPlain skips all
 * this and stops at a fixed length.
 */
#include "engine/ui/markup.h"

#include <charconv>

#include "engine/core/characters.h"

namespace {

/// The formatting set by the open tags. Closing a tag restores the previous one.
struct Style {
    // The last entry is in force. When the list is empty, the size is the caller's, and likewise
    // an empty list of colours leaves the colour unset.
    std::vector<float> sizes;
    std::vector<Colour> colours;
    // A count, so that after two opening tags one closing tag leaves the text bold.
    int bold = 0;
};

// Folds only A to Z, and only in the first text: the second has to be in lower case already.
bool same(std::string_view a, std::string_view lower) {
    return a.size() == lower.size() &&
           std::equal(a.begin(), a.end(), lower.begin(),
                      [](char x, char y) { return (x >= 'A' && x <= 'Z' ? x + 32 : x) == y; });
}

template <class Number>
std::optional<Number> number(std::string_view text) {
    Number value{};
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
    // The number must take up the whole text: "12px" gives none.
    if (error != std::errc() || end != text.data() + text.size()) return {};
    return value;
}

std::optional<Colour> colour(std::string_view text) {
    struct Named {
        const char* name;
        Colour colour;
    };
    static constexpr Named names[] = {{"white", {1, 1, 1}},        {"black", {0, 0, 0}},
                                      {"red", {1, 0.25f, 0.2f}},   {"green", {0.4f, 0.85f, 0.4f}},
                                      {"blue", {0.35f, 0.55f, 1}}, {"yellow", {1, 0.85f, 0.3f}},
                                      {"orange", {1, 0.6f, 0.2f}}, {"grey", {0.6f, 0.6f, 0.6f}}};
    if (text.size() > 2 && text.front() == '"' && text.back() == '"')
        text = text.substr(1, text.size() - 2);
    for (const Named& named : names)
        if (same(text, named.name)) return named.colour;

    std::uint32_t bits = 0;
    const auto digits = text.substr(text.starts_with('#'));
    const auto [end, error] =
        std::from_chars(digits.data(), digits.data() + digits.size(), bits, 16);
    // The end is compared because from_chars stops without an error at the first character that
    // isn't a hexadecimal digit.
    if (!text.starts_with('#') || error != std::errc() || end != digits.data() + digits.size() ||
        (digits.size() != 6 && digits.size() != 8))
        return {};
    // Six digits get full opacity: ff8000 becomes ff8000ff, from which the shifts take red, green,
    // blue and alpha in turn.
    if (digits.size() == 6) bits = bits << 8 | 0xFF;
    const auto part = [&](int shift) { return float(bits >> shift & 0xFF) / 255; };
    return Colour(part(24), part(16), part(8), part(0));
}

/// Whether the text between < and > was a tag. A sprite adds its character.
bool readTag(std::string_view tag, Style& style, int& sprite) {
    const auto equals = tag.find('=');
    const std::string_view name = tag.substr(0, equals);
    if (equals == tag.npos) {
        if (same(name, "b")) return ++style.bold, true;
        // A closing tag too many changes nothing, but still counts as a tag and disappears from
        // the text. The same goes for size and colour.
        if (same(name, "/b")) return style.bold -= style.bold > 0, true;
        if (same(name, "/size")) return style.sizes.empty() ? void() : style.sizes.pop_back(), true;
        if (same(name, "/color"))
            return style.colours.empty() ? void() : style.colours.pop_back(), true;
        return false;
    }
    const std::string_view value = tag.substr(equals + 1);
    if (same(name, "size")) {
        const auto size = number<float>(value);
        // Written as a negation so that it also refuses NaN, which from_chars can read.
        if (!size || !(*size > 0) || *size > 10'000) return false;
        style.sizes.push_back(*size);
    } else if (same(name, "color")) {
        const auto wanted = colour(value);
        if (!wanted) return false;
        style.colours.push_back(*wanted);
    } else if (same(name, "sprite")) {
        const auto wanted = number<int>(value);
        if (!wanted || *wanted < 0) return false;
        sprite = *wanted;
    } else {
        return false;
    }
    return true;
}

}  // namespace

void readMarkup(std::string_view text, float size, std::vector<MarkedCharacter>& to) {
    // Includes both brackets. It also bounds the search at each '<', so a text full of them isn't
    // scanned to its end again and again.
    constexpr std::size_t longestTag = 40;
    to.clear();
    Style style;
    // `at` counts bytes, `source` characters. They drift apart as soon as a character takes more
    // than one byte.
    for (std::size_t at = 0, source = 0; at < text.size();) {
        int sprite = -1;
        std::size_t length = 1;  // in the text as written
        if (text[at] == '<') {
            const auto end = text.substr(at, longestTag).find('>');
            if (end != text.npos && readTag(text.substr(at + 1, end - 1), style, sprite)) {
                at += end + 1;
                length = end + 1;  // tags are written in plain letters
            }
        }
        // A tag is always longer than 1, so this means an ordinary character or a sprite. Other
        // tags add nothing, yet still move `source` on.
        if (length == 1 || sprite >= 0) {
            MarkedCharacter& one = to.emplace_back();
            one.source = int(source);
            one.sprite = sprite;
            one.code = sprite < 0 ? characters::next(text, at) : MarkedCharacter::spriteCode;
            one.size = style.sizes.empty() ? size : style.sizes.back();
            one.isBold = style.bold > 0;
            if (!style.colours.empty()) one.colour = style.colours.back();
        }
        source += length;
    }
}

void readPlain(std::string_view text, float size, std::vector<MarkedCharacter>& to) {
    constexpr std::size_t most = 5000;  // nobody reads more, and somebody else may have written it
    to.clear();
    for (std::size_t at = 0; at < text.size() && to.size() < most;) {
        const int source = int(to.size());
        to.push_back({.code = characters::next(text, at), .source = source, .size = size});
    }
}
