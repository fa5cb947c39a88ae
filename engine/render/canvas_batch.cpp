/*
 * Gathers the triangles of canvases and draws them in as few calls as their order allows. Corners
 * are multiplied with the matrix as they arrive, so the matrix may change within a batch. Texture,
 * material and clip area are read when the batch is drawn, so a change of one of them first sends
 * what has gathered. Drawing goes from begin through the painters' calls to end, which sends the
 * rest. Painters are found through a list in the scenery that they join and leave by themselves.
 */
#include "engine/render/canvas_batch.h"

#include "engine/render/resources.h"
#include "engine/render/scenery.h"
#include "engine/render/shader.h"
#include "engine/render/shader_text.h"

void CanvasDrawing::quad(const Texture& texture, CanvasArea place, Colour colour, CanvasArea uv) {
    const CanvasVertex corners[] = {{Vec3(place.min, 0), uv.min, colour},
                                    {{place.min.x, place.max.y, 0}, {uv.min.x, uv.max.y}, colour},
                                    {Vec3(place.max, 0), uv.max, colour},
                                    {{place.max.x, place.min.y, 0}, {uv.max.x, uv.min.y}, colour}};
    // Two triangles that share the diagonal from corner 0 to corner 2.
    static constexpr std::uint16_t indices[] = {0, 1, 2, 0, 2, 3};
    triangles(texture, corners, indices);
}

CanvasPainter::CanvasPainter() { scenery().painters.push_back(this); }
CanvasPainter::~CanvasPainter() { std::erase(scenery().painters, this); }

// Matrix, clip area and material return to their defaults, so that nothing set for one target
// carries over to the next.
void CanvasBatch::begin(const graphics::Target& onto, GLuint sceneDepth) {
    depth = sceneDepth;
    toPixels = Mat4(1);
    clip.reset();
    worn = nullptr;
    glBindFramebuffer(GL_FRAMEBUFFER, onto.pictureFrame);
    glViewport(0, 0, onto.width, onto.height);
}

void CanvasBatch::setClip(const std::optional<CanvasArea>& area) {
    const bool isSame = area.has_value() == clip.has_value() &&
                        (!area || (area->min == clip->min && area->max == clip->max));
    if (isSame) return;
    send();
    clip = area;
}

void CanvasBatch::setMaterial(const Material& material) {
    if (material == worn) return;
    send();
    worn = material;
}

void CanvasBatch::triangles(const Texture& texture, std::span<const CanvasVertex> added,
                            std::span<const std::uint16_t> indices) {
    if (texture != picture) {
        send();
        picture = texture;
    }
    // Indices count from this call's first corner: with 8 points already gathered, index 2 becomes
    // 10.
    const auto first = std::uint32_t(points.size());
    for (const CanvasVertex& corner : added) {
        const Vec4 place = toPixels * Vec4(corner.place, 1);
        const Colour& c = corner.colour;
        // The place before the matrix goes along too, because the clip area is given in the
        // canvas's own places.
        points.push_back({Vec3(place), corner.uv, {c.r, c.g, c.b, c.a}, Vec2(corner.place)});
    }
    for (std::uint16_t index : indices) corners.push_back(first + index);
}

void CanvasBatch::send() {
    if (corners.empty()) return;
    static const Material plain = Material::make("canvas");
    static const Texture white = Texture::find("white");
    const bool isWrong = worn && !worn.get()->isFor(int(Shader::Kind::canvas));
    if (isWrong)  // loud, like all that is missing
        for (Point& point : points) point.colour = {1, 0, 1, point.colour.w};
    Material::Data& material = *(worn && !isWrong ? worn : plain).get();
    const Shader& shader = material.shader();

    // Asks for new storage each time, so that the driver needn't wait for draws that still read
    // the old one.
    auto fill = [](GLuint& buffer, GLenum kind, const auto& list, std::size_t room) {
        if (!buffer) glGenBuffers(1, &buffer);
        const std::size_t size = list.size() * sizeof list[0];
        glBindBuffer(kind, buffer);
        glBufferData(kind, GLsizeiptr(std::max(size, room)), nullptr, GL_STREAM_DRAW);
        glBufferSubData(kind, 0, GLsizeiptr(size), list.data());
    };
    if (!array) glGenVertexArrays(1, &array);
    glBindVertexArray(array);
    fill(pointBuffer, GL_ARRAY_BUFFER, points, 0);
    fill(cornerBuffer, GL_ELEMENT_ARRAY_BUFFER, corners, 0);
    const int sizes[] = {3, 2, 4, 2};
    const std::size_t places[] = {offsetof(Point, place), offsetof(Point, uv),
                                  offsetof(Point, colour), offsetof(Point, canvasPlace)};
    for (GLuint i = 0; i < 4; ++i) {
        glEnableVertexAttribArray(i);
        glVertexAttribPointer(i, sizes[i], GL_FLOAT, GL_FALSE, sizeof(Point),
                              reinterpret_cast<const void*>(places[i]));
    }

    // A copy, because the first two vectors are overwritten below with the clip area and two
    // flags.
    values = material.packed();
    constexpr float endless = 1e9f;
    values[0] = clip ? Vec4(clip->min, clip->max) : Vec4(-endless, -endless, endless, endless);
    const bool covers = picture && picture.get()->isTarget;
    values[1] = Vec4(depth ? 1 : 0, covers ? 1 : 0, 0, 0);
    // At least as large as the whole block: a shader that reads beyond the bound buffer gets
    // undefined values.
    fill(valueBuffer, GL_UNIFORM_BUFFER, values, shaderText::objectVectors * sizeof(Vec4));
    glBindBufferBase(GL_UNIFORM_BUFFER, shaderText::objectBlock, valueBuffer);

    shader.use(Shader::plain, material.parts());
    static const ValueName main = "_MainTex";
    // _MainTex takes the batch's texture, whatever the material gives for it; white leaves the
    // plain colour. Other names take the material's texture, else the shader's default.
    for (const Shader::Value& value : shader.textures()) {
        const Texture own = material.properties.texture(value.name);
        const Texture& texture = value.name == main ? (picture ? picture : white)
                                 : own              ? own
                                                    : value.texture;
        glActiveTexture(GLenum(GL_TEXTURE0 + value.slot));
        glBindTexture(GL_TEXTURE_2D, texture.get()->picture());
    }
    glActiveTexture(GL_TEXTURE0 + shaderText::depthUnit);
    glBindTexture(GL_TEXTURE_2D, depth);
    setBlending(shader.blend == Shader::Blend::none ? Shader::Blend::alpha : shader.blend);
    // A target's colours are added in full, as already multiplied with alpha: at alpha 0.25 the
    // ground keeps 0.75 of itself. Has to follow setBlending, which sets the blending too.
    if (covers) glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
    glDisable(GL_DEPTH_TEST);
    glDisable(GL_CULL_FACE);
    glDrawElements(GL_TRIANGLES, GLsizei(corners.size()), GL_UNSIGNED_INT, nullptr);
    ++graphics::drawCalls;
    glBindVertexArray(0);
    points.clear();
    corners.clear();
}
