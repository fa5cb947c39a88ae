/*
 * Remembers turned bones with their rotations before and after, and unwinds them newest first, so
 * that a bone bent twice gets back to its first pose.
 */
#include "engine/animation/bends.h"

#include <vector>

namespace {

struct Bend {
    Ref<SceneObject> bone;
    Quat pose, bent;
};
std::vector<Bend> all;  // in the order in which they were made

}  // namespace

void bends::add(SceneObject& bone, Quat pose) {
    all.push_back({&bone, pose, bone.localRotation()});
}

void bends::takeBack() {
    for (auto bend = all.rbegin(); bend != all.rend(); ++bend)
        if (bend->bone && bend->bone->localRotation() == bend->bent)
            bend->bone->setLocalRotation(bend->pose);
    all.clear();
}
