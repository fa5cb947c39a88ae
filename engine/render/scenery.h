#pragma once
#include <algorithm>
#include <vector>

#include "engine/render/camera.h"
#include "engine/render/canvas_drawing.h"
#include "engine/render/drawable.h"
#include "engine/render/landscape.h"
#include "engine/render/light.h"
#include "engine/render/particle_system.h"
#include "engine/render/screen_effects.h"

/// All active components that the renderer works with. They register themselves, also without a
/// Renderer.
class Scenery {
public:
    std::vector<Drawable*> drawables;  // unordered
    std::vector<Camera*> cameras;
    std::vector<Light*> lights;
    std::vector<WindZone*> winds;
    std::vector<ParticleForceField*> forceFields;
    std::vector<ScreenEffect*> effects;  // in the order of their joining
    std::vector<CanvasPainter*> painters;

    void add(Drawable& one) {
        one.placeInScenery = drawables.size();
        drawables.push_back(&one);
    }
    void remove(Drawable& one) {
        drawables.back()->placeInScenery = one.placeInScenery;
        drawables[one.placeInScenery] = drawables.back();
        drawables.pop_back();
    }
};

Scenery& scenery();

/// Insertion sort: stable and, unlike std::stable_sort, without allocations. For short lists that
/// are nearly sorted.
template <class List, class Before>
void sortFew(List& list, Before before) {
    for (auto next = list.begin(); next != list.end(); ++next)
        std::rotate(std::upper_bound(list.begin(), next, *next, before), next, next + 1);
}
