/*
 * Turns a timeline's JSON file into the tracks, signals and duration that playback uses. find()
 * keeps one result for each name in a map and shares it with all callers until forgetAll(). On a
 * first request it hands the JSON to build(), which reads it into a plain text form, sorts the
 * rows by time, and gathers the signals of all tracks into one list.
 */
#include "engine/animation/timeline_data.h"

#include <unordered_map>

#include "engine/core/assets.h"

namespace {

using ClipSpan = TimelineData::ClipSpan;
using Shot = TimelineData::Shot;

// Takes the two parts of a track that are stored in another form later: fields become lines of
// keys, signals move to the timeline's common list.
struct TrackText : TimelineData::Track {
    std::vector<TimedCall> signals;
    NamedValues<std::vector<Timed<AnyValue>>> fields;
};

struct TimelineText {
    float duration = 0;
    std::vector<TrackText> tracks;
};

}  // namespace

RECORD(ClipSpan, FIELDS(at, length, clip, blend))
RECORD(Shot, FIELDS(at, camera, blend))
RECORD(TrackText, FIELDS(name, kind, tag, object, muted, clips, signals, shots, spans, fields))
RECORD(TimelineText, FIELDS(duration, tracks))

namespace {

template <class Rows>
void sortByStart(Rows& rows) {
    std::stable_sort(rows.begin(), rows.end(),
                     [](const auto& a, const auto& b) { return a.at < b.at; });
}

void build(TimelineData& data, const Json& json, RecordReader& file) {
    TimelineText text;
    FieldTraits<TimelineText>::read(text, json, file);
    float last = 0;
    for (std::size_t i = 0; i < text.tracks.size(); ++i) {
        const ReadingAt place(file, text::join("tracks[", i, ']'));
        TrackText& told = text.tracks[i];
        // Copies the Track part alone; signals and fields stay behind in told and are handled
        // below.
        TimelineData::Track track = told;
        sortByStart(track.clips);
        sortByStart(track.shots);
        for (const auto& [name, rows] : told.fields) {
            const ReadingAt place(file, "fields." + name);
            const AnimatedField field = AnimatedField::read(name, file);
            KeyLine line = field.readKeys(rows, false, file);
            last = std::max(last, line.endTime());
            if (!line.empty()) track.lines.push_back({field, std::move(line)});
        }
        for (TimedCall& call : told.signals) {
            if (call.operation.empty()) continue;  // is in the log already
            last = std::max(last, call.time);
            // The index i fits data.tracks because each round adds exactly one track.
            data.signals.push_back({std::move(call), i});
        }
        for (const ClipSpan& clip : track.clips) last = std::max(last, clip.at + clip.length);
        for (const Shot& shot : track.shots) last = std::max(last, shot.at + shot.blend);
        for (const Vec2& span : track.spans) last = std::max(last, span.y);
        data.tracks.push_back(std::move(track));
    }
    std::stable_sort(data.signals.begin(), data.signals.end(),
                     [](const auto& a, const auto& b) { return a.call.time < b.call.time; });
    // Without a duration of its own the timeline ends with its latest row: a clip at 2 with length
    // 1.5 and a last key at 3 give 3.5.
    data.duration = text.duration > 0 ? text.duration : last;
}

std::unordered_map<std::string, std::shared_ptr<const TimelineData>> known;

}  // namespace

std::shared_ptr<const TimelineData> TimelineData::find(const std::string& name) {
    auto& entry = known[name];
    if (entry) return entry;
    const auto data = std::make_shared<TimelineData>();
    // Stored before reading, so a missing file is logged once and later calls get the same empty
    // data.
    entry = data;
    const std::string shown = text::join("timelines/", name, ".json");
    const auto path = assets::find("timelines", name);
    if (path.empty()) {
        logError(shown, ": there is no such file");
        return data;
    }
    const Json json = assets::readJson(path);
    RecordReader file(shown);
    if (!json.isNull()) build(*data, json, file);
    return data;
}

// Whoever still holds a timeline keeps it; the next find() reads the file again.
void TimelineData::forgetAll() { known.clear(); }
