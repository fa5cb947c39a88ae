/*
 * Runs the state machine of one animator and turns it into events, travel and poses. bind() links
 * the data's bones and fields to objects. advance() collects the events that setTime() has passed,
 * takes transitions and then moves each layer's time on, while pose() lays the layers over each
 * other and writes the result to bones and fields. Times are normalised, with the whole turns of a
 * looping clip counted apart in `loops`. `wanted` is shared by all animators, so one pose() has to
 * end before another begins.
 */
#include "engine/animation/animator_play.h"

#include <array>

#include "engine/animation/animator.h"
#include "engine/core/clock.h"

namespace {

/// The pose that the layers of the current animator add up to.
std::array<BoneOffset, mostBones> wanted;

// In seconds. Such a state's time goes on as well, so at speed 1 a transition that waits for its
// end opens after one second.
constexpr float restingLength = 1;  // of a state without a clip
// run() goes round its loop once for each turn of the clip, so a huge step needs a bound.
constexpr float mostLoops = 100;    // in one frame

// Numbers the entries into states over all animators and layers. Due events carry the number,
// which ties them to one visit even if the same state is entered again.
int visits = 0;

}  // namespace

AnimatorPlay::AnimatorPlay(std::shared_ptr<const AnimatorData> shared, std::string name)
    : data(std::move(shared)), name(std::move(name)) {
    parameters.resize(data->parameters.size());
    layers.resize(data->layers.size());
    reset();
}

void AnimatorPlay::reset() {
    for (std::size_t i = 0; i < parameters.size(); ++i) parameters[i] = data->parameters[i].value;
    for (std::size_t i = 0; i < layers.size(); ++i) {
        // Assigning a whole layer also clears its time, loops, fade and anything left over from
        // setTime().
        layers[i] = {
            .state = data->layers[i].start, .weight = data->layers[i].weight, .visit = ++visits};
    }
    // Ends fades that are under way, so that the next pose() shows the start states at once.
    for (Bone& bone : bones) bone.fadeLeft = 0;
}

void AnimatorPlay::enter(int number, int state, float time, float blend) {
    Layer& layer = layers[std::size_t(number)];
    // Asked before the layer changes, because bones that only the old state posed have to fade
    // back, too.
    const BoneSet before = stateOf(number).bones;
    // The weight is carried over, as setLayerWeight() is meant to outlast a change of state.
    layer = {
        .state = state, .time = time, .weight = layer.weight, .fadeLeft = blend, .visit = ++visits};
    // Whole turns go into `loops`: 2.25 becomes 2 and 0.25, and -0.25 becomes -1 and 0.75.
    if (const Clip* clip = mixOf(stateOf(number)).leading(); clip && clip->loops) {
        layer.loops = int(std::floor(time));
        layer.time -= std::floor(time);
    }
    const BoneSet touched =
        (before | stateOf(number).bones) & data->layers[std::size_t(number)].bones;
    // A bone fades from whatever it shows at the moment, so a transition that interrupts another
    // needs no memory of the states before. Until bones have been looked up the list may be empty.
    if (bound) forEachBone(touched, [&](std::size_t bone) { bones[bone].fadeLeft = blend; });
}

/// Whether the pose of this state was set a step or a frame ago.
bool AnimatorPlay::isHeldIn(int number, int state) const {
    const Layer& layer = layers[std::size_t(number)];
    // Leaves room for uneven frames: with steps of 0.02 and frames of 0.016 seconds, a state set
    // up to 0.03 seconds ago counts as held.
    constexpr float tolerance = 1.5f;
    const float since = Clock::time() - layer.setWhen;
    return layer.state == state && layer.setWhen >= 0 &&
           since <= tolerance * std::max(Clock::stepTime, Clock::frameTime());
}

void AnimatorPlay::setTime(int number, float time) {
    Layer& layer = layers[std::size_t(number)];
    const Clip* clip = mixOf(stateOf(number)).leading();
    const bool loops = clip && clip->loops;
    // The shorter way round in a loop.
    const auto from = [&](float start, float end) {
        // From 0.9 to 0.1 in a loop is -0.8, and taking off its rounded value, -1, gives 0.2
        // forwards.
        return loops ? end - start - std::round(end - start) : end - start;
    };
    const float goal = loops ? time - std::floor(time) : time;
    const float moved = from(layer.setAt, goal);
    // How far it has gone by itself since then, and fired what came.
    const float ahead = std::max(0.0f, from(layer.setAt, layer.time)) + layer.silent;
    // Set at 0.2, gone on by itself to 0.25 and now set to 0.4, it passes events after 0.25 and up
    // to 0.4; run() has dealt with those before. They wait in `passed` for the next advance().
    if (clip && layer.weight > 0)
        for (const TimedCall& event : clip->events) {
            const float at = from(layer.setAt, event.time);
            if (moved > 0 ? at > ahead && at <= moved : at < 0 && at >= moved)
                passed.emplace_back(number, &event);
        }
    // If the clock had got further than the new time, that stretch will be run a second time and
    // must stay silent: 0.05 ahead and 0.02 moved leave 0.03.
    layer.silent = std::max(0.0f, ahead - moved);
    layer.time = layer.setAt = goal;
    // `fresh` means that an event exactly at the layer's time is still to come. Once the time has
    // moved, the loop above has dealt with the one at the goal.
    layer.fresh = layer.fresh && moved == 0;
    layer.setWhen = Clock::time();
}

// --- The things it animates

void AnimatorPlay::findBones(SceneObject& root) {
    bones.resize(data->animated.bones.size());
    for (std::size_t i = 0; i < bones.size(); ++i) {
        // A bone with a parent was found earlier and is left alone: its noted place is the base
        // for the clips, and by now the object may stand in a pose. Calling this again only fills
        // gaps.
        SceneObject* object = bones[i].parent ? nullptr : findBelow(root, data->animated.bones[i]);
        if (object)
            bones[i] = {object, object->parent(), object->localPosition(), object->localRotation()};
    }
}

void AnimatorPlay::bind(Animator& animator) {
    SceneObject& root = animator.object();
    bound = true;
    findBones(root);
    for (std::size_t i = 0; i < bones.size(); ++i)
        if (!bones[i].parent)
            data->logOnce(data->animated.bones[i],
                          text::join("there is no such bone below ", root.path()));
    for (const AnimatedField& field : data->animated.fields) {
        // Kept even without a link, because clips refer to fields by their place in this list.
        fields.push_back({FieldLink(field, root)});
        if (!fields.back().link && field.member != AnimatedField::Member::none)
            data->logOnce(field.name, text::join("there is no such thing below ", root.path()));
    }
    for (const auto& clip : data->clips)
        for (const TimedCall& event : clip->events) {
            // One component that takes the operation is enough, here or on `tells`. The answer
            // only serves the log; run() makes the event due in any case.
            bool isTaken = false;
            for (const SceneObject* ear : {&root, animator.tells.get()})
                for (const Component* part : ear ? ear->components() : std::vector<Component*>())
                    isTaken |= part->type().call(event.operation) != nullptr;
            if (!isTaken)
                data->logOnce(text::join("clips.", clip->name, ": ", event.operation),
                              text::join("no component of ", root.path(), " takes this event"));
        }
}

// --- The state machine

AnimatorPlay::Mix AnimatorPlay::mixOf(const State& state) const {
    // With parts at 0, 2 and 6 and a value of 3, `next` stops at the part at 6, and the result is
    // the parts at 2 and 6 with a share of 0.25. Outside the line the nearest end plays alone.
    // Since `from.at <= value < to.at`, the divisor is above 0 even if two parts lie at the same
    // value.
    const auto& parts = state.parts;
    if (parts.empty()) return {};
    if (parts.size() == 1) return {parts[0].clip};
    const float value = parameters[std::size_t(state.blendBy)];
    std::size_t next = 0;
    while (next < parts.size() && parts[next].at <= value) ++next;
    if (next == 0) return {parts[0].clip};
    if (next == parts.size()) return {parts.back().clip};
    const auto &from = parts[next - 1], &to = parts[next];
    return {from.clip, to.clip, (value - from.at) / (to.at - from.at)};
}

const AnimatorPlay::Transition* AnimatorPlay::openTransition(int number) const {
    const Layer& layer = layers[std::size_t(number)];
    // Loops count, so an `after` of 2.5 waits for the middle of the third turn.
    const float time = float(layer.loops) + layer.time;
    // The state's own transitions go before those from any state, and within a list the first open
    // one wins.
    for (const Transition& transition : stateOf(number).transitions)
        if (transition.isOpen(time, parameters)) return &transition;
    // A condition that stays true must not start its state again and again; a trigger may.
    for (const Transition& transition : data->layers[std::size_t(number)].fromAnyState)
        if ((transition.to != layer.state || !transition.triggers.empty()) &&
            transition.isOpen(time, parameters))
            return &transition;
    return nullptr;
}

void AnimatorPlay::takeTransitions(Animator& animator, std::vector<DueEvent>& due) {
    // All layers decide before the triggers are used up, so that several can follow one.
    for (std::size_t i = 0; i < layers.size(); ++i) layers[i].leaving = openTransition(int(i));
    for (Layer& layer : layers)
        if (layer.leaving)
            for (int trigger : layer.leaving->triggers) parameters[std::size_t(trigger)] = 0;

    for (std::size_t i = 0; i < layers.size(); ++i) {
        // A copy, because enter() overwrites the layer while its old time, weight and `fresh` are
        // still needed.
        const Layer before = layers[i];
        if (!before.leaving) continue;
        // Also asked before enter(), after which stateOf() gives the new state.
        const Clip* clip = mixOf(stateOf(int(i))).leading();
        // Entering comes first, so that the events added below carry the new visit's number.
        enter(int(i), before.leaving->to, 0, before.leaving->blend);
        // What ends by itself has done all it was to do, even when the transition out opens early.
        if (before.leaving->conditions.empty() && clip && !clip->loops && before.weight > 0)
            for (const TimedCall& event : clip->events)
                if (event.time > before.time || (before.fresh && event.time == before.time))
                    due.push_back({&animator, int(i), layers[i].visit, 0, &event});
    }
}

BoneOffset AnimatorPlay::advance(float seconds, Animator& animator, std::vector<DueEvent>& due) {
    BoneOffset travelled;
    // A frozen animator takes no transitions, and events in `passed` wait until time goes on.
    if (seconds == 0 || !std::isfinite(seconds)) return travelled;
    // What `due` holds already keeps its order; only events added here are sorted.
    const std::size_t alreadyDue = due.size();
    // Before the transitions, so that these events get the number of the visit in which they were
    // passed.
    for (const auto& [layer, event] : std::exchange(passed, {}))
        due.push_back({&animator, layer, layers[std::size_t(layer)].visit, 0, event});
    takeTransitions(animator, due);
    for (std::size_t i = 0; i < layers.size(); ++i)
        travelled.append(run(int(i), seconds, animator, due));
    // Merges the layers' events by their moment within the step. Equal moments stay in the order
    // in which they were added.
    std::stable_sort(due.begin() + std::ptrdiff_t(alreadyDue), due.end(),
                     [](const DueEvent& a, const DueEvent& b) { return a.moment < b.moment; });
    return travelled;
}

// Normalised time per second: a clip of 2 seconds at speed 1 gives 0.5. Two blended clips share
// one normalised time, so their lengths are blended as well.
float AnimatorPlay::pace(const State& state, const Mix& mix) const {
    float length = mix.first ? mix.first->length : restingLength;
    if (mix.second) length = blend(length, mix.second->length, mix.share);
    const float speed = state.speedBy < 0 ? 1 : parameters[std::size_t(state.speedBy)];
    return state.speed * speed / length;
}

BoneOffset AnimatorPlay::run(int number, float seconds, Animator& animator,
                             std::vector<DueEvent>& due) {
    Layer& layer = layers[std::size_t(number)];
    const Mix mix = mixOf(stateOf(number));
    const Clip* clip = mix.leading();
    const bool loops = clip && clip->loops;
    // Counted in seconds and before the return below, so that a fade also ends in a state whose
    // speed is 0.
    layer.fadeLeft = std::max(layer.fadeLeft - std::abs(seconds), 0.0f);
    const float step = std::clamp(seconds * pace(stateOf(number), mix), -mostLoops, mostLoops);
    if (step == 0) return {};

    BoneOffset travelled;
    // The part of the step already done, over all turns of a loop.
    float passed = 0;
    // Moves on within one turn, collecting events and travel on the way. Wrapping round is left to
    // the loop below.
    auto passTo = [&](float end) {
        const float start = layer.time;
        auto isPassed = [&](float time) {
            if (step > 0 && layer.silent > 0 && passed + time - start <= layer.silent) return false;
            // An event exactly at the start belonged to the step that ended there, unless the time
            // was only just set or wrapped to this point. That way it fires once.
            if (time == start) return layer.fresh;
            return step > 0 ? time > start && time <= end : time < start && time >= end;
        };
        if (clip && layer.weight > 0) {
            // The moment is a share of the whole step: with a step of 0.5 from 0.9, an event at
            // 0.1 in the next turn comes at (0.1 + 0.1) / 0.5 = 0.4.
            for (const TimedCall& event : clip->events)
                if (isPassed(event.time))
                    due.push_back({&animator, number, layer.visit,
                                   (passed + std::abs(event.time - start)) / std::abs(step),
                                   &event});
            if (clip->travels()) travelled.append(clip->travel(start, end));
        }
        passed += std::abs(end - start);
        layer.time = end;
        layer.fresh = false;
    };

    float end = layer.time + step;
    // From 0.9 with a step of 0.3 the end is 1.2: it passes to 1, goes on from 0 with one loop
    // more, and the last call passes to 0.2. Backwards it jumps from 0 to 1.
    while (loops && (end >= 1 || end < 0)) {
        const int direction = end < 0 ? -1 : 1;
        passTo(direction > 0 ? 1 : 0);
        layer.time = direction > 0 ? 0 : 1;
        // The new turn's first point has not been passed yet, so an event there is still due.
        layer.fresh = true;
        layer.loops += direction;
        end -= float(direction);
    }
    // Without a loop the time may go beyond 1, for transitions with a later `after`, but it
    // doesn't go below 0.
    passTo(std::max(end, 0.0f));
    // The silent stretch is used up by the way gone, in either direction.
    layer.silent = std::max(0.0f, layer.silent - std::abs(step));
    return travelled;
}

bool AnimatorPlay::willCall(std::string_view operation) const {
    for (std::size_t i = 0; i < layers.size(); ++i) {
        const Layer& layer = layers[i];
        const Clip* clip = mixOf(stateOf(int(i))).leading();
        if (!clip || layer.weight <= 0) continue;
        // In a loop each event comes round again. Otherwise it must still lie ahead, or right here
        // while the layer is fresh.
        for (const TimedCall& event : clip->events)
            if (event.operation == operation && (clip->loops || event.time > layer.time ||
                                                 (layer.fresh && event.time == layer.time)))
                return true;
    }
    return false;
}

// --- The pose

void AnimatorPlay::layPose(const Mix& mix, float time, BoneSet among, float weight) {
    if (!mix.first || weight <= 0) return;
    auto lay = [&](const Clip& clip, BoneSet some, float share) {
        const Clip::Moment moment = clip.moment(time);
        // A moment lists poses for the clip's own bones without gaps, so this counts those outside
        // `some`, too.
        std::size_t place = 0;
        forEachBone(clip.bones, [&](std::size_t bone) {
            if (some >> bone & 1) {
                BoneOffset pose = moment.before[place];
                pose.approach(moment.after[place], moment.share);
                // A full share replaces what lower layers have laid; a smaller one mixes with it.
                if (share < 1)
                    wanted[bone].approach(pose, share);
                else
                    wanted[bone] = pose;
            }
            ++place;
        });
    };
    if (!mix.second) return lay(*mix.first, among, weight);
    // Where both lie one above the other, the first needs more to end up with its share.
    const float second = weight * mix.share, first = weight - second;
    // Weight 0.8 and share 0.25 make 0.2 for the second and 0.6 for the first. The first is laid
    // with 0.6 / 0.8 = 0.75, of which the second then leaves 0.8, which is 0.6 again.
    lay(*mix.first, among & mix.second->bones, first / (1 - second));
    // Nothing is laid over the bones that only the first clip has, so they take its plain weight.
    if (mix.first->bones & ~mix.second->bones) lay(*mix.first, among & ~mix.second->bones, first);
    lay(*mix.second, among, second);
}

void AnimatorPlay::pose(float seconds) {
    // Has to run before `shown.clip` is cleared below, for that clip animates fields as well.
    if (!fields.empty()) animateFields();
    for (std::size_t i = 0; i < bones.size(); ++i) wanted[i] = {};
    for (std::size_t i = 0; i < layers.size(); ++i)
        layPose(mixOf(stateOf(int(i))), layers[i].time, data->layers[i].bones, layers[i].weight);
    // Comes last and thus lies over all layers. It must be shown again for each pose().
    layPose({shown.clip}, shown.time, ~BoneSet(0), shown.weight);
    shown.clip = nullptr;

    for (std::size_t i = 0; i < bones.size(); ++i) {
        Bone& bone = bones[i];
        // With 0.2 seconds left and frames of 0.05, the bone goes 1/4, 1/3 and 1/2 of the
        // remaining way and then all of it, which is an even pace towards a target that stands
        // still.
        if (bone.fadeLeft > seconds) {
            bone.shown.approach(wanted[i], seconds / bone.fadeLeft);
            bone.fadeLeft -= seconds;
        } else {
            bone.shown = wanted[i];
            bone.fadeLeft = 0;
        }
        SceneObject* object = bone.object.get();
        // The noted place holds only below the parent of that time, so an object that is gone or
        // hangs elsewhere is left alone.
        if (!object || object->parent() != bone.parent) continue;
        object->setLocalRotation(bone.shown.turn * bone.rotation);
        // Also those that only turn: somebody may have put them back a little beside their place.
        if (const Vec3 place = bone.position + bone.shown.move; object->localPosition() != place)
            object->setLocalPosition(place);
    }
}

void AnimatorPlay::animateFields() {
    // `touched` holds for this pose only, `taken` until the old value is put back.
    for (Field& field : fields) field.touched = false;
    auto animate = [&](const Clip& clip, float time) {
        for (const Clip::FieldLine& animated : clip.fields) {
            Field& field = fields[animated.field];
            if (!field.link) continue;
            // Noted only when a clip first takes the field; later it would be a value that a clip
            // has written.
            if (!field.taken) field.before = field.link.get();
            field.taken = field.touched = true;
            // Lines are asked in seconds, hence the length.
            field.link.set(animated.line.at(time * clip.length));
        }
    };
    // Fields aren't blended: only the leading clip counts, and a higher layer overwrites a lower
    // one.
    for (std::size_t i = 0; i < layers.size(); ++i) {
        const Clip* clip = mixOf(stateOf(int(i))).leading();
        if (clip && layers[i].weight > 0) animate(*clip, layers[i].time);
    }
    if (shown.clip && shown.weight > 0) animate(*shown.clip, shown.time);
    for (Field& field : fields) {
        // What remains was animated before but not in this pose, and gets its earlier value back.
        if (!field.taken || field.touched) continue;
        field.taken = false;
        if (field.link) field.link.set(field.before);
    }
}
