#pragma once

#include <array>
#include <cstdint>

#include "common/systems/arena/fight_room.h"
#include "common/systems/pve_orvik/top_info.h"
#include "common/world/events.h"
#include "qo_lib/object.h"

class CGameCreature;
class CGameUser;
class CMap;

extern qo_lib::QoEventDefine EV_PVEFightRoomState;  // PveOrvikFightRoom*, int EState
extern qo_lib::QoEventDefine EV_PVEMAXTopChange;    // CGameUser*, int the player's old and new best rank

// A fight on the ladder: a player's heroes against the defence that another has left. All of them are led by their AI.
//
//     user.pveOrvik.fightRoom = std::make_shared<PveOrvikFightRoom>(user, ownEntry, defenderEntry);
//     user.pveOrvik.fightRoom->EnterFight(map);
//
// The heroes are the player's own, so the map must outlive LeaveFight. On the client a room only holds the result.
class PveOrvikFightRoom : public CFightRoom, public qo_lib::QoObject {
public:
    enum EState : uint8_t { kRuns = 1, kDecided = 2, kClosed = 3, kTimeUp = 4 };
    enum EResult : uint8_t { kAttackerWon = 0, kDefenderWon = 1, kOpen = 255 };

    PveOrvikFightRoom();
    PveOrvikFightRoom(CGameUser& attacker, const PveOrvikTopInfo& own, const PveOrvikTopInfo& defender);

    void EnterFight(CMap& map);  // with the player's attack line-up
    void LeaveFight();           // the player leaves, and has lost if the fight isn't decided yet
    void CheckOver();            // closes the room when the player has left

    EResult GetResult() const { return m_result; }
    void SetResult(EResult result) { m_result = result; }

    // As each of the two will read of it, but for the outcome.
    const PveOrvikFightInfo& GetAttackersReport() const { return m_attackersReport; }
    const PveOrvikFightInfo& GetDefendersReport() const { return m_defendersReport; }

private:
    void OnState() override;
    void OnTimeUp() override;

    void EnterAttackers(float attackRate);
    void EnterDefenders(float attackRate);
    void Event_Die(CGameCreature* creature);
    bool HasFighters(int8_t side) const;

    CGameUser* m_attacker = nullptr;
    PveOrvikTopInfo m_own;
    PveOrvikTopInfo m_defender;
    CMap* m_map = nullptr;
    std::array<uint32_t, kLineUpSize> m_attackers{};  // object ids; 0 for an empty slot
    PveOrvikTopInfo::Defenders m_defenders;
    EResult m_result = kOpen;
    PveOrvikFightInfo m_attackersReport;
    PveOrvikFightInfo m_defendersReport;
};
