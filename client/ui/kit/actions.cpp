/*
 * Starts short motions on nodes that the caller owns, and works out positions and scales from
 * sizes. The functions keep no state: a motion is handed to the node and goes on there after the
 * call has returned.
 */
#include "client/ui/kit/actions.h"

#include <algorithm>
#include <cmath>

#include "client/ui/kit/ui_text.h"
#include "common/data/language.h"
#include "engine/figures/armature.h"
#include "engine/host/screen.h"

using namespace engine;

Armature* LvUpAction(Node* node) {
    constexpr int kFlashZ = 99888;
    constexpr float kWidest = 130;  // several heroes may rise side by side
    if (!node) return nullptr;
    const Ref<Armature> flash = Armature::FromFile("res/texiao/levelup.ExportJson");
    if (!flash || !flash->Play("levelup", Armature::Loop::kOnce)) return nullptr;
    auto& words = flash->Put<CGameUiText>(At(flash->Middle()).Scale(0.3f), LanStringFind("LEVEL_UP"),
                                          TextStyle(34, {255, 222, 120}).Outlined(kBlack, 3));
    // Shrinks words that are wider than 130: a width of 260 gives 0.5, one of 100 stays at 1. The
    // inner maximum avoids a division by zero for an empty text.
    const float size = std::min(1.0f, kWidest / std::max(words.Width(), 1.0f));
    words.SetOpacity(0);
    // Three sequences run side by side on the words, for fading, size and rising. The fading lasts
    // longest, 1.5 seconds, so the words are still rising while they vanish.
    words.Run(act::Sequence({act::Wait(0.1f), act::FadeIn(0.1f), act::Wait(1), act::FadeOut(0.3f)}));
    words.Run(act::Sequence({act::Wait(0.1f), act::ScaleTo(0.2f, 1.2f * size), act::ScaleTo(0.1f, size)}));
    words.Run(act::Sequence({act::Wait(0.1f), act::MoveBy(0.26f, {0, 56}), act::MoveBy(1.1f, {0, 22})}));
    // Captures a plain reference, because a Ref kept in the flash's own handler would hold the
    // flash alive.
    flash->OnMilestone([&played = *flash](Armature::Milestone) { played.Remove(); });
    return node->Add(flash, At(node->Middle()).Anchor(kMiddle).Scale(0.8333f).Z(kFlashZ));
}

// With reverse it goes by -way, so the same vector brings the node back.
void MoveByLayer(Node& node, Vec2 way, bool reverse, const Action& then) {
    node.Run(act::Sequence({act::MoveBy(0.3f, reverse ? -way : way), then}));
}

void ScaleByLayer(Node& node, float factor, const Action& then) {
    constexpr float kSeconds = 0.1f;
    const Action fade = factor == 0 ? act::FadeOut(kSeconds) : act::FadeIn(kSeconds);
    node.Run(act::Sequence({act::Together({act::ScaleBy(kSeconds, factor), fade}), then}));
}

void MoveByFade(Node& node, Vec2 way, bool loop, bool fadeIn) {
    const auto glide = [](Vec2 by, bool appears) {
        constexpr float kSeconds = 0.5f;
        return act::Together({act::MoveBy(kSeconds, by), act::FadeTo(kSeconds, appears ? 255 : 0)});
    };
    // A loop ignores fadeIn. Its two halves are opposite and equal, so the node does not drift.
    node.Run(loop ? act::Forever(act::Sequence({glide(way, false), glide(-way, true)})) : glide(way, fadeIn));
}

void Bob(Node& node, Vec2 way) {
    constexpr float kSpeed = 20;
    // The time follows the distance, which keeps the speed the same: {0, 10} takes half a second
    // each way.
    const float seconds = std::hypot(way.x, way.y) / kSpeed;
    node.Run(act::Forever(act::Sequence({act::MoveBy(seconds, way), act::MoveBy(seconds, way * -1)})));
}

void scaleToWinSize(Node& node) {
    if (node.Width() <= 0 || node.Height() <= 0) return;
    // Width and height are scaled separately, so a node of other proportions than the screen is
    // stretched.
    node.SetScale({ScreenSize().width / node.Width(), ScreenSize().height / node.Height()});
}

Vec2 GetCenterPos(Size size, Vec2 corner) {
    return corner + size.Middle();
}

Vec2 GetWinCenterPos(Size size, Vec2 point) {
    // On a screen of 1136 x 640 the point {480, 320} becomes {568, 320}.
    return {size.width / 960 * point.x, size.height / 640 * point.y};
}

Vec2 GetPos(Size size, Vec2 point) {
    // 1024 x 768 has a ratio of 0.75 and counts as a tablet; 1136 x 640 has 0.56 and does not.
    return size.height > 0.74f * size.width ? point * 1.2f : point;
}
