/*
 * Builds a sound bank from JSON files in two rounds. First read follows the "also" lists and pools
 * tones, groups, parameters and triggers; then addEvents checks and completes the events of each
 * file, and find can look them up by name or pattern. Last, the constructor numbers the sounds,
 * notes which states and parameters matter and logs events that are named but unknown. Other
 * tables point into the events, so these live in a deque, whose elements stay in place as it
 * grows, and their lists of sounds must not change after the numbering.
 */
#include "engine/audio/sound_bank.h"

#include "engine/audio/recording.h"
#include "engine/core/assets.h"

// What the bank works out itself, such as a sound's length and number or an event's name, is left
// out of these lists.
RECORD(SoundFollow, FIELDS(parameter, changes, factor))
RECORD(BankSound,
       FIELDS(file, tone, tune, volume, pitch, pitchSpread, loop, near, far, when, unless, follow))
RECORD(BankEvent, FIELDS(group, sounds, stops, then, forgets, goesOn, most, byState, choices, tempo,
                         beatsPerBar, cues))
RECORD(SoundGroup,
       FIELDS(volume, volumeParameter, everywhere, alone, fade, onBeat, echo, pitchSpread, ducks))
RECORD(BankFile, FIELDS(also, tones, inTune, groups, parameters, triggers, events))

void FieldTraits<BankSound>::read(BankSound& field, const Json& from, FieldSource& source) {
    // With only a name the tone has no layers yet; finish copies them from the bank's tones.
    if (from.isText())
        field.tone.name = from.toText();
    else if (from.isTable())
        fields::readAll(&field, typeOf<BankSound>(), from, source);
    else
        source.wrong("a table or the name of a tone", from);
}
void FieldTraits<BankSound>::print(const BankSound& field, std::string& to) {
    fields::printAll(&field, typeOf<BankSound>(), to);
}

void FieldTraits<BankEvent>::read(BankEvent& field, const Json& from, FieldSource& source) {
    // A name is only noted here and resolved by add. A list sets the sounds alone, so group, tempo
    // and the rest keep their defaults.
    if (from.isText())
        field.sameAs = from.toText();
    else if (from.isList())
        FieldTraits<std::vector<BankSound>>::read(field.sounds, from, source);
    else if (from.isTable())
        fields::readAll(&field, typeOf<BankEvent>(), from, source);
    else
        source.wrong("a table, a list of sounds or the name of another event", from);
}
void FieldTraits<BankEvent>::print(const BankEvent& field, std::string& to) {
    fields::printAll(&field, typeOf<BankEvent>(), to);
}

namespace {

/// "*Step" fits "KnightStep"; each star stands for any letters, also none.
bool fits(std::string_view pattern, std::string_view name) {
    // The text before the star must match as it stands. Then the rest of the pattern is tried at
    // each later place of the name: for "*Step", "KnightStep" is shortened letter by letter until
    // "Step" is left. Further stars are handled by the recursion.
    const auto star = pattern.find('*');
    if (star == pattern.npos) return pattern == name;
    if (!name.starts_with(pattern.substr(0, star))) return false;
    pattern.remove_prefix(star + 1);
    for (name.remove_prefix(star);; name.remove_prefix(1)) {
        // Tried once more when the name is used up, so that "Knight*" also fits "Knight". Only
        // after that may an empty name end the loop, as no letter is left to remove.
        if (fits(pattern, name)) return true;
        if (name.empty()) return false;
    }
}

template <class V>
void addAll(const NamedValues<V>& from, TextTable<V>& to) {
    // A later value replaces an earlier one. As read stores a file's own tables before it follows
    // "also", the file that is read later wins when both use a name.
    for (const auto& [name, value] : from) to.insert_or_assign(name, value);
}

template <class Number>
void keepWithin(const char* field, Number& value, Number least, Number most, RecordReader& reader) {
    // Both limits are allowed. Anything outside is reported with the value as told and then moved
    // to the nearer limit, so loading goes on.
    if (value >= least && value <= most) return;
    reader.enter(field);
    reader.wrong(text::join("a number from ", least, " to ", most), Json(value));
    reader.leave();
    value = std::clamp(value, least, most);
}

}  // namespace

const std::vector<std::string>* BankEvent::chosenFor(std::string_view value) const {
    // nullptr means that the value isn't among the choices; an empty list means that it is, but
    // with no event to begin.
    for (const auto& [name, events] : choices)
        if (name == value) return &events;
    return nullptr;
}

SoundBank::SoundBank(std::string_view name) {
    // Present before any file is read, because add falls back on it and groupOf looks groups up
    // without a check. A file can still replace its settings.
    groups.emplace("effects", SoundGroup{});
    std::deque<ReadFile> files;
    read(name, files);
    for (auto& [path, told] : files) addEvents(told, RecordReader(path));
    const auto expectEvent = [&](const char* use, const std::string& event) {
        if (!find(event)) logError("No sound bank has the event \"", event, "\", which is ", use);
    };
    TextTable<int> numbers;  // of named tones
    for (BankEvent& event : events) {
        for (BankSound& sound : event.sounds) {
            // The number is the next free place in `sounds`, unless a sound before it had the same
            // named tone. Tone "hit", a file and "hit" again get 0, 1 and 0, and only the first
            // two are put in the list.
            sound.number = int(sounds.size());
            if (!sound.tone.name.empty())
                sound.number = numbers.emplace(sound.tone.name, sound.number).first->second;
            if (sound.number == int(sounds.size())) sounds.push_back(&sound);
            for (const auto& [group, values] : sound.when) used.insert(group);
            for (const auto& [group, values] : sound.unless) used.insert(group);
            for (const SoundFollow& follow : sound.follow) used.insert(follow.parameter);
        }
        if (!event.choices.empty()) choosers.push_back(&event);
        used.insert(event.byState);
        if (!event.then.empty()) expectEvent("to follow another", event.then);
        for (const std::string& stopped : event.stops) expectEvent("to be stopped", stopped);
        // Unknown names are logged first and then taken out, so the choices hold only events that
        // find knows. Those in `then` and `stops` stay as told.
        for (auto& [value, chosen] : event.choices) {
            for (const std::string& one : chosen) expectEvent("to be chosen", one);
            std::erase_if(chosen, [&](const std::string& one) { return !find(one); });
        }
    }
    for (const auto& [trigger, event] : triggers) expectEvent("to be triggered", event);
    for (const auto& [name, group] : groups) used.insert(group.volumeParameter);
}

/// Tones and groups are known before the first event is added: any file may use them.
void SoundBank::read(std::string_view name, std::deque<ReadFile>& files) {
    const auto path = assets::find("audio", name);
    if (path.empty()) return logError("There is no sound bank \"", name, '"');
    const std::string shortName = assets::shortName(path);
    // A file enters the list before its "also" is followed, so two banks that name each other end
    // here instead of reading one another forever.
    for (const ReadFile& file : files)
        if (file.first == shortName) return;
    const Json json = assets::readJson(path);
    if (json.isNull()) return;

    RecordReader reader(shortName);
    // This reference is used until the last line, while the calls for other banks add to `files`;
    // a deque keeps it valid, a vector might move the element.
    BankFile& file = files.emplace_back(shortName, BankFile{}).second;
    FieldTraits<BankFile>::read(file, json, reader);
    addAll(file.tones, tones);
    inTune.insert(file.inTune.begin(), file.inTune.end());
    // Raised without a word in the log, and before the groups are copied into the bank: a fade of
    // 0 becomes 0.01 seconds.
    for (auto& [group, told] : file.groups) told.fade = std::max(told.fade, 0.01f);
    addAll(file.groups, groups);
    addAll(file.parameters, parameters);
    addAll(file.triggers, triggers);
    for (const std::string& other : file.also) read(other, files);
}

// Moves the events out of the file, so it can run only once for each. Every enter needs its leave,
// or later mistakes would be reported at the wrong place.
void SoundBank::addEvents(BankFile& file, RecordReader reader) {
    reader.enter("events");
    for (auto& [event, told] : file.events) {
        reader.enter(event);
        add(event, std::move(told), reader);
        reader.leave();
    }
}

void SoundBank::add(const std::string& name, BankEvent event, RecordReader& reader) {
    const BankEvent* added = nullptr;
    if (!event.sameAs.empty()) {
        // Only events added before can be found, so names can't refer to each other in a circle.
        // The new name then points to the same event, which keeps its first name.
        added = find(event.sameAs);
        if (!added) return reader.wrong("an event told before", Json(event.sameAs));
    } else {
        if (!groups.contains(event.group)) {
            reader.wrong("the name of a group", Json(event.group));
            event.group = "effects";
        }
        const bool hasTunes = std::any_of(event.sounds.begin(), event.sounds.end(),
                                          [](const BankSound& one) { return !one.tune.empty(); });
        // A tune's length is divided by the tempo, so an event with tunes needs at least 10;
        // without tunes, 0 will do.
        keepWithin("tempo", event.tempo, hasTunes ? 10.0f : 0.0f, 1000.0f, reader);
        keepWithin("beatsPerBar", event.beatsPerBar, 1, 64, reader);
        keepWithin("most", event.most, 1, 64, reader);
        for (std::size_t i = 0; i < event.sounds.size(); ++i) {
            reader.enter(text::join("sounds[", i, ']'));
            finish(event.sounds[i], event.tempo, reader);
            reader.leave();
        }
        // What has no length can't be heard; the rest of the event still is.
        std::erase_if(event.sounds, [](const BankSound& sound) { return sound.length <= 0; });
        event.name = name;
        added = &events.emplace_back(std::move(event));
    }
    // Patterns are kept in the order they are added, which is also the order in which find tries
    // them. Of two events with the same full name the first stays.
    if (name.find('*') != name.npos)
        patterns.emplace_back(name, added);
    else if (!named.emplace(name, added).second)
        reader.wrong("each event once", Json(name));
}

// Fills in what playing needs, above all the length. A file goes before a tune and a tune before a
// tone; whatever can't be used leaves the length at 0, by which add drops the sound.
void SoundBank::finish(BankSound& sound, float tempo, RecordReader& reader) {
    keepWithin("pitch", sound.pitch, 0.01f, 100.0f, reader);
    keepWithin("pitchSpread", sound.pitchSpread, -1.0f, 0.9f, reader);
    const bool hasNotes = !sound.tune.empty() || inTune.contains(sound.tone.name);
    // Below 0 would mean the group's spread, which would put notes out of tune. A spread that the
    // sound itself asks for is kept.
    if (sound.pitchSpread < 0 && hasNotes) sound.pitchSpread = 0;
    sound.tempo = tempo;
    if (!sound.file.empty()) {
        auto path = assets::find("audio", sound.file, ".wav");
        if (path.empty()) path = assets::find("audio", sound.file, ".ogg");
        if (path.empty()) return reader.wrong("the name of a .wav or .ogg file", Json(sound.file));
        sound.recorded = readRecording(path);
        sound.length = sound.recorded.length();
    } else if (!sound.tune.empty()) {
        for (TunePart& part : sound.tune) {
            finish(part.tone, reader);
            keepWithin("step", part.step, 0.01f, 100.0f, reader);
            const Notes read = synth::readNotes(part.notes);
            if (!read.wrongWord.empty())
                reader.wrong("notes like c4, f#3 or a2+e3", Json(read.wrongWord));
        }
        // Beats become seconds: 8 beats at tempo 120 last 4 seconds.
        sound.length = synth::beats(sound.tune) * 60 / tempo;
        constexpr float longest = 600;
        if (sound.length <= 0 || sound.length > longest) {
            reader.wrong(text::join("a tune that lasts, up to ", longest, " seconds"),
                         Json(sound.length));
            sound.length = 0;
        }
    } else if (!sound.tone.layers.empty() || !sound.tone.name.empty()) {
        finish(sound.tone, reader);
        sound.length = sound.tone.length();
    } else {
        reader.wrong("a file, a tone or a tune", Json());
    }
}

void SoundBank::finish(Tone& tone, RecordReader& reader) {
    if (!tone.name.empty()) {
        const auto named = tones.find(tone.name);
        if (named == tones.end()) return reader.wrong("the name of a tone", Json(tone.name));
        // Replaces any layers told beside the name. This is a copy, and the limits below change
        // only it: the bank's tone stays as told, so a mistake in it is reported at each use.
        tone.layers = named->second.layers;
    }
    for (ToneLayer& layer : tone.layers) {
        constexpr float longest = 60;
        keepWithin("start", layer.start, 0.0f, longest, reader);
        keepWithin("attack", layer.attack, 0.0f, longest, reader);
        keepWithin("hold", layer.hold, 0.0f, longest, reader);
        keepWithin("decay", layer.decay, 0.0f, longest, reader);
        keepWithin("pitch", layer.pitch, 1.0f, 20000.0f, reader);
    }
}

const BankEvent* SoundBank::find(std::string_view event) const {
    // A full name goes before any pattern, however early the pattern was told. add relies on this
    // search too, while the bank is still being filled.
    if (const auto found = named.find(event); found != named.end()) return found->second;
    for (const auto& [pattern, told] : patterns)
        if (fits(pattern, event)) return told;
    return nullptr;
}
