// How the player spends gold and diamonds: shops, draws, the golden hand and temporary offers.

#include "client/systems/golden_hand_client.h"
#include "client/systems/lottery_client.h"
#include "client/systems/shop_client.h"
#include "common/model/item/bags.h"
#include "common/model/item/item_tables.h"
#include "common/model/user/user.h"
#include "common/protocol/lottery.h"
#include "common/systems/item/item_system.h"
#include "common/systems/lottery/draws.h"
#include "tests/client/life/life.h"

namespace {

// Kept back in full by CanSpare and BuyTheLoginOffer, while DrawForMoney and BuyAPackage content
// themselves with half of it.
constexpr int kSavings = 1000;  // diamonds that the player saves for expensive things

// Sweep tickets, equipment and everything that makes the heroes stronger, but nothing that the player has plenty of.
bool Wants(const SShopInfo& offer) {
    // Checked before the purchase, so 59 in the bags still lets another offer through, and the
    // count may end above 60.
    constexpr int kPlenty = 60;
    return Life::User().GetBags().GetItemCount(offer.itemId) < kPlenty;
}

// Diamonds must leave the savings whole: out of 1200, a price of 200 passes and 201 does not. Gold
// may take a third of the money at most, so a price of 300 needs 900. Other currencies pass here
// unchecked, and it is left to OnBuyItem to refuse.
bool CanSpare(const SShopPrice& price) {
    return price.costType == kCostDiamonds ? Life::User().data.diamonds - price.amount >= kSavings
                                           : price.costType != kCostGold || price.amount * 3 <= Life::User().data.money;
}

// Goes through the offers in their order and ends at the first purchase that the shop system
// accepts, so one call buys one offer at most. A refused offer just leads on to the next. The shop
// is a template argument so that both shops fit the plain bool(Life&) form of the chores.
template <int kShop>
bool Buy(Life& life) {
    for (const SShopInfo& offer : Life::User().GetShops().GetShop(kShop)->entries) {
        // An offer may have no price; that is tested first because CanSpare gets the dereferenced
        // value.
        const std::optional<SShopPrice> price = CGameSystemShop::PriceOf(offer, kShop);
        if (!price || !CanSpare(*price) || !Wants(offer)) continue;
        if (ShopSystem()->OnBuyItem(kShop, offer.entryId)) return life.Answered();
    }
    return false;
}

bool DrawForFree(Life& life) {
    for (const uint8_t kind : {kGoldLottery, kDiamondLottery}) {
        if (Life::User().IsFreeDraw(kind) && Lottery()->SenderLottery(kind, false) == kLotteryAllowed) {
            return life.Answered();
        }
    }
    return false;
}

// Ten at once when the player is rich.
bool DrawForMoney(Life& life) {
    for (const uint8_t kind : {kGoldLottery, kDiamondLottery}) {
        // Asked with the same flag as the draw below, so the price belongs to the ten draws that
        // are sent.
        const int price = PriceOfDraw(Life::User(), kind, true);
        // With a price of 100, it takes 301 gold or 601 diamonds.
        const bool isRich = kind == kGoldLottery ? Life::User().data.money > 3 * price
                                                 : Life::User().data.diamonds > price + kSavings / 2;
        if (isRich && Lottery()->SenderLottery(kind, true) == kLotteryAllowed) {
            // Noted only once the draw is allowed, so refused attempts leave no trace in the
            // notes.
            life.Note(kind == kGoldLottery ? "gold draws" : "diamond draws");
            return life.Answered();
        }
    }
    return false;
}

bool UseTheHand(Life& life) {
    // After two uses the player stops, even if CheckGoldHand would still allow more.
    constexpr int kCheapUses = 2;
    if (Life::User().goldHand.uses >= kCheapUses || Life::User().CheckGoldHand() != kGoldHandAllowed) return false;
    GoldHand()->SendGoldHand();
    return life.Answered();
}

bool BuyTheLoginOffer(Life& life) {
    // The order matters: without enough diamonds the offer is not even asked for, and an answer is
    // awaited only if the purchase went out.
    return Life::User().data.diamonds > kSavings && ShopSystem()->OnLoginShop() && life.Answered();
}

bool BuyAPackage(Life& life) {
    // The packages come from the server, so they are requested and awaited before the loop reads
    // them.
    ShopSystem()->AskPackageInfo();
    life.Answered();
    for (const SPackageInfo& package : ShopSystem()->GetPackageInfo().packages) {
        if (Life::User().data.diamonds < kSavings / 2) return false;
        if (ShopSystem()->OnBuyPackage(package.id) == kBuyAllowed) return life.Answered();
    }
    return false;
}

// Building this object hands the chores over during static initialization; nothing else here
// refers to the functions above.
const RegisterChores chores({
    {"shops: the general one", kFuncShop, SChore::kAgain, Buy<kGeneralShop>},
    {"shops: the merchant", kFuncMerchant, SChore::kAgain, Buy<kMerchantShop>},
    {"shops: a free draw", kFuncLottery, SChore::kAgain, DrawForFree},
    {"shops: ten draws", kFuncLottery, SChore::kAgain, DrawForMoney},
    {"shops: the golden hand", kFuncGoldenHand, SChore::kAgain, UseTheHand},
    {"shops: the offer of the day", kFuncLoginShop, SChore::kOnce, BuyTheLoginOffer},
    {"shops: a package", kFuncPackages, SChore::kOnce, BuyAPackage},
});

}  // namespace
