/*
 * Turns the lines of the four hero tables into rows. Each column list pairs a header name with the
 * member that receives its value, and each LoadLine hands its list to ReadColumns. What a column
 * list can't express is checked afterwards by hand, and a row that breaks such a rule ends in
 * RejectRow instead of kRowAccepted.
 */
#include "common/systems/hero/hero_tables.h"

#include <algorithm>

#include "common/data/script_config.h"

using qo_lib::QoCsvLine;

namespace {

const Column<SHeroAdvanced> kAdvanceColumns[] = {
    {"ID", &SHeroAdvanced::id},
    {"needGold", &SHeroAdvanced::needGold},
    {"nextID", &SHeroAdvanced::nextId},
};

const Column<SCallHero> kCallColumns[] = {
    {"ID", &SCallHero::id},
    {"soulId", &SCallHero::soulId},
    {"soulCount", &SCallHero::soulCount},
    {"goldCount", &SCallHero::goldCount},
};

const Column<SSkillLevel> kSkillLevelColumns[] = {
    {"ID", &SSkillLevel::id},
    {"needGoldExp", &SSkillLevel::needGold},
    {"maxLevel", &SSkillLevel::maxLevel},
    {"vecReqExp", &SSkillLevel::requirements},
    {"vecErrorTip", &SSkillLevel::errorTips},
};

const Column<SEvolution> kEvolutionColumns[] = {
    {"ID", &SEvolution::id},
    {"soulId", &SEvolution::soulId},
    {"vecGold", &SEvolution::gold},
    {"vecSoul", &SEvolution::souls},
};

}  // namespace

ERowResult CGameResHeroAdvanced::LoadLine(const QoCsvLine& line, SHeroAdvanced& row, bool) {
    ReadColumns(line, kAdvanceColumns, row);
    const std::vector<int> equipIds = SplitList<int>(line["equipIds"].Str());
    // The copy below writes into an array of exactly six. A longer list would run past its end,
    // and a shorter one would leave slots without a value from this line.
    if (equipIds.size() != row.equipIds.size()) return RejectRow("step %u needs six equipIds", row.id);
    std::copy(equipIds.begin(), equipIds.end(), row.equipIds.begin());
    return kRowAccepted;
}

ERowResult CGameResCallHero::LoadLine(const QoCsvLine& line, SCallHero& row, bool) {
    ReadColumns(line, kCallColumns, row);
    return kRowAccepted;
}

// These two start each row afresh, since lists are appended to.
ERowResult CGameResSkillLevel::LoadLine(const QoCsvLine& line, SSkillLevel& row, bool) {
    row = {};
    ReadColumns(line, kSkillLevelColumns, row);
    return kRowAccepted;
}

ERowResult CGameResEvolution::LoadLine(const QoCsvLine& line, SEvolution& row, bool) {
    row = {};
    ReadColumns(line, kEvolutionColumns, row);
    if (row.souls.size() != row.gold.size()) return RejectRow("hero %u: vecGold and vecSoul differ in length", row.id);
    // The first entry pays for the second star, so n entries lead to star n + 1. With a last star
    // of 5, four entries are enough and three are refused.
    const bool reachesLastStar = static_cast<int>(row.gold.size()) + 1 >= CGsCfg::maxstarlevel;
    return reachesLastStar ? kRowAccepted : RejectRow("hero %u has too few steps for the last star", row.id);
}
