#pragma once

#include <cstdint>

#include "common/systems/mark/mark_record.h"
#include "common/world/game_system.h"

class CGameUser;

enum EMarkError : uint8_t {
    kMarkOk = 0,
    kMarkNotOpen = 1,  // the player's level is below "enter_level"
    kMarkLacksDiamonds = 3,
    kMarkLacksGold = 4,
    kMarkLacksItems = 5,
    kMarkLacksUserLevel = 6,
};

enum EMarkPlace : uint8_t { kLeftMark = 1, kRightMark = 2 };

struct SMarkPrice {
    int gold = 0;
    int items = 0;  // of the "item_id" in the settings
    int diamonds = 0;
};

// The game system "mark": a player's two engravings, which strengthen all the player's heroes as a CRosterBonus. Their
// settings are in game_special.ini under [mark], their growth in the scripts, and the bonuses of their levels in
// markAttr.csv.
//
// The changes do the same on both ends, including the heroes. They change nothing for a place without a mark.
class CGsMarkMgr : public CGameSystemImp {
    QO_CLASS(CGsMarkMgr)

public:
    static constexpr int kTypes = 7;

    bool Init(const qo_lib::QoIni& config) override;

    static int Setting(const char* key);
    static MarkUserInfo* FindMark(const CGameUser& user, int place);  // null for any other place than the two

    static EMarkError CheckEnter(const CGameUser& user);
    static EMarkError CheckUpLevel(const CGameUser& user, const MarkUserInfo& mark);
    static EMarkError CheckWash(const CGameUser& user, const MarkUserInfo& mark, uint8_t mode);  // an EMarkWash

    static void Engrave(CGameUser& user, int place, uint8_t type);
    static void Clear(CGameUser& user, int place);
    static void RaiseLevel(CGameUser& user, int place);
    static void SettleWash(CGameUser& user, int place, bool keep);  // once for each wash

    // The results of the script. When it fails, nothing is due and the entries stay as they are.
    static int GetMarkUpNeedLevel(int markLevel);  // of the player, for the mark's next level
    static SMarkPrice GetMarkUpCost(int markLevel);
    static int GetMarkClearCost(int markLevel);  // in diamonds
    static SMarkPrice GetMarkWashCost(int markLevel);
    static int GetMarkWashAttr(uint8_t mode, int washedValue, int potential, int markLevel);  // what a wash offers
    static void GetMarkAttrType(MarkUserInfo& mark);
    static void GetMarkAttrPotential(MarkUserInfo& mark);
    static void GetMarkAttrAttr(MarkUserInfo& mark);

private:
    static bool HasItems(const CGameUser& user, int count);
};

CGsMarkMgr* MarkSystem_Shared();  // null without a world
