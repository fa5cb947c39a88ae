#pragma once
#include <memory>
#include <string>
#include <string_view>

#include "engine/core/field.h"

/// A texture. A handle: copies refer to the same one. It can be made and changed at any time, also
/// before there is a window and in headless runs.
///
/// Texture coordinates count from the first pixel in memory. Pictures from files and those that
/// cameras draw begin at their lower left corner.
class Texture {
public:
    enum class Format {
        colour,  // four bytes a pixel: red, green, blue, alpha in gamma space
        alpha,   // one byte a pixel: white with this alpha, for letters and masks
    };
    enum class Sampling { smooth, sharp };

    Texture() = default;
    Texture(std::nullptr_t) {}

    /// assets/textures/NAME.png, cached. A missing or broken file logs an error and gives a
    /// chequered stand-in.
    static Texture find(std::string_view name);
    /// From memory, without gaps between the rows; empty (all zero) without `pixels`.
    static Texture make(int width, int height, Format format, const void* pixels = nullptr,
                        Sampling sampling = Sampling::smooth);
    /// For a camera to draw into, or a material (see drawThrough in screen_effects.h).
    static Texture makeTarget(int width, int height);

    /// Replaces a part, which must lie inside the texture.
    void update(int left, int first, int width, int height, const void* pixels);

    int width() const;
    int height() const;
    const std::string& name() const;
    /// Wrap mode: repeat instead of clamp. Textures from files repeat.
    void setRepeating(bool repeating);

    explicit operator bool() const { return data != nullptr; }
    friend bool operator==(const Texture&, const Texture&) = default;

    struct Data;
    Data* get() const { return data.get(); }

private:
    std::shared_ptr<Data> data;
};

/// Scene data names it: "leaves".
template <>
struct FieldTraits<Texture> {
    static void read(Texture& field, const Json& from, FieldSource& source);
    static void print(const Texture& field, std::string& to);
};
