/*
 * Decides which family page the player sees and turns family events into changes of the open
 * window. The reactions look the window up by its function id, so an event that comes while it is
 * closed changes no page. ShowPage is the centre: it tests membership, removes the pages that no
 * longer fit and refreshes the rest. Pages are children under fixed tags, created on first use.
 * The management opens in two steps, a request and its answer, joined by m_opensManagement.
 */
#include "client/ui/family/family_window.h"

#include <utility>

#include "client/core/client_events.h"
#include "client/core/reactions.h"
#include "client/systems/family_client.h"
#include "client/ui/family/home_page.h"
#include "client/ui/family/join_page.h"
#include "client/ui/family/management.h"
#include "client/ui/framework/toast.h"
#include "client/ui/framework/windows.h"
#include "common/model/user/user.h"
#include "common/world/game_host.h"

using namespace engine;

namespace {

// The window finds its pages by these tags and keeps no pointers to them, so removing a page
// leaves nothing dangling.
enum PageTag { kNotHave = 1, kHave = 2, kManager = 3 };

constexpr int kPageZ = 101;  // anything that covers a page also covers the return button
constexpr int kDialogZ = 200;

const RegisterWindow<CGameFamilyOpenUI> window(kFuncFamily, kBelowBars);

// They show what only a member has.
constexpr EFUNC_TYPE kMembersWindows[] = {kFuncFamilyWorship, kFuncFamilyGarrison, kFuncGarrisonHero, kFuncFamilyInput};

// A family id alone is not enough: the player's own record must be found too. ShowPage relies on
// this when it reads the job without a null check.
bool IsMember() {
    return GetUser() && GetUser()->family.id != 0 && FindOwnFamilyMember(*GetUser());
}

CGameFamilyOpenUI* Opened() {
    return FindWindow<CGameFamilyOpenUI>(kFuncFamily);
}

// The player may be accepted, removed or promoted at any moment.
void Refresh() {
    // These windows close even if the family window itself is not open.
    if (!IsMember()) {
        for (const EFUNC_TYPE id : kMembersWindows) {
            if (CGameBaseLayer* opened = FindWindow(id)) opened->CloseUI();
        }
    }
    if (Opened()) Opened()->ShowPage();
}

// The input closes for members too, unlike in Refresh. The message comes last and needs no open
// window.
void ShowChange() {
    if (CGameBaseLayer* input = FindWindow(kFuncFamilyInput)) input->CloseUI();
    Refresh();
    CGameFamilyOpenUI::ShowError(kFamilyChanged);
}

const RegisterReactions reactions("family", [](CReactions& on) {
    on.Event(CEV_FAMILY_ERROR, CGameFamilyOpenUI::ShowError);
    on.Event(CEV_FAMILY_JOIN_LIST, Refresh);
    on.Event(CEV_FAMILY_FOUND, [](const FamilyBase* family) {
        if (Opened()) Opened()->ShowFound(*family);
    });
    on.Event(CEV_FAMILY_MEMBERS, Refresh);
    on.Event(CEV_FAMILY_CHANGED, ShowChange);
    on.Event(CEV_FAMILY_WORSHIPPED, [] { ShowToast(LanStringFind("WORDSHIP_SUCCESS")); });
    on.Event(CEV_FAMILY_APPLICATIONS, [] {
        if (Opened()) Opened()->ShowApplications();
    });
    on.Event(CEV_USER_UPDATED, [] {  // an answer may have been lost with the connection
        if (Opened()) Opened()->OpenUI();
    });
});

}  // namespace

bool CGameFamilyOpenUI::init() {
    LoadPlist({"res/plist/family_4.plist", "res/plist/family_8.plist"});
    SetReturn("button_18.png");
    ReturnBreathingLight();
    return true;
}

// A member sees the family at once, and updates later. Other players wait for the list of families that accept them.
void CGameFamilyOpenUI::OpenUI() {
    if (!GetUser() || !FamilyMgrSystem()) return;
    if (IsMember()) ShowPage();
    FamilyMgrSystem()->Send_OpenFamily();
}

template <class Page>
Page* CGameFamilyOpenUI::GetPage(int tag) {
    // An existing page is reused, so repeated calls do not stack copies. Only the management gets
    // the higher z, which puts it over the home page.
    if (Page* page = Child<Page>(tag)) return page;
    return Add(create<Page>(), tag == kManager ? kDialogZ : kPageZ, tag);
}

FamilyNotHaveUI* CGameFamilyOpenUI::GetNotHave() {
    return GetPage<FamilyNotHaveUI>(kNotHave);
}
FamilyHaveUI* CGameFamilyOpenUI::GetHave() {
    return GetPage<FamilyHaveUI>(kHave);
}
FamilyManagerUI* CGameFamilyOpenUI::GetManager() {
    return GetPage<FamilyManagerUI>(kManager);
}

void CGameFamilyOpenUI::ShowPage() {
    if (IsMember()) {
        RemoveChild(kNotHave);
        if (FamilyHaveUI* page = GetHave()) page->OnOpenUI();
        // Someone who is now an ordinary member loses an open management here, before the next
        // line could refresh it.
        if (FindOwnFamilyMember(*GetUser())->job == kFamilyMember) RemoveChild(kManager);
        // Child, not GetManager: a refresh must not open a management that the player has not
        // asked for.
        if (auto* manager = Child<FamilyManagerUI>(kManager)) manager->OnOpenUI();
    } else {
        for (const int tag : {kHave, kManager}) RemoveChild(tag);
        if (FamilyNotHaveUI* page = GetNotHave()) page->OnOpenUI();
    }
}

void CGameFamilyOpenUI::ShowFound(const FamilyBase& family) {
    // A result that arrives after the page is gone is dropped, as Child creates nothing.
    if (auto* page = Child<FamilyNotHaveUI>(kNotHave)) page->ShowFound(family);
}

void CGameFamilyOpenUI::AskForApplications() {
    m_opensManagement = true;
    FamilyMgrSystem()->Send_GetApply();
}

// They also come after each decision about one, when the player may have closed the management.
void CGameFamilyOpenUI::ShowApplications() {
    // One request opens the management once. The first answer finds true and resets it; if the
    // player then closes the management, the next answer finds false and no child, and nothing
    // opens.
    const bool opens = std::exchange(m_opensManagement, false);
    if (!IsMember() || !(opens || Child(kManager))) return;
    if (FamilyManagerUI* manager = GetManager()) manager->OnOpenUI();
}
