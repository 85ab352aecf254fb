/*
 * Turns the error codes of duels into what the player sees. Callers pass a code directly, and
 * errors that arrive as an event take the same path. The two codes about buying fights lead to the
 * VIP limit, the others are looked up in a table, and a code without a row there gets a general
 * text.
 */
#include "client/ui/modes/lbs/errors.h"

#include "client/core/reactions.h"
#include "client/systems/lbs_client.h"
#include "client/ui/framework/prompts.h"
#include "client/ui/kit/vip_limit.h"

namespace {

// The table holds plain function pointers, so the level is read when the text is shown, not when
// the table is built.
std::string WithHallLevel(const char* text) {
    return FormatText(text, CGsLBSMgr::GetHallLevel());
}
std::string WithFindLevel(const char* text) {
    return FormatText(text, CGsLBSMgr::GetFindLevel());
}

constexpr SError kErrors[] = {
    {kLbsLacksLevel, "LBSE_NOT_LEVEL", SError::kTip, WithHallLevel},
    {kLbsLacksDiamonds, "LBSE_NOT_DIAMOND", SError::kOfferDiamonds},
    {kLbsOpponentLacksLevel, "LBSE_NOT_FIGHT_LEVEL", SError::kTip, WithFindLevel},
    {kLbsNoFightLeft, "LBSE_NOT_FIGHT_NUM"},
    {kLbsGaveUp, "LBSE_USER_GIVE_UP"},
};

const RegisterReactions reactions("lbs errors", [](CReactions& on) { on.Event(CEV_LBS_ERROR, ShowLbsError); });

}  // namespace

void ShowLbsError(int code) {
    if (code == kLbsOk) return;
    if (code == kLbsNoPurchases) return ShowVipLimit(EVipThing::kDuels, EVipLimit::kNone);
    if (code == kLbsNoMorePurchases) return ShowVipLimit(EVipThing::kDuels, EVipLimit::kUsedUp);
    if (!ShowErrorOf(kErrors, code)) ShowTip(LanStringFind("LBSE_NET_ERROR4"));
}
