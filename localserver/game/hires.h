#pragma once

#include <optional>
#include <vector>

#include "common/model/user/line_up.h"
#include "localserver/realm/stored.h"

namespace localserver {

// A hero whom a player has hired from his family, paid for and not yet taken into a fight.
struct HiredHero {
    bool Serialize(QoPacket& packet);

    int32_t lineUpKind = kLineUpGeneral;  // whose fights may take him
    uint64_t memberId = 0;
    uint32_t heroId = 0;  // in npc.csv
    int32_t combat = 0;
    std::vector<char> data;  // his npc id and storage form: the servers' copy, since no client's is believed
    uint32_t callTime = 0;   // when the player last asked for him
};

// The hired heroes of all players. Whoever has been paid waits until a fight takes him, so a start that has led nowhere
// is not paid twice.
//
// The request for a fight does not say whether he goes along. But it follows at once when the family has given him, so
// he lets any later fight begin without him.
//
//     std::optional<HiredHero> hired = GetRealm().features.Get<Hires>().Take(player.roleId, kLineUpTower);
class Hires : public Feature {
public:
    void Give(uint64_t roleId, HiredHero hero);
    // Whether that one waits for him already; then he is for this kind of fight now, and the next to be taken.
    bool Renew(uint64_t roleId, uint64_t memberId, uint32_t heroId, int32_t lineUpKind);
    std::optional<HiredHero> Take(uint64_t roleId, int32_t lineUpKind);  // a fight of that kind begins

private:
    bool Start() override { return true; }

    struct Group {
        bool Serialize(QoPacket& packet);

        std::vector<HiredHero> heroes;  // the latest last
    };

    Stored<Group> m_waiting{*this, "waiting"};  // by role
};

}  // namespace localserver
