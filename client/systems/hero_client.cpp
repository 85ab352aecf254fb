/*
 * Sends the player's hero requests and applies the server's answers to the roster. The sending
 * methods leave the heroes untouched; levels, stars, colour and talents change only when an answer
 * arrives. Callers name a hero by roster index or npc id, while most requests and answers use its
 * object id, so each side translates through the roster. Handlers change the hero first and
 * broadcast afterwards, so that listeners read the new state.
 */
#include "client/systems/hero_client.h"

#include "client/core/client_events.h"
#include "client/core/game_client.h"
#include "client/core/requests.h"
#include "common/battle/skill/skill_container.h"
#include "common/model/creature/npc.h"
#include "common/model/item/equipment.h"
#include "common/model/reward.h"
#include "common/model/user/user.h"
#include "common/systems/hero/hero_container.h"
#include "common/world/events.h"
#include "common/world/world.h"

QO_DEFINE_CLASS(CGameSystemHeroClt, CGameSystemHero, 0)

qo_lib::QoEventDefine CEV_HERO_CALLED("HeroCalled", "d");
qo_lib::QoEventDefine CEV_HERO_TALENT("HeroTalent", "p");
qo_lib::QoEventDefine CEV_HERO_SKILLS("HeroSkills", "i");

namespace {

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

CGameNpc* HeroAt(int index) {
    return GetUser() ? GetUser()->GetHeroes().GetHero(index) : nullptr;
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
    // CheckCanCallHero has to stand first: the money and the FindCallHero row are dereferenced
    // only once it has passed, so it must refuse a null user and an npc id without a row. Holding
    // exactly the price is enough.
    if (!CheckCanCallHero(user, npcId) || user->data.money < FindCallHero(npcId)->goldCount) return false;
    return Ask(c2s_hero::kCall, npcId);
}

bool CGameSystemHeroClt::OnAddSkillLevel(int index, uint32_t skillId) const {
    CGameNpc* hero = HeroAt(index);
    if (!hero || !CheckSkillCanAddLv(GetUser(), hero, skillId)) return false;
    return Ask(c2s_hero::kAddSkillLevel, hero->GetObjId(), skillId);
}

bool CGameSystemHeroClt::SendSkillsLevel(const std::map<uint32_t, uint8_t>& levels, int index) const {
    if (levels.empty()) return false;
    SHeroSkills wanted;
    for (const auto& [skillId, level] : levels) wanted.push_back({skillId, level});
    // The lambda refers to index and wanted in this frame, so it has to run before the method
    // returns.
    return App()->Link().AwaitedReplies().Foresee([&] { return Ask(c2s_hero::kSkillLevels, index, wanted); });
}

bool CGameSystemHeroClt::OnHeroAdvanced(int index) const {
    const CGameNpc* hero = HeroAt(index);
    return hero && Ask(c2s_hero::kAdvance, hero->GetObjId());
}

bool CGameSystemHeroClt::OnHeroEvolution(int index) const {
    const CGameNpc* hero = HeroAt(index);
    return hero && Ask(c2s_hero::kEvolve, hero->GetObjId());
}

ETalentError CGameSystemHeroClt::SendTalentLvUp(uint32_t npcId) const {
    // Despite its name, FindHeroByIndex is given the npc id here, not a roster index. The request
    // below then carries the object id.
    CGameNpc* hero = GetUser() ? GetUser()->GetHeroes().FindHeroByIndex(npcId) : nullptr;
    if (!hero) return kTalentInvalid;
    // Any nonzero code counts as a refusal and is returned without sending, so kTalentOk has to
    // remain the zero value.
    if (const ETalentError error = CheckTalent(GetUser(), hero)) return error;
    Ask(c2s_hero::kTalentLevel, hero->GetObjId());
    return kTalentOk;
}

ETalentError CGameSystemHeroClt::SendTalentRefresh(uint32_t npcId, ETalentRefresh mode) const {
    CGameNpc* hero = GetUser() ? GetUser()->GetHeroes().FindHeroByIndex(npcId) : nullptr;
    if (!hero) return kTalentInvalid;
    if (const ETalentError error = CheckRefresh(GetUser(), hero, mode)) return error;
    Ask(c2s_hero::kTalentRefresh, mode, hero->GetObjId());
    return kTalentOk;
}

void CGameSystemHeroClt::SendAddHelpHero(uint32_t stageId) const {
    Ask(c2s_hero::kAddHelpHero, stageId);
}

void CGameSystemHeroClt::SendRemoveHelpHero() const {
    Ask(c2s_hero::kRemoveHelpHero);
}

// A hero that has no place here is left unread, and so is what follows it in the packet.
void CGameSystemHeroClt::Rc_HeroAdded(CGameUser& user, int16_t index, SRosterHero&& told) {
    CHeroContainer& heroes = user.GetHeroes();
    // A new hero may only be appended: with five heroes in the roster, index 5 is the one
    // accepted. Any other would put the local order out of step with the server's, and skill
    // levels are told by index.
    if (index != heroes.GetHeroCount()) {
        qo_lib::qoLog().Error("CGameSystemHeroClt::Rc_HeroAdded  client grid[%d] error", index);
        return;
    }
    CGameNpc* hero = nullptr;
    if (!told.Read(hero)) return;
    // A hero that the container neither accepts nor already holds has no owner, so it is destroyed
    // here.
    if (!heroes.AddHero(hero) && !heroes.FindHero(hero->GetObjId())) DestroyNpc(hero);
}

void CGameSystemHeroClt::RC_AddSkillLevel(uint32_t heroId, uint32_t skillId) {
    CGameNpc* hero = FindHero(heroId);
    // The answer carries no level, so the local skill is raised from where it stands. An unknown
    // hero or skill is skipped.
    if (CSkillInstance* skill = hero ? hero->Skills().FindSkill(skillId) : nullptr) {
        hero->Skills().addSkillLevel(skill, true);
    }
}

void CGameSystemHeroClt::RC_HeroAdvanced(const SHeroAdvance& advance) {
    CGameNpc* hero = FindHero(advance.heroId);
    if (!hero) return;

    std::vector<uint32_t> returned;
    // What is given back is worked out from the hero as it stood before the advance, so this must
    // stay ahead of the lines that replace the enchant points and take off the equipment.
    GetEnchantItem(GetUser(), hero, returned);
    std::vector<SReward> dust;
    // The list is flat, an id followed by its count: 101, 3, 102, 5 becomes 101 with 3 and 102
    // with 5. Testing i + 1 ignores an unpaired last value and also copes with an empty list.
    for (size_t i = 0; i + 1 < returned.size(); i += 2) {
        dust.push_back({static_cast<int32_t>(returned[i]), static_cast<int32_t>(returned[i + 1])});
    }

    // Kept for the event below, which reports both the old and the new colour.
    const int oldColor = hero->data.colorLevel;
    hero->Equipment().enchantPoints = advance.enchantPoints;
    hero->Equipment().UnEquipAll();
    hero->data.colorLevel = advance.colorLevel;
    hero->Equipment().loadCanEquipIndex();
    hero->CheckSkills();
    // Without a talent in the message the hero keeps the one it has.
    if (advance.hasTalent) hero->SetTalent({advance.talentType, advance.talentValue});
    // Comes last so that the figures are worked out from the new colour, equipment and talent
    // together.
    hero->data.Recompute();

    if (!dust.empty()) Broadcast(CEV_REWARDS, &dust, "UI_ENCHANT_ADVANCE");
    // Listeners to the rewards event could change the roster, so the hero is looked up again by id
    // before its pointer is used.
    hero = FindHero(advance.heroId);
    if (hero) Broadcast(EVENT_HERO_ADVANCED, hero, oldColor, int{advance.colorLevel});
}

void CGameSystemHeroClt::RC_HeroEvolution(uint32_t heroId, uint8_t stars) {
    CGameNpc* hero = FindHero(heroId);
    if (!hero) return;
    const int oldStars = hero->data.starLevel;
    hero->data.starLevel = stars;
    hero->data.Recompute();
    Broadcast(EVENT_HERO_EVOLUTION, hero, oldStars, int{stars});
}

void CGameSystemHeroClt::RC_HeroCall(uint32_t npcId) {
    // An id of 0 announces nothing. The roster is not touched here; new heroes enter it through
    // Rc_HeroAdded.
    if (npcId != 0) Broadcast(CEV_HERO_CALLED, npcId);
}

void CGameSystemHeroClt::RC_HeroTalentLevel(const Result<ETalentError, STalentLevel>& raised) {
    CGameNpc* hero = raised.code == kTalentOk ? FindHero(raised.value.heroId) : nullptr;
    if (!hero) return;
    // Raising the level changes the value and keeps the type, whereas a refresh replaces both.
    hero->SetTalent({hero->talent.type, raised.value.value});
    Broadcast(CEV_HERO_TALENT, hero);
}

void CGameSystemHeroClt::RC_HeroTalentRef(const Result<ETalentError, STalentDraw>& drawn) {
    CGameNpc* hero = drawn.code == kTalentOk ? FindHero(drawn.value.heroId) : nullptr;
    if (!hero) return;
    hero->SetTalent({drawn.value.type, drawn.value.value});
    Broadcast(CEV_HERO_TALENT, hero);
}

void CGameSystemHeroClt::RC_HeroSkillSLevel(int32_t index, const SHeroSkills& told) {
    std::map<uint32_t, uint8_t> levels;
    // If a skill is listed twice, the last entry wins: levels 2 and then 4 for one skill leave 4,
    // and the change is applied once.
    for (const SHeroSkill& entry : told) levels[entry.skillId] = entry.level;
    for (const auto& [skillId, level] : levels) {
        CGameNpc* hero = HeroAt(index);  // each change is announced
        CSkillInstance* skill = hero ? hero->Skills().FindSkill(skillId) : nullptr;
        if (!skill) continue;
        // The assignment has to stand between these two calls, so that the first meets the skill
        // at its old level and the second at its new one.
        hero->Skills().OnBeforeUpdateSkill(skill);
        skill->level = level;
        hero->Skills().OnSkillUpdate(skill);
    }
    // Sent once after the whole list, even if no hero or skill was found for it.
    Broadcast(CEV_HERO_SKILLS, index);
}
