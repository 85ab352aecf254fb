#pragma once

#include <memory>
#include <string>

#include "common/battle/battle_events.h"
#include "common/battle/release/game_target.h"
#include "qo_lib/object.h"

namespace qo_lib {
class QoVertex3;
}

class CEffectInstance;
class CMap;
class CReleaseAction;
class CSkillInstance;
struct SExprContent;

enum EReleaseType : int { kReleaseNone = 0, kReleaseSkill = 1, kReleaseEffect = 2, kReleaseMissile = 3 };
enum EReleaseResult : int { kResultNone = 0, kResultCompleted = 1, kResultInterrupted = 2, kResultCancelled = 3 };

struct SReleasePhases {
    bool preAct = false;
    bool loading = false;
    bool launch = false;
};

// The creatures that one strike reaches, by id.
struct STargetList {
    static constexpr int kMax = 30;

    // Finds those on the viewer's map within the radius around x, in the order of their ids.
    static STargetList Around(const CGameCreature& viewer, float x, int radius, bool withViewer, int max = kMax);

    void Add(const CGameCreature& creature);  // while there is room
    const uint32_t* begin() const { return ids.data(); }
    const uint32_t* end() const { return ids.data() + count; }

    std::array<uint32_t, kMax> ids{};
    int count = 0;
};

// Decides when a release continues. It pauses at the end of a phase until it is told to play on.
class IReleaseActionControl {
public:
    explicit IReleaseActionControl(EReleaseType mode) : m_mode(mode) {}
    virtual ~IReleaseActionControl() = default;

    virtual void Control_PreActBegin() {}
    virtual void Control_PreActEnd() = 0;
    virtual void Control_LoadingBegin() {}
    virtual void Control_LoadingEnd() = 0;
    virtual void Control_LaunchBegin() {}
    virtual void Control_LaunchEnd() {}

protected:
    CReleaseAction* m_release = nullptr;  // which owns the controller
    const EReleaseType m_mode;

    friend class CReleaseAction;
};

// One use of a skill, one active effect or one missile's hit, in up to three phases: the preparation
// (pre-act), the channel with its periodic duties (loading) and the strike (launch).
//
// Any statement or event handler may end it, so its owner frees it in a later tick. It belongs to its caster and
// never outlives it. It knows all other creatures by id.
class CReleaseAction : public qo_lib::QoObject {
    QO_CLASS(CReleaseAction)

public:
    enum ReleaseState { kIdle = 0, kPreAct = 1, kLoading = 2, kLaunch = 3, kEnded = 4 };

    static CReleaseAction* s_pGameCurrentReleaseAction;  // the innermost one whose code is running

    explicit CReleaseAction(std::unique_ptr<IReleaseActionControl> control);

    // The caster must have the skill or effect. Without "apply" it only keeps the time and sends the events of the
    // phases.
    bool Init(EReleaseType kind, uint32_t id, const SReleaseUltra* bonus, CGameCreature* caster,
              const SGameTarget& target, bool apply);

    void Play();  // enters the next phase
    void Pause() { m_playing = false; }
    void Tick(uint32_t elapsedMs);
    bool Stop(EReleaseResult result);  // false when it has already ended
    void PlayBack(double share);       // sets the preparation back by this share of its length
    void PlayBack(uint32_t runTime);
    void SetStateRunTime(uint32_t runTime) { m_runTime = runTime; }
    void SetApply(bool apply) { m_apply = apply; }
    void ClearTarget() { m_target = {}; }

    EReleaseType GetKind() const { return m_kind; }
    uint32_t GetId() const { return m_id; }
    CGameCreature* GetCaster() const { return m_caster; }
    CSkillInstance* GetSkill() const { return m_skill; }  // null for an effect
    CEffectInstance* GetEffect() const { return m_effect; }
    const SReleaseParam& GetParam() const { return *m_param; }  // after Init
    const SReleasePhases& GetPhases() const { return m_phases; }

    ReleaseState GetState() const { return m_state; }
    bool IsRunning() const { return m_state != kIdle && m_state != kEnded; }
    bool IsEnded() const { return m_state == kEnded; }
    EReleaseResult GetResult() const { return m_result; }
    uint32_t GetStateRunTime() const { return m_runTime; }
    uint32_t GetLoadingTime() const { return m_loadingTime; }
    float GetProgressRate() const;

    const SGameTarget& GetTarget() const { return m_target; }
    SGameTarget GetFinalTarget() const;  // also after the end, which makes GetTarget forget a creature
    const STargetList& GetTargets() const { return m_targets; }
    bool IsSingleTarget() const { return m_singleTarget; }
    DamageList& Damages() { return m_damages; }  // for the current strike, until its hits have been computed

    SExprContent MakeContent(CGameCreature* target);
    void _ExecuteStatement(EReleaseParam_Action list, CGameCreature* target, bool reverse = false);
    void _ExecuteStatement(EReleaseParam_Action list, const qo_lib::QoVertex3& position, bool reverse = false);

    // A row's values for the context's "self", including the bonus if there is one.
    static int32_t GetValue_UseFury(const SReleaseParam&, const SReleaseUltra*, const SExprContent&);
    static int32_t GetValue_MaxCount(const SReleaseParam&, const SReleaseUltra*, const SExprContent&);
    static int32_t GetValue_PreTime(const SReleaseParam&, const SReleaseUltra*, const SExprContent&);
    static int32_t GetValue_LoadingTime(const SReleaseParam&, const SReleaseUltra*, const SExprContent&);
    static int32_t GetValue_LoadingPeriod(const SReleaseParam&, const SReleaseUltra*, const SExprContent&);
    static int32_t GetValue_CDTime(const SReleaseParam&, const SReleaseUltra*, const SExprContent&);
    static int32_t GetValue_MinRange(const SReleaseParam&, const SReleaseUltra*, const SExprContent&);
    static int32_t GetValue_MaxRange(const SReleaseParam&, const SReleaseUltra*, const SExprContent&);
    static int32_t GetValue_TargetRadius(const SReleaseParam&, const SReleaseUltra*, const SExprContent&);
    static int32_t GetValue_DamagePhy(const SReleaseParam&, const SReleaseUltra*, const SExprContent&);
    static int32_t GetValue_DamageMagic(const SReleaseParam&, const SReleaseUltra*, const SExprContent&);
    static float GetValue_MissRate(const SReleaseParam&, const SReleaseUltra*, const SExprContent&);
    static float GetValue_BreakMissRate(const SReleaseParam&, const SReleaseUltra*, const SExprContent&);
    static SReleasePhases GetValue_ReleaseMode(const SReleaseParam&, const SReleaseUltra*, const SExprContent&);
    static SReleasePhases ReleaseModeToPreLoadingLaunch(int mode);

    // Targeting. All distances are measured along x.
    static constexpr int kLaunchTolerance = 100;
    static constexpr int kAnyDistance = 10000;
    static bool CheckTargetCreBenefit(const CGameCreature& caster, const CGameCreature& candidate,
                                      ETargetBenefit benefit);
    // "message", when given, receives the reason for the player.
    static bool CheckTarget(CGameCreature& caster, const SGameTarget& target, const SReleaseParam& param, int range,
                            std::string* message, int tolerance);
    // The target that a row with the type kTargetCreator or kTargetChild means.
    static SGameTarget GetRelative(const CGameCreature& caster, ETargetType type);

private:
    struct SStrike;

    void EnterPreAct();
    void TickPreAct(uint32_t elapsedMs);
    void EnterLoading();
    void TickLoading(uint32_t elapsedMs);
    bool IsListedDutyDue() const;
    bool HasLostItsVictim() const;
    void DoDuty();
    void EndLoading();
    void ReverseLoadingTemporaries();
    void EnterLaunch();
    bool IsTargetInReach();
    void End(EReleaseResult result);

    bool StrikesItself() const;
    float _GetExprMissRate();
    void Strike(const SStrike& lists);
    void NotifyAttacks();
    template <class Visit>
    void ForEachTarget(Visit visit) const;
    void Announce(qo_lib::QoEventDefine& event);

    void SearchMultiTargets();
    void SearchForMissile(int limit);
    void SearchAround();
    bool Accepts(CGameCreature& candidate);
    void KeepFittingTargets(int limit, bool onlyAhead);
    CGameCreature* FindTarget(uint32_t id) const;

    const std::unique_ptr<IReleaseActionControl> m_control;
    EReleaseType m_kind = kReleaseNone;
    uint32_t m_id = 0;
    CGameCreature* m_caster = nullptr;
    CSkillInstance* m_skill = nullptr;
    CEffectInstance* m_effect = nullptr;
    const SReleaseParam* m_param = nullptr;
    SReleaseUltra m_bonus;
    bool m_apply = true;

    SReleasePhases m_phases;
    uint32_t m_preTime = 1;
    uint32_t m_loadingTime = 0;
    uint32_t m_loadingPeriod = 0;

    ReleaseState m_state = kIdle;
    EReleaseResult m_result = kResultNone;
    bool m_playing = false;
    uint32_t m_runTime = 0;  // of the current phase
    uint32_t m_dutyCount = 0;
    bool m_temporariesApplied = false;

    SGameTarget m_target;
    SGameTarget m_forgottenTarget;
    STargetList m_targets;
    const CMap* m_field = nullptr;  // the map where they were searched for; only compared
    bool m_singleTarget = false;
    DamageList m_damages;
};
