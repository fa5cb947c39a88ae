/*
 * Turns a decal's size into one box matrix, for culling and for drawing.
 */
#include "engine/render/decal.h"

#include "engine/render/draw_list.h"

COMPONENT(Decal, Drawable, FIELDS(size, strength, fadeAngle))

namespace {

// A size of zero becomes 0.001, so it can't flatten the box.
Mat4 boxOf(const Decal& decal) {
    return decal.object().toWorld() * glm::scale(Mat4(1), glm::max(glm::abs(decal.size), 1e-3f));
}

}  // namespace

Bounds Decal::bounds() const {
    const Mat4 box = boxOf(*this);
    // The summed absolute axes span the turned box.
    const Vec3 half =
        (glm::abs(Vec3(box[0])) + glm::abs(Vec3(box[1])) + glm::abs(Vec3(box[2]))) * 0.5f;
    return {Vec3(box[3]) - half, Vec3(box[3]) + half};
}

void Decal::draw(DrawList& to) const { to.addDecal(*this, boxOf(*this)); }
