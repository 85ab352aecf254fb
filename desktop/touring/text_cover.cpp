/*
 * Finds texts that something drawn later hides. Gather walks the running scene in drawing order
 * and lists texts and solid things with their visible areas. FindCoveredTexts pairs each text with
 * the later things that overlap it, and only for such pairs does IsCovered draw the scene twice
 * more to compare pixels. The picture passed in must show the scene as it is now, with no frame in
 * between.
 */
#include "desktop/touring/text_cover.h"

#include <algorithm>
#include <climits>
#include <cmath>
#include <cstdlib>

#include "client/ui/framework/base_layer.h"
#include "client/ui/framework/rich_label.h"
#include "client/ui/guide/guide_layer.h"
#include "desktop/touring/text_fit.h"
#include "engine/host/screen.h"
#include "engine/pictures/nine_slice.h"
#include "engine/pictures/progress.h"
#include "engine/tree/layer.h"
#include "engine/tree/parallax.h"
#include "engine/widgets/button.h"
#include "engine/widgets/loading_bar.h"
#include "engine/widgets/panel.h"
#include "engine/widgets/text.h"

namespace desktop {
namespace {

using namespace engine;

constexpr float kUnnoticedShare = 0.12f;  // of a text's letters
constexpr float kCutEdge = 1.5f;          // where a view cuts a text off
constexpr float kStroke = 4;              // a thinner cover strikes the text out, like an old price
constexpr int kHeldTipZ = 10000;
constexpr Color kMark{255, 0, 255};

// A text or a possible cover, in the order in which they are drawn.
struct Thing {
    Ref<Node> node;
    Rect area;
    std::vector<Label*> letters;  // empty for a mere cover
};

// The labels that make up one text, or none if the node is no text. A rich label consists of
// several, which are judged together.
std::vector<Label*> LettersOf(Node& node) {
    if (auto* label = dynamic_cast<Label*>(&node)) return {label};
    if (auto* text = dynamic_cast<Text*>(&node)) return {const_cast<Label*>(&text->GetLabel())};
    if (auto* button = dynamic_cast<Button*>(&node)) return {&button->Title()};
    std::vector<Label*> pieces;
    if (dynamic_cast<CGameRichLabel*>(&node)) pieces = ShownNodes<Label>(node);
    return pieces;
}

// Whether the node is likely to hide what is behind it. This is only a first choice by type; the
// pixels decide later.
bool IsSolid(const Node& node) {
    if (node.Opacity() == 0) return false;
    if (dynamic_cast<const NineSlice*>(&node) || dynamic_cast<const ColorLayer*>(&node)) return true;
    if (dynamic_cast<const Progress*>(&node) || dynamic_cast<const LoadingBar*>(&node)) return true;
    if (const auto* panel = dynamic_cast<const Panel*>(&node)) return !panel->IsBare();
    if (const auto* image = dynamic_cast<const ImageView*>(&node)) return !image->IsPlain() || image->IsTouchable();
    return dynamic_cast<const Button*>(&node);
}

// Whether the node sets aside everything drawn before it, as a window or a dimmed screen does.
// Texts behind it are meant to be hidden, so Gather forgets them.
bool LiesOverAll(const Node& node) {
    if (dynamic_cast<const CGameBaseLayer*>(&node)) return true;
    if (const auto* guide = dynamic_cast<const CGameGuideLayer*>(&node)) return guide->GetStep();
    if (node.Parent() == RunningScene() && node.Z() >= kHeldTipZ) return true;
    return dynamic_cast<const ColorLayer*>(&node) && node.Opacity() > 0 && node.GetSize() == ScreenSize();
}

void Gather(Node& node, Rect view, std::vector<Thing>& things) {
    // A ColorLayer of zero opacity is still entered, because its children can be visible.
    const bool isFaded = node.Opacity() == 0 && !dynamic_cast<ColorLayer*>(&node);
    if (!node.IsVisible() || isFaded || dynamic_cast<Parallax*>(&node)) return;
    if (LiesOverAll(node)) things.clear();
    // What is moving is skipped with all its children, since its place is only passing. Layers are
    // still searched, or one action on a whole layer would hide its contents from the check.
    if (node.HasActions() && !dynamic_cast<Layer*>(&node)) return;
    const Rect box = node.ToWorldSpace().Apply(Rect::Of(node.GetSize()));
    // The narrowed view applies to the node and all below it, so parts that a list cuts off count
    // neither as text nor as cover.
    if (node.Clips()) view = view.Intersection(box.Grown(-kCutEdge));

    const std::vector<Label*> letters = LettersOf(node);
    const bool isText = !letters.empty() && !letters[0]->GetText().empty();
    if (isText || IsSolid(node)) {
        const Rect area = (isText ? BoxOfLetters(node) : box).Intersection(view);
        const bool isSeen = std::min(area.width, area.height) > kStroke;
        if (isSeen) things.push_back({&node, area, isText ? letters : std::vector<Label*>()});
    }
    // Its labels are already in the entry above; as entries of their own they could cover one
    // another.
    if (dynamic_cast<CGameRichLabel*>(&node)) return;
    for (const Ref<Node>& child : node.Children()) Gather(*child, view, things);
}

Ref<Label> MarkedCopy(const Label& label) {
    const Transform toWorld = label.ToWorldSpace();
    Ref<Label> copy = label.CopyOfText();
    // The copy hangs directly in the scene, so it has to take over the position, scale and
    // rotation that the label gets from all its ancestors. An x axis of (0, 2) gives a scale of 2
    // and a rotation of -90 degrees.
    copy->Place(At(toWorld.origin).Anchor(kBottomLeft).Scale(toWorld.xAxis.Length(), toWorld.yAxis.Length()));
    copy->SetRotation(std::atan2(-toWorld.xAxis.y, toWorld.xAxis.x) / kRadiansPerDegree);
    copy->SetColor(kMark);
    return copy;
}

int Difference(Color a, Color b) {
    return std::abs(a.r - b.r) + std::abs(a.g - b.g) + std::abs(a.b - b.b);
}

// The letters are where a copy on top of everything would be visible. They are covered where the picture looks as if
// the text didn't exist.
bool IsCovered(const Thing& text, Headless& phone, const Image& picture) {
    constexpr int kAlike = 100;
    constexpr int kTrace = 6;
    std::vector<Node*> copies;
    for (Label* label : text.letters) copies.push_back(RunningScene()->Add(MarkedCopy(*label), INT_MAX));
    const Image marked = phone.Picture();
    // The copies must be gone before the bare picture is taken, and the labels come back after it,
    // so the scene is left as it was.
    for (Node* copy : copies) copy->Remove();
    for (Label* label : text.letters) label->SetVisible(false);
    const Image bare = phone.Picture();
    for (Label* label : text.letters) label->SetVisible(true);

    const Rect& area = text.area;
    const Vec2 density = PixelsPerUnit();
    int letters = 0;
    int lost = 0;
    // Picture rows run downwards, world y upwards. With a height of 1200 pixels, a density of 2
    // and an area from y = 100 to 150, the rows are 900 to 999. The area was cut to the screen, so
    // they lie within the picture.
    for (int y = bare.height - static_cast<int>(area.Top() * density.y); y < bare.height - area.y * density.y; ++y) {
        for (int x = static_cast<int>(area.x * density.x); x < area.Right() * density.x; ++x) {
            const Color pixel = marked.At(x, y);
            // Counts only pixels where the copy shows nearly its pure colour, which leaves out
            // soft edges. Where the background itself is close to that colour, a letter could not
            // be told from it.
            if (Difference(pixel, kMark) > kAlike || Difference(pixel, bare.At(x, y)) < kAlike) continue;
            ++letters;
            if (Difference(picture.At(x, y), bare.At(x, y)) <= kTrace) ++lost;
        }
    }
    // With 100 letter pixels, 10 lost ones are tolerated and 13 are not. Without any letter pixels
    // the text counts as not covered.
    return static_cast<float>(lost) > kUnnoticedShare * static_cast<float>(letters);
}

}  // namespace

std::vector<SCoveredText> FindCoveredTexts(Headless& phone, const Image& picture) {
    std::vector<Thing> things;
    if (RunningScene()) Gather(*RunningScene(), Rect::Of(ScreenSize()), things);
    std::vector<SCoveredText> covered;
    for (auto text = things.begin(); text != things.end(); ++text) {
        if (text->letters.empty()) continue;
        SCoveredText found{{text->node.Get(), text->letters[0]->GetText()}, {}};
        // Only what comes later in the list is drawn above the text.
        for (auto other = text + 1; other != things.end(); ++other) {
            const Rect shared = other->area.Intersection(text->area);
            if (shared.width > 0 && shared.height > 0) found.covers.push_back(other->node);
        }
        // The overlap is tested first because IsCovered has to draw two pictures. All overlapping
        // things are reported, even if just one of them hides the letters.
        if (!found.covers.empty() && IsCovered(*text, phone, picture)) covered.push_back(std::move(found));
    }
    return covered;
}

}  // namespace desktop
