/*
 * Draws bands of quads along points: given lines, the way an object has come, and lightning whose
 * path keeps changing. Trails and bolts update their places in onLateFrame; draw then builds the
 * finished points and hands them to drawBand, which writes the corners straight into the draw
 * list. The points of the line at work lie in one shared list that scratch() empties on each call,
 * so a span from inPlace must be used up before the next such call.
 */
#include "engine/render/line_renderer.h"

#include "engine/core/clock.h"
#include "engine/core/random.h"
#include "engine/physics/physics.h"
#include "engine/render/draw_list.h"

RECORD(Band, FIELDS(width, widthAlong, startColour, endColour, flat, textureLength))
COMPONENT(LineRenderer, Drawable, FIELDS(points, band, inWorld, closed))
COMPONENT(TrailRenderer, Drawable, FIELDS(band, time, minDistance, emitting))
COMPONENT(LightningBolt, Drawable,
          FIELDS(start, end, startPlace, endPlace, band, stray, rate, forks))

namespace {

/// A quad between each two points; neighbours share their corners.
void drawBand(DrawList& to, const Drawable& by, const Band& band, std::span<const Vec3> points) {
    if (points.size() < 2) return;
    const Vec3 centre = (points.front() + points.back()) * 0.5f;
    const std::span<PackedPoint> corners = to.addSquares(by, int(points.size()) - 1, centre);

    // The whole length must be known first: colour, width and texture go by the part of it already
    // covered, not by the point's index.
    float length = 0;
    for (std::size_t i = 1; i < points.size(); ++i) length += distance(points[i - 1], points[i]);
    float way = 0;
    Vec3 side = axis::right;
    for (std::size_t i = 0; i < points.size(); ++i) {
        const Vec3 before = points[i > 0 ? i - 1 : i],
                   after = points[std::min(i + 1, points.size() - 1)];
        if (i > 0) way += distance(before, points[i]);
        const float part = length > 0 ? way / length : 0;
        const Vec3 facing = band.flat ? axis::up : to.towardsEye(points[i]);
        const Vec3 across = unit(glm::cross(after - before, facing));
        // If the line runs along the facing direction or the neighbours coincide, the cross
        // product has no length. The side of the point before is then kept, so that the band
        // doesn't collapse.
        if (glm::length(across) > 0) side = across;

        const float shape = band.widthAlong.empty() ? 1 : band.widthAlong(part);
        const Vec3 half = side * (band.width * shape * 0.5f);
        // With a textureLength of 2, a point 6 units along gets u = 3.
        const float u = band.textureLength > 0 ? way / band.textureLength : part;
        PackedPoint left{points[i] + half, facing, {u, 1}, {}};
        PackedPoint right{points[i] - half, facing, {u, 0}, {}};
        packColour(blend(band.startColour, band.endColour, part), left.colour);
        std::copy_n(left.colour, 4, right.colour);
        // Lower right, lower left, upper left, upper right of the square that begins here.
        if (i + 1 < points.size()) {
            // Each point begins one square and ends the one before. With 3 points, point 0 fills
            // corners 0 and 1, point 1 fills 4, 5, 2 and 3, and point 2 fills 6 and 7.
            corners[i * 4] = right;
            corners[i * 4 + 1] = left;
        }
        if (i > 0) {
            corners[i * 4 - 2] = left;
            corners[i * 4 - 1] = right;
        }
    }
}

Bounds around(std::span<const Vec3> points, float width) {
    if (points.empty()) return {};
    Bounds box{points[0], points[0]};
    for (Vec3 point : points) box.include(point);
    // The band reaches half its width to each side, so a margin of the full width has room for a
    // widthAlong of up to 2.
    return {box.min - width, box.max + width};
}

/// Shared scratch memory for the points of the line at work.
std::vector<Vec3>& scratch() {
    static std::vector<Vec3> points;
    points.clear();
    return points;
}

/// Fast objects leave few points: adds some on a smooth curve where the trail turns.
void roundCorners(std::vector<Vec3>& points) {
    constexpr float degreesEach = 8;
    constexpr int mostPieces = 8;
    static std::vector<Vec3> corners;
    // The points are rewritten in place, so the old ones are copied first. There must be at least
    // one, or `last` would wrap around.
    corners.assign(points.begin(), points.end());
    const std::size_t last = corners.size() - 1;
    points.resize(1);
    for (std::size_t i = 0; i < last; ++i) {
        const Vec3 from = corners[i], next = corners[i + 1], straight = next - from;
        const Vec3 before = i > 0 ? next - corners[i - 1] : straight;
        const Vec3 after = i + 1 < last ? corners[i + 2] - from : straight;
        const float turn = angleBetween(before, straight) + angleBetween(straight, after);
        // Where the two angles add up to 45 degrees, 1 + int(45 / 8) gives 6 pieces, so 5 points
        // are added. A straight stretch stays one piece.
        const int pieces = std::min(1 + int(turn / degreesEach), mostPieces);
        const Vec3 setOff = unit(before) * glm::length(straight),
                   arrival = unit(after) * glm::length(straight);
        for (int piece = 1; piece < pieces; ++piece) {
            const float t = float(piece) / float(pieces), left = 1 - t;
            // A cubic Hermite curve. Its directions at both ends come from the neighbouring
            // points, so adjoining stretches meet without a kink.
            points.push_back(from + straight * (t * t * (3 - 2 * t)) + setOff * (t * left * left) -
                             arrival * (t * t * left));
        }
        points.push_back(next);
    }
}

}  // namespace

std::span<const Vec3> LineRenderer::inPlace() const {
    std::vector<Vec3>& placed = scratch();
    for (Vec3 point : points) placed.push_back(inWorld ? point : object().pointToWorld(point));
    // Two points aren't closed, since the band would only run back over itself.
    if (closed && placed.size() > 2) placed.push_back(placed.front());
    return placed;
}

Bounds LineRenderer::bounds() const { return around(inPlace(), band.width); }
void LineRenderer::draw(DrawList& to) const { drawBand(to, *this, band, inPlace()); }

// --- Trails

static constexpr float samePlace = 1e-4f;

void TrailRenderer::clear() { way.clear(); }

void TrailRenderer::onLateFrame() {
    const float passed = Clock::frameTime();
    for (Point& point : way) point.age += passed;
    while (!way.empty() && way.back().age >= time) way.pop_back();
    const Vec3 here = physics::drawnPose(object()).position;
    // Even with a minDistance of 0, an object at rest adds no points.
    const float farEnough = std::max(minDistance, samePlace);
    if (emitting && (way.empty() || distance(way.front().place, here) >= farEnough))
        way.insert(way.begin(), {here, 0});
}

std::span<const Vec3> TrailRenderer::inPlace() const {
    std::vector<Vec3>& placed = scratch();
    // The band begins at the object itself, not at the last recorded point. Once emitting stops,
    // it no longer follows and just ages away.
    if (emitting && !way.empty()) placed.push_back(object().position());
    for (const Point& point : way)
        if (placed.empty() || distance(placed.back(), point.place) > samePlace)
            placed.push_back(point.place);
    if (placed.size() > 2) roundCorners(placed);
    return placed;
}

Bounds TrailRenderer::bounds() const { return around(inPlace(), band.width); }
void TrailRenderer::draw(DrawList& to) const { drawBand(to, *this, band, inPlace()); }

// --- Lightning

void LightningBolt::onLateFrame() {
    if (start) startPlace = physics::drawnPose(*start).position;
    if (end) endPlace = physics::drawnPose(*end).position;
    // At a rate of 15 and 60 frames a second, age grows by 0.25 a frame, so its whole part changes
    // every fourth frame.
    age += Clock::frameTime() * rate;
}

Bounds LightningBolt::bounds() const {
    const std::array<Vec3, 2> ends{startPlace, endPlace};
    return around(ends, band.width + distance(startPlace, endPlace) * stray * 3);
}

namespace {

/// Midpoint displacement: moves the middle aside, then does the same with both halves.
void strayBetween(std::vector<Vec3>& points, Vec3 from, Vec3 to, float stray, Random& random) {
    constexpr float shortest = 0.18f;
    const float length = distance(from, to);
    if (length > shortest) {
        const Vec3 middle = (from + to) * 0.5f + random.insideSphere() * length * stray;
        strayBetween(points, from, middle, stray, random);
        strayBetween(points, middle, to, stray, random);
    } else {
        // Only the far end is added, so the caller must put the first point into the list. Halving
        // in order keeps the points in order.
        points.push_back(to);
    }
}

}  // namespace

void LightningBolt::draw(DrawList& to) const {
    if (distance(startPlace, endPlace) < samePlace) return;
    // The seed holds the whole part of age, so each draw until the next path gives the same bolt.
    // Bolt 2 at path 7 has the seed 7002.
    Random random(std::uint64_t(age) * 1000 + std::uint64_t(number));
    std::vector<Vec3>& points = scratch();
    points.push_back(startPlace);
    strayBetween(points, startPlace, endPlace, stray * 2, random);
    drawBand(to, *this, band, points);

    Band thin = band;
    thin.width *= 0.5f;
    thin.endColour = thin.endColour.withAlpha(0);
    const Vec3 way = endPlace - startPlace;
    for (int i = 0; i < forks; ++i) {
        const Vec3 from = points[std::size_t(random.range(0, int(points.size())))];
        static std::vector<Vec3> fork;
        // Forks need a list of their own: scratch() would empty the main path, from which the next
        // fork still picks its start.
        fork.assign(1, from);
        strayBetween(fork, from,
                     from + way * 0.25f + random.insideSphere() * glm::length(way) * 0.2f,
                     stray * 2, random);
        drawBand(to, *this, thin, fork);
    }
}
