/*
 * Gets a day's reward codes and counts from a script as two lists in text form, and pairs them by
 * position.
 */
#include "common/systems/seven_days/day_gifts.h"

#include "common/data/columns.h"
#include "common/script/call_script.h"

std::optional<std::vector<SReward>> DayGift(int day) {
    constexpr size_t kMostRewards = 5;
    const char* codes = nullptr;
    const char* counts = nullptr;
    // The script counts days from 1, so day 0 asks for 1.
    const bool told =
        CallScript("Explore::GetDay7Data script error: %s", "GetDay7Data", "i:ss", day + 1, &codes, &counts);
    if (!told || !codes || !counts) return std::nullopt;

    const std::vector<int> codeList = SplitList<int>(codes);
    const std::vector<int> countList = SplitList<int>(counts);
    // Lists of different lengths can't be paired, so there is no gift at all.
    if (codeList.size() != countList.size()) return std::nullopt;
    std::vector<SReward> gift;
    for (size_t i = 0; i < codeList.size() && i < kMostRewards; ++i) gift.push_back({codeList[i], countList[i]});
    return gift;
}
