#include "client/ui/modes/lbs/errors.h"

#include "client/core/reactions.h"
#include "client/systems/lbs_client.h"
#include "client/ui/framework/prompts.h"
#include "common/model/user/user.h"
#include "common/script/call_script.h"

namespace {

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

// A higher VIP level allows more duels.
void ShowVipError(int code) {
    constexpr int kDuels = 6;
    enum EKind { kNone = 1, kUsedUp = 2 };
    const char* tip = nullptr;
    const int kind = code == kLbsNoPurchases ? kNone : kUsedUp;
    const int level = GetUser() ? GetUser()->GetVipLevel() : 0;
    if (CallScript("GetFuncTip error: %s", "GetFuncTip", "iii:s", level, kDuels, kind, &tip) && tip) ShowTip(tip);
}

const RegisterReactions reactions("lbs errors", [](CReactions& on) { on.Event(CEV_LBS_ERROR, ShowLbsError); });

}  // namespace

void ShowLbsError(int code) {
    if (code == kLbsOk) return;
    if (code == kLbsNoMorePurchases || code == kLbsNoPurchases) return ShowVipError(code);
    if (!ShowErrorOf(kErrors, code)) ShowTip(LanStringFind("LBSE_NET_ERROR4"));
}
