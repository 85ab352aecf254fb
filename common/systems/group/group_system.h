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

// The game system "group": heroes who are strong together. Once a player owns all heroes of a row of "group.csv", each
// of them carries a tenth of the group's value from fight to fight, as a CRosterBonus. Those who also stand on one
// field together get more of it for that fight.
//
// A player's groups lie in CGameUser::GetGroups. CheckGroup brings them up to date; call it after each change of them.
class CGsGroupMgr : public CGameSystemImp {
    QO_CLASS(CGsGroupMgr)

public:
    bool Init(const qo_lib::QoIni& config) override;

    EGroupError CheckEnter(const CGameUser& user) const;  // whether his level opens the groups
    EGroupError CheckUpLevel(const CGameUser& user, const GroupUserInfo& group) const;

    void CheckGroup(CGameUser& user) const;
    static GroupUserInfo* FindGroup(const CGameUser& user, uint16_t groupId);

    // Notes a bonus for one fight on the heroes whose group stands there whole; AddFightTemp applies it. In most modes
    // a share of it is withheld.
    void GetFightTemp(const std::vector<GroupUserInfo>& groups, const std::vector<CGameNpc*>& fighters,
                      bool full = false) const;
    // Copies of those groups that such a fight would reward, to send along with the heroes.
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
