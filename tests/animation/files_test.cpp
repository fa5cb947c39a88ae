#include "engine/animation/animator_data.h"
#include "engine/animation/timeline_data.h"
#include "tests/animation/animation_world.h"

namespace {

using Lines = std::vector<std::string>;

std::vector<std::string> filesIn(const char* folder) {
    std::vector<std::string> names;
    for (const auto& file : std::filesystem::directory_iterator(folder))
        names.push_back(file.path().stem());
    return names;
}

TEST(AnimationFiles, AllOfTheGameAreWhole) {
    AnimationWorld world;
    SceneObject& figure = *templates::find("figure");
    for (const std::string& name : filesIn("assets/animators"))
        for (const std::string& bone : AnimatorData::find(name)->animated.bones)
            EXPECT_TRUE(findBelow(figure, bone)) << name << ": " << bone;
    for (const std::string& name : filesIn("assets/timelines")) TimelineData::find(name);
    EXPECT_EQ(world.log.errors(), Lines{});
}

/// Stands in for the component that takes the events of the player's clips.
class PlayersEar : public Component {
public:
    std::string heard;
    void Anim_StartedSlash() {
        heard += "started ";
        object().get<Animator>()->setBool("slash", false);
    }
    void Anim_SlashDamage() { heard += "damage "; }
    void Anim_SlashRecover() { heard += "recovered "; }
    void Anim_RollFinished() { heard += "rolled "; }
    void HitRecovered() { heard += "up "; }
};
COMPONENT(PlayersEar, Component,
          CALLS(Anim_StartedSlash, Anim_SlashDamage, Anim_SlashRecover, Anim_RollFinished,
                HitRecovered))

TEST(AnimationFiles, ThePlayersActionsEndThemselves) {
    AnimationWorld world;
    SceneObject& figure = *spawn(Ref(templates::find("figure")), Vec3(0));
    auto& player = figure.add<Animator>([](Animator& a) { a.data = "player"; });
    auto& ear = figure.add<PlayersEar>();
    const struct {
        const char *says, *state, *heard;
        int steps;
    } actions[] = {
        {"slash", "SlashRight", "started damage recovered ", 25},
        {"dash", "Roll", "rolled ", 25},
        {"gethit", "Hurt", "", 50},
        {"recover", "Recover", "up ", 60},
    };
    for (const auto& action : actions) {
        player.setBool(action.says, true);
        world.steps(1);
        EXPECT_EQ(player.currentState(), action.state);
        world.steps(action.steps);
        EXPECT_EQ(std::exchange(ear.heard, {}), action.heard) << action.says;
    }
    EXPECT_EQ(player.currentState(), "Move");

    // Swing after swing, from side to side, before the one before has ended.
    for (const bool right : {true, false, true}) {
        player.setBool("right", right);
        player.setBool("slash", true);
        world.steps(10);
        EXPECT_EQ(player.currentState(), right ? "SlashRight" : "SlashLeft");
    }
    EXPECT_EQ(ear.heard, "started damage started damage started damage ");
}

/// What the page about the files shows is played here.
TEST(AnimationFiles, ExamplesOfTheManualWork) {
    AnimationWorld world;
    const std::string page = assets::read("docs/animation.md").value();
    std::size_t end = 0;
    for (const char* file : {"animators/sentry.json", "timelines/gate_opens.json"}) {
        const std::size_t start = page.find("```json", end) + 7;
        end = page.find("```", start);
        world.write(file, page.substr(start, end - start));
        end += 3;
    }

    SceneObject& sentry = *spawn(Ref(templates::find("figure")), Vec3(0));
    sentry.name = "Sentry";
    auto& animator = sentry.add<Animator>([](Animator& a) { a.data = "sentry"; });
    auto& listener = sentry.add<Listener>();
    animator.setTrigger("strike");
    animator.setBool("alarm", true);
    world.steps(1);
    EXPECT_EQ(animator.currentState(0), "Strike");
    EXPECT_EQ(animator.currentState(1), "Watch");
    world.steps(40);
    EXPECT_EQ(animator.currentState(0), "Move");
    EXPECT_EQ(listener.take(), "Hit done ");

    SceneObject& gate = createObject("Gate");
    SceneObject& dust = createObject("Dust", &gate);
    createObject("Wide");
    createObject("Close");
    auto& timeline = world.make<Timeline>("Lever", [](Timeline& t) { t.data = "gate_opens"; });
    auto& signals = timeline.object().add<Listener>();
    timeline.play();
    world.steps(100);
    EXPECT_LT(distance(gate.position(), {0, 2, 0}), 0.01f);
    EXPECT_TRUE(dust.isOn());
    world.steps(101);
    EXPECT_FALSE(dust.isOn());
    EXPECT_FALSE(timeline.isPlaying());
    EXPECT_EQ(signals.take(), "open Look:Gate ");
    EXPECT_EQ(world.log.errors(), Lines{});
}

}  // namespace
