/*
 * Loads the animators and timelines in the asset folders and checks that the bones they move
 * exist. A bone may belong to the figure or, failing that, to some template; whatever goes wrong
 * while loading shows up in the world's log, which must hold no errors at the end.
 */
#include <gtest/gtest.h>

#include <filesystem>

#include "engine/animation/animated_field.h"
#include "engine/animation/animation.h"
#include "engine/animation/animator_data.h"
#include "engine/animation/timeline_data.h"
#include "engine/core/assets.h"
#include "tests/support/test_world.h"

namespace {

std::vector<std::string> filesIn(const char* folder) {
    std::vector<std::string> names;
    for (const auto& file : std::filesystem::directory_iterator(folder))
        names.push_back(file.path().stem());
    return names;
}

/// Doors and the like have parts of their own, in their templates. Of a path the last name counts.
bool isPartOfATemplate(const std::string& bone) {
    // Without a slash rfind gives npos, and npos + 1 is 0, so the whole name is kept; "arm/hand"
    // gives "hand". The text must match the templates' spacing, with one blank after the colon.
    const std::string part = "\"name\": \"" + bone.substr(bone.rfind('/') + 1) + '"';
    for (const auto& file : std::filesystem::recursive_directory_iterator("assets/templates"))
        if (file.is_regular_file() &&
            assets::read(file.path()).value_or("").find(part) != std::string::npos)
            return true;
    return false;
}

}  // namespace

TEST(AnimationAssets, AreWhole) {
    TestWorld world;
    world.add<Animation>();
    SceneObject& figure = *templates::find("figure");
    for (const std::string& name : filesIn("assets/animators"))
        for (const std::string& bone : AnimatorData::find(name)->animated.bones)
            EXPECT_TRUE(findBelow(figure, bone) || isPartOfATemplate(bone)) << name << ": " << bone;
    // The result isn't needed: a failed load is noticed through the log below.
    for (const std::string& name : filesIn("assets/timelines")) TimelineData::find(name);
    EXPECT_EQ(world.log.errors(), std::vector<std::string>{});
}
