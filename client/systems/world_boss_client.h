#pragma once

#include <optional>

#include "client/core/opening_answer.h"
#include "client/scene/battle/mode_fight.h"
#include "common/protocol/world_boss.h"
#include "common/systems/world_boss/world_boss_system.h"
#include "qo_lib/event.h"

class CGameCreature;
class CMap;

extern qo_lib::QoEventDefine CEV_WORLD_BOSS;        // the answer to every request: how it stands with the boss
extern qo_lib::QoEventDefine CEV_WORLD_BOSS_OWN;    // the player's rank, gold or reward is another
extern qo_lib::QoEventDefine CEV_WORLD_BOSS_ERROR;  // int EWorldBossError

// The world boss on the client: it sends requests, runs the player's fights and reports their damage to the boss.
//
// The boss is a creature of the fight's map. Only its id is kept, and a boss that is gone counts as dead.
class CGsWorldBossMgrClt : public CGsWorldBossMgr {
    QO_CLASS(CGsWorldBossMgrClt)

public:
    bool Init(const qo_lib::QoIni& config) override;
    void Exit() override { ClearRanking(); }

    void Send_OpenWorldBoss(bool waits = false);  // the answer opens the window
    void LeaveLair() { m_lair.Leave(); }          // but not after this
    void Send_StartFight(const SFightTeam& team);
    void Send_EndFight();  // nothing unless one is fought
    void Send_CoolTime() const;
    void Send_UpPower(EWorldBossPower kind) const;
    void Send_GetReward() const;

    bool CanFight() const { return m_canFight; }  // otherwise GetWait() gives the reason
    const SWorldBossWait& GetWait() const { return m_wait; }
    const SWorldBossFight& GetFight() const { return m_fight; }        // its rank and damage hold at any time
    const WorldBossRanking* GetUserRank(const CGameUser& user) const;  // the player's row among the best, or null
    void ClearRanking() { m_wait.best.clear(); }
    bool HasReward() const { return m_hasReward; }

    float GetWorldBossHpRate();                          // in percent
    int32_t GetFightDamage() const { return m_damage; }  // of the latest fight
    uint32_t GetCountedDamage() const;                   // the same, as the server has counted it, once it has

private:
    void RC_WaitInfo(CGameUser&, SWorldBossWait wait);
    void RC_FightInfo(CGameUser& user, const SWorldBossFight& fight);
    void RC_StartFight(CGameUser&, Result<EWorldBossError, SSentFighters> fighters);
    void RC_RewardState(CGameUser&, bool hasReward);
    void RC_SelfTopInfo(CGameUser&, int32_t rank, uint32_t damage);
    void RC_EndFight(CGameUser& user, uint32_t gold);
    void Event_Damage(CGameCreature* victim, CGameCreature* attacker, int32_t damage);
    void Event_LeaveMap() { m_bossId = 0; }

    void EndWaiting() const;
    void EnterFight(CFightCopies copies, const SFightTeam& team);
    void AddBoss(CMap& map, int npcId);
    int32_t ReadBossHp();

    COpeningAnswer m_lair;
    SWorldBossWait m_wait;
    SWorldBossFight m_fight;
    bool m_canFight = false;
    bool m_hasReward = false;
    std::optional<SFightTeam> m_awaitedTeam;  // a request to fight that hasn't been answered yet
    uint32_t m_bossId = 0;                    // while it is fought
    int32_t m_startHp = 0;
    int32_t m_damage = 0;
    uint32_t m_damageBefore = 0;  // of all previous fights against this boss
};

CGsWorldBossMgrClt* WorldBossSystem();  // null without a world
