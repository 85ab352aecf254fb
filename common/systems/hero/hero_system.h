#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "common/model/reward.h"
#include "common/systems/hero/hero_tables.h"
#include "common/world/game_system.h"
#include "qo_lib/event.h"

class CGameNpc;
class CGameUser;

extern qo_lib::QoEventDefine EVENT_HERO_ADVANCED;   // hero, old and new colour level
extern qo_lib::QoEventDefine EVENT_HERO_EVOLUTION;  // hero, old and new star level

enum EAdvanceError {
    kAdvanceOk = 0,
    kAdvanceLacksEquipment = 1,
    kAdvanceLacksGold = 2,
    kAdvanceAtLastColor = 3,
    kAdvanceInvalid = 10,
};

enum EEvolutionError {
    kEvolutionOk = 0,
    kEvolutionHasNoSteps = 1,
    kEvolutionLacksGold = 2,
    kEvolutionLacksSouls = 3,
    kEvolutionAtLastStar = 4,
    kEvolutionInvalid = 10,
};

enum ETalentError : uint8_t {
    kTalentOk = 0,
    kTalentInvalid = 1,
    kTalentHasNoItem = 3,
    kTalentLacksItems = 4,
    kTalentLacksColor = 5,
    kTalentLacksLevel = 7,
    kTalentLacksDiamonds = 8,
};

enum ETalentRefresh : uint8_t { kRefreshTalentType = 1, kRefreshTalentValue = 2 };

// The game system "hero": it owns the tables for the growth of heroes, creates heroes and monsters, and contains the
// rules that client and server both check.
//
// The world owns the creatures created here. The checks change nothing, except that those of the talent first give a
// hero the talent that is due.
class CGameSystemHero : public CGameSystemImp {
    QO_CLASS(CGameSystemHero)

public:
    bool Init(const qo_lib::QoIni& config) override;

    CGameNpc* CreateNpc(uint32_t npcId, uint32_t objId = 0) const;  // 0 asks for a new object id
    // a copy with the hero's bonuses, but without a master
    CGameNpc* CreateNpcFromExist(CGameNpc* hero) const;
    // These read what the two below write. The first reads into the creature of that object id when there is one.
    CGameNpc* CreateNpcFromMemPacket(qo_lib::QoPacket& in) const;
    CGameNpc* CreateNpcFromMemPacketDatabase(qo_lib::QoPacket& in) const;
    static bool WriteNpc(CGameNpc& npc, qo_lib::QoPacket& out);
    static bool WriteNpcDatabase(CGameNpc& npc, qo_lib::QoPacket& out);
    static void DestroyNpc(CGameNpc* npc, bool immediate = false);

    const SHeroAdvanced* FindHeroAdvanced(uint32_t stepId) const { return FindRow(m_advances, stepId); }
    const SCallHero* FindCallHero(uint32_t npcId) const { return FindRow(m_calls, npcId); }
    const SCallHero* FindCalllHeroWithSoulId(uint32_t soulId) const;
    const std::vector<const SCallHero*>& AllCallHeroes() const { return AllRows(m_calls); }
    const SSkillLevel* FindSkillLevel(uint32_t skillId) const { return FindRow(m_skillLevels, skillId); }
    const SEvolution* FindEvolution(uint32_t npcId) const { return FindRow(m_evolutions, npcId); }

    static int CountSoulsForDuplicate(uint32_t npcId);  // the stones that replace a hero that the player already has
    SReward StonesForDuplicate(uint32_t npcId) const;   // code 0 for a hero without soul stones

    bool CheckCanCallHero(CGameUser* user, uint32_t npcId) const;  // does not look at the gold
    EAdvanceError CheckCanAdvanced(CGameUser* user, CGameNpc* hero) const;
    EEvolutionError CheckCanEvolution(CGameUser* user, CGameNpc* hero) const;
    bool CheckEvolutionCount(CGameUser* user, CGameNpc* hero) const;  // has the soul stones for the next star
    int CountSoulsForNextStar(const CGameNpc& hero) const;            // 0 for a hero at the highest one

    // One more level, after the gold and levels that the player has already chosen to spend.
    bool CheckSkillCanAddLv(CGameUser* user, CGameNpc* hero, uint32_t skillId, int spentGold = 0,
                            int spentLevels = 0) const;
    // Lowers "level" from the requested level to the highest affordable one, and adds the costs to the two sums.
    bool CheckSkillAddLVS(CGameUser* user, CGameNpc* hero, uint32_t skillId, int& level, int& spentGold,
                          int& spentLevels) const;

    // These two first give the hero a talent that is due, whatever their names say.
    ETalentError CheckTalent(CGameUser* user, CGameNpc* hero, uint32_t* itemId = nullptr, int* count = nullptr) const;
    ETalentError CheckRefresh(CGameUser* user, CGameNpc* hero, uint8_t mode) const;  // an ETalentRefresh
    // The hero's bonus is the highest that the talent's level allows, so refining it again would bring nothing.
    static bool HasBestTalentValue(const CGameNpc& hero);

    // Appends the items that an advance returns for the hero's enchant points: ids and counts, alternating.
    void GetEnchantItem(CGameUser* user, CGameNpc* hero, std::vector<uint32_t>& items) const;

private:
    bool LoadResource();

    // The roster is stored with its player.
    void OnUserSave(CGameUser* user, qo_lib::QoDict* record, bool* failed);
    void OnUserLoad(CGameUser* user, qo_lib::QoDict* record, bool* failed);

    std::unique_ptr<CGameResHeroAdvanced> m_advances;
    std::unique_ptr<CGameResCallHero> m_calls;
    std::unique_ptr<CGameResSkillLevel> m_skillLevels;
    std::unique_ptr<CGameResEvolution> m_evolutions;
};

CGameSystemHero* HeroSystem_Shared();  // null without a world
