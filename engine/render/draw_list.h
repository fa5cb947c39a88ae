#pragma once
#include <span>
#include <vector>

#include "engine/render/decal.h"
#include "engine/render/resources.h"
#include "engine/render/shader.h"
#include "engine/render/view.h"

/// Everything that one camera or the sun's shadow map has to draw. Drawables add their triangles;
/// the list sorts them and draws all that share mesh, shader and textures as instances of one draw
/// call. It is reused from frame to frame, so that after some frames it allocates nothing.
class DrawList {
public:
    enum class Purpose { picture, shadow };

    /// Replaces the list's content by what lies in the frustum.
    void collect(Purpose purpose, const Frustum& frustum, LayerMask layers,
                 const shaderText::View& view);

    // --- For drawables
    Vec3 eyePlace() const { return eye; }
    /// Towards the eye from a place, of length 1.
    Vec3 towardsEye(Vec3 place) const;
    void addMesh(const Drawable& by, const Mesh& mesh, const Mat4& toWorld);
    /// One matrix for each of the mesh's bones, from the mesh's space to the world.
    void addSkinned(const Drawable& by, const Mesh& mesh, std::span<const Mat4> bones);
    /// Quads in world space, four points each: lower right, lower left, upper left, upper
    /// right. The caller fills them in at once.
    std::span<PackedPoint> addSquares(const Drawable& by, int count, Vec3 centre);
    /// A box that paints what lies in it.
    void addDecal(const Decal& by, const Mat4& toWorld);

    // --- For the renderer
    /// First what takes decals, then these, then whoever may stand in them.
    void drawSolid() { send(solid); }
    /// For shadows: only what has rested for a while stays among the solid things. The number is
    /// another one when they aren't the same as before. What moves is drawn for each picture,
    /// so only as far as it is in `reaching`, from where shadows fall into view.
    std::uint64_t takeOutMoving(const Frustum& reaching);
    void drawMoving() { send(moving); }
    bool hasDecals() const { return !decals.empty(); }
    void drawDecals() { send(decals); }
    void drawFigures() {
        send(figures);
        send(silhouettes);
        send(outlined);
    }
    void drawTransparent() { send(transparent); }
    int objectCount() const { return objects; }
    int triangleCount() const { return triangles; }
    /// Of everything solid in the list.
    const Bounds& solidBounds() const { return around; }

private:
    struct Item {
        int order = 0;
        std::uint64_t key = 0;
        const Drawable* by = nullptr;
        Material::Data* material = nullptr;
        const Shader* shader = nullptr;
        Mesh::Shape* shape = nullptr;  // none: quads
        std::uint64_t textures = 0;
        std::uint32_t firstCorner = 0, cornerCount = 0;
        int place = -1;  // index in `rows`
        int bones = -1;  // index in `boneRows`
        bool mirrored = false;
        int parts = 0;  // see Shader::partsFor
        bool bothSides = false;
    };
    struct Call {
        const Item* first;
        int instances;
        std::uint32_t values;  // where its vectors begin in the buffer
    };

    void add(Item item, const Material& material, float distance,
             Shader::Kind kind = Shader::Kind::surface);
    void addParts(Item item, const Mesh& mesh, Vec3 centre);
    void addPieces(Item item, const std::vector<MeshPiece>& pieces, const Material& material,
                   float distance);
    int partsOf(const Item& item) const;
    std::vector<Item>& listFor(const Item& item, bool hasSilhouette);
    int addPlace(const Mat4& toWorld);
    float distanceTo(Vec3 place) const;
    void send(std::vector<Item>& items);
    void writeValues(const Item& item, Vec4* to) const;
    enum class Pass { colours, depth, coloursAtDepth };
    enum class Which { all, still, moving };  // by Shader::movesPoints
    void issue(Pass pass, Which which);
    void issue(const Call& call, Pass pass);
    void bindTextures(const Item& item);
    void sendSquares();

    Purpose purpose = Purpose::picture;
    Frustum seen;
    Vec3 eye{0}, forward{0};
    bool isParallel = false;
    int objects = 0, triangles = 0;
    Bounds around;
    std::vector<Item> solid, decals, figures, silhouettes, outlined, transparent, moving;
    std::vector<Vec4> rows, boneRows, values;
    std::vector<PackedPoint> squares;
    std::vector<Call> calls;
    bool buffersAreSent = false;

    GLuint valueBuffer = 0, boneBuffer = 0, squareBuffer = 0, squareCorners = 0, squareArray = 0;
    std::size_t squareRoom = 0;
};
