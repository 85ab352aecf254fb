#pragma once

#include <array>
#include <cstdint>
#include <vector>

#include "common/systems/arena/fight_room.h"
#include "common/systems/arena/fighters.h"
#include "qo_lib/event.h"
#include "qo_lib/object.h"

class CGameCreature;
class CGameNpc;
class CGameUser;
class CMap;

extern qo_lib::QoEventDefine EV_LBSFightRoomState;  // LBSFightRoom*, int state
extern qo_lib::QoEventDefine EV_EnterLBSRoom;       // CGameUser*

// One duel. It borrows the map and the users, who must exist until they have left it.
//
//     const auto room = std::make_shared<LBSFightRoom>(asker, answerer);
//     room->EnterFight(*map);  // from then on it hears of the deaths there
//     room->Tick(elapsedMs);
//     room->LeaveFight(asker);
//
// Once it is decided or the time is up, the result doesn't change. A client's room has no users and only receives
// messages.
class LBSFightRoom : public CFightRoom, public qo_lib::QoObject {
public:
    enum EState : uint8_t {
        kFight = 1,
        kDecided = 2,
        kClosed = 3,
        kTimeUp = 4,
        kBroken = 5
    };  // the last: left at the start
    static constexpr int8_t kNoResult = -1;

    LBSFightRoom();
    LBSFightRoom(CGameUser& left, CGameUser& right);

    void EnterFight(CMap& map);
    void PlayerDead(const CGameNpc* hero);
    void LeaveFight(CGameUser& user);  // while it is fought, the other side wins
    void LeaveFight();                 // the heroes of both; they stay in the room
    void CheckOver();                  // it closes when both have left

    CGameUser* GetUser(int side) const { return m_users[side]; }  // null after leaving
    int GetSide(const CGameUser& user) const;                     // -1 for a stranger
    int8_t GetResult() const { return m_result; }                 // the side that has won, or kNoResult
    CMap* GetMap() const { return m_map; }

    // On a client.
    void SetResult(int8_t result) { m_result = result; }
    void FollowState(int32_t state);  // only the first end counts

private:
    static constexpr int kSides = 2;

    void OnState() override;
    void OnTimeUp() override;
    void Event_Die(CGameCreature* creature);

    void EnterSide(int side, const Stations& stations);
    static void TakeFromMap(const CGameUser& user);
    bool IsBeaten(int side) const;

    std::array<CGameUser*, kSides> m_users{};
    CMap* m_map = nullptr;
    int32_t m_leaveThreshold = 0;  // a timer above it: the fight has hardly begun
    int8_t m_result = kNoResult;
};
