/*
 * Changes the player's spheres and mass so that he can get out of places too narrow to walk in.
 * The functions in girth search the floor around a point for a way out, and onStep acts on the
 * answers. When he pushes the stick without getting on, he becomes slim if that opens a way, or
 * heavy if an enemy still shuts him in. Both are undone when he has got away, and a ladder
 * overrides them with a size of its own. The place last remembered in stoodAt is what his progress
 * is measured from.
 */
#include "game/actors/player/player_girth.h"

#include <bitset>
#include <queue>

#include "engine/physics/body.h"
#include "engine/physics/physics.h"
#include "game/actors/player_global.h"
#include "game/input_camera/buttons.h"

COMPONENT(PlayerGirth, Component)

namespace girth {

bool fits(Vec3 feet, float girth) {
    constexpr float knees = 0.5f;  // above kerbs
    static const LayerMask solid = layers::meeting(layers::find("Player"));
    const auto isInTheWay = [](const physics::Hit& hit) {
        constexpr float tooHeavy = 1000;  // a ram
        const Body* body = hit.collider->body();
        // Something without a body, a kinematic body or one above a mass of 1000 blocks the way;
        // lighter ones can be pushed aside.
        return !body || body->isKinematic || body->mass > tooHeavy;
    };
    std::array<physics::Hit, 16> hits;
    const std::size_t count = physics::sphereOverlap(feet + axis::up * knees, girth, hits, solid,
                                                     physics::Triggers::ignore);
    return std::none_of(hits.begin(), hits.begin() + std::ptrdiff_t(count), isInTheWay);
}

bool fitsBesideFoes(Vec3 feet, float girth) {
    constexpr float shoulders = 1.2f;  // the large ones are round, and slim at his knees
    static const LayerMask foes = LayerMask::of({"Enemy"});
    std::array<physics::Hit, 1> hit;
    return fits(feet, girth) && !physics::sphereOverlap(feet + axis::up * shoulders, girth, hit,
                                                        foes, physics::Triggers::ignore);
}

/// Tries all ways that lead on from there in small steps, the farthest places first.
bool getsAway(Vec3 feet, float girth, float far, decltype(fits)* hasRoom) {
    constexpr float step = 0.1f;
    constexpr int most = 30, width = 2 * most + 3;  // steps
    // A distance of 3 makes 30 steps of 0.1, which is also the limit that the table of seen places
    // is laid out for.
    const int away = std::min(int(far / step), most);
    struct Place {
        int x, z;
        int far2() const { return x * x + z * z; }
        // The queue hands out its greatest element, so comparing distances brings the farthest
        // place first and an open way is soon found.
        bool operator<(const Place& other) const { return far2() < other.far2(); }
    };
    std::bitset<std::size_t(width * width)> seen;
    std::priority_queue<Place> next;
    // The start isn't asked for room, because he stands there already.
    next.push({0, 0});
    while (!next.empty()) {
        const Place at = next.top();
        next.pop();
        // At 30 steps the place (18, 24) is far enough, as 324 + 576 = 900.
        if (at.far2() >= away * away) return true;
        for (int x = at.x - 1; x <= at.x + 1; ++x)
            for (int z = at.z - 1; z <= at.z + 1; ++z) {
                // Shifts both coordinates by 31 to make them positive: (0, 0) becomes 31 * 63 + 31
                // = 1984. A place 30 steps out ends the search before its neighbours are looked
                // at, so the index stays inside the table.
                const int index = (x + most + 1) * width + z + most + 1;
                if (seen[std::size_t(index)]) continue;
                // Marked before the room is tested, so that a blocked place isn't tested again
                // from its other neighbours.
                seen[std::size_t(index)] = true;
                if (hasRoom(feet + Vec3(float(x), 0, float(z)) * step, girth)) next.push({x, z});
            }
    }
    return false;
}

bool isTight(Vec3 feet) {
    constexpr float beyond = 3;
    // Both are needed: too narrow for his usual girth within 1.4, yet open for a slim one as far
    // as 3. A place closed to both isn't tight in this sense.
    return !getsAway(feet, players) && getsAway(feet, slim, beyond);
}

}  // namespace girth

namespace {

bool isHemmedIn(Vec3 feet, float girth) {
    constexpr float past = 1.4f;
    return !girth::getsAway(feet, girth, past, girth::fitsBesideFoes);
}

}  // namespace

void PlayerGirth::onStart() {
    need(*this, player, body);
    for (SphereCollider* one : object().getAll<SphereCollider>())
        spheres.push_back({one, one->radius, one->centre});
}

void PlayerGirth::onStep() {
    constexpr float gone = 2;
    const Vec3 feet = object().position();
    if (player->IsOnLadder()) {
        take(Size::climbing);
        if (isHeavy) makeHeavy(false);
        return;
    }
    const bool isGone = distance(feet, stoodAt) > gone;
    // The search is costly and is made here just while he is slim and still near; in the other
    // cases he may have his whole size without asking.
    const bool hasRoom = size != Size::slim || isGone || girth::getsAway(feet, girth::players);
    if (hasRoom) take(Size::whole);
    // Whom an enemy presses far into a wall is in a tight corner, too: being slim isn't enough.
    const float ownGirth = hasRoom ? girth::players : girth::slim;
    if (isHeavy) {
        // While he is heavy, walksInVain isn't called and stoodAt stays put, so being more than 2
        // units from it frees him even among enemies.
        if (isGone || !isHemmedIn(feet, ownGirth)) makeHeavy(false);
    } else if (walksInVain()) {
        if (hasRoom && girth::isTight(feet))
            take(Size::slim);
        else if (isHemmedIn(feet, ownGirth))
            makeHeavy(true);
    }
}

/// True once in a while.
bool PlayerGirth::walksInVain() {
    constexpr float hardly = 0.7f, patience = 0.5f, meant = 0.5f;
    const Vec3 feet = object().position();
    if (distance(feet, stoodAt) > hardly) stoodAt = feet, inVain = 0, isStopped = false;
    // A pause or a released stick doesn't count as walking, but the time gathered so far is kept.
    if (player->InputPaused() || length(Buttons::LocalAxis3()) < meant) return false;
    inVain += Clock::stepTime;
    if (inVain < patience) return false;
    // Starts the next half second, so onStep tries again if the first remedy didn't help.
    // isStopped stays set until he has moved more than 0.7.
    inVain = 0;
    return isStopped = true;
}

void PlayerGirth::take(Size wanted) {
    if (std::exchange(size, wanted) == wanted) return;
    for (const auto& [collider, radius, centre] : spheres) {
        if (!collider) continue;
        // Begins from the stored whole size each time, so that changes don't add up. With a radius
        // and a centre height of 0.4, slim gives 0.25 for both, and the lowest point stays at 0.
        collider->radius = radius;
        collider->centre = centre;
        if (size == Size::slim) {
            collider->radius = girth::slim;
            collider->centre.y -= radius - girth::slim;  // his feet stay on the ground
        } else if (size == Size::climbing) {
            collider->radius = radius / 2;
            collider->centre = {0, centre.y / 2, 0};
        }
    }
}

void PlayerGirth::makeHeavy(bool heavy) {
    constexpr float usual = 1, likeAGiant = 60;
    isHeavy = heavy;
    body->mass = heavy ? likeAGiant : usual;
}
