/*
 * Interprets reward codes and converts lists of rewards from and to text. One number tells both
 * the kind of a reward and its item or hero, and Kind is the single place that decides between
 * them. PairRewards builds a list from two parallel texts, the Join functions write such texts,
 * and AddUp merges equal codes.
 */
#include "common/model/reward.h"

#include <algorithm>

#include "common/data/columns.h"
#include "common/model/arithmetic.h"

namespace {

std::string Join(const std::vector<SReward>& rewards, int32_t SReward::*number) {
    std::string text;
    for (const SReward& reward : rewards) text += (text.empty() ? "" : ";") + std::to_string(reward.*number);
    return text;
}

}  // namespace

ERewardKind SReward::Kind() const {
    switch (code) {
        case kRewardDiamonds:
            return ERewardKind::Diamonds;
        case kRewardGold:
            return ERewardKind::Gold;
        case kRewardExp:
            return ERewardKind::Exp;
        case kRewardStamina:
            return ERewardKind::Stamina;
        case kRewardVipPoints:
            return ERewardKind::VipPoints;
    }
    // The special codes had to be tested before this, since the ranges here would claim them as
    // well. A code equal to the factor still is an item.
    if (code <= 0) return ERewardKind::None;
    return code > kHeroRewardFactor ? ERewardKind::Hero : ERewardKind::Item;
}

int32_t SReward::ItemId() const {
    return Kind() == ERewardKind::Item ? code : 0;
}

int32_t SReward::HeroId() const {
    // The division drops the remainder, so 3 * kHeroRewardFactor + 7 also gives hero 3.
    return Kind() == ERewardKind::Hero ? code / kHeroRewardFactor : 0;
}

std::vector<SReward> PairRewards(const std::string& codes, const std::string& counts, int factor) {
    const std::vector<int> amounts = SplitList<int>(counts);
    std::vector<SReward> rewards;
    for (const int code : SplitList<int>(codes)) {
        // The number of rewards so far is the index of the current code. Codes 11, 12, 13 with
        // counts 5, 2 and a factor of 3 give 15, 6 and 3, as a missing count is 1. The product is
        // computed in 64 bits, so it can't overflow before Saturate.
        const int64_t count = rewards.size() < amounts.size() ? amounts[rewards.size()] : 1;
        rewards.push_back({code, Saturate(count * factor)});
    }
    return rewards;
}

std::string JoinCodes(const std::vector<SReward>& rewards) {
    return Join(rewards, &SReward::code);
}

std::string JoinCounts(const std::vector<SReward>& rewards) {
    return Join(rewards, &SReward::count);
}

std::vector<SReward> AddUp(const std::vector<SReward>& rewards) {
    std::vector<SReward> sums;
    for (const SReward& reward : rewards) {
        if (reward.Kind() == ERewardKind::None || reward.count <= 0) continue;
        const auto sum = std::find_if(sums.begin(), sums.end(),
                                      [&reward](const SReward& other) { return other.code == reward.code; });
        if (sum == sums.end()) {
            sums.push_back(reward);
        } else {
            // Sums stay in the order in which their codes first appear: 2 of code 7, 1 of code 9
            // and 3 of code 7 become 5 of code 7 and 1 of code 9.
            sum->count = Saturate(int64_t{sum->count} + reward.count);
        }
    }
    return sums;
}
