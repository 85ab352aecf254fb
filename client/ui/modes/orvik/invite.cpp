// The members of the player's family, who can be invited to the team's room. It stays open for the next invitation.

#include <algorithm>
#include <tuple>
#include <vector>

#include "client/core/reactions.h"
#include "client/systems/family_client.h"
#include "client/systems/orvik_client.h"
#include "client/ui/framework/grid_list.h"
#include "client/ui/framework/windows.h"
#include "client/ui/kit/hero_head.h"
#include "common/model/user/user.h"
#include "common/systems/family/family.h"
#include "common/world/game_host.h"

using namespace engine;

namespace {

enum WidgetTag { kClose = 1, kList = 10, kSample = 20, kHead = 21, kName = 22, kNobody = 30 };
constexpr float kNameWidth = 116;

class CGameOrvikInviteUI : public CGameBaseLayer {
public:
    bool init() override;
    void OpenUI() override;

private:
    void FillCell(CWidgets& cell, int index) const;

    CGridList* m_list = nullptr;
    std::vector<SFamilyPerson> m_members;
};

const RegisterWindow<CGameOrvikInviteUI> window(kFuncOrvikInvite);

const RegisterReactions reactions("orvik_invite", [](CReactions& on) {
    // Fresh data about the family refills the window if it is open; a closed one is left alone.
    on.Event(CEV_FAMILY_MEMBERS, [] {
        if (CGameBaseLayer* invite = FindWindow(kFuncOrvikInvite)) invite->OpenUI();
    });
});

bool CGameOrvikInviteUI::init() {
    if (!GetUser() || !OrvikSystem() || !LoadLayout("res/Orvik_invite.ExportJson")) return false;
    SetReturn(&Get(kClose));
    // The sample widget in the layout is the pattern for the cells, and FillCell writes one member
    // into each.
    m_list = CGridList::InPlaceOf(Get(kList), Get(kSample), [this](CWidgets& cell, int i) { FillCell(cell, i); });
    // The index points into m_members, so that list must not change without a Refill, or a tap
    // would invite someone else.
    m_list->onCellTapped = [this](int index) { OrvikSystem()->Send_InvitePlayer(m_members[index].id); };
    return HasAllWidgets();
}

void CGameOrvikInviteUI::OpenUI() {
    if (!GetUser()) return;
    m_members.clear();
    // A player without a family, or whose family record has not arrived, gets an empty list and
    // the notice for it.
    const FamilyInfo* family = GetUser()->family.id != 0 ? GetUser()->family.record.get() : nullptr;
    if (family) {
        for (const FamilyInfo::Member& member : family->members) {
            // The player can't invite himself.
            if (member->id != GetUser()->GetDbId()) m_members.push_back(*member);
        }
    }
    std::sort(m_members.begin(), m_members.end(), [](const SFamilyPerson& a, const SFamilyPerson& b) {
        // Level and id are swapped between the two sides, so higher levels come first and equal
        // levels go by rising id. Level 50 with id 9, level 50 with id 4 and level 60 with id 7
        // end up as ids 7, 4, 9.
        return std::tie(b.level, a.id) < std::tie(a.level, b.id);
    });
    m_list->Refill(m_members.size());
    Show(kNobody, m_members.empty());
}

void CGameOrvikInviteUI::FillCell(CWidgets& cell, int index) const {
    const SFamilyPerson& member = m_members[index];
    cell.Replace(kHead, CStarLvHead::CreateHead(member.head, 1, 0, 0, member.level, false));
    cell.SetText(kName, member.name);
    FitWidth(cell.Get(kName), kNameWidth);
}

}  // namespace
