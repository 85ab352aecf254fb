// The form in which a server stores the account: a dictionary with the values by which accounts are searched and
// ranked. Its block "data" is a second dictionary with everything else.

#include "common/data/resources.h"
#include "common/model/record/stored_fields.h"
#include "common/model/user/user.h"
#include "common/model/user/user_events.h"
#include "common/systems/activity/user_activities.h"
#include "common/systems/campaign/user_battle.h"
#include "common/systems/explore/explore_tickets.h"
#include "common/systems/hero/hero_container.h"
#include "common/systems/orvik/orvik_score.h"
#include "common/systems/pond/user_pond.h"
#include "common/systems/recharge/user_recharge.h"
#include "common/systems/shop/shop_container.h"
#include "common/world/events.h"
#include "common/world/game_host.h"
#include "qo_lib/dict.h"
#include "qo_lib/time.h"

using qo_lib::QoDict;
using qo_lib::QoPacket;

namespace {

constexpr const char* kDataKey = "data";
constexpr const char* kServerMailKey = "m_lstServerMailID";

void StoreOuterValues(CStoredFields& fields, CGameUser& user) {
    fields("dbid", user.account.dbId);
    fields("accountid", user.account.id);
    fields("channel", user.account.channel);
    fields("channelid", user.account.channelId);
    fields("name", user.name);
    fields("level", user.data.level);
    fields("exp", user.data.exp);
    fields("money", user.data.money);
    fields("diamond", user.data.diamonds);
    fields("lastlevuptime", user.account.lastLevelUpTime);
    fields("oldSend", user.account.oldSend);
    fields("camp", user.campWar.camp);
    fields("maxBabel", user.tower.bestFloor);
    fields("bindID", user.profile.boundFriendId);
    fields("growfund", user.growthFund.bought);
}

// These are never read back, because they follow from other values.
void SaveRankedValues(QoDict& record, const CGameUser& user) {
    const SOrvikScore score = user.orvik.scoreRecord ? *user.orvik.scoreRecord : SOrvikScore();
    record.SetDword("lastupdatetime", GetServerTime());
    record.SetDword("orvikScores", score.scores);
    record.SetDword("orvikTime", score.time);
    record.SetInt("totleGS", user.combat.total);
    record.SetInt("maxGS", user.combat.best);
    record.SetDword("recargeDiamond", user.vip.rechargeDiamonds);
    record.SetDword("rewardVip", user.vip.rewardPoints);
}

void StoreInnerValues(CStoredFields& fields, SUserValues& user) {
    fields("m_Bp", user.stamina.points);
    fields("m_dwLastAddTime", user.stamina.lastAddTime);
    fields("m_dwBuyBpDay", user.stamina.purchaseDay);
    fields("m_buyBpCount", user.stamina.purchases);
    fields("m_SkillPoint", user.skillPoints.points);
    fields("m_dwLastAddSPTime", user.skillPoints.lastAddTime);
    fields("m_byBuySPCount", user.skillPoints.purchases);

    fields("m_ChangeNameflag", user.profile.renamed);
    fields("m_dwChangeNameNum", user.profile.renames);
    fields("m_UseHeadId", user.profile.headId);
    fields("m_bShareMessage", user.profile.shareState);
    fields("m_dbBaiduId", user.account.locationId);
    fields("m_QoCurIdx", user.account.currentIndex);
    fields("m_dwLeaveTime", user.absence.leaveTime);
    fields("m_dLastLeaveTime", user.absence.seconds);
    fields("m_iLastLeaveExp", user.absence.exp);

    fields("m_dwActivityUpdataLastDay", user.days.activity);
    fields("m_dwLastUpdateDay", user.days.lastReset);
    fields("m_dwLastUpdateMonth", user.days.lastResetMonth);
    fields("m_dwLoginShopTime", user.days.loginShop);
    fields("m_7DayLastTime", user.sevenDays.lastDay);
    fields.Block("m_7Day", user.sevenDays.taken);

    fields("m_dwCostRMB", user.vip.paid);
    fields("m_dwRecargeDiamond", user.vip.rechargeDiamonds);
    fields("m_dwRewardVip", user.vip.rewardPoints);
    fields.Block("m_vipPrivilegePacks", user.vip.packs);
    fields.Block("m_cGrowthData", user.growthFund.taken);
    fields("m_dwRechargeReturnNum", user.rechargeReturn.spins);
    fields("m_byTodayNum", user.rechargeReturn.spinsToday);
    fields.Block("m_lstRReturnResult", user.rechargeReturn.results);

    fields("m_ggc", user.lottery.freeGoldDraws);
    fields("m_gold_lastTime", user.lottery.gold.nextFreeTime);
    fields("m_gold_count", user.lottery.gold.count);
    fields("m_gold_Ten", user.lottery.gold.tenCount);
    fields("m_GoldLotteryCount", user.lottery.gold.allTimeCount);
    fields("m_rmb_lastTime", user.lottery.diamond.nextFreeTime);
    fields("m_rmb_count", user.lottery.diamond.count);
    fields("m_rmb_Ten", user.lottery.diamond.tenCount);
    fields("m_RmbLotteryCount", user.lottery.diamond.allTimeCount);
    fields("m_iVipLotteryNum", user.lottery.vipDraws);
    fields("m_iWeekVipLottery", user.lottery.weekVipDraws);
    fields("m_goldhandcount", user.goldHand.uses);
    fields("m_dwManLastTime", user.merchant.arrivalTime);
    fields("m_wManBattleNum", user.merchant.fights);

    fields("m_bNeedFightShow", user.guide.needFightShow);
    fields("m_bNeedForcedGuide", user.guide.needForced);
    fields("m_bJumpGuide", user.guide.jump);
    fields("m_bForcing", user.guide.forcing);
    fields.Block("guide", user.guide.finished);
    fields.Block("kuso", user.kuso.finished);

    fields("m_iServerMailID", user.serverMail.newestId);
    fields("m_iServerMinMailID", user.serverMail.lowestId);
    fields.Block(kServerMailKey, user.serverMail.taken);

    fields("m_dwWinBattle", user.campaign.wins);
    fields("m_dwTotalBattle", user.campaign.fights);
    fields("m_dwDifWinBattle", user.campaign.eliteWins);
    fields("m_dwDifTotalBattle", user.campaign.eliteFights);
    fields("m_dDoubleExpEndTime", user.campaign.doubleExpEndTime);

    fields("m_byExploreResetCount", user.explore.shared.count);
    fields("m_dwLastExploreTime", user.explore.shared.coolDownEnd);
    for (size_t place = 0; place < user.explore.places.size(); ++place) {
        fields("ExploreResetCount" + std::to_string(place), user.explore.places[place].count);
        fields("LastExploreTime" + std::to_string(place), user.explore.places[place].coolDownEnd);
    }
    fields("m_sExploreBaoNum", user.explore.sharedPurchases);
    fields("m_sExploreMiNum", user.explore.placePurchases);

    fields("m_wWorldFightNum", user.worldBoss.fights);
    fields("m_byWorldBossCD", user.worldBoss.coolDownPurchases);
    fields("m_iPveOrvikMaxTop", user.pveOrvik.bestRank);
    fields("m_iPveOrvikFragment", user.pveOrvik.patches);
    fields("m_dbFamilyId", user.family.id);
    fields("m_chFamilyCanWorship", user.family.worships);
    fields("m_wFamilyExpendBP", user.family.staminaSpent);
    fields("m_byOldCamp", user.campWar.oldCamp);
    fields("m_iFeats", user.campWar.feats);
}

bool StoreData(CStoredFields fields, CGameUser& user) {
    StoreInnerValues(fields, user);
    fields.Form("m_ExploreSD", [&user](QoPacket& block) {
        uint8_t version = CExplorSD::kVersion;
        block << version;
        for (CExplorSD& tickets : user.GetExploreSD()) tickets.Serialize(block, version);
    });
    fields.Record(user.GetBattle());
    fields.Record(user.GetShops());
    fields.Record(user.GetRecharge());
    fields.Record(user.GetPond());
    fields.Record(user.GetActivities());
    return !fields.HasFailed();
}

}  // namespace

bool CGameUser::Save(QoDict* record) {
    if (!record) return false;
    Broadcast(EV_UserPreSave, this);
    record->Clear();
    if (profile.headId == 0) profile.headId = GetDefHead();
    absence.leaveTime = GetServerTime();

    CStoredFields outer(*record, CStoredFields::kSave, "CGameUser::Save");
    StoreOuterValues(outer, *this);
    SaveRankedValues(*record, *this);
    record->SetDword("onlinetime", GetServerTime() - account.loginTime);
    if (account.createTime) record->SetString("createtime", qo_lib::QoTime::SecondString(account.createTime));

    QoDict inner;
    bool failed = !StoreData({inner, CStoredFields::kSave, "CGameUser::Save"}, *this);
    Broadcast(EV_UserSave, this, &inner, &failed);
    if (failed) {
        qo_lib::qoLog().Error("user %s data save error", name.c_str());
        Broadcast(EV_UserSaveFail, this);
        return false;
    }

    QoPacket block(QoPacket::kMaxCapacity);
    block.BeginWrite();
    if ((block << inner).IsError()) {
        qo_lib::qoLog().Error("CGameUser::Save: Serialize error.");
        return false;
    }
    return record->SetMemPacket(kDataKey, block);
}

bool CGameUser::Load(QoDict* record) {
    QoPacket* block = record ? record->GetMemPacket(kDataKey) : nullptr;
    if (!block) return false;

    CStoredFields outer(*record, CStoredFields::kLoad, "CGameUser::Load");
    StoreOuterValues(outer, *this);
    account.loginTime = GetServerTime() - record->GetDword("onlinetime");
    const std::string created = record->GetString("createtime");
    account.createTime = created.empty() ? 0 : static_cast<uint32_t>(qo_lib::QoTime(created.c_str()).seconds);

    QoDict inner;
    bool failed = (*block << inner).IsError() || !StoreData({inner, CStoredFields::kLoad, "CGameUser::Load"}, *this);
    if (profile.headId == 0) profile.headId = GetDefHead();
    if (!FindBlock(inner, kServerMailKey)) serverMail.lowestId = serverMail.newestId;
    UpdateVipInfo();

    Broadcast(EV_UserLoad, this, &inner, &failed);
    if (failed) {
        qo_lib::qoLog().Error("user %s data load error", name.c_str());
        Broadcast(EV_UserLoadFail, this);
    }
    if (!failed) GetHeroes().OnRead();
    return !failed;
}
