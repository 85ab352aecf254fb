#include "client/systems/skill_client.h"

#include <algorithm>

#include "client/core/game_client.h"
#include "client/systems/sync/server_fight.h"
#include "common/battle/operator/skill_operator.h"
#include "common/battle/skill/effect.h"
#include "common/battle/skill/skill_container.h"
#include "common/model/creature/npc.h"
#include "common/model/user/user.h"
#include "common/protocol/skill.h"
#include "common/world/world.h"

using qo_lib::QoPacket;

QO_DEFINE_CLASS(CGsSkillClt, CGsSkill, 0)

namespace {

// What the news of a phase means for the hero.
enum PhaseStep : unsigned { kNothing = 0, kCoolDown = 1, kLeavePreAct = 2, kLeaveLoading = 4 };

CSkillContainer* FindSkills(uint32_t creatureId) {
    const CGameNpc* npc = ObjectCast<CGameNpc>(FindFighter(creatureId));
    return npc ? &npc->Skills() : nullptr;
}

// Only the hit points: shields, fury and death come as messages of their own.
void ApplyDamage(const SDamageData& damage) {
    CGameCreature* victim = FindFighter(damage.creatureId);
    if (!victim) return;
    int32_t& hp = victim->data.hp;
    if (damage.Has(SDamageData::kHit) && !damage.Has(SDamageData::kResisted) && !damage.Has(SDamageData::kImmune)) {
        hp = Saturate(int64_t{hp} - damage.value);
    }
    hp = std::max(std::min(hp, victim->data.Value(kAttrMaxHp)), victim->traits.keepAlive ? 1 : 0);
}

}  // namespace

CGsSkillClt* SkillSystem() {
    return FindSystem<CGsSkillClt>(kSkillSystemName);
}

bool CGsSkillClt::Init(const qo_lib::QoIni& config) {
    using Self = CGsSkillClt;
    using namespace s2c_skill;
    static const Command<Self> kCommands[] = {
        {kUseEnd, &Self::RC_UseEnd, "s2c_skill_use_end"},
        {kUseBegin, &Self::RC_UseBegin, "s2c_skill_use_begin"},
        {kPreActBegin, &Self::RC_Phase<kNothing>, "s2c_skill_release_preact_begin"},
        {kPreActEnd, &Self::RC_Phase<kLeavePreAct>, "s2c_skill_release_preact_end"},
        {kLoadingBegin, &Self::RC_Phase<kCoolDown>, "s2c_skill_release_loading_begin"},
        {kLoadingEnd, &Self::RC_Phase<kLeaveLoading>, "s2c_skill_release_loading_end"},
        {kLaunchBegin, &Self::RC_Phase<kCoolDown | kLeavePreAct | kLeaveLoading>, "s2c_skill_release_launch_begin"},
        {kLaunchEnd, &Self::RC_Phase<kNothing>, "s2c_skill_release_launch_end"},
        {kEffectAdded, &Self::RC_EffectAdded, "s2c_skill_effect_added"},
        {kEffectRemoved, &Self::RC_EffectRemoved, "s2c_skill_effect_removed"},
        {kDamageList, &Self::RC_DamageList, "s2c_skill_dmglist"},
        {kPreActPlayBack, &Self::RC_PreActPlayBack, "s2c_skill_pre_playback"},
        {kFlyAdded, &Self::RC_FlyAdded, "s2c_skill_fly_added"},
        {kFlyDelete, &Self::RC_FlyDelete, "s2c_skill_fly_del"},
        {kBonus, &Self::RC_Bonus, "s2c_skill_ultra_update"},
        {kFlyEnd, &Self::RC_FlyEnd, "s2c_skill_fly_end"},
    };
    if (!CGsSkill::Init(config)) return false;
    RegisterCmd(this, kCommands);
    Listen(EVENT_SKILL_USE_REPORT, this, &Self::OnUseReport);
    return true;
}

// The hero's skills.

void CGsSkillClt::OnUseReport(CGameCreature*, uint32_t skillId, uint8_t actionId, const SGameTarget* target) {
    QoPacket& request = WriteFields(BeginWriteCmd(Packet(), c2s_skill::kUse), static_cast<uint16_t>(skillId), actionId);
    SGameTarget(*target).Serialize(request);
    App()->SendPacket(request);
}

int CGsSkillClt::RC_UseBegin(QoPacket& in) {
    uint16_t skillId = 0;
    if (!in.ReadWord(skillId)) return kUnreadable;
    m_usePending = true;
    return kHandled;
}

int CGsSkillClt::RC_UseEnd(QoPacket& in) {
    uint16_t skillId = 0;
    uint8_t result = 0;
    if ((in << skillId << result).IsError()) return kUnreadable;
    m_usePending = false;
    GetOperator()->StopUseSkill(static_cast<EReleaseResult>(result));
    return kHandled;
}

template <unsigned kSteps>
int CGsSkillClt::RC_Phase(QoPacket& in) {
    uint8_t mode = 0;
    uint16_t skillId = 0;
    if ((in << mode << skillId).IsError()) return kUnreadable;
    const CGameNpc* hero = GetOrvikHero();
    if (!hero || mode != kReleaseSkill) return kHandled;

    CSkillContainer& skills = hero->Skills();
    if (kSteps & kCoolDown) skills.SetCoolDown(skills.FindSkill(skillId));
    const CReleaseAction* release = skills.GetRunningRelease();
    const auto leaves = [release](PhaseStep step, CReleaseAction::ReleaseState phase) {
        return (kSteps & step) && release && release->GetState() == phase;
    };
    if (leaves(kLeavePreAct, CReleaseAction::kPreAct) || leaves(kLeaveLoading, CReleaseAction::kLoading)) {
        GetOperator()->AllowNextPhase(kReleaseSkill);
    }
    return kHandled;
}

int CGsSkillClt::RC_PreActPlayBack(QoPacket& in) {
    uint16_t skillId = 0;
    uint32_t runTime = 0;
    if ((in << skillId << runTime).IsError()) return kUnreadable;
    CReleaseAction* release = GetOrvikHero() ? GetOrvikHero()->Skills().GetRunningRelease() : nullptr;
    if (release && release->GetId() == skillId && release->GetState() == CReleaseAction::kPreAct) {
        release->PlayBack(runTime);
    }
    return kHandled;
}

int CGsSkillClt::RC_Bonus(QoPacket& in) {
    uint16_t skillId = 0;
    SReleaseUltra bonus;
    if (!bonus.Serialize(in << skillId)) return kUnreadable;
    if (const CGameNpc* hero = GetOrvikHero()) {
        hero->Skills().AddSkillUltra(skillId) = bonus;
        hero->Skills().OnSkillUltraUpdate(skillId);
    }
    return kHandled;
}

// The hero's effects.

int CGsSkillClt::RC_EffectAdded(QoPacket& in) {
    std::unique_ptr<CEffectInstance> effect = CreateEffectFromMemPacket(in);
    uint8_t reason = 0;
    uint32_t unused = 0;
    if ((in << reason << unused).IsError()) return kUnreadable;
    GetOperator()->AddEffect(GetOrvikHero(), std::move(effect), static_cast<EDamageReason>(reason));
    return kHandled;
}

int CGsSkillClt::RC_EffectRemoved(QoPacket& in) {
    uint16_t effectId = 0;
    if (!in.ReadWord(effectId)) return kUnreadable;
    GetOperator()->RemoveEffect(GetOrvikHero(), effectId);
    return kHandled;
}

// The hits and missiles of all fighters.

int CGsSkillClt::RC_DamageList(QoPacket& in) {
    uint32_t sourceId = 0;
    uint8_t kind = 0;
    int8_t count = 0;
    in << sourceId << kind << count;
    DamageList damages(std::max<int>(count, 0));
    for (SDamageData& damage : damages) damage.Serialize(in);
    if (in.IsError()) return kUnreadable;

    CGameCreature* source = FindFighter(sourceId);
    if (!source) return kHandled;
    for (const SDamageData& damage : damages) ApplyDamage(damage);
    Broadcast(EVENT_RELEASE_DAMAGELIST, static_cast<EReleaseType>(kind), source, &damages);
    return kHandled;
}

int CGsSkillClt::RC_FlyAdded(QoPacket& in) {
    uint32_t creatureId = 0;
    auto missile = std::make_unique<SFlyInstance>();
    if (!missile->Serialize(in << creatureId)) return kUnreadable;
    if (CSkillContainer* skills = FindSkills(creatureId)) skills->AddFly(std::move(missile));
    return kHandled;
}

int CGsSkillClt::RC_FlyDelete(QoPacket& in) {
    constexpr uint32_t kLingerMs = 2000;
    uint32_t creatureId = 0;
    uint8_t flyId = 0;
    uint8_t mode = 0;
    if ((in << creatureId << flyId << mode).IsError()) return kUnreadable;
    CSkillContainer* skills = FindSkills(creatureId);
    SFlyInstance* missile = skills ? skills->FindFly(flyId) : nullptr;
    if (!missile) return kHandled;

    missile->deleteMode = mode;
    if (mode == SFlyInstance::kDeleteAtOnce) {
        skills->DelFly(flyId);
    } else {
        missile->removalTime = GetLocalMSecond() + kLingerMs;
    }
    return kHandled;
}

int CGsSkillClt::RC_FlyEnd(QoPacket& in) {
    uint32_t creatureId = 0;
    uint8_t flyId = 0;
    if ((in << creatureId << flyId).IsError()) return kUnreadable;
    CSkillContainer* skills = FindSkills(creatureId);
    if (SFlyInstance* missile = skills ? skills->FindFly(flyId) : nullptr) skills->OnFlyEnd(*missile);
    return kHandled;
}
