// The campaign's tables and checks.

#include "common/data/resources.h"
#include "common/model/item/bags.h"
#include "common/model/user/user.h"
#include "common/systems/campaign/battle_system.h"
#include "common/systems/item/item_system.h"
#include "tests/common/rules_test.h"
#include "tests/qo_lib/log_capture.h"

namespace {

// StarGet lists three chests as pairs, the stars needed first and the reward id second.
constexpr char kChapters[] =
    "ID,Number,Diff,StarGet\n"
    "1,0,0,\"3,1;6,2;9,3\"\n"
    "2,1,0,\"3,1;6,2;9,3\"\n";
// The rows are chosen for their edges. Stage 4 sits at sort 4 and leaves a gap at 3, stage 7
// belongs to no chapter, and only stage 2 has a play limit. Stages 1, 2, 3 and 7 cost 1 + 5 = 6
// stamina.
constexpr char kStages[] =
    "ID,diff,chapterID,sort,needLevel,needFinish,type,enterCost,winCost,fightNum\n"
    "1,0,1,0,1,,2,1,5,0\n"
    "2,0,1,1,3,1;0,1,1,5,2\n"
    "3,0,1,2,1,,1,1,5,0\n"
    "4,0,1,4,1,,0,0,0,0\n"
    "7,10,0,0,1,,3,1,5,0\n";

class CampaignRules : public RulesTest {
protected:
    // The tables are written in the constructor so that they are in place before SetUp runs. A
    // derived fixture can overwrite them in its own constructor, which runs after this one.
    CampaignRules() {
        WriteFile("sectiontable.csv", kChapters);
        WriteFile("battletable.csv", kStages);
    }
    void SetUp() override {
        RulesTest::SetUp();
        user = World()->CreateUser();
        user->data.level = 5;
        user->stamina.points = 100;
        GiveTickets(10);
    }

    // The bags take over the ticket item, so it must not be used after the move.
    void GiveTickets(int count) const {
        auto ticket = ItemSystem_Shared()->CreateItem(GetRaidsId());
        ticket->count = count;
        user->GetBags().AddItem(std::move(ticket), {});
    }
    const CGsBattleMgr& System() const { return *BattleSystem_Shared(); }
    UserBattle& Battle() const { return user->GetBattle(); }

    CGameUser* user = nullptr;
};

TEST_F(CampaignRules, AChapterHoldsItsStagesUpToTheFirstGap) {
    const SSection& chapter = *System().GetBattleInfo(kDiffGeneral, 0);
    // Sorts 0, 1 and 2 are filled and 3 is missing, so stage 4 is not listed, although it still
    // counts as the final one.
    EXPECT_EQ(chapter.Stages().size(), 3u);
    EXPECT_TRUE(chapter.isFinalBattleId(4));
    EXPECT_EQ(System().FindSubBattleInfo(2)->chapter, &chapter);
    // A stage without a chapter is found by its id but has a null chapter, so callers must check
    // before following it.
    EXPECT_EQ(System().FindSubBattleInfo(7)->chapter, nullptr);
    EXPECT_EQ(System().GetBattleInfo(kDiffElite, 0), nullptr);
    EXPECT_EQ(System().GetBattleInfo(kDiffGeneral, 30), nullptr);
    // Chapter 2 has no stages and answers 0 instead of reading past an empty list.
    EXPECT_EQ(System().FindBattleInfo(2)->GetFinalBattleId(), 0);
}

TEST_F(CampaignRules, AStageAsksForOthersALevelStaminaAndPlays) {
    const auto check = [this](int32_t stage) { return System().CheckCanFight(user, stage); };
    EXPECT_EQ(check(99), kBattleUnknown);
    EXPECT_EQ(check(-1), kBattleUnknown);
    EXPECT_EQ(check(2), kBattleLacksStages);
    EXPECT_EQ(check(1), kBattleOk);
    // Stage 1 is of type 2 and cannot be fought again once it has been won.
    Battle().SetBattleStar(1, 1);
    EXPECT_EQ(check(1), kBattleWonBefore);

    EXPECT_EQ(check(2), kBattleOk);
    Battle().AddSubBattlePlayCount(2, nullptr);
    Battle().AddSubBattlePlayCount(2, nullptr);
    EXPECT_EQ(check(2), kBattleUsedUp);
    // From here on the faults pile up: the plays remain used up while the level drops below 3. The
    // answer changes each time, so a missing level is told before used-up plays, and missing
    // stamina before both.
    user->data.level = 2;
    EXPECT_EQ(check(2), kBattleLacksLevel);
    // One point less than the 6 that the stage costs.
    user->stamina.points = 5;
    EXPECT_EQ(check(2), kBattleLacksStamina);
}

TEST_F(CampaignRules, ANewDayGivesPlaysAndPurchasesBack) {
    Battle().SetBattleStar(1, 1);
    Battle().SetBattleStar(2, 3);
    Battle().AddSubBattlePlayCount(2, nullptr);
    Battle().AddSubBattlePlayCount(2, nullptr);
    // The reference is used again after further plays are counted, so the record has to stay where
    // it is in memory.
    SUserSubBattleInfo& stage = *Battle().FindUserSubBattleInfo(2);
    stage.purchases = 1;

    clock.Pass(86400u * 1000);
    // The first play counted on a new day clears the old counters before adding itself. Plays
    // therefore go from 2 to 1, not to 3, while the stars remain.
    Battle().AddSubBattlePlayCount(2, nullptr);  // a fight that began before midnight
    EXPECT_EQ(stage.plays, 1);
    EXPECT_EQ(stage.purchases, 0);
    EXPECT_EQ(stage.stars, 3);
    EXPECT_EQ(System().CheckCanFight(user, 2), kBattleOk);
}

TEST_F(CampaignRules, SweepsNeedStarsTicketsPlaysAndForSeveralVip) {
    const auto check = [this](int32_t stage, int count) { return System().CheckRaids(user, stage, count); };
    EXPECT_EQ(check(3, 0), kBattleUnknown);
    EXPECT_EQ(check(3, 2), kBattleLacksVip);
    // Neither stage has been won yet. Stage 3, which has no play limit, is reported as short of
    // stars; stage 2, which has one, as having no record.
    EXPECT_EQ(check(3, 1), kBattleLacksStars);
    EXPECT_EQ(check(2, 1), kBattleNoRecord);
    Battle().SetBattleStar(3, 3);
    Battle().SetBattleStar(2, 3);
    EXPECT_EQ(check(3, 1), kBattleOk);

    user->AddRewardVip(1000000);
    // Ten sweeps use exactly the 10 tickets and 60 of the 100 stamina.
    EXPECT_EQ(check(3, 10), kBattleOk);
    // Eleven sweeps cost 66 stamina, which is there, but need one ticket too many. Seventeen cost
    // 102, and then the stamina is told although tickets are missing too.
    EXPECT_EQ(check(3, 11), kBattleLacksTickets);
    EXPECT_EQ(check(3, 17), kBattleLacksStamina);
    Battle().AddSubBattlePlayCount(2, nullptr);
    // One of the two daily plays is gone, so a single sweep fits and two do not.
    EXPECT_EQ(check(2, 1), kBattleOk);
    EXPECT_EQ(check(2, 2), kBattleUsedUp);
}

TEST_F(CampaignRules, OfAllThatASweepOfAPlaceLacksTheLastIsTold) {
    user->explore.places[0].count = 4;
    // The count is passed by reference and cut down to what the place has left, from 10 to 4, even
    // when the check fails.
    int count = 10;
    EXPECT_EQ(System().CheckExploreRaid(user, 7, count), kBattleLacksStars);
    EXPECT_EQ(count, 4);
    Battle().SetBattleStar(7, 3);
    EXPECT_EQ(System().CheckExploreRaid(user, 7, count), kBattleOk);
    user->stamina.points = 0;
    EXPECT_EQ(System().CheckExploreRaid(user, 7, count), kBattleLacksStamina);
    // Stamina is still 0 here, yet the used-up place is reported, since it is checked later.
    user->explore.places[0].count = 0;
    EXPECT_EQ(System().CheckExploreRaid(user, 7, count), kBattleUsedUp);
}

TEST_F(CampaignRules, PlaysAreBoughtByThePriceListOfTheVipLevel) {
    EXPECT_EQ(System().CheckCanBuyCount(user, 2), kBattleUnknown);
    Battle().SetBattleStar(2, 1);
    // Without a VIP level no purchase is allowed, so even the first attempt counts as having
    // bought them all.
    EXPECT_EQ(System().CheckCanBuyCount(user, 2), kBattleBoughtAll);
    user->AddRewardVip(1000000);
    user->data.diamonds = 0;
    EXPECT_EQ(System().CheckCanBuyCount(user, 2), kBattleLacksDiamonds);
    user->data.diamonds = 100000;
    EXPECT_EQ(System().CheckCanBuyCount(user, 2), kBattleOk);
    // The record must carry today's date; otherwise the 200 purchases could pass for those of an
    // earlier day and be ignored.
    Battle().FindUserSubBattleInfo(2)->day = UserBattle::GetNowDay();
    Battle().FindUserSubBattleInfo(2)->purchases = 200;
    EXPECT_EQ(System().CheckCanBuyCount(user, 2), kBattleBoughtAll);
}

TEST_F(CampaignRules, AChestOpensOnceForStarsOfStagesThatCanBePlayedAgain) {
    // Stage 1 cannot be replayed, so its three stars do not count and the first chest still lacks
    // its 3. The stars of stage 2 then suffice.
    Battle().SetBattleStar(1, 3);
    EXPECT_EQ(System().CheckStarItem(user, 1, 0), kStarChestLacksStars);
    Battle().SetBattleStar(2, 3);
    EXPECT_EQ(System().CheckStarItem(user, 1, 0), kStarChestClosed);
    Battle().AddStarGetCount(1, 0);
    EXPECT_EQ(System().CheckStarItem(user, 1, 0), kStarChestTaken);
    // A chapter has chests 0 to 2, so index 3 is out of range, just as chapter 9 does not exist.
    EXPECT_EQ(System().CheckStarItem(user, 1, 3), kStarChestUnknown);
    EXPECT_EQ(System().CheckStarItem(user, 9, 0), kStarChestUnknown);
}

TEST(CampaignTables, ADamagedTableOrSettingStopsTheStart) {
    // Most cases append one bad row to a good table, such as a third chapter that takes number 1
    // of difficulty 0 from the second. The others replace the table's content with a short, faulty
    // one.
    const struct {
        const char* file;
        std::string content;
        const char* complaint;
    } cases[] = {
        {"sectiontable.csv", "ID,Number,Diff,StarGet\n1,0,0,\"3,1;6,2\"\n", "star get count < 3"},
        {"sectiontable.csv", "ID,Number,Diff,StarGet\n1,0,0,\"3,1;6;9,3\"\n", "StarGet size error"},
        {"sectiontable.csv", std::string(kChapters) + "3,1,0,\"3,1;6,2;9,3\"\n", "have same battle diff:0 sort:1"},
        {"sectiontable.csv", std::string(kChapters) + "3,30,0,\"3,1;6,2;9,3\"\n", "diff:0 sort:30"},
        {"sectiontable.csv", std::string(kChapters) + "3,0,2,\"3,1;6,2;9,3\"\n", "diff:2 sort:0"},
        {"battletable.csv", std::string(kStages) + "5,0,9,0,,,,,,\n", "can not find id:9 battleinfo"},
        {"battletable.csv", std::string(kStages) + "5,0,1,25,,,,,,\n", "sub battle sort must max < 25"},
        {"battletable.csv", std::string(kStages) + "5,0,1,2,,,,,,\n", "have same subbattle battleId:5 sort:2"},
        {"starget.csv", "ID,Item\n1,7\n", "StarGet size error"},
    };
    for (const auto& damaged : cases) {
        // AssetsTest is used outside a test of its own here. The struct supplies the required
        // TestBody and makes WriteFile public, and each round gets a new one.
        struct Host : AssetsTest {
            void TestBody() override {}
            using AssetsTest::WriteFile;
        } files;
        // Both good tables are written first and the damaged file last, so the start can fail only
        // because of that one.
        files.WriteFile("sectiontable.csv", kChapters);
        files.WriteFile("battletable.csv", kStages);
        files.WriteFile(damaged.file, damaged.content);
        // The capture has to be in place before Start, which writes the complaint.
        LogCapture log;
        CRulesHost rules;
        EXPECT_FALSE(rules.Start()) << damaged.complaint;
        const std::string complaints = log.Complaints();
        EXPECT_NE(complaints.find(damaged.complaint), std::string::npos) << complaints;
    }
}

// The assets: what a row names must exist.
class CampaignSamples : public RulesTest {};

TEST_F(CampaignSamples, EveryStageLeadsOnAndHasItsRewards) {
    const CGsBattleMgr& system = *BattleSystem_Shared();
    for (const EDIFF diff : {kDiffGeneral, kDiffElite}) {
        // Follows nextBattleId from the first stage of the first chapter and expects to meet the
        // stages in the order in which the chapters list them. A wrong link, within a chapter or
        // between two, shows at the first stage that differs.
        int32_t next = system.GetBattleInfo(diff, 0)->stages[0]->id;
        // The chapter numbers run without a gap, and the first one that gives null ends the loop.
        for (int number = 0; const SSection* chapter = system.GetBattleInfo(diff, number); ++number) {
            for (const SNodeInfo* stage : chapter->Stages()) {
                EXPECT_EQ(stage->id, next);
                next = stage->nextBattleId;
                for (const SNodeInfo::SPile& pile : stage->raidItems) {
                    EXPECT_TRUE(ItemSystem_Shared()->GetItemBaseClass(pile.itemId)) << stage->id;
                }
            }
            for (const SSection::SChest& chest : chapter->starGet) {
                const SStarGet* reward = system.FindStarItemGetInfo(chest.rewardId);
                ASSERT_TRUE(reward) << chapter->id;
                for (const SStarGet::SPile& pile : reward->items) {
                    EXPECT_TRUE(ItemSystem_Shared()->GetItemBaseClass(pile.itemId)) << reward->id;
                }
            }
        }
        // The last stage of a difficulty must lead nowhere.
        EXPECT_EQ(next, 0);
    }
}

// Stage 9 was put between 1 and 2 later on.
class CampaignWithANewStage : public CampaignRules {
protected:
    // Replaces the table written by the base constructor. The chain is now 1, 9, 2, 3, so ids no
    // longer rise along the way.
    CampaignWithANewStage() {
        WriteFile("battletable.csv",
                  "ID,diff,chapterID,sort,nextBattleId\n"
                  "1,0,1,0,9\n"
                  "9,0,1,1,2\n"
                  "2,0,1,2,3\n"
                  "3,0,2,0,\n");
    }
};

TEST_F(CampaignWithANewStage, AWinOpensWhatLiesFurtherAlong) {
    // Each pair is a won stage and the furthest stage open after it. Winning 1 again must not lead
    // back from 2 to 9, although 9 is the greater id, so the place in the chain decides. Stage 3
    // has no successor and changes nothing.
    const std::pair<int32_t, uint32_t> wins[] = {{1, 9}, {9, 2}, {1, 2}, {2, 3}, {9, 3}, {3, 3}};
    for (const auto& [stage, furthest] : wins) {
        System().OpenNextStage(Battle(), *System().FindSubBattleInfo(stage));
        EXPECT_EQ(Battle().nextGeneral, furthest) << stage;
    }
    EXPECT_EQ(Battle().nextElite, 0u);
}

}  // namespace
