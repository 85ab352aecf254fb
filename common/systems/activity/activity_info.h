#pragma once

#include <array>
#include <cstdint>
#include <map>
#include <string>
#include <vector>

#include "common/model/reward.h"

namespace qo_lib {
class QoPacket;
}

class CGameUser;

// A reward of an activity, for a value that has been reached or for a range of ranks.
struct SActivityReward {
    bool Serialize(qo_lib::QoPacket& packet);

    uint32_t bestRank = 0;
    uint32_t target = 0;  // the value, or the last rank
    std::string name;
    std::vector<SReward> rewards;
};

struct SActivityTopInfo {
    bool Serialize(qo_lib::QoPacket& packet);

    uint64_t playerId = 0;
    std::string name;
    uint32_t value = 0;
};

bool ACTIVITY_TOP_SORT(const SActivityTopInfo& a, const SActivityTopInfo& b);  // the higher value, then the lower id

// An event of limited time, as the server defines it: its period, texts, pictures and rewards.
struct SActivityInfo {
    // The pictures are kinds, which "Lua/activity.lua" turns into frames.
    struct SPictures {
        uint8_t list = 0;
        uint8_t banner = 0;
        uint8_t below = 0;  // beneath the content
        uint8_t ranking = 0;
    };

    bool Serialize(qo_lib::QoPacket& packet);  // with its id; not its ranking
    // The first three, and the player's own rank and value. The writer knows the whole ranking.
    bool SerializeTop(qo_lib::QoPacket& packet, const CGameUser* player);
    bool SerializeDB(qo_lib::QoPacket& packet);  // what a server keeps of it besides its definition

    uint32_t KeepUntil() const;  // until then its rewards can still be claimed
    const SActivityReward* FindReward(int key) const;
    const SActivityReward* GetRewardByTop(uint32_t rank) const;
    const SActivityTopInfo* FindTopInfo(uint64_t playerId) const;
    void SortTopInfo();

    uint64_t id = 0;
    SPictures pictures;
    bool hasRanking = false;
    uint8_t version = 0;
    uint32_t startTime = 0;
    uint32_t endTime = 0;
    uint8_t kind = 0;  // the lowest stands first in a list
    bool isClaimable = false;
    bool showsProgress = false;
    std::string name;
    std::string title;
    std::string extraText;
    std::string content;
    std::string progressLabel;
    std::map<int32_t, SActivityReward> rewards;

    // No screen shows these.
    std::array<int32_t, 6> spareNumbers{};
    std::array<std::string, 3> spareTexts;

    // What is not part of the definition.
    bool received = false;  // the definition is here
    bool settled = false;   // a server has posted the rewards of its ranking
    uint32_t keepUntil = 0;
    std::vector<SActivityTopInfo> top;
    uint32_t ownRank = 0;  // 0 for none
    uint32_t ownValue = 0;
    uint32_t topLockedUntil = 0;  // then the player may ask for the ranking again
};
