/*
 * Replaces the object's children with randomly placed and sized stars. The generator is made anew
 * from the seed at each call.
 */
#include "game/effects/props/starfield.h"

COMPONENT(Starfield, Component,
          FIELDS(seed, maxStars, prefabStar, bounds, minScale, maxScale) CALLS(Generate))

void Starfield::Generate() {
    // Runs backwards, since destroying a child must not shift those still to be visited.
    for (int i = object().children().size() - 1; i >= 0; --i)
        if (SceneObject* star = object().child(i)) star->destroyNow();
    Random random{std::uint64_t(seed)};
    for (int i = 0; i < maxStars; ++i) {
        Vec3 place{0};
        for (int side = 0; side < 3; ++side) place[side] = random.range(-1.0f, 1.0f);
        // With bounds of 10 a star lies at most 5 from the centre on each axis.
        const Ref<SceneObject> star =
            spawn(prefabStar, object().position() + bounds * place * 0.5f, noTurn, &object());
        const float size = glm::mix(minScale, maxScale, random.value());
        if (!star) return;
        star->setLocalScale(Vec3(size));
        star->setLayer(object().layer());
    }
}
