// The form in which the account is sent: as a whole when the player enters the game, and its daily counters on a new
// day.

#include "common/data/resources.h"
#include "common/model/item/bags.h"
#include "common/model/user/game_day.h"
#include "common/model/user/user.h"
#include "common/systems/campaign/user_battle.h"
#include "common/systems/explore/explore_tickets.h"
#include "common/systems/hero/hero_container.h"
#include "common/systems/pond/user_pond.h"
#include "common/systems/recharge/user_recharge.h"
#include "common/systems/shop/shop_container.h"

using qo_lib::QoPacket;

namespace {

// Used by both forms. The operator << writes or reads, depending on the packet, which is why the
// account isn't const here or below.
void SerializePlaceTickets(QoPacket& packet, SUserValues& user) {
    for (SUserValues::Tickets& place : user.explore.places) packet << place.count << place.coolDownEnd;
}

// The order of the lines is the format. Nothing in it names a field, so a field that is added,
// moved or given another type must change on the other side too, or the values behind it are read
// wrongly.
void SerializeAllValues(QoPacket& packet, SUserValues& user) {
    SUserValues::Draws& gold = user.lottery.gold;
    SUserValues::Draws& diamond = user.lottery.diamond;

    packet << user.stamina.points << user.stamina.lastAddTime;
    packet << user.skillPoints.points << user.skillPoints.lastAddTime;
    packet << user.profile.renamed << user.profile.headId;
    packet << user.lottery.freeGoldDraws << gold.nextFreeTime << diamond.nextFreeTime << gold.count << diamond.count;
    packet << user.vip.paid;
    packet << gold.tenCount << diamond.tenCount;
    packet << user.goldHand.uses << user.stamina.purchases;
    packet << gold.allTimeCount << diamond.allTimeCount;
    packet << user.merchant.arrivalTime;
    packet << user.explore.shared.count << user.explore.shared.coolDownEnd;
    packet << user.vip.rechargeDiamonds << user.worldBoss.fights << user.guide.forcing << user.vip.rewardPoints;
    packet << user.profile.renames << user.account.reserved;
    packet << user.skillPoints.purchases << user.worldBoss.coolDownPurchases;
    packet << user.days.activity << user.profile.boundFriendId << user.sevenDays.lastDay << user.days.lastReset;
    packet << user.profile.shareState;
    packet << user.explore.sharedPurchases << user.explore.placePurchases;
    packet << user.rechargeReturn.spins << user.rechargeReturn.spinsToday << user.rechargeReturn.results;
    packet << user.growthFund.bought;
    SerializePlaceTickets(packet, user);
    packet << user.guide.finished << user.kuso.finished << user.sevenDays.taken << user.vip.packs;
    packet << user.growthFund.taken;
}

// This form has an order of its own. Some counters, such as tower.resets and family.worships,
// aren't in SerializeAllValues. Others are sent in both, so a change of their type concerns both.
void SerializeDailyValues(QoPacket& packet, SUserValues& user) {
    packet << user.orvik.freeFights << user.lbs.freeFights << user.lbs.boughtFights << user.orvik.boughtFights;
    packet << user.family.worships << user.family.staminaSpent;
    packet << user.lottery.freeGoldDraws << user.signIn.vipRewardTaken;
    packet << user.stamina.purchases << user.skillPoints.purchases << user.goldHand.uses << user.tower.resets;
    packet << user.worldBoss.fights << user.worldBoss.coolDownPurchases;
    // Of the shared tickets only the count is sent here, so the reader keeps its cool-down. The
    // places send both.
    packet << user.explore.shared.count << user.sevenDays.lastDay << user.days.lastReset;
    packet << user.explore.sharedPurchases << user.explore.placePurchases;
    SerializePlaceTickets(packet, user);
    packet << user.sevenDays.taken;
}

void SerializeFullForm(QoPacket& packet, CGameUser& user) {
    SerializeAllValues(packet, user);
    // After an error the values are incomplete, so the VIP level must not be worked out from them.
    if (packet.IsError()) return;
    if (packet.IsReading()) {
        user.UpdateVipInfo();  // the shops ask for it
        // The month isn't sent. Without a month, the next day would seem to begin a new one and clear the sign-ins.
        user.days.lastResetMonth = GetNowMonth(CROSS_DAY_HOUR);
    }
    // The && stops at the first part that fails. Each part begins where the one before ended, so
    // later ones couldn't be read correctly, and their order is part of the format.
    const bool whole = user.GetHeroes().Serialize(packet) && user.GetBags().Serialize(packet) &&
                       user.GetBattle().Serialize(packet) && user.GetShops().Serialize(packet) &&
                       user.GetRecharge().Serialize(packet);
    // Makes the check in Serialize end there, before the pond and the exploration tickets.
    if (!whole) packet.SetError();
}

}  // namespace

void CGameUser::Serialize(QoPacket& packet, int32_t mode) {
    // The creature's part comes first in every mode. A mode other than the two below adds nothing
    // to it.
    CGameCreature::Serialize(packet, mode);
    if (mode == kFullForm) {
        SerializeFullForm(packet, *this);
    } else if (mode == kDailyForm) {
        SerializeDailyValues(packet, *this);
    } else {
        return;
    }
    if (packet.IsError()) return;
    // Pond and exploration tickets follow both forms, so a new field in either form goes before
    // them.
    GetPond().Serialize(packet);
    for (CExplorSD& tickets : GetExploreSD()) tickets.Serialize(packet, CExplorSD::kVersion);
}
