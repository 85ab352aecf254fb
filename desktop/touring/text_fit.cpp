/*
 * Measures the box that a text's letters fill in the world and tests whether it stays inside what
 * surrounds it. FindFitFault asks in a fixed order: the label's own area, then clipping ancestors
 * and the screen, then the frame on which the text stands, and last the size of the letters. A
 * later test runs only while the earlier ones have found nothing, so a text yields one fault at
 * most.
 */
#include "desktop/touring/text_fit.h"

#include <algorithm>

#include "client/scene/battle/sprite_effect.h"
#include "client/ui/framework/rich_label.h"
#include "common/data/language.h"
#include "engine/host/screen.h"
#include "engine/pictures/nine_slice.h"
#include "engine/pictures/sprite.h"
#include "engine/scrolling/scroll_view.h"
#include "engine/text/lines.h"
#include "engine/tree/layer.h"
#include "engine/tree/parallax.h"
#include "engine/widgets/button.h"
#include "engine/widgets/text.h"

namespace desktop {
namespace {

using namespace engine;

constexpr float kUnnoticed = 2;
constexpr float kSmallestLetters = 14;      // 1.4 mm high, as lines go, on a phone of five inches
constexpr float kBlankShareOfLine = 0.15f;  // above and below the letters
constexpr float kLineShareOfSize = 1.2f;
constexpr float kPlateShape = 1.8f;  // a picture so many times as wide as high is a plate, not an icon

struct Letters {
    Rect box;
    float lineHeight;
};

Rect BoxOf(const Node& node) {
    return node.ToWorldSpace().Apply(Rect::Of(node.GetSize()));
}

// Null for a rich label, which Measure then handles by its node's size. The cast is only there to
// reach Title(); the label is handed on as const.
const Label* LabelOf(const Node& text) {
    if (const auto* widget = dynamic_cast<const Text*>(&text)) return &widget->GetLabel();
    if (const auto* button = dynamic_cast<const Button*>(&text)) return &const_cast<Button*>(button)->Title();
    return dynamic_cast<const Label*>(&text);
}

Letters Measure(const Node& text) {
    const Node* drawn = &text;
    Rect lines = Rect::Of(text.GetSize());
    float lineHeight = lines.height;
    if (const Label* label = LabelOf(text)) {
        const TextStyle& style = label->Style();
        const bool hasArea = style.area.width > 0 || style.area.height > 0;
        // With an area set, the letters may fill only part of it, so their lines are measured and
        // placed by the anchor. In an area 200 wide, a line of 80 with its anchor at 0.5 starts at
        // 100 - 40 = 60.
        const Size size = hasArea ? ExtentOfLines(label->GetText(), *FindFont(style.font), style) : label->GetSize();
        const Vec2 corner = label->GetSize().At(style.Anchor()) - size.At(style.Anchor());
        drawn = label;
        lines = {corner.x, corner.y, size.width, size.height};
        lineHeight = std::min(size.height, FindFont(style.font)->LineHeight(style));
    } else if (const auto* rich = dynamic_cast<const CGameRichLabel*>(&text)) {
        lines.width = rich->GetWidth();
        // A rich label without lines would otherwise divide by zero.
        lineHeight /= std::max(rich->GetLine(), 1);
    }
    // Cut once above and once below the whole block. Two lines of 20 lose 3 at each end, so the
    // box is 34 high, while the height kept for one line is 14.
    const float blank = lineHeight * kBlankShareOfLine;
    const Transform toWorld = drawn->ToWorldSpace();
    return {toWorld.Apply(Rect{lines.x, lines.y + blank, lines.width, lines.height - 2 * blank}),
            (lineHeight - 2 * blank) * toWorld.yAxis.Length()};
}

bool LooksLikeFrame(const Node& node) {
    if (!node.IsVisible() || node.Opacity() == 0) return false;
    if (dynamic_cast<const CSpriteEffect*>(&node)) return false;  // a missile flies past
    if (dynamic_cast<const NineSlice*>(&node) || dynamic_cast<const ColorLayer*>(&node)) return true;
    if (const auto* panel = dynamic_cast<const Panel*>(&node)) return !panel->IsBare();
    const auto* image = dynamic_cast<const ImageView*>(&node);
    if (auto* button = dynamic_cast<const Button*>(&node)) {
        if (!button->GetTitle().empty()) return true;
        image = &const_cast<Button*>(button)->Background();
    }
    if (!image && !dynamic_cast<const Sprite*>(&node)) return false;
    // A picture that isn't plain counts in any shape. Others go by their shape in the world: 100 x
    // 50 is a frame, 80 x 50 is not.
    return (image && !image->IsPlain()) || BoxOf(node).width >= kPlateShape * BoxOf(node).height;
}

// A bar that is thinner than a line lies behind the text without framing it.
const Node* FindFrameOf(const Node& text, const Letters& letters) {
    // One of these points inside is enough. Asking for the whole box would miss the very frames
    // that a text sticks out of.
    const Vec2 points[] = {letters.box.At(kMiddle), letters.box.At(text.Anchor())};
    const auto frames = [&](const Node& node) {
        const Rect box = BoxOf(node);
        return LooksLikeFrame(node) && box.height >= letters.lineHeight &&
               (box.Contains(points[0]) || box.Contains(points[1]));
    };
    if (frames(text)) return &text;
    for (const Node *node = &text, *parent = nullptr; (parent = node->Parent()); node = parent) {
        // Stops before the scroller and its siblings are asked, so what a text scrolls over is
        // never taken for its frame.
        if (dynamic_cast<const ScrollView*>(parent) || dynamic_cast<const Parallax*>(parent)) break;
        const Node* behind = nullptr;
        for (const Ref<Node>& sibling : parent->Children()) {
            if (sibling.Get() == node) break;
            // The last match wins, as it is the closest one behind the node.
            if (frames(*sibling)) behind = sibling.Get();
        }
        if (behind) return behind;
        if (frames(*parent)) return parent;
    }
    return nullptr;
}

std::string Leaves(const Rect& box, const Rect& room, const char* what) {
    // The largest overhang of the four sides, negative when all is inside. A box from 95 to 210 in
    // a room from 100 to 200 sticks out by 5 and 10, so it leaves by 10.
    const float by = std::max({room.x - box.x, box.Right() - room.Right(), room.y - box.y, box.Top() - room.Top()});
    if (by <= kUnnoticed) return {};
    return FormatText("leaves %s (%.0f x %.0f) by %.0f", what, room.width, room.height, by);
}

// Without what can be scrolled into the room.
Rect Unscrolled(Rect box, const Rect& room, ScrollDirection direction) {
    // In a sideways list from 0 to 300, a text from 280 to 340 is cut to 280 to 300, so that only
    // its overhang above or below can still be a fault.
    const Rect seen = box.Intersection(room);
    if (direction == ScrollDirection::kHorizontal) return {seen.x, box.y, seen.width, box.height};
    if (direction == ScrollDirection::kVertical) return {box.x, seen.y, box.width, seen.height};
    return direction == ScrollDirection::kBoth ? seen : box;
}

// The box is a copy that shrinks on the way up: what one scroller can bring into view is no fault
// for the ancestors above it either.
std::string FindCut(const Node& text, Rect box) {
    const Rect screen = Rect::Of(ScreenSize());
    const auto isOutOf = [&box](const Rect& room) {
        const Rect seen = box.Intersection(room);
        return seen.width <= 0 || seen.height <= 0;
    };
    if (isOutOf(screen)) return {};
    for (const Node* above = text.Parent(); above; above = above->Parent()) {
        if (dynamic_cast<const Parallax*>(above)) box = Unscrolled(box, screen, ScrollDirection::kHorizontal);
        if (!above->Clips()) continue;
        const Rect room = BoxOf(*above);
        if (isOutOf(room)) return {};
        // Has to come before Leaves, or each row that is half scrolled away would be a fault.
        if (const auto* view = dynamic_cast<const ScrollView*>(above)) box = Unscrolled(box, room, view->Direction());
        if (std::string fault = Leaves(box, room, "the view that cuts it off"); !fault.empty()) return fault;
    }
    return Leaves(box, screen, "the screen");
}

}  // namespace

Rect BoxOfLetters(const Node& text) {
    return Measure(text).box;
}

std::string FindFitFault(const Node& text) {
    if (text.Opacity() == 0) return {};
    const Letters letters = Measure(text);
    const Label* label = LabelOf(text);
    std::string fault = label ? Leaves(letters.box, BoxOf(*label), "its area") : "";
    if (fault.empty()) fault = FindCut(text, letters.box);
    const Node* frame = fault.empty() ? FindFrameOf(text, letters) : nullptr;
    if (frame) fault = Leaves(letters.box, BoxOf(*frame), "its frame");
    // Turns Measure's result back into a font size. Size 20 has a line of 24, of which 16.8 remain
    // without the blanks, and 16.8 / (0.7 * 1.2) is 20 again.
    const float size = letters.lineHeight / ((1 - 2 * kBlankShareOfLine) * kLineShareOfSize);
    const bool isSmall = fault.empty() && size < kSmallestLetters - 0.1f;
    return isSmall ? FormatText("has letters of size %.1f, which nobody can read on a phone", size) : fault;
}

}  // namespace desktop
