/*
 * Asks the game's scripts for the numbers behind an absence reward, and answers with a default
 * when a call fails: no experience, VIP level 4 or no price.
 */
#include "common/systems/absence/absence_rules.h"

#include "common/model/user/user.h"
#include "common/script/call_script.h"

int AbsenceExp(int level, uint32_t seconds) {
    int exp = 0;
    const bool told = CallScript("GetLeaveTimeExp error: %s", "GetLeaveTimeExp", "ii:i", level, seconds, &exp);
    return told ? exp : 0;
}

int AbsenceVipNeeded() {
    constexpr int kUsual = 4;
    int level = 0;
    const bool told =
        CallScript("CGameUILayer::GetDoubleLeaveTimeExpVip error: %s", "GetDoubleLeaveTimeExpVip", ":i", &level);
    return told ? level : kUsual;
}

bool IsAbsenceOnOffer(const CGameUser& user) {
    return user.absence.exp != 0 && user.CanAddExp(1);
}

std::optional<int64_t> AbsencePrice(const CGameUser& user) {
    int price = 0;
    // The script is asked only while the offer stands, because && stops at the first false. A
    // price of 0 is still a price, unlike nullopt.
    const bool told =
        IsAbsenceOnOffer(user) &&
        CallScript("ShowLeaveTime::GetDoubleLeaveTimeExpDiamond error: %s", "GetDoubleLeaveTimeExpDiamond", "ii:i",
                   static_cast<int>(user.GetVipLevel()), static_cast<int>(user.absence.exp), &price);
    return told ? std::optional<int64_t>(price) : std::nullopt;
}
