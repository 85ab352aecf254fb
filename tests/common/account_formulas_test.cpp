/*
 * Evaluates formula strings for a player and checks both their answers and what they change. The
 * content object carries all that a formula can see: the player, and where a test sets them a
 * target, an item, a hero as self, a multiplier or a list that collects rewards. Expect compares
 * answers, with {} for a formula that has none, while Do only demands that the evaluation
 * succeeds. Rules that belong to scripts are supplied by small functions which the tests define
 * and remove.
 */
#include "common/data/task_table.h"
#include "common/expr/interface_state.h"
#include "common/model/reward.h"
#include "common/systems/camp_war/camp_war_user.h"
#include "common/systems/campaign/user_battle.h"
#include "common/systems/family/family.h"
#include "common/systems/group/group_record.h"
#include "common/systems/mark/mark_record.h"
#include "common/systems/pond/user_pond.h"
#include "common/systems/recharge/user_recharge.h"
#include "common/systems/task/task_system.h"
#include "tests/common/formula_test.h"
#include "tests/common/item_fixture.h"

namespace {

class AccountFormulasTest : public ItemRulesTest {
protected:
    // The values are the IDs of the rows in task.csv below and have to change with them.
    enum : int { kDailyTask = 1, kStoryTask, kTimedTask };

    AccountFormulasTest() {
        // Written in the constructor, which runs before SetUp. Task 1 wants one win in stage 5,
        // two in stage 6 and three PVP fights; task 2 wants a level above 4; task 3 has no target
        // but a limit of 60 seconds.
        WriteFile("task.csv",
                  "ID,type,time_limit,subBattleWinId,subBattleWinNum,completePVP,expFinishReq\n"
                  "1,2,,5;6,1;2,3,\n2,1,,,,,Level>4\n3,2,60,,,,\n");
        WriteFile("vip.csv", "ID,needRecharge\n1,0\n2,100\n");
    }

    void SetUp() override {
        ASSERT_NO_FATAL_FAILURE(ItemRulesTest::SetUp());
        user->OnEnterWorld();
        content = SExprContent(user);
    }

    void Expect(std::initializer_list<FormulaCase> cases) const { ExpectAnswers(content, cases); }
    // Success does not mean that anything was given: AddItem(5,0) passes here and leaves the bag
    // empty.
    void Do(const char* formula) const { EXPECT_TRUE(Evaluate(formula, content)) << formula; }
    static void RunScript(const char* code) { ASSERT_TRUE(GameScript()->RunString(code)); }

    SExprContent content;
};

TEST_F(AccountFormulasTest, PlainValues) {
    // The camp war record is still null at this point, and the formula has to answer 0 all the
    // same.
    Expect({{"GetCampWarFightNum", 0}, {"IsRecharge", false}, {"IsFirstUser", false}, {"GetMarkLevel(0)", 0}});
    user->campWar.camp = 3;
    user->campWar.record = std::make_shared<CampWarUserData>();
    user->campWar.record->fightCount = 4;
    user->stamina.points = 5;
    user->worldBoss.fights = 6;
    user->GetPond().dayCount = 7;
    user->vip.paid = 1;
    user->guide.needForced = true;
    user->AddGuide(8);
    // The answer 5 below fits 0 + 0 + 2 + 3, the levels above the first. Level 0 must count as
    // nothing and not as -1.
    for (const uint8_t level : {0, 1, 3, 4}) user->GetGroups().emplace_back().level = level;
    Expect({{"GetUserCamp", 3}, {"GetCampWarFightNum", 4}, {"GetBp", 5}, {"JionWorldBossNum", 6}, {"GetPontClick", 7}});
    Expect({{"IsRecharge", true}, {"IsFirstUser", true}, {"IsGuideFinish(8)", true}, {"IsGuideFinish(-8)", false}});
    Expect({{"GetGroupUpLevel", 5}});

    user->GetMarks()[1].type = 1;
    user->GetMarks()[1].level = 5;
    // The answer is the place, counted from 1, of the first mark in use with at least the level
    // asked for, or 0 if there is none. The mark at index 0 has no type yet and is passed over,
    // although level 0 would do.
    Expect({{"GetMarkLevel(0)", 2}});
    user->GetMarks()[0].type = 1;
    user->GetMarks()[0].level = 1;
    Expect({{"GetMarkLevel(1)", 1}, {"GetMarkLevel(5)", 2}, {"GetMarkLevel(6)", 0}});

    user->GetBattle().SetBattleStar(9, 2);
    user->GetBattle().curStage = 9;
    // GetBattleStar takes no stage and answers for curStage, so both lines above are needed.
    Expect({{"GetBattleStar", 2}, {"IsFinishBattle(9)", true}, {"IsFinishBattle(10)", false}});

    SMonthRecharge& card = user->GetRecharge().GetMonthRecharge();
    card.kind = 3;
    card.extraDays = 9;
    // 36 hours count as one day. The nine extra days do not show while the card runs, only once
    // its end is reached.
    card.endTime = TestClock::Seconds() + 36 * 3600;
    Expect({{"GetYueKaType", 3}, {"GetYueKaLastDay", 1}});
    card.endTime = TestClock::Seconds();
    Expect({{"GetYueKaLastDay", 9}});
}

TEST_F(AccountFormulasTest, QuestionsAboutHeroes) {
    RunScript("function GetNpcColor(level) return level - 1, 0 end");
    Expect({{"GetAllSkillLevel", 0}, {"IsHeroCanUpStar", false}, {"IsHeroEquipMax", false}});
    Recruit(kArcher);
    CGameNpc& knight = Recruit(kKnight);
    // Index 1 is the knight, the second to be recruited; the questions without a hero argument are
    // about the hero shown.
    g_showHeroGrid = 1;
    // Souls and fury both stop just short here, so that the next step of each turns its answer.
    Give(kSoul, 4);
    knight.data.fury = 999;
    Expect({{"IsHeroCanUpStar", false}, {"IsFuryMax", false}, {"CheckEquip", false}, {"HaveHeroCanEnchant", false}});

    Give(kSoul);
    knight.data.fury = 1000;
    knight.Skills().FindSkill(11)->level = 4;
    knight.Skills().SetColorSkill(kColorOrange, 15);
    ASSERT_TRUE(knight.Equipment().Equip(Make(kSword), 0, false, false));
    Expect({{"IsHeroCanUpStar", true}, {"IsFuryMax", true}, {"CheckEquip", true}, {"HaveHeroCanEnchant", true}});
    Expect({{"GetAllSkillLevel", 5}, {"IsHeroEquipMax", false}});
    // Slot 0 already holds the sword. IsHeroEquipMax turns true only when no slot is empty.
    for (int slot = 1; slot < CEquipContainer::kSlotCount; ++slot)
        knight.Equipment().Equip(Make(kHelm), slot, false, false);
    Expect({{"IsHeroEquipMax", true}});

    knight.Equipment().UnEquipAll();
    knight.data.colorLevel = 3;
    // The knight at color level 3 is counted for 1 as well as for 3, so the first argument is a
    // lower bound.
    Expect({{"CheckEquip", true}, {"GetHeroNum(1)", 2}, {"GetHeroNum(3)", 1}, {"GetHeroNum(3,3)", 0}});
}

TEST_F(AccountFormulasTest, TasksAreHandedInWhenAllTheirTargetsAreMet) {
    CUserTask& tasks = *FindUserTask(*user);
    // The reference is used after further tasks have been added, so AddTask must not move those
    // already there.
    SUserTaskInfo& daily = *tasks.AddTask(*ResFindTask(kDailyTask));
    tasks.AddTask(*ResFindTask(kStoryTask));
    tasks.AddFinishedTask(7);
    tasks.AddFinishedLimitTask(kDailyTask);
    Expect({{"InexistentTask(1)", false}, {"InexistentTask(3)", true}, {"GetLimitTaskFC(1)", 1}});
    Expect({{"IsFinishTask(7)", true}, {"IsFinishTask(1)", false}, {"IsFinishTask(-1)", false}});

    // The wins suffice, but the PVP fights are still lacking, and one unmet target holds the task
    // back.
    daily.subBattleWins = {1, 2};
    Expect({{"HaveCanFinishTask", 0}});
    daily.pvpFights = 3;
    // The answer is the type of a task that can be handed in, here 2 from the daily row.
    Expect({{"HaveCanFinishTask", 2}});
    // Again three wins in all, but stage 6 is one short, and a surplus in stage 5 does not make up
    // for it.
    daily.subBattleWins = {2, 1};
    Expect({{"HaveCanFinishTask", 0}});
    daily.subBattleWins = {1, 2};
    user->data.level = 5;
    // Both tasks are ready now, and type 1 goes before type 2.
    Expect({{"HaveCanFinishTask", 1}});

    // The timed task has no targets, but one that was not accepted cannot be handed in.
    EXPECT_FALSE(TaskSystem_Shared()->CanFinishTask(kTimedTask, *user));
    SUserTaskInfo& timed = *tasks.AddTask(*ResFindTask(kTimedTask));
    EXPECT_TRUE(TaskSystem_Shared()->CanFinishTask(kTimedTask, *user));
    Pass(61'000, 1000);
    EXPECT_FALSE(TaskSystem_Shared()->CanFinishTask(kTimedTask, *user));
    // What counts is when the targets were met: 60 seconds after acceptance is still in time,
    // however late the task is handed in.
    timed.metTime = timed.acceptTime + 60;
    EXPECT_TRUE(TaskSystem_Shared()->CanFinishTask(kTimedTask, *user));

    user->OnLeaveWorld(0);
    Expect({{"InexistentTask(1)", {}}, {"IsFinishTask(7)", {}}, {"GetLimitTaskFC(1)", {}}, {"HaveCanFinishTask", 0}});
}

TEST_F(AccountFormulasTest, AmountsAreGivenAndTakenAlsoInReverse) {
    // The third argument does not turn the signs: 50 - 20 leaves 30 gold and 9 - 2 leaves 7
    // diamonds. Stamina is counted in 16 bits, so 65556 comes to 20, and 15 are left after -5.
    for (const char* formula : {"AddMoney(50)", "AddMoney(-20)", "AddDiamond(9)", "AddDiamond(-2)", "AddDiamond(0)",
                                "AddBP(65556)", "AddBP(-5)", "AddUserExp(1)", "AddRewardVip(100)"}) {
        EXPECT_TRUE(Evaluate(formula, content, true)) << formula;
    }
    EXPECT_EQ(user->data.money, 30);
    EXPECT_EQ(user->data.diamonds, 7);
    EXPECT_EQ(user->data.exp, 1);
    Expect({{"GetBp", 15}, {"GetVipLevel", 1}, {"AddFamilyExp(5)", {}}});

    Do("AddRewardVip(-30)");
    EXPECT_EQ(user->vip.rewardPoints, 70u);
    // Taking 80 from 70 stops at 0; the points are unsigned and would otherwise wrap to a huge
    // number.
    Do("AddRewardVip(-80)");
    EXPECT_EQ(user->vip.rewardPoints, 0u);

    user->family.record = std::make_shared<FamilyInfo>();
    user->family.record->GetFamilyInfo();
    Do("AddFamilyExp(5)");
    EXPECT_EQ(user->family.record->exp, 5u);

    content.target = &Recruit(kKnight);
    // The order of the cases matters, since the second one fills up the experience that the first
    // and third ask about.
    Expect({{"CanAddHeroExp", true}, {"AddHeroExp(1000000)", 0}, {"CanAddHeroExp", false}, {"HeroLevel", 1}});
}

TEST_F(AccountFormulasTest, ItemsAreMultipliedAndNoEmptyStackIsMade) {
    for (const char* formula : {"AddItem(5,0)", "AddItem(5,-3)", "AddItem(999,1)"}) Do(formula);
    EXPECT_EQ(Bag().GetBagSize(), 0);
    // Multipliers of 0 and -1 count as 1: 3 + 3 + 6 makes the 12 below.
    for (const int multiplier : {0, -1, 2}) {
        content.multiplier = multiplier;
        Do("AddItem(5,3)");
    }
    EXPECT_EQ(Bag().GetItemCount(kOre), 12);
}

TEST_F(AccountFormulasTest, RewardsCanBeCollectedInPlaceOfBeingGiven) {
    std::vector<SReward> rewards;
    content.rewards = &rewards;
    for (const char* formula : {"AddMoney(50)", "AddDiamond(9)", "AddBP(5)", "AddUserExp(1)", "AddRewardVip(100)",
                                "AddItem(5,3)", "AddHero(101)", "AddItem(5,0)"}) {
        Do(formula);
    }
    // The list keeps the order of the formulas, and AddItem(5,0) leaves no entry.
    EXPECT_EQ(rewards, (std::vector<SReward>{{kRewardGold, 50},
                                             {kRewardDiamonds, 9},
                                             {kRewardStamina, 5},
                                             {kRewardExp, 1},
                                             {kRewardVipPoints, 100},
                                             {5, 3},
                                             {HeroRewardCode(101), 1}}));
    EXPECT_EQ(user->data.money, 0);
    EXPECT_EQ(Bag().GetBagSize(), 0);
    EXPECT_EQ(user->GetHeroes().GetHeroCount(), 0);
}

TEST_F(AccountFormulasTest, AHeroWhomHeHasComesAsSoulStones) {
    RunScript("function GetTransform(source, npc) return source + npc - 90 end");
    // The first 101 and the first 103 are recruited, their repeats are turned into stones by the
    // script's number, and the unknown 999 gives nothing.
    for (const char* formula : {"AddHero(101)", "AddHero(101)", "AddHero(999)", "AddHero(103)", "AddHero(103)"}) {
        Do(formula);
    }
    EXPECT_EQ(user->GetHeroes().GetHeroCount(), 2);
    EXPECT_EQ(Bag().GetItemCount(kSoul), 15);
    // Without the script function a repeated hero is still worth 5 stones, from 15 to 20.
    RunScript("GetTransform = nil");
    Do("AddHero(101)");
    EXPECT_EQ(Bag().GetItemCount(kSoul), 20);
}

TEST_F(AccountFormulasTest, ABoxGivesWhatTheScriptDrawsToThePlayerOnly) {
    // The box's class id arrives as the argument, so this box holds three of item 5.
    RunScript("function GetItemBox_Item(box) return 5, box end");
    CItemBaseClass row;
    row.id = 3;
    CItemInstance box;
    box.itemClass = &row;
    content.item = &box;
    Expect({{"ItemBoxItem", {}}});

    CreatureEvents<CItemInstance*> shown(EVENT_ITEM_GET_SHOW);
    row.type = CItemBaseClass::kTypeItemBox;
    Do("ItemBoxItem");
    // With a hero as self the formula succeeds and the box is shown, but no items are added: the
    // count stays 3.
    content.self = &Recruit(kKnight);
    Do("ItemBoxItem");
    RunScript("GetItemBox_Item = nil");
    Expect({{"ItemBoxItem", {}}});
    EXPECT_EQ(Bag().GetItemCount(kOre), 3);
    // Two entries, one each for the player and the hero; the calls without an answer showed
    // nothing.
    EXPECT_EQ(shown.heard, std::vector(2, &box));
}

}  // namespace
