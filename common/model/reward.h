#pragma once

#include <cstdint>
#include <string>
#include <vector>

// Tables, scripts and messages name a reward with a single number, its code.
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

// Any other code up to this one is an item's id. A higher one is a hero's npc id multiplied by this.
constexpr int32_t kHeroRewardFactor = 10000;

constexpr int32_t HeroRewardCode(int32_t npcId) {
    return npcId * kHeroRewardFactor;
}

enum class ERewardKind { None, Diamonds, Gold, Exp, Stamina, VipPoints, Item, Hero };

// A code and an amount. The reader must check whether the tables know its item or hero.
struct SReward {
    int32_t code = 0;
    int32_t count = 0;

    ERewardKind Kind() const;  // None for a code below 1
    int32_t ItemId() const;    // 0 unless it is an item
    int32_t HeroId() const;    // the npc id; 0 unless it is a hero

    bool operator==(const SReward& other) const { return code == other.code && count == other.count; }
};

// From two lists separated by ";", the form that scripts and messages use. A missing count is 1.
std::vector<SReward> PairRewards(const std::string& codes, const std::string& counts, int factor = 1);
std::string JoinCodes(const std::vector<SReward>& rewards);  // back into that form
std::string JoinCounts(const std::vector<SReward>& rewards);

// One entry for each code, in the order of their first appearance. Entries that give nothing are left out.
std::vector<SReward> AddUp(const std::vector<SReward>& rewards);
