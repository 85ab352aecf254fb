#include "client/ui/modes/pve_orvik/errors.h"

#include "client/core/reactions.h"
#include "client/systems/pve_orvik_client.h"
#include "client/ui/framework/prompts.h"
#include "common/model/user/user.h"
#include "common/script/call_script.h"

namespace {

const SError kErrors[] = {
    {kPveOrvikLacksLevel, "PVEOE_NOT_LEVEL"},
    {kPveOrvikLacksDiamonds, "PVEOE_NOT_DIAMOND", SError::kOfferDiamonds},
    {kPveOrvikNoFightLeft, "PVEOE_NOT_FIGHT_NUM"},
    {kPveOrvikCooling, "PVEOE_NOT_COOL"},
    {kPveOrvikRankChanged, "PVEOE_TOP_CHANGE"},
    {kPveOrvikOpponentBusy, "PVEOE_MUBIAO_INFIGHT"},
    {kPveOrvikSelfBusy, "PVEOE_SELF_INFIGHT"},
};

// A higher VIP level may allow more purchases.
void ShowUsedUp() {
    constexpr int kLadder = 10;
    constexpr int kUsedUp = 2;
    const char* tip = nullptr;
    const int level = GetUser()->GetVipLevel();
    CallScript("GetFuncTip error: %s", "GetFuncTip", "iii:s", level, kLadder, kUsedUp, &tip);
    if (tip) ShowTip(tip);
}

const RegisterReactions reactions("pve_orvik errors",
                                  [](CReactions& on) { on.Event(CEV_PVE_ORVIK_ERROR, ShowPveOrvikError); });

}  // namespace

void ShowPveOrvikError(int error) {
    if (!GetUser()) return;
    if (error == kPveOrvikNoPurchaseLeft) return ShowUsedUp();
    ShowErrorOf(kErrors, error, CGsPveOrvikMgr::Setting("enter_hall_level"));
}
