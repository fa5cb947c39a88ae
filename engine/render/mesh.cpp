#include "engine/render/mesh.h"

#include <glm/gtc/packing.hpp>

#include <cmath>
#include <unordered_map>

#include "engine/core/assets.h"
#include "engine/core/record_reader.h"
#include "engine/render/mesh_files.h"
#include "engine/render/resources.h"
#include "engine/render/shapes.h"

// --- Numbers

Bounds MeshData::bounds() const {
    if (points.empty()) return {};
    // Begins with the first point, since an empty box at zero would draw the origin into the
    // bounds.
    Bounds box{points[0], points[0]};
    for (Vec3 point : points) box.include(point);
    return box;
}

namespace {

/// Fills up attributes that one of two merged meshes lacks.
template <class V>
void addList(std::vector<V>& to, std::size_t before, const std::vector<V>& from, std::size_t count,
             V usual) {
    if (to.empty() && from.empty()) return;
    // If 4 points without uvs meet 3 with them, the list is first filled to 4 with the usual
    // value, then grows to 7. In the opposite case the last resize does the filling. If both lack
    // the attribute, it stays absent.
    to.resize(before, usual);
    to.insert(to.end(), from.begin(), from.end());
    to.resize(before + count, usual);
}

// Normalizing a vector without length would give NaN, which would spread into the lighting.
Vec3 asNormal(Vec3 way) { return glm::length(way) > 0 ? glm::normalize(way) : axis::up; }

}  // namespace

void MeshData::add(const MeshData& other) {
    // Taken before anything is appended, as it is also the offset for the new corners: after 4
    // points, the other's corner 2 becomes 6.
    const std::size_t before = points.size(), count = other.points.size();
    addList(normals, before, other.normals, count, axis::up);
    addList(uvs, before, other.uvs, count, Vec2(0));
    addList(colours, before, other.colours, count, Colour::white);
    points.insert(points.end(), other.points.begin(), other.points.end());
    for (std::uint32_t corner : other.corners) corners.push_back(corner + std::uint32_t(before));
}

void MeshData::transform(const Mat4& matrix) {
    const Vec3 x(matrix[0]), y(matrix[1]), z(matrix[2]);
    // A negative determinant means that the matrix mirrors, as a scale of (-1, 1, 1) does.
    const bool isMirrored = glm::dot(x, glm::cross(y, z)) < 0;
    // By the cofactors: a matrix that flattens the mesh has no inverse.
    const glm::mat3 turning(glm::cross(y, z), glm::cross(z, x), glm::cross(x, y));
    for (Vec3& point : points) point = Vec3(matrix * Vec4(point, 1));
    // The cofactors are the inverse transpose times the determinant, so a mirroring matrix turns
    // their sign, and the minus turns it back. With a scale of (2, 1, 1), the normal (1, 1, 0)
    // goes to (1, 2, 0) before normalizing, which is still perpendicular to the stretched surface.
    for (Vec3& normal : normals) normal = asNormal(turning * (isMirrored ? -normal : normal));
    if (isMirrored)  // turn the triangles around
        for (std::size_t i = 0; i + 2 < corners.size(); i += 3)
            std::swap(corners[i + 1], corners[i + 2]);
}

void MeshData::paint(Colour colour) { colours.assign(points.size(), colour); }

void MeshData::computeNormals() {
    // Triangles that share a point add to the same normal, which makes the edge smooth. A sharp
    // edge needs separate points. Points without a triangle end up with the up axis.
    normals.assign(points.size(), Vec3(0));
    for (std::size_t i = 0; i + 2 < corners.size(); i += 3) {
        const Vec3 a = points[corners[i]], b = points[corners[i + 1]], c = points[corners[i + 2]];
        const Vec3 normal = glm::cross(b - a, c - a);  // weighted by the triangle's area
        for (int k = 0; k < 3; ++k) normals[corners[i + std::size_t(k)]] += normal;
    }
    for (Vec3& normal : normals) normal = asNormal(normal);
}

// --- Handles

namespace {

std::unordered_map<std::string, Mesh>& known() {
    static std::unordered_map<std::string, Mesh> all;
    return all;
}

/// Stand-in for a missing file, conspicuous on purpose.
MeshData standIn() {
    MeshData mesh = shapes::cylinder(0, 0.5f, 0.5f, 0, 4);
    MeshData below = mesh;
    // A half turn is used rather than a mirroring, so the triangles keep their winding.
    below.transform(glm::mat4_cast(turnAbout(axis::right, 180)));
    mesh.transform(glm::translate(Mat4(1), {0, -0.25f, 0}));
    below.transform(glm::translate(Mat4(1), {0, 0.25f, 0}));
    mesh.add(below);
    mesh.paint({1, 0, 1});
    return mesh;
}

MeshData readFile(std::string_view name) {
    // Reported if a reader gives no triangles and puts no reason of its own here.
    std::string problem = "no triangles";
    MeshData mesh;
    std::filesystem::path file;
    auto exists = [&](const char* ending) {
        // Also leaves the path in `file` for the branch that is taken. The first ending that
        // exists wins, so a .json hides a .gltf of the same name.
        return !(file = assets::find("models", name, ending)).empty();
    };
    if (exists(".json")) {
        const Json json = assets::readJson(file);
        if (json.isNull()) return standIn();
        RecordReader source(assets::shortName(file));
        mesh = shapes::read(json, source);
    } else if (exists(".gltf") || exists(".glb")) {
        mesh = readGltf(file, problem);
    } else if (exists(".obj")) {
        mesh = readObj(assets::read(file).value_or(""), problem);
    } else {
        logError("There is no model models/", name, ".json (or .gltf, .glb, .obj)");
        return standIn();
    }
    if (!mesh.corners.empty()) return mesh;
    logError(assets::shortName(file), ": ", problem);
    return standIn();
}

}  // namespace

Mesh Mesh::find(std::string_view name) {
    if (name.empty()) return {};
    const auto found = known().find(std::string(name));
    if (found != known().end()) return found->second;
    // A file may name others, but not lead back to itself.
    static std::vector<std::string> beingRead;
    if (std::find(beingRead.begin(), beingRead.end(), name) != beingRead.end()) {
        logError("The model ", name, " is a part of itself");
        return make(standIn());
    }
    beingRead.emplace_back(name);
    Mesh mesh = make(readFile(name));
    beingRead.pop_back();
    mesh.shape->name = name;
    // Entered only after reading, so a model still being read is caught by the check above and not
    // found half made.
    return known().emplace(std::string(name), mesh).first->second;
}

Mesh Mesh::make(MeshData data) {
    Mesh mesh;
    mesh.shape = std::make_shared<Shape>(std::move(data));
    return mesh;
}

const MeshData& Mesh::data() const {
    static const MeshData none;
    return shape ? shape->data : none;
}
const Bounds& Mesh::bounds() const {
    static const Bounds none;
    return shape ? shape->bounds : none;
}
const std::vector<Bounds>& Mesh::boneBounds() const {
    static const std::vector<Bounds> none;
    return shape ? shape->boneBounds : none;
}
const std::string& Mesh::name() const {
    static const std::string none;
    return shape ? shape->name : none;
}

void FieldTraits<Mesh>::read(Mesh& field, const Json& from, FieldSource& source) {
    if (from.isNull()) return void(field = nullptr);
    if (from.isText()) return void(field = Mesh::find(from.text()));
    if (!from.isTable()) return source.wrong("the name of a model, or a shape", from);
    // The JSON text is the key, so shapes written alike share one mesh and its buffers. The mesh
    // stays nameless, which is how `print` tells it from a model.
    const std::string written = from.dump();
    Mesh& mesh = known()[written];
    if (!mesh) mesh = Mesh::make(shapes::read(from, source));
    field = mesh;
}

void FieldTraits<Mesh>::print(const Mesh& field, std::string& to) {
    to += !field ? "none" : field.name().empty() ? "a shape" : field.name();
}

/// Colliders and walkable ground are made from the same files.
[[maybe_unused]] static const bool readsForAll = [] {
    // Set while static objects are initialized, so that the reader is there before main begins.
    FieldTraits<SharedTriangles>::reader = [](const Json& from, FieldSource& source) {
        Mesh mesh;
        FieldTraits<Mesh>::read(mesh, from, source);
        // The pointer leads to the triangles inside the Shape, while the handle copied to the heap
        // shares ownership and keeps that Shape alive.
        return mesh ? SharedTriangles(std::make_shared<Mesh>(mesh), &mesh.data()) : nullptr;
    };
    return true;
}();

// --- Vertex buffers

void packColour(Colour colour, std::uint16_t to[4]) {
    const Colour light = colour.linear();
    // Half floats can hold colours brighter than 1, so only alpha is clamped.
    const float parts[] = {light.r, light.g, light.b, clamp01(light.a)};
    for (int i = 0; i < 4; ++i) to[i] = glm::packHalf1x16(parts[i]);
}

void describePackedPoints() {
    auto at = [](std::size_t offset) { return reinterpret_cast<const void*>(offset); };
    constexpr GLsizei size = sizeof(PackedPoint);
    // Writes into whatever vertex array and GL_ARRAY_BUFFER are bound, so both must be bound
    // before the call.
    for (GLuint i = 0; i < 4; ++i) glEnableVertexAttribArray(i);
    glVertexAttribPointer(0, 3, GL_FLOAT, GL_FALSE, size, at(offsetof(PackedPoint, place)));
    glVertexAttribPointer(1, 3, GL_FLOAT, GL_FALSE, size, at(offsetof(PackedPoint, normal)));
    glVertexAttribPointer(2, 2, GL_FLOAT, GL_FALSE, size, at(offsetof(PackedPoint, uv)));
    glVertexAttribPointer(3, 4, GL_HALF_FLOAT, GL_FALSE, size, at(offsetof(PackedPoint, colour)));
}

Mesh::Shape::Shape(MeshData given) : data(std::move(given)) {
    static int made = 0;
    number = ++made;
    // vertexArray reads a normal for each point without checking, so the list must be filled here.
    if (data.normals.empty()) data.computeNormals();
    bounds = data.bounds();
    // Skinned meshes get an empty list for each part, so that `pieces` can still be indexed by
    // part.
    for (int part = 0; part < data.partCount(); ++part)
        pieces.push_back(data.bones.empty() ? cutIntoPieces(data, part) : std::vector<MeshPiece>());
    // The boxes start inside out, so the first point included sets both corners. The box of a bone
    // that moves no points stays that way.
    boneBounds.resize(data.bones.size(), {Vec3(1e30f), Vec3(-1e30f)});
    for (std::size_t i = 0; i < data.boneWeights.size(); ++i)
        for (std::size_t k = 0; k < 4; ++k) {
            const std::size_t bone = data.boneWeights[i].bones[k];
            // A slot of weight 0 doesn't move the point and would only stretch the box of the bone
            // it names. The box is in the bone's own space, hence fromMesh.
            if (data.boneWeights[i].weights[k] > 0 && bone < boneBounds.size())
                boneBounds[bone].include(Vec3(data.bones[bone].fromMesh * Vec4(data.points[i], 1)));
        }
}

Mesh::Shape::~Shape() {
    // Without an array nothing was ever sent. Cached meshes can outlive the graphics context,
    // after which OpenGL must not be called.
    if (!array || !graphics::isOpen()) return;
    const GLuint buffers[] = {points, boneWeights, corners};
    glDeleteBuffers(3, buffers);
    glDeleteVertexArrays(1, &array);
}

GLuint Mesh::Shape::vertexArray() {
    if (array) return array;
    glGenVertexArrays(1, &array);
    glBindVertexArray(array);

    std::vector<PackedPoint> packed(data.points.size());
    for (std::size_t i = 0; i < packed.size(); ++i) {
        packed[i] = {data.points[i], data.normals[i], i < data.uvs.size() ? data.uvs[i] : Vec2(0)};
        packColour(i < data.colours.size() ? data.colours[i] : Colour::white, packed[i].colour);
    }
    auto send = [](GLuint& buffer, GLenum kind, const auto& list) {
        glGenBuffers(1, &buffer);
        glBindBuffer(kind, buffer);
        // sizeof doesn't evaluate list[0], so an empty list does no harm.
        glBufferData(kind, GLsizeiptr(list.size() * sizeof list[0]), list.data(), GL_STATIC_DRAW);
    };
    send(points, GL_ARRAY_BUFFER, packed);
    describePackedPoints();
    // The vertex array remembers its element buffer, so it has to be bound while the corners are
    // sent.
    send(corners, GL_ELEMENT_ARRAY_BUFFER, data.corners);

    if (data.boneWeights.empty()) return array;
    std::vector<PackedBoneWeights> packedWeights(data.points.size());
    for (std::size_t i = 0; i < data.boneWeights.size(); ++i)
        for (std::size_t k = 0; k < 4; ++k) {
            packedWeights[i].bones[k] = data.boneWeights[i].bones[k];
            // Rounds to the nearest step: 0.5 becomes 128, which the shader sees as 128 / 255.
            // Weights must lie between 0 and 1 to fit into the byte.
            packedWeights[i].weights[k] = std::uint8_t(255 * data.boneWeights[i].weights[k] + 0.5f);
        }
    send(boneWeights, GL_ARRAY_BUFFER, packedWeights);
    glEnableVertexAttribArray(4);
    glEnableVertexAttribArray(5);
    glVertexAttribIPointer(4, 4, GL_UNSIGNED_BYTE, sizeof(PackedBoneWeights), nullptr);
    glVertexAttribPointer(5, 4, GL_UNSIGNED_BYTE, GL_TRUE, sizeof(PackedBoneWeights),
                          reinterpret_cast<const void*>(offsetof(PackedBoneWeights, weights)));
    return array;
}
