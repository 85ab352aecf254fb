#include "client/systems/hero_client.h"

#include "client/core/client_events.h"
#include "client/core/game_client.h"
#include "common/battle/skill/skill_container.h"
#include "common/model/creature/npc.h"
#include "common/model/item/equipment.h"
#include "common/model/reward.h"
#include "common/model/user/user.h"
#include "common/protocol/hero.h"
#include "common/systems/hero/hero_container.h"
#include "common/world/events.h"
#include "common/world/world.h"

using qo_lib::QoPacket;

QO_DEFINE_CLASS(CGameSystemHeroClt, CGameSystemHero, 0)

qo_lib::QoEventDefine CEV_HERO_CALLED("HeroCalled", "d");
qo_lib::QoEventDefine CEV_HERO_TALENT("HeroTalent", "p");
qo_lib::QoEventDefine CEV_HERO_SKILLS("HeroSkills", "i");

namespace {

CGameNpc* HeroAt(int index) {
    return GetUser() ? GetUser()->GetHeroes().GetHero(index) : nullptr;
}

// By the object id that the server names; the help hero is none of the roster.
CGameNpc* FindHero(uint32_t heroId) {
    int index = 0;
    CGameNpc* hero = GetUser() ? GetUser()->GetHeroes().FindHero(heroId, &index) : nullptr;
    return index == CHeroContainer::kHelpHeroIndex ? nullptr : hero;
}

}  // namespace

CGameSystemHeroClt* HeroSystem() {
    return FindSystem<CGameSystemHeroClt>(kHeroSystemName);
}

bool CGameSystemHeroClt::Init(const qo_lib::QoIni& config) {
    if (!CGameSystemHero::Init(config)) return false;
    using Self = CGameSystemHeroClt;
    using namespace s2c_hero;
    static const Command<Self> kCommands[] = {
        {kAdded, &Self::Rc_HeroAdded, "s2c_hero_added"},
        {kAddSkillLevel, &Self::RC_AddSkillLevel, "s2c_add_skill_level"},
        {kAdvanced, &Self::RC_HeroAdvanced, "s2c_hero_advanced"},
        {kEvolved, &Self::RC_HeroEvolution, "s2c_hero_evolution"},
        {kCalled, &Self::RC_HeroCall, "s2c_hero_call"},
        {kTalentLevel, &Self::RC_HeroTalentLevel, "s2c_hero_talent_level_back"},
        {kTalentRefresh, &Self::RC_HeroTalentRef, "c2s_hero_talent_ref_back"},
        {kSkillLevels, &Self::RC_HeroSkillSLevel, "s2c_hero_skills_lv"},
    };
    RegisterCmd(this, kCommands);
    return true;
}

bool CGameSystemHeroClt::OnCallHero(uint32_t npcId) const {
    CGameUser* user = GetUser();
    if (!CheckCanCallHero(user, npcId) || user->data.money < FindCallHero(npcId)->goldCount) return false;
    return App()->SendPacket(WriteFields(BeginWriteCmd(Packet(), c2s_hero::kCall), npcId), s2c_hero::kCalled);
}

bool CGameSystemHeroClt::OnAddSkillLevel(int index, uint32_t skillId) const {
    CGameNpc* hero = HeroAt(index);
    if (!hero || !CheckSkillCanAddLv(GetUser(), hero, skillId)) return false;
    return App()->SendPacket(WriteFields(BeginWriteCmd(Packet(), c2s_hero::kAddSkillLevel), hero->GetObjId(), skillId),
                             s2c_hero::kAddSkillLevel);
}

bool CGameSystemHeroClt::SendSkillsLevel(const std::map<uint32_t, uint8_t>& levels, int index) const {
    if (levels.empty() || !GetUser()) return false;
    SSkillLevels wanted;
    wanted.heroIndex = index;
    for (const auto& [skillId, level] : levels) wanted.entries.push_back({skillId, level});
    return App()->SendPacket(WriteFields(BeginWriteCmd(Packet(), c2s_hero::kSkillLevels), wanted),
                             s2c_hero::kSkillLevels);
}

bool CGameSystemHeroClt::OnHeroAdvanced(int index) const {
    const CGameNpc* hero = HeroAt(index);
    return hero && App()->SendPacket(WriteFields(BeginWriteCmd(Packet(), c2s_hero::kAdvance), hero->GetObjId()),
                                     s2c_hero::kAdvanced);
}

bool CGameSystemHeroClt::OnHeroEvolution(int index) const {
    const CGameNpc* hero = HeroAt(index);
    return hero && App()->SendPacket(WriteFields(BeginWriteCmd(Packet(), c2s_hero::kEvolve), hero->GetObjId()),
                                     s2c_hero::kEvolved, ERefusal::kByMessage);
}

ETalentError CGameSystemHeroClt::SendTalentLvUp(uint32_t npcId) const {
    CGameNpc* hero = GetUser() ? GetUser()->GetHeroes().FindHeroByIndex(npcId) : nullptr;
    if (!hero) return kTalentInvalid;
    if (const ETalentError error = CheckTalent(GetUser(), hero)) return error;
    App()->SendPacket(WriteFields(BeginWriteCmd(Packet(), c2s_hero::kTalentLevel), hero->GetObjId()),
                      s2c_hero::kTalentLevel);
    return kTalentOk;
}

ETalentError CGameSystemHeroClt::SendTalentRefresh(uint32_t npcId, ETalentRefresh mode) const {
    CGameNpc* hero = GetUser() ? GetUser()->GetHeroes().FindHeroByIndex(npcId) : nullptr;
    if (!hero) return kTalentInvalid;
    if (const ETalentError error = CheckRefresh(GetUser(), hero, mode)) return error;
    App()->SendPacket(WriteFields(BeginWriteCmd(Packet(), c2s_hero::kTalentRefresh), mode, hero->GetObjId()),
                      s2c_hero::kTalentRefresh);
    return kTalentOk;
}

void CGameSystemHeroClt::SendAddHelpHero(uint32_t stageId) const {
    App()->SendPacket(WriteFields(BeginWriteCmd(Packet(), c2s_hero::kAddHelpHero), stageId));
}

void CGameSystemHeroClt::SendRemoveHelpHero() const {
    App()->SendPacket(BeginWriteCmd(Packet(), c2s_hero::kRemoveHelpHero));
}

// A hero's form has no length, so what follows one that has no place here cannot be read.
int CGameSystemHeroClt::Rc_HeroAdded(QoPacket& in) {
    int16_t index = 0;
    if (!in.ReadShort(index) || !GetUser()) return kUnreadable;
    CHeroContainer& heroes = GetUser()->GetHeroes();
    if (index != heroes.GetHeroCount()) {
        qo_lib::qoLog().Error("CGameSystemHeroClt::Rc_HeroAdded  client grid[%d] error", index);
        return kUnreadable;
    }
    CGameNpc* hero = CreateNpcFromMemPacket(in);
    if (!hero) return kUnreadable;
    if (!heroes.AddHero(hero) && !heroes.FindHero(hero->GetObjId())) DestroyNpc(hero);
    return kHandled;
}

int CGameSystemHeroClt::RC_AddSkillLevel(QoPacket& in) {
    uint32_t heroId = 0;
    uint32_t skillId = 0;
    if ((in << heroId << skillId).IsError()) return kUnreadable;
    CGameNpc* hero = FindHero(heroId);
    if (CSkillInstance* skill = hero ? hero->Skills().FindSkill(skillId) : nullptr) {
        hero->Skills().addSkillLevel(skill, true);
    }
    return kHandled;
}

int CGameSystemHeroClt::RC_HeroAdvanced(QoPacket& in) {
    SHeroAdvance advance;
    if (!advance.Serialize(in)) return kUnreadable;
    CGameNpc* hero = FindHero(advance.heroId);
    if (!hero) return kHandled;

    std::vector<uint32_t> returned;
    GetEnchantItem(GetUser(), hero, returned);
    std::vector<SReward> dust;
    for (size_t i = 0; i + 1 < returned.size(); i += 2) {
        dust.push_back({static_cast<int32_t>(returned[i]), static_cast<int32_t>(returned[i + 1])});
    }

    const int oldColor = hero->data.colorLevel;
    hero->Equipment().enchantPoints = advance.enchantPoints;
    hero->Equipment().UnEquipAll();
    hero->data.colorLevel = advance.colorLevel;
    hero->Equipment().loadCanEquipIndex();
    hero->CheckSkills();
    if (advance.hasTalent) hero->SetTalent({advance.talentType, advance.talentValue});
    hero->data.Recompute();

    if (!dust.empty()) Broadcast(CEV_REWARDS, &dust, "UI_ENCHANT_ADVANCE");
    hero = FindHero(advance.heroId);
    if (hero) Broadcast(EVENT_HERO_ADVANCED, hero, oldColor, int{advance.colorLevel});
    return kHandled;
}

int CGameSystemHeroClt::RC_HeroEvolution(QoPacket& in) {
    uint32_t heroId = 0;
    uint8_t stars = 0;
    if ((in << heroId << stars).IsError()) return kUnreadable;
    if (CGameNpc* hero = FindHero(heroId)) {
        const int oldStars = hero->data.starLevel;
        hero->data.starLevel = stars;
        hero->data.Recompute();
        Broadcast(EVENT_HERO_EVOLUTION, hero, oldStars, int{stars});
    }
    return kHandled;
}

int CGameSystemHeroClt::RC_HeroCall(QoPacket& in) {
    uint32_t npcId = 0;
    if (!in.ReadUint(npcId)) return kUnreadable;
    if (npcId != 0) Broadcast(CEV_HERO_CALLED, npcId);
    return kHandled;
}

int CGameSystemHeroClt::RC_HeroTalentLevel(QoPacket& in) {
    STalentLevel answer;
    if (!answer.Serialize(in)) return kUnreadable;
    CGameNpc* hero = answer.result == kTalentOk ? FindHero(answer.heroId) : nullptr;
    if (!hero) return kHandled;
    hero->SetTalent({hero->talent.type, answer.value});
    Broadcast(CEV_HERO_TALENT, hero);
    return kHandled;
}

int CGameSystemHeroClt::RC_HeroTalentRef(QoPacket& in) {
    STalentDraw answer;
    if (!answer.Serialize(in)) return kUnreadable;
    CGameNpc* hero = answer.result == kTalentOk ? FindHero(answer.heroId) : nullptr;
    if (!hero) return kHandled;
    hero->SetTalent({answer.type, answer.value});
    Broadcast(CEV_HERO_TALENT, hero);
    return kHandled;
}

int CGameSystemHeroClt::RC_HeroSkillSLevel(QoPacket& in) {
    SSkillLevels answer;
    if (!answer.Serialize(in)) return kUnreadable;
    std::map<uint32_t, uint8_t> levels;
    for (const SSkillLevels::SEntry& entry : answer.entries) levels[entry.skillId] = entry.level;
    for (const auto& [skillId, level] : levels) {
        CGameNpc* hero = HeroAt(answer.heroIndex);  // each change is announced
        CSkillInstance* skill = hero ? hero->Skills().FindSkill(skillId) : nullptr;
        if (!skill) continue;
        hero->Skills().OnBeforeUpdateSkill(skill);
        skill->level = level;
        hero->Skills().OnSkillUpdate(skill);
    }
    Broadcast(CEV_HERO_SKILLS, answer.heroIndex);
    return kHandled;
}
