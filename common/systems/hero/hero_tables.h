#pragma once

#include <array>
#include <cstdint>
#include <string>
#include <vector>

#include "common/data/res_table.h"

// A row of "advanced.csv": one step in a chain of colour levels.
struct SHeroAdvanced {
    uint32_t id = 0;
    std::array<uint32_t, 6> equipIds{};  // what each slot takes at this step
    uint32_t needGold = 0;
    uint32_t nextId = 0;  // 0 at the end of the chain
};

// A row of "call.csv": what it takes to summon the hero with this npc id.
struct SCallHero {
    uint32_t id = 0;
    uint32_t soulId = 0;
    int soulCount = 0;
    int goldCount = 0;
};

// A row of "skillLevel.csv": what the next level of the skill with this id takes.
struct SSkillLevel {
    uint32_t id = 0;
    qo_lib::QoExpr* needGold = nullptr;
    qo_lib::QoExpr* maxLevel = nullptr;
    std::vector<qo_lib::QoExpr*> requirements;
    std::vector<std::string> errorTips;  // one for each requirement
};

// A row of "evolution.csv": what each further star takes of the hero with this npc id.
struct SEvolution {
    uint32_t id = 0;
    uint32_t soulId = 0;
    std::vector<int> gold;   // the first is for the second star
    std::vector<int> souls;  // as many as gold
};

class CGameResHeroAdvanced : public CGameResTable<SHeroAdvanced> {
    ERowResult LoadLine(const qo_lib::QoCsvLine& line, SHeroAdvanced& row, bool reload) override;
};

class CGameResCallHero : public CGameResTable<SCallHero> {
    ERowResult LoadLine(const qo_lib::QoCsvLine& line, SCallHero& row, bool reload) override;
};

class CGameResSkillLevel : public CGameResTable<SSkillLevel> {
    ERowResult LoadLine(const qo_lib::QoCsvLine& line, SSkillLevel& row, bool reload) override;
};

class CGameResEvolution : public CGameResTable<SEvolution> {
    ERowResult LoadLine(const qo_lib::QoCsvLine& line, SEvolution& row, bool reload) override;
};
