#pragma once

#include <array>
#include <cstdint>
#include <string>
#include <vector>

#include "common/model/creature/owned_npc.h"
#include "common/model/record/record_io.h"
#include "common/model/user/shown_team.h"
#include "common/systems/group/group_record.h"
#include "common/systems/mark/mark_record.h"

// A hero in the report of a fight.
struct PveOrvikHeroInfo {
    void SetDate(const CGameNpc& hero);
    bool Serialize(qo_lib::QoPacket& packet) { return !(packet << head << level << stars << color).IsError(); }

    std::string head;
    int16_t level = 0;
    int8_t stars = 0;
    int8_t color = 0;
    uint8_t camp = 0;  // does not travel
};

// The report of a fight, as one of the two sees it.
struct PveOrvikFightInfo {
    enum ESide : uint8_t { kAttacked = 0, kDefended = 1 };

    bool Serialize(qo_lib::QoPacket& packet);

    std::string opponent;
    std::string head;
    int16_t level = 0;
    int32_t opponentRank = 0;  // both ranks are those before the fight
    int32_t ownRank = 0;
    uint32_t time = 0;
    uint8_t side = kAttacked;
    bool isWon = false;
    int32_t rankChange = 0;  // the number of ranks gained, or lost when negative
    std::vector<PveOrvikHeroInfo> ownHeroes;
    std::vector<PveOrvikHeroInfo> opponentHeroes;
};

// A player on the ladder, with everything that is needed to fight their defence while they are away.
class PveOrvikTopInfo {
public:
    using Defenders = std::array<COwnedNpc, kLineUpSize>;

    // Copies the player's identity and defence. Rank and reports stay.
    void SetUser(CGameUser& user, const LineUp& defence);
    // The heroes themselves, or new ones like them when none are stored. They have the bonus from the player's marks.
    Defenders MakeDefenders() const;
    std::vector<GroupUserInfo> GetFightGroups() const;  // with what they give

    // The parts of its forms. Clients get the first three.
    bool _SerializeBase(qo_lib::QoPacket& packet) { return !(packet << power << rank).IsError(); }
    bool _SerializeBaseDB(qo_lib::QoPacket& packet);
    bool _SerializeSelfHero(qo_lib::QoPacket& packet) { return !(packet << team).IsError(); }
    bool _SerializeHeroInfo(qo_lib::QoPacket& packet);
    bool _SerializeMark(qo_lib::QoPacket& packet);
    bool _SerializeFightInfo(qo_lib::QoPacket& packet);
    bool _SerializeGroup(qo_lib::QoPacket& packet);

    uint64_t id = 0;
    std::string name;
    std::string head;  // a frame
    int16_t level = 0;
    int32_t power = 0;  // of the defence
    int32_t rank = 0;
    int32_t vipLevel = 1;   // as CGameUser::GetVipLevel
    float fightPower = 0;   // the same power; it travels besides
    std::string powerText;  // and is shown with the team
    ShownTeam team;
    std::vector<char> heroes;  // the five as COwnedNpc::SerializeOptional reads them, or nothing
    std::array<MarkUserInfo, 2> marks;
    std::vector<GroupUserInfo> groups;
    std::vector<PveOrvikFightInfo> fights;  // the latest, oldest first
};
