/*
 * Turns the error codes of the ladder into messages for the player, both for errors that arrive as
 * events and for callers of ShowPveOrvikError.
 */
#include "client/ui/modes/pve_orvik/errors.h"

#include "client/core/reactions.h"
#include "client/systems/pve_orvik_client.h"
#include "client/ui/framework/prompts.h"
#include "client/ui/kit/vip_limit.h"
#include "common/world/game_host.h"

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

const RegisterReactions reactions("pve_orvik errors",
                                  [](CReactions& on) { on.Event(CEV_PVE_ORVIK_ERROR, ShowPveOrvikError); });

}  // namespace

void ShowPveOrvikError(int error) {
    if (!GetUser()) return;
    // Not in the table, because this one is explained by the limit of the player's VIP level.
    if (error == kPveOrvikNoPurchaseLeft) return ShowVipLimit(EVipThing::kLadderFights, EVipLimit::kUsedUp);
    // The entry level goes along for the text that names it.
    ShowErrorOf(kErrors, error, CGsPveOrvikMgr::Setting("enter_hall_level"));
}
