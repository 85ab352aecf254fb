/*
 * Fills a page with four cards of text samples, each by its own function. Positions are those of
 * the card, with y pointing up. Where one label has to follow another, its measured height or
 * width, read as soon as it is put, gives the place of the next.
 */
#include "engine/text/label.h"
#include "gallery/look.h"
#include "gallery/pages.h"

namespace gallery {
namespace {

using namespace engine;

// Counts the seconds for which it has been shown.
class Stopwatch : public Label {
public:
    explicit Stopwatch(const GlyphStrip& strip) : Label("0", strip) { Every(1, &Stopwatch::Count); }

private:
    // Adds before it writes, so the constructor's "0" gives way to 1 at the first call.
    void Count(float) { SetText(std::to_string(++m_seconds)); }

    int m_seconds = 0;
};

void PutSizes(Node& card) {
    float y = card.Height() - 44;
    for (const float size : {13.0f, 17.0f, 22.0f, 28.0f, 38.0f}) {
        // The anchor is the top left corner, so y is the label's upper edge. In a card 246 high
        // the first stands at 202; if it measured 16, the next would stand at 202 - 16 - 6 = 180.
        y -= card.Put<Label>(At(18, y).Anchor(kTopLeft), "Five heroes 五位英雄", TextStyle(size, kCream)).Height() + 6;
    }
}

void PutOutlines(Node& card) {
    card.Put<Label>(At(223, 160), "Victory 胜利", TextStyle(50, kGold).Outlined({120, 40, 10}, 3));
    card.Put<Label>(At(120, 96), "New 新服", TextStyle(28, {254, 247, 213}).Outlined({40, 150, 20}, 2));
    card.Put<Label>(At(326, 96), "Hot 火爆", TextStyle(28).Outlined({220, 30, 30}, 2));

    const std::pair<const char*, Color> pieces[] = {
        {"Each piece ", kCream}, {"stands where ", {120, 230, 130}}, {"the last one ends.", {130, 190, 255}}};
    float x = 26;
    for (const auto& [text, color] : pieces) {
        // Nothing is added between the pieces, so the blanks at the ends of their texts are what
        // keeps the words apart.
        x += card.Put<Label>(At(x, 38).Anchor(kLeft), text, Outlined(19, color)).Width();
    }
}

void PutLines(Node& card) {
    const std::pair<Align, const char*> columns[] = {
        {Align::kLeft, "The gates of Tolvarne open at dawn, and anyone still on the road by dusk sleeps outside."},
        {Align::kCentre, "黎明时分，城门缓缓打开。黄昏仍在路上的旅人，只能在城外过夜。"},
        {Align::kRight, "Lines break\nwhere told to,\nat blanks,\n也可以在任何两个汉字之间换行。"},
    };
    float x = 18;
    for (const auto& [align, text] : columns) {
        card.Put<Label>(At(x, 196).Anchor(kTopLeft), text, TextStyle(20, kCream).Wrapped(176).Aligned(align));
        // Columns 176 wide at a step of 194 leave gaps of 18: they start at 18, 212 and 406, and
        // the last ends at 582, 18 short of the card's 600.
        x += 194;
    }
}

void PutNumbers(Node& card) {
    TextStyle bitmapFont;
    bitmapFont.font = "res/font/font_green.fnt";
    card.Put<Label>(At(76, 172), "+1250", bitmapFont);
    bitmapFont.font = "res/font/font_blue.fnt";
    card.Put<Label>(At(216, 172), "+86", bitmapFont);
    PutCaption(card, {146, 138}, "bitmap fonts");

    card.Put<Label>(At(100, 80), "/4096", GlyphStrip{"res/font/crit_number.png", {30, 38}, '/'});
    card.Put<Stopwatch>(At(236, 80), GlyphStrip{"res/font/vip_number.png", {16, 24}, '0'});
    PutCaption(card, {146, 38}, "strips of equal cells");
}

}  // namespace

void BuildTexts(Node& page) {
    PutSizes(PutCard(page, {0, 254, 446, 246}, "Sizes"));
    PutOutlines(PutCard(page, {454, 254, 446, 246}, "Outlines and widths"));
    PutLines(PutCard(page, {0, 0, 600, 246}, "Wrapped and aligned"));
    PutNumbers(PutCard(page, {608, 0, 292, 246}, "Numbers from pictures"));
}

}  // namespace gallery
