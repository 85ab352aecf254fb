/*
 * Lists portraits in a grid under two tabs and asks the server for the one that is tapped. A tab
 * sets the kind, ListHeads builds m_heads for it, and the grid fills its cells from that list by
 * index. A tap goes to ChooseHead, which either shows the new portrait at once or tells which
 * condition is unmet.
 */
#include <algorithm>

#include "client/core/client_events.h"
#include "client/systems/misc_client.h"
#include "client/ui/framework/grid_list.h"
#include "client/ui/framework/tabs.h"
#include "client/ui/framework/windows.h"
#include "client/ui/kit/text_tools.h"
#include "client/ui/kit/user_head.h"
#include "common/data/head_table.h"
#include "common/expr/game_expression.h"
#include "common/model/creature/npc.h"
#include "common/model/user/user.h"
#include "common/model/user/user_events.h"
#include "common/systems/hero/hero_container.h"
#include "common/world/events.h"
#include "common/world/game_host.h"

using namespace engine;

namespace {

enum WidgetTag { kGrid = 5, kClose = 6, kSpecialTab = 9, kHeroTab = 10, kSample = 20 };
enum SampleTag { kHead = 21, kLock = 22 };

struct SHead {
    uint32_t id;
    bool locked;
};

// Having the hero is enough, so none of these is locked.
std::vector<SHead> HeroHeads(const CGameUser& user) {
    std::vector<SHead> heads;
    for (const CGameNpc* hero : user.GetHeroes().Heroes()) heads.push_back({hero->GetNpcId(), false});
    return heads;
}

// Locked portraits are listed too, after the usable ones. Within both groups the order of the
// table stays: with 1 and 3 locked, 1, 2, 3, 4 become 2, 4, 1, 3. Without a table the list is
// empty.
std::vector<SHead> SpecialHeads(CGameUser& user) {
    std::vector<SHead> heads;
    if (!ResAllShowHead()) return heads;
    for (const SShowHead* row : *ResAllShowHead()) {
        const auto id = static_cast<uint32_t>(row->id);
        heads.push_back({id, !CheckChangeHead(&user, id, kSpecialHead)});
    }
    std::stable_partition(heads.begin(), heads.end(), [](const SHead& head) { return !head.locked; });
    return heads;
}

void ChooseHead(uint32_t id, EHeadKind kind) {
    CGameUser* user = GetUser();
    if (!user || !MiscSystem()) return;
    // Stays -1 unless the refusal names a condition. Otherwise it is an index into the portrait's
    // errorTexts, so 1 picks the second text. A refusal without a matching text is silent.
    int unmet = -1;
    if (MiscSystem()->SenderChangeHead(id, kind, &unmet)) {
        user->profile.headId = id;  // at once; the server's answer has the last word
        // Sent after headId is set, so that listeners who read the user find the new portrait.
        Broadcast(EV_UserChangeHead, user);
        return;
    }
    const SShowHead* row = ResFindShowHead(id);
    if (!row || unmet < 0 || unmet >= static_cast<int>(row->errorTexts.size())) return;
    // A copy, because the placeholders are replaced in place and the table must keep its text.
    std::string reason = row->errorTexts[unmet];
    Expr_ReplaceStr(reason, SExprContent(user));
    user->SysMsg(reason, kSysMsgToast);
}

// The portraits that a player can use: those of the player's heroes on one tab, the special ones on the other.
class CGameChangeHead : public CGameBaseLayer {
public:
    bool init() override;
    void onExit() override;
    void OnPlayerChanged() override { ListHeads(); }

private:
    void ShowHeads(EHeadKind kind);
    void ListHeads();
    void FillCell(CWidgets& cell, const SHead& head) const;

    CTabs m_tabs;
    CGridList* m_grid = nullptr;
    EHeadKind m_kind = kHeroHead;
    std::vector<SHead> m_heads;
};

const RegisterWindow<CGameChangeHead> window(kFuncChangeHead);

bool CGameChangeHead::init() {
    LoadPlist({"res/plist/user_info.plist"});
    if (!GetUser() || !LoadLayout("res/SelectHead_1.ExportJson")) return false;
    SetReturn(&Get(kClose));

    // Reads m_heads whenever a cell is filled, so the list has to be replaced before the grid is
    // told its new size, as ListHeads does.
    const auto fill = [this](CWidgets& cell, int index) { FillCell(cell, m_heads[index]); };
    m_grid = CGridList::InPlaceOf(Get(kGrid), Get(kSample), fill);
    m_tabs.Add(Get<ImageView>(kHeroTab), [this] { ShowHeads(kHeroHead); });
    m_tabs.Add(Get<ImageView>(kSpecialTab), [this] { ShowHeads(kSpecialHead); });
    // The heroes' tab was added first and so is number 0. The grid must exist by now, since the
    // action of a tab fills it.
    m_tabs.Choose(0);
    return HasAllWidgets();
}

// By whatever way it goes: the player's card has hidden itself for it.
void CGameChangeHead::onExit() {
    CGameBaseLayer::onExit();
    if (CGameBaseLayer* card = FindWindow(kFuncUserInfo)) card->SetVisible(true);
}

// Only a change of tab asks for the top. When the player's data change, OnPlayerChanged calls
// ListHeads alone.
void CGameChangeHead::ShowHeads(EHeadKind kind) {
    m_kind = kind;
    ListHeads();
    m_grid->JumpToTop();
}

void CGameChangeHead::ListHeads() {
    CGameUser* user = GetUser();
    if (!user) return;
    m_heads = m_kind == kHeroHead ? HeroHeads(*user) : SpecialHeads(*user);
    m_grid->Refill(m_heads.size());
}

void CGameChangeHead::FillCell(CWidgets& cell, const SHead& head) const {
    cell.Get<ImageView>(kHead).SetFrame(UserHeadFrame(head.id));
    cell.Show(kLock, head.locked);
    // Id and kind are captured by value, as m_heads is replaced at each listing. Locked portraits
    // answer a tap as well: that is how the player learns what is unmet.
    cell.OnTap(kHead, [id = head.id, kind = m_kind] { ChooseHead(id, kind); });
}

}  // namespace
