/*
 * Answers whether a player may enter a shop, buy from it, or have it restocked or reset, and at
 * what price. Init reads the hours and the entry conditions from the settings; the checks hold
 * them against the times kept in the player's CShop. Init has to succeed first, because the hours
 * are then indexed by shop without another check. The checks take no payment and move no items,
 * though GetShop may make a shop at its first use.
 */
#include "common/systems/shop/shop_system.h"

#include <algorithm>
#include <cstdlib>

#include "common/data/columns.h"
#include "common/data/resources.h"
#include "common/expr/game_expression.h"
#include "common/model/item/bags.h"
#include "common/model/item/item_tables.h"
#include "common/model/user/user.h"
#include "common/protocol/shop.h"
#include "common/script/call_script.h"
#include "common/systems/item/item_system.h"
#include "common/world/world.h"
#include "qo_lib/ini.h"
#include "qo_lib/time.h"

using qo_lib::QoTime;

QO_DEFINE_CLASS(CGameSystemShop, CGameSystemImp, 0)

qo_lib::QoEventDefine EVENT_SHOP_RESET("EVENT_SHOP_RESET", "pi");
qo_lib::QoEventDefine EVENT_SHOP_REFRESH("EVENT_SHOP_REFRESH", "pi");
qo_lib::QoEventDefine EVENT_SHOP_BUY_ITEM("EVENT_SHOP_BUY_ITEM", "pid");
qo_lib::QoEventDefine EVENT_SHOP_BUY_PACKAGE("EVENT_SHOP_BUY_PACKAGE", "pdi");
qo_lib::QoEventDefine EVENT_SHOP_PACKAGE_REFRESH("EVENT_SHOP_PACKAGE_REFRESH", "p");
qo_lib::QoEventDefine EVENT_SHOP_LOGIN_SHOP("EVENT_SHOP_LOGIN_SHOP", "p");
qo_lib::QoEventDefine EVENT_SHOP_VIP_PACKS("EVENT_SHOP_VIP_PACKS", "pi");

namespace {

constexpr const char* kSettings = "shopTime";
// In the order of EShop from kTowerShop on, since RefreshHours takes the place as index minus
// kTowerShop: kFeatShop is 6 - 2 = 4, "feat".
constexpr const char* kModeShopHours[] = {"babel", "orvik", "lbs", "pve", "feat"};

// A refresh from the day before still counts for this long.
constexpr int64_t kLongestWait = 90000;

template <class Item>
std::vector<Item> ReadList(const char* key) {
    return SplitList<Item>(GetSpecialSetting(kSettings, key).value, "|");
}

// The year is needed too, because the same dayOfYear comes back every year.
bool IsOnDateOf(const QoTime& one, const QoTime& other) {
    return one.year == other.year && one.dayOfYear == other.dayOfYear;
}

}  // namespace

CGameSystemShop* ShopSystem_Shared() {
    return FindSystem<CGameSystemShop>(kShopSystemName);
}

bool CGameSystemShop::Init(const qo_lib::QoIni& /*config*/) {
    m_resetHours = ReadList<int>("shopReset");
    // CheckRestShop looks up the hour by shop number, so there must be exactly one for each shop.
    if (m_resetHours.size() != kShopCount) {
        qo_lib::qoLog().Info("CGameSystemShop::Init:shopReset error!");
        return false;
    }
    m_merchantHours = ReadList<int>("merchant");
    m_modeHours.clear();
    for (const char* key : kModeShopHours) m_modeHours.push_back(GetSpecialSetting(kSettings, key));
    m_generalShopConditions.clear();
    for (const std::string& text : ReadList<std::string>("merchantExpr")) {
        if (qo_lib::QoExpr* condition = GameExpr()->AnalyseExpr(text.c_str()))
            m_generalShopConditions.push_back(condition);
    }
    return true;
}

std::vector<int> CGameSystemShop::RefreshHours(int index) const {
    if (!CShopContainer::isEnableShop(index)) return {};
    // The general and the merchant's shop share a list of several hours; the others have a single
    // hour each.
    return index < kTowerShop ? m_merchantHours : std::vector<int>{m_modeHours[index - kTowerShop]};
}

bool CGameSystemShop::CheckCanEnterShop(const CGameUser& user, int index) const {
    if (index == kGeneralShop) {
        // The cast only satisfies the type that the expression content takes.
        return GameExpr()->GetExprListBool(m_generalShopConditions, SExprContent(const_cast<CGameUser*>(&user)));
    }
    return CShopContainer::isEnableShop(index) && (index != kMerchantShop || IsMerchantStaying(user));
}

// Tells whether the hour has passed today without a refresh since. For hour 12 and a refresh at 11
// today, it is due at 13; a refresh at 12 or later today has settled it. After yesterday's refresh
// at 13, it is not yet due at 10.
bool CGameSystemShop::CheckRefresh(uint32_t lastTime, int hour) {
    const uint32_t now = GetServerTime();
    if (std::abs(int64_t{now} - lastTime) >= kLongestWait) return true;  // also after a clock that was far ahead
    if (now < lastTime) return false;
    const QoTime last(static_cast<time_t>(lastTime));
    const QoTime present(static_cast<time_t>(now));
    const bool isDone = IsOnDateOf(last, present) && last.hour >= hour;
    return !isDone && present.hour >= hour;
}

// Gives the hour while today's refresh is open, even if that hour has already passed. A time
// further away than kLongestWait is replaced by now: for hour 12 that gives 12 at 10 o'clock and
// nothing at 13.
std::optional<int> CGameSystemShop::GetNextRefreshTime(uint32_t lastTime, int hour) {
    const uint32_t now = GetServerTime();
    const QoTime present(static_cast<time_t>(now));
    const QoTime last(static_cast<time_t>(std::abs(int64_t{now} - lastTime) <= kLongestWait ? lastTime : now));
    if (IsOnDateOf(last, present) && last.hour >= hour) return std::nullopt;
    return hour;
}

bool CGameSystemShop::CheckTimeRefresh(const CGameUser& user, int index) const {
    if (!CheckCanEnterShop(user, index)) return false;
    // A merchant who comes only for a while gets no restocking by the hour.
    if (index == kMerchantShop && !IsMerchantStayingForGood(user)) return false;
    // CheckCanEnterShop has already refused numbers that are no shop's, so GetShop doesn't give
    // null.
    const uint32_t lastTime = user.GetShops().GetShop(index)->lastRefreshTime;
    const std::vector<int> hours = RefreshHours(index);
    return std::any_of(hours.begin(), hours.end(), [lastTime](int hour) { return CheckRefresh(lastTime, hour); });
}

bool CGameSystemShop::CheckRestShop(const CGameUser& user, int index) const {
    // The order matters: the first check keeps an invalid index away from GetShop and
    // m_resetHours.
    return CheckCanEnterShop(user, index) &&
           CheckRefresh(user.GetShops().GetShop(index)->lastResetTime, m_resetHours[index]);
}

// No value means that the request makes no sense, such as a closed shop, an unknown entry or an
// item without a price. An EBuyError is an answer for the player. Room is checked before sold, so
// a full bag is reported first.
std::optional<EBuyError> CGameSystemShop::CheckBuyItem(const CGameUser& user, int index, uint32_t entryId) const {
    if (!CheckCanEnterShop(user, index)) return std::nullopt;
    const SShopInfo* entry = user.GetShops().GetShop(index)->GetShopInfo(entryId, nullptr);
    if (!entry || entry->amount < 1) return std::nullopt;
    if (!user.GetBags().CheckAddItem(entry->itemId, entry->amount)) return kBuyLacksRoom;
    if (entry->sold) return kBuySoldOut;

    const std::optional<SShopPrice> price = PriceOf(*entry, index);
    const SCurrency* currency = price ? FindCurrency(price->costType) : nullptr;
    if (!currency) return std::nullopt;
    return currency->HeldBy(user) < price->amount ? currency->lacking : kBuyAllowed;
}

// The price comes from the item's class and not from the entry's own price fields. The shop
// selects the currency, and the currency selects the price column.
std::optional<SShopPrice> CGameSystemShop::PriceOf(const SShopInfo& entry, int index) {
    const CItemBaseClass* itemClass =
        ItemSystem_Shared() ? ItemSystem_Shared()->GetItemBaseClass(entry.itemId) : nullptr;
    if (!itemClass || itemClass->costTypes.size() != kShopCount || !CShopContainer::isEnableShop(index)) {
        return std::nullopt;
    }
    const int costType = itemClass->costTypes[index];
    // Also keeps an unknown cost type from being used as an index into prices.
    if (!FindCurrency(costType)) return std::nullopt;
    // In 64 bits, because 100000 items at 30000 make 3000000000, more than 32 signed bits hold.
    return SShopPrice{costType, int64_t{entry.amount} * itemClass->prices[costType]};
}

// The script sets the price from the shop and the number of the next refresh.
std::optional<int> CGameSystemShop::DiamondRefreshPrice(const CGameUser& user, int index) const {
    const CShop* shop = user.GetShops().GetShop(index);
    int price = 0;
    if (!shop || !CallScript("CGameSystemShop::CheckDiamondRefresh:GetShopDiamond error: %s", "GetShopDiamond", "ii:i",
                             index, shop->diamondRefreshes, &price)) {
        return std::nullopt;
    }
    return price;
}

bool CGameSystemShop::CheckDiamondRefresh(const CGameUser& user, int index) const {
    const std::optional<int> price = DiamondRefreshPrice(user, index);
    // Without a price the refresh is refused, so a failing script doesn't make it free.
    return price && user.data.diamonds >= *price;
}
