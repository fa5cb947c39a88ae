/*
 * Frees a player who keeps walking without getting on. When walksInVain() says so, a search over a
 * grid of small steps finds out whether a slimmer body would get through or whether foes hem him
 * in. He is made slim for the first and heavy for the second. Either state ends once he has room
 * to leave at his usual girth or has got away from the spot.
 */
#include "game/actors/player/tight_corner.h"

#include <bitset>
#include <queue>

#include "engine/physics/body.h"
#include "engine/physics/physics.h"
#include "game/actors/player_global.h"
#include "game/input_camera/buttons.h"

COMPONENT(TightCorner, Component)

namespace girth {

bool fits(Vec3 feet, float girth) {
    constexpr float knees = 0.5f;  // above kerbs
    static const LayerMask solid = layers::meeting(layers::find("Player"));
    const auto isInTheWay = [](const physics::Hit& hit) {
        const Body* body = hit.collider->body();
        return !body || body->isKinematic;
    };
    std::array<physics::Hit, 16> hits;
    const std::size_t count = physics::sphereOverlap(feet + axis::up * knees, girth, hits, solid,
                                                     physics::Triggers::ignore);
    return std::none_of(hits.begin(), hits.begin() + std::ptrdiff_t(count), isInTheWay);
}

bool fitsBesideFoes(Vec3 feet, float girth) {
    constexpr float shoulders = 1.2f;  // the large ones are round, and slim at his knees
    static const LayerMask foes = LayerMask::of({"Enemy"});
    // One hit is enough for a no, so there is room for just one.
    std::array<physics::Hit, 1> hit;
    return fits(feet, girth) && !physics::sphereOverlap(feet + axis::up * shoulders, girth, hit,
                                                        foes, physics::Triggers::ignore);
}

/// Tries all ways that lead on from there in small steps, the farthest places first.
bool getsAway(Vec3 feet, float girth, float far, decltype(fits)* hasRoom) {
    constexpr float step = 0.1f;
    constexpr int most = 30, width = 2 * most + 3;  // steps
    // The default of 1.4 makes 14 steps, and a place counts as away from 14 * 14 = 196 on: 10
    // steps along both axes give 200 and will do.
    const int away = std::min(int(far / step), most);
    struct Place {
        int x, z;
        int far2() const { return x * x + z * z; }
        bool operator<(const Place& other) const { return far2() < other.far2(); }
    };
    std::bitset<std::size_t(width * width)> seen;
    std::priority_queue<Place> next;
    // The start isn't tested, since he stands there already and may be wedged in; only the places
    // around it must have room.
    next.push({0, 0});
    while (!next.empty()) {
        const Place at = next.top();
        next.pop();
        if (at.far2() >= away * away) return true;
        for (int x = at.x - 1; x <= at.x + 1; ++x)
            for (int z = at.z - 1; z <= at.z + 1; ++z) {
                const auto index = std::size_t((x + most + 1) * width + z + most + 1);
                if (seen[index]) continue;
                // Marked before the test, so that a place without room isn't tested again from
                // each neighbour.
                seen[index] = true;
                if (hasRoom(feet + Vec3(float(x), 0, float(z)) * step, girth)) next.push({x, z});
            }
    }
    return false;
}

bool isTight(Vec3 feet) {
    constexpr float beyond = 3;
    // Slim he must get as far as 3, not just 1.4, so that he isn't squeezed into another dead end.
    return !getsAway(feet, players) && getsAway(feet, slim, beyond);
}

}  // namespace girth

namespace {

bool isHemmedIn(Vec3 feet) {
    constexpr float past = 1.4f;
    return !girth::getsAway(feet, girth::players, past, girth::fitsBesideFoes);
}

}  // namespace

void TightCorner::onStart() { need(*this, player, body); }

void TightCorner::onStep() {
    constexpr float gone = 2;
    const Vec3 feet = object().position();
    if (player->IsOnLadder()) {  // there he is smaller, and whole again when he lets go
        isSlim = false;
        if (isHeavy) makeHeavy(false);
        return;
    }
    // stoodAt stands still while he is slim or heavy, as only walksInVain() moves it; this is the
    // distance from where he got stuck.
    const bool isGone = distance(feet, stoodAt) > gone;
    if (isSlim) {
        if (isGone || girth::getsAway(feet, girth::players)) makeSlim(false);
    } else if (isHeavy) {
        if (isGone || !isHemmedIn(feet)) makeHeavy(false);
    } else if (walksInVain()) {
        // Asked first, because isHemmedIn() is also true between walls alone.
        if (girth::isTight(feet))
            makeSlim(true);
        else if (isHemmedIn(feet))
            makeHeavy(true);
    }
}

/// True once in a while.
bool TightCorner::walksInVain() {
    constexpr float hardly = 0.7f, patience = 0.5f, meant = 0.5f;
    const Vec3 feet = object().position();
    if (distance(feet, stoodAt) > hardly) stoodAt = feet, inVain = 0;
    // A rest stops the clock without setting it back: two pushes of 0.3 seconds on the same spot
    // add up to more than the 0.5 needed.
    if (player->InputPaused() || length(Buttons::LocalAxis3()) < meant) return false;
    inVain += Clock::stepTime;
    if (inVain < patience) return false;
    inVain = 0;
    return true;
}

void TightCorner::makeSlim(bool slim) {
    constexpr float whole = 0.4f;
    isSlim = slim;
    // Gives -0.15 or +0.15, added to what the colliders have. The calls must therefore alternate;
    // slim twice in a row would shrink him twice.
    const float change = slim ? girth::slim - whole : whole - girth::slim;
    for (SphereCollider* part : object().getAll<SphereCollider>()) {
        part->radius += change;
        part->centre.y += change;  // his feet stay on the ground
    }
}

void TightCorner::makeHeavy(bool heavy) {
    constexpr float usual = 1, likeAGiant = 60;
    isHeavy = heavy;
    body->mass = heavy ? likeAGiant : usual;
}
