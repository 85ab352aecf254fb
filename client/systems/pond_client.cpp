/*
 * Checks the player's pond requests locally, sends those that pass and applies the server's
 * answers to CUserPond. The requests leave the pond as it is: the next shell and the counters
 * change only in the RC_ handlers. These broadcast last, so listeners read the new state.
 */
#include "client/systems/pond_client.h"

#include "client/core/requests.h"
#include "common/model/user/user.h"
#include "common/systems/pond/user_pond.h"
#include "common/world/events.h"
#include "common/world/world.h"

QO_DEFINE_CLASS(CGsPontClt, CGsPondMgr, 0)

qo_lib::QoEventDefine CEV_POND_SHELL("PondShell", "ii");
qo_lib::QoEventDefine CEV_POND_RESET("PondReset", "");
qo_lib::QoEventDefine CEV_POND_RESET_BOUGHT("PondResetBought", "");

CGsPontClt* CGsPontCltSystem() {
    return FindSystem<CGsPontClt>(kPondSystemName);
}

bool CGsPontClt::Init(const qo_lib::QoIni& config) {
    if (!CGsPondMgr::Init(config)) return false;
    using Self = CGsPontClt;
    using namespace s2c_pond;
    static const Command<Self> kCommands[] = {
        {kShellOpened, &Self::RC_Shell, "c2s_pond_shell"},
        {kReset, &Self::RC_Reset, "c2s_pond_reset"},
        {kResetBought, &Self::RC_BuyResetCount, "c2s_pond_buyreset"},
    };
    RegisterCmd(this, kCommands);
    return true;
}

EPondError CGsPontClt::Send_Shell(const CGameUser* user) const {
    SShellData shell;
    // The user is tested here because shellIndex is read from it before CheckRes runs. The shell
    // that CheckRes fills in isn't sent.
    const EPondError check = user ? CheckRes(user, user->GetPond().shellIndex, shell) : kPondNoUser;
    if (check == kPondOk) Ask(c2s_pond::kOpenShell);
    return check;
}

EPondError CGsPontClt::Send_Reset(const CGameUser* user) const {
    const EPondError check = CheckReset(user);
    if (check == kPondOk) Ask(c2s_pond::kReset);
    return check;
}

EPondError CGsPontClt::Send_BuyResetCount(const CGameUser* user) const {
    const EPondError check = CheckBuyCount(user);
    if (check == kPondOk) Ask(c2s_pond::kBuyReset);
    return check;
}

void CGsPontClt::RC_Shell(CGameUser& user, const SOpenedShell& opened) {
    CUserPond& pond = user.GetPond();
    // The server names the next shell, so the client doesn't work it out. The day's count, in
    // contrast, is raised here by one for each message.
    pond.shellIndex = opened.nextShell;
    pond.AddEveryDayCount(1);
    pond.AddGetItemData(opened.itemId, opened.count);
    Broadcast(CEV_POND_SHELL, opened.itemId, int{opened.count});
}

void CGsPontClt::RC_Reset(CGameUser& user, uint8_t resets) {
    // This is the new total and not a difference, so the same message twice does no harm to the
    // count.
    user.GetPond().resets = resets;
    user.GetPond().ResetShellIdx();
    Broadcast(CEV_POND_RESET);
}

void CGsPontClt::RC_BuyResetCount(CGameUser& user, uint8_t purchases, uint8_t resets) {
    // Both values are totals as well.
    user.GetPond().purchases = purchases;
    user.GetPond().resets = resets;
    Broadcast(CEV_POND_RESET_BOUGHT);
}
