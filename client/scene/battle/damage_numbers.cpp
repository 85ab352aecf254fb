/*
 * Turns the outcome of a hit into a picture or text and lets it rise over a figure. ShowDamage
 * decides whether and how to show it, MakeNumber makes the picture, and RiseOver scatters it a
 * little. Rise asks MakeRoom for a free end position, then runs the movement, after which the
 * picture removes itself.
 */
#include "client/scene/battle/damage_numbers.h"

#include <algorithm>
#include <cmath>
#include <vector>

#include "client/core/game_client.h"
#include "client/scene/battle/display_npc.h"
#include "client/scene/battle/held_events.h"
#include "client/scene/battle/map_scene.h"
#include "client/ui/kit/ui_text.h"
#include "common/battle/round/round_fight.h"
#include "common/battle/round/round_fighter.h"
#include "common/data/language.h"
#include "common/expr/damage_data.h"
#include "common/model/creature/npc.h"
#include "engine/host/screen.h"
#include "engine/text/label.h"
#include "qo_lib/util.h"

using namespace engine;

namespace {

constexpr int kSmallestShownHeal = 100;
constexpr int kLargestShownHeal = 49999;
constexpr float kRiseSeconds = 0.5f;
constexpr float kFadeSeconds = 1;
constexpr float kPopScale = 0.6f;
constexpr float kCriticalPopScale = 1.8f;

// Heals are negative damage. Those from 100 to 49999 are shown, both limits included; -99 and
// -50000 are not.
bool IsShownHeal(int32_t value) {
    return value <= -kSmallestShownHeal && value >= -kLargestShownHeal;
}

// The order decides when several flags are set: a miss comes before resistance, and resistance
// before immunity. Null means that there is nothing to show, which Rise accepts.
Ref<Node> MakeNumber(const SDamageData& damage) {
    if (!damage.Has(SDamageData::kHit)) return Sprite::FromFrame("miss.png");
    if (damage.Has(SDamageData::kResisted)) return Sprite::FromFrame("immune.png");
    if (damage.Has(SDamageData::kImmune)) return Sprite::FromFrame("damage_immune.png");
    if (damage.value > 0) {  // the cell of "/" holds the minus
        // In ASCII "/" stands right before "0", so a strip that starts with it has the minus and
        // then the ten digits. A damage of 125 is written as "/125".
        const std::string text = "/" + std::to_string(damage.value);
        if (damage.Has(SDamageData::kCritical)) {
            return create<Label>(text, GlyphStrip{"res/font/crit_number.png", {30, 38}, '/'});
        }
        return create<Label>(text, GlyphStrip{"res/font/hurt_number.png", {20, 26}, '/'});
    }
    if (!IsShownHeal(damage.value)) return nullptr;
    return MakeRisingText(FormatText(LanStringFind("MSG_HP_ADD"), -damage.value), {0, 204, 0},
                          "res/font/font_blue.fnt");
}

// Holds what rises, and knows from the beginning where it will stand.
class CRising : public Node {
public:
    CRising(const Ref<Node>& picture, Vec2 place) : Node(picture->GetSize()), m_place(place) {
        // Without this, the fades that run on this node would not reach the picture inside it.
        CascadeOpacity(true);
        Add(picture, At(Middle()).Anchor(kMiddle));
    }

    // Compares two boxes by their centres. Boxes that only touch don't cover each other: two that
    // are 40 wide are free of each other at a distance of 40.
    bool WillCover(Vec2 place, Size size) const {
        const Vec2 apart = place - m_place;
        return std::abs(apart.x) < (Width() + size.width) / 2 && std::abs(apart.y) < (Height() + size.height) / 2;
    }

private:
    const Vec2 m_place;
};

// Finds a place for a number: beside or above those that are still readable, or below them at the edge of the screen.
// When there is no room, removes the numbers at the wanted place.
Vec2 MakeRoom(Node& layer, Vec2 wanted, Size size) {
    constexpr int kRows = 4;
    constexpr float kFromTop = 90;  // the counters
    // The limits are for the centre of the picture, in the layer's coordinates. On a screen 960
    // wide with the layer at -200, a picture 40 wide may stand from 220 to 1140.
    const float left = size.width / 2 - layer.Position().x;
    const float right = ScreenSize().width - size.width / 2 - layer.Position().x;
    const float highest = ScreenSize().height - kFromTop;
    // If the picture is wider than the screen, right is less than left, and std::clamp needs
    // limits in order; hence the max.
    wanted = {std::clamp(wanted.x, left, std::max(left, right)), std::min(wanted.y, highest)};

    // A separate list, so that the removal at the end doesn't change the children while they are
    // being walked through.
    std::vector<CRising*> others;
    for (const Ref<Node>& child : layer.Children()) {
        if (auto* other = dynamic_cast<CRising*>(child.Get())) others.push_back(other);
    }
    const auto isFree = [&](Vec2 place) {
        const auto covers = [&](const CRising* other) { return other->WillCover(place, size); };
        return place.x >= left && place.x <= right && std::none_of(others.begin(), others.end(), covers);
    };
    // All rows go the same way. With a height of 30 and a limit of 550, a wish at 500 would put
    // the fourth row at 590, so the rows go down instead.
    const float step = wanted.y + size.height * (kRows - 1) > highest ? -size.height : size.height;
    // Tries twelve places, the wanted one first. For 40 by 30 at (300, 200) these are (300, 200),
    // (260, 200), (340, 200), then (300, 230) and so on.
    for (int row = 0; row < kRows; ++row) {
        for (const float column : {0, -1, 1}) {
            const Vec2 place = wanted + Vec2{column * size.width, static_cast<float>(row) * step};
            if (isFree(place)) return place;
        }
    }
    for (CRising* other : others) {
        if (other->WillCover(wanted, size)) other->Remove();
    }
    return wanted;
}

// Shifts the end by up to 20 to either side and by 20 to 40 upwards, so that numbers in quick
// succession don't all want the same place.
void RiseOver(CMapScene& scene, const CDisplayNpc& figure, const Ref<Node>& picture, float fromScale) {
    const int across = qo_lib::qoRandom() % 41 - 20;
    const int up = qo_lib::qoRandom() % 21 + 20;
    Rise(scene, picture, At(figure.NumberPlace()).Scale(fromScale).Z(figure.Z() + 1),
         {static_cast<float>(across), static_cast<float>(up)});
}

}  // namespace

void Rise(CMapScene& scene, const Ref<Node>& picture, const Placement& from, Vec2 way) {
    if (!picture) return;
    const Vec2 place = MakeRoom(scene.CreatureLayer(), from.position + way, picture->GetSize());
    auto& rising = scene.CreatureLayer().Put<CRising>(from, picture, place);
    // Starts one way before the reserved place, so the movement ends exactly there. This replaces
    // the position in from, whose scale and Z still count. With a way of (10, 30) and room at
    // (270, 230), it starts at (260, 200).
    rising.SetPosition(place - way);
    // MakeRoom and WillCover reckon with centres, so the node must be placed by its centre too.
    rising.SetAnchor(kMiddle);
    rising.SetOpacity(128);  // it can be read from the first moment on
    // Half a second of rising and one of fading. The node takes up room until it is removed at the
    // end.
    rising.Run(act::Sequence({
        act::EaseOut(
            act::Together({act::FadeIn(kRiseSeconds), act::MoveBy(kRiseSeconds, way), act::ScaleTo(kRiseSeconds, 1)})),
        act::FadeOut(kFadeSeconds),
        act::Remove(),
    }));
}

Ref<Node> MakeRisingText(const std::string& text, Color color, const char* pictureFont) {
    constexpr int kOutlineFont = 1;
    int type = 0;
    // Only the value 1 keeps the style's own font; any other number selects pictureFont.
    App()->Config().game.GetEntry("font", "type", &type);
    TextStyle style = TextStyle(24, color).Outlined();
    if (type != kOutlineFont) style.font = pictureFont;
    return create<CGameUiText>(text, style);
}

void ShowDamage(CMapScene& scene, const SDamageDataEvent& event) {
    const CDisplayNpc* figure = scene.FindCreature(event.damage.creatureId);
    CGameNpc* npc = figure ? figure->GetNpc() : nullptr;
    if (!npc) return;
    // The replay will show it.
    const RoundFightNpc* fighter = npc->GetRoundAI();
    if (fighter && fighter->GetRoom().GetMode() == RoundFightInfo::kLive) {
        return fighter->GetRoom().AddDmg(*fighter, event.damage);
    }
    // Muting silences only heals of a size that would be shown; a muted damage still rises.
    const bool isMutedHeal = IsShownHeal(event.damage.value) && event.damage.Has(SDamageData::kMuted);
    if (!isMutedHeal) ShowDamage(scene, npc->GetObjId(), event.damage);
}

void ShowDamage(CMapScene& scene, uint32_t creatureId, const SDamageData& damage) {
    CDisplayNpc* figure = scene.FindCreature(creatureId);
    if (!figure) return;
    // Narrower than the flag kHit: a resisted or immune hit leaves the bar alone and doesn't pop
    // up as a critical one.
    const bool isHit =
        damage.Has(SDamageData::kHit) && !damage.Has(SDamageData::kResisted) && !damage.Has(SDamageData::kImmune);
    if (isHit) figure->UpdateHpBar();
    const bool critical = isHit && damage.Has(SDamageData::kCritical);
    // Rise ends at scale 1, so a critical number shrinks from 1.8 while others grow from 0.6. A
    // heal too small to show still updates the bar above.
    RiseOver(scene, *figure, MakeNumber(damage), critical ? kCriticalPopScale : kPopScale);
}

void ShowKill(CMapScene& scene, uint32_t killerId) {
    if (CDisplayNpc* figure = scene.FindCreature(killerId)) {
        RiseOver(scene, *figure, Sprite::FromFrame("killman.png"), kPopScale);
    }
}
