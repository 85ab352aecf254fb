#pragma once

#include <array>
#include <cstdint>

class CGameUser;

constexpr int kLineUpSize = 5;
constexpr int32_t kNoHero = -1;

// The roster slots of the heroes that go into a fight, by position.
using LineUp = std::array<int32_t, kLineUpSize>;

// What a line-up is for.
enum EHeroLineUpType : int32_t {
    kLineUpGeneral = 0,
    kLineUpElite = 1,
    kLineUpTower = 3,
    kLineUpExplore = 4,
    kLineUpWorldBoss = 5,
    kLineUpDuelAsk = 7,
    kLineUpDuelAnswer = 8,
    kLineUpMine = 9,
    kLineUpPlunder = 10,
    kLineUpMineChange = 11,
    kLineUpFamilyFight = 12,
    kLineUpFamilyDefence = 13,
    kLineUpPveOrvik = 14,
    kLineUpPveOrvikDefence = 15,
    kLineUpCampWar = 17,
    kLineUpCampWarOwn = 18,
};

constexpr LineUp kEmptyLineUp = {kNoHero, kNoHero, kNoHero, kNoHero, kNoHero};

// A hero that another member of the family has left for hire.
struct SHire {
    bool IsSet() const { return heroId != 0; }

    uint64_t memberId = 0;
    uint32_t heroId = 0;  // in npc.csv
    int place = -1;       // in the line-up
};

// The fighters that the player sends: own heroes, and at most one hired hero. The line-up is empty at the hired hero's
// position.
struct SFightTeam {
    LineUp heroes = kEmptyLineUp;
    SHire hire;
};

int GetLineUpCombat(const CGameUser& user, const LineUp& lineUp);  // updates the heroes' attributes first

// Every empty position takes the next hero behind it, except the position that is kept free.
void CloseGaps(LineUp& lineUp, int keptFree = -1);
