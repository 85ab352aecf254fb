#pragma once

#include <cstdint>

#include "common/systems/arena/fighters.h"
#include "common/world/game_system.h"

class CGameUser;

inline constexpr char kLbsSystemName[] = "lbs";

// The results of rules and servers. Any other code means a problem with the network.
enum LBSError : uint8_t {
    kLbsOk = 0,
    kLbsLacksLevel = 100,       // for the hall
    kLbsNoMorePurchases = 101,  // today
    kLbsNoPurchases = 102,      // for the player's VIP level
    kLbsLacksDiamonds = 103,
    kLbsOpponentLacksLevel = 104,
    kLbsNoFightLeft = 105,
    kLbsGaveUp = 106,
    kLbsUnreachable = 107,  // the opponent is offline, fighting, or already challenged
};

constexpr int kLbsAnswerSeconds = 120;  // for a challenge

// The game system "lbs": duels with players nearby, five heroes against five. This is what both ends check; the fight
// itself stands in lbs_fight_room.h. Its settings and the fighters' stations come from the section "LBS".
class CGsLBSMgr : public CGameSystemImp {
    QO_CLASS(CGsLBSMgr)

public:
    bool Init(const qo_lib::QoIni& config) override;  // fails when a list of stations does not suit

    // Of the left and the right side. The ladder against absent players fights on them too.
    const Stations& GetLeftStations() const { return m_left; }
    const Stations& GetRightStations() const { return m_right; }

    static int GetHallLevel();
    static int GetLowestHeroLevel();
    static int GetFindLevel();      // players below it can be neither found nor challenged
    static uint8_t GetDayNumber();  // of free duels
    static uint32_t GetMapId();
    static int GetScore(bool won);  // the duel points for a fight

    static LBSError CheckEnterHall(const CGameUser& user);
    static LBSError CheckEnterFight(const CGameUser& user);
    static LBSError CheckBuy(const CGameUser& user);
    static int GetFightsLeft(const CGameUser& user);
    static int GetPrice(const CGameUser& user);  // of the next duel, in diamonds; 0 when none is sold

private:
    Stations m_left;
    Stations m_right;
};

CGsLBSMgr* LBSSystem_Shared();  // null without a world
