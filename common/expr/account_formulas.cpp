// Formulas about a player's account: for tasks, steps of the guide and the conditions of items.

#include <algorithm>

#include "common/battle/skill/skill_container.h"
#include "common/data/task_table.h"
#include "common/data/vip_table.h"
#include "common/expr/formula.h"
#include "common/expr/interface_state.h"
#include "common/model/creature/npc.h"
#include "common/model/item/equipment.h"
#include "common/model/user/user.h"
#include "common/systems/camp_war/camp_war_user.h"
#include "common/systems/campaign/user_battle.h"
#include "common/systems/group/group_record.h"
#include "common/systems/hero/hero_container.h"
#include "common/systems/hero/hero_system.h"
#include "common/systems/item/item_system.h"
#include "common/systems/mark/mark_record.h"
#include "common/systems/pond/user_pond.h"
#include "common/systems/recharge/user_recharge.h"
#include "common/systems/task/task_system.h"
#include "common/world/game_host.h"

namespace {

// Plain values.

template <auto kSubject, auto kField>
bool GetValue(const CGameUser& user, const CFormulaCall& call) {
    // Two member pointers are applied in turn: kSubject picks a part of the user, kField a value
    // inside that part. A new plain value therefore needs just an entry in g_formulas.
    return call.Answer(user.*kSubject.*kField);
}

bool IsGuideFinished(const CGameUser& user, const CFormulaCall& call) {
    return call.Answer(user.IsGuideFinished(call.Int(0)));
}

bool GetCampWarFights(const CGameUser& user, const CFormulaCall& call) {
    // A user without a camp war record counts as having fought 0 times.
    return call.Answer(user.campWar.record ? user.campWar.record->fightCount : 0);
}

bool GetPondShells(const CGameUser& user, const CFormulaCall& call) {
    return call.Answer(user.GetPond().dayCount);
}

// The first mark that has reached the level, counted from 1. 0 when there is none.
bool FindMark(const CGameUser& user, const CFormulaCall& call) {
    // Closed marks still take up a place. With a closed mark, an open one of level 3 and an open
    // one of level 5, asking for level 5 answers 3.
    int place = 0;
    for (const MarkUserInfo& mark : user.GetMarks()) {
        ++place;
        if (mark.IsOpen() && mark.level >= call.Int(0)) return call.Answer(place);
    }
    return call.Answer(0);
}

bool CountGroupLevelUps(const CGameUser& user, const CFormulaCall& call) {
    int sum = 0;
    // A group starts to count from its second level. Levels 0, 1 and 4 add 0, 0 and 3; the max
    // keeps a level of 0 from lowering the sum.
    for (const GroupUserInfo& group : user.GetGroups()) sum += std::max(group.level - 1, 0);
    return call.Answer(sum);
}

// Purchases.

bool HasPaid(const CGameUser& user, const CFormulaCall& call) {
    return call.Answer(user.vip.paid != 0);
}

bool GetShownVipLevel(const CGameUser& user, const CFormulaCall& call) {
    const SVipInfo* row = user.GetVipInfo();
    // Players see levels one lower than the table's, so row 1 is shown as 0. Without a row the
    // formula fails and gives no answer.
    return row && call.Answer(row->level - 1);
}

bool GetCardKind(const CGameUser& user, const CFormulaCall& call) {
    return call.Answer(user.GetRecharge().GetMonthRecharge().kind);
}

bool GetCardDays(const CGameUser& user, const CFormulaCall& call) {
    constexpr uint32_t kSecondsPerDay = 86400;
    const SMonthRecharge& card = user.GetRecharge().GetMonthRecharge();
    const uint32_t now = GetServerTime();
    // The comparison comes first because the times are unsigned and the difference would wrap for
    // an expired card. Part days are dropped: 100000 seconds left give 1 day, and anything under
    // 86400 gives 0. Once the end time is reached, the answer comes from extraDays instead.
    return card.endTime > now ? call.Answer((card.endTime - now) / kSecondsPerDay) : call.Answer(card.extraDays);
}

// Heroes.

bool CountHeroes(const CGameUser& user, const CFormulaCall& call) {
    // The second argument is optional, and UINT8_MAX stands in for it when it is left out.
    return call.Answer(user.GetHeroes().GetHeroNumByColor(call.Int(0), call.Int(1, UINT8_MAX)));
}

// Answers true at the first hero that passes kTest, so the tests should not rely on being run for
// every hero. Empty places in the container are skipped, and a user without heroes gets false.
template <bool (*kTest)(CGameUser&, CGameNpc&)>
bool AnyHero(CGameUser& user, const CFormulaCall& call) {
    const CHeroContainer& heroes = user.GetHeroes();
    for (int index = 0; index < heroes.GetHeroCount(); ++index) {
        CGameNpc* hero = heroes.GetHero(index);
        if (hero && kTest(user, *hero)) return call.Answer(true);
    }
    return call.Answer(false);
}

// About the hero in the hero panel. 0 or false when there is none.
template <auto kQuestion>
bool ShownHero(CGameUser& user, const CFormulaCall& call) {
    CGameNpc* hero = user.GetHeroes().GetHero(g_showHeroGrid);
    using Value = decltype(kQuestion(user, *hero));
    // Value is the return type of the question, so a missing hero gives false for IsFullyEquipped
    // and 0 for SumSkillLevels. The decltype does not evaluate its operand, so naming *hero there
    // is fine even when hero is null.
    return call.Answer(hero ? kQuestion(user, *hero) : Value{});
}

bool HasFullFury(CGameUser&, CGameNpc& hero) {
    return hero.data.fury >= CGameCreature::kMaxFury;
}

bool HasBeenEquipped(CGameUser&, CGameNpc& hero) {
    // A colour level above 0 counts even when the hero wears nothing at the moment.
    return hero.GetColor() > 0 || hero.Equipment().CountWorn() > 0;
}

bool IsFullyEquipped(CGameUser&, CGameNpc& hero) {
    return hero.Equipment().CheckAllEquip();
}

bool CanEnchant(CGameUser& user, CGameNpc& hero) {
    const CGsItem* items = ItemSystem_Shared();
    // The null check is part of the loop condition, so without an item system no slot is looked at
    // and the answer is false.
    for (int slot = 0; items && slot < CEquipContainer::kSlotCount; ++slot) {
        const CItemInstance* piece = hero.Equipment().GetEquip(slot);
        if (piece && items->CheckEquipAddExp(&user, piece)) return true;
    }
    return false;
}

bool HasSoulsForStar(CGameUser& user, CGameNpc& hero) {
    return HeroSystem_Shared() && HeroSystem_Shared()->CheckEvolutionCount(&user, &hero);
}

int SumSkillLevels(CGameUser&, CGameNpc& hero) {
    int sum = 0;
    for (int color = 0; color < kColorCount; ++color) {
        // A colour without a skill adds nothing to the sum.
        if (const CSkillInstance* skill = hero.Skills().GetColorSkill(color)) sum += skill->level;
    }
    return sum;
}

bool CanTargetGainExp(const CGameUser& user, const CFormulaCall& call) {
    // The formula is registered with OnSelf, so user is the one acting, while the hero comes from
    // the target of the call. A target that is not an NPC makes the formula fail without an
    // answer.
    const CGameNpc* hero = ObjectCast<CGameNpc>(call.content.target);
    return hero && call.Answer(hero->CanAddExp(0, &user));
}

// The campaign and the tasks.

bool GetCurrentStars(const CGameUser& user, const CFormulaCall& call) {
    // Asks for the stars of the stage the user is in now, taken from curStage, not for a stage
    // named in the formula.
    return call.Answer(user.GetBattle().GetBattleStar(user.GetBattle().curStage));
}

bool IsStageWon(const CGameUser& user, const CFormulaCall& call) {
    return call.Answer(user.GetBattle().IsFinishSubBattle(call.Int(0)));
}

bool LacksTask(const CGameUser& user, const CFormulaCall& call) {
    const CUserTask* tasks = FindUserTask(user);
    // Missing task data makes the formula fail; it is not taken to mean that the user lacks the
    // task.
    return tasks && call.Answer(!tasks->IsExistTask(call.Int(0)));
}

bool IsTaskFinished(const CGameUser& user, const CFormulaCall& call) {
    const CUserTask* tasks = FindUserTask(user);
    return tasks && call.Answer(tasks->IsTaskFinished(call.Int(0)));
}

bool GetTaskTimesToday(const CGameUser& user, const CFormulaCall& call) {
    CUserTask* tasks = FindUserTask(user);
    return tasks && call.Answer(tasks->GetLimitTaskCurNum(call.Int(0)));
}

// 1 when a story task can be completed, otherwise 2 when another task can, otherwise 0.
bool FindFinishableTask(CGameUser& user, const CFormulaCall& call) {
    constexpr uint32_t kStoryTask = 1;
    const CGameSystemTask* system = TaskSystem_Shared();
    const CUserTask* tasks = FindUserTask(user);
    // Unlike the task formulas above, this one answers 0 when the system or the user's tasks are
    // missing, the same as when nothing can be finished.
    if (!system || !tasks) return call.Answer(0);

    int found = 0;
    for (const SUserTaskInfo& task : tasks->slots) {
        if (!task.IsInUse() || !system->CanFinishTask(*task.row, user)) continue;
        if (task.row->type == kStoryTask) return call.Answer(1);
        // The search goes on after this, because a story task in a later slot takes precedence. If
        // slot 0 holds another finishable task and slot 3 a finishable story task, the answer is
        // 1.
        found = 2;
    }
    return call.Answer(found);
}

using User = SUserValues;

// Each entry gives the name used in formulas, the names of the arguments with optional ones in
// brackets, and the handler. OnSelf and OnTarget choose whose user the handler receives, so
// swapping them changes whom a formula asks about.
CFormula g_formulas[] = {
    {"GetUserCamp", "", OnSelf<GetValue<&User::campWar, &User::CampWar::camp>>},
    {"GetBp", "", OnSelf<GetValue<&User::stamina, &User::Stamina::points>>},
    {"JionWorldBossNum", "", OnSelf<GetValue<&User::worldBoss, &User::WorldBoss::fights>>},
    {"IsFirstUser", "", OnSelf<GetValue<&User::guide, &User::Guide::needForced>>},
    {"IsGuideFinish", "step", OnSelf<IsGuideFinished>},
    {"GetCampWarFightNum", "", OnSelf<GetCampWarFights>},
    {"GetPontClick", "", OnSelf<GetPondShells>},
    {"GetMarkLevel", "level", OnSelf<FindMark>},
    {"GetGroupUpLevel", "", OnSelf<CountGroupLevelUps>},

    {"IsRecharge", "", OnSelf<HasPaid>},
    {"GetVipLevel", "", OnSelf<GetShownVipLevel>},
    {"GetYueKaType", "", OnSelf<GetCardKind>},
    {"GetYueKaLastDay", "", OnSelf<GetCardDays>},

    {"GetHeroNum", "lowestColorLevel [bound]", OnSelf<CountHeroes>},
    {"IsFuryMax", "", OnSelf<AnyHero<HasFullFury>>},
    {"CheckEquip", "", OnSelf<AnyHero<HasBeenEquipped>>},
    {"HaveHeroCanEnchant", "", OnSelf<AnyHero<CanEnchant>>},
    {"IsHeroEquipMax", "", OnSelf<ShownHero<IsFullyEquipped>>},
    {"IsHeroCanUpStar", "", OnSelf<ShownHero<HasSoulsForStar>>},
    {"GetAllSkillLevel", "", OnSelf<ShownHero<SumSkillLevels>>},
    {"CanAddHeroExp", "", OnSelf<CanTargetGainExp>},

    {"GetBattleStar", "", OnTarget<GetCurrentStars>},
    {"IsFinishBattle", "stage", OnTarget<IsStageWon>},
    {"InexistentTask", "task", OnTarget<LacksTask>},
    {"IsFinishTask", "task", OnTarget<IsTaskFinished>},
    {"GetLimitTaskFC", "task", OnTarget<GetTaskTimesToday>},
    {"HaveCanFinishTask", "", OnSelf<FindFinishableTask>},
};

}  // namespace
