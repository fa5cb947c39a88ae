/*
 * Turns a clip's text into data that is quick to sample: events sorted on a scale from 0 to 1, key
 * lines for travel and fields, and a table of bone poses taken at even steps. The constructor
 * settles the length first, because events and pose frames are measured against it. Bones and
 * fields take their numbers from the shared Animated table, which a clip extends with names it
 * does not find there, so the order of building decides the numbers. Later, travel() reads the key
 * lines, whose times are still in seconds.
 */
#include "engine/animation/clip.h"

RECORD(ClipText, FIELDS(length, loop, mirror, events, move, turn, poses, fields))

namespace {

constexpr float framesPerSecond = 60;
constexpr float mostFrames = 4096;
constexpr float shortestClip = 0.01f;

float lastTime(const ClipText& text) {
    float last = 0;
    auto look = [&](const auto& rows) {
        for (const auto& row : rows) last = std::max(last, row.time);
    };
    look(text.events);
    look(text.move);
    look(text.turn);
    look(text.poses);
    for (const auto& [name, rows] : text.fields) look(rows);
    return last;
}

template <class V>
KeyLine lineThrough(const std::vector<Timed<V>>& rows) {
    std::vector<KeyLine::Key> keys(rows.size());
    for (std::size_t i = 0; i < rows.size(); ++i) {
        keys[i].time = rows[i].time;
        if constexpr (std::is_same_v<V, Vec3>)
            keys[i].value = Vec4(rows[i].value, 0);
        else
            keys[i].value.x = rows[i].value;
    }
    return KeyLine(std::move(keys));
}

/// "ArmL" for "ArmR" and the other way round; of a path the first name counts.
std::string otherSide(std::string bone) {
    // Only the letter before the first slash counts: "ArmL/Hand" becomes "ArmR/Hand", while
    // "Spine" stays as it is.
    const std::size_t end = std::min(bone.find('/'), bone.size());
    if (end == 0) return bone;
    char& side = bone[end - 1];
    if (side == 'L' || side == 'R') side = side == 'L' ? 'R' : 'L';
    return bone;
}

}  // namespace

void FieldTraits<BonePose>::read(BonePose& field, const Json& from, FieldSource& source) {
    if (from.isList()) {
        field.turns = true;
        return FieldTraits<Vec3>::read(field.turn, from, source);
    }
    if (!from.isTable())
        return source.wrong("[x, y, z] or a table with \"turn\" and \"move\"", from);
    for (const auto& [name, value] : from.table()) {
        source.enter(name);
        if (name == "turn" || name == "move") {
            (name == "turn" ? field.turns : field.moves) = true;
            FieldTraits<Vec3>::read(name == "turn" ? field.turn : field.move, value, source);
        } else {
            // No return here: leave() has to follow each enter(), for a wrong name too.
            source.wrong("\"turn\" or \"move\"", value);
        }
        source.leave();
    }
}

Clip::Clip(std::string ownName, const ClipText& text, Animated& all, RecordReader& file)
    : name(std::move(ownName)), loops(text.loop), events(text.events) {
    length = std::max(text.length > 0 ? text.length : lastTime(text), shortestClip);
    std::erase_if(events, [](const TimedCall& event) { return event.operation.empty(); });
    for (TimedCall& event : events) {
        if (event.time < 0 || event.time > length)
            file.wrong(text::join("a time inside the clip for ", event.operation), event.time);
        // In a clip of 2 seconds an event at 0.5 lands at 0.25. One that was reported as outside
        // still stays, moved to the nearer end.
        event.time = clamp01(event.time / length);
    }
    // Stable, so that events at the same moment keep the order of the file.
    std::stable_sort(events.begin(), events.end(),
                     [](const TimedCall& a, const TimedCall& b) { return a.time < b.time; });
    way = lineThrough(text.move);
    heading = lineThrough(text.turn);
    readFields(text, all, file);
    bakePoses(text, all, file);
}

void Clip::readFields(const ClipText& text, Animated& all, RecordReader& file) {
    for (const auto& told : text.fields) {
        const std::string& field = told.first;
        const ReadingAt place(file, "fields." + field);
        const auto known =
            std::find_if(all.fields.begin(), all.fields.end(),
                         [&](const AnimatedField& one) { return one.name == field; });
        // Taken before the push_back, which may invalidate the iterator. For a new field it equals
        // the old size, which is just the index that the field gets.
        const auto number = std::size_t(known - all.fields.begin());
        if (known == all.fields.end()) all.fields.push_back(AnimatedField::read(field, file));
        KeyLine line = all.fields[number].readKeys(told.second, loops, file);
        if (!line.empty()) fields.push_back({number, std::move(line)});
    }
}

void Clip::bakePoses(const ClipText& text, Animated& all, RecordReader& file) {
    struct Keys {
        std::vector<KeyLine::Key> turn, move;
    };
    std::vector<Keys> keys(mostBones);
    // Seen in a mirror, x changes its sign, and so do turns about the two other axes.
    const Vec3 turnSide = text.mirror ? Vec3(1, -1, -1) : Vec3(1);
    const Vec3 moveSide = text.mirror ? Vec3(-1, 1, 1) : Vec3(1);
    const auto addKey = [&](const std::string& bone, float time, const BonePose& offset) {
        const auto known = std::find(all.bones.begin(), all.bones.end(), bone);
        const auto number = std::size_t(known - all.bones.begin());
        // The set has 64 bits and the key table as many rows, so a bone numbered 64 would shift
        // too far and write past the end. The limit counts the bones of all clips that share the
        // table.
        if (number >= mostBones)
            return file.wrong(text::join("at most ", mostBones, " bones"), Json(bone));
        if (known == all.bones.end()) all.bones.push_back(bone);
        const auto bit = BoneSet(1) << number;
        bones |= bit;
        if (offset.turns) keys[number].turn.push_back({time, Vec4(offset.turn * turnSide, 0)});
        if (!offset.moves) return;
        keys[number].move.push_back({time, Vec4(offset.move * moveSide, 0)});
        movingBones |= bit;
    };
    for (const auto& pose : text.poses)
        for (const auto& [name, offset] : pose.value)
            for (const std::string& bone : all.bonesOf(name))
                addKey(text.mirror ? otherSide(bone) : bone, pose.time, offset);

    width = std::size_t(std::popcount(bones));
    // Half a second gives 30 steps and so 31 frames. There are at least two, since moment() always
    // reads a frame and the one after it. Beyond 4096 steps, about 68 seconds, the frames lie
    // farther apart instead of growing in number.
    frames = int(std::clamp(std::ceil(length * framesPerSecond), 1.0f, mostFrames)) + 1;
    poses.resize(std::size_t(frames) * width);
    std::size_t place = 0;
    // A bone's column is its rank among the clip's own bones: with bones 2 and 5 the width is 2
    // and they take columns 0 and 1.
    forEachBone(bones, [&](std::size_t bone) {
        const KeyLine turn(std::move(keys[bone].turn), loops),
            move(std::move(keys[bone].move), loops);
        for (int frame = 0; frame < frames; ++frame) {
            // Divided by the steps, not the frames, so that the last frame falls on the clip's
            // end.
            const float time = length * float(frame) / float(frames - 1);
            poses[std::size_t(frame) * width + place] = {fromEuler(Vec3(turn.at(time))),
                                                         Vec3(move.at(time))};
        }
        ++place;
    });
}

BoneOffset Clip::travel(float from, float to) const {
    const Quat start = turnAbout(axis::up, heading.at(from * length).x);
    const Quat end = turnAbout(axis::up, heading.at(to * length).x);
    const Vec3 move = Vec3(way.at(to * length) - way.at(from * length));
    // The way is told in the space of the clip's start; undoing the heading at `from` gives it as
    // the figure sees it then. A heading going from 30 to 50 leaves a turn of 20.
    return {glm::inverse(start) * end, glm::inverse(start) * move};
}
