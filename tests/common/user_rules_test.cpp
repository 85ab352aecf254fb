/*
 * Checks the rules of a single user, from experience, stamina and VIP levels to draws, the change
 * of day and the buffer for requests. The fixture writes settings and tables with small numbers,
 * so that the expected results can be worked out by hand, and Skip() moves the time. What the user
 * announces is collected as short text. Take() also empties that text, so a test can drop what
 * came before and compare only what its own steps caused.
 */
#include "common/data/script_config.h"
#include "common/model/creature/creature_events.h"
#include "common/model/user/game_day.h"
#include "common/model/user/user_events.h"
#include "common/protocol/lottery.h"
#include "common/systems/activity/user_activities.h"
#include "common/systems/group/group_record.h"
#include "common/systems/mining/user_mining.h"
#include "common/systems/pond/user_pond.h"
#include "common/world/events.h"
#include "tests/common/account_test.h"

namespace {

constexpr uint32_t kMinute = 60'000;
// Milliseconds in unsigned 32 bits: 30 * 24 * kHour is 2,592,000,000, more than a signed number
// could hold. A single step may last 49 days at most.
constexpr uint32_t kHour = 60 * kMinute;

// Joins the events in the order of their arrival. The letter names the event and the number is its
// argument, so "d1 d3 " means two day changes, with 1 and 3.
class UserEventLog : public qo_lib::QoObject {
public:
    UserEventLog() {
        Listen(EV_CreLevelUp, this, &UserEventLog::OnLevelUp);
        Listen(EV_UserCrossDay, this, &UserEventLog::OnNumber<'d'>);
        Listen(EV_UserUpdateState, this, &UserEventLog::OnNumber<'s'>);
        Listen(EV_UserFeatsChanged, this, &UserEventLog::OnNumber<'f'>);
        Listen(EVENT_USER_RECONNECT, this, &UserEventLog::OnNumber<'r'>);
    }
    std::string Take() { return std::exchange(m_text, {}); }

private:
    template <char kLetter>
    void OnNumber(CGameUser*, int number) {
        m_text += kLetter + std::to_string(number) + " ";
    }
    void OnLevelUp(CGameUser*, bool, int oldLevel, int level, int oldStamina, int stamina) {
        m_text += qo_lib::CA("level %d-%d stamina %d-%d", oldLevel, level, oldStamina, stamina);
    }

    std::string m_text;
};

class UserRulesTest : public AccountTest {
protected:
    UserRulesTest() {
        // The existing settings are copied first, and the sections with small limits follow.
        // maxbp=200 is the hard limit of stamina, while time alone only fills it up to 59 + 1 = 60
        // at level 1.
        std::ostringstream settings;
        settings << std::ifstream(TOLVARNE_ASSETS "/game_special.ini").rdbuf()
                 << "\n[user]\nmaxlevel=4\nbasebp=59\nlevelbp=1\nmaxbp=200\nbuyBP=120\nbpaddtime=20\ncrossDayhour=5\n"
                    "[group]\nneedClearLuck=1\n[goldhand]\nmincount=2\nmaxcount=10\n"
                    "[itembox]\nevery_day_count=5\ngold_expend=100\ngold_expend_ten=900\nrmb_expend=20\n"
                    "rmb_expend_ten=180\n";
        WriteFile("game_special.ini", settings.str());
        WriteFile("exp.csv", "ID,needExp,rewardBp\n1,10,1\n2,20,2\n3,30,4\n4,40,8\n");
        WriteFile("goldenhand.csv", "ID,needRMB,getGold\n1,10,100\n2,20,200\n3,30,400\n4,40,800\n");
        WriteFile("vip.csv",
                  "ID,needRMB,handMaxCount,vecBuyBpDiamond,skillPointMax,miningPlunder,handRate\n"
                  "1,0,3,50,0,3,1|1\n2,100,9,50;60,20,4,1|1\n3,500,9,50,20,5,\n");
    }

    void Skip(uint32_t milliseconds) {
        clock.Pass(milliseconds);
        Pass(1000);
    }

    UserEventLog events;
};

TEST_F(UserRulesTest, ExperienceCrossesLevelsUpToTheCapAndPaysStamina) {
    EXPECT_FALSE(user->AddExp(9, true, false));
    // 9 + 26 = 35 pays 10 for level 2 and 20 for level 3, and 5 remain. The stamina is the
    // rewardBp of the levels reached, 2 + 4 = 6.
    EXPECT_TRUE(user->AddExp(26, true, false));
    EXPECT_EQ(events.Take(), "level 1-3 stamina 0-6");
    EXPECT_EQ(user->data.exp, 5);

    user->stamina.points = 199;
    // The 8 points for level 4 would make 207, so they are cut at 200. The 5 left over plus
    // INT32_MAX exceed 32 bits, and the sum must not turn negative.
    EXPECT_TRUE(user->AddExp(INT32_MAX, true, false));
    EXPECT_EQ(events.Take(), "level 3-4 stamina 199-200");
    EXPECT_GT(user->data.exp, 0);
    EXPECT_FALSE(user->CanAddExp(1));
}

TEST_F(UserRulesTest, StaminaAndSkillPointsComeBackWithTime) {
    user->stamina = {10, GetServerTime()};
    user->skillPoints = {8, GetServerTime()};
    // One point every 20 minutes makes 10 into 12, while the skill points stop at their limit of
    // 10.
    Skip(40 * kMinute);
    EXPECT_EQ(user->stamina.points, 12);
    EXPECT_EQ(user->stamina.lastAddTime, GetServerTime());
    EXPECT_EQ(user->skillPoints.points, 10);

    Skip(99 * kHour);
    EXPECT_EQ(user->stamina.points, 60);
    // Given points may exceed the 60 that time fills up, but not maxbp.
    user->AddUserBp(INT16_MAX);
    EXPECT_EQ(user->stamina.points, 200);

    Skip(kHour);  // time at the limit brings nothing
    user->SubUserBp(300);
    user->SubUserSP(11);
    Pass(2000);
    EXPECT_EQ(user->stamina.points, 0);
    EXPECT_EQ(user->skillPoints.points, 0);

    const uint32_t since = GetServerTime() - 60;  // below the cap, spending leaves the clock running
    user->stamina = {59, since};
    user->SubUserBp(1);
    EXPECT_EQ(user->stamina.lastAddTime, since);
    user->stamina.points = 60;
    user->SubUserBp(1);
    EXPECT_EQ(user->stamina.lastAddTime, GetServerTime());
}

TEST_F(UserRulesTest, AStampAheadOfTheClockFillsNothing) {
    user->stamina.lastAddTime = user->skillPoints.lastAddTime = GetServerTime() + 5;
    Pass(2000);
    EXPECT_EQ(user->stamina.points, 0);
    EXPECT_EQ(user->skillPoints.points, 0);

    // With a stamp two hours ahead nothing is added either, but the stamp is pulled back, so that
    // the points can grow again from now on.
    user->stamina.lastAddTime = user->skillPoints.lastAddTime = GetServerTime() + 7200;
    Pass(2000);
    EXPECT_EQ(user->stamina.points + user->skillPoints.points, 0) << "the clock has been set back";
    EXPECT_LE(user->stamina.lastAddTime, GetServerTime());

    constexpr uint32_t kYear = 365 * 24 * 3600;
    // A stamp this far ahead is not believed at all, and both are filled at once.
    user->stamina.lastAddTime = user->skillPoints.lastAddTime = GetServerTime() + kYear;
    Pass(2000);
    EXPECT_EQ(user->stamina.points, 60) << "a false clock must not stop them for a year";
    EXPECT_EQ(user->skillPoints.points, 10);
    EXPECT_LE(user->stamina.lastAddTime, GetServerTime());
}

TEST_F(UserRulesTest, TheVipLevelFollowsBoughtAndGivenPoints) {
    EXPECT_EQ(user->CheckBuyBp(), kBuyBpNoVip);
    EXPECT_EQ(user->GetMaxSP(true), 10);
    user->vip.rechargeDiamonds = 60;
    user->AddRewardVip(40);
    EXPECT_EQ(user->GetVipLevel(), 2);
    EXPECT_EQ(user->GetMaxSP(false), 20);

    CGsCfg::rechargeBase = 0;
    EXPECT_EQ(user->GetRReturnNum(), 0);
    // Only the bought points count: 60 / 25 gives 2, while all 100 would give 4. The base of 0
    // above must not lead to a division.
    CGsCfg::rechargeBase = 25;
    EXPECT_EQ(user->GetRReturnNum(), 2);

    // At level 2 the prices are 50 and then 60, so 59 diamonds pay for the first purchase but not
    // for the second.
    user->data.diamonds = 59;
    EXPECT_EQ(user->CheckBuyBp(), kBuyBpAllowed);
    user->stamina.purchases = 1;
    EXPECT_EQ(user->CheckBuyBp(), kBuyBpNoDiamonds);
    user->stamina.purchases = 2;
    EXPECT_EQ(user->CheckBuyBp(), kBuyBpUsedUp);
    // 81 + 120 would exceed 200. The purchases are still used up, so the stamina is checked before
    // them.
    user->stamina.points = 81;
    EXPECT_EQ(user->CheckBuyBp(), kBuyBpTooMuchStamina);
}

TEST_F(UserRulesTest, TheGoldenHandCountsOnlyTheUsesThatArePaidFor) {
    const struct {
        uint32_t vipPoints;
        uint8_t used;
        int diamonds;
        EGoldHandResult one, more;
        int count, cost, gold;
    } kCases[] = {
        {0, 0, 59, kGoldHandAllowed, kGoldHandAllowed, 2, 30, 300},
        {0, 0, 29, kGoldHandAllowed, kGoldHandNoDiamonds, 0, 0, 100},
        {0, 0, 9, kGoldHandNoDiamonds, kGoldHandNoDiamonds, 0, 0, 0},
        {0, 0, 999, kGoldHandAllowed, kGoldHandAllowed, 3, 60, 700},
        {0, 3, 999, kGoldHandVipTooLow, kGoldHandUsedUp, 0, 0, 0},
        {100, 1, 999, kGoldHandAllowed, kGoldHandAllowed, 3, 90, 1400},
        {100, 4, 999, kGoldHandUsedUp, kGoldHandUsedUp, 0, 0, 0},
        {500, 0, 999, kGoldHandAllowed, kGoldHandVipTooLow, 0, 0, 0},
    };
    // Use n of the day takes row n. With 59 diamonds, 10 + 20 fits and another 30 does not: 2
    // uses, 30 diamonds, 300 gold. After one use, level 2 gets rows 2 to 4, 20 + 30 + 40 = 90 for
    // 1400 gold, and then the table ends. If fewer than mincount=2 can be paid for, count and cost
    // stay 0, but gold still tells what the one affordable use would bring.
    for (const auto& c : kCases) {
        SCOPED_TRACE(&c - kCases);
        user->vip.rechargeDiamonds = c.vipPoints;
        user->UpdateVipInfo();
        user->goldHand.uses = c.used;
        user->data.diamonds = c.diamonds;
        int count = 0, cost = 0, gold = -1;
        EXPECT_EQ(user->CheckGoldHand(), c.one);
        EXPECT_EQ(user->CheckMoreHand(count, cost, &gold), c.more);
        EXPECT_EQ(std::tie(count, cost, gold), std::tie(c.count, c.cost, c.gold));
    }
}

TEST_F(UserRulesTest, OnlyASingleDrawCanBeFree) {
    int cost = 0;
    EXPECT_EQ(user->CheckLottery(2, false, cost), kLotteryUnknownKind);
    EXPECT_EQ(user->CheckLottery(kGoldLottery, false, cost), kLotteryNoMoney);
    user->lottery.freeGoldDraws = 1;
    EXPECT_EQ(user->CheckLottery(kGoldLottery, false, cost), kLotteryAllowed);
    // The free draw is still there, but ten at once are charged in full.
    EXPECT_EQ(user->CheckLottery(kGoldLottery, true, cost), kLotteryNoMoney);
    EXPECT_EQ(user->CheckLottery(kDiamondLottery, false, cost), kLotteryAllowed);
    EXPECT_EQ(user->CheckLottery(kDiamondLottery, true, cost), kLotteryNoDiamonds);
    EXPECT_EQ(cost, 180);
    user->lottery.diamond.nextFreeTime = GetServerTime() + 1;
    EXPECT_EQ(user->CheckLottery(kDiamondLottery, false, cost), kLotteryNoDiamonds);
    user->data.diamonds = 20;
    EXPECT_EQ(user->CheckLottery(kDiamondLottery, false, cost), kLotteryAllowed);
}

TEST_F(UserRulesTest, TheDayChangesOnceAtItsHour) {
    // Days are numbered with 366 to a year: 2025 is year 12 of the count, and March 3 comes 31 +
    // 28 + 2 = 61 days after January 1.
    EXPECT_EQ(GetNowDay(5), 12u * 366 + 61);
    EXPECT_EQ(GetWeek(1, 0), 687u);
    EXPECT_EQ(GetWeek(2, 0), 686u);
    user->UpdateVipInfo();
    Pass(1000);
    events.Take();
    user->goldHand.uses = 2;
    user->lottery.freeGoldDraws = 0;
    user->signIn.monthCount = 3;
    user->GetPond().NextShellIdx();
    user->GetMining().plundersLeft = 0;
    user->GetGroups().emplace_back().luck = 50;
    // The two activities differ in their second argument: the one with 21 starts anew with the
    // day, the one with 1 keeps its progress.
    user->GetActivities().AddActivity(1, 21, UINT32_MAX).progress = 5;
    user->GetActivities().AddActivity(2, 1, UINT32_MAX).progress = 6;

    // From noon this leads to 4:59, just before crossDayhour=5. The next minute crosses the hour,
    // and the one after it must not change the day again.
    Skip(16 * kHour + 59 * kMinute);
    EXPECT_EQ(user->goldHand.uses, 2);
    Skip(kMinute);
    Skip(kMinute);
    EXPECT_EQ(events.Take(), "d1 d3 ");
    EXPECT_EQ(user->goldHand.uses, 0);
    EXPECT_EQ(user->lottery.freeGoldDraws, 5);
    EXPECT_EQ(user->GetPond().shellIndex, 1);
    EXPECT_EQ(user->GetMining().plundersLeft, 3);
    EXPECT_EQ(user->GetGroups()[0].luck, 0);
    EXPECT_EQ(user->GetActivities().GetActivityData(1)->progress, 0u);
    EXPECT_EQ(user->GetActivities().GetActivityData(2)->progress, 6u);
    EXPECT_EQ(user->signIn.monthCount, 3);

    Skip(30 * 24 * kHour);
    EXPECT_EQ(user->signIn.monthCount, 0);

    user->signIn.monthCount = 3;
    // 366 less is the same place in the year before, so comparing the month alone would find no
    // change.
    user->days.lastReset = user->signIn.lastDay = GetNowDay(5) - 366;
    user->CheckCrossDay();
    EXPECT_EQ(user->signIn.monthCount, 0) << "it is the same month of the next year";
}

TEST_F(UserRulesTest, AClockThatIsSetBackByUpToADayBeginsNoDayAgain) {
    // Static, so that the lambda below can use it without a capture.
    static uint32_t now;
    now = static_cast<uint32_t>(qo_lib::QoTime(2025, 1, 1, 5, 0, 0).seconds);
    qo_lib::QoTime::SetWallSource([] { return now; });
    user->CheckCrossDay();
    EXPECT_EQ(events.Take(), "d1 d3 ");
    user->signIn.lastDay = GetNowDay(5);
    user->signIn.monthCount = 1;
    // Each step goes back across 5 o'clock on January 1, and so into the former year. Neither the
    // step back nor the return may begin a day.
    for (const uint32_t seconds : {1u, 600u, 86400u}) {
        now -= seconds;
        user->CheckCrossDay();
        now += seconds;
        user->CheckCrossDay();
        EXPECT_EQ(events.Take(), "") << seconds;
    }
    now -= 31 * 86400;
    user->CheckCrossDay();
    EXPECT_EQ(events.Take(), "d1 d3 ");
    EXPECT_EQ(user->signIn.monthCount, 0);
}

TEST_F(UserRulesTest, CurrenciesAreCappedAndChangesAreReported) {
    Pass(1000);
    events.Take();
    user->AddFeats(INT32_MAX);
    // The feats are already at their limit, so nothing is added and no event follows.
    user->AddFeats(1);
    EXPECT_EQ(user->RemoveFeats(-1), 0);
    EXPECT_EQ(user->RemoveFeats(INT32_MAX), 2'000'000'000);
    user->AddMoney(1);
    user->AddDiamond(1);
    Pass(3000);
    EXPECT_EQ(events.Take(), "f2147483647 f-2000000000 s3 ");
}

TEST_F(UserRulesTest, MarksAndListsKeepTheirBounds) {
    // Days 0, 1 and 3 leave 2 as the first gap. Day 7 lies beyond the last one and leaves no mark.
    for (const uint8_t day : {0, 1, 3, 7}) user->Add7Day(day);
    EXPECT_EQ(user->Get7DayIdx(), 2);
    EXPECT_FALSE(user->Is7DayGet(7));
    for (int i = 0; i < 7; ++i) user->ChangeKUSO();
    EXPECT_TRUE(user->IsKUSOFinished(4));
    EXPECT_FALSE(user->IsKUSOFinished(5));
    // Only the last four results are kept, and the oldest are dropped first.
    for (int i = 1; i <= 6; ++i) user->AddRReturnResult(i);
    EXPECT_EQ(user->rechargeReturn.results, (std::vector{3, 4, 5, 6}));

    user->serverMail = {9, 3, {4, 5, 7, 12}};
    user->RemoveServerMailID(2);
    // After this the ids up to 5 are gone, including 4, which was not named itself.
    user->RemoveServerMailID(5);
    EXPECT_EQ(user->serverMail.taken, (std::vector{7, 12}));
    user->RemoveServerMailID(10);
    EXPECT_FALSE(user->isHaveServerMailID(12));
    EXPECT_EQ(user->serverMail.lowestId, 9);

    user->AddChatBlack(5, "Grim", "", 1);
    user->AddChatBlack(5, "Grim", "", 1);
    EXPECT_EQ(user->chat.blocked.size(), 1u);
    user->RemoveChatBlack(5);
    EXPECT_FALSE(user->IsChatBlack(5));

    user->SetGameSystemData(-1, user);
    user->SetGameSystemData(40, user);
    EXPECT_EQ(user->GetGameSystemData(40), nullptr);
}

TEST_F(UserRulesTest, RequestsWaitForTheConnectionAndAreSentOnce) {
    std::vector<std::string> sent;
    bool connected = false;
    rules.send = [&](CGameUser*, qo_lib::QoPacket& out) {
        if (!connected) return false;
        sent.emplace_back(out.GetData(), out.GetDataSize());
        return true;
    };
    const auto push = [&](char letter) {
        const qo_lib::QoPacket request(std::string(12000, letter).data(), 12000);
        return user->PushInBuffer(&request);
    };
    // 24,000 bytes fit into the buffer and 36,000 do not. The refused request leaves the first two
    // as they were.
    EXPECT_TRUE(push('a') && push('b'));
    EXPECT_FALSE(push('c') || user->PushInBuffer(nullptr));

    // Sending fails here, so the buffer is kept. The second call sends it as one packet, and the
    // third finds nothing left, yet each call announces its event.
    user->OnReConnect();  // and lost again at once
    connected = true;
    user->OnReConnect();
    user->OnReConnect();
    EXPECT_EQ(sent, std::vector{std::string(12000, 'a') + std::string(12000, 'b')});
    EXPECT_EQ(events.Take(), "r0 r0 r0 ");
    EXPECT_TRUE(push('d') && push('e'));
}

}  // namespace
