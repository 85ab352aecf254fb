#pragma once

#include "common/systems/mining/mine.h"
#include "common/systems/tower/hero_state.h"
#include "common/world/wire.h"

// A fighter's state after the fight, for the report.
struct SPlunderHeroInfo {
    static SPlunderHeroInfo Of(const CGameNpc& fighter, const SBabelHeroState& state);
    bool Serialize(qo_lib::QoPacket& packet);

    std::string picture;
    int16_t level = 0;
    SBabelHeroState state;
    int8_t star = 0;
    int8_t color = 0;
};

// The report of one fight for a mine.
struct CPlunderFightInfo {
    bool Serialize(qo_lib::QoPacket& packet);

    std::vector<SPlunderHeroInfo> attackers;
    std::vector<SPlunderHeroInfo> defenders;
};

// A raid on one of the player's mines.
struct CPlunderInfo {
    bool Serialize(qo_lib::QoPacket& packet);  // without the fights
    bool Save(qo_lib::QoPacket& out) { return SerializeStored(out); }
    bool Load(qo_lib::QoPacket& in) { return SerializeStored(in); }

    uint32_t id = 0;
    uint32_t time = 0;      // 0 in an empty entry
    bool repelled = false;  // the mine has been held
    uint8_t mineKind = 0;
    int16_t lostDiamonds = 0;
    int32_t lostReward = 0;

    uint64_t plundererId = 0;
    std::string name;
    std::string family;
    int16_t level = 0;
    int16_t headId = 0;

    std::vector<CPlunderFightInfo> fights;

private:
    bool SerializeStored(qo_lib::QoPacket& packet);
};

// The plunder that the player is carrying out.
struct CSelfPlunderInfo {
    struct Reward {
        uint8_t kind = 0;
        int16_t diamonds = 0;
        int32_t amount = 0;

        bool IsEmpty() const { return diamonds == 0 && amount == 0; }
        bool Serialize(qo_lib::QoPacket& packet) { return !(packet << kind << diamonds << amount).IsError(); }
    };

    bool SerializeInfo(qo_lib::QoPacket& packet);   // without a mine there are no enemies either
    bool SerializeFight(qo_lib::QoPacket& packet);  // the last one; reading adds it

    uint32_t targetId = 0;  // 0 for none
    uint32_t endTime = 0;
    Reward reward;
    CGsMiningInfoOne mine;
    std::vector<CPlunderFightInfo> fights;
};
