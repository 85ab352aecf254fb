#include "client/systems/recharge_client.h"

#include "common/model/arithmetic.h"
#include "common/model/user/user.h"
#include "common/protocol/recharge.h"
#include "common/world/game_host.h"

using qo_lib::QoPacket;

QO_DEFINE_CLASS(CGameSysRechargeClt, CGameSysRecharge, 0)

bool CGameSysRechargeClt::Init(const qo_lib::QoIni& config) {
    if (!CGameSysRecharge::Init(config)) return false;
    using Self = CGameSysRechargeClt;
    using namespace s2c_recharge;
    static const Command<Self> kCommands[] = {
        {kRecharge, &Self::RC_Recharge, "s2c_recharge_recharge"},
        {kDayDiamonds, &Self::RC_GetDayDiamond, "s2c_recharge_get_dayDiamond"},
        {kInfo, &Self::RC_Info, "s2c_recharge_info"},
        {kActivities, &Self::RC_Activities, "s2c_recharge_activity_recharge_info"},
    };
    RegisterCmd(this, kCommands);
    return true;
}

int CGameSysRechargeClt::RC_Recharge(QoPacket& in) {
    SRechargeBooked booked;
    if (!booked.Serialize(in)) return kUnreadable;
    const SRecharge* offer = GetRecharge(booked.offerId);
    SMonthRecharge card;
    if (offer && offer->IsCard() && !card.Serialize(in)) return kUnreadable;

    CGameUser* user = GetUser();
    if (!user) return offer ? kHandled : kUnreadable;
    user->vip.paid = booked.paid;
    user->vip.rechargeDiamonds = booked.rechargeDiamonds;
    user->UpdateVipInfo();
    if (!offer) return kUnreadable;  // only the table can tell whether a card follows

    if (offer->IsCard()) user->GetRecharge().setMonthRecharge(card);
    if (offer->type == kOneTimeOffer) user->GetRecharge().addRechargeOne(offer->id);
    OnRecharge(user, offer->id);
    return kHandled;
}

int CGameSysRechargeClt::RC_GetDayDiamond(QoPacket& in) {
    SDayDiamonds pay;
    if (!pay.Serialize(in)) return kUnreadable;
    CGameUser* user = GetUser();
    if (!user) return kHandled;
    SMonthRecharge& card = user->GetRecharge().GetMonthRecharge();
    card.daysLeft = Saturate(int64_t{card.daysLeft} - pay.days);
    card.lastPayTime = pay.payTime;
    OnCanGetDayDiamond(user, pay.offerId, pay.days);
    return kHandled;
}

int CGameSysRechargeClt::RC_Info(QoPacket& in) {
    SMonthRecharge card;
    if (!card.Serialize(in)) return kUnreadable;
    if (GetUser()) GetUser()->GetRecharge().setMonthRecharge(card);
    return kHandled;
}

int CGameSysRechargeClt::RC_Activities(QoPacket& in) {
    SRechargeActivities announced;
    if (!announced.Serialize(in)) return kUnreadable;
    for (const SActivityRecharge& activity : announced.activities) addRechargeActivity(activity);
    return kHandled;
}
