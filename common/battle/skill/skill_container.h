#pragma once

#include <array>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "common/battle/release/release_action.h"
#include "common/battle/skill/missile.h"
#include "common/battle/skill/skill.h"

enum ENpcColor : int { kColorWhite, kColorGreen, kColorBlue, kColorPurple, kColorOrange, kColorCount };

// The skills of one hero or monster: their bonuses and cool-downs, the skill in use, and the missiles.
//
// A release or missile that is over stays in memory until the next tick, because its own code may have ended it.
// Times are those of GetLocalMSecond. Call Destroy before deleting the container.
class CSkillContainer : public qo_lib::QoObject {
    QO_CLASS(CSkillContainer)

public:
    static constexpr int kPlaceCount = kColorCount + 2;

    explicit CSkillContainer(CGameCreature* owner = nullptr);
    ~CSkillContainer() override;

    void Destroy();
    void Tick(uint32_t elapsedMs);

    // Both only contain levels, so add the skills first.
    bool Serialize(qo_lib::QoPacket& packet);
    bool SkillSerializeDatabase(qo_lib::QoPacket& packet);

    // The skills. A slot that is taken keeps its skill.
    CSkillInstance* FindSkill(uint32_t id) const;
    CSkillInstance* GetDefaultSkill() const { return m_skills[kDefaultPlace].get(); }
    CSkillInstance* GetTalentSkill() const { return m_skills[kTalentPlace].get(); }
    CSkillInstance* GetColorSkill(int color) const;
    // default, talent, colours; null where there is none
    std::array<CSkillInstance*, kPlaceCount> GetAllSkills() const;
    bool SetDefaultSkill(uint32_t id);
    bool SetTalentSkill(uint32_t id);
    bool SetColorSkill(int color, uint32_t id);
    bool AddTalentSkill(uint32_t npcId);
    void ClearSkill();

    void OnBeforeUpdateSkill(CSkillInstance* skill);
    void OnSkillUpdate(CSkillInstance* skill);
    void SetSkillLevel(CSkillInstance* skill, uint8_t level);  // between those two
    void addSkillLevel(CSkillInstance* skill, bool broadcast);
    void addAllSkillMaxLevel();
    int32_t GetMaxLevel(CSkillInstance* skill) const;
    void ApplyBattleActions(bool reverse);  // for all skills, when entering and leaving a map; only once each

    // Bonuses, by skill id. 0 means the default skill.
    SReleaseUltra* FindSkillUltra(uint32_t id);
    SReleaseUltra& AddSkillUltra(uint32_t id);
    void RemoveSkillUltra(uint32_t id);
    void OnSkillUltraUpdate(uint32_t id);

    // A skill's values for the owner, including its bonuses. 0 for no skill.
    int32_t UseSkill_UseFury(CSkillInstance* skill) const;
    int32_t UseSkill_MaxRange(CSkillInstance* skill) const;
    int32_t UseSkill_MaxTargetCount(CSkillInstance* skill) const;
    int32_t UseSkill_PreTime(CSkillInstance* skill) const;
    int32_t UseSkill_LoadingTime(CSkillInstance* skill) const;
    int32_t UseSkill_CDTime(CSkillInstance* skill) const;
    int32_t UseSkill_DamagePhy(CSkillInstance* skill) const;
    int32_t UseSkill_DamageMagic(CSkillInstance* skill) const;
    float UseSkill_MissRate(CSkillInstance* skill) const;
    float UseSkill_BreakMissRate(CSkillInstance* skill) const;
    SReleasePhases UseSkill_ReleaseMode(CSkillInstance* skill) const;
    EBreakType UseSkill_BreakType(CSkillInstance* skill, CReleaseAction::ReleaseState phase) const;

    // Whether the skill can be used now. "tolerance" is added to its range, and "slack" shortens the cool-downs.
    bool CheckUseSkill(CSkillInstance* skill, const SGameTarget& target, int tolerance, int slack);
    bool CheckUseSkill(uint32_t id, const SGameTarget& target, int tolerance, int slack);
    bool CheckUseSkillRoundFight(CSkillInstance* skill, const SGameTarget& target, int16_t round);

    // The skill in use. A new release ends the one before it. Null when a listener has started another one in the
    // meantime.
    CReleaseAction* CreateReleaseAction(std::unique_ptr<IReleaseActionControl> control);
    CReleaseAction* GetReleaseAction() const { return m_release.get(); }  // running, or just ended
    CReleaseAction* GetRunningRelease() const {
        return m_release && m_release->IsRunning() ? m_release.get() : nullptr;
    }
    void ProcessReleaseAction(uint32_t elapsedMs);
    void EndReleaseAction(EReleaseResult result);  // stops it and reports the end at once
    void OnUseSkillBegin(uint32_t id, const SGameTarget& target);
    uint32_t GetUsingSkillId() const { return m_usingSkillId; }
    CSkillInstance* GetUsingSkill() const { return FindSkill(m_usingSkillId); }

    // Times. While the owner is "forbidden" or staggers, it can neither move nor attack.
    void AddCreatureForbidden(uint32_t until);
    void RemoveCreatureForbidden();
    void SetStaggering(bool staggering);
    void SetNextPublicCDTick(uint32_t length);
    uint32_t GetPublicCDEnd() const { return m_publicCdEnd; }
    uint32_t GetPublicCDLength() const { return m_publicCdLength; }
    void SetCoolDown(uint32_t id, uint32_t end) { m_coolDowns[id] = end; }
    void SetCoolDown(CSkillInstance* skill);
    uint32_t GetCoolDown(uint32_t id) const;
    void ResetTime();

    // Missiles. A missile without a skill class, or with an id that is already in use, is refused.
    bool AddFly(std::unique_ptr<SFlyInstance> missile);
    SFlyInstance* FindFly(uint8_t id) const;
    void OnFlyEnd(SFlyInstance& missile);
    void DelFly(uint8_t id);
    void ClearFly();
    void TickFly(uint32_t elapsedMs);

    // Talents, as defined by the game's script. A script error is logged, and gives 0 or changes nothing.
    static uint32_t GetTalentID(uint32_t npcId);
    static bool CheckTalentLv(int ownerLevel, int talentLevel, int* neededLevel = nullptr);
    static void GetTalentItem(uint32_t npcId, uint8_t talentLevel, uint32_t& itemId, int& count);
    static void GetTalentTypeIdx(uint8_t& type);  // draws one
    static int GetTalentBaseValue(int first, int second);
    static int GetTalentAddCount(int talentLevel, int type, int value);
    static int GetMaxTalentAttribute(int talentLevel, int type);
    void TalentData(uint8_t type, int32_t value, bool remove);

    std::string errorText;          // for the player: why the last check has failed
    uint32_t roundPublicCdEnd = 0;  // the round of a lane fight

private:
    enum Place { kDefaultPlace, kTalentPlace, kFirstColorPlace };

    bool PutSkill(int place, uint32_t id, uint8_t level);
    void OnAddSkill(CSkillInstance& skill);
    void OnBeforeRemoveSkill(CSkillInstance& skill);
    void OnAfterRemoveSkill(uint32_t id);
    void RunList(CSkillInstance* skill, ExprList CSkillClass::*list, bool reverse);
    SExprContent MakeContent(CSkillInstance* skill) const;
    uint32_t GetUltraKey(uint32_t id) const;
    template <class Value>
    Value GetValue(CSkillInstance* skill,
                   Value (*getter)(const SReleaseParam&, const SReleaseUltra*, const SExprContent&)) const;

    bool Refuse(const char* textKey);
    bool IsAbleToUse(const CSkillInstance& skill) const;
    bool CheckTurn(uint32_t publicCdEnd, int64_t now);
    bool CheckCostAndTarget(CSkillInstance& skill, const SGameTarget& target, CGameCreature* subject, int tolerance);

    void OnUseSkillEnd(const CReleaseAction& release);
    void OnEvent_CreatureLeaveWorld(CGameCreature* creature);
    void LetOwnerAct(bool able);
    void OnAddFly(SFlyInstance& missile);
    void OnBeforeDelFly(SFlyInstance& missile);
    void AdvanceFly(SFlyInstance& missile, uint32_t elapsedMs);

    CGameCreature* const m_owner;
    std::array<std::unique_ptr<CSkillInstance>, kPlaceCount> m_skills;
    uint8_t m_storedTalentLevel = 1;  // until there is a talent skill
    bool m_battleActionsApplied = false;
    std::map<uint32_t, SReleaseUltra> m_bonuses;

    std::unique_ptr<CReleaseAction> m_release;
    uint32_t m_usingSkillId = 0;
    uint32_t m_forbiddenUntil = 0;
    bool m_staggering = false;
    uint32_t m_publicCdEnd = 0;
    uint32_t m_publicCdLength = 0;
    std::map<uint32_t, uint32_t> m_coolDowns;
    std::map<uint8_t, std::unique_ptr<SFlyInstance>> m_missiles;

    std::vector<std::unique_ptr<qo_lib::QoObject>> m_spent;  // releases and skills
    std::vector<std::unique_ptr<SFlyInstance>> m_spentMissiles;
};
