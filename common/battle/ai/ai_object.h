#pragma once

#include <array>
#include <optional>
#include <string>
#include <string_view>

#include "common/battle/ai/fsm.h"
#include "qo_lib/event.h"

class CGameCreature;
class CGameNpc;
class CSkillInstance;
struct SGameTarget;

// Something that has happened to a creature, as its AI is told.
struct SMsg {
    enum Id {
        kKill = 1001,        // the dead, the killer
        kBeAttacked = 1002,  // the attacker, the attacked
        kBeDamaged = 1003,   // the attacker, the damaged, the damage
        kBeHealed = 1004,    // the healer, the healed, the amount
    };

    CGameCreature* GetCreature(int index) const { return arguments[index].As<CGameCreature*>(); }
    int32_t GetAmount() const { return arguments[2].As<int32_t>(); }

    int id = 0;
    int argumentCount = 0;
    std::array<qo_lib::QoArg, 3> arguments;
};

// Decides what a hero or monster does by itself in a free fight. It stands idle, patrols until it sees a foe, fights,
// or walks to where the player has sent it.
//
// The AI manager owns it. Any of its actions may end it, so a deleted AI stays in memory until the manager's next pass.
// Times are those of GetLocalMSecond.
class CAIObject : public CFsm {
public:
    enum EDecision { kWait = 0, kApproach = 2, kNormalAttack = 3, kUseSkill = 4, kStepAway = 5 };

    struct SDecision {
        EDecision kind = kWait;
        uint32_t skillId = 0;
        uint32_t targetId = 0;
        float moveX = 0;
        int keepDistance = 0;
    };

    CAIObject(std::string kind, CGameNpc& npc) : m_npc(npc), m_kind(std::move(kind)) {}

    virtual bool OnCreate();  // prepares it for a fight; until then it does nothing
    void Exit() override;     // separates it from its creature
    bool IsValid();           // it may act now
    virtual bool OnMessage(const SMsg& message);

    bool GoState(std::string_view name);  // "Idle", "Combat" or "Patrol"
    void SetUserMovePos(float x);
    bool IsUserMoving() const { return IsState(m_userMove); }

    const std::string& GetKind() const { return m_kind; }
    const SDecision& GetDecision() const { return m_decision; }
    CGameCreature* GetFirstAtt() const;

    virtual CGameCreature* ScanTar() { return nullptr; }
    virtual void AttackMode(CGameCreature& target, bool skillsOnly);  // decides
    void Attack(CGameCreature& target);                               // carries out the decision

    bool switchedOff = false;      // while a battle screen or a mode controls the creature
    bool bigSkillFirst = true;     // a clever AI casts its ultimate without being asked
    bool bigSkillPending = false;  // or once, when the player asks for it

protected:
    void ExecuteStateInit() override { GotoState(m_idle); }
    virtual void ExecuteStateIdle() { GotoState(m_patrol); }
    virtual void ExecuteStatePatrol();
    virtual void ExecuteStateCombat();

    bool IsAtEase() const { return IsState(m_idle) || IsState(m_patrol); }
    void StopWalking();

    bool DecideToTurn(const CGameCreature& target);  // begins a decision; true when the target is behind the creature
    void DecideNormalAttack(const CGameCreature& target);
    bool HasJustUsedSkill() const;
    bool IsTooEarlyFor(CSkillInstance& skill) const;
    void UseSkill(CSkillInstance& skill, const SGameTarget& target);

    CGameNpc& m_npc;

private:
    void ExecuteStateUserMove();
    bool IsAwake() const;
    CGameCreature* GetCurrTar();
    bool DecideSkill(const CGameCreature& target);
    bool CanUseOn(CSkillInstance& skill, const CGameCreature& target) const;
    std::optional<float> GetTracePos(const CGameCreature& target);  // turns towards it, unless it is near enough
    void UseDecidedSkill(const CGameCreature& target);

    CStateTm<CAIObject> m_idle{"Idle", this, &CAIObject::ExecuteStateIdle};
    CStateTm<CAIObject> m_patrol{"Patrol", this, &CAIObject::ExecuteStatePatrol};
    CStateTm<CAIObject> m_combat{"Combat", this, &CAIObject::ExecuteStateCombat};
    CStateTm<CAIObject> m_userMove{"UserMove", this, &CAIObject::ExecuteStateUserMove, &CAIObject::StopWalking};

    const std::string m_kind;
    bool m_ready = false;
    SDecision m_decision;
    uint32_t m_frozenUntil = 0;  // 0 means never for these two
    uint32_t m_lastSkillUse = 0;
    uint32_t m_firstAttackerId = 0;
    float m_userMoveX = 0;
};
