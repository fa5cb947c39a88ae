/*
 * Passes the game's sound calls on to the one SoundMixer that an Audio part owns, through a
 * pointer that is null while there is none. In that case the calls reach nothing and answer with
 * 0, false or an empty text, so callers needn't ask first. Audio's constructor sets the pointer
 * and its destructor clears it; between the two, takeEvents and present drive the mixer by
 * unscaled frame time.
 */
#include "engine/audio/audio.h"

#include "engine/audio/sound_mixer.h"
#include "engine/audio/sound_name.h"

COMPONENT(AudioListener, Component)

namespace {

SoundMixer* mixer = nullptr;  // of the world's Audio part
std::vector<AudioListener*> listeners;

}  // namespace

namespace audio {

Event<std::string_view, SceneObject*> posted;

bool isReady() { return mixer != nullptr; }

PlayingId post(std::string_view event, Ref<SceneObject> on) { return post(event, on, {}, {}); }

PlayingId post(std::string_view event, Ref<SceneObject> on, MusicSign sign,
               std::function<void(const MusicMoment&)> callback) {
    // Comes before the look at the mixer, so that whoever listens hears of the event even when 0
    // is returned.
    if (!posted.empty()) posted(event, on.get());
    return mixer ? mixer->post(event, on, sign, std::move(callback)) : 0;
}

void stop(PlayingId playing) {
    if (mixer) mixer->stop(playing);
}
void stopAll(Ref<SceneObject> on) {
    if (mixer) mixer->stopAll(on);
}
bool isPlaying(PlayingId playing) { return mixer && mixer->isPlaying(playing); }

void setState(std::string_view group, std::string_view state) {
    if (mixer) mixer->setState(group, state);
}
std::string_view state(std::string_view group) {
    return mixer ? mixer->state(group) : std::string_view();
}
void setSwitch(std::string_view group, std::string_view state, Ref<SceneObject> on) {
    if (mixer) mixer->setSwitch(group, state, on);
}
void setParameter(std::string_view name, float value, Ref<SceneObject> on) {
    if (mixer) mixer->setParameter(name, value, on);
}
float parameter(std::string_view name, Ref<SceneObject> on) {
    return mixer ? mixer->parameter(name, on) : 0;
}
void trigger(std::string_view name, Ref<SceneObject> on) {
    if (mixer) mixer->trigger(name, on);
}

void setPosition(Ref<SceneObject> object, Vec3 position, Vec3 forward, Vec3 up) {
    if (!mixer) return;
    // The rotation fills the upper three columns and rows; the fourth column is free for the
    // position.
    Mat4 place = glm::mat4_cast(lookAlong(forward, up));
    place[3] = Vec4(position, 1);
    mixer->setPosition(object, place);
}

void suspend() {
    if (mixer) mixer->suspend(true);
}
void wake() {
    if (mixer) mixer->suspend(false);
}

}  // namespace audio

void FieldTraits<SoundName>::read(SoundName& field, const Json& from, FieldSource& source) {
    FieldTraits<std::string>::read(field, from, source);
    // The name is kept even when it is reported. Names that are read while there is no mixer go
    // unchecked, and an empty one is accepted.
    if (mixer && !field.empty() && !mixer->knows(field)) source.wrong("a sound event", from);
}

void AudioListener::joinWorld() { listeners.push_back(this); }
void AudioListener::leaveWorld() { std::erase(listeners, this); }

Audio::Audio(Output output, std::string_view bank, const std::filesystem::path& recording)
    : own(std::make_unique<SoundMixer>(bank, output, recording)) {
    mixer = own.get();
}
// The body runs before `own` is destroyed, so no call can reach a mixer that is half gone.
Audio::~Audio() { mixer = nullptr; }

void Audio::takeEvents() { own->advance(Clock::unscaledFrameTime()); }

void Audio::present() {
    // The listener that joined last is the one that counts; when it leaves, the one that joined
    // before it takes over again.
    own->present(listeners.empty() ? nullptr : &listeners.back()->object(),
                 Clock::unscaledFrameTime());
}
