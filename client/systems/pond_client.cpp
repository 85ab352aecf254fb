#include "client/systems/pond_client.h"

#include "client/core/game_client.h"
#include "common/model/user/user.h"
#include "common/systems/pond/user_pond.h"
#include "common/world/events.h"
#include "common/world/world.h"

using qo_lib::QoPacket;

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

// No answer has a result, so the server refuses with a toast.
EPondError CGsPontClt::Send(EPondError check, c2s_pond::Id request, s2c_pond::Id answer) const {
    if (check == kPondOk) App()->SendPacket(BeginWriteCmd(Packet(), request), answer, ERefusal::kByMessage);
    return check;
}

EPondError CGsPontClt::Send_Shell(const CGameUser* user) const {
    SShellData shell;
    const EPondError check = user ? CheckRes(user, user->GetPond().shellIndex, shell) : kPondNoUser;
    return Send(check, c2s_pond::kOpenShell, s2c_pond::kShellOpened);
}

EPondError CGsPontClt::Send_Reset(const CGameUser* user) const {
    return Send(CheckReset(user), c2s_pond::kReset, s2c_pond::kReset);
}

EPondError CGsPontClt::Send_BuyResetCount(const CGameUser* user) const {
    return Send(CheckBuyCount(user), c2s_pond::kBuyReset, s2c_pond::kResetBought);
}

int CGsPontClt::RC_Shell(QoPacket& in) {
    SOpenedShell opened;
    if (!opened.Serialize(in) || !GetUser()) return kUnreadable;
    CUserPond& pond = GetUser()->GetPond();
    pond.shellIndex = opened.nextShell;
    pond.AddEveryDayCount(1);
    pond.AddGetItemData(opened.itemId, opened.count);
    Broadcast(CEV_POND_SHELL, opened.itemId, int{opened.count});
    return kHandled;
}

int CGsPontClt::RC_Reset(QoPacket& in) {
    uint8_t resets = 0;
    if ((in << resets).IsError() || !GetUser()) return kUnreadable;
    GetUser()->GetPond().resets = resets;
    GetUser()->GetPond().ResetShellIdx();
    Broadcast(CEV_POND_RESET);
    return kHandled;
}

int CGsPontClt::RC_BuyResetCount(QoPacket& in) {
    uint8_t purchases = 0, resets = 0;
    if ((in << purchases << resets).IsError() || !GetUser()) return kUnreadable;
    GetUser()->GetPond().purchases = purchases;
    GetUser()->GetPond().resets = resets;
    Broadcast(CEV_POND_RESET_BOUGHT);
    return kHandled;
}
