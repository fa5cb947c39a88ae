/*
 * Turns an animator's JSON file into the AnimatorData that all animators naming it share.
 * AnimatorData::find() answers from a cache; at the first request the file is read into plain
 * records that still refer to each other by name, and Builder replaces those names by indices and
 * pointers. Mistakes in the file are reported with their place, and the part concerned is left out
 * or gets a fallback, so that the rest still plays. Callers receive the result as const.
 */
#include "engine/animation/animator_data.h"

#include <set>
#include <unordered_map>

#include "engine/core/assets.h"

// --- What a file says

namespace {

struct ParameterText {
    AnimatorParameter::Kind kind = AnimatorParameter::Kind::boolean;
    float value = 0;
};

struct TransitionText {
    std::string to;
    std::string when;  // "slash and speed > 0.5 and not dead"
    // Below 0 means not given, since 0 is a time that a file may ask for. buildTransitions() then
    // chooses.
    float after = -1;
    float blend = 0.1f;
};

struct StateText {
    // May stand beside `clips`; it then takes the place at 0 on the line.
    std::string clip;
    std::vector<Timed<std::string>> clips;  // [value of the parameter, clip]
    std::string blendBy;
    float speed = 1;
    std::string speedBy;
    std::vector<TransitionText> next;
};

struct LayerText {
    std::string name;
    float weight = 1;
    // Each is resolved by Animated::bonesOf(). An empty list leaves the layer all bones.
    std::vector<std::string> bones;
    std::string start;
    NamedValues<StateText> states;
    std::vector<TransitionText> fromAnyState;
};

struct AnimatorText {
    NamedValues<ParameterText> parameters;
    NamedValues<std::vector<std::string>> groups;
    // Of poses and clips only the names are used from here. Their contents are taken from the JSON
    // again, because named poses and "like" must be merged before a clip's fields are read.
    NamedValues<AnyValue> poses;
    NamedValues<AnyValue> clips;
    std::vector<LayerText> layers;
};

}  // namespace

/// "float" or ["float", 1]
template <>
struct FieldTraits<ParameterText> {
    static void read(ParameterText& field, const Json& from, FieldSource& source) {
        // In the order of Kind, as the index found becomes the enum's value: "float" is 2,
        // Kind::number.
        static constexpr const char* names[] = {"bool", "int", "float", "trigger"};
        const Json::List& pair = from.list();
        // Anything but a pair is taken as the bare name of a kind. ["int", 3] gives Kind::whole,
        // starting at 3.
        const int kind = fields::readEnum(pair.size() == 2 ? pair[0] : from, names, source);
        if (kind >= 0) field.kind = AnimatorParameter::Kind(kind);
        if (pair.size() != 2) return;
        if (!pair[1].isBool() && !pair[1].isNumber())
            source.wrong("true, false or a number", pair[1]);
        field.value = pair[1].toBool() ? 1 : pair[1].toFloat();
    }
    static void print(const ParameterText&, std::string&) {}
};

RECORD(TransitionText, FIELDS(to, when, after, blend))
RECORD(StateText, FIELDS(clip, clips, blendBy, speed, speedBy, next))
RECORD(LayerText, FIELDS(name, weight, bones, start, states, fromAnyState))
RECORD(AnimatorText, FIELDS(parameters, groups, poses, clips, layers))

// --- Putting it together

namespace {

using Condition = AnimatorData::Condition;
using Transition = AnimatorData::Transition;
using State = AnimatorData::State;
using Layer = AnimatorData::Layer;

/// The next word or comparison sign of a condition; takes it off the text.
std::string_view nextWord(std::string_view& text) {
    while (!text.empty() && text[0] == ' ') text.remove_prefix(1);
    // Without a further space find() gives npos and substr() takes the rest. An empty word
    // therefore means that the text has ended.
    const std::string_view word = text.substr(0, text.find(' '));
    text.remove_prefix(word.size());
    return word;
}

// Fills one AnimatorData from one file. The order in build() matters: conditions, `blendBy` and
// `speedBy` look up parameters, states look up clips, and a layer's bones are looked up among
// those that the clips have brought in. Parameters, then groups and clips, then layers is the
// order that satisfies all of these.
class Builder {
public:
    Builder(AnimatorData& data, RecordReader& file) : data(data), file(file) {}

    void build(const Json& json) {
        AnimatorText text;
        FieldTraits<AnimatorText>::read(text, json, file);
        for (const auto& [name, parameter] : text.parameters)
            data.parameters.push_back({name, parameter.kind, parameter.value});
        data.animated.groups = text.groups;
        for (const auto& [name, clip] : text.clips) buildClip(name, json);
        // Only after all clips are built is takenPoses complete.
        for (const auto& [name, pose] : text.poses)
            if (!takenPoses.contains(name)) file.wrong("a pose that a clip takes", Json(name));
        for (std::size_t i = 0; i < text.layers.size(); ++i) {
            const ReadingAt place(file, text::join("layers[", i, ']'));
            buildLayer(text.layers[i]);
        }
    }

private:
    void buildClip(const std::string& name, const Json& own) {
        const ReadingAt place(file, "clips." + name);
        ClipText text;
        FieldTraits<ClipText>::read(text, wholeClip(name, own), file);
        // Held by pointer, so that a clip keeps its address while the vector grows: Part::clip
        // refers to it.
        data.clips.push_back(std::make_unique<const Clip>(name, text, data.animated, file));
        const Clip& clip = *data.clips.back();
        data.movingBones |= clip.movingBones;
    }

    /// A clip with {"like": "other"} has everything of the other one that it doesn't replace.
    /// "figure/other" is a clip of another file.
    Json wholeClip(std::string_view name, const Json& from, int depth = 0) {
        // Done before any merging, because the clip's named poses belong to the file it stands in,
        // which may not be the file that asks for it.
        Json own = withWholePoses(from["clips"][name], from["poses"]);
        const Json* like = own.find("like");
        if (!like) return own;
        std::string_view wanted = like->text();
        const Json* source = &from;
        if (const auto slash = wanted.rfind('/'); slash != wanted.npos) {
            // From here on names are looked up in the other file, also a further "like" of the
            // clip found there.
            source = &otherFile(std::string(wanted.substr(0, slash)));
            // Cut at the last slash: "a/b/walk" is the clip "walk" of the file "a/b".
            wanted.remove_prefix(slash + 1);
        }
        constexpr int deepest = 8;  // a clip that is like itself ends here
        // The search ends with an empty table. Clips further up the chain still lay their own
        // members over it.
        if (!(*source)["clips"].has(wanted) || depth == deepest) {
            file.wrong("the name of another clip in \"like\"", *like);
            return Json::Table{};
        }
        Json whole = wholeClip(wanted, *source, depth + 1);
        // Members are replaced whole: a clip with "poses" of its own takes none of the other's.
        // "like" stays out because it has been followed already.
        for (const auto& [member, value] : own.table())
            if (member != "like") whole.set(member, value);
        return whole;
    }

    /// [0.3, "crouch", {"Head": …}] is the pose of that name in the same file, but for its head.
    Json withWholePoses(Json clip, const Json& named) {
        Json::List keys = clip["poses"].list();
        for (Json& key : keys) {
            const Json::List parts = key.list();
            // A pose that is written out in the key itself has nothing to be looked up.
            if (parts.size() < 2 || !parts[1].isText()) continue;
            if (!named.has(parts[1].text())) file.wrong("the name of one of the poses", parts[1]);
            Json pose = named[parts[1].text()];
            // Replaces single bones; those not mentioned keep the value of the named pose.
            if (parts.size() > 2)
                for (const auto& [bone, value] : parts[2].table()) pose.set(bone, value);
            // Whatever the name led to, the key ends up as a time and a table.
            key = Json::List{parts[0], pose.isTable() ? pose : Json::Table{}};
            takenPoses.emplace(parts[1].text());
        }
        if (!keys.empty()) clip.set("poses", std::move(keys));
        return clip;
    }

    const Json& otherFile(const std::string& name) {
        // Each file is read at most once per build, and one that isn't found stays an entry
        // without clips, which wholeClip() reports. The references returned stay good while more
        // files are added, since an unordered_map doesn't move its elements; wholeClip() relies on
        // that as it goes from file to file.
        const auto [place, isNew] = others.try_emplace(name);
        const auto path = assets::find("animators", name);
        if (isNew && !path.empty()) place->second = assets::readJson(path);
        return place->second;
    }

    void buildLayer(const LayerText& text) {
        Layer& layer = data.layers.emplace_back();
        layer.name = text.name;
        layer.weight = text.weight;
        // A layer begins with all bones. Once the file names some, it has to collect them from
        // none.
        if (!text.bones.empty()) layer.bones = 0;
        for (const std::string& name : text.bones)
            for (const std::string& bone : data.animated.bonesOf(name)) {
                const auto& all = data.animated.bones;
                // A bone's place in animated.bones is its bit in every BoneSet: the third one is 1
                // << 2, which is 4.
                const auto found = std::find(all.begin(), all.end(), bone);
                if (found == all.end())
                    file.wrong("a bone that some clip poses", Json(bone));
                else
                    layer.bones |= BoneSet(1) << (found - all.begin());
            }

        // All states get their names before any is built, since a transition may lead to one
        // further down the file. Both lists are in the same order, so one index serves for both
        // below.
        for (const auto& [name, state] : text.states) layer.states.push_back({.name = name});
        // Gives start index 0 a state to point to. It has no clips and so rests.
        if (layer.states.empty()) layer.states.push_back({.name = "None"});
        // stateNamed() reports an unknown name and gives -1, which max() turns into the first
        // state.
        if (!text.start.empty()) layer.start = std::max(0, stateNamed(layer, text.start));
        for (std::size_t i = 0; i < text.states.size(); ++i) {
            const ReadingAt place(file, "states." + text.states[i].first);
            buildState(layer, layer.states[i], text.states[i].second);
        }
        const ReadingAt place(file, "fromAnyState");
        // With a usual time of 0, a transition here that names neither a condition nor a time is
        // open at once.
        buildTransitions(layer, text.fromAnyState, 0, layer.fromAnyState);
    }

    void buildState(const Layer& layer, State& state, const StateText& text) {
        if (!text.clip.empty()) addPart(state, 0, text.clip);
        for (const auto& part : text.clips) addPart(state, part.time, part.value);
        // mixOf() walks the parts from low to high. Parts at the same value stay in the order of
        // the file.
        std::stable_sort(state.parts.begin(), state.parts.end(),
                         [](const auto& a, const auto& b) { return a.at < b.at; });
        state.speed = text.speed;
        state.speedBy = numberNamed(text.speedBy);
        state.blendBy = numberNamed(text.blendBy);
        // mixOf() uses `blendBy` as an index as soon as there are two parts, so without it only
        // the lowest part may stay.
        if (state.blendBy < 0 && state.parts.size() > 1) {
            file.wrong("\"blendBy\" for several clips", Json());
            state.parts.resize(1);
        }
        const ReadingAt place(file, "next");
        constexpr float atItsEnd = 1;
        buildTransitions(layer, text.next, atItsEnd, state.transitions);
    }

    void addPart(State& state, float at, const std::string& name) {
        const Clip* clip = data.clip(name);
        if (!clip) return file.wrong("the name of a clip", Json(name));
        state.parts.push_back({at, clip});
        // The bones of all parts together, from which AnimatorPlay::enter() knows what to fade.
        state.bones |= clip->bones;
    }

    /// Transitions without a condition need a time: `usualTime` unless they say another.
    void buildTransitions(const Layer& layer, const std::vector<TransitionText>& texts,
                          float usualTime, std::vector<Transition>& transitions) {
        for (std::size_t i = 0; i < texts.size(); ++i) {
            const ReadingAt place(file, text::join('[', i, ']'));
            const TransitionText& text = texts[i];
            Transition transition{.to = stateNamed(layer, text.to),
                                  .blend = std::max(text.blend, 0.0f)};
            // A time in the file wins. Otherwise a transition with a condition may open from 0 on,
            // and one without waits for `usualTime`: in a state's own list, {"to": "idle"} gets 1,
            // the end of the clip.
            transition.after = text.after >= 0 ? text.after : text.when.empty() ? usualTime : 0;
            // Read even if the target is unknown, so that mistakes in both are reported in one go.
            // A transition is kept only when both are right.
            const bool understood = readConditions(text.when, transition);
            if (transition.to >= 0 && understood) transitions.push_back(std::move(transition));
        }
    }

    // Takes the text apart word by word; conditions can only be joined by "and". "slash and speed
    // > 0.5 and not dead" gives three: slash unequal to 0, speed above 0.5, dead equal to 0. The
    // first mistake ends the reading with false, and the caller drops the whole transition.
    bool readConditions(std::string_view text, Transition& transition) {
        // Kept for the report, because nextWord() eats up `text`.
        const Json whole(text);
        while (!text.empty()) {
            std::string_view name = nextWord(text);
            const bool isNot = name == "not";
            if (isNot) name = nextWord(text);
            Condition condition{.parameter = data.parameter(name)};
            if (condition.parameter < 0) {
                file.wrong("the name of a parameter", Json(name));
                return false;
            }
            if (isNot) condition.test = Condition::Test::equal;
            const auto kind = data.parameters[std::size_t(condition.parameter)].kind;
            // A trigger asked for with "not" is 0 when the transition opens, so there is nothing
            // to use up.
            if (kind == AnimatorParameter::Kind::trigger && !isNot)
                transition.triggers.push_back(condition.parameter);

            std::string_view word = nextWord(text);
            bool understood = true;
            if (!word.empty() && word != "and") {
                // "not" and a comparison exclude each other: "not speed > 1" is refused.
                understood = !isNot && readComparison(word, nextWord(text), condition);
                word = nextWord(text);
            }
            if (!understood || (!word.empty() && word != "and")) {
                file.wrong("a condition like \"slash and speed > 0.5 and not dead\"", whole);
                return false;
            }
            transition.conditions.push_back(condition);
        }
        return true;
    }

    static bool readComparison(std::string_view sign, std::string_view number,
                               Condition& condition) {
        // In the order of Condition::Test, as the place found becomes the test: "<=" is 3, atMost.
        static constexpr std::string_view signs[] = {">", ">=", "<", "<=", "==", "!="};
        const auto found = std::find(std::begin(signs), std::end(signs), sign);
        std::string error;
        const Json value = Json::parse(number, error);
        // An unknown sign gives a number past the last test here. The result is then false, and
        // the condition is thrown away.
        condition.test = Condition::Test(found - std::begin(signs));
        condition.value = value.toFloat();
        return found != std::end(signs) && value.isNumber();
    }

    int stateNamed(const Layer& layer, const std::string& name) {
        for (std::size_t i = 0; i < layer.states.size(); ++i)
            if (layer.states[i].name == name) return int(i);
        file.wrong("the name of a state in this layer", Json(name));
        return -1;
    }

    // An empty name means that nothing was asked for and gives -1 without a report; an unknown one
    // gives -1, too, but is reported.
    int numberNamed(const std::string& name) {
        const int found = name.empty() ? -1 : data.parameter(name);
        if (!name.empty() && found < 0) file.wrong("the name of a parameter", Json(name));
        return found;
    }

    AnimatorData& data;
    RecordReader& file;
    std::unordered_map<std::string, Json> others;
    std::set<std::string> takenPoses;
};

std::unordered_map<std::string, std::shared_ptr<const AnimatorData>> known;

}  // namespace

std::shared_ptr<const AnimatorData> AnimatorData::find(const std::string& name) {
    auto& entry = known[name];
    if (entry) return entry;
    const auto data = std::make_shared<AnimatorData>();
    // Entered before the file is read, so a missing or broken one is remembered as well and not
    // tried again at each request. `data` is the writable way to the same object while it is
    // built.
    entry = data;
    data->file = text::join("animators/", name, ".json");
    const auto path = assets::find("animators", name);
    if (path.empty()) {
        logError(data->file, ": there is no such file");
        return data;
    }
    const Json json = assets::readJson(path);
    RecordReader file(data->file);
    // Null leaves the data without layers, which keeps Animator::logOnce() silent about names in
    // it.
    if (!json.isNull()) Builder(*data, file).build(json);
    return data;
}

// Data in use lives on through the pointers that animators hold. They change over only when a new
// AnimatorPlay is made.
void AnimatorData::forgetAll() { known.clear(); }

int AnimatorData::parameter(std::string_view name) const {
    for (std::size_t i = 0; i < parameters.size(); ++i)
        if (parameters[i].name == name) return int(i);
    return -1;
}

// `layer` must be a valid index; only the name may be unknown.
int AnimatorData::state(int layer, std::string_view name) const {
    const auto& states = layers[std::size_t(layer)].states;
    for (std::size_t i = 0; i < states.size(); ++i)
        if (states[i].name == name) return int(i);
    return -1;
}

const Clip* AnimatorData::clip(std::string_view name) const {
    for (const auto& clip : clips)
        if (clip->name == name) return clip.get();
    return nullptr;
}

void AnimatorData::logOnce(const std::string& place, std::string_view what) const {
    if (std::find(logged.begin(), logged.end(), place) != logged.end()) return;
    logged.push_back(place);
    logError(file, ": ", place, ": ", what);
}
