// Line-ups of equal level against each other: which heroes are in them may help, but doesn't decide the fight.

#include <algorithm>
#include <cstdio>

#include "common/battle/headless/headless_fight.h"
#include "common/data/npc_table.h"
#include "common/model/creature/npc.h"
#include "tests/common/dice.h"
#include "tests/common/rules_test.h"

namespace {

constexpr size_t kTeamSize = 5;
constexpr int kFights = 100;  // chance moves a win rate by 5 % or so
// A win rate has to lie between these two. They leave room for several times the 5 % of chance
// around one half.
constexpr double kLeast = 0.15;
constexpr double kMost = 0.7;

struct SRecord {
    void Add(bool isWon) { wins += isWon, ++fights; }
    // No fights give 0 / 1 = 0 instead of a division by zero.
    double Rate() const { return static_cast<double>(wins) / std::max(fights, 1); }

    int wins = 0;
    int fights = 0;
};

class EqualFightsTest : public RulesTest {
protected:
    using Team = std::vector<const SNpc*>;

    // From the front to the back.
    Team FillUp(Team team) {
        // Given heroes stay and the rest are drawn without repeats, so the table needs at least
        // five heroes or this doesn't end.
        while (team.size() < kTeamSize) {
            const SNpc* hero = m_dice.Among(GetResAllNpc());
            if (!std::count(team.begin(), team.end(), hero)) team.push_back(hero);
        }
        // Orders by ascending type; equal types keep the order in which they came.
        std::stable_sort(team.begin(), team.end(), [](const SNpc* a, const SNpc* b) { return a->type < b->type; });
        return team;
    }

    bool Wins(const Team& team, const Team& rivals) {
        return CHeadlessFight(rules, {Heroes(team, 0), nullptr, Heroes(rivals, 1)}).Play().outcome ==
               SFightResult::kWon;
    }

private:
    std::vector<CGameNpc*> Heroes(const Team& team, int side) {
        constexpr uint8_t kLevel = 40;
        constexpr uint8_t kStars = 3;
        constexpr uint8_t kPurple = 7;  // the first colour level with four skills
        std::vector<CGameNpc*> heroes;
        for (const SNpc* hero : team) {
            // The reference is into the map, so creating the npc also stores it for later fights.
            // The side is part of the key because one hero can stand in both teams and needs a
            // creature for each.
            CGameNpc*& npc = m_heroes[{hero->id, side}];
            if (!npc) {
                npc = CreateEnemy({hero->id, kLevel, kStars, kPurple});
                npc->heroMark = true;  // it outlives the map
            }
            heroes.push_back(npc);
        }
        return heroes;
    }

    // The fixed seed draws the same sequence in each run.
    Dice m_dice{1};
    std::map<std::pair<int, int>, CGameNpc*> m_heroes;  // by id and side
};

// TOLVARNE_STORY=1 shows how often each wins.
TEST_F(EqualFightsTest, NoHeroAndNoSkillsDecideThem) {
    const auto check = [](const char* who, const SNpc& hero, const SRecord& record) {
        if (std::getenv("TOLVARNE_STORY")) std::printf("%s %u: %.0f %%\n", who, hero.id, 100 * record.Rate());
        EXPECT_GT(record.Rate(), kLeast) << who << ' ' << hero.id;
        EXPECT_LT(record.Rate(), kMost) << who << ' ' << hero.id;
    };

    std::map<int, SRecord> heroes;
    for (int fight = 0; fight < 6 * kFights; ++fight) {
        const Team team = FillUp({});
        const Team rivals = FillUp({});
        const bool isWon = Wins(team, rivals);
        for (const SNpc* hero : team) heroes[hero->id].Add(isWon);
        // An outcome other than kWon counts as a win of the rivals. Each of the 600 fights adds
        // ten entries, five for each side.
        for (const SNpc* hero : rivals) heroes[hero->id].Add(!isWon);
    }
    for (const auto& [id, record] : heroes) check("a line-up with", *ResFindNpc(id), record);

    std::map<std::vector<int>, Team> sharers;
    for (const SNpc* hero : GetResAllNpc()) sharers[hero->colorSkillIds].push_back(hero);
    for (auto& [skills, team] : sharers) {
        // Larger groups are cut to five, and smaller ones are filled up anew for each fight. A
        // group has at least the hero that created it, so front can name it.
        team.resize(std::min(team.size(), kTeamSize));
        SRecord record;
        for (int fight = 0; fight < kFights; ++fight) record.Add(Wins(FillUp(team), FillUp({})));
        check("all with the skills of", *team.front(), record);
    }
}

}  // namespace
