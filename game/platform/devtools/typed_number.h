#pragma once
#include <charconv>
#include <optional>
#include <string>

/// The number that somebody typed; none when anything else stands there.
template <class Number>
std::optional<Number> numberIn(const std::string& text) {
    Number number{};
    const char* end = text.data() + text.size();
    const auto [stop, error] = std::from_chars(text.data(), end, number);
    return error == std::errc() && stop == end ? std::optional(number) : std::nullopt;
}
