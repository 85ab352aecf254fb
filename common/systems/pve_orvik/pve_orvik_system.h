#pragma once

#include <cstdint>

#include "common/world/game_system.h"

class CGameUser;

// What the rules and the servers answer.
enum PveOrvikError : uint8_t {
    kPveOrvikOk = 0,
    kPveOrvikLacksLevel = 1,
    kPveOrvikLacksDiamonds = 2,
    kPveOrvikNoPurchaseLeft = 3,
    kPveOrvikNoFightLeft = 4,
    kPveOrvikCooling = 5,
    kPveOrvikRankChanged = 6,   // the opponent's rank, since the search
    kPveOrvikOpponentBusy = 7,  // the opponent is in a fight
    kPveOrvikSelfBusy = 8,
};

// The game system "pveorvik": a ladder on which one fights what absent players have left as their defence. This is what
// both ends check; the fight itself is a PveOrvikFightRoom. Its settings stand in the section "pveorvik" of
// game_special.ini.
class CGsPveOrvikMgr : public CGameSystemImp {
    QO_CLASS(CGsPveOrvikMgr)

public:
    bool Init(const qo_lib::QoIni& config) override;

    static int Setting(const char* key);

    static PveOrvikError CheckEnter(const CGameUser& user);
    static PveOrvikError CheckSearch(const CGameUser& user);
    static PveOrvikError CheckBuyNum(const CGameUser& user);
    static PveOrvikError CheckCanCool(const CGameUser& user);
    static PveOrvikError CheckCanFight(const CGameUser& user);

    static int GetFightsLeft(const CGameUser& user);        // today; below 0 after a change of the settings
    static int GetFightPrice(const CGameUser& user);        // of the next one bought, in diamonds; after its check
    static int GetPurchasesAllowed(const CGameUser& user);  // a day
};

CGsPveOrvikMgr* PveOrvikSystem_Shared();  // null without a world
