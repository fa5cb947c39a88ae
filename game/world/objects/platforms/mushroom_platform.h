#pragma once
#include "game/actors/damageable.h"

/// A mushroom with a cap to stand on. All mushrooms stand tall or short in two groups; a blow on any
/// of them lets the groups change places.
class MushroomPlatform : public Damageable {
public:
    // Set by the scene.
    Ref<SceneObject> platform, stem;        // children: the cap and what it stands on
    float speed = 4;                        // share of the way a second
    float minHeight = 0.3f, maxHeight = 1;  // scale of the stem, which is four units high
    bool group = false;                     // one of the two

    bool up = false;

    static void FlipMushrooms();
    void GrowUp() { up = true; }
    void DropDown() { up = false; }
    bool ReceiveDamage(const Hit& hit) override;

    void onStart() override;
    void onStep() override;
    void onDestroy() override;

private:
    bool isSomebodyBelow(float height) const;
    Vec3 capPlace(float height) const;
    void stand(bool atOnce);

    static inline std::vector<Ref<MushroomPlatform>> mushroomList;
    static inline bool currentType = false;  // the group that stands tall
    float yScale = 1;
};
