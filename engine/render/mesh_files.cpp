/*
 * Turns the content of glTF and OBJ files into a single MeshData. GltfReader parses the JSON,
 * collects the buffers, walks the scene's nodes from the top and appends each primitive, already
 * in place, to one growing mesh; bones come last because they are checked against all points. Both
 * importers mirror x and reverse the winding together, since one without the other would turn
 * surfaces inside out. Failures are written to `problem`, and a glTF mesh is handed over only if
 * that is still empty at the end.
 */
#include "engine/render/mesh_files.h"

#include <cstring>
#include <sstream>

#include "engine/core/assets.h"
#include "engine/core/base64.h"

namespace {

/// Both formats are right-handed: x is mirrored, and the triangles' winding reversed.
Vec3 mirrored(Vec3 v) { return {-v.x, v.y, v.z}; }

Mat4 mirrored(Mat4 m) {
    // Mirroring on both sides keeps matrices and points in step: the mirror is its own inverse, so
    // mirrored(m) * mirrored(p) is the mirrored m * p. A shift by (2, 3, 0) becomes one by (-2, 3,
    // 0).
    const Mat4 mirror = glm::scale(Mat4(1), {-1, 1, 1});
    return mirror * m * mirror;
}

// --- glTF

class GltfReader {
public:
    GltfReader(const std::filesystem::path& file, std::string& problem)
        : file(file), problem(problem) {}

    MeshData read() {
        // `text` and later `inside` look into `content`, so it has to live until the buffers are
        // copied.
        const auto content = assets::read(file);
        std::string_view text = content ? std::string_view(*content) : std::string_view();
        if (text.substr(0, 4) == "glTF") {
            text = unpack(text);
        } else if (file.extension() == ".glb") {
            problem = "isn't binary glTF";
            return {};
        }
        json = Json::parse(text, problem);
        if (json.isNull()) return {};
        // From here on any text in `problem` means failure, so nothing may be left over from
        // before.
        problem.clear();
        readBuffers();
        const Json& scenes = json["scenes"];
        const Json& scene = element(scenes, json["scene"].toInt());
        for (const Json& node : scene["nodes"].list()) readNode(node.toInt(), Mat4(1), 0);
        readBones();
        // No parts means one part over all corners, so a single entry adds nothing.
        if (mesh.parts.size() == 1) mesh.parts.clear();
        if (mesh.corners.empty() && problem.empty()) problem = "its scene has no triangles";
        return problem.empty() ? std::move(mesh) : MeshData();
    }

private:
    static std::uint32_t number(std::string_view bytes, std::size_t at) {
        std::uint32_t value = 0;
        if (at + 4 <= bytes.size()) std::memcpy(&value, bytes.data() + at, 4);
        return value;
    }

    /// One file with two pieces: the JSON text, then the numbers.
    std::string_view unpack(std::string_view all) {
        // A header of 12 bytes comes first, then for each piece its length, its kind and its
        // content. With 100 bytes of JSON, the text starts at 20, the second piece at 120 and its
        // numbers at 128.
        const std::size_t length = number(all, 12), second = 20 + length;
        if (second > all.size()) return {};
        if (second + 8 <= all.size()) inside = all.substr(second + 8, number(all, second));
        return all.substr(20, length);
    }

    // An index out of range, such as the -1 used for a missing entry, gives a null value, so
    // lookups can be chained through absent parts of the file.
    static const Json& element(const Json& list, int index) {
        static const Json none;
        return index >= 0 && std::size_t(index) < list.list().size()
                   ? list.list()[std::size_t(index)]
                   : none;
    }

    // Adds one entry for each buffer, an empty one on failure too: buffer views refer to them by
    // number, which must not shift.
    void readBuffers() {
        for (const Json& buffer : json["buffers"].list()) {
            const std::string_view from = buffer["uri"].text();
            const auto comma = from.find("base64,");
            if (from.empty()) {
                buffers.emplace_back(inside);
            } else if (comma != from.npos) {
                auto bytes = base64::decode(from.substr(comma + 7));
                if (!bytes) problem = "a buffer in it isn't Base64";
                buffers.push_back(std::move(bytes).value_or(""));
            } else {
                // Beside the model, by its bare name: a model can't lead to other files.
                const auto beside = file.parent_path() / std::filesystem::path(from).filename();
                auto bytes = assets::read(beside);
                if (!bytes) problem = "its file " + std::string(from) + " is missing";
                buffers.push_back(std::move(bytes).value_or(""));
            }
        }
    }

    /// Every element converted to up to 16 floats.
    template <class Take>
    void readNumbers(const Json& accessorIndex, int width, Take take) {
        const Json& accessor = element(json["accessors"], accessorIndex.toInt(-1));
        const Json& view = element(json["bufferViews"], accessor["bufferView"].toInt(-1));
        const int buffer = view["buffer"].toInt(-1);
        // Absent optional lists end here quietly: no accessor leads to no view and so to buffer
        // -1, without a call of `take` or a problem.
        if (buffer < 0 || std::size_t(buffer) >= buffers.size()) return;
        const std::string& bytes = buffers[std::size_t(buffer)];
        const int type = accessor["componentType"].toInt();
        const int size = type == 5120 || type == 5121 ? 1 : type == 5122 || type == 5123 ? 2 : 4;
        const int count = accessor["count"].toInt();
        const std::int64_t start = view["byteOffset"].toInt64() + accessor["byteOffset"].toInt64();
        const std::int64_t step = view["byteStride"].toInt64(std::int64_t(size) * width);
        // The last element needs only its own bytes, not a whole step. Ten packed points of three
        // floats end at 12 * 9 + 12 = 120.
        if (count <= 0 || start < 0 || step <= 0 ||
            start + step * (count - 1) + std::int64_t(size) * width > std::int64_t(bytes.size())) {
            problem = "its numbers reach past the end of their file";
            return;
        }
        const bool isPart = accessor["normalized"].toBool();
        for (int i = 0; i < count; ++i) {
            float numbers[16] = {};
            for (int k = 0; k < width; ++k) {
                const char* at = bytes.data() + start + step * i + size * k;
                std::uint32_t raw = 0;
                std::memcpy(&raw, at, std::size_t(size));
                // 5126 marks floats, whose bits are copied as they are; other types are taken as
                // whole numbers. A normalized byte of 51 becomes 51 / 255 = 0.2, while a corner's
                // number keeps its value.
                if (type == 5126)
                    std::memcpy(&numbers[k], &raw, 4);
                else
                    numbers[k] = float(raw) / (!isPart ? 1.0f : size == 1 ? 255.0f : 65535.0f);
            }
            take(i, numbers);
        }
    }

    void readNode(int index, const Mat4& parent, int depth) {
        const Json& node = element(json["nodes"], index);
        // The limit on the depth ends the recursion if a file lists a node among its own
        // descendants.
        if (node.isNull() || depth > 64) return;
        Mat4 own(1);
        auto part = [&](const char* name, std::size_t i, float usual) {
            const auto& list = node[name].list();
            return i < list.size() ? list[i].toFloat() : usual;
        };
        if (node.has("matrix")) {
            // The file lists a matrix column by column, as glm stores it: number 12 is own[3][0],
            // the shift along x.
            for (std::size_t i = 0; i < 16; ++i) own[int(i / 4)][int(i % 4)] = part("matrix", i, 0);
        } else {
            const Quat turn(part("rotation", 3, 1), part("rotation", 0, 0), part("rotation", 1, 0),
                            part("rotation", 2, 0));
            own = glm::translate(Mat4(1), {part("translation", 0, 0), part("translation", 1, 0),
                                           part("translation", 2, 0)}) *
                  glm::mat4_cast(turn) *
                  glm::scale(Mat4(1),
                             {part("scale", 0, 1), part("scale", 1, 1), part("scale", 2, 1)});
        }
        const Mat4 place = parent * own;
        const bool isSkinned = node.has("skin");  // then its bones alone decide its place
        for (const Json& piece :
             element(json["meshes"], node["mesh"].toInt(-1))["primitives"].list())
            if (piece["mode"].toInt(4) == 4) readPiece(piece, isSkinned ? Mat4(1) : place);
        for (const Json& child : node["children"].list()) readNode(child.toInt(), place, depth + 1);
    }

    // Gathers the primitive in `one` with its own numbering, so that a bad one is dropped before
    // the shared mesh changes. Positions come first: their count is the measure for the other
    // lists.
    void readPiece(const Json& piece, const Mat4& place) {
        const Json& lists = piece["attributes"];
        MeshData one;
        readNumbers(lists["POSITION"], 3, [&](int, const float* n) {
            one.points.push_back(mirrored(Vec3(n[0], n[1], n[2])));
        });
        const std::size_t count = one.points.size();
        readNumbers(lists["NORMAL"], 3, [&](int, const float* n) {
            one.normals.push_back(mirrored(Vec3(n[0], n[1], n[2])));
        });
        readNumbers(lists["TEXCOORD_0"], 2, [&](int, const float* n) {
            // glTF counts v from the top, MeshData from the bottom: 0.25 becomes 0.75.
            one.uvs.push_back({n[0], 1 - n[1]});
        });
        const Json& colourList = lists["COLOR_0"];
        const bool hasAlpha =
            element(json["accessors"], colourList.toInt(-1))["type"].text() == "VEC4";
        readNumbers(colourList, hasAlpha ? 4 : 3, [&](int, const float* n) {
            one.colours.push_back({n[0], n[1], n[2], hasAlpha ? n[3] : 1});
        });
        if (!piece.has("indices"))
            for (std::uint32_t i = 0; i < count; ++i) one.corners.push_back(i);
        readNumbers(piece["indices"], 1,
                    [&](int, const float* n) { one.corners.push_back(std::uint32_t(n[0])); });
        // Drops an incomplete last triangle, 8 corners become 6: the swap below takes three at a
        // time.
        one.corners.resize(one.corners.size() / 3 * 3);
        for (std::uint32_t corner : one.corners)
            if (corner >= count) {
                problem = "a triangle names a point that isn't there";
                return;
            }
        // Mirroring turned the triangles over; (0, 1, 2) becomes (0, 2, 1) to face outward again.
        // This has to precede computeNormals, whose result depends on the winding.
        for (std::size_t i = 0; i < one.corners.size(); i += 3)
            std::swap(one.corners[i + 1], one.corners[i + 2]);
        if (one.normals.size() != count) one.computeNormals();
        one.uvs.resize(count);
        if (!one.colours.empty()) one.colours.resize(count, Colour::white);
        // The points are mirrored already, so their place has to be mirrored too.
        one.transform(mirrored(place));

        // Noted before add(), while the sizes still tell where this primitive's points and corners
        // will begin.
        const std::size_t before = mesh.points.size();
        mesh.parts.push_back(
            {std::uint32_t(mesh.corners.size()), std::uint32_t(one.corners.size())});
        mesh.add(one);
        if (!lists.has("JOINTS_0")) return;
        // Points of earlier primitives without joints get the default here: bone 0 with weight 1.
        mesh.boneWeights.resize(mesh.points.size());
        auto weightsOf = [&](int i) -> MeshData::BoneWeights* {
            const std::size_t at = before + std::size_t(i);
            return at < mesh.boneWeights.size() ? &mesh.boneWeights[at] : nullptr;
        };
        readNumbers(lists["JOINTS_0"], 4, [&](int i, const float* n) {
            for (std::size_t k = 0; k < 4; ++k)
                if (weightsOf(i)) weightsOf(i)->bones[k] = std::uint8_t(n[k]);
        });
        readNumbers(lists["WEIGHTS_0"], 4, [&](int i, const float* n) {
            for (std::size_t k = 0; k < 4; ++k)
                if (weightsOf(i)) weightsOf(i)->weights[k] = n[k];
        });
    }

    void readBones() {
        if (mesh.boneWeights.empty()) return;
        mesh.boneWeights.resize(mesh.points.size());
        const Json& skin = element(json["skins"], 0);
        // JOINTS_0 counts places in this list, so each joint adds a bone, even one whose node is
        // missing.
        for (const Json& joint : skin["joints"].list())
            mesh.bones.push_back({element(json["nodes"], joint.toInt())["name"].toText(), Mat4(1)});
        readNumbers(skin["inverseBindMatrices"], 16, [&](int i, const float* n) {
            if (std::size_t(i) >= mesh.bones.size()) return;
            Mat4 matrix;
            std::memcpy(&matrix[0][0], n, sizeof matrix);
            mesh.bones[std::size_t(i)].fromMesh = mirrored(matrix);
        });
        // Posing looks matrices up by these numbers. Entries with weight 0 are unused and may hold
        // any number.
        for (const MeshData::BoneWeights& point : mesh.boneWeights)
            for (std::size_t k = 0; k < 4; ++k)
                if (point.weights[k] > 0 && point.bones[k] >= mesh.bones.size())
                    problem = "a point follows a bone that isn't there";
    }

    std::filesystem::path file;
    std::string& problem;
    Json json;
    std::string_view inside;
    std::vector<std::string> buffers;
    MeshData mesh;
};

}  // namespace

MeshData readGltf(const std::filesystem::path& file, std::string& problem) {
    return GltfReader(file, problem).read();
}

// --- OBJ

MeshData readObj(const std::string& text, std::string& problem) {
    // The file numbers places, uvs and normals separately, but a mesh has one number for all
    // three. So each corner of a face becomes a point of its own: a box of six quads gives 24
    // points.
    std::vector<Vec3> places, normals;
    std::vector<Vec2> uvs;
    MeshData mesh;
    // Indices start at 1. With 8 entries, -1 becomes 8 and picks the last; 0, which stands for a
    // missing index, and numbers out of range give zeros.
    auto pick = [](const auto& list, int index) {
        using V = std::decay_t<decltype(list[0])>;
        if (index < 0) index += int(list.size()) + 1;  // counted from the end
        return index > 0 && std::size_t(index) <= list.size() ? list[std::size_t(index - 1)] : V(0);
    };
    std::istringstream lines(text);
    std::string line;
    for (int number = 1; std::getline(lines, line); ++number) {
        std::istringstream words(line);
        std::string what;
        words >> what;
        Vec3 v{0};
        if (what == "v" || what == "vn") {
            words >> v.x >> v.y >> v.z;
            (what == "v" ? places : normals).push_back(mirrored(v));
        } else if (what == "vt") {
            words >> v.x >> v.y;
            uvs.push_back({v.x, v.y});
        } else if (what == "f") {
            const auto first = std::uint32_t(mesh.points.size());
            std::uint32_t count = 0;
            for (std::string corner; words >> corner; ++count) {
                int place = 0, uv = 0, normal = 0;
                // The first pattern reads "7/2/5" and "7/2". It stops after one number at "7//5",
                // which the second one reads, and at "7", which leaves uv and normal at 0.
                if (std::sscanf(corner.c_str(), "%d/%d/%d", &place, &uv, &normal) < 2)
                    std::sscanf(corner.c_str(), "%d//%d", &place, &normal);
                // A face can only use places from lines above it.
                if (place == 0 || std::abs(place) > int(places.size())) {
                    problem = "line " + std::to_string(number) +
                              ": a face names a point that isn't there";
                    return {};
                }
                mesh.points.push_back(pick(places, place));
                mesh.uvs.push_back(pick(uvs, uv));
                mesh.normals.push_back(pick(normals, normal));
            }
            // A fan around the first corner, wound backwards because of the mirroring: a quad from
            // point 0 gives (0, 2, 1) and (0, 3, 2).
            for (std::uint32_t i = 2; i < count; ++i)
                mesh.corners.insert(mesh.corners.end(), {first, first + i, first + i - 1});
        }
    }
    // Without normals in the file the list holds only zeros; an empty one asks for computed
    // normals.
    if (normals.empty()) mesh.normals.clear();
    return mesh;
}
