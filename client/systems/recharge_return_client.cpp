/*
 * Asks for spins of the wheel and books their outcome. SendRechargeReturn checks nothing itself,
 * so a refusal comes back in the error of SSpins. Both outcomes end in EVENT_RECHARGE_RETURN, sent
 * after the player has been updated.
 */
#include "client/systems/recharge_return_client.h"

#include "client/core/requests.h"
#include "common/model/user/user.h"
#include "common/world/events.h"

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
    Ask(c2s_recharge_return::kSpin, spins);
}

void CRechargeReturnClt::RC_RechargeReturn(CGameUser& user, const SSpins& spins) {
    if (spins.error == kRechargeReturnAllowed) {
        // Both counters are replaced by the server's figures, not added to, while each result is
        // appended through AddRReturnResult.
        user.rechargeReturn.spins = spins.spins;
        user.rechargeReturn.spinsToday = spins.spinsToday;
        for (const SRechargeReturn& result : spins.results) user.AddRReturnResult(result.diamonds);
    }
    // The pointer leads to the handler's own argument, so a listener must copy what it wants to
    // keep.
    Broadcast(EVENT_RECHARGE_RETURN, &spins);
}
