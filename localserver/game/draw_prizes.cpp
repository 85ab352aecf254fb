/*
 * Turns the rows of the draws' table into lists of reward codes, each with a weight and a lowest
 * and highest number. Words for whole groups of heroes are replaced by the single codes while a
 * row is read, so the hero data must be loaded before this table, and the item data too, because
 * the finished codes are looked up there. Heroes that a row excludes are taken out of the gathered
 * list, and a row that ends up empty or holds an unknown code is rejected.
 */
#include "localserver/game/draw_prizes.h"

#include <algorithm>

#include "common/data/npc_table.h"
#include "common/model/reward.h"
#include "common/protocol/lottery.h"
#include "common/systems/hero/hero_system.h"
#include "common/systems/item/item_system.h"

namespace localserver {
namespace {

constexpr std::string_view kHeroes = "heroes";
constexpr std::string_view kStones = "stones";

// Adds the heroes that come with this many stars, each as a reward code or as the id of the soul stones.
void AddHeroes(std::vector<int>& codes, int stars, bool asStones) {
    for (const SCallHero* call : HeroSystem_Shared()->AllCallHeroes()) {
        const SNpc* npc = ResFindNpc(static_cast<int>(call->id));
        // A hero that can be called but has no NPC row is passed over, because its stars cannot be
        // told.
        if (!npc || npc->defaultStartLevel != stars) continue;
        codes.push_back(static_cast<int>(asStones ? call->soulId : HeroRewardCode(static_cast<int32_t>(call->id))));
    }
}

void ReadPrizes(const qo_lib::QoCsvValue& cell, SPrizes& prizes) {
    for (const std::string& prize : SplitList<std::string>(cell.Str())) {
        // Gives the number behind the word, or 0 if the entry doesn't begin with it: "heroes2"
        // gives 2 for "heroes" and 0 for "stones". A word without a number also gives 0, and the
        // entry is then read as a plain code.
        const auto starsBehind = [&prize](std::string_view word) {
            return prize.compare(0, word.size(), word) == 0 ? std::atoi(prize.c_str() + word.size()) : 0;
        };
        if (const int stars = starsBehind(kHeroes)) {
            AddHeroes(prizes.codes, stars, false);
        } else if (const int starsOfStones = starsBehind(kStones)) {
            AddHeroes(prizes.codes, starsOfStones, true);
        } else {
            for (const int code : SplitList<int>(prize)) prizes.codes.push_back(code);
        }
    }
}

void TakeOut(std::vector<int>& codes, int npcId) {
    // Takes out each occurrence, as a hero may be listed by its own code and through a group as
    // well.
    codes.erase(std::remove(codes.begin(), codes.end(), HeroRewardCode(npcId)), codes.end());
}

const Column<SPrizes> kColumns[] = {
    {"ID", &SPrizes::id},
    {"draw", &SPrizes::draw},
    {"prizes", ReadPrizes},
    {"without",
     [](const auto& cell, auto& prizes) {
         // This works on the codes gathered so far, so the column has to come after "prizes";
         // before it, the list would be empty and nobody would be left out.
         for (const int npcId : SplitList<int>(cell.Str())) TakeOut(prizes.codes, npcId);
     }},
    {"fewest", &SPrizes::fewest},
    {"most", &SPrizes::most},
    {"weight", &SPrizes::weight},
};

}  // namespace

bool SPrizes::AreHeroes() const {
    // The first code answers for the whole row, which relies on rows not mixing heroes with other
    // prizes.
    return !codes.empty() && SReward{codes.front()}.HeroId() != 0;
}

ERowResult CPrizeTable::LoadLine(const qo_lib::QoCsvLine& line, SPrizes& prizes, bool) {
    ReadColumns(line, kColumns, prizes);
    if (prizes.draw > kVipLottery) return RejectRow("there is no draw %d", prizes.draw);
    // The list can also be empty because "without" has removed all its heroes. A weight of 0 is
    // accepted, a negative one is not.
    if (prizes.codes.empty() || prizes.fewest < 1 || prizes.fewest > prizes.most || prizes.weight < 0) {
        return RejectRow("the draws' prizes %u are none", prizes.id);
    }
    for (const int code : prizes.codes) {
        const SReward prize{code};
        // A hero must be one that can be called; an entry in the NPC table alone is not enough.
        const bool isKnown = prize.HeroId() ? HeroSystem_Shared()->FindCallHero(prize.HeroId()) != nullptr
                                            : ItemSystem_Shared()->GetItemBaseClass(prize.ItemId()) != nullptr;
        if (!isKnown) return RejectRow("the draws cannot bring %d", code);
    }
    return kRowAccepted;
}

}  // namespace localserver
