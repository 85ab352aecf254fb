// What the player buys with real money after a while, and what that unlocks. Codes replace the store.

#include "client/systems/gift_code_client.h"
#include "client/systems/shop_client.h"
#include "common/data/income_tables.h"
#include "common/model/user/user.h"
#include "common/systems/recharge/user_recharge.h"
#include "tests/client/life/life.h"

namespace {

constexpr int kStays = 28;  // from this level on

// Compares the diamonds before and after, because a reply alone doesn't show that the code was
// accepted.
bool Redeem(Life& life, const char* code) {
    const int before = Life::User().data.diamonds;
    GiftCodes()->SendDuiHuan(code);
    return life.Answered() && Life::User().data.diamonds > before;
}

bool UseAGiftCode(Life& life) {
    // The code is sent last, after the day and the note have been checked. The note made below
    // serves as the memory that it has been used.
    if (life.day > 1 || life.notes.count("gift codes") || !Redeem(life, "HEARTH")) return false;
    life.Note("gift codes");
    return true;
}

bool BuyAMonthCard(Life& life) {
    // A card runs as long as its end lies in the future. The code is sent only if none runs and
    // the level is reached, so cards don't overlap.
    const bool hasCard = Life::User().GetRecharge().GetMonthRecharge().endTime > GetServerTime();
    return Life::User().GetLevel() >= kStays && !hasCard && Redeem(life, "PAY9");
}

bool BuyTheGrowthFund(Life& life) {
    ShopSystem()->Send_OpenGrowth();
    life.Answered();
    // Success is read from the player's own data after the answer, not from the request.
    return ShopSystem()->Send_BuyGrowth() && life.Answered() && Life::User().growthFund.bought;
}

bool TakeFromTheGrowthFund(Life& life) {
    for (const uint8_t type : {SGrowth::kByLevel, SGrowth::kByBuyers}) {
        // Tries the payments one by one and stops at the first that Send_GetGrowth accepts. Those
        // by level come before those by buyers.
        for (const SGrowth* payment : GetAllGrow(type)) {
            if (ShopSystem()->Send_GetGrowth(payment->id)) return life.Answered();
        }
    }
    return false;
}

bool BuyAVipPack(Life& life) {
    for (int level = 1; level < Life::User().GetVipLevel(); ++level) {
        if (ShopSystem()->OnSendVipPacks(level) == kBuyAllowed) return life.Answered();
    }
    return false;
}

const RegisterChores chores({
    {"payments: a gift code", kFuncGiftCode, SChore::kOnce, UseAGiftCode},
    {"payments: a month card", kFuncRecharge, SChore::kOnce, BuyAMonthCard},
    {"payments: the growth fund", kFuncGrowthFund, SChore::kOnce, BuyTheGrowthFund},
    {"payments: out of the growth fund", kFuncGrowthFund, SChore::kAgain, TakeFromTheGrowthFund},
    {"payments: a VIP pack", kFuncRecharge, SChore::kAgain, BuyAVipPack},
});

}  // namespace
