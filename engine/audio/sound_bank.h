#pragma once
#include <deque>
#include <set>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "engine/audio/tune.h"
#include "engine/core/curve.h"
#include "engine/core/record_reader.h"

// What bank files say; docs/audio.md is their handbook.

/// Something about a sound that goes with a parameter.
struct SoundFollow {
    enum class Property { volume, pitch };

    std::string parameter;
    Property changes = Property::volume;
    Curve factor;  // over the parameter's value; without points it is the value itself
};
ENUM_NAMES(SoundFollow::Property, "volume", "pitch")

/// One sound of an event. Instead of a table a file may have just the name of a tone.
struct BankSound {
    // One of these is what is heard.
    std::string file;  // assets/audio/NAME.wav or NAME.ogg
    Tone tone;
    Tune tune;  // in the event's tempo

    float volume = 1;  // sounds with the same one seem equally loud
    float pitch = 1;
    float pitchSpread = -1;  // each time higher or lower by up to this part; below 0 the group's
    bool loop = false;
    float near = 10, far = 45;  // fully heard up to here, not at all from there on
    // Groups of states or switches, each with the values that will do.
    NamedValues<std::vector<std::string>> when, unless;
    std::vector<SoundFollow> follow;

    // Found out by the bank.
    float tempo = 0;
    int number = 0;    // sounds that have a named tone share it, and with it what is rendered
    float length = 0;  // in seconds
    Samples recorded;
};
template <>
struct FieldTraits<BankSound> {
    static void read(BankSound& field, const Json& from, FieldSource& source);
    static void print(const BankSound& field, std::string& to);
};

/// What a name stands for. Instead of a table a file may have just the list of its sounds.
struct BankEvent {
    std::string sameAs;  // in a file an event can be just the name of another one

    std::string group = "effects";
    std::vector<BankSound> sounds;
    std::vector<std::string> stops;    // events on the same object, or music wherever it is
    std::string then;                  // the event that follows when this one has ended by itself
    std::vector<std::string> forgets;  // states that lose their value when it begins
    bool goesOn = false;               // posted again while it sounds there, it is left alone
    int most = 4;                      // at once: one more ends the oldest; loops aren't counted

    // Instead of sounds of its own: the events for each value of a state. They also begin when the
    // state is set, and stay when it gets a value that has none.
    std::string byState;
    NamedValues<std::vector<std::string>> choices;
    const std::vector<std::string>* chosenFor(std::string_view value) const;

    // For music.
    float tempo = 0;
    int beatsPerBar = 4;
    NamedValues<std::vector<int>> cues;  // beats, counted anew in each round of a loop

    std::string name;  // found out by the bank; the first, when others sound the same
};

template <>
struct FieldTraits<BankEvent> {
    static void read(BankEvent& field, const Json& from, FieldSource& source);
    static void print(const BankEvent& field, std::string& to);
};

/// What the sounds of many events have in common.
struct SoundGroup {
    float volume = 1;
    std::string volumeParameter;  // a slider from 0 to 1, whose steps the ear finds even
    bool everywhere = false;      // not at a place in the world
    bool alone = false;           // a new event of this group ends the others
    float fade = 0.05f;           // seconds to come and go when it is stopped or a state changes
    bool onBeat = false;          // loops that join by a state do so on a beat, and at once
    float echo = 0;
    float pitchSpread = 0;
    NamedValues<float> ducks;  // groups that are quieter while this one sounds, by this factor
};

/// One file.
struct BankFile {
    std::vector<std::string> also;  // banks that are read with this one
    NamedValues<Tone> tones;
    std::vector<std::string> inTune;  // tones that are played at their pitch, whatever the group's
                                      // pitchSpread is: they would clash with the music
    NamedValues<SoundGroup> groups;
    NamedValues<float> parameters;      // their first values
    NamedValues<std::string> triggers;  // to events
    NamedValues<BankEvent> events;
};

/// Lets tables with text keys be searched without making a text.
struct TextHash : std::hash<std::string_view> {
    using is_transparent = void;
};
template <class V>
using TextTable = std::unordered_map<std::string, V, TextHash, std::equal_to<>>;

class SoundBank {
public:
    /// Reads a bank and those that it names in "also", which may use its tones and groups.
    /// Mistakes are lines in the log.
    explicit SoundBank(std::string_view name);

    /// By name, else by the first pattern that fits; none for an unknown event. Allocates nothing.
    const BankEvent* find(std::string_view event) const;
    /// Whether some sound or event depends on this group of states, or this parameter.
    bool uses(std::string_view stateOrParameter) const { return used.contains(stateOrParameter); }
    /// Whether it is told by its full name.
    bool names(std::string_view event) const { return named.contains(event); }
    const SoundGroup& groupOf(const BankEvent& event) const {
        return groups.find(event.group)->second;
    }

    std::vector<const BankSound*> sounds;    // by their numbers
    std::vector<const BankEvent*> choosers;  // the events that choose by a state
    TextTable<std::string> triggers;
    TextTable<float> parameters;
    TextTable<SoundGroup> groups;

private:
    using ReadFile = std::pair<std::string, BankFile>;
    void read(std::string_view name, std::deque<ReadFile>& files);
    void addEvents(BankFile& file, RecordReader reader);
    void add(const std::string& name, BankEvent event, RecordReader& reader);
    void finish(BankSound& sound, float tempo, RecordReader& reader);
    void finish(Tone& tone, RecordReader& reader);

    std::deque<BankEvent> events;
    TextTable<const BankEvent*> named;
    std::vector<std::pair<std::string, const BankEvent*>> patterns;
    TextTable<Tone> tones;
    std::set<std::string, std::less<>> used, inTune;
};
