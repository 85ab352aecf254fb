/*
 * Checks how rows become records: how lists in cells are split and matched, which defaults fill
 * the gaps, and how a lookup picks its row. A test writes small tables of its own, initialises
 * them all through InitWith and then asks the lookup functions. Tables that a test needs besides
 * the one given to InitWith have to be written before that call, since it is the one that reads
 * them.
 */
#include <climits>

#include "common/data/drop_table.h"
#include "common/data/encounter_table.h"
#include "common/data/income_tables.h"
#include "common/data/map_table.h"
#include "common/data/notification_table.h"
#include "common/data/npc_table.h"
#include "common/data/orvik_tables.h"
#include "common/data/task_table.h"
#include "common/data/vip_table.h"
#include "common/data/world_boss_tables.h"
#include "tests/common/tables_test.h"

namespace {

class TableRows : public TablesTest {
protected:
    bool InitWith(const char* file, const char* content) {
        WriteFile(file, content);
        return Init();
    }
};

// Stands for a missing row with 0, an ID that no row here uses, so a found and a missing row can
// be compared alike.
template <class Row>
int IdOf(const Row* row) {
    return row ? static_cast<int>(row->id) : 0;
}

TEST_F(TableRows, MapEffectsComeFromParallelLists) {
    ASSERT_TRUE(InitWith("mapinfo.csv",
                         "ID,effect,effectX,effectY,effectTop,param1,param2,param3\n"
                         "1,fog;rain,1;2,3;4,5;6,7;8,9;10,11;12\n2\n"));
    ASSERT_EQ(ResFindMapInfo(1)->effects.size(), 2u);
    // The second effect takes the second entry of each list, so its x is 2 from "1;2" and its last
    // parameter 12 from "11;12". Row 2 ends after its ID and has no effects.
    const SMapInfo::SEffect& rain = ResFindMapInfo(1)->effects[1];
    EXPECT_EQ(rain.name, "rain");
    EXPECT_EQ((std::vector{rain.x, rain.y, rain.top, rain.param1, rain.param2, rain.param3}),
              (std::vector{2, 4, 6, 8, 10, 12}));
    EXPECT_TRUE(ResFindMapInfo(2)->effects.empty());
}

TEST_F(TableRows, NpcsHaveEventsAndOnlyHeroesAreListed) {
    ASSERT_TRUE(InitWith("npc.csv",
                         "ID,CampType,colorSkillId,OnEvent\n"
                         "1,1,1;2;3;4;5,born:9;die:1|2|3|4|5|6;:;born\n2,2,1;2;3;4\n3,0,1;2;3;4\n"));
    const SNpc& npc = *ResFindNpc(1);
    EXPECT_EQ(npc.colorSkillIds.size(), 5u);
    // The nameless ":" makes no event, and the later "born" replaces "born:9", so two remain. Of
    // the six numbers of "die" the first five are kept.
    ASSERT_EQ(npc.events.size(), 2u);
    EXPECT_EQ(npc.events.at("die").paramCount, 5);
    EXPECT_EQ(npc.events.at("die").params, (std::array{1, 2, 3, 4, 5}));
    EXPECT_EQ(npc.events.at("born").paramCount, 0);
    EXPECT_EQ(npc.events.at("born").params[0], 0);
    // Row 1 is left out. It differs from the listed rows in its CampType and in having a fifth
    // skill.
    EXPECT_EQ(GetResAllNpc(), (std::vector{ResFindNpc(2), ResFindNpc(3)}));
}

TEST_F(TableRows, TheIdsOfAWaveDecideHowManyEnemiesItHas) {
    ASSERT_TRUE(InitWith("meetenemy.csv", "ID,TwoNpcIds,TwoFactor,TwoGolds,TwoBossIdx\n1,7;8,1.5,10;20;30,2\n"));
    const auto& [first, second, third] = ResFindMeetEnemy(1)->waves;
    EXPECT_TRUE(first.enemies.empty() && third.enemies.empty());
    ASSERT_EQ(second.enemies.size(), 2u);
    EXPECT_EQ(second.bossIndex, 2);
    EXPECT_EQ(second.enemies[0].factor, 1.5f);
    // The second enemy has no factor of its own and gets 1. The third gold, 30, has no enemy and
    // is dropped.
    EXPECT_EQ(second.enemies[1].factor, 1);
    EXPECT_EQ(second.enemies[1].gold, 20);
    EXPECT_EQ(second.enemies[1].level, 0);
}

TEST_F(TableRows, DropWeightsAndSharesAreRunningTotals) {
    ASSERT_TRUE(InitWith("drop.csv",
                         "ID,DropItem,CountRateID,OneitemRate,OneAllot\n"
                         "1,\"7,2\",\"8,1,3,5\",\"10,5001,1;30,5002,2\",1;1;2\n"));
    const SDropInfo& drop = *ResFindDropInfo(1);
    EXPECT_EQ(drop.fixedDrops.at(0).count, 2);
    // The last number of "8,1,3,5" is the limit of plays.
    EXPECT_EQ(drop.countedDrops.at(0).maxPlays, 5);
    const SDropInfo::SGroup& group = drop.groups[0];
    EXPECT_EQ(group.rates.at(1).itemId, 5002);
    EXPECT_EQ(group.rates.at(1).count, 2);
    // The weights 10 and 30 become 10 and 40, so the last total is also the group's. In the same
    // way the shares 1, 1 and 2 become 1, 2 and 4.
    EXPECT_EQ(group.rates.at(1).cumulativeWeight, 40);
    EXPECT_EQ(group.weightTotal, 40);
    EXPECT_EQ(group.allotment, (std::vector<uint16_t>{1, 2, 4}));
    EXPECT_EQ(drop.groups[1].weightTotal, 0);
}

TEST_F(TableRows, DropModifiersIgnoreWhatIsOutOfRange) {
    // Of these only position 6 takes the 3; the others still read as 1. The rate outlives the
    // test, so it is set back to 1 afterwards.
    for (const int position : {0, 6, 7}) SetDropRate(position, 3);
    EXPECT_EQ((std::vector{GetDropRate(0), GetDropRate(5), GetDropRate(6), GetDropRate(7)}), (std::vector{1, 1, 3, 1}));
    SetDropRate(6, 1);

    // Type 6 is bit 6, which is 64. Type 38 is 32 + 6 and is taken for the same one.
    EXPECT_EQ(SetDropImpType(6), 64);
    EXPECT_TRUE(IsDropImpType(38));
    EXPECT_FALSE(IsExtraDropImpType(6));
    EXPECT_EQ(UnSetDropImgType(6), 64);
    EXPECT_FALSE(IsDropImpType(6));
}

TEST_F(TableRows, TheVipLevelRisesWithTheTotalUpToAGap) {
    // Without a table the level is 1, and a total below the first row's 10 gives 1 as well.
    EXPECT_EQ(GetVipLV(1000), 1u);
    ASSERT_TRUE(InitWith("vip.csv", "ID,needRMB,handRate\n1,10,1|70;2|20;5|10\n2,100\n3,500\n5,600\n"));
    // Row 4 is missing, so the climb ends at level 3 even for 10000, though row 5 asks only 600.
    for (const auto& [total, level] : {std::pair{0u, 1u}, {99, 1}, {100, 2}, {499, 2}, {10000, 3}}) {
        EXPECT_EQ(GetVipLV(total), level) << total;
    }
    EXPECT_EQ(ResFindVipInof(1)->handRates.at(1).multiplier, 2);
    // The weights 70, 20 and 10 add up to 70, 90 and 100.
    EXPECT_EQ(ResFindVipInof(1)->handRates.at(1).cumulativeWeight, 90);
    EXPECT_EQ(ResFindVipInof(1)->handWeightTotal, 100);
}

TEST_F(TableRows, SmallTablesConvertAndOrderTheirRows) {
    WriteFile("growth.csv", "ID,type\n1,0\n2,7\n3,0\n");
    WriteFile("task.csv", "ID,resetHour,expFinishReq\n1,29,1>0;;2>0\n");
    WriteFile("register.csv", "ID,showRewardNum,reward\n1,5,\n");
    ASSERT_TRUE(InitWith("msgsend.csv", "ID,type,time\n4,2,30\n3,2,2000000000\n"));
    // Rows of one type come with the later first, and type 7 counts as 1.
    EXPECT_EQ(GetAllGrow(0), (std::vector{ResFindGrowInfo(3), ResFindGrowInfo(1)}));
    EXPECT_EQ(GetAllGrow(1), std::vector{ResFindGrowInfo(2)});
    // The hour 29 wraps round to 5, and the empty requirement between the semicolons is skipped.
    EXPECT_EQ(ResFindTask(1)->resetHour, 5);
    EXPECT_EQ(ResFindTask(1)->finishRequirements.size(), 2u);
    EXPECT_NE(ResFindRegisterInfo(1)->showRewardNum, nullptr);
    EXPECT_EQ(ResFindRegisterInfo(1)->reward, nullptr);
    // The time is in minutes, so 30 gives 1800 seconds. Both rows have type 2, and the one with ID
    // 4 is used.
    EXPECT_EQ(ResGetMessageSend(2)->seconds, 1800);
    EXPECT_EQ(ResGetMessageSend(1), nullptr);
}

TEST_F(TableRows, RankRangesFollowEachOther) {
    WriteFile("pveorvikreward.csv", "ID,rank\n1,50\n");
    WriteFile("pveorvikuptopreward.csv", "ID,diamond\n1,10\n2,20\n3,30\n10000,0.5\n");
    ASSERT_TRUE(InitWith("orvikreward.csv", "ID,rank\n1,1\n2,3\n3,10\n"));
    // A row's rank is the last one it covers: row 2 serves 2 and 3, row 3 serves 4 to 10. Rank 0
    // and ranks past the last row get nothing.
    for (const auto& [rank, id] : {std::pair{0, 0}, {1, 1}, {2, 2}, {3, 2}, {4, 3}, {10, 3}, {11, 0}}) {
        EXPECT_EQ(IdOf(ResFindOrvikRewardInfo(rank)), id) << rank;
    }
    EXPECT_EQ(IdOf(ResFindPveOrvikRewardInfo(11)), 1);

    // The sum leaves out the second number and includes the first: 20 + 30 for rows 2 and 3. A
    // start of -1 takes in row 1 too, and INT_MAX must not overflow into a sum.
    EXPECT_EQ(ResGetTotalDiamond(3, 1), 50);
    EXPECT_EQ(ResGetTotalDiamond(3, -1), 60);
    EXPECT_EQ(ResGetTotalDiamond(20000, 9999), 0.5f);
    EXPECT_EQ(ResGetTotalDiamond(3, INT_MAX), 0);
}

TEST_F(TableRows, TheWorldBossGoesByTheWeekday) {
    constexpr int kDay = 86400;  // today is a Monday
    WriteFile("worldbossinfo.csv", "ID,day\n1,0\n2,1\n");
    WriteFile("worldbossmaxdmg.csv", "ID,level\n1,30\n");
    ASSERT_TRUE(InitWith("worldbossreward.csv", "ID,day,rank\n1,1,1\n2,1,10\n3,0,5\n"));
    // Monday is day 1, and an offset of one day leads back to day 0. Two days back there is no
    // row.
    EXPECT_EQ(IdOf(ResFindWoldBossInfo(0)), 2);
    EXPECT_EQ(IdOf(ResFindWoldBossInfo(kDay)), 1);
    EXPECT_EQ(IdOf(ResFindWoldBossInfo(2 * kDay)), 0);
    // Ranks work as upper ends within their day: on day 1 rank 2 falls to the row up to 10, and on
    // day 0 rank 6 is past the only row, which ends at 5.
    EXPECT_EQ(IdOf(ResFindWoldBossRewardInfo(2, 0)), 2);
    EXPECT_EQ(IdOf(ResFindWoldBossRewardInfo(1, kDay)), 3);
    EXPECT_EQ(IdOf(ResFindWoldBossRewardInfo(6, kDay)), 0);
    EXPECT_EQ(IdOf(ResFindWorldBossMaxDmgInfo(30)), 1);
    EXPECT_EQ(IdOf(ResFindWorldBossMaxDmgInfo(1)), 0);
}

}  // namespace
