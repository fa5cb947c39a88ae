#pragma once
#include <array>

#include "engine/physics/physics.h"
#include "game/actors/damageable.h"

/// All that a sphere or a box hurts, also on its way somewhere: each target once, by its nearest
/// collider.
/// Takes no memory, and whoever is hit may strike back from within the loop.
///
///     for (const Strike::Target& one : Strike(place, radius)) one->ReceiveDamage(…);
class Strike {
public:
    struct Target {
        Ref<Damageable> struck;
        physics::Hit hit;
        Damageable* operator->() const { return struck.get(); }
    };

    explicit Strike(Vec3 from, float radius, Vec3 way = axis::up, float length = 0,
                    LayerMask mask = LayerMask::all());
    Strike(Vec3 centre, Vec3 size, Quat rotation, Vec3 way, float length, LayerMask mask);

    bool isEmpty() const { return count == 0; }

    /// Skips who is gone by then.
    class Iterator {
    public:
        Iterator(const Target* at, const Target* end) : at(at), end(end) { skipGone(); }
        const Target& operator*() const { return *at; }
        Iterator& operator++() {
            ++at;
            skipGone();
            return *this;
        }
        bool operator==(const Iterator& other) const { return at == other.at; }

    private:
        void skipGone() {
            while (at != end && !at->struck) ++at;
        }
        const Target* at;
        const Target* end;
    };
    Iterator begin() const { return {targets.data(), targets.data() + count}; }
    Iterator end() const { return {targets.data() + count, targets.data() + count}; }

private:
    void add(std::span<const physics::Hit> hits);
    std::array<Target, 64> targets;
    std::size_t count = 0;
};

/// A foe's blow: hurts the player alone, where the blade is and as far as the striker moves in a step.
void strikePlayer(const SceneObject& striker, Vec3 blade, float radius);
