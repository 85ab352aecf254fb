#pragma once

#include <cstdint>
#include <vector>

#include "common/systems/group/group_record.h"
#include "common/world/game_system.h"

class CGameCreature;
class CGameNpc;
class CGameUser;

enum EGroupError {
    kGroupOk = 0,
    kGroupAtTopLevel = 1,
    kGroupLacksHero = 2,
    kGroupLacksColor = 3,
    kGroupLacksLevel = 5,
};

// The game system "group": heroes who are strong together. Once a player has all heroes of a row of "group.csv", each
// of them always has a tenth of the group's value, as a CRosterBonus. When they all fight together, they
// get more of it for that fight.
//
// A player's groups are in CGameUser::GetGroups. CheckGroup updates them; call it after every change to them.
class CGsGroupMgr : public CGameSystemImp {
    QO_CLASS(CGsGroupMgr)

public:
    bool Init(const qo_lib::QoIni& config) override;

    EGroupError CheckEnter(const CGameUser& user) const;  // whether the player's level unlocks the groups
    EGroupError CheckUpLevel(const CGameUser& user, const GroupUserInfo& group) const;

    void CheckGroup(CGameUser& user) const;
    static GroupUserInfo* FindGroup(const CGameUser& user, uint16_t groupId);

    // Adds a bonus for one fight to the heroes whose group is complete there; AddFightTemp applies it. Most modes give
    // only a part of it.
    void GetFightTemp(const std::vector<GroupUserInfo>& groups, const std::vector<CGameNpc*>& fighters,
                      bool full = false) const;
    // How much more each hero of a group with this value has in most fights beside all the others.
    static int GetValueInFight(int value);
    // Copies of the groups that would get a bonus in such a fight, to send them along with the heroes.
    static std::vector<GroupUserInfo> GetSaveTemp(const std::vector<GroupUserInfo>& groups,
                                                  const std::vector<CGameNpc*>& heroes);

    // What the script says. Rates are in percent.
    static int GetGroupNeedColor(uint16_t groupId, int level);      // of every hero for the next level; 0 at the top
    static double GetGroupSuccessRate(uint32_t itemId, int level);  // that one piece of the material adds
    static double GetGroupSuccessRatio(double rate);                // the chance that such a sum gives
    static double GetGroupLucky(int level, double rate);            // the luck that a failure leaves
    static int GetGroupAttrType(uint16_t groupId);                  // a code of DealNpcAttrChange
    static int GetGroupAttrAttr(uint16_t groupId, int level);       // the value

private:
    void OnRosterChanged(CGameUser* user);
    void OnLevelUp(CGameCreature* creature);
};

CGsGroupMgr* GroupSystem_Shared();  // null without a world
