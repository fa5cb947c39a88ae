/*
 * Rings a call list that a scene file has filled, and then the list of a copy of the same object.
 * The called methods write into the global list heard, so its order is the order of the calls.
 */
#include "engine/scene/call_list.h"

#include <gtest/gtest.h>

#include "tests/support/test_world.h"

namespace {

std::vector<std::string> heard;

class Bell : public Component {
public:
    CallList rung;
    void Ring(int times) { heard.push_back(text::join(object().name, " rings ", times)); }
    void Crack() { throw std::runtime_error("cracked"); }
    void Greet(const Ref<SceneObject>& whom) { heard.push_back("hello " + whom->name); }
};
COMPONENT(Bell, Component, FIELDS(rung) CALLS(Ring, Crack, Greet))

TEST(CallList, CallsWhatSceneDataWired) {
    heard.clear();
    TestWorld world;
    world.open("wired_bells");
    const Bell& bell = *world.find("Tower")->get<Bell>();
    bell.rung();
    EXPECT_EQ(heard, (std::vector<std::string>{"Small rings 3", "hello Tower"}));
    EXPECT_TRUE(world.find("Small")->isOn());
    // The failure in Crack is logged and the list goes on: the unknown "Sing" is reported after
    // it.
    EXPECT_EQ(world.log.errors(),
              (std::vector<std::string>{"Tower (Bell): Crack: cracked",
                                        "Tower: nothing here answers to \"Sing\""}));

    // A copy calls its own parts.
    heard.clear();
    const Ref<SceneObject> copy = spawn(Ref(&bell.object()));
    // Only the copy's child gets the new name, so "Other" in the result proves that the call no
    // longer goes to the original's child.
    copy->child("Small")->name = "Other";
    copy->get<Bell>()->rung();
    EXPECT_EQ(heard, (std::vector<std::string>{"Other rings 3", "hello Tower"}));
}

}  // namespace
