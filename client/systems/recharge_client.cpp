/*
 * Writes what the server says of payments into the player's recharge record and CGameUser::vip.
 * Init ties each message to its handler once the base class is ready. The handlers change the
 * player first and only then call the shared hooks OnRecharge and OnCanGetDayDiamond, so these
 * find the new values.
 */
#include "client/systems/recharge_client.h"

#include "common/model/arithmetic.h"
#include "common/model/user/user.h"
#include "common/world/game_host.h"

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

void CGameSysRechargeClt::RC_Recharge(CGameUser& user, const SRechargeBooked& booked, SBoughtCard&& told) {
    const SRecharge* offer = GetRecharge(booked.offerId);
    std::optional<SMonthRecharge> card;
    // The emplaced card tells Read that card data is expected. If reading fails, the method
    // returns before any of the player's totals have changed. For an unknown offer only the totals
    // are updated.
    if (offer && offer->IsCard()) card.emplace();
    if (offer && !told.Read(card)) return;

    user.vip.paid = booked.paid;
    user.vip.rechargeDiamonds = booked.rechargeDiamonds;
    user.UpdateVipInfo();
    if (!offer) return;
    if (card) user.GetRecharge().setMonthRecharge(*card);
    if (offer->type == kOneTimeOffer) user.GetRecharge().addRechargeOne(offer->id);
    OnRecharge(&user, offer->id);
}

void CGameSysRechargeClt::RC_GetDayDiamond(CGameUser& user, const SDayDiamonds& pay) {
    SMonthRecharge& card = user.GetRecharge().GetMonthRecharge();
    // The card is changed in place through the reference. The subtraction runs in 64 bits before
    // Saturate narrows it; 30 days left and 1 paid give 29.
    card.daysLeft = Saturate(int64_t{card.daysLeft} - pay.days);
    card.lastPayTime = pay.payTime;
    OnCanGetDayDiamond(&user, pay.offerId, pay.days);
}

void CGameSysRechargeClt::RC_Info(CGameUser& user, const SMonthRecharge& card) {
    user.GetRecharge().setMonthRecharge(card);
}

void CGameSysRechargeClt::RC_Activities(const SRechargeActivities& announced) {
    for (const SActivityRecharge& activity : announced) addRechargeActivity(activity);
}
