/*
 * Builds a landscape wider than its page, which is dragged sideways and in which a knight walks to
 * the place of a tap. Both gestures come through one touch listener: each move shifts the whole
 * world within its limits, and the end of a touch counts as a tap if it ended close to where it
 * began. The knight is a child of the near layer, so he moves with the land and his targets are in
 * its coordinates.
 */
#include <algorithm>

#include "engine/figures/skeleton.h"
#include "engine/pictures/sprite.h"
#include "engine/tree/parallax.h"
#include "gallery/look.h"
#include "gallery/pages.h"

namespace gallery {
namespace {

using namespace engine;

constexpr float kLongestTap = 10;
constexpr float kWalkingSpeed = 220;
constexpr float kGround = 74;

void WalkTo(Skeleton& walker, float x) {
    const float way = x - walker.Position().x;
    walker.SetScale({way < 0 ? 0.7f : -0.7f, 0.7f});  // figures are drawn facing left
    walker.Play("move", true);
    // Ends a walk that is still under way. Otherwise its last step would play "idle" in the middle
    // of the new one.
    walker.StopActions();
    // The time follows from the distance, so the speed stays the same: 440 units take 440 / 220 =
    // 2 seconds.
    walker.Run(act::Sequence({act::MoveTo(std::abs(way) / kWalkingSpeed, {x, kGround}),
                              act::Call([&walker] { walker.Play("idle", true); })}));
}

}  // namespace

void BuildWorld(Node& page) {
    page.SetClips(true);
    page.Put<Sprite>(At(page.Middle()), "g_sky.png");
    Parallax& world = page.Put<Parallax>(At(0, 0));
    // The far layer moves by 0.35 of the world's way: a drag of 100 shifts it by 35 and the land
    // by the full 100.
    world.AddLayer(create<Sprite>("g_far.png"), 0, {0.35f, 0})->SetAnchor(kBottomLeft);
    Sprite& land = *world.AddLayer(create<Sprite>("g_near.png"), 1, {1, 0});
    land.SetAnchor(kBottomLeft);
    for (int i = 0; i < 5; ++i) land.Put<Sprite>(At(160 + i * 280, 110).Anchor(kBottom), Numbered("g_building_", i, 3));
    page.Put<Label>(At(kPageSize.At(kTop) - Vec2{0, 30}), "Drag the land, or tap to send the knight", Outlined(22));

    Skeleton* knight =
        land.Add(create<Skeleton>("res/npc/knight.json", "res/npc/knight.atlas"), At(300, kGround).Scale(-0.7f, 0.7f));
    if (knight) knight->Play("idle", true);

    // A page 900 wide over land 1500 wide gives -600. Land narrower than the page gives 0, which
    // pins the world and keeps the lower bound of the clamp from exceeding the upper one.
    const float leftmost = std::min(0.0f, page.Width() - land.Width());
    TouchListener& touches = page.ListenToTouches();
    touches.began = [&page](Touch& touch) { return page.IsHit(touch.point); };
    touches.moved = [&world, leftmost](Touch& touch) {
        world.SetX(std::clamp(world.Position().x + touch.Step().x, leftmost, 0.0f));
    };
    touches.ended = [&land, knight](Touch& touch) {
        // The land may have been dragged, so the point is converted to its coordinates before the
        // knight gets it.
        if (knight && touch.Way().Length() <= kLongestTap) WalkTo(*knight, land.ToLocal(touch.point).x);
    };
}

}  // namespace gallery
