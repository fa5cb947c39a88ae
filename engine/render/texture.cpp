/*
 * Makes textures from PNG files, memory or formulas and hands them to OpenGL as late as possible.
 * A new one has no GL object; the first picture() runs send(), which creates it, uploads the
 * pixels and empties them. From then on update() writes to the GL texture instead of memory.
 * find() tries its cache, then the built-in pictures, then the disk.
 */
#include "engine/render/texture.h"

#include <stb_image.h>

#include <cassert>
#include <cmath>
#include <unordered_map>

#include "engine/core/assets.h"
#include "engine/core/random.h"
#include "engine/render/resources.h"

namespace {

// The map holds handles of its own, so a texture once found lives until the program's statics are
// destroyed.
std::unordered_map<std::string, Texture>& known() {
    static std::unordered_map<std::string, Texture> all;
    return all;
}

/// Stand-in for a missing file, conspicuous on purpose.
Texture standIn() {
    // One pixel a cell, so sharp sampling is needed to keep the squares from blurring. Cell (0, 0)
    // is loud: 255, 0, 255; its neighbour (1, 0) is 20, 20, 20.
    constexpr int cells = 8;
    std::vector<std::uint8_t> pixels;
    for (int y = 0; y < cells; ++y)
        for (int x = 0; x < cells; ++x) {
            const bool loud = (x + y) % 2 == 0;
            pixels.insert(pixels.end(), {std::uint8_t(loud ? 255 : 20), std::uint8_t(loud ? 0 : 20),
                                         std::uint8_t(loud ? 255 : 20), 255});
        }
    Texture texture = Texture::make(cells, cells, Texture::Format::colour, pixels.data(),
                                    Texture::Sampling::sharp);
    texture.setRepeating(true);
    return texture;
}

Texture readFile(std::string_view name) {
    const auto file = assets::find("textures", name, ".png");
    if (file.empty()) {
        logError("There is no texture textures/", name, ".png");
        return standIn();
    }
    const auto content = assets::read(file);
    int width = 0, height = 0, channels = 0;
    // Must be set before decoding. PNG rows come top first; flipped, the lowest row is first in
    // memory, where texture coordinates begin.
    stbi_set_flip_vertically_on_load(true);
    // The final 4 asks for four channels whatever the file holds, as Format::colour needs;
    // `channels` only reports the file's own count.
    std::uint8_t* pixels =
        content ? stbi_load_from_memory(reinterpret_cast<const stbi_uc*>(content->data()),
                                        int(content->size()), &width, &height, &channels, 4)
                : nullptr;
    if (!pixels) {
        logError(assets::shortName(file), ": no picture that can be read (",
                 content ? stbi_failure_reason() : "the file can't be opened", ')');
        return standIn();
    }
    // make() copies the pixels, so the decoder's buffer can be freed straight after.
    Texture texture = Texture::make(width, height, Texture::Format::colour, pixels);
    stbi_image_free(pixels);
    texture.setRepeating(true);
    return texture;
}

std::size_t bytesIn(Texture::Format format) { return format == Texture::Format::alpha ? 1 : 4; }

}  // namespace

Texture Texture::find(std::string_view name) {
    if (name.empty()) return {};
    Texture& texture = known()[std::string(name)];
    if (!texture) {
        texture = builtInTexture(name);
        if (!texture) texture = readFile(name);
        texture.data->name = name;
    }
    return texture;
}

Texture Texture::make(int width, int height, Format format, const void* pixels, Sampling sampling) {
    assert(width > 0 && height > 0);
    Texture texture;
    texture.data = std::make_shared<Data>();
    texture.data->width = width;
    texture.data->height = height;
    texture.data->format = format;
    texture.data->sampling = sampling;
    const std::size_t size = std::size_t(width) * std::size_t(height) * bytesIn(format);
    const auto* from = static_cast<const std::uint8_t*>(pixels);
    texture.data->pixels = from ? std::vector(from, from + size) : std::vector<std::uint8_t>(size);
    return texture;
}

// Leaves `pixels` empty, so send() only reserves storage. Sizes are at least 1 because OpenGL
// rejects storage of size zero.
Texture Texture::makeTarget(int width, int height) {
    Texture texture;
    texture.data = std::make_shared<Data>();
    texture.data->width = std::max(width, 1);
    texture.data->height = std::max(height, 1);
    texture.data->isTarget = true;
    return texture;
}

void Texture::update(int left, int first, int width, int height, const void* pixels) {
    if (!data || width <= 0 || height <= 0) return;
    assert(left >= 0 && first >= 0 && left + width <= data->width &&
           first + height <= data->height);
    const std::size_t bytes = bytesIn(data->format);
    // Pixels still in memory mean that nothing was sent yet: patch them, and send() uploads the
    // result. Source rows are packed, the texture's are data->width pixels apart. In a colour
    // texture 4 wide, left 1 and first 2 start at byte (2 * 4 + 1) * 4 = 36.
    if (!data->pixels.empty()) {
        const auto* from = static_cast<const std::uint8_t*>(pixels);
        const std::size_t row = std::size_t(width) * bytes;
        for (int y = 0; y < height; ++y, from += row)
            std::copy_n(from, row,
                        &data->pixels[std::size_t((first + y) * data->width + left) * bytes]);
        return;
    }
    // Reached once the pixels were sent, or for a target, which has none. picture() creates the
    // storage if need be, since glTexSubImage2D can only fill what exists.
    if (!graphics::isOpen()) return;
    glBindTexture(GL_TEXTURE_2D, data->picture());
    glTexSubImage2D(GL_TEXTURE_2D, 0, left, first, width, height, bytes == 1 ? GL_RED : GL_RGBA,
                    GL_UNSIGNED_BYTE, pixels);
}

int Texture::width() const { return data ? data->width : 0; }
int Texture::height() const { return data ? data->height : 0; }
const std::string& Texture::name() const {
    static const std::string none;
    return data ? data->name : none;
}
// Only stores the flag; send() turns it into the wrap mode and, for smooth textures, mip levels.
void Texture::setRepeating(bool repeating) {
    if (data) data->repeating = repeating;
}

// Cached textures go with the program's statics, when graphics may be closed already; GL calls
// need a context, so they are skipped then.
Texture::Data::~Data() {
    if (!graphics::isOpen()) return;
    if (framebuffer) glDeleteFramebuffers(1, &framebuffer);
    if (texture) glDeleteTextures(1, &texture);
}

// While something is lent, its picture is used and no texture is created here.
GLuint Texture::Data::picture() {
    if (lent) return lent->picture;
    if (!texture) send();
    return texture;
}

void Texture::Data::send() {
    glGenTextures(1, &texture);
    glBindTexture(GL_TEXTURE_2D, texture);
    // Targets get no mip levels: each drawing would leave the smaller ones out of date.
    const bool layered = repeating && !isTarget && sampling == Sampling::smooth;
    // Halvings of the longer side down to one pixel: 128 gives 1 + 7 = 8 levels, 100 gives 1 + 6 =
    // 7.
    const int levels = layered ? 1 + int(std::log2(std::max(width, height))) : 1;
    const bool isAlpha = format == Format::alpha;
    glTexStorage2D(GL_TEXTURE_2D, levels, isAlpha ? GL_R8 : GL_RGBA8, width, height);
    if (!pixels.empty())
        glTexSubImage2D(GL_TEXTURE_2D, 0, 0, 0, width, height, isAlpha ? GL_RED : GL_RGBA,
                        GL_UNSIGNED_BYTE, pixels.data());
    // Empty pixels tell update() that the GL texture is now the one to change.
    pixels = {};
    // Has to follow the upload, because the smaller levels are computed from level 0.
    if (layered) glGenerateMipmap(GL_TEXTURE_2D);
    const GLint near = sampling == Sampling::sharp ? GL_NEAREST : GL_LINEAR;
    const GLint wrap = repeating ? GL_REPEAT : GL_CLAMP_TO_EDGE;
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, layered ? GL_LINEAR_MIPMAP_LINEAR : near);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, near);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, wrap);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, wrap);
    // The stored byte is read as alpha and the colours as 1, so shaders sample it like a white
    // colour texture.
    if (isAlpha) {
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_SWIZZLE_R, GL_ONE);
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_SWIZZLE_G, GL_ONE);
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_SWIZZLE_B, GL_ONE);
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_SWIZZLE_A, GL_RED);
    }
}

// Made at the first call and cleared once, since new storage has undefined contents. That call
// leaves the framebuffer bound and the clear colour changed; later ones bind nothing.
GLuint Texture::Data::frame() {
    if (lent) return lent->frame;
    if (!framebuffer) {
        const GLuint into = picture();
        glGenFramebuffers(1, &framebuffer);
        glBindFramebuffer(GL_FRAMEBUFFER, framebuffer);
        glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, into, 0);
        glClearColor(0, 0, 0, 0);
        glClear(GL_COLOR_BUFFER_BIT);
    }
    return framebuffer;
}

namespace {

Texture plain(std::uint8_t brightness) {
    const std::uint8_t pixel[] = {brightness, brightness, brightness, 255};
    return Texture::make(1, 1, Texture::Format::colour, pixel);
}

Texture softDot() {
    constexpr int size = 64;
    std::vector<std::uint8_t> pixels;
    for (int y = 0; y < size; ++y)
        for (int x = 0; x < size; ++x) {
            // Pixel centres mapped to -1..1, hence the half: column 0 lands at -0.984. Brightness
            // follows a smoothstep; halfway out `inside` is 0.5 and the byte 127. The corners lie
            // beyond the circle and clamp to 0.
            const Vec2 place = (Vec2(x, y) + 0.5f) / float(size) * 2.0f - 1.0f;
            const float inside = clamp01(1 - glm::length(place));
            pixels.push_back(std::uint8_t(255 * inside * inside * (3 - 2 * inside)));
        }
    return Texture::make(size, size, Texture::Format::alpha, pixels.data());
}

/// Tileable value noise of four octaves, different in each channel.
Texture softNoise() {
    constexpr int size = 128;
    std::vector<float> sum(size * size * 4);
    Random random(7);
    float weight = 0.5f;
    // The weights 0.5, 0.275, 0.151 and 0.083 add up to 1.009, hence the clamp01 below.
    for (int cells = 4; cells <= 32; cells *= 2, weight *= 0.55f) {
        std::vector<float> grid(std::size_t(cells * cells * 4));
        for (float& value : grid) value = random.value();
        // The modulo makes the noise tile: with 4 cells, column 4 reads column 0 again.
        auto at = [&](int x, int y, int channel) {
            return grid[std::size_t(((y % cells) * cells + x % cells) * 4 + channel)];
        };
        // Counts bytes, four to a pixel: 517 is channel 1 of pixel 129, at column 1, row 1.
        for (int i = 0; i < size * size * 4; ++i) {
            const int channel = i % 4;
            const Vec2 place = Vec2(i / 4 % size, i / 4 / size) * float(cells) / float(size);
            const Vec2 cell = glm::floor(place);
            const Vec2 t = glm::smoothstep(Vec2(0), Vec2(1), place - cell);
            const int x = int(cell.x), y = int(cell.y);
            sum[std::size_t(i)] +=
                weight * glm::mix(glm::mix(at(x, y, channel), at(x + 1, y, channel), t.x),
                                  glm::mix(at(x, y + 1, channel), at(x + 1, y + 1, channel), t.x),
                                  t.y);
        }
    }
    std::vector<std::uint8_t> pixels;
    for (float value : sum) pixels.push_back(std::uint8_t(255 * clamp01(value)));
    return Texture::make(size, size, Texture::Format::colour, pixels.data());
}

/// Spots of light as they fall through leaves, for a sun's cookie.
Texture lightThroughLeaves() {
    constexpr float darkest = 0.45f;
    const Texture noise = softNoise();
    // Relies on the noise not having been sent, as send() empties the pixels.
    std::vector<std::uint8_t> pixels = noise.get()->pixels;
    for (std::size_t i = 0; i < pixels.size(); i += 4) {
        // Red alone decides: up to 91 gives 114, the darkest; from 133 on 255, with a soft edge
        // between. Alpha keeps its noise.
        const float open = glm::smoothstep(0.36f, 0.52f, float(pixels[i]) / 255);
        const auto light = std::uint8_t(255 * glm::mix(darkest, 1.0f, open));
        pixels[i] = pixels[i + 1] = pixels[i + 2] = light;
    }
    return Texture::make(noise.width(), noise.height(), Texture::Format::colour, pixels.data());
}

/// Tileable Voronoi cells. Red: distance to the next border; green: a random number for each cell.
Texture brokenPlane() {
    constexpr int size = 256, cells = 6;
    Random random(11);
    std::vector<Vec3> centres(cells * cells);
    for (Vec3& centre : centres) centre = {random.value(), random.value(), random.value()};
    std::vector<std::uint8_t> pixels;
    for (int i = 0; i < size * size; ++i) {
        const Vec2 place = Vec2(i % size, i / size) * float(cells) / float(size);
        float nearest = 1e9f, next = 1e9f, piece = 0;
        for (int y = int(place.y) - 2; y <= int(place.y) + 2; ++y)
            for (int x = int(place.x) - 2; x <= int(place.x) + 2; ++x) {
                // The index wraps, column -2 taking its centre from column 4, but the distance
                // below uses the unwrapped x and y. So cells run on across the picture's edge.
                const Vec3 centre =
                    centres[std::size_t((y + cells) % cells * cells + (x + cells) % cells)];
                const float far = glm::distance(place, Vec2(x, y) + Vec2(centre));
                // The order matters: `piece` and `next` need the old `nearest`. With nearest 0.5,
                // next 0.8 and far 0.3, next becomes 0.5, then nearest 0.3.
                if (far < nearest) piece = centre.z;
                next = std::min(next, std::max(far, nearest));
                nearest = std::min(nearest, far);
            }
        // Between two equally near centres the difference is 0, so red is darkest on the borders.
        for (float part : {next - nearest, piece, 0.0f, 1.0f})
            pixels.push_back(std::uint8_t(255 * clamp01(part)));
    }
    return Texture::make(size, size, Texture::Format::colour, pixels.data());
}

}  // namespace

// An unknown name gives an empty handle, which setRepeating() ignores and which sends find() on to
// the files.
Texture builtInTexture(std::string_view name) {
    Texture texture;
    if (name == "white") texture = plain(255);
    if (name == "black") texture = plain(0);
    if (name == "dot") texture = softDot();
    if (name == "noise") texture = softNoise();
    if (name == "cracks") texture = brokenPlane();
    if (name == "leaves") texture = lightThroughLeaves();
    if (name != "dot") texture.setRepeating(true);
    return texture;
}

// Null empties the field; other values that aren't text are reported and leave it unchanged.
void FieldTraits<Texture>::read(Texture& field, const Json& from, FieldSource& source) {
    if (from.isNull()) return void(field = nullptr);
    if (!from.isText()) return source.wrong("the name of a texture", from);
    field = Texture::find(from.text());
}

void FieldTraits<Texture>::print(const Texture& field, std::string& to) {
    to += field ? field.name() : "none";
}
