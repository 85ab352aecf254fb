// The rewards for coming back, from tap to storage: the calendar, the seven days' gifts, the experience for an absence.
// And binding a friend and sharing the game.

#include "client/systems/friend_client.h"
#include "client/systems/register_client.h"
#include "client/systems/share_client.h"
#include "client/ui/framework/grid_list.h"
#include "common/model/item/bags.h"
#include "common/model/user/whole_form.h"
#include "common/protocol/absence.h"
#include "common/protocol/friend.h"
#include "common/protocol/register.h"
#include "common/protocol/seven_days.h"
#include "common/protocol/share.h"
#include "common/systems/absence/absence_rules.h"
#include "common/systems/hero/hero_container.h"
#include "common/systems/seven_days/day_gifts.h"
#include "tests/client/ui/hub_test.h"

namespace {

using localserver::Gift;

// Plays the rewards for coming back, and for friends and sharing, against local servers, then
// compares what both ends hold about the player. Request writes a command straight to the
// connection, so a refusal there is the server's own. Days and absences are made by leaving,
// moving the clock and restarting the servers, so the player also has to survive storage. Where
// one reward is due the tests often ask twice, and a double payment shows as a wrong sum.
constexpr uint64_t kHour = 3600'000;
constexpr uint64_t kDay = 24 * kHour;

class ComingBackTest : public HubTest {
protected:
    // Past the client's own checks.
    template <class Id, class... Fields>
    void Request(Id id, Fields... fields) {
        const auto* system = dynamic_cast<CGameSystemImp*>(World()->GetGameSystem(SystemOf(id)));
        App()->SendPacket(WriteFields(system->BeginWriteCmd(Packet(), id), fields...));
        Settle();
    }
    void ComeBackAfter(uint64_t milliseconds) {
        // The app leaves before the clock moves, so the time counts as absence and not as play.
        // Zero milliseconds make a plain new login, which shows what was really stored.
        ExitApp();
        clock.Pass(milliseconds);
        ASSERT_TRUE(RestartServers() && EnterGame());
    }
    void ExpectSameOnServers() {
        // Comparing the whole form catches a field that one end forgot to change, even when the
        // test itself does not look at it.
        const auto agree = [this] { return WholeForm(*GetUser()) == servers.WholeUser(kRole); };
        EXPECT_TRUE(AwaitOverTime(3, agree));  // both regenerate, each by its own timer
    }
    void Tell(const std::string& bytes) {
        const auto misc = static_cast<int16_t>(World()->GetGameSystem("misc")->GetIndex());
        ASSERT_TRUE(servers.Send(kRole, Bytes(kGameSystemMessage, misc) + bytes) && Settle());
    }
};

TEST_F(ComingBackTest, ATapSignsInOnceAndTheCalendarShowsIt) {
    const int money = GetUser()->data.money;
    ASSERT_TRUE(TapPicture("button_42.png") && FindWindow(kFuncSignIn));
    Tap(*FindWindow(kFuncSignIn));
    Settle();
    EXPECT_TRUE(Shows("UI_REGISTER_TEXT_GET"));
    // Together the tap and these four requests may bring 10000 money and one signed day. A second
    // payment would break the exact sum.
    for (int again = 0; again < 2; ++again) {
        Request(c2s_register::kGetReward);
        Request(c2s_register::kGetVipReward);
    }
    EXPECT_EQ(GetUser()->data.money, money + 10000);
    EXPECT_EQ(GetUser()->signIn.monthCount, 1);
    ExpectSameOnServers();

    // Coming back on a new day does not sign in by itself: the count stays 1 until the reward is
    // asked for. The second reward is the hero 106.
    ComeBackAfter(kDay);
    EXPECT_EQ(GetUser()->signIn.monthCount, 1);
    EXPECT_TRUE(RegisterSystem()->Send_GetReward() && Settle());
    EXPECT_TRUE(GetUser()->GetHeroes().FindHeroByIndex(106));
    ExpectSameOnServers();
}

TEST_F(ComingBackTest, ASecondRewardIsForVipsOnly) {
    for (int day = 0; day < 2; ++day) {
        Request(c2s_register::kGetReward);
        Request(c2s_register::kGetVipReward);
        ComeBackAfter(kDay);
    }
    const int diamonds = GetUser()->data.diamonds;  // the third day has 100 of them, twice from VIP 1
    Request(c2s_register::kGetReward);
    Request(c2s_register::kGetVipReward);
    EXPECT_EQ(GetUser()->data.diamonds, diamonds + 100);
    EXPECT_FALSE(RegisterSystem()->Send_GetVipReward());
    // Cells count from zero, so cell 2 is the third day.
    auto* days = dynamic_cast<CGridList*>(FindWindow(kFuncSignIn)->Find(10)->Children().at(0).Get());
    ASSERT_TRUE(days && days->CellAt(2) && TapText("BUTTON_CANCEL"));  // the question about the player's absence
    Tap(*days->CellAt(2));
    Pass(200);
    EXPECT_TRUE(Shows(FormatText(LanStringFind("UI_REGISTER_TEXT_REWARD_VIP"), 1)));
    KeepPicture("calendar-vip");
    ASSERT_TRUE(TapText("UI_REGISTER_TEXT_GET"));
    EXPECT_EQ(BoxText(), LanStringFind("REGISTER_NOT_VIP_LEVEL"));

    ASSERT_TRUE(servers.Give(kRole, Gift::kVipPoints, 1000000) && Settle());
    // With the points, the VIP half of the same day can still be fetched, but once: 100 from
    // before and 100 now make 200.
    for (int again = 0; again < 2; ++again) Request(c2s_register::kGetVipReward);
    EXPECT_EQ(GetUser()->data.diamonds, diamonds + 200);
    ExpectSameOnServers();
}

TEST_F(ComingBackTest, OneOfTheSevenGiftsIsTakenADay) {
    for (int day = 0; day < 7; ++day) {
        SCOPED_TRACE(day);
        const std::optional<std::vector<SReward>> gift = DayGift(day);
        ASSERT_TRUE(gift && !gift->empty());
        EXPECT_EQ(GetUser()->Get7DayIdx(), day);
        const int money = GetUser()->data.money;
        const int diamonds = GetUser()->data.diamonds;
        for (int again = 0; again < 2; ++again) Request(c2s_seven_days::kTake);
        // Money and diamonds must rise by exactly the listed count, so a second payment would
        // show. Items need at least the count, since the bag may hold some already.
        for (const SReward& reward : *gift) {
            if (reward.code == kRewardGold) EXPECT_EQ(GetUser()->data.money, money + reward.count);
            if (reward.code == kRewardDiamonds) EXPECT_EQ(GetUser()->data.diamonds, diamonds + reward.count);
            if (reward.HeroId()) EXPECT_TRUE(GetUser()->GetHeroes().FindHeroByIndex(reward.HeroId()));
            if (reward.ItemId()) EXPECT_GE(GetUser()->GetBags().GetItemCount(reward.ItemId()), reward.count);
        }
        EXPECT_EQ(GetUser()->Get7DayIdx(), day + 1);
        EXPECT_TRUE(GetUser()->IsSameDay());
        ExpectSameOnServers();
        ComeBackAfter(kDay);
    }
    // All seven gifts are gone, so a request on the eighth day takes nothing and the hub has no
    // button for them.
    Request(c2s_seven_days::kTake);
    EXPECT_FALSE(GetUser()->IsSameDay());
    EXPECT_FALSE(Picture("button_qiri.png"));

    // The seventh gift was taken yesterday, so lastDay must stay one below lastReset even though
    // the server now reports a gift as taken.
    Tell(Bytes(s2c_seven_days::kTaken, SDayGift{0, 7, 1, false, "1", "1"}));
    EXPECT_EQ(GetUser()->sevenDays.lastDay + 1, GetUser()->days.lastReset);
}

TEST_F(ComingBackTest, AnAbsenceOfAnHourEarnsAndCanBeBoughtOnce) {
    const int exp = GetUser()->data.exp;
    ComeBackAfter(kHour - 10'000);
    EXPECT_EQ(GetUser()->data.exp, exp);
    EXPECT_FALSE(Shows("UI_GOTO_VIP"));

    ComeBackAfter(4 * kHour);
    // AbsenceExp takes seconds, here 14400. The check that earned is above zero keeps the next
    // comparison from passing with nothing earned.
    const int earned = AbsenceExp(1, 4 * 3600);
    ASSERT_GT(earned, 0);
    EXPECT_EQ(GetUser()->data.exp, exp + earned);
    EXPECT_TRUE(Shows("UI_GOTO_VIP"));
    Request(c2s_absence::kBuyAgain);
    EXPECT_EQ(GetUser()->absence.exp, static_cast<uint32_t>(earned));

    ASSERT_TRUE(servers.Give(kRole, Gift::kVipPoints, 1000000) && Settle());
    ComeBackAfter(60'000);  // a short one leaves the offer
    EXPECT_TRUE(Picture("font_expx3_01.png"));
    const int diamonds = GetUser()->data.diamonds;
    const int64_t price = AbsencePrice(*GetUser()).value_or(0);
    // One purchase pays the same experience again, so the total gain is twice earned. The second
    // request must neither pay nor charge, and the price was read earlier because buying uses up
    // the offer.
    for (int again = 0; again < 2; ++again) Request(c2s_absence::kBuyAgain);
    EXPECT_EQ(GetUser()->data.exp, exp + 2 * earned);
    EXPECT_EQ(GetUser()->data.diamonds, diamonds - price);
    EXPECT_FALSE(Picture("font_expx3_01.png"));
    ExpectSameOnServers();
}

TEST_F(ComingBackTest, NobodyPaysForExperienceAtTheLastLevel) {
    ASSERT_TRUE(servers.Give(kRole, Gift::kVipPoints, 1000000) && Settle());
    ComeBackAfter(4 * kHour);
    // The offer must exist before the experience is given. Otherwise the unchanged diamonds below
    // would prove nothing about the last level.
    ASSERT_TRUE(AbsencePrice(*GetUser()));
    ASSERT_TRUE(servers.Give(kRole, Gift::kExp, 100'000'000) && Settle());
    const int diamonds = GetUser()->data.diamonds;
    Request(c2s_absence::kBuyAgain);
    EXPECT_EQ(GetUser()->data.diamonds, diamonds);
    Hud()->ShowLeaveTime();
    EXPECT_FALSE(Picture("font_expx3_01.png"));
}

TEST_F(ComingBackTest, OneFriendIsBoundAndNeverAnotherOne) {
    constexpr uint64_t kPuddlejump = 4096;
    constexpr uint64_t kLittleMoth = 8192;
    EXPECT_FALSE(FriendSystem()->SendBindFriend(0) || FriendSystem()->SendBindFriend(GetUser()->GetDbId()));
    Request(c2s_friend::kBind);  // nobody has been found
    // The player's own id and one that belongs to nobody both fail to be found, and a kBind after
    // that must bind neither.
    for (const uint64_t nobody : {GetUser()->GetDbId(), uint64_t{77}}) {
        Request(c2s_friend::kFind, nobody);
        EXPECT_EQ(BoxText(), LanStringFind("UI_BIND_FAIL"));
        Request(c2s_friend::kBind);
    }
    EXPECT_EQ(GetUser()->profile.boundFriendId, 0u);

    // kBind carries no id: the server binds the one whom the last kFind found. The second pair
    // further down is refused because a friend is already bound.
    Request(c2s_friend::kFind, kPuddlejump);
    EXPECT_TRUE(FindWindow(kFuncFriendBindSure) && Shows("Puddlejump"));
    Request(c2s_friend::kBind);
    EXPECT_FALSE(FindWindow(kFuncFriendBindSure));
    Request(c2s_friend::kFind, kLittleMoth);
    Request(c2s_friend::kBind);
    // After a new login the friend's id comes from storage and not from the client's memory.
    ComeBackAfter(0);
    EXPECT_EQ(GetUser()->profile.boundFriendId, kPuddlejump);
    ASSERT_TRUE(OpenWindow(kFuncFriendBind) && Settle());
    EXPECT_TRUE(Shows("Puddlejump"));
}

TEST_F(ComingBackTest, WhatAnswersThatWereLostHadToSayIsShownAfterTheReconnect) {
    constexpr uint64_t kPuddlejump = 4096;
    // Putting this copy back later, with the friend emptied, leaves the client as if the answers
    // had been lost, while the servers have acted on the requests.
    const auto before = GetUser()->sevenDays;
    Request(c2s_seven_days::kTake);
    Request(c2s_friend::kFind, kPuddlejump);
    Request(c2s_friend::kBind);
    GetUser()->sevenDays = before;
    GetUser()->profile.boundFriendId = 0;
    GetUser()->profile.boundFriendName.clear();
    // Both windows open while the client's copy is stale, so the reconnect has to refresh what is
    // already on the screen.
    ASSERT_TRUE(OpenWindow(kFuncSevenDays) && OpenWindow(kFuncFriendBind));
    EXPECT_TRUE(Shows("qirilibao_take") && !Shows("Puddlejump"));
    ASSERT_TRUE(DropConnection() && AwaitReconnect());
    EXPECT_TRUE(Shows("Puddlejump") && !Shows("qirilibao_take"));
}

TEST_F(ComingBackTest, TheDayWhoseGiftThePlayerLooksAtStaysChosen) {
    ASSERT_TRUE(OpenWindow(kFuncSevenDays) && TapText("qirilibao_19"));
    EXPECT_TRUE(Shows("qirilibao_today"));
    ASSERT_TRUE(DropConnection() && AwaitReconnect());
    EXPECT_TRUE(Shows("qirilibao_today"));
}

TEST_F(ComingBackTest, SharingBringsItsRewardOnceADay) {
    const int diamonds = GetUser()->data.diamonds;
    ShareSystem()->SendMisShareMessage(1);
    // The first share brings nothing, the second brings the 20 diamonds, and the last two bring no
    // more. The loading picture stays from the request until the answer.
    for (int word = 0; word < 4; ++word) {
        ShareSystem()->SendShareMessage();
        EXPECT_TRUE(Picture("loading.png"));
        Settle();
        EXPECT_FALSE(Picture("loading.png"));
        EXPECT_EQ(GetUser()->data.diamonds, diamonds + (word > 0 ? 20 : 0));
    }
    ExpectSameOnServers();
    // No share is awaited here, so a state that the server sends unasked must not change the
    // client's.
    GetUser()->profile.shareState = kNotShared;
    Tell(Bytes(s2c_share::kState, kShareRewarded));
    EXPECT_EQ(GetUser()->profile.shareState, kNotShared);
}

}  // namespace
