/*
 * Sends the player's shop requests and writes the server's answers into the shops and the merchant
 * of CGameUser. Requests change nothing locally; the goods, sold marks and times change only in
 * the RC_ handlers, which then broadcast an event for the display. A timer started by Init asks
 * for refreshes and resets that have fallen due.
 */
#include "client/systems/shop_client.h"

#include "client/core/game_client.h"
#include "client/core/requests.h"
#include "common/model/user/user.h"
#include "common/world/events.h"
#include "common/world/world.h"

QO_DEFINE_CLASS(CGameSysShopClt, CGameSystemShop, 0)

qo_lib::QoEventDefine CEV_GROWTH_FUND("GrowthFund", "");

namespace {

constexpr uint32_t kDueTimer = 100;
// Milliseconds, so OnTimer runs its checks once a second.
constexpr uint32_t kDuePeriod = 1000;

}  // namespace

CGameSysShopClt* ShopSystem() {
    return FindSystem<CGameSysShopClt>(kShopSystemName);
}

bool CGameSysShopClt::Init(const qo_lib::QoIni& config) {
    if (!CGameSystemShop::Init(config)) return false;
    using Self = CGameSysShopClt;
    using namespace s2c_shop;
    static const Command<Self> kCommands[] = {
        {kRefresh, &Self::RC_Refresh, "s2c_shop_refresh"},
        {kBuy, &Self::RC_Buy, "s2c_shop_buy"},
        {kReset, &Self::RC_Reset, "s2c_shop_reset"},
        {kMerchantCome, &Self::RC_ManCome, "s2c_shop_man_come"},
        {kMerchantLeave, &Self::RC_ManLeave, "s2c_shop_man_leave"},
        {kVipPacks, &Self::RC_VipPacks, "s2c_shop_vip_packs"},
        {kPackageInfo, &Self::RC_PackageInfo, "s2c_shop_packageInfo"},
        {kBuyPackage, &Self::RC_BuyPackage, "s2c_shop_buy_package"},
        {kRefreshPackage, &Self::RC_RefreshPackage, "s2c_shop_refresh_package"},
        {kResetLimit, &Self::RC_ResetLimit, "s2c_shop_reset_limit"},
        {kLoginShop, &Self::RC_LoginShop, "s2c_shop_login_shop"},
        {kLoginOffer, &Self::RC_LoginOffer, "s2c_shop_login_shop_refresh"},
        {kOpenGrowth, &Self::RC_OpenGrow, "s2c_shop_open_grow"},
        {kBuyGrowth, &Self::RC_BuyGrow, "s2c_shop_buy_grow"},
        {kGetGrowth, &Self::RC_GetGrow, "s2c_shop_get_grow"},
    };
    RegisterCmd(this, kCommands);
    // The timer starts last, after the base class and the commands are ready, and its failure
    // makes Init fail.
    return SetTimer(kDueTimer, kDuePeriod);
}

// A due refresh stays due until the server's answer changes the time, so the client asks for it again each second.
void CGameSysShopClt::OnTimer(uint32_t id) {
    if (id != kDueTimer || !GetUser() || !App()->Link().SendsAtOnce()) return;
    const CGameUser& user = *GetUser();
    for (int index = 0; index < kShopCount; ++index) {
        if (CheckTimeRefresh(user, index)) Ask(c2s_shop::kRefresh, index);
    }
    for (int index = 0; index < kShopCount; ++index) {
        if (CheckRestShop(user, index)) Ask(c2s_shop::kReset, index);
    }
    // RC_ManLeave clears the present flag; until then this request is repeated at each tick in
    // which the shop may not be entered.
    if (user.merchant.present && !CheckCanEnterShop(user, kMerchantShop)) Ask(c2s_shop::kMerchantGone);
}

bool CGameSysShopClt::OnBuyItem(int index, uint32_t entryId) const {
    // True means that the request was sent, not that the item was bought; RC_Buy marks it as sold.
    return GetUser() && CheckBuyItem(*GetUser(), index, entryId) == kBuyAllowed && Ask(c2s_shop::kBuy, index, entryId);
}

bool CGameSysShopClt::OnDiaRefreshShop(int index) const {
    return GetUser() && CheckDiamondRefresh(*GetUser(), index) && Ask(c2s_shop::kDiamondRefresh, index);
}

void CGameSysShopClt::OnSendCheckManCome() const {
    Ask(c2s_shop::kCheckMerchant);
}

int CGameSysShopClt::GetNextRefresh(int index) const {
    const std::vector<int> hours = RefreshHours(index);
    if (!GetUser() || hours.empty()) return 0;
    const uint32_t lastTime = GetUser()->GetShops().GetShop(index)->lastRefreshTime;
    // The first hour that yields a next refresh wins. If none does, the first hour of the list is
    // returned negated: with 9, 12 and 18 all past, the result is -9.
    for (const int hour : hours) {
        if (const std::optional<int> next = GetNextRefreshTime(lastTime, hour)) return *next;
    }
    return -hours.front();
}

int64_t CGameSysShopClt::GetShopManLeaveTime() const {
    if (!GetUser()) return 0;
    // Signed 64-bit arithmetic keeps an arrival slightly ahead of the server time from wrapping.
    // With a stay of 3600 seconds, 600 seconds stayed leave 3000, -10 counts as 0 and leaves 3600,
    // and 4000 gives 0. The present flag is not looked at.
    const int64_t stayed = int64_t{GetServerTime()} - GetUser()->merchant.arrivalTime;
    return std::max<int64_t>(GetMerchantStaySeconds() - std::max<int64_t>(stayed, 0), 0);
}

void CGameSysShopClt::RC_Refresh(CGameUser& user, int32_t index, SShopGoods&& told) {
    // The goods are read into a shop of their own, so a failed read leaves the player's shop as it
    // was.
    CShop goods(static_cast<EShop>(index));
    if (!told.Read(goods)) return;
    CShop* shop = user.GetShops().GetShop(index);
    if (!shop) return;
    // This comparison must come before the shop is replaced. A higher count shows that a paid
    // refresh was carried out, so a rise from 1 to 2 settles the awaited reply, while an equal
    // count leaves it waiting.
    if (goods.diamondRefreshes > shop->diamondRefreshes) {
        App()->Link().AwaitedReplies().Answer(GetIndex(), s2c_shop::kPaidRefresh);
    }
    *shop = std::move(goods);
    Broadcast(EVENT_SHOP_REFRESH, &user, index);
}

void CGameSysShopClt::RC_Buy(CGameUser& user, int32_t index, uint32_t entryId) {
    CShop* shop = user.GetShops().GetShop(index);
    SShopInfo* entry = shop ? shop->GetShopInfo(entryId, nullptr) : nullptr;
    // An unknown shop or entry is ignored, with neither event nor sound.
    if (!entry) return;
    entry->sold = 1;
    Broadcast(EVENT_SHOP_BUY_ITEM, &user, index, entryId);
    App()->Sound().PlayEffectMusic(kSoundBuy);
}

void CGameSysShopClt::RC_Reset(CGameUser& user, int32_t index, uint32_t time) {
    CShop* shop = user.GetShops().GetShop(index);
    if (!shop) return;
    // The time is the server's, not the local clock's, and the goods stay as they are.
    shop->lastResetTime = time;
    shop->diamondRefreshes = 1;
    Broadcast(EVENT_SHOP_RESET, &user, index);
}

void CGameSysShopClt::RC_ManCome(CGameUser& user, uint32_t arrivalTime) {
    // GetShopManLeaveTime counts the stay from this time.
    user.merchant.arrivalTime = arrivalTime;
    user.merchant.present = true;
    Broadcast(EVENT_SHOP_MAN_COME, &user);
}

void CGameSysShopClt::RC_ManLeave(CGameUser& user) {
    user.merchant.present = false;
    // The goods go with the merchant, and listeners are told only once the shop is empty. The
    // arrival time is kept.
    user.GetShops().GetShop(kMerchantShop)->Clear();
    Broadcast(EVENT_SHOP_MAN_LEAVE, &user);
}
