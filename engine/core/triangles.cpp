/*
 * Gathers triangles of other meshes into one, hands out the corners of a part, and passes mesh
 * fields in scene data to whichever reader has been put in place.
 */
#include "engine/core/triangles.h"

#include <unordered_map>

std::span<const std::uint32_t> Triangles::part(int index) const {
    // Without parts, whatever the index, the answer is the whole mesh; with them, at() throws on a
    // wrong index.
    if (parts.empty()) return corners;
    const Part& part = parts.at(std::size_t(index));
    return std::span(corners).subspan(part.firstCorner, part.cornerCount);
}

void Triangles::add(const Triangles& other, std::span<const std::uint32_t> corners,
                    const Mat4& place) {
    std::unordered_map<std::uint32_t, std::uint32_t> moved;
    for (const std::uint32_t corner : corners) {
        // Two triangles that share an edge name six corners but add four points: a corner seen
        // before keeps its first index.
        const auto [at, isNew] = moved.try_emplace(corner, std::uint32_t(points.size()));
        if (isNew) points.push_back(Vec3(place * Vec4(other.points[corner], 1)));
        this->corners.push_back(at->second);
    }
}

void FieldTraits<SharedTriangles>::read(SharedTriangles& field, const Json& from,
                                        FieldSource& source) {
    field = nullptr;
    if (from.isNull()) return;
    if (!reader) return source.wrong("nothing: no part of this program reads meshes", from);
    field = reader(from, source);
}

void FieldTraits<SharedTriangles>::print(const SharedTriangles& field, std::string& to) {
    if (!field) return text::append(to, "none");
    text::append(to, (unsigned long)(field->corners.size() / 3));
    text::append(to, " triangles");
}
