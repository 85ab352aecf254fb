#pragma once

#include <memory>
#include <set>

#include "common/model/creature/creature.h"

class CBonuses;
class CEffectContainer;
class CEquipContainer;
class CSkillContainer;

enum ENpcFlag : int {};  // the number of a bit, 0 to 31

enum EStayState : uint8_t { kStayFree = 0, kStayGarrison = 1, kStayMining = 2 };

struct STalent {
    uint8_t type = 0;  // 0 until one is chosen
    int32_t value = 0;
};

// What the battle screens remember about a fighter.
struct SBattleMarks {
    bool deathCounted = false;  // an enemy has shown its drops, or a fallen hero has cost the result a star
    bool healed = false;        // between this wave and the next
    bool mayUseBigSkill = false;
};

// A hero or a monster: a creature with a row of "npc.csv". It is a hero when it has a master or is marked as one.
//
// It owns its skills, effects, equipment and bonuses. A map destroys the monsters that are left in it, but no heroes.
class CGameNpc : public CGameCreature {
    QO_CLASS(CGameNpc)

public:
    CGameNpc();
    ~CGameNpc() override;

    bool OnCreate(uint32_t npcId, uint32_t param2) override;
    virtual bool Init(uint32_t npcId, uint32_t unused = 0);
    void OnDestroy() override;
    void Tick(uint32_t elapsedMs) override;

    void Serialize(qo_lib::QoPacket& packet, int32_t flags) override;
    void SerializeAppearance(qo_lib::QoPacket& packet, int32_t flags) override;
    bool SerializeDatabase(qo_lib::QoPacket& packet) override;

    bool IsNpc() const override { return !master; }
    bool IsHero() const override { return master || heroMark || fightHero; }
    ECreType GetType() const override { return master ? kCreHero : kCreMonster; }
    uint64_t GetDbId() const override { return dbId; }
    int GetColor(int* extra = nullptr) const override;  // 0 to 4; the extra is the step within the colour
    uint32_t GetNpcId() const override;
    const SNpc* GetNpcInfo() const override { return m_info; }
    CGameUser* GetMaster() const override { return master; }
    uint32_t GetDefaultAttackSkill() const override;
    const SNpcEvent* FindEventFunc(const char* eventName) const override;
    bool EventFlag_FBA() const override { return m_firstAttacked; }
    virtual uint8_t GetNpcJob() const;

    CSkillContainer& Skills() const { return *m_skills; }
    CEffectContainer& Effects() const { return *m_effects; }
    CEquipContainer& Equipment() const { return *m_equipment; }
    CBonuses& Bonuses() const { return *m_bonuses; }

    // A hero can reach the level of its master or of the given user. AddExp returns 1 for a new level.
    bool CanAddExp(int32_t amount) const override;
    virtual bool CanAddExp(int32_t amount, const CGameUser* user) const;
    virtual int32_t GetCanAddExp(const CGameUser* user) const;
    int AddExp(int32_t amount, bool notify, bool flag) override;
    virtual int AddExp(int32_t amount, const CGameUser* user, bool notify, bool flag);

    bool CheckSkills();  // adds the skills that its colour has unlocked; true when a talent was among them
    // adds the talent's value; draws a new value first when forced or when there is none
    void RefAddTalentValue(bool force);
    void TakeBackTalent();            // the value that was added; call it before the talent changes
    void SetTalent(STalent changed);  // replaces the current one and everything that it adds
    bool HaveColorEquip() const;
    virtual int32_t GetHeroCombat(uint32_t skippedSkillId = 0) const;

    bool GetNpcFlag(ENpcFlag flag) const;
    void SetNpcFlag(ENpcFlag flag);

    void ResumeInitState(bool refill, double factor = 1.0) override;
    virtual void OnCharmChanged();

    // An existing AI of that kind, "npc" or "clever", is kept. Only SetAI prepares it for a fight.
    void ChangeAI(const std::string& kind);
    void SetAI(const std::string& kind) override;
    bool OnMessage(const char* eventName, int32_t a = 0, int32_t b = 0, int32_t c = 0) override;
    void OnDead(CGameCreature* killer, uint8_t reason) override;

    // Summoning.
    void ChildrenDie();
    void RemoveFromCreator();

    CGameUser* master = nullptr;
    bool fightHero = false;  // taken into a fight without its master
    bool heroMark = false;   // hired, or held by a record that destroys it itself
    uint64_t dbId = 0;
    uint32_t obtainedTime = 0;
    STalent talent;
    EStayState stayState = kStayFree;

    int8_t side = 0;
    uint8_t charmCount = 0;
    uint8_t formationSlot = 1;  // 1 to 5
    SBattleMarks marks;
    uint32_t pendingSkillId = 0;  // the ultimate that waits for the display

    uint32_t createdAt = 0;  // local milliseconds
    uint32_t lifetime = 0;   // milliseconds, 0 for no end
    uint32_t creatorId = 0;
    std::set<uint32_t> children;

private:
    void OnBeforeLeaveMap() override;
    void OnShieldBroken() override;
    bool MarkHpThreshold(const SNpcEvent& event);

    const SNpc* m_info = nullptr;
    std::unique_ptr<CSkillContainer> m_skills;
    std::unique_ptr<CEffectContainer> m_effects;
    std::unique_ptr<CEquipContainer> m_equipment;
    std::unique_ptr<CBonuses> m_bonuses;
    bool m_talentAdded = false;
    bool m_firstAttacked = false;
    std::array<bool, 5> m_hpLowerMarks{};
    uint32_t m_flags = 0;
};

CGameNpc* FindNpc(uint32_t objId);  // in the world, unless it has been destroyed
