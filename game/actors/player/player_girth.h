#pragma once
#include "engine/engine.h"

class Body;
class PlayerGlobal;
class SphereCollider;

/// What has room between things that stand close together. Whoever can be pushed isn't in the way.
namespace girth {
inline constexpr float players = 0.39f;  // a little less than it is: he sinks into what he leans on
inline constexpr float slim = 0.25f;

bool fits(Vec3 feet, float girth);
/// Nor does an enemy stand there, who may be too heavy to be pushed.
bool fitsBesideFoes(Vec3 feet, float girth);
/// On his feet, so far; at most 3.
bool getsAway(Vec3 feet, float girth, float far = 1.4f, decltype(fits)* hasRoom = fits);
/// The player can't walk out, but a roll may have brought him in.
bool isTight(Vec3 feet);
}  // namespace girth

/// How much room the player takes up: half of it on a ladder, and less in a tight corner, as a roll brings him
/// through gaps through which he can't walk. Who walks there in vain is slim until he has got away; where an
/// enemy holds him there, he is the heavier one.
class PlayerGirth : public Component {
public:
    void onStart() override;
    void onStep() override;

    /// He has walked in vain, and hasn't got away from there yet.
    bool isHeldUp() const { return isStopped; }

private:
    enum class Size { whole, slim, climbing };

    bool walksInVain();
    void take(Size wanted);
    void makeHeavy(bool heavy);

    struct Sphere {
        Ref<SphereCollider> collider;
        float radius = 0;  // when he is whole, as the centre
        Vec3 centre{0};
    };
    std::vector<Sphere> spheres;
    Ref<PlayerGlobal> player;
    Ref<Body> body;
    Size size = Size::whole;
    bool isHeavy = false, isStopped = false;
    Vec3 stoodAt{0};
    float inVain = 0;  // seconds
};
