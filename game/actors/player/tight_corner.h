#pragma once
#include "engine/engine.h"

class PlayerGlobal;

/// What has room between things that stand close together. Whoever can be pushed isn't in the way.
namespace girth {
inline constexpr float players = 0.39f;  // a little less than it is: he sinks into what he leans on
inline constexpr float slim = 0.25f;

bool fits(Vec3 feet, float girth);
/// On his feet, so far; at most 3.
bool getsAway(Vec3 feet, float girth, float far = 1.4f);
/// The player can't walk out, but a roll may have brought him in.
bool isTight(Vec3 feet);
}  // namespace girth

/// Lets the player out of a tight corner: a roll brings him through gaps through which he can't walk. Who
/// walks there in vain is slim until he has got away.
class TightCorner : public Component {
public:
    void onStart() override;
    void onStep() override;

private:
    bool walksInVain();
    void makeSlim(bool slim);

    Ref<PlayerGlobal> player;
    bool isSlim = false;
    Vec3 stoodAt{0};
    float inVain = 0;  // seconds
};
