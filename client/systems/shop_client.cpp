#include "client/systems/shop_client.h"

#include "client/core/game_client.h"
#include "common/model/user/user.h"
#include "common/protocol/shop.h"
#include "common/world/events.h"
#include "common/world/world.h"

using qo_lib::QoPacket;

QO_DEFINE_CLASS(CGameSysShopClt, CGameSystemShop, 0)

qo_lib::QoEventDefine CEV_GROWTH_FUND("GrowthFund", "");

namespace {

constexpr uint32_t kDueTimer = 100;
constexpr uint32_t kDuePeriod = 1000;

// The reply that a refresh for diamonds waits for, although no message has this id. The server answers with kRefresh,
// which also answers the timer. Waiting for that one would let the player buy the next refresh at the price of this
// one.
constexpr int16_t kPaidRefresh = -s2c_shop::kRefresh;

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
    return SetTimer(kDueTimer, kDuePeriod);
}

// A due refresh stays due until the server's answer changes the time, so the client asks for it again each second.
void CGameSysShopClt::OnTimer(uint32_t id) {
    if (id != kDueTimer || !GetUser() || !App()->Link().SendsAtOnce()) return;
    const CGameUser& user = *GetUser();
    for (int index = 0; index < kShopCount; ++index) {
        if (CheckTimeRefresh(user, index))
            App()->SendPacket(WriteFields(BeginWriteCmd(Packet(), c2s_shop::kRefresh), index));
    }
    for (int index = 0; index < kShopCount; ++index) {
        if (CheckRestShop(user, index))
            App()->SendPacket(WriteFields(BeginWriteCmd(Packet(), c2s_shop::kReset), index));
    }
    if (user.merchant.present && !CheckCanEnterShop(user, kMerchantShop)) {
        App()->SendPacket(BeginWriteCmd(Packet(), c2s_shop::kMerchantGone));
    }
}

bool CGameSysShopClt::OnBuyItem(int index, uint32_t entryId) const {
    if (!GetUser() || CheckBuyItem(*GetUser(), index, entryId) != kBuyAllowed) return false;
    return App()->SendPacket(WriteFields(BeginWriteCmd(Packet(), c2s_shop::kBuy), SShopEntry{index, entryId}),
                             s2c_shop::kBuy, ERefusal::kByMessage);
}

bool CGameSysShopClt::OnDiaRefreshShop(int index) const {
    return GetUser() && CheckDiamondRefresh(*GetUser(), index) &&
           App()->SendPacket(WriteFields(BeginWriteCmd(Packet(), c2s_shop::kDiamondRefresh), index), kPaidRefresh,
                             ERefusal::kByMessage);
}

void CGameSysShopClt::OnSendCheckManCome() const {
    App()->SendPacket(BeginWriteCmd(Packet(), c2s_shop::kCheckMerchant));
}

int CGameSysShopClt::GetNextRefresh(int index) const {
    const std::vector<int> hours = RefreshHours(index);
    if (!GetUser() || hours.empty()) return 0;
    const uint32_t lastTime = GetUser()->GetShops().GetShop(index)->lastRefreshTime;
    for (const int hour : hours) {
        if (const std::optional<int> next = GetNextRefreshTime(lastTime, hour)) return *next;
    }
    return -hours.front();
}

int64_t CGameSysShopClt::GetShopManLeaveTime() const {
    if (!GetUser()) return 0;
    const int64_t stayed = int64_t{GetServerTime()} - GetUser()->merchant.arrivalTime;
    return std::max<int64_t>(GetMerchantStaySeconds() - std::max<int64_t>(stayed, 0), 0);
}

int CGameSysShopClt::RC_Refresh(QoPacket& in) {
    int32_t index = 0;
    if (!in.ReadInt(index)) return kUnreadable;
    CShop goods(static_cast<EShop>(index));
    if (!goods.Serialize(in)) return kUnreadable;
    CShop* shop = GetUser() ? GetUser()->GetShops().GetShop(index) : nullptr;
    if (!shop) return kHandled;
    if (goods.diamondRefreshes > shop->diamondRefreshes)
        App()->Link().AwaitedReplies().Answer(GetIndex(), kPaidRefresh);
    *shop = std::move(goods);
    Broadcast(EVENT_SHOP_REFRESH, GetUser(), index);
    return kHandled;
}

int CGameSysShopClt::RC_Buy(QoPacket& in) {
    SShopEntry bought;
    if (!bought.Serialize(in)) return kUnreadable;
    CShop* shop = GetUser() ? GetUser()->GetShops().GetShop(bought.shop) : nullptr;
    SShopInfo* entry = shop ? shop->GetShopInfo(bought.entryId, nullptr) : nullptr;
    if (!entry) return kHandled;
    entry->sold = 1;
    Broadcast(EVENT_SHOP_BUY_ITEM, GetUser(), bought.shop, bought.entryId);
    App()->Sound().PlayEffectMusic(kSoundBuy);
    return kHandled;
}

int CGameSysShopClt::RC_Reset(QoPacket& in) {
    int32_t index = 0;
    uint32_t time = 0;
    if ((in << index << time).IsError()) return kUnreadable;
    CShop* shop = GetUser() ? GetUser()->GetShops().GetShop(index) : nullptr;
    if (!shop) return kHandled;
    shop->lastResetTime = time;
    shop->diamondRefreshes = 1;
    Broadcast(EVENT_SHOP_RESET, GetUser(), index);
    return kHandled;
}

int CGameSysShopClt::RC_ManCome(QoPacket& in) {
    uint32_t arrivalTime = 0;
    if (!in.ReadUint(arrivalTime)) return kUnreadable;
    if (!GetUser()) return kHandled;
    GetUser()->merchant.arrivalTime = arrivalTime;
    GetUser()->merchant.present = true;
    Broadcast(EVENT_SHOP_MAN_COME, GetUser());
    return kHandled;
}

int CGameSysShopClt::RC_ManLeave(QoPacket& /*in*/) {
    if (!GetUser()) return kHandled;
    GetUser()->merchant.present = false;
    GetUser()->GetShops().GetShop(kMerchantShop)->Clear();
    Broadcast(EVENT_SHOP_MAN_LEAVE, GetUser());
    return kHandled;
}
