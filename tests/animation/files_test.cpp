/*
 * Plays the animator data "player" and "grunt" on spawned figures and checks which states they
 * reach and which events their clips call. A listening component sits on the same object as the
 * animator and writes down the events it hears. A test sets parameters, lets the world take steps
 * of 0.02 seconds, then compares the current state and the collected text, which is emptied as it
 * is read. The last test cuts two JSON examples out of the manual page, writes them as files and
 * plays them in the same way.
 */
#include <map>

#include "engine/animation/animator_data.h"
#include "engine/animation/timeline_data.h"
#include "tests/animation/animation_world.h"

namespace {

using Lines = std::vector<std::string>;

/// Stands in for the component that takes the events of the player's clips.
class PlayersEar : public Component {
public:
    // Names in the order of their calls, a space after each, which is why the expected strings end
    // with a space too.
    std::string heard;
    void Anim_StartedSlash() { showSlash(true); }
    void Anim_SlashRecover() { showSlash(false); }
    // Step and PreStep are taken but not written down, so the expected strings need not count
    // them.
    void Step(int) {}
    void PreStep() {}
    void Anim_SlashShowVisuals() { heard += "Anim_SlashShowVisuals "; }
    void Anim_SlashCheckBulletHits() { heard += "Anim_SlashCheckBulletHits "; }
    void Anim_SlashDamage() { heard += "Anim_SlashDamage "; }
    void Anim_RollFinished() { heard += "Anim_RollFinished "; }
    void BeginPlunge() { heard += "BeginPlunge "; }
    void HolsterWeapon() { heard += "HolsterWeapon "; }
    void HitRecovered() { heard += "HitRecovered "; }
    void ANIM_FinishInjuredGetUp() { heard += "ANIM_FinishInjuredGetUp "; }
    void LadderStep() { heard += "LadderStep "; }
    void ReturnControl() { heard += "ReturnControl "; }
    void Anim_PickupCanSpin() { heard += "Anim_PickupCanSpin "; }

private:
    // Besides the note, this feeds the blow back into the animator that called: "slashpose" is on
    // from the start event to the recover event.
    void showSlash(bool on) {
        heard += on ? "Started " : "Recovered ";
        object().get<Animator>()->setBool("slashpose", on);
    }
};
// Each handler that a clip may call is listed here by name; showSlash is a mere helper and is not.
COMPONENT(PlayersEar, Component,
          CALLS(Anim_StartedSlash, Anim_SlashRecover, Step, PreStep, Anim_SlashShowVisuals,
                Anim_SlashCheckBulletHits, Anim_SlashDamage, Anim_RollFinished, BeginPlunge,
                HolsterWeapon, HitRecovered, ANIM_FinishInjuredGetUp, LadderStep, ReturnControl,
                Anim_PickupCanSpin))

struct Player {
    // The order of these members matters: the other two are added to the figure, so it has to be
    // spawned first. A test also needs its world before it makes a Player.
    SceneObject& figure = *spawn(Ref(templates::find("figure")), Vec3(0));
    Animator& animator = figure.add<Animator>([](Animator& a) { a.data = "player"; });
    PlayersEar& ear = figure.add<PlayersEar>();

    // Hands out what was heard and leaves an empty string, so the next check sees just the events
    // that came after this one.
    std::string take() { return std::exchange(ear.heard, {}); }
};

// All that one blow calls, in order. Comparing the whole text catches an event that is missing,
// comes twice or comes too early.
constexpr const char* blow =
    "Started Anim_SlashShowVisuals Anim_SlashCheckBulletHits Anim_SlashDamage Recovered ";

TEST(PlayerAnimator, EveryBlowOfEveryWeaponLandsOnce) {
    AnimationWorld world;
    Player player;
    Animator& animator = player.animator;
    // Four blows for each of six weapon types: right, left, charged and out of a roll.
    for (int weapon = 0; weapon <= 5; ++weapon) {
        animator.setInt("weapon_type", weapon);
        for (const bool right : {true, false}) {
            animator.setBool("right", right);
            animator.setBool("slash", true);
            // One step is enough to enter the state; the 50 after it, one second, let the clip run
            // out. "slash" is not taken back here, yet just one blow is expected.
            world.steps(1);
            EXPECT_EQ(animator.currentState(), right ? "SlashRight" : "SlashLeft");
            world.steps(50);
            EXPECT_EQ(player.take(), blow) << weapon;
        }

        animator.setTrigger("charge_attack");
        animator.setBool("chargeattack", true);
        // Three seconds, to show that he holds the charge for as long as "chargeattack" stays on.
        world.steps(150);
        EXPECT_EQ(animator.currentState(), "Charge");
        // Letting go takes back both parameters before "slash" is set, and the very next step must
        // be in the heavy blow.
        animator.setBool("charge_attack", false);
        animator.setBool("chargeattack", false);
        animator.setBool("slash", true);
        world.steps(1);
        EXPECT_EQ(animator.currentState(), "SlashHeavy");
        world.steps(60);
        EXPECT_EQ(player.take(), blow) << weapon;

        animator.setTrigger("dash");
        // The roll gets 0.2 seconds before the blow is asked for. The text must then be the blow
        // alone, so "Anim_RollFinished" must not be heard when a roll turns into a slash.
        world.steps(10);
        animator.setFloat("roll_slash", 1);
        world.steps(50);
        animator.setFloat("roll_slash", 0);
        EXPECT_EQ(player.take(), blow) << weapon;
        // Back to rest, so that the next weapon starts from the same state.
        world.steps(2);
        EXPECT_EQ(animator.currentState(), "Idle_Blend");
    }
}

TEST(PlayerAnimator, ActionsEndByTheirEvents) {
    AnimationWorld world;
    Player player;
    // For each row: the parameter to set, the state it must lead to after one step, all events
    // heard until the time is up, and that time. The rows share one animator and build on each
    // other: "recover" needs the "gethit" before it, and both ways of getting up need their own
    // "fallinjured".
    const struct {
        const char *says, *state, *heard;
        float seconds;
    } actions[] = {
        {"dash", "Roll", "Anim_RollFinished ", 0.6f},
        {"plunge", "Plunge", "BeginPlunge HolsterWeapon ", 1.5f},
        {"gethit", "Hurt", "", 1},
        {"recover", "Recover", "HitRecovered ", 1.1f},
        {"fallinjured", "FallInjured", "", 1},
        {"getup", "GetUp", "ANIM_FinishInjuredGetUp ", 3.3f},
        {"fallinjured", "FallInjured", "", 1},
        {"getup_nocode", "GetUpOnly", "", 3.3f},
        {"pushlever", "PushLever", "ReturnControl ", 1.7f},
        {"pickupitem", "PickUp", "Anim_PickupCanSpin ", 2},
    };
    for (const auto& action : actions) {
        player.animator.setBool(action.says, true);
        world.steps(1);
        EXPECT_EQ(player.animator.currentState(), action.state);
        // The cast drops a fraction of a step: 1.1 seconds at 0.02 a step are about 55 steps.
        world.steps(int(action.seconds / Clock::stepTime));
        EXPECT_EQ(player.take(), action.heard) << action.says;
    }
}

TEST(PlayerAnimator, FindsItsWayBackFromEveryState) {
    AnimationWorld world;
    Player player;
    Animator& animator = player.animator;
    // What the game says when the action is over; all others end by themselves.
    const std::map<std::string, const char*> ends = {
        {"Arrow", "stop_arrow"},        {"Arrow_bomb", "stop_arrow"}, {"Arrow_magic", "stop_arrow"},
        {"Hookshot", "stop_arrow"},     {"Hurt", "recover"},          {"LandInjured", "getup"},
        {"Hookshot_fly", "stop_arrow"}, {"FallInjured", "getup"},     {"PickUp", "endanim"},
        {"FallUp", "endanim"}};
    animator.setFloat("speed", 0.03f);  // else he would begin to stretch
    // The states come from the data itself, so one that is added to the first layer is tested
    // without a change here.
    for (const auto& state : AnimatorData::find("player")->layers[0].states) {
        // Jumps straight into the state, whatever transitions lead there, and lets it run for 0.4
        // seconds before the game has its say.
        animator.play(state.name);
        world.steps(20);
        if (const auto end = ends.find(state.name); end != ends.end())
            animator.setTrigger(end->second);
        // Five seconds, which have to be enough for the longest way back to idling.
        world.steps(250);
        EXPECT_EQ(animator.currentState(), "Idle_Blend") << state.name;
    }
}

/// Stands in for the component that takes the events of a grunt's clips.
class GruntsEar : public Component {
public:
    std::string heard;
    void StartAttack() { heard += "StartAttack "; }
    void DoDamage() { heard += "DoDamage "; }
    void EndAttack() { heard += "EndAttack "; }
    // "hit" stays set until the clip's own last event clears it here; the other handlers leave the
    // animator alone.
    void EndStagger() {
        heard += "EndStagger ";
        object().get<Animator>()->setBool("hit", false);
    }
    void JumpAttackStart() { heard += "JumpAttackStart "; }
    void JumpAttackEnd() { heard += "JumpAttackEnd "; }
    void EndBackstep() { heard += "EndBackstep "; }
    // Takes the argument that the clip hands over, and keeps sounds out of the expected strings.
    void PlaySound(std::string_view) {}
};
COMPONENT(GruntsEar, Component,
          CALLS(StartAttack, DoDamage, EndAttack, EndStagger, JumpAttackStart, JumpAttackEnd,
                EndBackstep, PlaySound))

TEST(GruntAnimator, ActionsEndByTheirEvents) {
    AnimationWorld world;
    SceneObject& figure = *spawn(Ref(templates::find("grunt_figure")), Vec3(0));
    auto& animator = figure.add<Animator>([](Animator& a) { a.data = "grunt"; });
    auto& ear = figure.add<GruntsEar>();
    // Being engaged is what makes "Fight" the state from which the actions below start and to
    // which they return.
    animator.setBool("engaged", true);
    world.steps(1);
    for (const auto& [says, heard] : {std::pair("attack", "StartAttack DoDamage EndAttack "),
                                      std::pair("run_attack", "StartAttack DoDamage EndAttack "),
                                      std::pair("jump_attack", "JumpAttackStart JumpAttackEnd "),
                                      std::pair("backstep", "EndBackstep "),
                                      std::pair("hit", "EndStagger "), std::pair("zombie", "")}) {
        animator.setBool(says, true);
        world.steps(1);
        // Says just that the action has begun, not in which state. Without this check, an action
        // that never started and calls nothing, like "zombie", would pass.
        EXPECT_NE(animator.currentState(), "Fight") << says;
        world.steps(110);
        EXPECT_EQ(animator.currentState(), "Fight") << says;
        EXPECT_EQ(std::exchange(ear.heard, {}), heard) << says;
    }
}

/// What the page about the files shows is played here.
TEST(AnimationFiles, ExamplesOfTheManualWork) {
    AnimationWorld world;
    const std::string page = assets::read("docs/animation.md").value();
    std::size_t end = 0;
    for (const char* file : {"animators/sentry.json", "timelines/gate_opens.json"}) {
        // The seven characters of the opening fence are skipped: found at 100, the example begins
        // at 107. As the search goes on from the last end, the page has to show the animator
        // before the timeline.
        const std::size_t start = page.find("```json", end) + 7;
        end = page.find("```", start);
        world.write(file, page.substr(start, end - start));
        end += 3;
    }

    // Spawned after the files are written, since the animator asks for "sentry" by name.
    SceneObject& sentry = *spawn(Ref(templates::find("figure")), Vec3(0));
    sentry.name = "Sentry";
    auto& animator = sentry.add<Animator>([](Animator& a) { a.data = "sentry"; });
    auto& listener = sentry.add<Listener>();
    animator.setTrigger("strike");
    animator.setBool("alarm", true);
    // Both layers answer within the same step, each with a state of its own.
    world.steps(1);
    EXPECT_EQ(animator.currentState(0), "Strike");
    EXPECT_EQ(animator.currentState(1), "Watch");
    world.steps(40);
    EXPECT_EQ(animator.currentState(0), "Move");
    EXPECT_EQ(listener.take(), "Hit done ");

    // The timeline finds its objects by name, so they are made before it plays; two of them are
    // needed by name alone.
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
    // With the 100 steps before, this is one step more than four seconds, so the timeline has run
    // past its end.
    world.steps(101);
    EXPECT_FALSE(dust.isOn());
    EXPECT_FALSE(timeline.isPlaying());
    EXPECT_EQ(signals.take(), "open Look:Gate ");
    // An example with a mistake in it would leave a line here.
    EXPECT_EQ(world.log.errors(), Lines{});
}

}  // namespace
