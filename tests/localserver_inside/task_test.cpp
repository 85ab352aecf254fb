#include "common/protocol/task.h"

#include "common/data/task_table.h"
#include "common/model/user/user.h"
#include "common/systems/hero/hero_container.h"
#include "common/systems/task/task_system.h"
#include "tests/localserver_inside/probe.h"

namespace localserver {
namespace {

constexpr uint16_t kPatrol = 1;     // win stage 5 twice, and any stage three times; each day
constexpr uint16_t kHurry = 2;      // open a chest within a minute; each day
constexpr uint16_t kBought = 3;     // open two chests, or pay 30 diamonds
constexpr uint16_t kNeverSold = 4;  // the same, and reach level 99
constexpr uint16_t kFriend = 5;     // brings a hero

class TaskTest : public ProbeTest {
protected:
    void SetUp() override {
        folder.Write("task.csv",
                     "ID,once,day_num,resetHour,accept_max_lev,time_limit,fastFinish,expFinishReq,expFixReward,"
                     "subBattleWinId,subBattleWinNum,openLottery\n"
                     "1,,1,5,99,,,,AddMoney(100),5;0,2;3,\n"
                     "2,,1,5,99,60,,,AddMoney(10),,,1\n"
                     "3,1,,,99,,30,,AddMoney(1000),,,2\n"
                     "4,1,,,99,,30,Level>98,,,,2\n"
                     "5,1,,,99,,,,AddHero(115),,,\n");
        ProbeTest::SetUp();
        m_visit = ProbeTest::Enter();
    }

    void Reenter() { m_visit = ProbeTest::Enter(); }
    static CGameUser& User() { return *Probe::Annika().user; }
    static CUserTask& Tasks() { return *FindUserTask(User()); }
    static int Earned(uint16_t taskId) {  // by handing it in
        const int before = User().data.money;
        Ask(c2s_task::kFinish, taskId);
        return User().data.money - before;
    }
    void Sleep(int seconds) {
        clock.Pass(seconds * 1000);
        Tick();
    }

private:
    Visit m_visit;
};

TEST_F(TaskTest, CountsWhatItAsksForAndPaysOnceADay) {
    Count(Probe::Annika(), Deed::kStageWin, 5, 1);  // not active yet
    Ask(c2s_task::kAccept, kPatrol);
    Ask(c2s_task::kAccept, kPatrol);
    EXPECT_EQ(Tasks().GetNum(), 1);
    Count(Probe::Annika(), Deed::kStageWin, 5, 1);
    Count(Probe::Annika(), Deed::kStageWin, 6, 300);
    Count(Probe::Annika(), Deed::kSkillUp, 5, 1);
    EXPECT_EQ(Tasks().FindTask(kPatrol)->subBattleWins, (std::vector<uint8_t>{1, 3}));
    EXPECT_EQ(Earned(kPatrol), 0);

    ASSERT_TRUE(Start());  // it is all kept
    Reenter();
    Count(Probe::Annika(), Deed::kStageWin, 5, 1);
    EXPECT_EQ(Earned(kPatrol), 100);
    EXPECT_EQ(Earned(kPatrol), 0);
    Ask(c2s_task::kAccept, kPatrol);
    EXPECT_EQ(Tasks().GetNum(), 0);

    Sleep(24 * 3600);
    Ask(c2s_task::kAccept, kPatrol);
    EXPECT_EQ(Tasks().GetNum(), 1);
}

TEST_F(TaskTest, AHeldTaskOfTheDayBeginsAnewAtItsHour) {
    Ask(c2s_task::kAccept, kPatrol);
    Ask(c2s_task::kAccept, kBought);
    Count(Probe::Annika(), Deed::kStageWin, 6, 2);
    Count(Probe::Annika(), Deed::kLottery, 0, 1);
    Sleep(16 * 3600);  // to four in the morning
    EXPECT_EQ(Tasks().FindTask(kPatrol)->subBattleWins[1], 2);
    Sleep(3600);
    EXPECT_EQ(Tasks().FindTask(kPatrol)->subBattleWins[1], 0);

    Count(Probe::Annika(), Deed::kStageWin, 6, 2);
    ASSERT_TRUE(Start());
    clock.Pass(24 * 3600 * 1000);
    Reenter();
    EXPECT_EQ(Tasks().FindTask(kPatrol)->subBattleWins[1], 0);
    EXPECT_EQ(Tasks().FindTask(kBought)->lotteries, 1u);
}

TEST_F(TaskTest, ATimedTaskCountsWhenItWasMetAndNotWhenItIsHandedIn) {
    Ask(c2s_task::kAccept, kHurry);
    Sleep(60);
    Count(Probe::Annika(), Deed::kLottery, 0, 1);
    Sleep(1);
    Sleep(600);
    EXPECT_EQ(Earned(kHurry), 10);

    clock.Pass(24 * 3600 * 1000);
    Reenter();
    Ask(c2s_task::kAccept, kHurry);
    Sleep(61);
    EXPECT_FALSE(Tasks().IsExistTask(kHurry));
    Ask(c2s_task::kAccept, kHurry);
    EXPECT_FALSE(Tasks().IsExistTask(kHurry));
}

TEST_F(TaskTest, DiamondsFinishOnlyWhatTheyCanFinish) {
    User().data.diamonds = 100;
    for (const uint16_t id : {kBought, kNeverSold, kPatrol}) {
        Ask(c2s_task::kAccept, id);
        Ask(c2s_task::kFast, id);
        Ask(c2s_task::kFast, id);
    }
    EXPECT_EQ(User().data.diamonds, 70);
    EXPECT_EQ(Tasks().FindTask(kNeverSold)->lotteries, 0u);
    EXPECT_EQ(Earned(kBought), 1000);
}

TEST_F(TaskTest, AllThatIsDoneIsHandedInAtOnceAndOnlyOnce) {
    for (const uint16_t id : {kPatrol, kBought, kFriend}) Ask(c2s_task::kAccept, id);
    Count(Probe::Annika(), Deed::kLottery, 0, 2);
    const int before = User().data.money;
    for (int i = 0; i < 2; ++i) Ask(c2s_task::kOneKeyFinish);
    EXPECT_EQ(User().data.money, before + 1000);
    EXPECT_TRUE(User().GetHeroes().FindHeroByIndex(115));
    EXPECT_TRUE(Tasks().IsExistTask(kPatrol));
    EXPECT_EQ(Tasks().GetNum(), 1);
}

}  // namespace
}  // namespace localserver
