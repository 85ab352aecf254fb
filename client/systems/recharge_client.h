#pragma once

#include "common/protocol/recharge.h"
#include "common/systems/recharge/recharge_system.h"

// The game system "recharge" on the client: it receives the player's payments, card and recharge activities.
class CGameSysRechargeClt : public CGameSysRecharge {
    QO_CLASS(CGameSysRechargeClt)

public:
    bool Init(const qo_lib::QoIni& config) override;

private:
    void RC_Recharge(CGameUser& user, const SRechargeBooked& booked, SBoughtCard&& told);
    void RC_GetDayDiamond(CGameUser& user, const SDayDiamonds& pay);
    void RC_Info(CGameUser& user, const SMonthRecharge& card);
    void RC_Activities(const SRechargeActivities& announced);
};
