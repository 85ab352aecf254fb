#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "common/systems/arena/fight_room.h"
#include "common/systems/arena/fighters.h"
#include "common/world/wire.h"
#include "qo_lib/event.h"

class CGameCreature;
class CGameUser;
class CMap;

extern qo_lib::QoEventDefine EV_OrvikFightRoomState;  // OrvikFightRoom*, int EOrvikFightState
extern qo_lib::QoEventDefine EV_EnterPVPRoom;         // CGameUser*, int 1

enum EOrvikFightState : uint8_t {
    kOrvikPrepares = 1,  // for a second
    kOrvikRuns = 2,
    kOrvikDecided = 3,
    kOrvikClosed = 4,
    kOrvikTimeUp = 5,
};

constexpr uint8_t kNoWinner = 255;

// One arena fight: the players on both sides, and the winner. A side without players meets a system hero.
//
//     const auto room = std::make_shared<OrvikFightRoom>(lengthMs);
//     room->AddFighter(user, kOwnSide); ...  // each with the hero that represents the player
//     room->EnterFight(map, leftStations, rightStations, systemHero);
//     room->Tick(elapsedMs);  room->CreatureDead(creature);  room->LeaveFight(user);
//
// Its creator destroys it once it is closed, and before its users. A client's room only contains what the servers
// send: its level and the winner.
class OrvikFightRoom : public CFightRoom, public std::enable_shared_from_this<OrvikFightRoom> {
public:
    struct Station {
        uint16_t npcId = 0;
        bool isAlive = false;
        int32_t fury = 0;           // at the time of entering
        CGameUser* user = nullptr;  // until the player leaves
        const char* ai = nullptr;   // the AI that controls the hero; null while the player does
    };
    using Side = std::vector<Station>;

    struct SSystemHero {
        uint32_t npcId = 0;
        std::string name;
    };

    explicit OrvikFightRoom(int32_t lengthMs = 0);

    bool Serialize(qo_lib::QoPacket& packet);

    void AddFighter(CGameUser& user, int8_t side, const char* ai = nullptr);
    // Puts all heroes in their positions. The system hero appears when nobody is on the right side.
    void EnterFight(CMap& map, const Stations& left, const Stations& right, const SSystemHero& wanted);
    void Tick(uint32_t elapsedMs);
    void CreatureDead(const CGameCreature& creature);  // nothing for a stranger, or once it is decided
    void LeaveFight(CGameUser& user);                  // restores the hero; a player who leaves early counts as fallen
    void LeaveFight();                                 // all of them

    const Side& GetSide(int8_t side) const { return m_sides[side == 0 ? 0 : 1]; }
    bool IsDecided() const { return GetState() != kOrvikPrepares && GetState() != kOrvikRuns; }

    uint16_t averageLevel = 0;
    uint8_t winner = kNoWinner;  // a side
    int32_t firstValue = 0;      // only passed on
    int32_t secondValue = 0;

private:
    void OnState() override;
    void OnTimeUp() override { CheckWiner(); }

    void Enter(CMap& map, int8_t side, const Stations& stations, float attackRate);
    void EnterSystemHero(CMap& map, const qo_lib::QoVertex3& station, const SSystemHero& wanted);
    Station* FindStation(const CGameUser* user, int8_t& side);
    void PlayerDead(const CGameUser& user);
    void NpcDead();
    void CheckWiner();
    bool HasUsers() const;

    const int32_t m_lengthMs;
    Side m_sides[2];
    uint32_t m_systemHeroId = 0;
};
