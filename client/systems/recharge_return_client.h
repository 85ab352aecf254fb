#pragma once

#include "common/protocol/recharge_return.h"
#include "common/world/system_part.h"
#include "qo_lib/event.h"

extern qo_lib::QoEventDefine EVENT_RECHARGE_RETURN;  // const SSpins*: spins of the wheel, or the refusal of some

// The part of the recharge-return wheel in the game system "misc".
class CRechargeReturnClt : public CSystemPart {
public:
    void SendRechargeReturn(uint8_t spins) const;  // kOneSpin or kTenSpins

private:
    void RegisterCmds(CCmdChannel& channel) override;
    void RC_RechargeReturn(CGameUser& user, const SSpins& spins);
};

CRechargeReturnClt* RechargeReturn();  // null without a world
