/*
 * Shows a column of portraits for one side and keeps it in step with the creatures on the fight
 * map. In each tick UpDataTime first drops the heads whose creature is gone, then adds new
 * fighters and last refreshes the bars. A head remembers its creature's id instead of a pointer,
 * so the creature may vanish between two ticks. Adding and deleting both end in PlaceHeads, which
 * fits the panel to the number of heads.
 */
#include "client/scene/battle/pvp/side_panel.h"

#include <algorithm>

#include "client/scene/battle/screen/current_fight.h"
#include "client/ui/framework/widgets.h"
#include "client/ui/kit/hero_head.h"
#include "common/data/npc_table.h"
#include "common/model/user/user.h"
#include "engine/pictures/progress.h"
#include "engine/pictures/sprite.h"
#include "engine/text/label.h"

using namespace engine;

namespace {

constexpr float kPanelWidth = 72;
constexpr float kMargin = 6;
constexpr float kStep = 51;  // from head to head
constexpr float kHeadScale = 0.42f;
constexpr float kNameWidth = 100;
constexpr float kPlateMargin = 10;
constexpr float kPlateHeight = 28;
constexpr Color kOwnName{120, 235, 110};
constexpr Color kFoeName{255, 150, 130};

// A value of 30 out of 120 gives 25 percent. A whole of 0 gives an empty bar instead of a division
// by zero.
float ShareOf(int32_t value, int32_t whole) {
    return whole > 0 ? 100.0f * static_cast<float>(value) / static_cast<float>(whole) : 0;
}

}  // namespace

// One fighter: the portrait towards the middle of the screen, with the player's name beside it and the bars behind it.
class CGamePvPHead : public Node {
public:
    CGamePvPHead(const CGameNpc& npc, bool isFoe)
        : Node({kPanelWidth - 2 * kMargin, kStep - kMargin}),
          creatureId(npc.GetObjId()),
          m_head(*Add(CHeroHead::CreateHead(npc.GetNpcInfo()->head, npc.data.colorLevel, npc.GetNpcInfo()->campType, 0),
                      At(0, 0).Scale(kHeadScale))),
          m_hp(PutBar(isFoe, 0, "progress_04.png")),
          m_fury(PutBar(isFoe, 1, "progress_03.png")) {
        SetAnchor(kTop);
        const float half = m_head.Width() * kHeadScale / 2;
        // The head touches the inner edge of the panel, which is the left one for foes. Its width
        // has to be scaled by hand here, as Width() doesn't include the scale.
        m_head.SetPosition({isFoe ? half : Width() - half, Height() / 2});
        // Only the picture is mirrored, not the whole head, so that the two sides look opposite
        // ways.
        if (isFoe) m_head.Child(CHeroHead::kPictureTag)->SetScale({-1, 1});

        const Ref<Label> name = create<Label>(npc.name, TextStyle(16, isFoe ? kFoeName : kOwnName).Outlined());
        FitWidth(*name, kNameWidth);
        const Placement beside = isFoe ? At(-kMargin - 4, Height() / 2).Anchor(kRight)
                                       : At(Width() + kMargin + 4, Height() / 2).Anchor(kLeft);
        // FitWidth may have shrunk the label, so its scale counts too. A label of 200 at scale 0.5
        // needs a plate of 200 * 0.5 + 20 = 120.
        const float width = name->Width() * name->Scale().x + 2 * kPlateMargin;
        auto& plate = Put<NineSlice>(beside, "shade_12.png", Size{width, kPlateHeight});
        plate.Add(name, At(plate.Middle()));
    }

    void UpDataValue() {
        // A fighter who is dead but still on the map keeps the head, with a dark portrait and
        // empty bars.
        const CGameNpc* npc = FindNpc(creatureId);
        const bool isAlive = npc && !npc->IsDead();
        m_head.SetBright(isAlive);
        m_hp.SetPercent(isAlive ? ShareOf(npc->data.hp, npc->data.Value(kAttrMaxHp)) : 0);
        m_fury.SetPercent(isAlive ? ShareOf(npc->data.fury, CGameCreature::kMaxFury) : 0);
    }

    const uint32_t creatureId;

private:
    // Upright, the fury at the very edge.
    Progress& PutBar(bool isFoe, int place, std::string_view frame) {
        const float fromEdge = place == 0 ? 9 : 2;
        auto& rim =
            Put<Sprite>(At(isFoe ? Width() - fromEdge : fromEdge, Height() / 2).Scale(kHeadScale), "rim_03.png");
        rim.SetRotation(-90);
        return rim.Put<Progress>(At(rim.Middle()), frame);
    }

    CHeroHead& m_head;
    Progress& m_hp;
    Progress& m_fury;
};

CSidePanel::CSidePanel(bool showsFoes) : NineSlice("ui_01.png", {kPanelWidth, 0}), m_showsFoes(showsFoes) {
    // The panel has no height yet. PlaceHeads sizes and shows it when the first head arrives.
    SetVisible(false);
}

// The servers don't say who has summoned a creature, but only fighters have a player's name.
bool CSidePanel::Lists(const CGameNpc& npc) const {
    const CGameNpc* hero = GetOrvikHero();
    // Until there is a hero, kOwnSide is used as the player's side. The two panels differ only in
    // m_showsFoes, so a named fighter belongs to exactly one of them.
    return !npc.name.empty() && npc.GetNpcInfo() && (npc.side != (hero ? hero->side : kOwnSide)) == m_showsFoes;
}

void CSidePanel::UpDataTime() {
    if (!FightMap()) return;
    // The loop runs over a copy because DeleteNpc erases from m_heads.
    const auto heads = m_heads;
    for (const CGamePvPHead* head : heads) {
        if (!FightMap()->FindCreById(head->creatureId)) DeleteNpc(head->creatureId);
    }
    for (CGameCreature* creature : FightMap()->GetCreatures()) {
        const CGameNpc* npc = ObjectCast<CGameNpc>(creature);
        if (npc && Lists(*npc)) AddNpc(*npc);
    }
    for (CGamePvPHead* head : m_heads) head->UpDataValue();
}

void CSidePanel::AddNpc(const CGameNpc& npc) {
    const auto isHis = [&npc](const CGamePvPHead* head) { return head->creatureId == npc.GetObjId(); };
    // UpDataTime offers every listed fighter again in each tick, so those who already have a head
    // are turned away here.
    if (std::any_of(m_heads.begin(), m_heads.end(), isHis)) return;
    m_heads.push_back(&Put<CGamePvPHead>(At(0, 0), npc, m_showsFoes));
    PlaceHeads();
}

void CSidePanel::DeleteNpc(uint32_t creatureId) {
    const auto found = std::find_if(m_heads.begin(), m_heads.end(),
                                    [=](const CGamePvPHead* head) { return head->creatureId == creatureId; });
    if (found == m_heads.end()) return;
    (*found)->Remove();
    m_heads.erase(found);
    // Closes the gap, since the heads below the deleted one move up.
    PlaceHeads();
}

void CSidePanel::PlaceHeads() {
    SetVisible(!m_heads.empty());
    // Three heads need 3 * 51 + 6 = 159. Their upper edges then lie at 153, 102 and 51, and as
    // each is 45 high, a margin of 6 remains between them and at the bottom.
    SetSize({kPanelWidth, kStep * static_cast<float>(m_heads.size()) + kMargin});
    float y = Height() - kMargin;
    for (CGamePvPHead* head : m_heads) {
        head->SetPosition({kPanelWidth / 2, y});
        y -= kStep;
    }
}
