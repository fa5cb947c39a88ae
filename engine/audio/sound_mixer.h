#pragma once
#include <functional>
#include <memory>
#include <optional>
#include <set>
#include <string>
#include <vector>

#include "engine/audio/audio.h"
#include "engine/audio/sound_bank.h"
#include "engine/audio/sound_card.h"
#include "engine/core/random.h"

/// Decides which sounds play. Works by game frames only, so that a run without a sound card behaves
/// the same; the sound card, if any, follows its state.
class SoundMixer {
public:
    SoundMixer(std::string_view bankName, Audio::Output output,
               const std::filesystem::path& recording);
    ~SoundMixer();

    PlayingId post(std::string_view event, const Ref<SceneObject>& on, MusicSign sign,
                   std::function<void(const MusicMoment&)> callback);
    void stop(PlayingId playing);
    void stopAll(const Ref<SceneObject>& on);
    bool isPlaying(PlayingId playing) const;
    bool knows(std::string_view event) const { return bank.find(event) != nullptr; }
    void trigger(std::string_view name, const Ref<SceneObject>& on);

    void setState(std::string_view group, std::string_view state);
    std::string_view state(std::string_view group) const;
    void setSwitch(std::string_view group, std::string_view state, const Ref<SceneObject>& on);
    void setParameter(std::string_view name, float value, const Ref<SceneObject>& on);
    float parameter(std::string_view name, const Ref<SceneObject>& on, float otherwise = 0) const;
    void setPosition(const Ref<SceneObject>& object, const Mat4& place);
    void suspend(bool suspended);

    /// Musical time and the ends of sounds.
    void advance(float seconds);
    /// Brings the sound card up to date, for a frame that lasts so long.
    void present(const Ref<SceneObject>& listener, float seconds);

private:
    struct Playing {
        PlayingId id;
        const BankEvent* event;
        Ref<SceneObject> on;
        bool hasObject;
        bool isOfWorld;  // stands still with its time; what begins in a pause belongs to that
        bool ending = false;
        bool isInEarshot = true;
        const BankEvent* chosenBy = nullptr;  // the one that chooses by a state

        double began = 0;  // in seconds since the start
        double time = 0;   // in seconds since it began; below 0 it waits for its turn
        int beat = 0;      // the next one
        MusicSign sign;
        std::function<void(const MusicMoment&)> callback;
    };
    /// One sound of a playing event.
    struct Voice {
        PlayingId playing;
        const BankSound* sound;
        float pitch;
        float level;             // 0 to 1, follows whether it is wanted
        double time = 0;         // within the sound, rounds of a loop added up
        bool comes = level > 0;  // whether its level rises
        Vec3 position{0};
        SoundCard::Source source = SoundCard::none;
    };
    /// What was set for one object.
    struct Emitter {
        Ref<SceneObject> object;
        TextTable<std::string> switches;
        TextTable<float> parameters;
        std::optional<Mat4> place;
    };

    Playing* find(PlayingId id);
    Emitter& emitter(const Ref<SceneObject>& object);
    const Emitter* findEmitter(const Ref<SceneObject>& object) const;

    void logOnce(std::string_view what, std::string_view name);
    void expectUsed(std::string_view stateOrParameter);
    PlayingId start(const BankEvent& event, const Ref<SceneObject>& on, MusicSign sign,
                    std::function<void(const MusicMoment&)> callback);
    bool stopOthers(const BankEvent& event, const Ref<SceneObject>& on);
    bool makeRoom(const BankEvent& event);

    const std::vector<std::string>& choose(const BankEvent& event);
    PlayingId postChosen(const BankEvent& event, const Ref<SceneObject>& on);
    void followState(const BankEvent& chooser);
    bool fits(const BankSound& sound, const Ref<SceneObject>& on) const;
    bool has(const std::string& group, const std::vector<std::string>& values,
             const Ref<SceneObject>& on) const;
    std::string_view valueOf(const std::string& group, Ref<SceneObject> on) const;
    Mat4 placeOf(const Ref<SceneObject>& object) const;

    static bool standsStill(const Playing& playing);
    bool advance(Voice& voice, float seconds);
    void duckGroups(float seconds);
    bool waitsForCard(const Playing& playing);
    void traceRounds(const Playing& playing) const;
    void forgetTunes();
    void advanceMusic(Playing& playing);
    void notify(Playing& playing, const MusicMoment& moment);
    double cardsLead(const Playing& playing) const;
    void followCard(Playing& playing);
    void leaveCard();
    void findCard();
    SoundCard::Heard heard(const Voice& voice, const Playing& playing) const;
    void present(Voice& voice, Vec3 ears);

    const SoundBank bank;
    std::unique_ptr<SoundCard> card;
    float untilLook = 0;  // seconds, for another one after it was unplugged
    std::vector<Playing> playings;
    std::vector<Voice> voices;
    std::vector<std::pair<const BankEvent*, Ref<SceneObject>>> ended;  // just now, by themselves
    std::vector<const BankEvent*> silenced;                            // music that has just ended
    PlayingId lastId = 0;
    bool suspended = false;
    double passed = 0;  // seconds since the start

    TextTable<float> ducked;  // a factor of the volume of each group
    std::unordered_map<const BankEvent*, const std::vector<std::string>*> lastChoices;
    TextTable<std::string> states;
    TextTable<float> parameters;
    std::unordered_map<std::uint64_t, Emitter> emitters;
    std::set<std::string, std::less<>> unknown;  // names that were reported
    Random random;
};
