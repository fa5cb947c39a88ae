/*
 * Checks the codec that turns records into byte messages and back, against samples from another
 * writer and against its own output. The types at the top are described to the codec by the STORED
 * macros, and the constants hold what the samples contain. Tests of odd or damaged input take a
 * good message, exchange some bytes and read it again through codec.read or reads. Bad input has
 * to end in a RecordError, which reads turns into false.
 */
#include "engine/data/record_codec.h"

#include <gtest/gtest.h>

#include <cstring>
#include <fstream>
#include <iterator>
#include <random>

// The sample messages come from another writer of the format. What the game stores in these three
// shapes must read back there too.

namespace {

struct Counter {
    std::string id;
    int value = 0;
    bool operator==(const Counter&) const = default;
};

// The defaulted comparisons here and below let a test compare whole records, so a member that is
// lost on the way shows up without a check of its own.
struct Save {
    std::vector<std::string> boolKeys;
    std::vector<Counter> intKeys;
    std::string spawnScene, spawnDoor;
    float gameTime = 0;
    std::string weapon, arrows;
    bool night = false;
    std::string timeStamp, deviceModel;
    bool operator==(const Save&) const = default;
};

struct Resolution {
    int width = 0, height = 0, refreshRate = 0;
    bool operator==(const Resolution&) const = default;
};

struct Settings {
    int musicVolume = 0, sfxVolume = 0, shakePower = 0;
    Resolution resolution;
    bool fullscreen = false, ao = false, aa = false, dof = false, grain = false,
         reflections = false;
    std::string language;
    // Members that start as true matter for the sample: flashingfx and rumbleFlag are false there,
    // so a reader that skipped them would be noticed.
    bool vsync = false, chromatic = true, uinput = false, flashing = true, flashingfx = true,
         blood = true, rumbleFlag = true;
    std::string timeStamp, deviceModel;
    bool languageChoiceMade = false, ftueComplete = false;
    bool operator==(const Settings&) const = default;
};

struct Offset {
    float x = 0, y = 0;
    bool operator==(const Offset&) const = default;
};

enum class Mode { balanced, performance };

struct Touch {
    std::map<std::string, Offset> offsetDictionary;
    bool dynamicJoystick = true;
    Mode graphicsMode = Mode::balanced;
    bool firstLoadSetupCompleted = false;
    bool operator==(const Touch&) const = default;
};

}  // namespace

// Member names become part of the message and are looked up by name when reading. Renaming a
// member here makes stored messages lose its value, as the test that exchanges "graphicsMode"
// shows.
STORED_RECORD(Counter, "GameSave+IntKey", id, value)
STORED_RECORD(Save, "GameSave+GameSaveData", boolKeys, intKeys, spawnScene, spawnDoor, gameTime,
              weapon, arrows, night, timeStamp, deviceModel)
STORED_RECORD(Resolution, "Resolution", width, height, refreshRate)
STORED_RECORD(Settings, "GameConfig+Config", musicVolume, sfxVolume, shakePower, resolution,
              fullscreen, ao, aa, dof, grain, reflections, language, vsync, chromatic, uinput,
              flashing, flashingfx, blood, rumbleFlag, timeStamp, deviceModel, languageChoiceMade,
              ftueComplete)
STORED_RECORD(Offset, "TouchControlConfig+ControlOffset", x, y)
STORED_ENUM(Mode, "TouchControlConfig+GraphicsMode")
STORED_RECORD(Touch, "TouchControlConfig+TouchConfig", offsetDictionary, dynamicJoystick,
              graphicsMode, firstLoadSetupCompleted)

namespace {

using Bytes = std::vector<std::uint8_t>;

// This name stands in the messages, too, and reading compares it: a message with another name in
// its place is refused.
constexpr RecordCodec codec{"Veilgate, Version=0.0.0.0, Culture=neutral, PublicKeyToken=null"};

// The path is relative, so the tests must run from the folder that contains tests/. A file that
// can't be opened gives no bytes at all.
Bytes sample(const std::string& name) {
    std::ifstream file("tests/data/records/" + name, std::ios::binary);
    return {std::istreambuf_iterator<char>(file), {}};
}

const Save ordinarySave{
    .boolKeys = {"cts_bus", "c_met_lod", "unlocked_fire"},
    .intKeys = {{"currency", 120}, {"max_hp", 4}, {"sword", 1}, {"arrow", 1}, {"seed", 3}},
    .spawnScene = "lvl_HallOfDoors",
    .gameTime = 3725.5f,
    .weapon = "sword",
    .arrows = "arrow",
    .night = true,
    .timeStamp = "2021-07-20T12:34:56.1234567Z",
    .deviceModel = "Test device"};

const Settings ordinarySettings{.musicVolume = 3,
                                .sfxVolume = 5,
                                .resolution = {1280, 720, 60},
                                .aa = true,
                                .language = "German",
                                .vsync = true,
                                .flashingfx = false,
                                .rumbleFlag = false,
                                .timeStamp = "2021-07-20T12:34:56.1234567Z",
                                .deviceModel = "Test device",
                                .languageChoiceMade = true};

const Touch ordinaryTouch{
    .offsetDictionary = {{"AttackButton", {31.5f, -22.25f}}, {"LeftStick", {-40, -25}}},
    .dynamicJoystick = false,
    .graphicsMode = Mode::performance,
    .firstLoadSetupCompleted = true};

/// The bytes with a part of them replaced wherever it stands.
Bytes changed(const Bytes& bytes, const std::string& part, const std::string& by) {
    // The search goes on behind the inserted part, so a replacement that contains the part itself
    // can't loop forever. A part that is never found fails the test, which would otherwise go on
    // with an unchanged message.
    std::string text(bytes.begin(), bytes.end());
    std::size_t at = text.find(part);
    EXPECT_NE(at, std::string::npos);
    for (; at != std::string::npos; at = text.find(part, at + by.size()))
        text.replace(at, part.size(), by);
    return {text.begin(), text.end()};
}

// Catches RecordError alone. Any other exception leaves the function and fails the test, so false
// means a proper refusal.
template <class T>
bool reads(const Bytes& bytes) {
    try {
        codec.read<T>(bytes);
        return true;
    } catch (const RecordError&) {
        return false;
    }
}

}  // namespace

TEST(RecordCodec, ReadsTheMessagesOfOtherWriters) {
    EXPECT_EQ(codec.read<Save>(sample("save-ordinary.bin")), ordinarySave);
    EXPECT_EQ(codec.read<Settings>(sample("config-ordinary.bin")), ordinarySettings);
    EXPECT_EQ(codec.read<Touch>(sample("touch-ordinary.bin")), ordinaryTouch);
}

TEST(RecordCodec, WritesTheSameBytesAsOtherWriters) {
    Bytes save = sample("save-ordinary.bin");
    save[0x2f4] = 3;  // how often the list of flags was changed: nobody reads it
    EXPECT_TRUE(codec.write(ordinarySave) == save);
    EXPECT_TRUE(codec.write(ordinarySettings) == sample("config-ordinary.bin"));
    EXPECT_TRUE(codec.write(ordinaryTouch) == sample("touch-ordinary.bin"));
}

TEST(RecordCodec, KeepsRecordsOfAnySize) {
    // Records with empty lists and texts are the smallest case and go first. The same objects are
    // then filled and sent through again.
    Save save;
    Touch touch;
    EXPECT_EQ(codec.read<Save>(codec.write(save)), save);
    EXPECT_EQ(codec.read<Touch>(codec.write(touch)), touch);

    for (int i = 0; i < 1000; ++i) {
        const std::string id = "key " + std::to_string(i);
        save.boolKeys.push_back(id);
        save.intKeys.push_back({id, -i});
        touch.offsetDictionary[id] = {float(i), 0.5f};
    }
    // 70,000 is more than the 65,535 that fit into 16 bits, and its length needs more than the
    // single byte that does for "sword".
    save.weapon = std::string(70'000, 'w');
    save.deviceModel = "Gerät 電話";
    EXPECT_EQ(codec.read<Save>(codec.write(save)), save);
    EXPECT_EQ(codec.read<Touch>(codec.write(touch)), touch);
}

TEST(RecordCodec, ReadsWhatOtherWritersDoDifferently) {
    // The suffix s on the literals below is needed because they contain zero bytes. Converted from
    // a plain literal, a string would end at the first of them.
    const Bytes save = sample("save-ordinary.bin");
    using namespace std::string_literals;
    // A text that stood in the message before is only referred to; one that was never set is none.
    const Bytes referring = changed(save, "\6\7\0\0\0\5sword"s, "\x9\5\0\0\0"s);
    EXPECT_EQ(codec.read<Save>(referring).weapon, "lvl_HallOfDoors");
    const Bytes unset = changed(save, "\6\7\0\0\0\5sword"s, "\xa"s);
    EXPECT_EQ(codec.read<Save>(unset).weapon, "");
    // The part that says how long a message is may be followed by anything.
    Bytes longer = codec.write(ordinarySave);
    longer.resize(10'000);
    EXPECT_EQ(codec.read<Save>(longer), ordinarySave);
}

TEST(RecordCodec, MissingMembersTakeTheirDefaults) {
    // Both names have 12 letters, so the length stored before the name stays right. The message
    // now lacks graphicsMode and has a member the reader doesn't know, which it must pass over.
    const Bytes older = changed(sample("touch-ordinary.bin"), "graphicsMode", "somethingNew");
    EXPECT_EQ(codec.read<Touch>(older).graphicsMode, Mode::balanced);
    const Touch defaults{.graphicsMode = Mode::performance};
    EXPECT_EQ(codec.read<Touch>(older, defaults).graphicsMode, Mode::performance);
    EXPECT_EQ(codec.read<Touch>(older).offsetDictionary, ordinaryTouch.offsetDictionary);
}

TEST(RecordCodec, RefusesEverythingElse) {
    using namespace std::string_literals;
    const Bytes save = sample("save-ordinary.bin");
    EXPECT_FALSE(reads<Save>({}));
    EXPECT_FALSE(reads<Save>(Bytes(1024)));
    EXPECT_FALSE(reads<Save>(sample("config-ordinary.bin")));
    EXPECT_FALSE(reads<Settings>(save));
    // "Windgate" is as long as "Veilgate", so the message stays well formed and only the name can
    // be the reason for the refusal.
    EXPECT_FALSE(reads<Save>(changed(save, "Veilgate", "Windgate")));  // another game's record

    // Each case breaks one rule of an otherwise good message. In the second, the length bytes 3,
    // 0, 0, 255 make the number -16,777,213. In the sixth, each length byte gives seven bits,
    // which add up to 2,147,483,647. Number 5 in the fifth is the scene's name, a text and no
    // list.
    const struct {
        const char* fault;
        std::string part, by;
    } cases[] = {
        {"a list longer than its contents", "\x9\xb\0\0\0\3"s, "\x9\xb\0\0\0\5"s},
        {"a list of negative length", "\x9\xb\0\0\0\3\0\0\0"s, "\x9\xb\0\0\0\3\0\0\xff"s},
        {"a reference to nothing", "\x9\4\0\0\0"s, "\x9\x44\0\0\0"s},
        {"a list in the place of another", "\x9\4\0\0\0"s, "\x9\3\0\0\0"s},
        {"a text where a list belongs", "\x9\3\0\0\0"s, "\x9\5\0\0\0"s},
        {"a text longer than the message", "\5sword"s, "\xff\xff\xff\xff\7sword"s},
        {"a class that was never described", "\xf0\xff\xff\xff\6\x13"s, "\xf1\xff\xff\xff\6\x13"s},
        {"two objects of one number", "\4\4\0\0\0"s, "\4\3\0\0\0"s},
    };
    for (const auto& [fault, part, by] : cases)
        EXPECT_FALSE(reads<Save>(changed(save, part, by))) << fault;
}

TEST(RecordCodec, ReadsAListWithNothingBetweenItsElements) {
    using namespace std::string_literals;
    // The text "b", number 7 or so, becomes nothing.
    const Bytes written = codec.write(Save{.boolKeys = {"a", "b", "c", "d"}});
    const std::string text(written.begin(), written.end());
    // The search finds the length byte of "b". Five bytes before it, ahead of the four-byte
    // number, the stored text begins.
    const auto at = text.find("\1b"s) - 5;
    Bytes holed(written.begin(), written.begin() + std::ptrdiff_t(at));
    // A single 10 stands for nothing. It takes the place of the seven bytes of the text: one for
    // the kind, four for the number, one for the length and one letter.
    holed.push_back(10);
    holed.insert(holed.end(), written.begin() + std::ptrdiff_t(at) + 7, written.end());
    EXPECT_EQ(codec.read<Save>(holed).boolKeys, (std::vector<std::string>{"a", "", "c", "d"}));
}

TEST(RecordCodec, RefusesMessagesThatAreCutOff) {
    const Bytes save = sample("save-ordinary.bin");
    // That is 1239 bytes. Every shorter beginning, from 0 to 1238 bytes, must be refused, and
    // exactly 1239 are enough, so the zeros behind them carry nothing.
    const std::ptrdiff_t length = 0x4d7;  // zeros follow
    for (std::ptrdiff_t i = 0; i < length; ++i)
        EXPECT_FALSE(reads<Save>({save.begin(), save.begin() + i})) << i;
    EXPECT_TRUE(reads<Save>({save.begin(), save.begin() + length}));
}

/// A small message in which each of many keys refers to the same long text.
TEST(RecordCodec, RefusesMessagesThatUnfoldIntoGigabytes) {
    // Unfolded, 50,000 keys of 100,000 characters would take 5,000,000,000 bytes. The message
    // itself needs about 350,000 for the references and the one text, so its size alone gives no
    // warning.
    const Bytes written = codec.write(Save{.boolKeys = std::vector<std::string>(50'000, "k"),
                                           .spawnScene = std::string(100'000, 's')});
    const Bytes longText = {9, 5, 0, 0, 0};
    Bytes message;
    for (std::size_t i = 0; i < written.size(); ++i) {
        // Recognises a stored text of length 1 that is "k", whatever its number is. The first
        // condition keeps the look ahead within the message.
        const bool isKey = i + 6 < written.size() && written[i] == 6 && written[i + 5] == 1 &&
                           written[i + 6] == 'k';
        if (isKey) {
            message.insert(message.end(), longText.begin(), longText.end());
            // Together with the loop's own step this passes over all seven bytes of the key.
            i += 6;
        } else {
            message.push_back(written[i]);
        }
    }
    EXPECT_LT(message.size(), 1'000'000u);
    EXPECT_FALSE(reads<Save>(message));
}

/// Whatever stands in a damaged slot, reading it ends, and in a record or a RecordError.
TEST(RecordCodec, SurvivesAnyDamage) {
    // The fixed seed makes each run damage the same bytes, so a failure can be repeated.
    std::mt19937 random(1);
    const auto damage = [&]<class T>(const T& record) {
        const Bytes whole = codec.write(record);
        for (int i = 0; i < 20'000; ++i) {
            Bytes bytes = whole;
            // Overwrites one to four bytes, as the remainder is 0 to 3. The same place may be hit
            // twice, and a byte may get the value it had.
            for (int flips = 1 + int(random() % 4); flips > 0; --flips)
                bytes[random() % bytes.size()] = std::uint8_t(random());
            // The answer doesn't matter, since some damage leaves a readable record. Only a crash,
            // an endless loop or another kind of exception counts as a failure.
            reads<T>(bytes);
        }
    };
    damage(ordinarySave);
    damage(ordinarySettings);
    damage(ordinaryTouch);
}
