/*
 * Tests the way from a bank's text to values that can be heard: reading the JSON and reporting its
 * mistakes, reading sound files, rendering tones and tunes, and bringing them to one loudness.
 * Apart from the game's own bank, banks are written to a temporary asset folder and loaded from
 * there, and errors are read from the test world's log. The synthesis tests need no world: they
 * render directly and measure the values by zero crossings, peaks, loudness or length.
 */
#include <gtest/gtest.h>

#include <cmath>
#include <fstream>

#include "engine/audio/loudness.h"
#include "engine/audio/recording.h"
#include "engine/audio/sound_bank.h"
#include "engine/core/assets.h"
#include "tests/support/test_world.h"

namespace {

/// A bank read from a text.
struct WrittenBank {
    // The order matters: the file has to be there and its folder be an asset root before the bank
    // loads. That is why the bank is optional, as a plain member would be built before this body
    // runs.
    explicit WrittenBank(std::string_view content) {
        std::filesystem::create_directories(folder.path / "audio");
        // The stream is a temporary, so the text is flushed and the file closed at the end of this
        // statement.
        std::ofstream(folder.path / "audio/written.json") << content;
        assets::addRoot(folder.path);
        bank.emplace("written");
    }
    TemporaryFolder folder;
    std::optional<SoundBank> bank;
};

TEST(SoundBank, MistakesAreOneLineAndTheRestSounds) {
    struct Case {
        const char* event;
        const char* expected;
    };
    // The 1782 seconds are three steps of 99 beats at tempo 10, which is 6 seconds a beat: 3 × 99
    // × 6.
    const Case cases[] = {
        {R"({"sounds": [{}]})", ".sounds[0]: expected a file, a tone or a tune, found nothing"},
        {R"({"sounds": [{"tone": "bell"}]})",
         ".sounds[0]: expected the name of a tone, found \"bell\""},
        {R"({"sounds": [{"file": "../../etc/passwd"}]})",
         ".sounds[0]: expected the name of a .wav or .ogg file, found \"../../etc/passwd\""},
        {R"({"sounds": [{"tone": [{"decay": -1}]}]})",
         ".sounds[0].decay: expected a number from 0 to 60, found -1.0"},
        {R"({"sounds": [{"tone": [{"wave": 0.5}]}]})",
         ".sounds[0].tone[0].wave: expected one of \"sine\" \"triangle\" \"square\" \"saw\" "
         "\"noise\" \"string\", found 0.5"},
        {R"({"tempo": 60, "sounds": [{"tune": [{"tone": [{}], "notes": ["a4 h4"]}]}]})",
         ".sounds[0]: expected notes like c4, f#3 or a2+e3, found \"h4\""},
        {R"({"tempo": 10, "sounds": [{"tune": [{"tone": [{}], "step": 99, "notes": ["a4 - -"]}]}]})",
         ".sounds[0]: expected a tune that lasts, up to 600 seconds, found 1782.0"},
        {R"({"sounds": [{"tune": [{"tone": [{}], "notes": ["a4"]}]}]})",
         ".tempo: expected a number from 10 to 1000, found 0.0"},
        {R"({"group": "choir"})", ": expected the name of a group, found \"choir\""},
        {R"({"volume": 1})", ".volume: expected a field of BankEvent, found 1"},
        {R"("Nothing")", ": expected an event told before, found \"Nothing\""},
    };
    TestWorld world;
    for (const Case& one : cases) {
        world.log.forget();
        // Wrong stands next to a proper event, so a mistake that spoilt the whole bank would show
        // when Right is looked up.
        const WrittenBank written(text::join(R"({"events": {"Wrong": )", one.event,
                                             R"(, "Right": {"sounds": [{"tone": [{}]}]}}})"));
        ASSERT_EQ(world.log.errors().size(), 1u) << one.event;
        EXPECT_EQ(world.log.errors()[0],
                  text::join("audio/written.json: events.Wrong", one.expected));
        ASSERT_TRUE(written.bank->find("Right"));
        EXPECT_EQ(written.bank->find("Right")->sounds.size(), 1u);
    }
}

TEST(SoundBank, NamesThatLeadNowhereAreReported) {
    TestWorld world;
    const WrittenBank written(
        R"({"triggers": {"Won": "Fanfare"}, "events": {"A": {"stops": ["B"]}}})");
    EXPECT_EQ(world.log.errors(),
              (std::vector<std::string>{
                  "No sound bank has the event \"B\", which is to be stopped",
                  "No sound bank has the event \"Fanfare\", which is to be triggered"}));
}

TEST(SoundBank, WhatHasNotesStaysInTune) {
    TestWorld world;
    const WrittenBank written(R"({
        "inTune": ["chime"], "tones": {"chime": [{}], "knock": [{}]},
        "events": {"Solved": {"tempo": 60, "sounds": [
            "knock", "chime", {"tone": "chime", "pitchSpread": 0.1},
            {"tune": [{"tone": "knock", "notes": ["a4"]}]}
        ]}}})");
    // A sound gets 0 if its tone is listed under inTune, a value of its own goes before that, and
    // a tune gets 0 even though its tone, knock, isn't listed.
    const auto& sounds = written.bank->find("Solved")->sounds;
    EXPECT_EQ(sounds[0].pitchSpread, -1);  // the group's
    EXPECT_EQ(sounds[1].pitchSpread, 0);
    EXPECT_EQ(sounds[2].pitchSpread, 0.1f);
    EXPECT_EQ(sounds[3].pitchSpread, 0);
}

TEST(SoundBank, HandbookIsTrue) {
    TestWorld world;
    const std::string page = assets::read("docs/audio.md").value_or("");
    // Skips the 8 characters of the opening fence, so that the next search finds the closing one.
    const auto begin = page.find("```json\n") + 8;
    const WrittenBank written(page.substr(begin, page.find("```", begin) - begin));
    EXPECT_TRUE(world.log.errors().empty());
    EXPECT_EQ(written.bank->find("CryptDoorSlam"), written.bank->find("Knock"));
    EXPECT_EQ(written.bank->find("Step")->sounds.size(), 2u);
    EXPECT_FLOAT_EQ(written.bank->find("Waltz")->sounds[0].length, 4);
}

/// What a laptop plays of a sound.
Samples onSmallSpeakers(Samples samples) {
    for (int order = 0; order < 2; ++order) {
        // 1 / (1 + 2π · 300 / 44100) = 0.959, so it fits one channel at 44100 values a second.
        // Going over the values twice makes the fall below 300 Hz twice as steep.
        constexpr float keep = 0.959f;  // a high-pass at 300 Hz
        float before = 0, out = 0;
        for (float& value : samples.values) {
            out = keep * (out + value - before);
            before = value;
            value = out;
        }
    }
    return samples;
}

/// Each sound of the game can be heard on any speakers, and begins and ends without a click.
TEST(SoundBank, GameSoundsWell) {
    TestWorld world;
    const SoundBank bank("game");
    EXPECT_TRUE(world.log.errors().empty());
    for (const BankSound* sound : bank.sounds) {
        if (!sound->tune.empty()) continue;
        Samples samples = sound->loop ? synth::renderLoop(sound->tone) : synth::render(sound->tone);
        synth::level(samples);
        // Levelled sounds lie near -18, so one may lose about 7 to small speakers. The filter
        // works on a copy, and the ends below are measured on the full sound.
        EXPECT_GT(synth::loudness(onSmallSpeakers(samples)), -25) << sound->tone.name;
        if (sound->loop) continue;
        EXPECT_LT(std::abs(samples.values.front()), 0.02f) << sound->tone.name;
        EXPECT_LT(std::abs(samples.values.back()), 0.02f) << sound->tone.name;
    }
}

TEST(Recording, ReadsSoundFilesAndSaysWhatIsWrong) {
    TestWorld world;
    const TemporaryFolder folder;
    // 100 frames in one channel of 16 bits, 8000 a second.
    std::string wav(
        "RIFF\xec\0\0\0WAVEfmt \x10\0\0\0\1\0\1\0\x40\x1f\0\0\x80\x3e\0\0\2\0\x10\0"
        "data\xc8\0\0\0",
        44);
    // The sample begins with a zero byte, hence the explicit length. Low byte first it is 0x4000,
    // or 16384 of 32768, which reads as 0.5.
    for (int i = 0; i < 100; ++i) wav += std::string("\0\x40", 2);
    std::ofstream(folder.path / "good.wav") << wav;
    std::ofstream(folder.path / "torn.wav") << wav.substr(0, 30);
    std::ofstream(folder.path / "torn.ogg") << "OggS and then nothing";
    const Samples read = readRecording(folder.path / "good.wav");
    EXPECT_FLOAT_EQ(read.length(), 0.0125f);
    ASSERT_FALSE(read.values.empty());
    EXPECT_NEAR(read.values[50], 0.5f, 0.001f);
    EXPECT_TRUE(world.log.errors().empty());
    for (const char* name : {"torn.wav", "torn.ogg", "missing.wav"}) {
        world.log.forget();
        EXPECT_TRUE(readRecording(folder.path / name).values.empty());
        EXPECT_EQ(world.log.errors().size(), 1u) << name;
    }
}

/// How often a tone swings in a second.
float swings(const Samples& samples) {
    int count = 0;
    // Counts the steps from below zero to zero or above, which a plain wave makes once in each
    // swing.
    for (std::size_t i = 1; i < samples.values.size(); ++i)
        count += samples.values[i - 1] < 0 && samples.values[i] >= 0;
    return float(count) / samples.length();
}

TEST(Tone, HasItsPitch) {
    for (Wave wave : {Wave::sine, Wave::triangle, Wave::square, Wave::saw}) {
        const ToneLayer layer{.wave = wave, .pitch = 500, .hold = 1, .decay = 0};
        EXPECT_NEAR(swings(synth::render(Tone{{layer}})), 500, 2) << int(wave);
    }
    // The pitch glides by equal ratios, so its mean is the difference divided by the logarithm of
    // the ratio.
    const ToneLayer gliding{.pitch = 250, .pitchTo = 1000, .attack = 0, .hold = 1, .decay = 0};
    EXPECT_NEAR(swings(synth::render(Tone{{gliding}})), 541, 3);  // 750 / ln 4
    // The glide lasts 0.01 seconds at a mean of 1500 / ln 4 = 1082, and the rest stays at 500:
    // 10.8 + 495 makes about 506 swings.
    const ToneLayer falling{.pitch = 2000, .pitchTo = 500, .glide = 0.01f, .hold = 1, .decay = 0};
    EXPECT_NEAR(swings(synth::render(Tone{{falling}})), 506, 3);
}

TEST(Tune, RepeatsBarsAndAccentsNotes) {
    // A % repeats the bar before it, also across strings: first the three steps of the first bar,
    // as 3 to 5, then the two of "c4 .", as 8 and 9. A + puts notes on one step, a - lengthens
    // them, and a . is a rest that still takes a step.
    const Notes read = synth::readNotes({"a4 >b4+d5 - | % | c4 .", "% | g4 %"});
    std::string told;
    for (const Note& note : read.notes)
        told += text::join(note.step, note.accent ? ">" : ":", std::lround(note.pitch), "*",
                           note.steps, ' ');
    EXPECT_EQ(told, "0:440*1 1>494*2 1>587*2 3:440*1 4>494*2 4>587*2 6:262*1 8:262*1 10:392*1 ");
    EXPECT_EQ(read.steps, 11);
    EXPECT_EQ(read.wrongWord, "%");  // in the middle of a bar
}

/// A quiet sound and a loud one, a hum and a click are brought to the same loudness.
TEST(Loudness, IsTheSameForAllSounds) {
    const ToneLayer layers[] = {
        {.volume = 0.01f, .hold = 1},
        {.wave = Wave::noise, .volume = 3, .attack = 0.001f, .decay = 0.08f},
        {.wave = Wave::saw, .pitch = 60, .hold = 0.5f},
        {.pitch = 3000, .decay = 1}};
    for (const ToneLayer& layer : layers) {
        Samples samples = synth::render(Tone{{layer}});
        synth::level(samples);
        EXPECT_NEAR(synth::loudness(samples), -18, 1.5f) << layer.pitch;
        EXPECT_LT(*std::max_element(samples.values.begin(), samples.values.end()), 0.96f);
    }
    // What small loudspeakers lose counts half.
    Samples deep = synth::render(Tone{{{.pitch = 90, .hold = 2}}});
    Samples high = synth::render(Tone{{{.pitch = 600, .hold = 2}}});
    EXPECT_NEAR(synth::loudness(high) - synth::loudness(deep), 4, 1);
}

/// A tune is as long as its beats; what rings on past its end is heard at its start.
TEST(Tune, GoesRoundWithoutASeam) {
    const Tone tone{{{.attack = 0, .hold = 1, .decay = 0}}};
    const Tune tune = {{.tone = tone, .step = 1, .notes = {". . .", "a4"}}};
    // Four steps at tempo 120 last two seconds. The note begins at 1.5 and holds for one, so its
    // second half lands on the first 0.5 seconds.
    const Samples samples = synth::render(tune, 120);
    EXPECT_EQ(samples.values.size(), 2u * 2 * 44100);
    const auto loudness = [&](float from, float to) {
        float sum = 0;
        for (auto i = std::size_t(from * 88200); i < std::size_t(to * 88200); ++i)
            sum = std::max(sum, std::abs(samples.values[i]));
        return sum;
    };
    EXPECT_GT(loudness(0.4f, 0.5f), 0.5f);
    EXPECT_EQ(loudness(0.51f, 1.49f), 0);
    EXPECT_GT(loudness(1.9f, 2.0f), 0.5f);
}

/// The drums of a fight still fit the melody when both have gone round for hours.
TEST(Tune, ItsLayersStayTogether) {
    // At tempo 92 a beat is 28760.87 frames. Rounding only the whole length would give 115043 for
    // four beats and 230087 for eight, which isn't twice as much.
    const auto frames = [](const char* bar) {
        const Tune tune = {{.tone = {{{}}}, .step = 1, .notes = {bar}}};
        return synth::render(tune, 92).values.size();
    };
    EXPECT_EQ(2 * frames("a4 . . ."), frames("a4 . . . | %"));
}

}  // namespace
