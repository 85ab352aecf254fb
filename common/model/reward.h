#pragma once

#include <cstdint>
#include <string>
#include <vector>

// Tables, scripts and messages name what a reward gives by one number, its code.
//
//     const SReward reward{code, count};
//     switch (reward.Kind()) {
//         case ERewardKind::Item: AddItem(reward.ItemId(), reward.count); ...
//
//     Grant({kRewardGold, 500});  Grant({itemId, 3});  Grant({HeroRewardCode(npcId), 1});

constexpr int32_t kRewardDiamonds = 1;
constexpr int32_t kRewardGold = 2;
constexpr int32_t kRewardExp = 3;
constexpr int32_t kRewardStamina = 4;
constexpr int32_t kRewardVipPoints = 5;

// Any other code up to this is an item's id; a higher one is a hero's npc id times this.
constexpr int32_t kHeroRewardFactor = 10000;

constexpr int32_t HeroRewardCode(int32_t npcId) {
    return npcId * kHeroRewardFactor;
}

enum class ERewardKind { None, Diamonds, Gold, Exp, Stamina, VipPoints, Item, Hero };

// So much of what a code names. Whether the tables know its item or hero is for the reader to ask.
struct SReward {
    int32_t code = 0;
    int32_t count = 0;

    ERewardKind Kind() const;  // None for a code below 1
    int32_t ItemId() const;    // 0 unless it is an item
    int32_t HeroId() const;    // the npc id; 0 unless it is a hero

    bool operator==(const SReward& other) const { return code == other.code && count == other.count; }
};

// From two lists separated by ";", as scripts and messages have them. A missing count is 1.
std::vector<SReward> PairRewards(const std::string& codes, const std::string& counts, int factor = 1);
std::string JoinCodes(const std::vector<SReward>& rewards);  // and back
std::string JoinCounts(const std::vector<SReward>& rewards);

// One for each code, in the order of their first appearance. What gives nothing is left out.
std::vector<SReward> AddUp(const std::vector<SReward>& rewards);
