#pragma once

#include <cstdint>
#include <map>

#include "common/protocol/hero.h"
#include "common/systems/hero/hero_system.h"

// Sent after an answer of the server, when the player's copy has been updated.
extern qo_lib::QoEventDefine CEV_HERO_CALLED;  // uint32_t npc id: the hero has been summoned
// CGameNpc*: the hero's talent has another value, and perhaps another type
extern qo_lib::QoEventDefine CEV_HERO_TALENT;
extern qo_lib::QoEventDefine CEV_HERO_SKILLS;  // int roster index: these are the real levels of the hero's skills

// The game system "hero" on the client: it asks the shared rules before it sends a request, and changes the player's
// heroes as the server says. A request that the rules refuse is not sent.
//
// "Index" is a place in the roster. Each request that is sent awaits its answer, so the hub takes no second tap.
class CGameSystemHeroClt : public CGameSystemHero {
    QO_CLASS(CGameSystemHeroClt)

public:
    bool Init(const qo_lib::QoIni& config) override;

    bool OnCallHero(uint32_t npcId) const;
    bool OnAddSkillLevel(int index, uint32_t skillId) const;
    bool SendSkillsLevel(const std::map<uint32_t, uint8_t>& levels, int index) const;  // the levels wanted, by skill
    bool OnHeroAdvanced(int index) const;   // the window has called CheckCanAdvanced
    bool OnHeroEvolution(int index) const;  // and CheckCanEvolution
    ETalentError SendTalentLvUp(uint32_t npcId) const;
    ETalentError SendTalentRefresh(uint32_t npcId, ETalentRefresh mode) const;
    void SendAddHelpHero(uint32_t stageId) const;
    void SendRemoveHelpHero() const;

private:
    void Rc_HeroAdded(CGameUser& user, int16_t index, SRosterHero&& told);
    void RC_AddSkillLevel(uint32_t heroId, uint32_t skillId);
    void RC_HeroAdvanced(const SHeroAdvance& advance);
    void RC_HeroEvolution(uint32_t heroId, uint8_t stars);
    void RC_HeroCall(uint32_t npcId);
    void RC_HeroTalentLevel(const Result<ETalentError, STalentLevel>& raised);
    void RC_HeroTalentRef(const Result<ETalentError, STalentDraw>& drawn);
    void RC_HeroSkillSLevel(int32_t index, const SHeroSkills& told);
};

CGameSystemHeroClt* HeroSystem();  // null without a world
CGameNpc* HeroAt(int index);       // of the player; null where no hero stands
