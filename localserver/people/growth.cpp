/*
 * Turns a RolePlan into the state of a user, in the order values, stages, heroes, items, and then
 * renews the figures that depend on the whole roster. The values come first because a hero's level
 * is checked against the user's. Each helper returns an empty Complaint on success, and Grow stops
 * at the first other one without undoing what was done before. HighestDressedColor stands apart:
 * it only reads tables.
 */
#include "localserver/people/growth.h"

#include <algorithm>

#include "common/battle/skill/skill_container.h"
#include "common/data/drop_table.h"
#include "common/data/language.h"
#include "common/data/npc_table.h"
#include "common/data/resources.h"
#include "common/data/script_config.h"
#include "common/model/creature/npc.h"
#include "common/model/item/bags.h"
#include "common/model/item/equipment.h"
#include "common/model/user/user.h"
#include "common/systems/campaign/battle_system.h"
#include "common/systems/hero/hero_container.h"
#include "common/systems/hero/hero_system.h"
#include "common/systems/item/item_system.h"
#include "common/world/game_host.h"
#include "qo_lib/dbid.h"

namespace localserver {
namespace {

// 43200 minutes, or thirty days.
constexpr int kMostDoubleMinutes = 30 * 24 * 60;
constexpr uint8_t kHitPointTalent = 5;  // it suits every hero
constexpr int kMostGuideSteps = 999;

struct Bounded {
    const char* name;
    int value;
    int lowest;
    int highest;
};

// Both ends of a range are allowed. The first value outside its range, in the order of the list,
// makes the complaint.
Complaint CheckBounds(std::initializer_list<Bounded> values) {
    for (const auto& [name, value, lowest, highest] : values) {
        if (value >= lowest && value <= highest) continue;
        return FormatText("%s is %d, but must be from %d to %d", name, value, lowest, highest);
    }
    return {};
}

Complaint GrowValues(CGameUser& user, const RolePlan& plan) {
    // Written before the check, because the limit for skillPoints depends on it. A negative number
    // counts as 0 here, so the cast cannot wrap, and the check below then reports it.
    user.vip.rewardPoints = static_cast<uint32_t>(std::max(plan.vipPoints, 0));
    user.UpdateVipInfo();  // it sets the most skill points
    const Complaint complaint = CheckBounds({
        {"level", plan.level, 1, GetRoleMaxLevel()},
        {"vipPoints", plan.vipPoints, 0, INT32_MAX},
        {"money", plan.money, 0, CGameUser::kMaxWealth},
        {"diamonds", plan.diamonds, 0, CGameUser::kMaxWealth},
        {"stamina", plan.stamina, 0, GetMaxBp()},
        {"skillPoints", plan.skillPoints, 0, user.GetMaxSP(false)},
        {"guideSteps", plan.guideSteps, 0, kMostGuideSteps},
        {"doubleExpMinutes", plan.doubleExpMinutes, 0, kMostDoubleMinutes},
    });
    if (complaint) return complaint;

    user.data.level = static_cast<uint16_t>(plan.level);
    user.data.money = plan.money;
    user.data.diamonds = plan.diamonds;
    user.stamina.points = static_cast<int16_t>(plan.stamina);
    user.skillPoints.points = static_cast<uint8_t>(plan.skillPoints);
    user.stamina.lastAddTime = user.skillPoints.lastAddTime = GetServerTime();
    // Steps count from 1: guideSteps 3 adds 1, 2 and 3, and 0 adds none.
    for (int step = 1; step <= plan.guideSteps; ++step) user.AddGuide(step);
    user.guide.needFightShow = plan.tutorialFight;
    user.guide.needForced = plan.forcedGuide;
    // The server time is in seconds. The longest plan adds 43200 * 60 = 2592000 of them, which an
    // int holds easily.
    if (plan.doubleExpMinutes > 0) user.campaign.doubleExpEndTime = GetServerTime() + plan.doubleExpMinutes * 60;
    return {};
}

// A counted drop comes as early as its row allows.
void WinStage(UserBattle& battle, const SNodeInfo& stage) {
    battle.AddBattleStar(stage.id, SUserSubBattleInfo::kMaxStars);
    BattleSystem_Shared()->OpenNextStage(battle, stage);
    const SDropInfo* drops = ResFindDropInfo(stage.dropId);
    SUserSubBattleInfo::DropCounters& counters = battle.FindUserSubBattleInfo(stage.id)->dropCounters;
    // A stage without a drop row leaves the counters as they are. Where the two lists differ in
    // length, the shorter one decides.
    for (size_t i = 0; drops && i < std::min(drops->countedDrops.size(), counters.size()); ++i) {
        counters[i].threshold = static_cast<uint8_t>(drops->countedDrops[i].minPlays);
    }
}

// Wins stage after stage, chapter by chapter from number 0, up to and including the one whose id
// is last. Ids are only compared for equality, so the order is that of the chapters and not of the
// numbers. An unknown id is noticed only after every stage has been won, which is one reason why
// the user is of no use after a complaint.
Complaint WinStages(UserBattle& battle, int last) {
    if (last == 0) return {};
    for (int number = 0; const SSection* chapter = BattleSystem_Shared()->GetBattleInfo(kDiffGeneral, number);
         ++number) {
        for (const SNodeInfo* stage : chapter->Stages()) {
            WinStage(battle, *stage);
            if (stage->id == last) return {};
        }
    }
    return FormatText("stagesWon is %d, but the campaign has no such stage", last);
}

// Needs the hero's final colour, which decides about the talent and the skills. So AddHero sets
// the colour first.
void Teach(CGameNpc& hero, int skillLevel) {
    // The rules only draw a talent's type and value for a hero without one.
    if (hero.GetColor() >= CGsCfg::talentOpenColor) {
        hero.talent = {kHitPointTalent, CSkillContainer::GetTalentBaseValue(1, kHitPointTalent)};
    }
    hero.CheckSkills();
    hero.RefAddTalentValue(false);

    CSkillContainer& skills = hero.Skills();
    for (int color = 0; color < kColorCount; ++color) {
        skills.SetSkillLevel(skills.GetColorSkill(color), static_cast<uint8_t>(skillLevel));
    }
}

// Fills the slots from 0 to pieces - 1 with the items that the hero's own index names for them.
// The index is loaded here, so level and colour must be final by now. The first piece that doesn't
// fit ends it, and those before it stay on.
Complaint Dress(CGameNpc& hero, int pieces) {
    CEquipContainer& equipment = hero.Equipment();
    equipment.loadCanEquipIndex();
    for (int slot = 0; slot < pieces; ++slot) {
        const uint32_t itemId = equipment.GetEquipIndex(slot);
        if (!equipment.Equip(ItemSystem_Shared()->CreateItem(itemId), slot, true, false)) {
            return FormatText("he cannot wear item %d at level %d", itemId, hero.GetLevel());
        }
    }
    return {};
}

// Until _AddHero succeeds, the hero belongs to this function, which must destroy him on failure.
// After that he is in the roster and stays there, even when a later step complains.
Complaint AddHero(CGameUser& user, const HeroPlan& plan) {
    CGameNpc* hero = HeroSystem_Shared()->CreateNpc(static_cast<uint32_t>(plan.npcId));
    if (!hero) return "npc.csv does not know him";
    if (!user.GetHeroes()._AddHero(hero)) {
        CGameSystemHero::DestroyNpc(hero);
        return "the roster is full";
    }

    SCreData& data = hero->data;
    // The initial values also serve as the lower bounds, so a plan can raise colour and stars but
    // not reduce them. For a hero who starts with 2 stars, 0 gives 2, 3 gives 3, and 1 is a
    // complaint.
    const int colorLevel = plan.colorLevel ? plan.colorLevel : data.colorLevel;
    const int stars = plan.stars ? plan.stars : data.starLevel;
    const Complaint complaint = CheckBounds({
        {"level", plan.level, 1, user.GetLevel()},
        {"colour", colorLevel, data.colorLevel, CGsCfg::maxcolorlevel},
        {"stars", stars, data.starLevel, CGsCfg::maxstarlevel},
        {"skills", plan.skillLevel, 1, plan.level},
        {"pieces", plan.pieces, 0, CEquipContainer::kSlotCount},
    });
    if (complaint) return complaint;

    hero->dbId = plan.dbId ? plan.dbId : qo_lib::QoDBID::Generate();
    // These three must be written before Teach and Dress, which work from them.
    data.level = static_cast<uint16_t>(plan.level);
    data.colorLevel = static_cast<uint8_t>(colorLevel);
    data.starLevel = static_cast<uint8_t>(stars);
    Teach(*hero, plan.skillLevel);
    return Dress(*hero, plan.pieces);
}

// One entry of a plan makes a single CItemInstance that carries the whole count. So the count
// cannot exceed what one such instance may hold, which is 1 for a kind that isn't countable.
Complaint AddItem(CGameUser& user, int itemId, int count) {
    std::unique_ptr<CItemInstance> item = ItemSystem_Shared()->CreateItem(static_cast<uint32_t>(itemId));
    if (!item) return "itemtalbe.csv does not know it";
    const int most = item->itemClass->countable ? item->itemClass->maxCount : 1;
    if (Complaint complaint = CheckBounds({{"the count", count, 1, most}})) return complaint;

    item->count = count;
    if (!user.GetBags().AddItem(std::move(item), kItemLogReward)) return "the bag is full";
    return {};
}

}  // namespace

Complaint Grow(CGameUser& user, const RolePlan& plan) {
    if (Complaint complaint = GrowValues(user, plan)) return complaint;
    if (Complaint complaint = WinStages(user.GetBattle(), plan.stagesWon)) return complaint;
    for (const HeroPlan& hero : plan.heroes) {
        // Looks in the roster and not in the plan, so a hero whom the user had before the call
        // counts as well.
        const bool isTwice = user.GetHeroes().FindHeroByIndex(static_cast<uint32_t>(hero.npcId));
        if (const Complaint complaint = isTwice ? "he is there twice" : AddHero(user, hero)) {
            return FormatText("hero %d: %s", hero.npcId, *complaint);
        }
    }
    for (const auto& [itemId, count] : plan.items) {
        if (const Complaint complaint = AddItem(user, itemId, count)) {
            return FormatText("item %d: %s", itemId, *complaint);
        }
    }
    // Only now do all heroes have their levels, skills and pieces, from which these totals are
    // made.
    user.GetHeroes().RefreshBonuses();
    user.ComposeHeroGS();
    return {};
}

// Climbs the hero's chain of advancement rows while each piece of a row can be worn. It starts one
// below the default colour, since the first row stands for the default itself. With default 1 and
// two wearable rows it goes 0, 1, 2 and returns 2. If even the first row is too high, the result
// is one below the default, and for an unknown npc it is 0.
int HighestDressedColor(int npcId, int level) {
    const SNpc* npc = ResFindNpc(npcId);
    if (!npc) return 0;
    // An item that the tables don't know counts as one that cannot be worn, and so ends the climb.
    const auto mayWear = [level](uint32_t itemId) {
        const CItemBaseClass* item = ItemSystem_Shared()->GetItemBaseClass(itemId);
        return item && item->minLevel <= level;
    };
    int color = npc->defaultColorLevel - 1;
    const SHeroAdvanced* step = HeroSystem_Shared()->FindHeroAdvanced(npc->defaultAdvancedId);
    while (step && color < CGsCfg::maxcolorlevel &&
           std::all_of(step->equipIds.begin(), step->equipIds.end(), mayWear)) {
        ++color;
        step = HeroSystem_Shared()->FindHeroAdvanced(step->nextId);
    }
    return color;
}

}  // namespace localserver
