#pragma once

#include <cstdint>
#include <vector>

#include "common/systems/arena/fighters.h"
#include "common/world/game_system.h"

class CGameUser;

// The results of rules and servers, and the texts that the player sees for them in the hall.
enum OrvikError : uint8_t {
    kOrvikOk = 0,
    kOrvikNoFightsLeft = 1,
    kOrvikLacksLevel = 2,
    kOrvikLacksHero = 3,
    kOrvikWrongState = 4,
    kOrvikNotReady = 5,
    kOrvikNoPlayer = 6,
    kOrvikInvited = 7,  // good news
    kOrvikInvitationLapsed = 8,
    kOrvikPlayerBusy = 9,
    kOrvikKicked = 10,
    kOrvikBoughtAll = 12,
};

// The game system "orvik": teams of one, three or five players fight each other with one hero each, and all heroes get
// the same level. This is what client and servers both check. Its settings are in game_special.ini under [orvik],
// [orvikPos] and [pvp]. The rooms have their own headers.
class CGsOrvikMgr : public CGameSystemImp {
    QO_CLASS(CGsOrvikMgr)

public:
    bool Init(const qo_lib::QoIni& config) override;

    static int GetEnterHallLevel();
    static int GetEnterWaitLevel();   // of a hero
    static int GetFreeFights();       // a day
    static int32_t GetFightLength();  // in milliseconds
    static std::vector<int> GetSystemHeroes();
    const Stations& GetLeftStations() const { return m_left; }
    const Stations& GetRightStations() const { return m_right; }

    static OrvikError CheckEnterHall(const CGameUser& user);
    static OrvikError CheckHero(const CGameUser& user, int32_t heroSlot);
    virtual OrvikError CheckEnterWait(CGameUser& user) const;  // with the chosen hero
    OrvikError CheckStartFight(CGameUser& user) const;         // on the servers, which know the other players

    static int GetBuyPrice(const CGameUser& user);  // of the next fight; that of the last one when all have been bought

private:
    Stations m_left{};
    Stations m_right{};
};

CGsOrvikMgr* OrvikSystem_Shared();  // null without a world
