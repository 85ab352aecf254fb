/*
 * Applies the server's answers about the player's marks to the local CGameUser. The Send_ methods
 * pass a request on and change nothing; the marks change in the RC_ handlers, mostly through
 * shared rules of CGsMarkMgr such as Engrave, Clear and RaiseLevel. The handlers for a single mark
 * check its place first, change it and then broadcast, so listeners read the new values.
 * RC_MarkInfo differs in that it replaces the marks as a whole.
 */
#include "client/systems/mark_client.h"

#include "client/core/requests.h"
#include "common/model/user/user.h"
#include "common/systems/hero/hero_container.h"
#include "common/world/events.h"
#include "common/world/world.h"

QO_DEFINE_CLASS(CGsMarkMgrClt, CGsMarkMgr, 0)

qo_lib::QoEventDefine CEV_MARKS_TOLD("MarksTold", "");
qo_lib::QoEventDefine CEV_MARK_ENGRAVED("MarkEngraved", "i");
qo_lib::QoEventDefine CEV_MARK_CLEARED("MarkCleared", "i");
qo_lib::QoEventDefine CEV_MARK_LEVEL("MarkLevel", "i");
qo_lib::QoEventDefine CEV_MARK_WASHED("MarkWashed", "i");
qo_lib::QoEventDefine CEV_MARK_WASH_SETTLED("MarkWashSettled", "i");
qo_lib::QoEventDefine CEV_MARK_REFUSED("MarkRefused", "i");

namespace {

// Whether to apply the change that the server has granted or refused. It may name a place that doesn't exist.
bool IsGranted(const CGameUser& user, int place, uint8_t error) {
    // The refusal is told here, so a caller just returns on false. A granted change for a place
    // without a mark also gives false, but with no event.
    if (error != kMarkOk) Broadcast(CEV_MARK_REFUSED, int{error});
    return error == kMarkOk && CGsMarkMgr::FindMark(user, place);
}

}  // namespace

CGsMarkMgrClt* MarkSystem() {
    return FindSystem<CGsMarkMgrClt>(kMarkSystemName);
}

const MarkUserInfo* OwnMark(int place) {
    return GetUser() ? CGsMarkMgr::FindMark(*GetUser(), place) : nullptr;
}

bool CGsMarkMgrClt::Init(const qo_lib::QoIni& config) {
    // The base comes first: if it fails, no command is registered.
    if (!CGsMarkMgr::Init(config)) return false;
    using Self = CGsMarkMgrClt;
    using namespace s2c_mark;
    static const Command<Self> kCommands[] = {
        {kInfo, &Self::RC_MarkInfo, "s2c_mark_info"},
        {kEngraved, &Self::RC_MarkKeYin, "s2c_mark_keyin_back"},
        {kCleared, &Self::RC_MarkClearKeYin, "s2c_mark_clear_keyin_back"},
        {kLevelledUp, &Self::RC_MarkUpLevel, "s2c_mark_uplevel_back"},
        {kWashed, &Self::RC_MarkWash, "s2c_mark_wash_back"},
        {kSettled, &Self::RC_MarkWashDeal, "s2c_mark_wash_del_back"},
    };
    RegisterCmd(this, kCommands);
    return true;
}

void CGsMarkMgrClt::Send_MarkKeYin(EMarkPlace place, uint8_t type) const {
    Ask(c2s_mark::kEngrave, place, type);
}
void CGsMarkMgrClt::Send_MarkClearKeYin(EMarkPlace place) const {
    Ask(c2s_mark::kClear, place);
}
void CGsMarkMgrClt::Send_MarkUpLevel(EMarkPlace place) const {
    Ask(c2s_mark::kLevelUp, place);
}
void CGsMarkMgrClt::Send_MarkWash(EMarkPlace place, EMarkWash mode) const {
    Ask(c2s_mark::kWash, place, mode);
}
void CGsMarkMgrClt::Send_MarkWashDel(EMarkPlace place, EWashChoice choice) const {
    Ask(c2s_mark::kSettle, place, choice);
}

void CGsMarkMgrClt::RC_MarkInfo(CGameUser& user, const SMarks& marks) {
    user.GetMarks() = marks;
    // Follows the assignment so that it works from the new marks, and precedes the event so that
    // listeners see both.
    user.GetHeroes().RefreshBonuses();
    Broadcast(CEV_MARKS_TOLD);
}

void CGsMarkMgrClt::RC_MarkKeYin(CGameUser& user, EMarkPlace place, uint8_t type) {
    // This answer has no error code, so the place is the one thing to check.
    if (!FindMark(user, place)) return;
    Engrave(user, place, type);
    Broadcast(CEV_MARK_ENGRAVED, int{place});
}

void CGsMarkMgrClt::RC_MarkClearKeYin(CGameUser& user, EMarkPlace place, EMarkError error) {
    if (!IsGranted(user, place, error)) return;
    Clear(user, place);
    Broadcast(CEV_MARK_CLEARED, int{place});
}

void CGsMarkMgrClt::RC_MarkUpLevel(CGameUser& user, EMarkPlace place, EMarkError error) {
    if (!IsGranted(user, place, error)) return;
    RaiseLevel(user, place);
    Broadcast(CEV_MARK_LEVEL, int{place});
}

void CGsMarkMgrClt::RC_MarkWash(CGameUser& user, const SMarkWash& wash) {
    if (!IsGranted(user, wash.place, wash.error)) return;
    // IsGranted has already found this mark, so the pointer isn't null.
    MarkUserInfo& mark = *FindMark(user, wash.place);
    // Takes over just the offer. The rest of the mark stays as it is, since the player has yet to
    // keep or drop the wash; RC_MarkWashDeal carries out that choice.
    mark.washPending = wash.mark.washPending;
    for (size_t i = 0; i < mark.entries.size(); ++i) mark.entries[i].washResult = wash.mark.entries[i].washResult;
    Broadcast(CEV_MARK_WASHED, int{wash.place});
}

void CGsMarkMgrClt::RC_MarkWashDeal(CGameUser& user, EMarkPlace place, EWashChoice choice) {
    if (!FindMark(user, place)) return;
    // kKeepWash gives true; another choice gives false and drops the offer.
    SettleWash(user, place, choice == kKeepWash);
    Broadcast(CEV_MARK_WASH_SETTLED, int{place});
}
