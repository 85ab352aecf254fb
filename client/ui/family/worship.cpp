// Salutes: the gold from members who have saluted the player, and how often the player can salute others today.

#include "client/core/reactions.h"
#include "client/systems/family_client.h"
#include "client/ui/framework/windows.h"
#include "client/ui/kit/text_tools.h"
#include "common/model/user/user.h"
#include "common/model/user/user_events.h"
#include "common/world/game_host.h"

namespace {

enum WidgetTag { kClose = 1, kLeft = 8, kMoney = 9, kCollect = 68 };

class FamilyWorshipUI : public CGameBaseLayer {
public:
    bool init() override;
    void OpenUI() override;
};

const RegisterWindow<FamilyWorshipUI> window(kFuncFamilyWorship);

// OpenUI serves as the refill here. A closed window stays closed.
void Refresh() {
    if (CGameBaseLayer* worship = FindWindow(kFuncFamilyWorship)) worship->OpenUI();
}

const RegisterReactions reactions("worship", [](CReactions& on) {
    on.Event(CEV_FAMILY_WORSHIP, [](bool isAskedFor) {
        // Data that the player hasn't asked for doesn't open the window, but the refresh below
        // still updates one that is open.
        if (isAskedFor) OpenWindow(kFuncFamilyWorship);
        Refresh();
    });
    // The count of salutes can be redrawn from the player's own data at once, while the gold needs
    // a request to the server. That is sent only while the window is open.
    on.Event(EV_UserCrossDay, [] {
        Refresh();
        // others have saluted the player
        if (FindWindow(kFuncFamilyWorship)) FamilyMgrSystem()->Send_WorshipOpen(false);
    });
});

bool FamilyWorshipUI::init() {
    if (!GetUser() || !LoadLayout("res/family_worship.ExportJson")) return false;
    SetReturn(&Get(kClose));
    OnTap(kCollect, [] { FamilyMgrSystem()->Send_GetWorshipMoney(); });
    OpenUI();
    return HasAllWidgets();
}

void FamilyWorshipUI::OpenUI() {
    const CGameUser* user = GetUser();
    const FamilyMemberInfo* self = user ? FindOwnFamilyMember(*user) : nullptr;
    // init calls this function too, so the closing is put off instead of happening in the middle
    // of the opening.
    if (!self) return CloseSoon();  // the player has no family any more
    const int most = user->GetMaxWorship();
    // The lower bound prevents a negative count. With a maximum of 5, 2 salutes give "3/5" and 6
    // would give "0/5".
    SetText(kLeft, FormatText("%d/%d", std::max(most - user->family.worships, 0), most));
    // worshipMoney isn't an amount of gold yet: the gold is this number times kGoldForAWorship.
    SetText(kMoney, numToThreeString(self->worshipMoney * kGoldForAWorship));
    Allow(kCollect, self->worshipMoney > 0);
}

}  // namespace
