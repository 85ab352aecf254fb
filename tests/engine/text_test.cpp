/*
 * Tests text on its way from bytes to pixels: reading UTF-8, breaking lines, measuring, keeping
 * glyphs on pages, and the label and text nodes that show them. Layout is checked by asking for
 * sizes and boxes; drawing is checked by taking pictures and comparing them whole or by the colour
 * of single points. Fonts made of plain coloured cells stand in where a test must know which glyph
 * was drawn. In the world y rises upwards, while the rows of a picture count downwards.
 */
#include "engine/widgets/text.h"

#include <limits>
#include <random>
#include <set>

#include "engine/base/lasting.h"
#include "engine/host/screen.h"
#include "engine/render/canvas.h"
#include "engine/text/glyph_pages.h"
#include "engine/text/lines.h"
#include "engine/text/utf8.h"
#include "tests/engine/engine_test.h"

namespace engine {
namespace {

constexpr Color kRed{255, 0, 0}, kGreen{0, 255, 0}, kBlue{0, 0, 255};

// Different Chinese characters, starting with the one of this number.
std::string Chinese(int first, int count) {
    std::string text;
    // Writes the three-byte form of UTF-8, which fits codes from 0x800 to 0xFFFF. For first = 0
    // the code 0x4E00 gives E4 B8 80. A count of zero or less gives an empty string.
    for (int code = 0x4E00 + first; count-- > 0; ++code) {
        text += {static_cast<char>(0xE0 | code >> 12), static_cast<char>(0x80 | (code >> 6 & 0x3F)),
                 static_cast<char>(0x80 | (code & 0x3F))};
    }
    return text;
}

// The box in the world around all pixels that differ from the picture's corner.
Rect InkOf(const Image& picture) {
    std::optional<Rect> ink;
    for (int y = 0; y < picture.height; ++y) {
        for (int x = 0; x < picture.width; ++x) {
            // Turns the picture's row into a height in the world: in a picture 640 high, row 0 is
            // at y = 639.
            const Rect pixel{static_cast<float>(x), picture.height - 1.f - y, 1, 1};
            if (picture.At(x, y) != picture.At(0, 0)) ink = ink.value_or(pixel).Union(pixel);
        }
    }
    return ink.value_or(Rect{});
}

int CountOf(const Image& picture, Color color) {
    return static_cast<int>(std::count(picture.pixels.begin(), picture.pixels.end(), color));
}

class TextTest : public EngineTest {
protected:
    // Cells of 10 x 20: red and green above, blue below the red.
    void WriteCells(const std::string& name) const {
        Image picture(20, 40);
        for (int y = 0; y < 40; ++y) {
            // The lower half is blue over its full width, so a glyph 20 wide can be cut from it in
            // one colour.
            for (int x = 0; x < 20; ++x) picture.At(x, y) = y >= 20 ? kBlue : x < 10 ? kRed : kGreen;
        }
        WritePicture(name, picture);
    }
};

TEST(Utf8, EachBrokenByteIsOneCharacterAndSoundOnesSurvive) {
    const std::pair<std::string_view, std::u32string_view> cases[] = {
        {"aé汉😀", U"aé汉😀"},
        {"\x80z", U"\uFFFDz"},
        {"\xE6\xB1z", U"\uFFFD\uFFFDz"},
        {"z\xE6\xB1", U"z\uFFFD\uFFFD"},
        {"\xC0\xAF", U"\uFFFD\uFFFD"},                      // a second way to write "/"
        {"\xED\xA0\x80", U"\uFFFD\uFFFD\uFFFD"},            // half of a pair
        {"\xF4\x90\x80\x80", U"\uFFFD\uFFFD\uFFFD\uFFFD"},  // beyond the last character
    };
    for (auto [text, expected] : cases) {
        // TakeCharacter() shortens the view it is given. It has to take at least one byte even
        // from broken text, or this loop would not end.
        std::u32string read;
        while (!text.empty()) read += TakeCharacter(text);
        EXPECT_TRUE(read == expected) << expected.size();
    }
}

TEST_F(TextTest, LinesBreakWhereAReaderExpects) {
    // The picture does not exist and need not: breaking lines takes just the widths, and each
    // character of this strip is 10 wide, Chinese ones too.
    const Ref<Font> tenWide = FindFont(GlyphStrip{"none.png", {10, 20}});
    // A width of 0 means no wrapping. Spaces at a break are dropped, those after a line break
    // stay. A word breaks inside only when it is wider than a line, as "wonderful" with 90 against
    // 50. Closing marks do not begin a line and opening ones do not end it, so 三 moves down with
    // 。” although it would have fitted above. Where no permitted break exists the line breaks
    // anyway, and each line takes at least one character, even at width 1.
    const struct {
        const char* text;
        float width;
        std::vector<std::string_view> lines;
    } cases[] = {
        {"", 50, {""}},
        {"one two ", 0, {"one two "}},
        {"a\n\nb\n", 0, {"a", "", "b", ""}},
        {"one two three", 70, {"one two", "three"}},
        {"one   two  \n  x", 30, {"one", "two", "  x"}},
        {"a wonderful", 50, {"a", "wonde", "rful"}},
        {"一二三四五", 20, {"一二", "三四", "五"}},
        {"一二三。”四", 30, {"一二", "三。”", "四"}},
        {"一二（三）", 30, {"一二", "（三）"}},
        {"得到1000金", 50, {"得到", "1000金"}},
        {"abcd，e", 40, {"abc", "d，e"}},
        {"！！！", 20, {"！！", "！"}},
        {"ab", 1, {"a", "b"}},
    };
    for (const auto& [text, width, expected] : cases) {
        const TextStyle style = TextStyle().Wrapped(width);
        std::vector<std::string_view> lines;
        // The pieces are compared after the breaker is gone, so they have to point into the text
        // that was passed in.
        for (LineBreaker breaker(text, *tenWide, style); const auto line = breaker.Next();) lines.push_back(line->text);
        EXPECT_EQ(lines, expected) << text;
    }
}

TEST_F(TextTest, SizeIsRightAtOnceAndTheSameOnEveryScreen) {
    const Ref<Label> label = create<Label>("", TextStyle(20).Outlined());
    // An empty label is still one line high, 1.2 times the font size, and the outline adds nothing
    // to the size.
    EXPECT_EQ(label->GetSize(), (Size{0, 24}));
    // "\r\n" counts as one break. The wider line has three characters of 20, and two lines of 24
    // make 48.
    label->SetText("英雄\r\n之路上");
    EXPECT_EQ(label->GetSize(), (Size{60, 48}));
    // Two characters of 30 fit into 70, which gives three lines of 36. The width is the one asked
    // for, not the 60 in use.
    label->SetStyle(TextStyle(30).Wrapped(70));
    EXPECT_EQ(label->GetSize(), (Size{70, 108}));
    // A given height holds even when the text needs more, here 108.
    label->SetStyle(TextStyle(30).Wrapped(80, 50));
    EXPECT_EQ(label->GetSize(), (Size{80, 50}));

    const Size latin = MeasureText("Will it fit?", TextStyle(17));
    EXPECT_LT(MeasureText("iii", TextStyle(17)).width, MeasureText("WW", TextStyle(17)).width);
    // Wrapping at exactly the measured width must not break the line, so rounding may not make the
    // text a little too wide for itself.
    EXPECT_EQ(MeasureText("Will it fit?", TextStyle(17).Wrapped(latin.width)), latin);
    SetDesignSize({400, 300});
    EXPECT_EQ(create<Label>("Will it fit?", TextStyle(17))->GetSize(), latin);
}

TEST_F(TextTest, LettersStandWhereTheyAreAligned) {
    auto& label = scene->Put<Label>(At(100, 100).Anchor(kBottomLeft), "国");
    // The label covers (100, 100) to (300, 200), and a letter of 40 stands in a line of 48. At the
    // top left its middle is therefore at 100 + 20 and 200 - 24.
    const std::tuple<Align, VerticalAlign, Vec2> cases[] = {
        {Align::kLeft, VerticalAlign::kTop, {120, 176}},
        {Align::kCentre, VerticalAlign::kCentre, {200, 150}},
        {Align::kRight, VerticalAlign::kBottom, {280, 124}},
    };
    for (const auto& [across, down, middle] : cases) {
        label.SetStyle(TextStyle(40).Wrapped(200, 100).Aligned(across, down));
        EXPECT_LT((InkOf(host.Picture()).At(kMiddle) - middle).Length(), 2);
    }
}

TEST_F(TextTest, TextIsAsCrispAsTheScreenWhereverItStands) {
    auto& label = scene->Put<Label>(At(200, 200).Anchor(kBottomLeft), "Hero 英雄", TextStyle(40).Outlined(kRed, 2));
    const Image expected = host.Picture();
    ASSERT_GT(CountOf(expected, kWhite), 500);
    // Must be drawn at whole pixels, here (200, 200) again, or the letters would blur.
    label.SetPosition({200.3f, 199.6f});
    EXPECT_TRUE(host.Picture().pixels == expected.pixels);
    host.LoseSurface();
    EXPECT_TRUE(host.Picture().pixels == expected.pixels);

    label.SetPosition({100, 100});
    label.SetStyle(TextStyle(20).Outlined(kRed, 1));
    // Draws the small text at the old scale first, so that glyphs for it exist already and would
    // look coarse if they were used again after the change.
    host.Frames();
    // One unit now covers two pixels, so position 100, size 20 and outline 1 must give the same
    // pixels as 200, 40 and 2 did before.
    SetDesignSize({480, 320});
    EXPECT_TRUE(host.Picture().pixels == expected.pixels);
}

TEST_F(TextTest, OutlinesLieBehindAllLettersAndDoNotShowThroughFadingOnes) {
    auto& label = scene->Put<Label>(At(400, 300), "WWW国", TextStyle(60, kGreen));
    const Image plain = host.Picture();
    // Half transparent letters would let a red outline beneath them shine through, so this picture
    // without one is the measure for the outlined text.
    label.SetOpacity(128);
    const Image plainFaded = host.Picture();
    label.SetStyle(label.Style().Outlined(kRed, 6));
    const Image outlinedFaded = host.Picture();
    label.SetOpacity(255);
    const Image outlined = host.Picture();

    EXPECT_EQ(InkOf(outlined).GetSize(), InkOf(plain).Grown(6).GetSize());
    EXPECT_GT(CountOf(outlined, kRed), 1000);
    int spoilt = 0;
    for (size_t i = 0; i < plain.pixels.size(); ++i) {
        // Looks just at pixels wholly inside a letter; at the edges letter and background are
        // mixed.
        if (plain.pixels[i] != kGreen) continue;
        spoilt += outlined.pixels[i] != kGreen;
        // Only a neighbour's outline may reach under a letter.
        if (i % 960 > 470) spoilt += outlinedFaded.pixels[i] != plainFaded.pixels[i];
    }
    EXPECT_EQ(spoilt, 0);
}

TEST_F(TextTest, AnySizeAndAnyBytesAreHarmless) {
    const float nan = std::numeric_limits<float>::quiet_NaN();
    // A fixed seed, so each run tries the same bytes.
    std::mt19937 random(1);
    for (const float size : {0.f, -5.f, 0.01f, 22.f, 1e30f, nan}) {
        for (const float other : {-1.f, 0.001f, 1e30f, nan}) {
            std::string text = "A国";
            while (text.size() < 12) text += static_cast<char>(random());
            auto& label = scene->Put<Label>(At(0, 0), text, TextStyle(size).Outlined(kBlack, other).Wrapped(other));
            // Comparisons with NaN are false, so the two on the height refuse it as well; the
            // width needs isfinite() for that.
            EXPECT_TRUE(std::isfinite(label.Width()) && label.Height() >= 0 && label.Height() < 1e4);
            host.Frames();
            label.Remove();
        }
    }
    // A negative outline counts as none: the two triangles are those of the letter itself.
    scene->Put<Label>(At(0, 0), "a", TextStyle(20).Outlined(kBlack, -1));
    EXPECT_EQ(host.GetEngine().Record().TriangleCount(), 2u);
}

TEST_F(TextTest, GlyphPagesStayFewWhileLiveLabelsKeepTheirLook) {
    const GlyphPages& pages = Lasting<GlyphPages>();
    // Stays in the scene throughout. Its glyphs share the pages with all that follows, and at the
    // end it must look as it does now.
    scene->Put<Label>(At(400, 300), "Stays 留下", TextStyle(30).Outlined(kRed));
    const Image before = host.Picture();

    auto& chat = scene->Put<Label>(At(0, 0), "", TextStyle(200));
    for (int message = 0; message < 40; ++message) {
        // Ten characters not used before in each round, 400 in the end, so glyphs no longer shown
        // have to make room.
        chat.SetText(Chinese(message * 10, 10));
        host.Frames();
        ASSERT_LE(pages.PageCount(), 5u);
    }

    // More than the usual pages hold, all at once: they must come to rest.
    chat.SetText(Chinese(1000, 200));
    scene->Put<Label>(At(0, 0).Tag(1), "after");
    host.Frames(3);
    const uint64_t edition = pages.Edition();
    // Brings letters that "after" did not have. Even with the pages overfull, they must find a
    // place without setting off another round of changes.
    scene->Child<Label>(1)->SetText("again");
    host.Frames(3);
    EXPECT_EQ(pages.Edition(), edition);

    chat.Remove();
    scene->RemoveChild(1);
    EXPECT_TRUE(host.Picture().pixels == before.pixels);
}

TEST_F(TextTest, AStripShowsCellsByCharacterCode) {
    WriteCells("strip.png");
    // The strip starts at '/', so '/' is cell 0 (red), '0' cell 1 (green) and '1' cell 2 (blue).
    // The space lies before the first cell and '9' would be cell 10 of 4, so both leave a gap of
    // full width.
    auto& text = scene->Put<Text>(At(100, 100).Anchor(kBottomLeft), "1/ 90", GlyphStrip{"strip.png", {10, 20}, '/'});
    EXPECT_EQ(text.GetSize(), (Size{50, 20}));
    // The original is removed, so what the picture shows is the clone alone.
    scene->Add(text.Clone());
    text.Remove();

    const Image picture = host.Picture();
    const Color blank = picture.At(0, 0);
    // Raised by 10 before each look, so the points are the middles of the cells, from 105 to 145.
    float x = 95;
    for (const Color expected : {kBlue, kRed, blank, blank, kGreen}) {
        EXPECT_EQ(ColorAt(picture, {x += 10, 110}), expected) << x;
    }
}

TEST_F(TextTest, ABitmapFontIsDrawnAtItsOwnSize) {
    WriteCells("font/cells.png");
    // This size has no effect: the font file's own measures decide.
    TextStyle style(99);
    style.font = "font/cells.fnt";
    WriteFile(style.font, R"({"picture": "cells.png", "lineHeight": 30, "spacing": -2,
                              "glyphs": {"+": [0, 0, 10, 20], "万": [0, 20, 20, 20]}})");
    // "+" is 10 wide, 万 20, and the spacing takes off 2, which makes 28. The "?" is not in the
    // font and adds neither width nor spacing.
    EXPECT_EQ(scene->Put<Label>(At(100, 100).Anchor(kBottomLeft), "+?万", style).GetSize(), (Size{28, 30}));

    const Image picture = host.Picture();
    // Glyphs 20 high stand in the middle of a line of 30, so the ink starts 5 above the label's
    // lower edge.
    EXPECT_EQ(InkOf(picture), (Rect{100, 105, 28, 20}));
    EXPECT_EQ(ColorAt(picture, {104, 115}), kRed);
    // 万 begins at 108 and covers the last two columns of "+", being drawn after it.
    EXPECT_EQ(ColorAt(picture, {109, 115}), kBlue);
}

TEST_F(TextTest, TheGamesFontStandsInForOneThatCannotBeUsed) {
    WriteCells("cells.png");
    WriteFile("junk.ttf", "no font");
    WriteFile("junk.fnt", "{");
    WriteFile("lost.fnt", R"({"picture": "lost.png", "lineHeight": 9})");
    WriteFile("key.fnt", R"({"picture": "cells.png", "lineHeight": 9, "glyphs": {"": [0, 0, 1, 1]}})");
    // The area reaches from 15 to 25, past the picture's width of 20.
    WriteFile("area.fnt", R"({"picture": "cells.png", "lineHeight": 9, "glyphs": {"a": [15, 0, 10, 1]}})");
    TextStyle style(20);
    for (const char* font : {"Helvetica", "junk.ttf", "junk.fnt", "lost.fnt", "key.fnt", "area.fnt"}) {
        style.font = font;
        EXPECT_EQ(MeasureText("英雄", style), (Size{40, 24})) << font;
    }

    WriteFile(kDefaultFont, "no font either");
    // With no usable font left, a label can still be made and drawn; it merely has no size.
    EXPECT_EQ(scene->Put<Label>(At(0, 0), "英雄").GetSize(), Size{});
    host.Frames();
}

TEST_F(TextTest, TheGamesFontHasWhatTheGameSaysAndPlayersType) {
    std::string texts =
        "~éñçßÆøǎūđ ΩЖ ￥€£©°±× ‘’“”·…—– •★☆♥♪←→①Ⅳ℃ 《》【】「」〔〕〇々 ！～（）Ａｚ０ 繁體龍龜㐀 かなカナー 가힣";
    for (const auto& file : std::filesystem::recursive_directory_iterator(TOLVARNE_ASSETS)) {
        const std::string type = file.path().extension();
        const bool holdsTexts = type == ".csv" || type == ".ini" || type == ".lua" || type == ".ExportJson";
        if (holdsTexts) texts += ReadFile(file.path().string()).value_or("");
    }
    std::set<char32_t> characters;
    for (std::string_view rest = texts; !rest.empty();) characters.insert(TakeCharacter(rest));

    const Ref<Font> font = FindFont(kDefaultFont);
    const auto letter = [&font](char32_t character) { return font->Shape(character, {}, {}, {1, 1}).letter; };
    // The last code there is, which never stands for a character. What the font gives for it is
    // its sign for a missing one.
    const GlyphQuad missing = letter(0x10FFFF);
    EXPECT_TRUE(missing.texture) << "a player should see that something is missing";
    for (const char32_t character : characters) {
        if (character <= ' ') continue;
        const GlyphQuad found = letter(character);
        // A character the font lacks gets that same piece of the same texture.
        const bool isMissing = found.texture == missing.texture && found.uv == missing.uv;
        EXPECT_TRUE(found.texture && !isMissing) << "U+" << std::hex << static_cast<uint32_t>(character);
    }
    // Font files hold such names with two bytes to a letter, the zero first. The length is given
    // because those zeros would otherwise end the string.
    const std::string nameInTheFile("\0C\0J\0K\0 \0S\0C", 12);  // other languages write some characters differently
    EXPECT_NE(ReadFile(kDefaultFont).value_or("").find(nameInTheFile), std::string::npos);
}

TEST_F(TextTest, ATextFollowsItsLabelAndRemembersWhatItWasMadeWith) {
    const Ref<Text> text = create<Text>("KEY_NAME", TextStyle(20));
    text->SetText("名字");
    EXPECT_EQ(text->GetSize(), (Size{40, 24}));
    // The label inside is not counted as a child.
    EXPECT_EQ(text->ChildCount(), 0u);

    text->SetStyle(TextStyle(20).Aligned(Align::kRight));
    text->SetSize({100, 50});
    const Ref<Text> clone = text->Clone<Text>();
    // Aligned right at the top of 100 x 50: 100 - 40 = 60 and 50 - 24 = 26.
    EXPECT_EQ(clone->GetLabel().Box(), (Rect{60, 26, 40, 24}));
    EXPECT_EQ(clone->GetText(), "名字");
    EXPECT_EQ(clone->FirstText(), "KEY_NAME");
}

class TallText : public Text {
public:
    using Text::Text;

protected:
    void adaptRenderers() override {
        // Goes first because it fits the width to the present text; after that just the height is
        // replaced.
        Text::adaptRenderers();
        SetSize({Width(), 640});
    }
};

TEST_F(TextTest, ASubclassCanChooseItsSize) {
    auto& text = scene->Put<TallText>(At(480, 320), "一", TextStyle(30));
    // While the base class is being constructed, a virtual call cannot reach the override, so the
    // fitting has to happen after that, at the latest when the size is asked for.
    EXPECT_EQ(text.GetSize(), (Size{30, 640}));
    text.SetText("一二");
    // The label keeps its own height of 36 and stands at the top: 640 - 36 = 604.
    EXPECT_EQ(text.GetLabel().Box(), (Rect{0, 604, 60, 36}));
    EXPECT_EQ(host.GetEngine().Record().TriangleCount(), 4u);
}

}  // namespace
}  // namespace engine
