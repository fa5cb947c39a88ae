#include "engine/audio/sound_mixer.h"

namespace {

// Room for all that sounds at once is made at the start: posting allocates nothing.
constexpr std::size_t mostPlayings = 256;
constexpr std::size_t mostVoices = 512;

/// A short sound that comes later than this would only confuse.
constexpr double latestStart = 0.25;
/// Music may run this far from its musical time before the time is set right.
constexpr double longestDrift = 0.05;
/// A layer of music that joins is fully there after these seconds. It starts as much before the
/// beat.
constexpr float layerFade = 0.06f;
/// Of one event, so close together, more than `most` can't be told apart: the last are left out.
constexpr double shortestGap = 0.08;
/// Seconds in which other groups get quieter, and are back again.
constexpr float duckDown = 0.12f, duckUp = 0.9f;

/// A slider's whole way changes the volume by so many decibels: equal steps sound equal.
constexpr float sliderRange = 30;

/// How much of a group's fade passes before the next music begins: two tunes at once are none.
constexpr double turn = 0.7;

float atSlider(float place) {
    return place > 0 ? std::pow(10.0f, (place - 1) * sliderRange / 20) : 0;
}

/// The number of the beat that is heard next or just now.
double beatAt(double seconds, float tempo) {
    return std::floor((seconds + double(layerFade)) * double(tempo) / 60);
}

template <class V, class Value>
void assign(TextTable<V>& table, std::string_view name, const Value& value) {
    const auto known = table.find(name);
    if (known != table.end())
        known->second = value;
    else
        table.emplace(name, value);
}

}  // namespace

SoundMixer::SoundMixer(std::string_view bankName, Audio::Output output,
                       const std::filesystem::path& recording)
    : bank(bankName), parameters(bank.parameters) {
    playings.reserve(mostPlayings);
    voices.reserve(mostVoices);
    ended.reserve(mostPlayings);
    silenced.reserve(mostPlayings);
    for (const auto& [name, group] : bank.groups) ducked.emplace(name, 1.0f);
    if (output == Audio::Output::silent && recording.empty()) return;
    card = SoundCard::open(bank, recording);
    if (!card) logInfo("No sound card: the game is silent");
}

SoundMixer::~SoundMixer() {
    for (const Playing& playing : playings) traceRounds(playing);
}

PlayingId SoundMixer::post(std::string_view name, const Ref<SceneObject>& on, MusicSign sign,
                           std::function<void(const MusicMoment&)> callback) {
    const BankEvent* event = bank.find(name);
    logTrace("Sound: ", name, " at ", passed, " s");
    if (!event) {
        logOnce("No sound bank has the event", name);
        return 0;
    }
    if (!event->choices.empty()) return postChosen(*event, on);
    return start(*event, on, sign, std::move(callback));
}

void SoundMixer::logOnce(std::string_view what, std::string_view name) {
    if (unknown.contains(name)) return;
    unknown.emplace(name);
    logInfo(what, " \"", name, '"');
}

void SoundMixer::expectUsed(std::string_view stateOrParameter) {
    if (!bank.uses(stateOrParameter)) logOnce("No sound depends on", stateOrParameter);
}

PlayingId SoundMixer::start(const BankEvent& event, const Ref<SceneObject>& on, MusicSign sign,
                            std::function<void(const MusicMoment&)> callback) {
    const bool isEverywhere = bank.groupOf(event).everywhere;
    if (event.goesOn && !callback)
        for (Playing& playing : playings) {
            if (playing.event != &event || playing.ending) continue;
            if (!isEverywhere && playing.on != on) continue;
            playing.on = on;  // its switches count from now on
            playing.hasObject = bool(on);
            return playing.id;
        }
    for (const std::string& group : event.forgets)
        if (const auto set = states.find(group); set != states.end()) set->second.clear();
    const bool takesTurn = stopOthers(event, on);

    const PlayingId id = ++lastId;
    if (playings.size() == mostPlayings || !makeRoom(event)) return id;
    const float groupSpread = bank.groupOf(event).pitchSpread;
    bool sounds = event.sounds.empty() && event.tempo > 0;  // music that only keeps time
    for (const BankSound& sound : event.sounds) {
        // A loop may come and go with the states; a short sound is there or not.
        const bool wanted = fits(sound, on);
        if ((!wanted && !sound.loop) || voices.size() == mostVoices) continue;
        const float most = sound.pitchSpread < 0 ? groupSpread : sound.pitchSpread;
        const float spread = random.range(-most, most);
        voices.push_back({id, &sound, sound.pitch * (1 + spread), wanted ? 1.0f : 0.0f});
        if (on) voices.back().position = Vec3(placeOf(on)[3]);
        sounds = true;
    }
    if (sounds)
        playings.push_back({.id = id,
                            .event = &event,
                            .on = on,
                            .hasObject = bool(on),
                            .isOfWorld = Clock::timeScale() > 0 && !isEverywhere,
                            .began = passed,
                            .time = takesTurn ? -turn * double(bank.groupOf(event).fade) : 0,
                            .sign = sign,
                            .callback = std::move(callback)});
    return id;
}

/// False when the event sounds so often just now that one more adds nothing.
bool SoundMixer::makeRoom(const BankEvent& event) {
    if (event.sounds.empty() || event.sounds.front().loop) return true;
    int count = 0;
    Playing* oldest = nullptr;
    for (Playing& playing : playings) {
        if (playing.event != &event || playing.ending) continue;
        if (!oldest) oldest = &playing;
        ++count;
    }
    if (count < event.most) return true;
    if (oldest->time < shortestGap) return false;
    oldest->ending = true;
    return true;
}

/// True when something of a group that sounds alone has to end first.
bool SoundMixer::stopOthers(const BankEvent& event, const Ref<SceneObject>& on) {
    // On the same object a loop begins anew: twice it would only be louder, and not all would end.
    const bool goesRound = !event.sounds.empty() && event.sounds.back().loop;
    for (Playing& playing : playings)
        if (goesRound && playing.event == &event && playing.on == on) playing.ending = true;
    for (const std::string& name : event.stops) {
        const BankEvent* stopped = bank.find(name);
        for (Playing& playing : playings)
            if (playing.event == stopped && (playing.on == on || bank.groupOf(*stopped).alone))
                playing.ending = true;
    }
    const bool sounds = !event.sounds.empty() || event.tempo > 0;
    if (!sounds || !bank.groupOf(event).alone) return false;
    bool others = false;
    for (Playing& playing : playings) {
        if (playing.event->group != event.group) continue;
        playing.ending = true;
        others |= playing.time > 0;
    }
    return others;
}

SoundMixer::Playing* SoundMixer::find(PlayingId id) {
    const auto found = std::find_if(playings.begin(), playings.end(),
                                    [&](const Playing& playing) { return playing.id == id; });
    return found == playings.end() ? nullptr : &*found;
}

void SoundMixer::stop(PlayingId id) {
    if (Playing* playing = find(id)) playing->ending = true;
}

void SoundMixer::stopAll(const Ref<SceneObject>& on) {
    for (Playing& playing : playings)
        if (playing.hasObject && playing.on.key() == on.key()) playing.ending = true;
}

bool SoundMixer::isPlaying(PlayingId id) const {
    return std::any_of(playings.begin(), playings.end(),
                       [&](const Playing& playing) { return playing.id == id && !playing.ending; });
}

void SoundMixer::trigger(std::string_view name, const Ref<SceneObject>& on) {
    const auto event = bank.triggers.find(name);
    if (event != bank.triggers.end()) post(event->second, on, MusicSign::beat, {});
}

// --- Events that a state chooses

/// The events for the state's value; for one that has none, those of before.
const std::vector<std::string>& SoundMixer::choose(const BankEvent& event) {
    auto& last = lastChoices.try_emplace(&event, &event.choices.front().second).first->second;
    if (const auto* chosen = event.chosenFor(state(event.byState))) last = chosen;
    return *last;
}

PlayingId SoundMixer::postChosen(const BankEvent& event, const Ref<SceneObject>& on) {
    PlayingId first = 0;
    for (const std::string& name : choose(event)) {
        const PlayingId id = post(name, on, MusicSign::beat, {});
        if (Playing* playing = find(id)) playing->chosenBy = &event;
        if (first == 0) first = id;
    }
    return first;
}

/// What sounded for the old value ends. The new value's events begin where their group is silent:
/// not while a boss has his music.
void SoundMixer::followState(const BankEvent& chooser) {
    const auto& chosen = choose(chooser);
    const auto isWanted = [&](const BankEvent* event) {
        return std::any_of(chosen.begin(), chosen.end(),
                           [&](const std::string& name) { return bank.find(name) == event; });
    };
    Ref<SceneObject> on;
    for (Playing& playing : playings) {
        if (playing.chosenBy != &chooser) continue;
        on = playing.on;
        playing.ending |= !isWanted(playing.event);
    }
    for (const std::string& name : chosen) {
        const BankEvent* event = bank.find(name);
        const bool isSilent = std::none_of(playings.begin(), playings.end(), [&](const auto& one) {
            return one.event->group == event->group && !one.ending;
        });
        if (!isSilent) continue;
        if (Playing* playing = find(start(*event, on, MusicSign::beat, {})))
            playing->chosenBy = &chooser;
    }
}

// --- States, switches, parameters, places

void SoundMixer::setState(std::string_view group, std::string_view state) {
    expectUsed(group);
    assign(states, group, state);
    for (const BankEvent* chooser : bank.choosers)
        if (chooser->byState == group && chooser->chosenFor(state)) followState(*chooser);
}

std::string_view SoundMixer::state(std::string_view group) const {
    const auto set = states.find(group);
    return set == states.end() ? std::string_view() : set->second;
}

SoundMixer::Emitter& SoundMixer::emitter(const Ref<SceneObject>& object) {
    Emitter& found = emitters[object.key()];
    found.object = object;
    return found;
}

const SoundMixer::Emitter* SoundMixer::findEmitter(const Ref<SceneObject>& object) const {
    const auto found = object ? emitters.find(object.key()) : emitters.end();
    return found == emitters.end() ? nullptr : &found->second;
}

void SoundMixer::setSwitch(std::string_view group, std::string_view state,
                           const Ref<SceneObject>& on) {
    expectUsed(group);
    if (on) assign(emitter(on).switches, group, state);
}

void SoundMixer::setParameter(std::string_view name, float value, const Ref<SceneObject>& on) {
    expectUsed(name);
    const bool wasForOne = !on && on.key() != 0;  // which is gone
    if (!wasForOne) assign(on ? emitter(on).parameters : parameters, name, value);
}

float SoundMixer::parameter(std::string_view name, const Ref<SceneObject>& on,
                            float otherwise) const {
    if (const Emitter* own = findEmitter(on))
        if (const auto set = own->parameters.find(name); set != own->parameters.end())
            return set->second;
    const auto set = parameters.find(name);
    return set == parameters.end() ? otherwise : set->second;
}

void SoundMixer::setPosition(const Ref<SceneObject>& object, const Mat4& place) {
    if (object) emitter(object).place = place;
}

Mat4 SoundMixer::placeOf(const Ref<SceneObject>& object) const {
    const Emitter* own = findEmitter(object);
    return own && own->place ? *own->place : object->toWorld();
}

bool SoundMixer::fits(const BankSound& sound, const Ref<SceneObject>& on) const {
    for (const auto& [group, values] : sound.when)
        if (!has(group, values, on)) return false;
    for (const auto& [group, values] : sound.unless)
        if (has(group, values, on)) return false;
    return true;
}

bool SoundMixer::has(const std::string& group, const std::vector<std::string>& values,
                     const Ref<SceneObject>& on) const {
    return std::find(values.begin(), values.end(), valueOf(group, on)) != values.end();
}

/// The object's own switch, else that of what it belongs to, else the state.
std::string_view SoundMixer::valueOf(const std::string& group, Ref<SceneObject> on) const {
    for (; on; on = on->parent())
        if (const Emitter* own = findEmitter(on))
            if (const auto set = own->switches.find(group); set != own->switches.end())
                return set->second;
    return state(group);
}

// --- Time

void SoundMixer::suspend(bool now) {
    suspended = now;
    if (card) card->suspend(now);
}

void SoundMixer::advance(float seconds) {
    if (card && !card->isConnected()) leaveCard();
    if (countDown(untilLook, seconds)) findCard();
    passed += double(seconds);
    if (suspended) return;
    // By index, because whoever hears a beat may post sounds.
    for (std::size_t i = 0; i < playings.size(); ++i) {
        if (waitsForCard(playings[i]) || standsStill(playings[i])) continue;
        double& time = playings[i].time;
        time = time < 0 ? std::min(time + double(seconds), 0.0) : time + double(seconds);
        if (playings[i].event->tempo > 0 && time > 0) advanceMusic(playings[i]);
    }
    duckGroups(seconds);

    std::erase_if(voices, [&](Voice& voice) { return !advance(voice, seconds); });
    ended.clear();
    std::erase_if(playings, [&](const Playing& playing) {
        if (playing.event->sounds.empty()) return playing.ending;
        const bool over = std::none_of(voices.begin(), voices.end(), [&](const Voice& voice) {
            return voice.playing == playing.id;
        });
        if (over) traceRounds(playing);
        if (over && playing.event->tempo > 0) silenced.push_back(playing.event);
        if (over && !playing.ending && !playing.event->then.empty())
            ended.emplace_back(playing.event, playing.on);
        return over;
    });
    for (const auto& [event, on] : ended) post(event->then, on, MusicSign::beat, {});
    forgetTunes();
    std::erase_if(emitters, [](const auto& entry) { return !entry.second.object; });
}

/// All tunes together are close to a gigabyte.
void SoundMixer::forgetTunes() {
    for (const BankEvent* event : silenced) {
        const bool isHeard = std::any_of(playings.begin(), playings.end(),
                                         [&](const auto& one) { return one.event == event; });
        if (!card || isHeard) continue;
        for (const BankSound& sound : event->sounds)
            if (!sound.tune.empty()) card->forget(sound);
    }
    silenced.clear();
}

/// From when to when a loop sounded: what never ends, or begins too late, can be read in the log.
void SoundMixer::traceRounds(const Playing& playing) const {
    if (!playing.event->sounds.empty() && playing.event->sounds.back().loop)
        logTrace("Sound: ", playing.event->name, " went on from ", playing.began, " s to ", passed,
                 " s");
}

/// Speech and jingles are heard above the music.
void SoundMixer::duckGroups(float seconds) {
    for (auto& [name, factor] : ducked) {
        float wanted = 1;
        for (const Playing& playing : playings)
            for (const auto& [other, least] : bank.groupOf(*playing.event).ducks)
                if (other == name && !playing.ending && playing.isInEarshot)
                    wanted = std::min(wanted, least);
        factor = moveTowards(factor, wanted, seconds / (wanted < factor ? duckDown : duckUp));
    }
}

bool SoundMixer::standsStill(const Playing& playing) {
    return playing.isOfWorld && !playing.ending && Clock::timeScale() <= 0;
}

/// False when the voice has ended.
bool SoundMixer::advance(Voice& voice, float seconds) {
    const Playing& playing = *find(voice.playing);
    if (standsStill(playing)) return true;
    if (playing.time <= 0 && !playing.ending) return true;  // waits
    const SoundGroup& group = bank.groupOf(*playing.event);
    // Nobody could end a loop whose object is gone. Music goes on from scene to scene.
    const bool leaves = playing.ending || (voice.sound->loop && playing.hasObject && !playing.on &&
                                           !group.everywhere);
    const bool rests =
        playing.hasObject && playing.on && !playing.on->isOnInScene() && !group.everywhere;
    const bool wanted =
        !leaves && (!voice.sound->loop || (!rests && fits(*voice.sound, playing.on)));
    const double before = voice.time;
    voice.time += double(seconds * voice.pitch);
    // A layer of music comes on a beat, and at once: faded in, its first notes would be lost.
    const float tempo = group.onBeat ? playing.event->tempo : 0;
    if (leaves || tempo <= 0 || beatAt(voice.time, tempo) != beatAt(before, tempo))
        voice.comes = wanted;
    const float fade = voice.comes && tempo > 0 ? layerFade : group.fade;
    voice.level = moveTowards(voice.level, voice.comes ? 1.0f : 0.0f, seconds / fade);

    const bool ended = !voice.sound->loop && voice.time >= double(voice.sound->length);
    if (!ended && !(leaves && voice.level <= 0)) return true;
    // What has ended by itself may ring out on the card, which is a moment behind.
    if (voice.source != SoundCard::none) card->release(voice.source, !ended);
    return false;
}

void SoundMixer::advanceMusic(Playing& playing) {
    if (card) followCard(playing);
    if (!playing.callback) return;
    const BankEvent& event = *playing.event;
    const double beatSeconds = 60.0 / double(event.tempo);
    const BankSound* sound = event.sounds.empty() ? nullptr : &event.sounds.front();
    const int beats = sound ? int(std::lround(double(sound->length) / beatSeconds)) : 0;
    while (double(playing.beat) * beatSeconds <= playing.time) {
        if (playing.ending || (playing.hasObject && !playing.on)) return;
        const int beat = playing.beat++;
        if (playing.sign == MusicSign::beat) notify(playing, {MusicSign::beat, beat, {}});
        if (playing.sign == MusicSign::bar && beat % event.beatsPerBar == 0)
            notify(playing, {MusicSign::bar, beat / event.beatsPerBar, {}});
        if (playing.sign != MusicSign::cue) continue;
        const int beatOfRound = beats > 0 ? beat % beats : beat;
        for (const auto& [cue, places] : event.cues)
            if (std::find(places.begin(), places.end(), beatOfRound) != places.end())
                notify(playing, {MusicSign::cue, beat, cue});
    }
}

void SoundMixer::notify(Playing& playing, const MusicMoment& moment) {
    try {
        playing.callback(moment);
    } catch (const std::exception& failure) {
        logError(playing.on ? playing.on->path() : "Music", ": ", failure.what());
    }
}

// --- The sound card

/// A tune is only made when it is wanted, and should begin at its beginning. While it waits for its turn
/// it is made ready.
bool SoundMixer::waitsForCard(const Playing& playing) {
    if (!card || playing.time > 0 || playing.event->tempo <= 0) return false;
    bool waits = false;
    for (const Voice& voice : voices)
        if (voice.playing == playing.id && voice.level > 0) waits |= !card->prepare(*voice.sound);
    return waits && playing.time == 0;
}

/// How far what is heard is ahead of the game's time, which lags behind after a frame that took too long.
double SoundMixer::cardsLead(const Playing& playing) const {
    const auto voice = std::find_if(voices.begin(), voices.end(), [&](const Voice& one) {
        return one.playing == playing.id && one.source != SoundCard::none;
    });
    if (voice == voices.end()) return 0;
    const double heard = double(card->position(voice->source));
    return std::remainder(heard - voice->time, double(voice->sound->length));
}

void SoundMixer::followCard(Playing& playing) {
    const double lead = cardsLead(playing);
    if (std::abs(lead) < longestDrift) return;
    playing.time += lead;
    for (Voice& one : voices)
        if (one.playing == playing.id) one.time += lead;
}

void SoundMixer::leaveCard() {
    logInfo("The sound card is gone; looking for another one");
    for (Voice& voice : voices) voice.source = SoundCard::none;
    card.reset();
    findCard();
}

/// Who pulls out his headphones has loudspeakers.
void SoundMixer::findCard() {
    constexpr float pause = 3;
    card = SoundCard::open(bank);
    if (!card) untilLook = pause;
    if (card && suspended) card->suspend(true);
}

SoundCard::Heard SoundMixer::heard(const Voice& voice, const Playing& playing) const {
    const BankSound& sound = *voice.sound;
    const SoundGroup& group = bank.groupOf(*playing.event);
    SoundCard::Heard heard{
        .position = voice.position,
        .everywhere = group.everywhere || !playing.hasObject,
        .near = sound.near,
        .far = sound.far,
        .volume = sound.volume * group.volume * voice.level * ducked.at(playing.event->group),
        .pitch = voice.pitch,
        .echo = group.echo,
        .standsStill = standsStill(playing),
    };
    if (!group.volumeParameter.empty())
        heard.volume *= atSlider(parameter(group.volumeParameter, playing.on, 1));
    for (const SoundFollow& follow : sound.follow) {
        const float value = parameter(follow.parameter, playing.on);
        const float factor = follow.factor.empty() ? value : follow.factor(value);
        (follow.changes == SoundFollow::Property::volume ? heard.volume : heard.pitch) *= factor;
    }
    return heard;
}

void SoundMixer::present(const Ref<SceneObject>& listener, float seconds) {
    if (!card) return;
    card->beginChanges();
    const Mat4 ears = listener ? placeOf(listener) : Mat4(1);
    card->setListener(Vec3(ears[3]), unit(Vec3(ears[2])), unit(Vec3(ears[1])));
    // A silent beat is nowhere: it always counts.
    for (Playing& playing : playings) playing.isInEarshot = playing.event->sounds.empty();
    for (Voice& voice : voices) present(voice, Vec3(ears[3]));
    card->endChanges(seconds);
}

void SoundMixer::present(Voice& voice, Vec3 ears) {
    Playing& playing = *find(voice.playing);
    if (playing.time <= 0) return;
    if (playing.on) voice.position = Vec3(placeOf(playing.on)[3]);
    const SoundCard::Heard now = heard(voice, playing);
    const bool isInEarshot =
        voice.level > 0 && (now.everywhere || distance(now.position, ears) < now.far);
    playing.isInEarshot |= isInEarshot;
    if (voice.sound->loop && !now.everywhere && !isInEarshot) {
        // A place has more of them than the card has sources.
        if (voice.source != SoundCard::none)
            card->release(std::exchange(voice.source, SoundCard::none), true);
    } else if (voice.source != SoundCard::none) {
        card->change(voice.source, now);
    } else if (voice.sound->loop) {
        // A layer of music that is ready later than the others joins them where they are heard.
        const double time = voice.time + (playing.event->tempo > 0 ? cardsLead(playing) : 0);
        // From its middle the card fades a sound in, which would cost the first note.
        const double at = time < longestDrift ? 0 : std::fmod(time, double(voice.sound->length));
        voice.source = card->start(*voice.sound, float(at), now);
    } else if (voice.time <= latestStart) {
        voice.source = card->start(*voice.sound, 0, now);
    }
}
