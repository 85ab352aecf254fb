// The list of the player's hero bonds, and its entrance.

#include <algorithm>
#include <tuple>

#include "client/core/reactions.h"
#include "client/systems/group_client.h"
#include "client/ui/framework/entrances.h"
#include "client/ui/framework/grid_list.h"
#include "client/ui/framework/held_tip.h"
#include "client/ui/framework/windows.h"
#include "client/ui/hero/groups/group_texts.h"
#include "client/ui/hero/groups/group_up.h"
#include "client/ui/hero/groups/groups.h"
#include "client/ui/kit/hero_head.h"
#include "client/ui/kit/reward_icon.h"
#include "client/ui/kit/text_tools.h"
#include "common/data/group_table.h"
#include "common/data/npc_table.h"
#include "common/model/creature/npc.h"
#include "common/model/user/user.h"
#include "common/systems/hero/hero_container.h"
#include "common/world/game_host.h"
#include "engine/widgets/image_view.h"

using namespace engine;

namespace {

// clang-format off
enum WidgetTag {
    kClose = 1, kList = 10,
    kName = 65, kDescription = 66, kBonus = 70, kRaise = 71, kRaiseCaption = 72, kHeads = 73,
};
// clang-format on

constexpr float kNameWidth = 330;
constexpr float kBonusWidth = 250;

// A window with one row for each bond, narrowed to the bonds of one hero on request. It keeps only
// ids, and each row reads the user's current data when it is filled.
class CGameGroupBackUI : public CGameBaseLayer {
public:
    bool init() override;

    void ShowGroupsOf(uint32_t npcId);  // 0 for all
    void Reload();                      // in the order of their levels

private:
    void FillRow(CWidgets& row, int index) const;
    static void ShowButton(CWidgets& row, const GroupUserInfo& group);
    static Ref<Node> MakeHead(int npcId);

    // Kept between reloads, so an event that refreshes the list doesn't widen it to all bonds
    // again.
    uint32_t m_npcId = 0;
    // The bond of each row by its index. FillRow depends on it, so it must be complete before the
    // list is refilled.
    std::vector<uint16_t> m_groupIds;
    CGridList* m_list = nullptr;
};

const RegisterWindow<CGameGroupBackUI> window(kFuncGroups, kAboveBars + 1);

const RegisterEntrance entrance(kFuncGroups, [](SEntrance& groups) {
    groups.gate = FromLevel("group", "enter_level", "WORLDBOSS_NOT_LEVEL");
});

// Does nothing while the window is closed; init reads the current data when it opens.
void Refresh() {
    if (auto* opened = FindWindow<CGameGroupBackUI>(kFuncGroups)) opened->Reload();
}

const RegisterReactions reactions("groups", [](CReactions& on) {
    on.Event(CEV_GROUP_LEVEL, Refresh);
    on.Event(CEV_GROUPS_TOLD, Refresh);
});

// Active ones first, then those at their max level, then by level.
bool ComesFirst(const GroupUserInfo* a, const GroupUserInfo* b) {
    // False sorts before true, hence the negations, and the negative level puts higher levels
    // first. An active bond at its max level precedes an active one at level 3, and an inactive
    // one comes after both. The id decides between equals, so that their order doesn't change from
    // one reload to the next.
    const auto rank = [](const GroupUserInfo& group) {
        return std::make_tuple(!group.active, !group.topLevel, -group.level, group.id);
    };
    return rank(*a) < rank(*b);
}

bool CGameGroupBackUI::init() {
    LoadPlist({"res/plist/group.plist"});
    // The user is tested here because Reload uses it without a test.
    if (!GetUser() || !LoadLayout("res/group_back.ExportJson")) return false;
    SetReturn(&Get(kClose));
    const Ref<Widget> row = LoadGameLayout("res/group_one.ExportJson");
    if (!row) return false;
    m_list = CGridList::InPlaceOf(Get(kList), *row, [this](CWidgets& cell, int index) { FillRow(cell, index); });
    // Fills the list with all bonds; ShowGroupsOf can narrow it afterwards.
    Reload();
    return HasAllWidgets();
}

void CGameGroupBackUI::ShowGroupsOf(uint32_t npcId) {
    m_npcId = npcId;
    Reload();
    m_list->JumpToTop();
}

// The pointers into the user's groups serve only for sorting and are dropped on return. Bonds
// without a table row are left out, since both the filter and the texts need one.
void CGameGroupBackUI::Reload() {
    std::vector<const GroupUserInfo*> groups;
    for (const GroupUserInfo& group : GetUser()->GetGroups()) {
        if (!group.row) continue;
        const std::vector<int>& members = group.row->heroIds;
        const bool isWanted = m_npcId == 0 || std::count(members.begin(), members.end(), static_cast<int>(m_npcId)) > 0;
        if (isWanted) groups.push_back(&group);
    }
    std::sort(groups.begin(), groups.end(), ComesFirst);
    m_groupIds.clear();
    for (const GroupUserInfo* group : groups) m_groupIds.push_back(group->id);
    m_list->Refill(m_groupIds.size());
}

void CGameGroupBackUI::FillRow(CWidgets& row, int index) const {
    constexpr float kHeadStep = 84;
    // The bond is searched again by its id, as it may have gone since the last reload; the row is
    // then hidden.
    const GroupUserInfo* group = GetUser() ? CGsGroupMgr::FindGroup(*GetUser(), m_groupIds[index]) : nullptr;
    if (!group || !group->row) return row.Root()->SetVisible(false);

    row.SetText(kName, LevelText(group->level) + " " + group->row->name);
    row.SetText(kDescription, group->row->description);
    // A bond at level 0 has no value of its own yet, so the row shows what level 1 would bring, in
    // grey while the bond is inactive.
    const int bonus = group->level > 0 ? group->attributeValue : CGsGroupMgr::GetGroupAttrAttr(group->id, 1);
    row.SetText(kBonus, GroupBonusText(group->attributeCode, bonus));
    if (!group->active) row.Get(kBonus).SetColor({150, 158, 180});
    FitWidth(row.Get(kName), kNameWidth);
    FitWidth(row.Get(kBonus), kBonusWidth);
    ShowButton(row, *group);

    Widget& heads = row.Get(kHeads);
    // Positions are middles: with a step of 84 the heads stand at 42, 126, 210 and so on.
    float x = kHeadStep / 2;
    for (const int npcId : group->row->heroIds) {
        heads.Add(MakeHead(npcId), At(x, heads.Height() / 2).Scale(0.72f));
        x += kHeadStep;
    }
}

// The max level is tested first, so it decides the look even for an inactive bond. Only an active
// bond below its max level reacts to a tap.
void CGameGroupBackUI::ShowButton(CWidgets& row, const GroupUserInfo& group) {
    const char* frame = group.topLevel ? "button_82.png" : group.active ? "button_80.png" : "button_81.png";
    const char* caption = group.topLevel ? "UI_GROUP_TOP" : group.active ? "UI_GROUP_RAISE" : "UI_GROUP_LOCKED";
    row.Get<ImageView>(kRaise).SetFrame(frame);
    row.SetText(kRaiseCaption, LanStringFind(caption));
    // Takes the id by value, because the tap comes long after the reference to the group has
    // ended.
    if (group.active && !group.topLevel) row.OnTap(kRaise, [id = group.id] { ShowGroupUp(id); });
}

// In the colours of the player's own hero; grey when the player doesn't have the hero.
Ref<Node> CGameGroupBackUI::MakeHead(int npcId) {
    constexpr int kAsANewHero = 1;
    const SNpc* npc = ResFindNpc(npcId);
    const CGameNpc* own = GetUser()->GetHeroes().FindHeroByIndex(npcId);
    const Ref<CHeroHead> head = CHeroHead::CreateHead(
        npc ? npc->head : "head1000.png", own ? own->data.colorLevel : kAsANewHero, npc ? npc->campType : 0, false);
    ShowTipOnHold(*head, [npcId] { return CreateRewardTip(HeroRewardCode(npcId)); });
    if (!own) {
        // The caption is put above the greyed head and narrowed to leave 4 on each side.
        head->SetColorMask({100, 100, 100});
        const TextStyle style = TextStyle(26, {255, 130, 120}).Outlined();
        FitWidth(head->Put<Text>(At(head->Middle()).Z(10), LanStringFind("UI_GROUP_TIP_2"), style), head->Width() - 8);
    }
    return head;
}

}  // namespace

// Enter may leave the window closed, for instance below the required level, so the window is
// looked up before it is filtered. With 0 an already open list shows all bonds again.
void ShowGroups(uint32_t npcId) {
    Enter(kFuncGroups);
    if (auto* opened = FindWindow<CGameGroupBackUI>(kFuncGroups)) opened->ShowGroupsOf(npcId);
}
