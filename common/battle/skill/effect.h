#pragma once

#include <array>
#include <memory>
#include <string>
#include <vector>

#include "common/battle/release/release_action.h"

// Something that has happened to the holder of an effect.
enum ETrigger {
    kTriggerDie = 1,
    kTriggerBeMiss = 2,  // its attack was dodged
    kTriggerAttack = 3,
    kTriggerBeAttack = 4,
    kTriggerMiss = 5,  // the holder has dodged
    kTriggerCritical = 6,
    kTriggerBeCritical = 7,
    kTriggerCount
};

// One row of "effect.csv".
struct CEffectClass {
    int GetResistKind() const { return param.special; }  // 0 means that it can't be resisted

    int id = 0;
    std::string name;   // floats above the holder, unless it is empty
    uint16_t type = 0;  // 0 for none
    uint16_t level = 0;
    ExprList addConditions;
    bool overlays = false;  // replaces the effects of its type, unless one of them has a higher level
    ExprList addAction;
    ExprList endAction;
    bool endsOnDeath = false;
    bool endsOnMove = false;
    bool endsOnBeAttacked = false;
    bool endsOnAttack = false;
    bool endsWithBattle = false;
    SReleaseParam param;
    int triggerTotal = 0;
    bool triggerCountsMiss = false;
    std::array<ExprList, kTriggerCount> selfTriggers;
    std::array<ExprList, kTriggerCount> targetTriggers;  // run on the other creature of the event
    std::string graphEffect;
    std::string graphEffectLink;
};

// A buff or debuff on a creature. Its release controls its life: the loading time is its duration, and the duties are
// its ticks.
class CEffectInstance : public qo_lib::QoObject {
    QO_CLASS(CEffectInstance)

public:
    void Reset();
    const CEffectClass* GetEffectClass() const { return m_class.get(); }  // never null in a container
    int32_t GetParam(int index) const { return index == 0 || index == 1 ? params[index] : 0; }
    bool IsRunning() const { return release && release->IsRunning(); }
    void Tick(uint32_t elapsedMs);

    bool Serialize(qo_lib::QoPacket& packet);
    bool SerializeAppearance(qo_lib::QoPacket& packet);

    uint16_t id = 0;
    std::array<int32_t, 2> params{};
    std::unique_ptr<CReleaseAction> release;  // attached when the effect is added
    uint32_t remainingTime = 0;               // as the server has told it
    int32_t remainingTriggers = 0;
    uint32_t casterId = 0;
    int32_t casterLevel = 1;

private:
    friend class CEffectContainer;
    friend class CGsSkill;

    bool SerializeFields(qo_lib::QoPacket& packet, bool withProgress);

    std::shared_ptr<const CEffectClass> m_class;  // keeps the table in memory, because creatures may outlive the system
    uint64_t m_place = 0;                         // increases with each effect that the container gets
    bool m_leaving = false;
};

// The effects of one creature, in the order in which they were added.
//
// Their statements may add and remove effects at any time, so a removed effect stays in memory until the next tick.
// Call Destroy before deleting the container.
class CEffectContainer : public qo_lib::QoObject {
    QO_CLASS(CEffectContainer)

public:
    static constexpr int kResistAll = 100;  // the resistance that counts against every effect

    explicit CEffectContainer(CGameCreature* holder = nullptr) : m_holder(holder) {}
    ~CEffectContainer() override;

    void Destroy() { ClearEffect(true); }
    void Tick(uint32_t elapsedMs);
    bool SerializeAppearance(qo_lib::QoPacket& packet);

    // Also true when the holder already has that effect and keeps it.
    bool AddEffect(std::unique_ptr<CEffectInstance> effect, EDamageReason reason, bool check);
    bool AddEffect(uint32_t id, CGameCreature* caster, int paramCount, uint32_t param0, uint32_t param1,
                   EDamageReason reason, bool check);
    bool CheckAddEffect(const CEffectInstance& effect, CGameCreature* caster) const;

    const std::vector<std::unique_ptr<CEffectInstance>>& GetEffects() const { return m_effects; }
    CEffectInstance* FindEffect(uint32_t id) const;
    CEffectInstance* FindFirstEffectByType(int type) const;
    CEffectInstance* FindEffectBySpecial(int special) const;

    // These stop effects, which undoes their temporary statements. The next tick removes them.
    bool RemoveEffect(uint32_t id, EReleaseResult result, bool remove = false);  // "remove": removes it at once
    bool RemoveSpecialEffects(int special);
    bool RemoveEffectsByCreature(uint32_t casterId);
    void StopEffectsThat(bool CEffectClass::*rule);

    // These remove at once.
    void EndAllEffects();  // for a creature that stays alive: nothing of them remains
    void ClearBattleEffect();
    void DeleteGarbageEffects();
    // With "remove" all effects are dropped without undoing anything, as for a creature that is destroyed. Without it
    // they are stopped.
    void ClearEffect(bool remove);

    void FireTrigger(ETrigger trigger, uint32_t otherId, int32_t value = 0);  // the next tick runs the lists
    int32_t GetTriggerValue() const { return m_triggerValue; }                // while they run

    bool SetResist(int kind, float chance);  // false outside 0 to kResistAll
    float GetResistChance(int kind) const;   // the sum of that kind and kResistAll

private:
    struct STrigger {
        bool fired = false;
        uint32_t otherId = 0;
        int32_t value = 0;
    };
    using Triggers = std::array<STrigger, kTriggerCount>;

    template <class Visit>
    void ForEachEffect(Visit visit);
    template <class Test>
    CEffectInstance* FindIf(Test test) const;
    template <class Test>
    void CancelIf(Test test);

    bool MakeRoomFor(const CEffectClass& row, bool& replaced);
    void OnAddEffect(CEffectInstance& effect, EDamageReason reason, bool replaced);
    void _RealRemoveEffect(CEffectInstance& effect, EReleaseResult result, bool silently = false);
    void OnBeforeRemoveEffect(CEffectInstance& effect);
    void OnAfterRemoveEffect(uint32_t id);
    void RemoveAll(bool takeBack);
    void RunTriggers(CEffectInstance& effect, const Triggers& triggers);
    void RunTrigger(CEffectInstance& effect, const ExprList& list, CGameCreature* target);
    SExprContent MakeContent(CEffectInstance& effect) const;
    bool ReadAppearance(qo_lib::QoPacket& in);

    CGameCreature* const m_holder;
    std::vector<std::unique_ptr<CEffectInstance>> m_effects;
    std::vector<std::unique_ptr<CEffectInstance>> m_removed;
    uint64_t m_lastPlace = 0;
    bool m_closed = false;  // while the container is being emptied
    Triggers m_triggers;
    int32_t m_triggerValue = 0;
    DamageList m_triggerDamages;
    std::array<float, kResistAll + 1> m_resists{};
};
