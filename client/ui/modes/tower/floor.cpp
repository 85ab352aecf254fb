/*
 * Draws one floor of the tower and keeps its look in step with the player's climb. The constructor
 * creates the door, the chest and the floor's number once and ties the two buttons to the
 * callbacks it is given. SetChest then compares the floor with the user's climb, changes the
 * pictures and rebuilds the lights, so it can be called again after progress. Odd and even floors
 * have their door and chest on opposite sides, and the places of all parts follow from that.
 */
#include "client/ui/modes/tower/floor.h"

#include <vector>

#include "client/ui/framework/press.h"
#include "client/ui/framework/widgets.h"
#include "client/ui/kit/actions.h"
#include "client/ui/kit/ui_text.h"
#include "common/data/language.h"
#include "common/model/user/user.h"
#include "common/systems/tower/user_tower.h"

using namespace engine;

namespace {

constexpr float kBase = 115;  // the rock below the first floor

bool IsOdd(int floor) {
    return floor % 2 != 0;
}
const char* PictureOf(int floor) {
    return floor == 1 ? "tower01.png" : IsOdd(floor) ? "tower03.png" : "tower02.png";
}
// The first floor's picture includes the rock, so everything on it moves up by 115: the door is at
// (313, 185) on floor 1, at (740, 70) on floor 2 and at (313, 70) on floor 3.
Vec2 PlaceOn(int floor, Vec2 odd, Vec2 even) {
    return (IsOdd(floor) ? odd : even) + Vec2{0, floor == 1 ? kBase : 0};
}
Vec2 DoorPlace(int floor) {
    return PlaceOn(floor, {313, 70}, {740, 70});
}
Vec2 ChestPlace(int floor, float height) {
    return PlaceOn(floor, {155, height}, {895, height});
}

}  // namespace

// Members are initialised in the order of their declaration in the class, and the lock is put into
// the chest. The chest must therefore stay declared before the lock.
BabelFloorInfo::BabelFloorInfo(int floor, std::function<void()> onDoor, std::function<void()> onChest)
    : ImageView(PictureOf(floor)),
      m_floor(floor),
      m_door(Put<ImageView>(At(DoorPlace(floor)), "decorate_131.png")),
      m_glow(Put<ImageView>(At(ChestPlace(floor, 65)).Scale(0.6f), "decorate_125.png")),
      m_chest(Put<ImageView>(At(ChestPlace(floor, 50)), "decorate_129.png")),
      m_lock(m_chest.Put<ImageView>(At(68, 47), "decorate_128.png")),
      m_lights(Put<Node>(At(0, 0).Anchor(kBottomLeft))) {
    SetAnchor(kBottom);
    m_glow.Run(act::Forever(act::RotateBy(60, 360)));
    MakeButton(m_door, std::move(onDoor), {1.1f});
    MakeButton(m_chest, std::move(onChest), {1.1f});

    const Vec2 plate = DoorPlace(floor) - Vec2{5, 50};
    Put<ImageView>(At(plate), "ui_25.png");
    auto& number = Put<CGameUiText>(At(plate + Vec2{0, 2}), FormatText(LanStringFind("UI_BABEL_TEXT_LEVEL"), floor),
                                    TextStyle(24, {255, 194, 45}));
    FitWidth(number, 112);
}

void BabelFloorInfo::SetChest(const CGameUser& user) {
    const CBabelHeroInfo& climb = user.GetBabel();
    // With the climb on floor 5, floors 1 to 4 are behind the player and 6 is still closed. Floor
    // 5 itself is here, and once it is finished it counts as behind as well.
    const bool isBehind = m_floor < climb.floor || (m_floor == climb.floor && climb.IsFinishFloor());
    const bool isHere = m_floor == climb.floor;
    // Only the finished current floor can have a waiting chest, and only while floorDone is set.
    // It then glows and keeps the picture of an unopened chest, although the lock is already gone.
    const bool waits = isHere && isBehind && user.tower.floorDone;
    // Being behind is tested first, so the current floor changes its door as soon as it is
    // finished.
    m_door.SetFrame(isBehind ? "decorate_140.png" : isHere ? "decorate_131.png" : "decorate_131_x.png");
    m_chest.SetFrame(isBehind && !waits ? "decorate_130.png" : "decorate_129.png");
    m_lock.SetVisible(!isBehind);
    m_glow.SetVisible(waits);
    // The lights are put up afresh on each call; without this they would pile up.
    m_lights.RemoveChildren();
    if (isBehind || isHere) AddLights(isBehind);
}

// Floor 1 gets two lights and higher floors four. Torches are added for finished floors: two on an
// odd floor, one on an even floor.
void BabelFloorInfo::AddLights(bool torches) {
    struct SLight {
        const char* picture;
        Vec2 odd;
        Vec2 even;
    };
    std::vector<SLight> lights = {
        {"light02.png", {375, 46}, {673, 46}},
        {"light02.png", {248, 46}, {799, 46}},
    };
    if (m_floor > 1) {
        lights.push_back({"light03.png", {755, 38}, {243, 35}});
        lights.push_back({"light03.png", {804, 38}, {295, 35}});
    }
    if (torches) lights.push_back({"fire01.png", {122, 142}, {489, 120}});
    for (const SLight& light : lights)
        m_lights.Put<ImageView>(At(PlaceOn(m_floor, light.odd, light.even)), light.picture);
    // The second torch is the same picture mirrored by a negative scale. Even floors never get
    // here, so their place is left empty.
    if (torches && IsOdd(m_floor)) {
        m_lights.Put<ImageView>(At(PlaceOn(m_floor, {818, 142}, {})).Scale(-1, 1), "fire01.png");
    }
}

// The arrow is turned by 90 degrees, so its width becomes its height on screen. Half of that above
// the door's top edge makes it just touch the door before it starts to bob. Each call adds another
// arrow.
void BabelFloorInfo::PointAtDoor() {
    auto& arrow = Put<ImageView>(At(m_door.Position()).Z(10), "decorate_105.png");
    arrow.SetRotation(90);
    arrow.SetY(m_door.Box().Top() + arrow.Width() / 2);
    Bob(arrow, {0, 20});
}
