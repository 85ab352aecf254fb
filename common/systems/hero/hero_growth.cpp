// The hero system's rules for summoning a hero and making it stronger.

#include <algorithm>
#include <optional>
#include <utility>

#include "common/battle/skill/skill_container.h"
#include "common/data/npc_table.h"
#include "common/data/resources.h"
#include "common/data/script_config.h"
#include "common/expr/game_expression.h"
#include "common/model/creature/npc.h"
#include "common/model/item/bags.h"
#include "common/model/item/equipment.h"
#include "common/model/user/user.h"
#include "common/systems/hero/hero_container.h"
#include "common/systems/hero/hero_system.h"
#include "qo_lib/ini.h"

namespace {

constexpr uint8_t kSummonableCamps = 2;  // the only bit that a camp type may have
constexpr int kLastSkillLevel = 199;     // the highest one that can be requested or raised

// The gold for the skill's next level, or nothing when the player cannot have that level.
std::optional<int> PriceOfNextLevel(CGameUser& user, CGameNpc& hero, CSkillInstance& skill, const SSkillLevel& rule,
                                    int spentGold, int spentLevels) {
    // The formulas see the skill through this context, so the price is for the step up from its
    // present level.
    SExprContent context(&user);
    context.target = &hero;
    context.skill = &skill;
    CGameExpression& formulas = *GameExpr();

    const int price = formulas.GetExprInteger(rule.needGold, context);
    // The sum is made in 64 bits so that it cannot overflow an int. Each level also takes one
    // skill point: with 3 points and 3 levels already spent, there is no fourth.
    if (int64_t{spentGold} + price > user.data.money || spentLevels >= user.skillPoints.points) return std::nullopt;
    if (!formulas.GetExprListBool(rule.requirements, context)) return std::nullopt;
    if (skill.level >= formulas.GetExprInteger(skill.GetSkillClass()->maxLevel, context)) return std::nullopt;
    return price;
}

// What holds of the next star before the last star and the gold are looked at.
EEvolutionError CheckSouls(const CGameUser& user, const CGameNpc& hero, const SEvolution* rule) {
    if (!rule) return kEvolutionInvalid;
    if (rule->gold.empty()) return kEvolutionHasNoSteps;
    const size_t star = hero.data.starLevel;
    // Stars count from 1 and the lists from 0, so a hero with one star needs souls[0].
    // CheckCanEvolution relies on this range test when it reads the gold at the same place.
    if (star == 0 || star > rule->gold.size()) return kEvolutionInvalid;
    return user.GetBags().GetItemCount(rule->soulId) < rule->souls[star - 1] ? kEvolutionLacksSouls : kEvolutionOk;
}

// More than a check: a hero of sufficient colour without a talent skill is given one here.
// CheckTalent and CheckRefresh can therefore change the hero, although they are const.
ETalentError GiveDueTalent(const CGameUser* user, CGameNpc* hero) {
    if (!user || !hero) return kTalentInvalid;
    if (hero->GetColor() < CGsCfg::talentOpenColor) return kTalentLacksColor;
    if (hero->Skills().GetTalentSkill()) return kTalentOk;

    hero->CheckSkills();
    // Asked again because CheckSkills may have found no talent for this hero.
    if (!hero->Skills().GetTalentSkill()) return kTalentInvalid;
    hero->RefAddTalentValue(false);
    return kTalentOk;
}

}  // namespace

bool CGameSystemHero::CheckCanCallHero(CGameUser* user, uint32_t npcId) const {
    // A lent help hero is not found here and does not stand in the way of a summons.
    if (!user || user->GetHeroes().FindHeroByIndex(npcId)) return false;
    const auto* npc = ResFindNpc(npcId);
    const SCallHero* call = FindCallHero(npcId);
    // The mask rejects any bit besides 2: camp types 0 and 2 pass, 1 and 3 do not.
    if (!npc || npc->campType & ~kSummonableCamps || !call) return false;
    return user->GetBags().GetItemCount(call->soulId) >= call->soulCount;
}

int CGameSystemHero::CountSoulsForNextStar(const CGameNpc& hero) const {
    const SEvolution* rule = FindEvolution(hero.GetNpcId());
    const int star = hero.data.starLevel;
    if (!rule || rule->souls.empty() || star >= CGsCfg::maxstarlevel) return 0;
    // A star outside the list takes the last entry. With souls of 10, 20 and 50, two stars give
    // 20, while zero or four stars give 50, as long as the star limit is not reached.
    const bool isListed = star > 0 && star <= static_cast<int>(rule->souls.size());
    return isListed ? rule->souls[star - 1] : rule->souls.back();
}

EAdvanceError CGameSystemHero::CheckCanAdvanced(CGameUser* user, CGameNpc* hero) const {
    if (!user || !hero) return kAdvanceInvalid;
    if (!hero->Equipment().CheckAllEquip()) return kAdvanceLacksEquipment;
    const SHeroAdvanced* step = FindHeroAdvanced(hero->Equipment().GetAdvancedId());
    // A step without a successor ends the chain and counts as invalid, even before the colour
    // limit is looked at.
    if (!step || step->nextId == 0) return kAdvanceInvalid;
    if (hero->data.colorLevel >= CGsCfg::maxcolorlevel) return kAdvanceAtLastColor;
    return user->data.money < int64_t{step->needGold} ? kAdvanceLacksGold : kAdvanceOk;
}

EEvolutionError CGameSystemHero::CheckCanEvolution(CGameUser* user, CGameNpc* hero) const {
    if (!user || !hero) return kEvolutionInvalid;
    const SEvolution* rule = FindEvolution(hero->GetNpcId());
    // Once this has passed, the rule is not null and the star lies within the gold list, so the
    // index below needs no test of its own. Missing souls are reported ahead of the last star.
    if (const EEvolutionError error = CheckSouls(*user, *hero, rule)) return error;
    if (hero->data.starLevel >= CGsCfg::maxstarlevel) return kEvolutionAtLastStar;
    return user->data.money < rule->gold[hero->data.starLevel - 1] ? kEvolutionLacksGold : kEvolutionOk;
}

// True as soon as the souls suffice. CheckCanEvolution may still refuse the same hero for the last
// star or for lack of gold.
bool CGameSystemHero::CheckEvolutionCount(CGameUser* user, CGameNpc* hero) const {
    return user && hero && CheckSouls(*user, *hero, FindEvolution(hero->GetNpcId())) == kEvolutionOk;
}

// The two spent amounts stand for raises that the caller has already counted but not yet taken
// from the user; they are added to the price and compared with the points.
bool CGameSystemHero::CheckSkillCanAddLv(CGameUser* user, CGameNpc* hero, uint32_t skillId, int spentGold,
                                         int spentLevels) const {
    CSkillInstance* skill = user && hero ? hero->Skills().FindSkill(skillId) : nullptr;
    const SSkillLevel* rule = FindSkillLevel(skillId);
    if (!skill || !skill->GetSkillClass() || skill->level > kLastSkillLevel || !rule) return false;
    return PriceOfNextLevel(*user, *hero, *skill, *rule, spentGold, spentLevels).has_value();
}

// The level goes in as the wanted one and comes out as the one that can be reached, while the two
// spent amounts grow with each level counted. Nothing is taken from the user.
bool CGameSystemHero::CheckSkillAddLVS(CGameUser* user, CGameNpc* hero, uint32_t skillId, int& level, int& spentGold,
                                       int& spentLevels) const {
    CSkillInstance* skill = user && hero ? hero->Skills().FindSkill(skillId) : nullptr;
    const SSkillLevel* rule = FindSkillLevel(skillId);
    if (!skill || !skill->GetSkillClass() || level <= skill->level || level > kLastSkillLevel || !rule) return false;

    const uint8_t ownLevel = skill->level;  // the formulas read each level from the skill
    for (; skill->level < level; ++skill->level) {
        const std::optional<int> price = PriceOfNextLevel(*user, *hero, *skill, *rule, spentGold, spentLevels);
        // Stopping early is no failure. If not even one level is possible, the result is still
        // true and level comes back as the skill's own level, so callers must compare the two.
        if (!price) break;
        spentGold = WrapAdd(spentGold, *price);
        ++spentLevels;
    }
    // Hands out the level reached and puts the skill back in one step. From level 3 with 6 wanted
    // and gold for two levels, level becomes 5, spentLevels grows by 2 and the skill is at 3
    // again.
    level = std::exchange(skill->level, ownLevel);
    return true;
}

ETalentError CGameSystemHero::CheckTalent(CGameUser* user, CGameNpc* hero, uint32_t* itemId, int* count) const {
    if (const ETalentError error = GiveDueTalent(user, hero)) return error;
    // Needs no null test, because GiveDueTalent reports success only when the talent skill exists.
    const uint8_t talentLevel = hero->Skills().GetTalentSkill()->level;
    if (!CSkillContainer::CheckTalentLv(hero->GetLevel(), talentLevel)) return kTalentLacksLevel;

    uint32_t neededId = 0;
    int needed = 0;
    CSkillContainer::GetTalentItem(hero->GetNpcId(), talentLevel, neededId, needed);
    // A level without a listed item is refused rather than given for nothing.
    if (neededId == 0 || needed < 1) return kTalentHasNoItem;
    if (user->GetBags().GetItemCount(neededId) < needed) return kTalentLacksItems;
    // Written only on success, so a caller who is told that items are lacking does not learn which
    // ones.
    if (itemId) *itemId = neededId;
    if (count) *count = needed;
    return kTalentOk;
}

ETalentError CGameSystemHero::CheckRefresh(CGameUser* user, CGameNpc* hero, uint8_t mode) const {
    if (const ETalentError error = GiveDueTalent(user, hero)) return error;
    // Comes after GiveDueTalent, so a hero can receive the due talent even when the mode is then
    // refused.
    if (mode != kRefreshTalentType && mode != kRefreshTalentValue) return kTalentInvalid;
    const int price = mode == kRefreshTalentType ? CGsCfg::UpTalentTypeNeed : CGsCfg::UpTalentValueNeed;
    return user->data.diamonds < price ? kTalentLacksDiamonds : kTalentOk;
}

bool CGameSystemHero::HasBestTalentValue(const CGameNpc& hero) {
    const CSkillInstance* skill = hero.Skills().GetTalentSkill();
    const int best = skill ? CSkillContainer::GetMaxTalentAttribute(skill->level, hero.talent.type) : 0;
    // Without a talent skill or a positive maximum the answer is no, even for a value of 0.
    return best > 0 && hero.talent.value >= best;
}

void CGameSystemHero::GetEnchantItem(CGameUser* user, CGameNpc* hero, std::vector<uint32_t>& items) const {
    if (!user || !hero || !GetGameSpecialIni()) return;
    const qo_lib::QoSection& settings = (*GetGameSpecialIni())["enchant"];
    const std::vector<int> worths = SplitList<int>(settings["item"].value, "|");  // item ids and points, alternating
    // An odd length would leave an id without its points, so the whole list is then ignored.
    if (worths.size() % 2 != 0) return;

    const float rate = settings.FindEntry("rate") ? static_cast<float>(settings["rate"]) : 1.0f;
    int points = std::max(Truncate(static_cast<float>(hero->Equipment().enchantPoints) * rate), 0);
    // Takes as many of each item as the points allow, in the order of the list, so large worths
    // belong first. With 2350 points and the list 11|1000|12|100, items receives 11, 2, 12, 3 and
    // the last 50 points are lost.
    for (size_t i = 0; i < worths.size(); i += 2) {
        const int worth = worths[i + 1];
        if (worth <= 0 || points < worth) continue;
        items.push_back(worths[i]);
        items.push_back(points / worth);
        points %= worth;
    }
}
