/*
 * Gathers what one view has to draw, sorts it and issues it as instanced draw calls. collect comes
 * first: it empties the lists, culls the drawables and lets the others call back into addMesh,
 * addSkinned, addDecal or addSquares, which all lead to add. There an item gets its shader, sort
 * key and list. Items point into shared arrays of matrix rows, bones and quads by index, since
 * these arrays still grow. send then joins neighbours that fit together, uploads their values and
 * has issue draw them. For shadows, takeOutMoving belongs between collect and drawing.
 */
#include "engine/render/draw_list.h"

#include <algorithm>
#include <bit>
#include <cmath>

#include "engine/core/clock.h"
#include "engine/render/scenery.h"
#include "engine/render/screen_state.h"
#include "engine/render/shapes.h"

using namespace shaderText;

void DrawList::collect(Purpose wanted, const Frustum& frustum, LayerMask layers, const View& view) {
    purpose = wanted;
    seen = frustum;
    eye = Vec3(view.cameraPlace);
    forward = Vec3(view.cameraForward);
    isParallel = view.cameraForward.w > 0;
    for (auto* list : {&solid, &decals, &figures, &silhouettes, &outlined, &transparent})
        list->clear();
    for (auto* list : {&rows, &boneRows}) list->clear();
    squares.clear();
    objects = triangles = 0;
    // Inside out, so that the first box included replaces both corners.
    around = {Vec3(1e30f), Vec3(-1e30f)};
    buffersAreSent = false;

    for (const Drawable* one : scenery().drawables) {
        // Objects that cast no shadow are missing from shadow lists, those that are nothing but
        // shadow from pictures.
        const bool isWanted = purpose == Purpose::shadow
                                  ? one->shadowCasting != ShadowCasting::off
                                  : one->shadowCasting != ShadowCasting::only;
        if (!isWanted || !layers.has(one->object().layer())) continue;
        const Bounds box = one->bounds();
        if (!frustum.touches(box)) continue;
        // Zero or less means no limit. This is the straight distance to the box's centre, unlike
        // distanceTo, which measures along the view.
        if (one->drawDistance > 0 && distance(eye, box.centre()) > one->drawDistance) continue;
        // Only growth of these three lists widens solidBounds; an object that adds just decals or
        // transparent things leaves it as it was.
        const std::size_t before = solid.size() + figures.size() + outlined.size();
        one->draw(*this);
        ++objects;
        if (solid.size() + figures.size() + outlined.size() > before) around.include(box);
    }
    // send joins direct neighbours only, so without this sorting equal items would end up in
    // separate draw calls.
    auto inOrder = [](const Item& a, const Item& b) {
        return std::pair(a.order, a.key) < std::pair(b.order, b.key);
    };
    for (auto* list : {&solid, &decals, &figures, &silhouettes, &outlined, &transparent})
        std::sort(list->begin(), list->end(), inOrder);
}

std::uint64_t DrawList::takeOutMoving(const Frustum& reaching) {
    // Frames. Long enough for what only pauses: all is drawn again when something moves off.
    constexpr int aWhile = 1000;
    moving.clear();
    // A sum doesn't depend on the order of its items, so a different sorting alone doesn't change
    // the number. An empty list gives 1.
    std::uint64_t sum = 1;
    std::erase_if(solid, [&](const Item& item) {
        // Skinned ones, quads, and what has holes or moves its points. In a quick picture the shadows
        // of plants don't sway.
        const bool sways = item.material && !item.parts && screenState().quick;
        bool isMoving = item.bones >= 0 || !item.shape || (item.material && !sways);
        if (!isMoving) {
            // Folds shape, sidedness and the twelve numbers of the matrix into one value. It
            // compares bits, so the smallest change of place counts as movement.
            std::uint64_t pose = std::uint64_t(item.shape->number) * 2 + item.bothSides;
            for (int row = 0; row < 3; ++row)
                for (int i = 0; i < 4; ++i)
                    pose = pose * 1000003 +
                           std::bit_cast<std::uint32_t>(rows[std::size_t(item.place + row)][i]);
            Drawable::Rest& rest = item.by->rest;
            // Most of what is new has always stood there.
            if (rest.pose != pose)
                rest = {pose, rest.pose == 0 ? Clock::frameCount() - aWhile : Clock::frameCount()};
            // A drawable seen for the first time has pose 0 and gets a start 1000 frames back: the
            // difference is 1000, so it rests at once. One whose pose changed starts at 0 and
            // counts as moving until the difference reaches 1000.
            isMoving = Clock::frameCount() - rest.since < aWhile;
            // The range of corners belongs to the sum as well: when other pieces of a mesh come
            // into view, the pose stays the same but the shadow doesn't.
            const std::uint64_t piece = std::uint64_t(item.firstCorner) << 32 | item.cornerCount;
            if (!isMoving) sum += (pose + piece) * 0x9e3779b97f4a7c15;
        }
        // What moves outside of `reaching` leaves the solid list too, and so isn't drawn at all.
        // The others keep their sorted order in `moving`, which send relies on.
        if (isMoving && reaching.touches(item.by->bounds())) moving.push_back(item);
        return isMoving;
    });
    return sum;
}

// In a parallel view all lines of sight run the same way, so the place doesn't matter.
Vec3 DrawList::towardsEye(Vec3 place) const { return isParallel ? -forward : unit(eye - place); }

// Depth along the view direction, negative behind the eye.
float DrawList::distanceTo(Vec3 place) const { return glm::dot(place - eye, forward); }

// glm stores columns, so the matrix is transposed to push its rows. Callers keep the index rather
// than a pointer, because `rows` may move in memory when it grows.
int DrawList::addPlace(const Mat4& toWorld) {
    const int at = int(rows.size());
    const Mat4 turned = glm::transpose(toWorld);
    for (int i = 0; i < Shader::placeSlots; ++i) rows.push_back(turned[i]);
    return at;
}

namespace {

constexpr int lastSolidOrder = 2500;  // see Material::setOrder

const Material& materialOf(const Drawable& by, std::size_t part) {
    static const Material plain = Material::make("standard");
    const Material& own = by.materials[part];
    return own ? own : plain;
}

/// An object with textures of its own needs its own draw call.
std::uint64_t textureKey(const Drawable& by, Material::Data& material) {
    std::uint64_t key = material.textureKey();
    for (const PropertyBlock::Value& value : by.properties.all())
        if (value.texture)
            key = key * 1000003 + reinterpret_cast<std::uintptr_t>(value.texture.get());
    return key;
}

/// Bits that sort as unsigned numbers like the floats themselves.
std::uint32_t sortable(float number) {
    // Positive numbers get the top bit, negative ones have all bits flipped: 1.0 is 0x3f800000 and
    // becomes 0xbf800000, -1.0 is 0xbf800000 and becomes 0x407fffff. So -1.0 sorts below 1.0, and
    // -2.0, as 0x3fffffff, below both.
    const auto bits = std::bit_cast<std::uint32_t>(number);
    return bits >> 31 ? ~bits : bits | 1u << 31;
}

}  // namespace

int DrawList::partsOf(const Item& item) const {
    const PropertyBlock& own = item.by->properties;
    // Without properties of its own, the object needs just what its material needs. Otherwise its
    // values are laid over a copy of the material's, and the shader judges the result. The static
    // vector saves an allocation per item, but allows only one caller at a time.
    if (own.isEmpty()) return item.material->parts();
    static std::vector<Vec4> packed;
    packed = item.material->packed();
    item.shader->pack(own, packed.data());
    return item.shader->partsFor(packed.data()) | item.shader->partsFor(own) |
           item.shader->partsFor(item.material->properties);
}

void DrawList::add(Item item, const Material& material, float distance, Shader::Kind kind) {
    static const Material loud = Material::make(Shader::missing);
    item.material = material.get();
    // A material of the wrong kind is replaced by a conspicuous one, except on decals, which are
    // left out.
    if (!item.material->isFor(int(kind))) {
        if (kind == Shader::Kind::decal) return;
        item.material = loud.get();
    }
    item.shader = &item.material->shader();
    // Read before a shadow may switch to the plain shader below, so that the sidedness of the real
    // one is kept.
    item.bothSides = item.shader->bothSides || (purpose == Purpose::shadow &&
                                                item.by->shadowCasting == ShadowCasting::twoSided);
    triangles += int(item.cornerCount / 3);
    const auto shape = std::uint64_t(item.shape ? item.shape->number : 0);
    item.parts = partsOf(item);
    const bool hasSilhouette = item.parts & Shader::silhouette;
    item.parts &= ~Shader::silhouette;
    // Blended materials cast no shadow. Of the others only holes and moved points change the
    // outline; without these all share one shader and no material, so that objects of different
    // materials can be instances of one call.
    if (purpose == Purpose::shadow) {
        if (item.shader->blend != Shader::Blend::none) return;
        item.parts &= Shader::holes;
        if (!item.parts && !item.shader->movesPoints) {
            item.shader = &Shader::plainShadow();
            item.material = nullptr;
        }
    } else if (hasSilhouette) {
        static const Material silhouette = Material::find("silhouette");
        add(item, silhouette, distance);
    }
    // Without a material `textures` stays 0. The key takes 8 bits of the shader from bit 56,
    // mirroring at 55, 4 bits of parts from 51, 19 hashed bits of the textures from 32, the shape
    // from 8 and below it the low bits of the first triangle. Items that share a key by chance do
    // no harm: fitTogether compares the full fields.
    if (item.material) item.textures = textureKey(*item.by, *item.material);
    // Sorted by shader, textures and mesh, so that instances of one draw call are neighbours.
    item.key = std::uint64_t(item.shader->number & 0xff) << 56 |
               std::uint64_t(item.mirrored) << 55 | std::uint64_t(item.parts & 0xf) << 51 |
               (item.textures * 0x9e3779b97f4a7c15 >> 45) << 32 | shape << 8 |
               (item.firstCorner / 3 & 0xff);
    constexpr int solidOrder = 2000, transparentOrder = 3000;
    item.order = item.shader->blend == Shader::Blend::none ? solidOrder : transparentOrder;
    // The material's own order wins over the one derived from blending, and can thereby move an
    // item to another list.
    if (item.material && item.material->drawOrder) item.order = *item.material->drawOrder;
    listFor(item, hasSilhouette).push_back(item);
    if (item.order > lastSolidOrder)  // far ones first
        transparent.back().key = std::uint64_t(~sortable(distance)) << 32 | item.key >> 32;
}

std::vector<DrawList::Item>& DrawList::listFor(const Item& item, bool hasSilhouette) {
    // The order of these tests matters: a decal is sorted out before its draw order is looked at,
    // and in shadow lists neither silhouettes nor takesDecals play a part.
    if (item.shader->kind == Shader::Kind::decal) return decals;
    if (item.order > lastSolidOrder) return transparent;
    if (purpose == Purpose::shadow) return solid;
    if (item.shader->isSeenBehind) return silhouettes;
    // Objects with a silhouette are drawn after it, else it would cover them.
    if (hasSilhouette) return outlined;
    return item.by->takesDecals ? solid : figures;
}

/// Each part of a mesh wears a material of its own.
void DrawList::addParts(Item item, const Mesh& mesh, Vec3 centre) {
    const MeshData& data = mesh.data();
    item.shape = mesh.get();
    for (int part = 0; part < data.partCount(); ++part) {
        const std::span<const std::uint32_t> corners = data.part(part);
        if (corners.empty()) continue;
        // Counted from the start of the mesh's corners, as the draw call needs it.
        item.firstCorner = std::uint32_t(corners.data() - data.corners.data());
        item.cornerCount = std::uint32_t(corners.size());
        const Material& material = materialOf(*item.by, std::size_t(part));
        const std::vector<MeshPiece>& pieces = item.shape->pieces[std::size_t(part)];
        pieces.empty() ? add(item, material, distanceTo(centre))
                       : addPieces(item, pieces, material, distanceTo(centre));
    }
}

/// Those in view. What lies together in the mesh is drawn together.
void DrawList::addPieces(Item item, const std::vector<MeshPiece>& pieces, const Material& material,
                         float distance) {
    const Vec4* row = &rows[std::size_t(item.place)];
    // Brings the frustum into the mesh's own space once, instead of turning each piece's box into
    // the world.
    const Frustum frustum =
        seen.inObject(glm::transpose(Mat4(row[0], row[1], row[2], Vec4(0, 0, 0, 1))));
    item.cornerCount = 0;
    for (const auto& [box, corners] : pieces) {
        if (!frustum.touches(box)) continue;
        // Joins visible pieces while each begins where the last one ended. Pieces at 0, 300 and
        // 900 with 300 corners each give two items, 0 to 600 and 900 to 1200. At the first piece
        // the count is still 0, so nothing is added too early.
        if (item.firstCorner + item.cornerCount != corners.firstCorner) {
            if (item.cornerCount > 0) add(item, material, distance);
            item.firstCorner = corners.firstCorner;
            item.cornerCount = 0;
        }
        item.cornerCount += corners.cornerCount;
    }
    if (item.cornerCount > 0) add(item, material, distance);
}

void DrawList::addMesh(const Drawable& by, const Mesh& mesh, const Mat4& toWorld) {
    if (!mesh) return;
    Item item;
    item.by = &by;
    item.place = addPlace(toWorld);
    // A negative determinant means that the matrix mirrors, which reverses the winding of
    // triangles; issue then culls the other side.
    item.mirrored = glm::determinant(glm::mat3(toWorld)) < 0;
    addParts(item, mesh, Vec3(toWorld * Vec4(mesh.bounds().centre(), 1)));
}

void DrawList::addSkinned(const Drawable& by, const Mesh& mesh, std::span<const Mat4> bones) {
    if (!mesh || bones.empty()) return;
    Item item;
    item.by = &by;
    item.place = addPlace(by.object().toWorld());
    item.bones = int(boneRows.size());
    // The first bone decides for the whole mesh, as culling is set once per draw call.
    item.mirrored = glm::determinant(glm::mat3(bones[0])) < 0;
    // Bones beyond mostBones are cut off, since issue binds a range of that size. Three rows are
    // enough, the fourth of such a matrix being 0, 0, 0, 1.
    for (const Mat4& bone : bones.first(std::min(bones.size(), std::size_t(mostBones)))) {
        const Mat4 turned = glm::transpose(bone);
        for (int i = 0; i < 3; ++i) boneRows.push_back(turned[i]);
    }
    addParts(item, mesh, by.object().position());
}

void DrawList::addDecal(const Decal& by, const Mat4& toWorld) {
    static const Mesh box = Mesh::make(shapes::box(Vec3(1)));
    static const Material plain = Material::make("decal");
    Item item;
    item.by = &by;
    item.shape = box.get();
    item.cornerCount = std::uint32_t(box.data().corners.size());
    item.place = addPlace(toWorld);
    // Has to follow addPlace directly: writeValues copies one unbroken run that begins at
    // item.place. The angle goes as its cosine, about 0.34 for 70 degrees.
    rows.push_back({clamp01(by.strength), std::cos(glm::radians(by.fadeAngle)), 0, 0});
    add(item, by.materials[0] ? by.materials[0] : plain, 0, Shader::Kind::decal);
}

std::span<PackedPoint> DrawList::addSquares(const Drawable& by, int count, Vec3 centre) {
    if (count <= 0) return {};
    Item item;
    item.by = &by;
    item.place = addPlace(Mat4(1));
    // Four points and six corners a quad: with 40 points already there, the new quads begin at
    // corner 60. The shape stays null, which marks the item as quads for issue.
    item.firstCorner = std::uint32_t(squares.size() / 4 * 6);
    item.cornerCount = std::uint32_t(count * 6);
    add(item, materialOf(by, 0), distanceTo(centre));
    const std::size_t first = squares.size();
    squares.resize(first + std::size_t(count) * 4);
    // Holds until the next call, whose resize may move the points. The room is there even if add
    // has dropped the item, so the caller can fill it in either case.
    return std::span(squares).subspan(first);
}

// --- Sending

void DrawList::writeValues(const Item& item, Vec4* to) const {
    // Later copies win: the material's values, then the object's own, then the rows of its place.
    // The rows come last because the packed values also begin at slot 0 and would overwrite them.
    if (item.material) {
        const std::vector<Vec4>& packed = item.material->packed();
        std::copy(packed.begin(), packed.end(), to);
        if (!item.by->properties.isEmpty()) item.shader->pack(item.by->properties, to);
    }
    std::copy_n(&rows[std::size_t(item.place)], item.shader->firstValueSlot(), to);
}

namespace {

void fill(GLuint& buffer, GLenum kind, const void* from, std::size_t size, std::size_t room) {
    if (!buffer) glGenBuffers(1, &buffer);
    glBindBuffer(kind, buffer);
    glBufferData(kind, GLsizeiptr(room), nullptr, GL_STREAM_DRAW);
    if (size) glBufferSubData(kind, 0, GLsizeiptr(size), from);
}

/// Where a range of a uniform buffer may begin, in vectors.
std::size_t rangeStep() {
    // Asked once, at the first send, when a context must be current. An alignment of 256 bytes
    // makes 16 vectors.
    static const std::size_t step = [] {
        GLint bytes = 256;
        glGetIntegerv(GL_UNIFORM_BUFFER_OFFSET_ALIGNMENT, &bytes);
        return std::max(std::size_t(bytes) / sizeof(Vec4), std::size_t(1));
    }();
    return step;
}

bool fitTogether(const auto& a, const auto& b) {
    // Materials aren't compared, because each instance brings its own values; only textures have
    // to agree. Quads and skinned meshes stay alone: the former have no shape, and a call binds
    // just one range of bones.
    return a.shader == b.shader && a.shape == b.shape && a.shape &&
           a.firstCorner == b.firstCorner && a.cornerCount == b.cornerCount &&
           a.textures == b.textures && a.mirrored == b.mirrored && a.parts == b.parts &&
           a.bothSides == b.bothSides && a.bones < 0 && b.bones < 0;
}

}  // namespace

void DrawList::send(std::vector<Item>& items) {
    if (items.empty()) return;
    values.clear();
    calls.clear();
    for (std::size_t i = 0; i < items.size();) {
        const Item& first = items[i];
        const auto slots = std::size_t(first.shader->slots());
        // As many instances as fit into one uniform block.
        const std::size_t most = std::size_t(objectVectors) / slots;
        std::size_t end = i + 1;
        while (end < items.size() && end - i < most && fitTogether(first, items[end])) ++end;
        // Rounds up to where a range may begin: with a step of 16, 20 vectors become 32.
        values.resize((values.size() + rangeStep() - 1) / rangeStep() * rangeStep());
        calls.push_back({&first, int(end - i), std::uint32_t(values.size())});
        values.resize(values.size() + slots * (end - i));
        // Taken after the resize, which may have moved the vector.
        Vec4* to = &values[calls.back().values];
        for (; i < end; ++i, to += slots) writeValues(items[i], to);
    }
    // Each draw call binds a range of the whole block's size, also the last one.
    const std::size_t size = values.size() * sizeof(Vec4);
    fill(valueBuffer, GL_UNIFORM_BUFFER, values.data(), size, size + objectVectors * sizeof(Vec4));
    // Bones and quads of all lists go out together with the first list that isn't empty. What is
    // added after that isn't sent until collect clears the flag.
    if (!std::exchange(buffersAreSent, true)) {
        const std::size_t boneSize = boneRows.size() * sizeof(Vec4);
        if (boneSize)
            fill(boneBuffer, GL_UNIFORM_BUFFER, boneRows.data(), boneSize,
                 boneSize + mostBones * 3 * sizeof(Vec4));
        if (!squares.empty()) sendSquares();
    }
    // Software rendering: a depth prepass, so that no hidden pixel is shaded. What moves its points
    // is grass and leaves: many small triangles that hide little. They come last, and only once.
    if (&items == &solid && purpose == Purpose::picture && graphics::isDrawnByProcessor()) {
        glColorMask(GL_FALSE, GL_FALSE, GL_FALSE, GL_FALSE);
        issue(Pass::depth, Which::still);
        glColorMask(GL_TRUE, GL_TRUE, GL_TRUE, GL_TRUE);
        issue(Pass::coloursAtDepth, Which::still);
        issue(Pass::colours, Which::moving);
    } else {
        issue(Pass::colours, Which::all);
    }
    glBindVertexArray(0);
}

void DrawList::sendSquares() {
    if (!squareArray) {
        glGenVertexArrays(1, &squareArray);
        glGenBuffers(1, &squareBuffer);
        glGenBuffers(1, &squareCorners);
    }
    glBindVertexArray(squareArray);
    const std::size_t count = squares.size() / 4;
    // The corners follow the same pattern for each quad (0 1 2 0 2 3, then 4 5 6 4 6 7), so they
    // are written again only when the room runs out. Doubling keeps that rare: 120 quads in a room
    // of 100 make it 200.
    if (count > squareRoom) {
        squareRoom = std::max(count, squareRoom * 2);
        std::vector<std::uint32_t> corners;
        for (std::uint32_t i = 0; i < squareRoom * 4; i += 4)
            for (std::uint32_t corner : {0, 1, 2, 0, 2, 3}) corners.push_back(i + corner);
        // The vertex array remembers this binding, so it has to be bound already.
        glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, squareCorners);
        glBufferData(GL_ELEMENT_ARRAY_BUFFER, GLsizeiptr(corners.size() * 4), corners.data(),
                     GL_STATIC_DRAW);
    }
    const std::size_t size = squares.size() * sizeof squares[0];
    // Leaves squareBuffer bound, which describePackedPoints needs, as attributes refer to the
    // buffer bound at that moment.
    fill(squareBuffer, GL_ARRAY_BUFFER, squares.data(), size, size);
    describePackedPoints();
}

void DrawList::issue(Pass pass, Which which) {
    for (const Call& call : calls)
        if (which == Which::all || call.first->shader->movesPoints == (which == Which::moving))
            issue(call, pass);
}

void DrawList::issue(const Call& call, Pass pass) {
    const Item& item = *call.first;
    const bool isShadow = purpose == Purpose::shadow || pass == Pass::depth;
    const bool isDecal = item.shader->kind == Shader::Kind::decal;
    // Mirroring and being a decal each swap the culled side, so for a mirrored decal they cancel
    // out and back faces are culled.
    item.bothSides ? glDisable(GL_CULL_FACE) : glEnable(GL_CULL_FACE);
    // Back faces of a decal's box, so that it also works with the camera inside it.
    glCullFace(item.mirrored != isDecal ? GL_FRONT : GL_BACK);
    setBlending(isShadow ? Shader::Blend::none : item.shader->blend);
    item.shader->readsDepth && !isDecal ? glEnable(GL_DEPTH_TEST) : glDisable(GL_DEPTH_TEST);
    glDepthMask(isShadow || item.shader->writesDepth);
    // Silhouettes show only where something nearer covers them. After the depth prepass the
    // nearest surface meets its own depth, which GL_LESS would reject.
    glDepthFunc(item.shader->isSeenBehind      ? GL_GREATER
                : pass == Pass::coloursAtDepth ? GL_LEQUAL
                                               : GL_LESS);

    const bool isSkinned = item.bones >= 0;
    // Costs time for each triangle and saves some for each pixel: worth it for few large triangles.
    constexpr int fewCorners = 600;
    // A mesh of 36 corners qualifies with 16 instances (576), but not with 17 (612).
    const bool passes = !isShadow && graphics::isDrawnByProcessor() &&
                        int(item.cornerCount) * call.instances < fewCorners;
    item.shader->use((isSkinned ? Shader::skinned : 0) | (isShadow ? Shader::shadow : 0) |
                         (passes ? Shader::passing : 0) |
                         (screenState().quick && !isShadow ? Shader::quick : 0),
                     isShadow ? item.parts & Shader::holes : item.parts);
    // Plain shadows have no material and need no textures.
    if (item.material) bindTextures(item);

    constexpr GLsizeiptr vector = sizeof(Vec4);
    // Always the whole block, even for a single instance; the extra room that send adds at the
    // buffer's end keeps the last range inside it.
    glBindBufferRange(GL_UNIFORM_BUFFER, objectBlock, valueBuffer, call.values * vector,
                      objectVectors * vector);
    if (isSkinned)
        glBindBufferRange(GL_UNIFORM_BUFFER, boneBlock, boneBuffer, item.bones * vector,
                          mostBones * 3 * vector);
    glBindVertexArray(item.shape ? item.shape->vertexArray() : squareArray);
    // The offset is in bytes, four for each corner: corner 900 begins at 3600.
    glDrawElementsInstanced(GL_TRIANGLES, GLsizei(item.cornerCount), GL_UNSIGNED_INT,
                            reinterpret_cast<const void*>(std::uintptr_t(item.firstCorner) * 4),
                            call.instances);
    ++graphics::drawCalls;
}

void DrawList::bindTextures(const Item& item) {
    for (const Shader::Value& value : item.shader->textures()) {
        // The shader's default gives way to the material's texture and that to the object's own,
        // so the order of the two calls below decides. Entries without a texture change nothing.
        Texture::Data* picture = value.texture.get();
        auto take = [&](const PropertyBlock& block) {
            for (const PropertyBlock::Value& given : block.all())
                if (given.name == value.name && given.texture) picture = given.texture.get();
        };
        take(item.material->properties);
        take(item.by->properties);
        glActiveTexture(GLenum(GL_TEXTURE0 + value.slot));
        glBindTexture(GL_TEXTURE_2D, picture->picture());
    }
}
