#pragma once

#include "common/systems/recharge/recharge_system.h"

// The game system "recharge" on the client: it receives the player's payments, card and recharge activities.
class CGameSysRechargeClt : public CGameSysRecharge {
    QO_CLASS(CGameSysRechargeClt)

public:
    bool Init(const qo_lib::QoIni& config) override;

private:
    int RC_Recharge(qo_lib::QoPacket& in);
    int RC_GetDayDiamond(qo_lib::QoPacket& in);
    int RC_Info(qo_lib::QoPacket& in);
    int RC_Activities(qo_lib::QoPacket& in);
};
