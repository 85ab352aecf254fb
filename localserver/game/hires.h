#pragma once

#include <optional>
#include <vector>

#include "common/model/user/line_up.h"
#include "localserver/realm/stored.h"

namespace localserver {

// A hero that a player has hired from the family and paid for, but not used in a fight yet.
struct HiredHero {
    bool Serialize(QoPacket& packet);

    int32_t lineUpKind = kLineUpGeneral;  // whose fights may use the hero
    uint64_t memberId = 0;
    uint32_t heroId = 0;  // in npc.csv
    int32_t combat = 0;
    // the npc id and storage form of the hero: the servers' own copy, because no client's can be trusted
    std::vector<char> data;
    uint32_t callTime = 0;  // when the player last asked for the hero
};

// The hired heroes of all players. A hero that has been paid for waits until a fight uses it, so a failed start doesn't
// cost the price twice.
//
// The request for a fight doesn't say whether the hero takes part. But it follows immediately after the family's
// answer, so the hero doesn't take part in a fight that begins later.
//
//     std::optional<HiredHero> hired = GetRealm().features.Get<Hires>().Take(player.roleId, kLineUpTower);
class Hires : public Feature {
public:
    void Give(uint64_t roleId, HiredHero hero);
    // Whether that hero is already waiting for the player. If so, it now waits for this kind of fight, and is the next
    // to be used.
    bool Renew(uint64_t roleId, uint64_t memberId, uint32_t heroId, int32_t lineUpKind);
    size_t CountWaiting(uint64_t roleId) const;
    bool IsWaiting(uint64_t roleId, uint64_t memberId, uint32_t heroId) const;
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
