// What a player owns and can buy: currencies, the VIP level with its allowances, and the checks for purchases.

#include "common/data/income_tables.h"
#include "common/data/resources.h"
#include "common/data/script_config.h"
#include "common/data/vip_table.h"
#include "common/model/user/user.h"
#include "common/model/user/user_events.h"
#include "common/protocol/lottery.h"
#include "common/systems/family/family.h"
#include "common/systems/shop/currencies.h"
#include "common/world/events.h"
#include "common/world/game_host.h"
#include "qo_lib/ini.h"

namespace {

constexpr size_t kKeptReturnResults = 4;

}  // namespace

void CGameUser::AddCurrency(ECostType type, int amount) {
    if (AddWealth(kCurrencies[type].amount(*this), amount)) OnCurrencyUpdate(type, amount);
}

int CGameUser::RemoveCurrency(ECostType type, int amount) {
    if (type == kCostDiamonds) return RemoveDiamond(amount);  // this also announces what was spent
    const int taken = TakeUpTo(kCurrencies[type].amount(*this), amount);
    if (amount > 0) OnCurrencyUpdate(type, -taken);
    return taken;
}

void CGameUser::OnCurrencyUpdate(ECostType type, int change) {
    if (type == kCostGold) return OnMoneyUpdate(change);
    if (type == kCostDiamonds) return OnDiamondUpdate(change);
    if (kCurrencies[type].changed) Broadcast(*kCurrencies[type].changed, this, change);
    Broadcast(EV_UserCurrencyChanged, this, int{type}, change);
}

void CGameUser::AddPveOrvikPatch(int amount) {
    AddCurrency(kCostPve, amount);
}

int CGameUser::RemovePveOrvikPatch(int amount) {
    return RemoveCurrency(kCostPve, amount);
}

void CGameUser::AddBabelPatch(int amount) {
    AddCurrency(kCostBabel, amount);
}

int CGameUser::RemoveBabelPatch(int amount) {
    return RemoveCurrency(kCostBabel, amount);
}

void CGameUser::AddFeats(int amount) {
    AddCurrency(kCostFeats, amount);
}

int CGameUser::RemoveFeats(int amount) {
    return RemoveCurrency(kCostFeats, amount);
}

void CGameUser::OnOrvikPatchUpdate(int change) {
    OnCurrencyUpdate(kCostOrvik, change);
}

void CGameUser::OnPveOrvikPatchUpdate(int change) {
    OnCurrencyUpdate(kCostPve, change);
}

void CGameUser::OnBabelPatchUpdate(int change) {
    OnCurrencyUpdate(kCostBabel, change);
}

void CGameUser::OnLBSFragmentUpdate(int change) {
    OnCurrencyUpdate(kCostLbs, change);
}

void CGameUser::OnFeatsUpdate(int change) {
    OnCurrencyUpdate(kCostFeats, change);
}

void CGameUser::OnMoneyUpdate(int change) {
    CGameCreature::OnMoneyUpdate(change);
    m_changedValues |= kMoneyChanged;
    Broadcast(EV_UserCurrencyChanged, this, int{kCostGold}, change);
}

void CGameUser::OnDiamondUpdate(int change) {
    CGameCreature::OnDiamondUpdate(change);
    m_changedValues |= kDiamondsChanged;
    Broadcast(EV_UserCurrencyChanged, this, int{kCostDiamonds}, change);
}

const SVipInfo* CGameUser::GetVipInfo() const {
    return m_vipLevel ? ResFindVipInof(m_vipLevel) : nullptr;
}

const SVipInfo* CGameUser::UpdateVipInfo() {
    const uint64_t points = uint64_t{vip.rechargeDiamonds} + vip.rewardPoints;
    const SVipInfo* next = nullptr;
    while ((next = ResFindVipInof(m_vipLevel + 1)) && points >= next->needRecharge) ++m_vipLevel;
    return next;
}

void CGameUser::AddRewardVip(uint32_t points) {
    vip.rewardPoints += points;
    UpdateVipInfo();
    Broadcast(EV_UserRewardVip, this, points);
}

int CGameUser::GetMaxBabelResetNum() const {
    const SVipInfo* level = GetVipInfo();
    return level ? level->babelCount : 0;
}

uint8_t CGameUser::GetMaxOrvikBuyNum() const {
    const SVipInfo* level = GetVipInfo();
    return level ? static_cast<uint8_t>(level->orvikBuy.size()) : 0;
}

uint8_t CGameUser::GetMaxLBSBuyNum() const {
    const SVipInfo* level = GetVipInfo();
    return level ? static_cast<uint8_t>(level->lbsBuy.size()) : 0;
}

int8_t CGameUser::GetMaxWorship() const {
    const SVipInfo* level = GetVipInfo();
    return static_cast<int8_t>((family.record ? family.record->worshipBonus : 0) + (level ? level->familyCount : 0));
}

int CGameUser::GetRReturnNum() const {
    return CGsCfg::rechargeBase > 0 ? static_cast<int>(vip.rechargeDiamonds / CGsCfg::rechargeBase) : 0;
}

void CGameUser::AddRReturnResult(int32_t result) {
    std::vector<int32_t>& results = rechargeReturn.results;
    results.push_back(result);
    if (results.size() > kKeptReturnResults) results.erase(results.begin(), results.end() - kKeptReturnResults);
}

EBuyBpResult CGameUser::CheckBuyBp() const {
    const SVipInfo* level = GetVipInfo();
    if (!level) return kBuyBpNoVip;
    if (stamina.points + GetBuyBPCount() > GetMaxBp()) return kBuyBpTooMuchStamina;
    if (stamina.purchases >= level->buyBp.size()) return kBuyBpUsedUp;
    return data.diamonds < level->buyBp[stamina.purchases] ? kBuyBpNoDiamonds : kBuyBpAllowed;
}

EGoldHandResult CGameUser::CheckGoldHand() const {
    const SVipInfo* level = GetVipInfo();
    const int use = goldHand.uses + 1;
    if (level && level->handMaxCount < use) return kGoldHandVipTooLow;
    const SGoldHand* row = ResFindGoldHand(use);
    if (!row) return kGoldHandUsedUp;
    return data.diamonds < row->diamonds ? kGoldHandNoDiamonds : kGoldHandAllowed;
}

EGoldHandResult CGameUser::CheckMoreHand(int& count, int& cost, int* gold) const {
    if (gold) *gold = 0;
    const SVipInfo* level = GetVipInfo();
    if (level && (level->handRates.empty() || level->handWeightTotal == 0)) return kGoldHandVipTooLow;

    const int fewest = GetSpecialSetting("goldhand", "mincount");
    const int most = GetSpecialSetting("goldhand", "maxcount");
    EGoldHandResult limit = kGoldHandUsedUp;
    int uses = 0;
    int price = 0;
    for (int use = goldHand.uses + 1; uses < most && (!level || use <= level->handMaxCount); ++use, ++uses) {
        const SGoldHand* row = ResFindGoldHand(use);
        if (!row) break;
        if (data.diamonds < int64_t{price} + row->diamonds) {
            limit = kGoldHandNoDiamonds;
            break;
        }
        price = WrapAdd(price, row->diamonds);
        if (gold) *gold = WrapAdd(*gold, row->gold);
    }
    if (uses < fewest) return limit;
    count = uses;
    cost = price;
    return kGoldHandAllowed;
}

bool CGameUser::IsFreeDraw(uint8_t kind) const {
    const uint32_t now = GetServerTime();
    if (kind == kGoldLottery) return lottery.freeGoldDraws > 0 && now >= lottery.gold.nextFreeTime;
    return kind == kDiamondLottery && now >= lottery.diamond.nextFreeTime;
}

ELotteryResult CGameUser::CheckLottery(uint8_t kind, bool ten, int& cost) const {
    cost = 0;
    const SLotteryInfo prices = GetLottery();
    const bool isFree = !ten && IsFreeDraw(kind);
    if (kind == kGoldLottery) {
        const int price = ten ? prices.goldPriceTen : prices.goldPrice;
        if (!isFree && data.money < price) return kLotteryNoMoney;
        cost = price;
        return kLotteryAllowed;
    }
    if (kind != kDiamondLottery) return kLotteryUnknownKind;
    cost = ten ? prices.diamondPriceTen : prices.diamondPrice;
    return isFree || data.diamonds >= cost ? kLotteryAllowed : kLotteryNoDiamonds;
}
