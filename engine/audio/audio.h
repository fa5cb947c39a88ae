#pragma once
#include <cstdint>
#include <filesystem>
#include <functional>
#include <memory>
#include <string_view>

#include "engine/core/event.h"
#include "engine/core/maths.h"
#include "engine/scene/world.h"

// The game asks for sound only by names; what they sound like is told in bank files
// (assets/audio/NAME.json, see docs/audio.md). A name that no bank knows is ignored. All of this
// works without a sound card, and is silence when the world has no Audio part.

/// An event that was posted; 0 when it wasn't.
using PlayingId = std::uint32_t;

/// What music can tell to whoever posted it.
enum class MusicSign { beat, bar, cue };

struct MusicMoment {
    MusicSign sign;
    int number;            // of the beat or bar since the event was posted, from 0
    std::string_view cue;  // its name in the bank
};

namespace audio {

/// Whether events can be posted.
bool isReady();

/// Lets an event sound at the place of an object; with no object it is heard everywhere.
PlayingId post(std::string_view event, Ref<SceneObject> on = {});
/// The same with a callback for beats, bars or cues, from the first one on. It is called on the
/// main thread at the start of a frame, as long as the object lives.
PlayingId post(std::string_view event, Ref<SceneObject> on, MusicSign sign,
               std::function<void(const MusicMoment&)> callback);
void stop(PlayingId playing);
/// Everything that was posted on the object.
void stopAll(Ref<SceneObject> on);
bool isPlaying(PlayingId playing);

/// States hold for the whole game, switches for one object and those below it.
void setState(std::string_view group, std::string_view state);
std::string_view state(std::string_view group);
void setSwitch(std::string_view group, std::string_view state, Ref<SceneObject> on);
/// A number that sounds follow. With no object for all, else for the sounds of this one only.
void setParameter(std::string_view name, float value, Ref<SceneObject> on = {});
float parameter(std::string_view name, Ref<SceneObject> on = {});
/// Posts the event that the bank has for this trigger.
void trigger(std::string_view name, Ref<SceneObject> on);

/// Sounds follow their object by themselves; one that was placed by hand stays where it was put.
void setPosition(Ref<SceneObject> object, Vec3 position, Vec3 forward = axis::forward,
                 Vec3 up = axis::up);

/// Holds every sound and the musical time, until it is woken.
void suspend();
void wake();

/// Raised for each event that is posted, known or not, also in a world without an Audio part.
extern Event<std::string_view, SceneObject*> posted;

}  // namespace audio

/// The position from which sounds are heard. Without any listener it is the world's origin.
class AudioListener : public Component {
protected:
    void joinWorld() override;
    void leaveWorld() override;
};

class Audio final : public WorldPart {
public:
    enum class Output { soundCard, silent };

    /// Reads the bank of this name. Without a sound card the game goes on in silence: events and
    /// musical time run the same. When the card vanishes, another one is looked for.
    /// With a file, what would be heard is written there instead (WAV), at the pace of the frames.
    explicit Audio(Output output, std::string_view bank = "game",
                   const std::filesystem::path& recording = {});
    ~Audio() override;

    void takeEvents() override;
    void present() override;

private:
    std::unique_ptr<class SoundMixer> own;
};
