/*
 * Shows a grid of cards, each with a sprite that repeats one action forever, and below it a row of
 * buttons that set the time scale. The table of headings and actions decides which cards there
 * are, and a row's position in it gives the card's place and icon.
 */
#include "engine/pictures/sprite.h"
#include "engine/tree/clock.h"
#include "gallery/look.h"
#include "gallery/pages.h"

namespace gallery {
namespace {

using namespace engine;
using namespace engine::act;

constexpr int kColumns = 5;
// Five cards and four gaps of 8 fill the page's width: 5 * 173.6 + 4 * 8 = 900.
constexpr Size kCardSize{173.6f, 206};
constexpr Vec2 kHome{kCardSize.width / 2, 90};

const struct {
    const char* title;
    float scale;
} kSpeeds[] = {{"Stop", 0}, {"Slow", 0.3f}, {"Normal", 1}, {"Double", 2}};

// All pages share the time scale, so it is reset when the page is left.
class SpeedButtons : public Node {
public:
    SpeedButtons() {
        Put<Label>(At(150, 0), "One time scale:", Outlined(20, kGold));
        float x = 320;
        for (const auto& speed : kSpeeds) {
            // The reference stays valid, because the table lives as long as the program.
            PutButton(*this, {x, 0}, speed.title, "g_button_blue.png").OnTap([&speed] { SetTimeScale(speed.scale); });
            x += 140;
        }
    }

    void onExit() override { SetTimeScale(1); }
};

void ThrowStar(Node& thrower) {
    Sprite& star = thrower.Put<Sprite>(At(thrower.Middle()), "g_star.png");
    // A star lasts 0.9 seconds and a new one comes every 0.5, so two can be seen at once.
    star.Run(Sequence({Together({MoveBy(0.9f, {40, 60}), FadeOut(0.9f)}), Remove()}));
}

}  // namespace

void BuildActions(Node& page) {
    // Relative steps must cancel out, or the sprite would drift further with each round.
    const Action hop = Sequence({EaseOut(MoveBy(0.15f, {0, 24})), MoveBy(0.15f, {0, -24})});
    const std::pair<const char*, Action> shown[] = {
        {"Move to", Sequence({MoveTo(0.8f, kHome + Vec2{34, 0}), MoveTo(0.8f, kHome - Vec2{34, 0})})},
        {"Move by", Sequence({MoveBy(0.6f, {0, 30}), MoveBy(0.6f, {0, -30})})},
        {"Scale", Sequence({ScaleBy(0.6f, 1.4f), ScaleTo(0.6f, {-1, 1}), ScaleTo(0.6f, 1)})},
        {"Rotate", RotateBy(3, 360)},
        {"Fade", Sequence({FadeOut(0.8f), FadeIn(0.8f)})},
        {"Show, hide", Sequence({Show(), Wait(0.7f), Hide(), Wait(0.3f)})},
        {"Together", Sequence({Together({RotateBy(1, 360), ScaleTo(1, 0.3f)}), ScaleTo(0.5f, 1)})},
        {"Repeat", Sequence({Repeat(3, hop), Wait(0.8f)})},
        {"Ease out", Sequence({EaseOut(RotateBy(2, 720)), Wait(0.5f)})},
        {"Call, remove", Sequence({Call(ThrowStar), Wait(0.5f)})},
    };
    int i = 0;
    for (const auto& [heading, action] : shown) {
        // For i = 7 the column is 2 and the row 1, so the card is at x = 2 * 181.6 = 363.2 and y =
        // 294 - 214 = 80.
        const Rect area{i % kColumns * (kCardSize.width + 8), 294 - i / kColumns * (kCardSize.height + 8),
                        kCardSize.width, kCardSize.height};
        PutCard(page, area, heading).Put<Sprite>(At(kHome), Numbered("g_icon_", i, 12)).Run(Forever(action));
        ++i;
    }
    page.Put<SpeedButtons>(At(0, 38));
}

}  // namespace gallery
