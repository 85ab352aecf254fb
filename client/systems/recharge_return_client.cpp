#include "client/systems/recharge_return_client.h"

#include "client/core/game_client.h"
#include "common/model/user/user.h"
#include "common/protocol/recharge_return.h"
#include "common/world/events.h"

using qo_lib::QoPacket;

qo_lib::QoEventDefine EVENT_RECHARGE_RETURN("EVENT_RECHARGE_RETURN", "p");

namespace {

const RegisterSystemPart<CRechargeReturnClt> part(kMiscSystemName);

}  // namespace

CRechargeReturnClt* RechargeReturn() {
    return part.Find();
}

void CRechargeReturnClt::RegisterCmds(CCmdChannel& channel) {
    static const Command<CRechargeReturnClt> kCommands[] = {
        {s2c_recharge_return::kSpun, &CRechargeReturnClt::RC_RechargeReturn, "s2c_misc_recharge_return"},
    };
    channel.AddCmds(this, kCommands);
}

void CRechargeReturnClt::SendRechargeReturn(uint8_t spins) const {
    App()->SendPacket(WriteFields(BeginWriteCmd(Packet(), c2s_recharge_return::kSpin), spins),
                      s2c_recharge_return::kSpun);
}

int CRechargeReturnClt::RC_RechargeReturn(QoPacket& in) {
    SSpins spins;
    if (!spins.Serialize(in) || !GetUser()) return kUnreadable;
    if (spins.error == kRechargeReturnAllowed) {
        GetUser()->rechargeReturn.spins = spins.spins;
        GetUser()->rechargeReturn.spinsToday = spins.spinsToday;
        for (const SRechargeReturn& result : spins.results) GetUser()->AddRReturnResult(result.diamonds);
    }
    Broadcast(EVENT_RECHARGE_RETURN, &spins);
    return kHandled;
}
