/*
 * Gives scripts and the scene a handle on a state machine that lives in an AnimatorPlay made at
 * first use. Calls go through ready(), which reads the data file, or starts anew when `data` names
 * another one, so parameters and states can be used before the object joins the world. Names are
 * turned into indices here, and a name that isn't found is logged and otherwise ignored. All
 * requests for a state, with or without a fade, meet in enter().
 */
#include "engine/animation/animator.h"

#include "engine/animation/animator_play.h"
#include "engine/animation/members.h"
#include "engine/core/clock.h"

COMPONENT(Animator, Component,
          FIELDS(data, tells, speed, rootMotion, keepStateWhenOff, unscaledTime)
              CALLS(play, setTrigger, clearTrigger))

using Kind = AnimatorParameter::Kind;

Animator::Animator() = default;
Animator::~Animator() = default;

// Bones are looked up as early as this unless bind() has been through already, because findBones()
// notes the position and rotation they have at that moment as the base to which clips add.
void Animator::joinWorld() {
    members<Animator>.join(*this);
    if (!ready().isBound()) ready().findBones(object());
}

// Asks `running` instead of ready(), which would load a newly named file only to reset it.
void Animator::leaveWorld() {
    members<Animator>.leave(*this);
    if (running && !keepStateWhenOff) running->reset();
}

// A new AnimatorPlay drops the parameters, states and bones of the one before. References into it
// must not be kept across a change of `data`.
AnimatorPlay& Animator::ready() const {
    if (!running || running->name != data)
        running = std::make_unique<AnimatorPlay>(AnimatorData::find(data), data);
    return *running;
}

void Animator::logOnce(std::string_view name, std::string_view what) const {
    // A file that couldn't be read is in the log already.
    if (ready().data->layers.empty()) return;
    // The name alone is the key: after a missing bool "slash", a missing state "slash" adds no
    // second line.
    if (std::find(logged.begin(), logged.end(), name) != logged.end()) return;
    logged.emplace_back(name);
    logError(path(), ": ", ready().data->file, " has ", what, " \"", name, '"');
}

// --- Parameters

float* Animator::parameter(std::string_view name, Kind wanted) const {
    // Both are set to 0 or 1 and read as zero or not, so either one's operations work on the
    // other. Whole and number stay apart: setInt() on a float parameter is refused.
    auto isSwitch = [](Kind kind) { return kind == Kind::boolean || kind == Kind::trigger; };
    AnimatorPlay& play = ready();
    const int number = play.data->parameter(name);
    if (number >= 0) {
        const Kind kind = play.data->parameters[std::size_t(number)].kind;
        if (kind == wanted || (isSwitch(kind) && isSwitch(wanted)))
            return &play.parameters[std::size_t(number)];
    }
    // In the order of Kind, which is the index: Kind::whole is 1 and gives "no int".
    static constexpr const char* missing[] = {"no bool", "no int", "no float", "no trigger"};
    logOnce(name, missing[std::size_t(wanted)]);
    return nullptr;
}

void Animator::setBool(std::string_view name, bool value) {
    if (float* is = parameter(name, Kind::boolean)) *is = value;
}

void Animator::setInt(std::string_view name, int value) {
    // Parameters of all kinds are stored as float, which is exact for whole numbers up to
    // 16777216.
    if (float* is = parameter(name, Kind::whole)) *is = float(value);
}

void Animator::setFloat(std::string_view name, float value) {
    // A number that is none would spread to every bone.
    if (float* is = parameter(name, Kind::number)) *is = std::isfinite(value) ? value : 0;
}

void Animator::setTrigger(std::string_view name) {
    if (float* is = parameter(name, Kind::trigger)) *is = 1;
}

void Animator::clearTrigger(std::string_view name) {
    if (float* is = parameter(name, Kind::trigger)) *is = 0;
}

bool Animator::getBool(std::string_view name) const {
    const float* is = parameter(name, Kind::boolean);
    return is && *is != 0;
}

int Animator::getInt(std::string_view name) const {
    const float* is = parameter(name, Kind::whole);
    return is ? int(*is) : 0;
}

float Animator::getFloat(std::string_view name) const {
    const float* is = parameter(name, Kind::number);
    return is ? *is : 0;
}

const std::vector<AnimatorParameter>& Animator::parameters() const {
    return ready().data->parameters;
}

// --- States

int Animator::layerWith(std::string_view state, int layer) const {
    const AnimatorData& file = *ready().data;
    const int count = int(file.layers.size());
    // One layer is a range of one. Numbers outside the file give an empty range: with two layers,
    // 7 fails `i < count`, and -5 starts at 0, beyond its own end.
    const int first = layer == anyLayer ? 0 : layer, last = layer == anyLayer ? count - 1 : layer;
    for (int i = std::max(first, 0); i <= last && i < count; ++i)
        if (file.state(i, state) >= 0) return i;
    return -1;
}

void Animator::enter(std::string_view state, float time, int layer, float blend) {
    const int found = layerWith(state, layer);
    if (found < 0) return logOnce(state, "no state");
    AnimatorPlay& play = ready();
    // Keeps the whole loops that AnimatorPlay::enter() splits off within an int.
    constexpr float farthest = 1e6f;
    time = std::isfinite(time) ? std::clamp(time, -farthest, farthest) : 0;
    const int number = play.data->state(found, state);
    // Setting a held state again only moves its time. Entering it anew would begin another visit
    // and forget which events have been fired.
    if (blend <= 0 && play.isHeldIn(found, number)) return play.setTime(found, time);
    play.enter(found, number, time, blend);
    auto& entered = play.layers[std::size_t(found)];
    // The base from which the next setTime() measures. It isn't `time`, because enter() has taken
    // whole loops off: 2.25 in a looping clip is kept as 0.25.
    entered.setAt = entered.time;
    entered.setWhen = Clock::time();
}

void Animator::play(std::string_view state) { enter(state, 0, anyLayer, 0); }

void Animator::playAt(std::string_view state, float time, int layer) {
    enter(state, time, layer, 0);
}

void Animator::crossFade(std::string_view state, float seconds, int layer, float time) {
    enter(state, time, layer, seconds);
}

namespace {

// A negative layer turns into a huge std::size_t, so one comparison covers both ends.
AnimatorPlay::Layer* layerOf(AnimatorPlay& play, int layer) {
    return std::size_t(layer) < play.layers.size() ? &play.layers[std::size_t(layer)] : nullptr;
}

}  // namespace

std::string_view Animator::currentState(int layer) const {
    return layerOf(ready(), layer) ? ready().stateOf(layer).name : std::string_view();
}

float Animator::stateTime(int layer) const {
    const auto* is = layerOf(ready(), layer);
    return is ? float(is->loops) + is->time : 0;
}

bool Animator::willCall(std::string_view operation) const { return ready().willCall(operation); }

bool Animator::isInTransition(int layer) const {
    const auto* is = layerOf(ready(), layer);
    return is && is->fadeLeft > 0;
}

void Animator::setLayerWeight(int layer, float weight) {
    // At weight 0 a layer poses nothing and fires nothing, but its time and transitions go on.
    if (auto* is = layerOf(ready(), layer)) is->weight = clamp01(weight);
}

void Animator::showClip(std::string_view name, float seconds, float weight) {
    const Clip* clip = ready().data->clip(name);
    if (!clip) return logOnce(name, "no clip");
    // Half a second into a clip of two seconds is 0.25.
    const float time = seconds / clip->length;
    ready().showClip(*clip, clip->loops ? repeat(time, 1) : time, clamp01(weight));
}
