// The goods of the seven shops, and the travelling merchant.

#include "common/protocol/shop.h"

#include "common/model/user/user.h"
#include "common/systems/shop/currencies.h"
#include "common/systems/shop/shop_system.h"
#include "common/world/game_host.h"
#include "localserver/realm/false_future.h"
#include "localserver/realm/realm.h"

namespace localserver {
namespace {

constexpr int kWinsToAVisit = 5;

class Shop : public Feature {
    bool Start() override {
        Serve(c2s_shop::kRefresh, &Shop::Refresh);
        Serve(c2s_shop::kBuy, &Shop::Buy);
        Serve(c2s_shop::kReset, &Shop::Reset);
        Serve(c2s_shop::kDiamondRefresh, &Shop::RefreshForDiamonds);
        Serve(c2s_shop::kMerchantGone, &Shop::SeeMerchantOff);
        Serve(c2s_shop::kCheckMerchant, &Shop::CheckMerchant);
        return true;
    }

    // Everything that is due is done before the player sees the shop.
    void OnEnter(Player& player) override {
        for (int index = 0; index < kShopCount; ++index) {
            RestockIfDue(*player.user, index);
            ResetIfDue(*player.user, index);
        }
        EndFalseFuture(player.user->merchant.arrivalTime, 0);  // he would stay, with the same goods, until then
        player.user->merchant.present = IsMerchantStaying(*player.user);
    }

    void OnCount(Player& player, Deed what, uint32_t /*id*/, int amount) override {
        uint16_t& wins = player.user->merchant.fights;
        if (what == Deed::kStageWin) wins = static_cast<uint16_t>(std::min(wins + amount, kWinsToAVisit));
    }

    // A level that keeps the merchant permanently may be reached at any time.
    void Tick(uint32_t /*elapsedMs*/) override {
        for (Player& player : GetRealm().players.All()) {
            const bool isPlaying = player.phase == Player::kPlaying && player.user;
            if (isPlaying && !player.user->merchant.present && IsMerchantStayingForGood(*player.user)) Welcome(player);
        }
    }

    static void Restock(CGameUser& user, int index) {
        CShopContainer& shops = user.GetShops();
        index < kTowerShop ? shops.RefreshShop(index) : shops.RefreshShopTwo(index);
    }
    static void RestockIfDue(CGameUser& user, int index) {
        if (!ShopSystem_Shared()->CheckTimeRefresh(user, index)) return;
        Restock(user, index);
        user.GetShops().GetShop(index)->lastRefreshTime = GetServerTime();
    }
    static bool ResetIfDue(CGameUser& user, int index) {
        if (!ShopSystem_Shared()->CheckRestShop(user, index)) return false;
        CShop& shop = *user.GetShops().GetShop(index);
        shop.lastResetTime = GetServerTime();
        shop.diamondRefreshes = 1;
        return true;
    }

    static Reply Present(const CGameUser& user, int32_t index) {
        return Reply(s2c_shop::kRefresh, index, *user.GetShops().GetShop(index));
    }

    // The client asks until its times have changed, so it also gets them when nothing is due.
    Reply Refresh(Player& player, int32_t index) {
        if (!CShopContainer::isEnableShop(index)) return Reply::None();
        RestockIfDue(*player.user, index);
        return Present(*player.user, index);
    }

    // The reply resets the price of a refresh, so it must only be sent for a refresh that is due.
    Reply Reset(Player& player, int32_t index) {
        if (!CShopContainer::isEnableShop(index)) return Reply::None();
        if (!ResetIfDue(*player.user, index)) return Present(*player.user, index);
        return Reply(s2c_shop::kReset, index, player.user->GetShops().GetShop(index)->lastResetTime);
    }

    Reply Buy(Player& player, int32_t index, uint32_t entryId) {
        CGameUser& user = *player.user;
        if (!CShopContainer::isEnableShop(index)) return Reply::None();
        if (ShopSystem_Shared()->CheckBuyItem(user, index, entryId) != kBuyAllowed) {
            return Refuse(player, "BUY_FAIL", Present(user, index));
        }
        SShopInfo& entry = *user.GetShops().GetShop(index)->GetShopInfo(entryId, nullptr);
        const SShopPrice price = *CGameSystemShop::PriceOf(entry, index);
        user.RemoveCurrency(ECostType{price.costType}, static_cast<int32_t>(price.amount));
        entry.sold = 1;
        player.Send(s2c_shop::kBuy, index, entryId);
        (void)Grant(player, {{static_cast<int32_t>(entry.itemId), entry.amount}});  // the check has found room for it
        return Reply::None();
    }

    Reply RefreshForDiamonds(Player& player, int32_t index) {
        CGameUser& user = *player.user;
        if (!CShopContainer::isEnableShop(index)) return Reply::None();
        const std::optional<int> price = ShopSystem_Shared()->DiamondRefreshPrice(user, index);
        if (!price || *price < 0 || user.data.diamonds < *price ||
            !ShopSystem_Shared()->CheckCanEnterShop(user, index)) {
            return Refuse(player, "MSG_OFFER_CHANGED", Present(user, index));
        }
        user.RemoveDiamond(*price);
        ++user.GetShops().GetShop(index)->diamondRefreshes;
        Restock(user, index);
        return Present(user, index);
    }

    // This is called more than once for a fight, and only booked victories count. While the merchant is there, the
    // player may be saving for his goods.
    Reply CheckMerchant(Player& player) {
        CGameUser& user = *player.user;
        if (user.merchant.fights < kWinsToAVisit || IsMerchantStaying(user)) return Reply::None();
        user.merchant.fights = 0;
        Welcome(player);
        return Reply::None();
    }

    static void Welcome(Player& player) {
        CGameUser& user = *player.user;
        user.merchant.arrivalTime = GetServerTime();
        user.merchant.present = true;
        Restock(user, kMerchantShop);
        user.GetShops().GetShop(kMerchantShop)->lastRefreshTime = GetServerTime();
        player.Send(Present(user, kMerchantShop));
        player.Send(s2c_shop::kMerchantCome, user.merchant.arrivalTime);
    }

    Reply SeeMerchantOff(Player& player) {
        CGameUser& user = *player.user;
        if (IsMerchantStaying(user)) return Reply::None();
        user.merchant.present = false;
        user.GetShops().GetShop(kMerchantShop)->Clear();
        return Reply(s2c_shop::kMerchantLeave);
    }
};

const FeatureEntry g_shop("shop", Make<Shop>);

}  // namespace
}  // namespace localserver
