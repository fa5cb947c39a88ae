/*
 * Moves one clock through the tracks of a data file. advance() first fires the signals that the
 * clock passes, in order, then has show() put clips, shots, switches and fields into the state of
 * the new time. What a run needs sits in Play, which ready() makes at first use; its tracks and
 * links share their indices with the tracks of the data. Signals run foreign code that may pause,
 * stop or set the time, so after firing them the code checks whether it may go on.
 */
#include "engine/animation/timeline.h"

#include "engine/animation/animator.h"
#include "engine/animation/members.h"
#include "engine/animation/timeline_data.h"
#include "engine/scene/scenes.h"

RECORD(TimelineBinding, FIELDS(name, object))
COMPONENT(Timeline, Component,
          FIELDS(data, playWhenOn, atEnd, unscaledTime, bindings) CALLS(play, pause, stop))
COMPONENT(ShotBlender, Component)

struct Timeline::Play {
    /// What a track has found on the object that it is bound to.
    struct Link {
        Ref<SceneObject> object;
        std::vector<FieldLink> fields;
        Ref<Animator> animator;
        std::vector<Ref<SceneObject>> shots;
        Ref<ShotBlender> blender;

        // Empties the link before telling the blender, so the reference has to be saved first, and
        // whatever endShots() sets off finds the link already gone.
        void end() {
            const Ref<ShotBlender> last = blender;
            *this = {};
            if (last) guarded(*last, [&](Component&) { last->endShots(); });
        }
    };

    std::shared_ptr<const TimelineData> data;
    std::vector<TimelineTrack> tracks;
    std::vector<Link> links;
    // The first signal that hasn't had its turn; those before it are done until the time goes
    // back.
    std::size_t nextSignal = 0;
    // fireSignalsUpTo() compares it before and after a signal to notice such a change from within.
    int jumps = 0;  // how often somebody has set the time
    std::vector<std::string> logged;
};

Timeline::Timeline() = default;
Timeline::~Timeline() = default;

void Timeline::joinWorld() {
    members<Timeline>.join(*this);
    if (playWhenOn) play();
}

void Timeline::leaveWorld() {
    members<Timeline>.leave(*this);
    stop();
}

Timeline::Play& Timeline::ready() const {
    if (running) return *running;
    // Has to be set before the tracks are filled: named() may call logOnce(), which writes to
    // running->logged.
    running = std::make_unique<Play>();
    running->data = TimelineData::find(data);
    for (const TimelineData::Track& track : running->data->tracks)
        running->tracks.push_back(
            {track.name, track.kind, track.tag, track.muted, named(track.object)});
    running->links.resize(running->tracks.size());
    return *running;
}

SceneObject* Timeline::named(std::string_view name) const {
    if (name.empty()) return nullptr;
    // A binding of that name settles the search, even if its object is empty.
    for (const TimelineBinding& binding : bindings)
        if (binding.name == name) return binding.object.get();
    if (SceneObject* found = findBelow(object(), name)) return found;
    if (Scene* scene = object().scene())
        for (SceneObject& root : scene->roots())
            if (SceneObject* found = findIn(root, name)) return found;
    logOnce("no object", name, object());
    return nullptr;
}

void Timeline::logOnce(std::string_view what, std::string_view name, SceneObject& near) const {
    // The whole line is the key, so the same name missing near another object is logged again.
    std::string line = text::join(near.path(), " has ", what, " \"", name, '"');
    std::vector<std::string>& known = running->logged;
    if (std::find(known.begin(), known.end(), line) != known.end()) return;
    logError(path(), ": timelines/", data, ".json: ", line);
    known.push_back(std::move(line));
}

std::span<TimelineTrack> Timeline::tracks() { return ready().tracks; }

TimelineTrack* Timeline::track(std::string_view name) {
    for (TimelineTrack& track : tracks())
        if (track.name == name) return &track;
    return nullptr;
}

float Timeline::duration() const { return ready().data->duration; }

// --- Time

void Timeline::play() {
    ready();
    playing = true;
}

void Timeline::pause() { playing = false; }

void Timeline::stop() {
    playing = false;
    now = 0;
    if (!running) return;
    running->nextSignal = 0;
    // Ends a fireSignalsUpTo() that is under way when a signal calls this.
    ++running->jumps;
    for (Play::Link& link : running->links) link.end();
}

void Timeline::setTime(float seconds) {
    Play& play = ready();
    // Counted before any firing, so an outer fireSignalsUpTo() gives up while the one started
    // below takes the new count as its own.
    ++play.jumps;
    const float wanted = std::clamp(seconds, 0.0f, duration());
    // Going forward fires what lies between; going back only rewinds.
    if (wanted >= now) {
        fireSignalsUpTo(wanted);
        return;
    }
    now = wanted;
    const auto& signals = play.data->signals;
    play.nextSignal = 0;
    // A signal exactly at the new time stays due. With signals at 1, 2 and 3, going back to 2
    // leaves nextSignal at 1, so the one at 2 fires again.
    while (play.nextSignal < signals.size() && signals[play.nextSignal].call.time < now)
        ++play.nextSignal;
}

bool Timeline::fireSignalsUpTo(float time) {
    Play& play = ready();
    // Set before any signal is sent, so that a time set by one of them isn't overwritten.
    now = time;
    const int jumps = play.jumps;
    // If the timeline was paused from the start, as setTime() allows, playing can't be the sign to
    // halt.
    const bool wasPlaying = playing;
    const auto& signals = play.data->signals;
    // What comes after a signal that pauses waits, too, however long this frame is.
    while (play.jumps == jumps && (playing || !wasPlaying) && play.nextSignal < signals.size() &&
           signals[play.nextSignal].call.time <= time) {
        // Moved on before sending: a signal that sets the time back must have the last word on
        // nextSignal.
        const TimelineData::Signal& signal = signals[play.nextSignal++];
        const TimelineTrack& track = play.tracks[signal.track];
        // Such a signal is used up all the same and doesn't come later when the track is unmuted
        // or bound.
        if (track.muted || !track.object) continue;
        const std::string& handedOver = signal.call.object;
        const CallArgument argument =
            handedOver.empty() ? signal.call.argument : CallArgument(named(handedOver));
        const std::string& operation = signal.call.operation;
        // The object is tested again after send(), since a receiver may have ended it.
        if (track.object->send(operation, argument) == 0 && track.object &&
            track.object->isOnInScene())
            logOnce("nothing that takes the signal", operation, *track.object);
    }
    return play.jumps == jumps;
}

void Timeline::advance(float seconds) {
    if (!playing) {
        // While paused, clips and shots have to be shown anew each frame; at time 0 nothing is.
        if (now > 0) show(false);
        return;
    }
    const float end = duration();
    float next = now + seconds;
    // A loop of length 0 would never use up `next` below.
    constexpr float shortestLoop = 0.01f;
    if (atEnd == TimelineEnd::loop && end >= shortestLoop)
        while (next >= end) {
            // Each round fires its signals to the very end. With an end of 2, going from 1.75 by
            // 0.5 fires up to 2, then goes on from 0 to 0.25.
            if (!fireSignalsUpTo(end) || !playing) return;
            next -= end;
            now = 0;
            ready().nextSignal = 0;
        }
    if (!fireSignalsUpTo(std::min(next, end))) return;
    evaluate();
    // Comes after evaluate(), so the final state has been shown once. A signal that paused at the
    // end keeps its time there, as playing is then false.
    if (playing && now >= end && atEnd == TimelineEnd::stop) stop();
}

// --- What the tracks show

namespace {

/// The last row that has begun; -1 before the first.
template <class Rows>
int indexAt(const Rows& rows, float time) {
    // Counts the rows that have begun, which needs them in order of time: rows at 0, 1 and 3 give
    // 1 at time 1.
    int index = -1;
    for (const auto& row : rows) index += row.at <= time;
    return index;
}

void showClip(const TimelineData::Track& track, Animator& animator, float time, float end) {
    const int index = indexAt(track.clips, time);
    if (index < 0) return;
    const TimelineData::ClipSpan& span = track.clips[std::size_t(index)];
    const bool isLast = std::size_t(index) + 1 == track.clips.size();
    const float next = isLast ? end : track.clips[std::size_t(index) + 1].at;
    // A clip without a length lasts until the next one begins, the final one until the timeline
    // ends.
    const float until = span.length > 0 ? span.at + span.length : next;
    // The distance to the nearer edge fades the clip in and out. A span from 1 to 3 with a blend
    // of 0.5 gives 0.5 at time 1.25 and again at 2.75; below 0 it is over.
    const float inside = std::min(time - span.at, until - time);
    if (inside < 0) return;
    animator.showClip(span.clip, time - span.at, span.blend > 0 ? inside / span.blend : 1);
}

void showShots(const std::vector<TimelineData::Shot>& shots,
               const std::vector<Ref<SceneObject>>& cameras, float time, SceneObject& object,
               ShotBlender* blender) {
    const int index = indexAt(shots, time);
    SceneObject* to = index < 0 ? nullptr : cameras[std::size_t(index)].get();
    // Before the first shot, or with its camera missing, the view is left alone.
    if (!to) return;
    const TimelineData::Shot& shot = shots[std::size_t(index)];
    // The first shot has none to come from. Passing this test also means that blend is above 0, so
    // the division below holds: a shot at 4 with a blend of 2 has a share of 0.5 at 5.
    const bool isOnTheWay = index > 0 && time < shot.at + shot.blend;
    SceneObject* from = isOnTheWay ? cameras[std::size_t(index) - 1].get() : nullptr;
    const float share = from ? (time - shot.at) / shot.blend : 1;
    if (blender)
        blender->showShots(from, *to, share);
    else if (from)
        object.setPose(blend(from->position(), to->position(), share),
                       blend(from->rotation(), to->rotation(), share));
    else
        object.setPose(to->position(), to->rotation());
}

bool isInside(const std::vector<Vec2>& spans, float time) {
    return std::any_of(spans.begin(), spans.end(),
                       [&](Vec2 span) { return span.x <= time && time <= span.y; });
}

}  // namespace

// The track must have an object by now, which show() makes sure of.
void Timeline::link(std::size_t number) {
    Play::Link& link = ready().links[number];
    const TimelineData::Track& told = ready().data->tracks[number];
    SceneObject& object = *ready().tracks[number].object;
    link.object = &object;
    for (const auto& line : told.lines) {
        // Fields and shots that aren't found keep their place in the lists, because show() pairs
        // them with the data by index.
        link.fields.emplace_back(line.field, object);
        if (!link.fields.back()) logOnce("no", line.field.name, object);
    }
    for (const auto& shot : told.shots) link.shots.push_back(named(shot.camera));
    if (told.kind == TrackKind::camera) link.blender = object.getInChildren<ShotBlender>();
    if (told.kind != TrackKind::animation) return;
    link.animator = object.getInChildren<Animator>();
    if (!link.animator) logOnce("no animator for the track", told.name, object);
}

void Timeline::evaluate() { show(true); }

void Timeline::show(bool lasting) {
    Play& play = ready();
    for (std::size_t i = 0; i < play.tracks.size(); ++i) {
        const TimelineTrack& track = play.tracks[i];
        const TimelineData::Track& told = play.data->tracks[i];
        Play::Link& on = play.links[i];
        // A muted or newly bound track lets go of its old object here; with a new one it is linked
        // again just below.
        if (track.muted || track.object != on.object) on.end();
        if (track.muted || !track.object) continue;
        if (!on.object) link(i);

        SceneObject& object = *track.object;
        if (on.animator) showClip(told, *on.animator, now, duration());
        if (told.kind == TrackKind::camera)
            showShots(told.shots, on.shots, now, object, on.blender.get());
        // Switches and fields keep what they were given, so a paused timeline leaves them to
        // others until evaluate() is called.
        if (!lasting) continue;
        if (told.kind == TrackKind::onOff) object.setOn(isInside(told.spans, now));
        for (std::size_t k = 0; k < on.fields.size(); ++k)
            if (on.fields[k]) on.fields[k].set(told.lines[k].line.at(now));
    }
}
