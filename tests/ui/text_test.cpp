/*
 * Checks how marked-up words become placed characters and then quads: parsing of tags, line
 * breaks, fitting to a rectangle, alignment, drawing and fonts. The tests build their own
 * TestWorld, set fields on a Text and read the result back with no explicit update call between,
 * so measuring, reading a character or drawing must itself notice what changed. Two helpers carry
 * most of it: one makes a Text with or without a rectangle, the other turns its laid out
 * characters back into a string. Drawing is observed through a canvas that records quads instead
 * of painting them.
 */
#include "engine/ui/text.h"

#include <gtest/gtest.h>

#include "engine/core/characters.h"
#include "engine/ui/interface.h"
#include "engine/ui/rectangle.h"
#include "engine/ui/text_layout.h"
#include "tests/support/test_world.h"

namespace {

/// What has been drawn: a colour and the lower left corner of every quad.
class Drawn final : public CanvasDrawing {
public:
    std::vector<Colour> colours;
    std::vector<Vec2> corners;

    void setMatrix(const Mat4&) override {}
    void setClip(const std::optional<CanvasArea>&) override {}
    void setMaterial(const Material&) override {}
    void triangles(const Texture&, std::span<const CanvasVertex> all,
                   std::span<const std::uint16_t>) override {
        // Four vertices make one quad, so the step of four takes the first corner of each. A
        // colour that varied within a quad would go unseen.
        for (std::size_t i = 0; i < all.size(); i += 4) {
            colours.push_back(all[i].colour);
            corners.emplace_back(all[i].place);
        }
    }
};

// A size of zero adds no Rectangle at all, leaving the text without bounds. A width with a height
// of 0 still counts as a size and adds one.
Text& write(TestWorld& world, std::string words, Vec2 size = {0, 0}) {
    Text& text = world.make<Text>("Words", [&](Text& t) { t.text = std::move(words); });
    if (size != Vec2(0)) text.object().add<Rectangle>([&](Rectangle& r) { r.size = size; });
    return text;
}

/// The lines as they were broken, parted by bars.
std::string lines(const Text& text) {
    std::string result;
    for (int i = 0, line = 0; i < text.characterCount(); ++i) {
        const TextCharacter& one = text.character(i);
        if (one.line != line) result += '|';
        line = one.line;
        if (one.code != U'\n') characters::append(result, one.code);
    }
    return result;
}

TEST(Text, TagsAreNoCharactersAndPositionsCountCharacters) {
    TestWorld world;
    const Text& text = write(
        world, "Hé<b>漢</b><SIZE=64>x</size> <sprite=3>! <3 <size=huge><color=#ff8000>y</color>");
    std::string shown;
    for (int i = 0; i < text.characterCount(); ++i)
        characters::append(shown, text.character(i).code);
    // Tags match in either case and a sprite counts as one character, U+FFFC. What is no valid
    // tag, such as "<3" or "<size=huge>", stays as plain words.
    EXPECT_EQ(shown, "Hé漢x \uFFFC! <3 <size=huge>y");
    // The source counts characters of the raw text, tags included: H, é, <, b and > come before 漢,
    // so it is 5. Counted in bytes it would be 6, as é takes two.
    EXPECT_EQ(text.character(2).source, 5);
    EXPECT_EQ(characters::at(text.text, text.character(2).source), U'漢');
    EXPECT_EQ(characters::at(text.text, text.character(6).source), U'!');
    EXPECT_EQ(text.character(3).size, 64);
    EXPECT_EQ(text.character(4).size, text.size);
    // An index past the end gives a character with code 0.
    EXPECT_EQ(text.character(99).code, 0u);
}

TEST(Text, MeasuresFollowTheFields) {
    TestWorld world;
    Text& text = write(world, "The gate");
    const Vec2 once = text.measured();
    EXPECT_GT(once.x, 3 * text.size);
    text.size *= 2;
    EXPECT_NEAR(text.measuredWidth(), 2 * once.x, 0.01f);
    text.text = "<b>The gate</b>";
    // The size is still doubled here, so only the bold letters can make it wider than twice the
    // first width.
    EXPECT_GT(text.measuredWidth(), 2 * once.x);
    text.text = "";
    EXPECT_EQ(text.measured(), Vec2(0));
    EXPECT_EQ(text.lineCount(), 0);
}

TEST(Text, LinesBreakWhereTheLanguageAllowsIt) {
    TestWorld world;
    struct Case {
        const char* words;
        float width;
        const char* lines;
    };
    for (const Case& one :
         {Case{"a gate of iron", 130, "a gate |of iron"}, Case{"one\n\ntwo", 500, "one||two"},
          Case{"Unbreakable", 100, "Unbre|akable"},
          // No line begins with a full stop or a small sign.
          Case{"門は夜に開く。", 193, "門は夜に開|く。"},
          Case{"「門」はキャ", 129, "「門」は|キャ"}}) {
        // The space at a break stays on the line it ends, hence the bar after "gate ". A sign that
        // may not begin a line takes the one before it down too, as in "く。" and "キャ".
        EXPECT_EQ(lines(write(world, one.words, {one.width, 0})), one.lines);
    }
}

TEST(Text, ShrinksOnlyAsFarAsItHasToAndMay) {
    TestWorld world;
    Text& text = write(world, "Das Tor öffnet sich nur bei Nacht", {300, 50});
    text.wraps = false;
    text.smallestSize = 10;
    EXPECT_LE(text.measuredWidth(), 300.1f);
    // The lower bound shows that the text shrinks no further than needed to fit 300.
    EXPECT_GT(text.measuredWidth(), 290);
    text.smallestSize = 30;
    // The smallest size wins over fitting: shrinking stops at 30.
    EXPECT_NEAR(text.character(0).size, 30, 0.01f);
}

TEST(Text, WhatOthersWroteIsShownAsWrittenAndStaysInItsRectangle) {
    TestWorld world;
    Text& name = write(world, "<size=900><b>Ann", {300, 50});
    name.tags = false;
    EXPECT_EQ(lines(name), "<size=900><b>Ann");
    name.wraps = false;
    name.smallestSize = 16;
    name.cuts = true;
    name.text = "Anna";
    EXPECT_EQ(lines(name), "Anna");
    name.text = std::string(100'000, 'n');
    // Even at the smallest size these letters can't fit, so the end is cut and an ellipsis put in
    // its place. The bounds below show that the cut leaves little of the 300 unused.
    EXPECT_TRUE(lines(name).ends_with("n…"));
    EXPECT_LE(name.measuredWidth(), 300.1f);
    EXPECT_GT(name.measuredWidth(), 280);
}

TEST(Text, StandsInItsRectangleAsAligned) {
    TestWorld world;
    Text& text = write(world, "Gate", {400, 200});
    text.align = Text::Align::right;
    text.height = Text::Height::middle;
    const TextCharacter& last = text.character(3);
    // Places are measured from the middle of the rectangle, so its right edge is at 400 / 2 = 200.
    EXPECT_NEAR(last.place.x + last.width, 200, 0.01f);
    // Capitals are centred, so the base line lies half of their height below the middle.
    EXPECT_NEAR(last.place.y, -0.357f * text.size, 0.02f * text.size);
}

TEST(Text, WhatHasNotChangedIsNotLaidOutAgain) {
    TestWorld world;
    world.add<Interface>();
    world.open("languages");
    world.frames(2);
    const auto measureAll = [&] {
        for (const Text* text : world.all<Text>()) text->measured();
    };
    // Everything is measured once before counting, so that first layouts don't count as repeated
    // ones.
    measureAll();
    const int before = Text::layoutCount();
    world.frames(10);
    measureAll();
    EXPECT_EQ(Text::layoutCount(), before);

    Text& title = *world.find("Title")->get<Text>();
    title.colour.a = 0.5f;
    title.object().setPosition({5, 5, 0});
    world.frames(1);
    measureAll();
    EXPECT_EQ(Text::layoutCount(), before);
    title.text += "!";
    measureAll();
    // The count is shared by all texts, so a rise of exactly one also shows that the other texts
    // kept their layouts.
    EXPECT_EQ(Text::layoutCount(), before + 1);
}

TEST(Text, CharactersLookAndStandOnTheirOwnUntilTheTextChanges) {
    TestWorld world;
    Text& text = write(world, "ab<color=red>c</color>");
    const auto draw = [&] {
        Drawn drawn;
        text.draw({drawn});
        return drawn;
    };
    const Drawn plain = draw();
    ASSERT_EQ(plain.colours.size(), 3u);
    text.setAlpha(0, 0);
    text.setAlpha(1, 0.5f);
    text.setOffset(1, {0, 7});
    text.setOffset(2, {3, 0});
    // There is no character 17; the call must do nothing.
    text.setColour(17, Colour::red);
    text.colour.a = 0.5f;
    const Drawn changed = draw();
    // A character with alpha 0 gives no quad, so from here index 0 is "b" and index 1 is "c".
    ASSERT_EQ(changed.colours.size(), 2u);
    // The alphas multiply: 0.5 of the character times 0.5 of the text is 0.25. "c" has only the
    // text's 0.5 and keeps the red of its tag.
    EXPECT_EQ(changed.colours[0], Colour(1, 1, 1, 0.25f));
    EXPECT_EQ(changed.colours[1], plain.colours[2].withAlpha(0.5f));
    // Letters that stand still are moved to the nearest pixel.
    EXPECT_NEAR(changed.corners[0].y, plain.corners[1].y + 7, 0.51f);
    EXPECT_NEAR(changed.corners[1].x, plain.corners[2].x + 3, 0.51f);
    text.text = "abc";
    // New words drop what was set per character, so the hidden first letter is drawn again.
    EXPECT_EQ(draw().colours.size(), 3u);
}

TEST(Text, EveryLanguageHasItsLetters) {
    TestWorld world;
    world.open("languages");
    const SceneObject& list = *world.find("Languages");
    EXPECT_EQ(list.children().size(), 15);
    for (const Text* text : list.getAllInChildren<Text>()) {
        TextLayout laid;
        layOut(text->text, {.font = text->font, .size = 20}, laid);
        for (const TextGlyph& glyph : laid.glyphs)
            EXPECT_TRUE(glyph.face && glyph.id) << text->path() << ": " << glyph.character;
    }
    // Chinese and Japanese draw one character in their own ways.
    const auto faceOf = [](const char* font) {
        TextLayout laid;
        layOut("門", {.font = Font::find(font), .size = 20}, laid);
        return std::pair(laid.glyphs[0].face, laid.glyphs[0].id);
    };
    EXPECT_NE(faceOf("title_japanese"), faceOf("title_chinese"));
    EXPECT_EQ(world.log.errors(), std::vector<std::string>{});
}

TEST(Text, AMissingFontIsOneLineAndAnotherStandsIn) {
    TestWorld world;
    Text& text = write(world, "Gate <sprite=40>");
    text.font = Font::find("faulty");
    text.glyphs = GlyphSheet::find("no_such_sheet");
    EXPECT_GT(text.measuredWidth(), 50);
    text.font = Font::find("no_such_font");
    EXPECT_GT(text.measuredWidth(), 50);
    // Asking again for a font that failed must not log a second line, so the list below has four
    // entries.
    Font::find("no_such_font");
    // The order counts as well: the line about the font this machine lacks comes after the one
    // about the sheet, though the font was asked for first.
    EXPECT_EQ(world.log.errors(),
              (std::vector<std::string>{
                  "fonts/faulty.json: weight: expected a whole number, found \"heavy\"",
                  "glyphs/no_such_sheet.json: there is no such file",
                  "fonts/faulty.json: this machine has no font \"Font of Nobody\"",
                  "fonts/no_such_font.json: there is no such file"}));
}

}  // namespace
