/*
 * Checks the parts of a player's account that are stored or sent: campaign stages, shops,
 * recharges, tasks, activities, the pond and explore tickets. Written turns a form into bytes and
 * Reads takes them in again, while Load reads a block that was put into the record by hand, which
 * is how older layouts are tried. The clock is moved to see which counts end with the day or the
 * hour. Scripts supply the goods of the shops and the prices of the shells.
 */
#include "common/data/drop_table.h"
#include "common/data/task_table.h"
#include "common/protocol/mark.h"
#include "common/systems/activity/user_activities.h"
#include "common/systems/campaign/user_battle.h"
#include "common/systems/explore/explore_tickets.h"
#include "common/systems/item/item_system.h"
#include "common/systems/mark/mark_system.h"
#include "common/systems/pond/user_pond.h"
#include "common/systems/recharge/user_recharge.h"
#include "common/systems/shop/shop_container.h"
#include "common/systems/task/user_task.h"
#include "qo_lib/lua.h"
#include "tests/common/account_test.h"

using qo_lib::QoDict;

namespace {

constexpr uint32_t kHour = 3'600'000;

class AccountRecordsTest : public AccountTest {
protected:
    AccountRecordsTest() {
        // Task 1 starts anew at midnight and has two stages to win; task 2 starts anew at 14
        // o'clock.
        WriteFile("task.csv", "ID,tinyType,resetHour,subBattleWinId,subBattleWinNum\n1,5,0,7;8,1;1\n2,1,14,,\n");
    }

    QoDict record;
};

TEST_F(AccountRecordsTest, StagePlaysAreCountedByTheDayAndNeverTouchTheStars) {
    UserBattle& battle = user->GetBattle();
    battle.AddBattleStar(5, 2);
    // The lower result must not replace the 2 stars, which are checked again on the next day.
    battle.AddBattleStar(5, 1);
    // The stored count ends at 63, the most that six bits hold; 70 must stop there and not spill
    // into the neighbouring bits.
    for (int i = 0; i < 70; ++i) battle.AddSubBattlePlayCount(5, nullptr);
    battle.AddSubBattlePlayCount(6, nullptr);
    ASSERT_TRUE(Reads(Written(FORM(battle.Serialize)), FORM(battle.Serialize)));
    EXPECT_EQ(battle.GetPlayBattlCount(5), 63);
    // Stage 6 was played but has no stars, and no entry for it is found after reading.
    EXPECT_EQ(battle.FindUserSubBattleInfo(6), nullptr);
    EXPECT_FALSE(battle.CheckSubBattlePlayCount(5, 3));

    clock.Pass(12 * kHour);
    EXPECT_TRUE(battle.CheckSubBattlePlayCount(5, 3));
    EXPECT_EQ(battle.GetPlayBattlCount(5), 0);
    EXPECT_EQ(battle.GetBattleStar(5), 2);

    SDropInfo drops;
    drops.countedDrops = {{1, 1, 9, 9}};
    battle.RecoverCountItem(5, 2);
    for (int i = 0; i < 3; ++i) battle.AddSubBattlePlayCount(5, &drops);
    const auto& counters = battle.FindUserSubBattleInfo(5)->dropCounters;
    // The second counter, which the drop row does not touch, still shows the 2 from
    // RecoverCountItem. The first reached its 2 with the second play and began again, so the third
    // play leaves a count of 1 against the row's 9.
    EXPECT_EQ(counters[0].count, 1);
    EXPECT_EQ(counters[0].threshold, 9);
    EXPECT_EQ(counters[1].threshold, 2);
}

TEST_F(AccountRecordsTest, AStarChestIsTakenOnce) {
    UserBattle& battle = user->GetBattle();
    for (const unsigned chest : {2, 1, 2, 3}) battle.AddStarGetCount(4, chest);
    // Each chest has a decimal digit: 2 gives 100 and 1 gives 10. The repeated 2 adds nothing, or
    // this would be 210, and 3 is no chest at all.
    EXPECT_EQ(battle.FindUserStarGetInfo(4), 110);
    EXPECT_EQ(battle.CheckStarGet(4, 0), kStarChestClosed);
    EXPECT_EQ(battle.CheckStarGet(4, 2), kStarChestTaken);
    EXPECT_EQ(battle.CheckStarGet(4, 4), kStarChestUnknown);
}

TEST_F(AccountRecordsTest, OlderStoredFormsAreRead) {
    PutBlock(record, "battle",
             Bytes(U8{1}, 8, 9) + std::string(60, '\xff') + Bytes(U8{0}, U16{1}, U16{5}, U16{0x020b}, 1, U16{0}));
    ASSERT_TRUE(user->GetBattle().Load(record));
    const SUserSubBattleInfo& stage = *user->GetBattle().FindUserSubBattleInfo(5);
    // 0x020b holds the stars in its lowest two bits (3), the plays in the next six (2) and the
    // purchases in the high byte (2).
    EXPECT_EQ(std::tie(stage.purchases, stage.plays, stage.stars), std::tuple(2, 2, 3));

    PutBlock(record, "shop", Bytes(U8{2}, U8{2}, false, true, U16{1}, 1, 3, 40, 50, 1001, 6));
    ASSERT_TRUE(user->GetShops().Load(record));
    EXPECT_EQ(user->GetShops().GetShop(kMerchantShop)->entries.at(0).amount, 6);
    EXPECT_EQ(user->GetShops().GetShop(kMerchantShop)->diamondRefreshes, 3);

    CGameUserRecharge& recharge = user->GetRecharge();
    // Ten bytes are 80 bits, of which 64 are kept, numbers 0 to 63. The rest must still be read
    // past, or the fields that follow would come out shifted.
    const std::string bits = Bytes(U16{10}) + std::string(10, '\xff');  // longer than the field
    PutBlock(record, "recharge", "\1" + bits + Bytes(1, U8{1}, 1, 2, 3, 12));
    ASSERT_TRUE(recharge.Load(record));
    EXPECT_EQ(recharge.GetMonthRecharge().daysLeft, 12);
    EXPECT_TRUE(recharge.IsRechargeOne(63));
    EXPECT_FALSE(recharge.IsRechargeOne(64));
    PutBlock(record, "recharge", "\5" + bits + Bytes(U8{2}, 1, 2, 3, 4, U16{2}, U16{0}, U8{0}, U8{77}, 5));
    ASSERT_TRUE(recharge.Load(record));
    EXPECT_EQ(recharge.GetMonthRecharge().endTime, 4u);
    // This form stores the note as the number 77, which becomes text on reading.
    EXPECT_EQ(recharge.notes.entries[0].text, "77");
    // A block with nothing behind its first byte is accepted as well.
    PutBlock(record, "recharge", "\x09");
    EXPECT_TRUE(recharge.Load(record));
}

TEST_F(AccountRecordsTest, ScriptsStockTheShopsAndDescribeTheShells) {
    ASSERT_TRUE(GameScript()->RunString(
        "function GetMerchantShop(shop, level) shop:addItem(1000 + shop:GetShopType(), level) end "
        "function GetShopItem(index, user) return {{2001, 2}, {2002, index}} end "
        "function GetShellData(index) return {restype = 2, needcount = index * 10} end"));
    CShopContainer& shops = user->GetShops();
    EXPECT_FALSE(shops.GetShop(-1) || shops.GetShop(kShopCount));
    ASSERT_TRUE(shops.RefreshShop(kOrvikShop));
    CShop& shop = *shops.GetShop(kOrvikShop);
    // 1003 is 1000 plus the shop's type, so the script was handed the shop that is being filled.
    EXPECT_EQ(shop.entries.at(0).itemId, 1003u);

    ASSERT_TRUE(shops.RefreshShopTwo(kOrvikShop));
    // The new stock replaces the old: two entries, not three. The reference taken before stays
    // good because the same shop is refilled.
    ASSERT_EQ(shop.entries.size(), 2u);
    int index = 0;
    // The second offer's amount is the index given to the script, which is 3 for this shop.
    EXPECT_EQ(shop.GetShopInfo(shop.entries[1].entryId, &index)->amount, 3);
    EXPECT_EQ(index, 1);
    EXPECT_EQ(shop.GetShopInfo(-1), nullptr);

    SShellData shell;
    EXPECT_TRUE(CUserPond::GetCurShellData(4, shell));
    EXPECT_EQ(shell.price, 40);
}

TEST_F(AccountRecordsTest, TheSampleScriptsSellRealItemsAndPriceEveryShell) {
    CShopContainer& shops = user->GetShops();
    for (user->data.level = 1; user->data.level <= GetRoleMaxLevel(); ++user->data.level) {
        for (int index = 0; index < kShopCount; ++index) {
            // The shops are stocked by two different script functions, and the index decides which
            // refresh applies.
            ASSERT_TRUE(index <= kMerchantShop ? shops.RefreshShop(index) : shops.RefreshShopTwo(index));
            ASSERT_FALSE(shops.GetShop(index)->entries.empty());
            for (const SShopInfo& offer : shops.GetShop(index)->entries) {
                ASSERT_TRUE(ItemSystem_Shared()->GetItemBaseClass(offer.itemId) && offer.amount > 0) << offer.itemId;
            }
        }
    }
    for (int index = 1; index <= CUserPond::kShells; ++index) {
        SShellData shell;
        EXPECT_TRUE(CUserPond::GetCurShellData(index, shell) && shell.price > 0);
    }
}

TEST_F(AccountRecordsTest, AMarksRefiningOffersOnlyWhatCanHappen) {
    constexpr int kPotential = 40;
    for (int washed = 0; washed <= kPotential; ++washed) {
        for (const uint8_t mode : {kWashForGold, kWashForDiamonds}) {
            // The result is a change, not a new value. At 0 it must not be negative and at 40 not
            // positive, so both ends of the range are tried.
            const int result = washed + CGsMarkMgr::GetMarkWashAttr(mode, washed, kPotential, 10);
            EXPECT_TRUE(result >= 0 && result <= kPotential) << washed;
        }
    }
}

TEST_F(AccountRecordsTest, ReadingTheShopsTellsWhetherTheMerchantIsThere) {
    Set("shopTime", "manleave", "0");
    const std::string form = Written(FORM(user->GetShops().Serialize));
    // Presence is worked out while reading, from the arrival time, since the same bytes give both
    // answers. At exactly 3600 seconds he is still there, one second later he has gone.
    for (const uint32_t stayed : {3601, 3600}) {
        user->merchant.arrivalTime = GetServerTime() - stayed;
        ASSERT_TRUE(Reads(form, FORM(user->GetShops().Serialize)));
        EXPECT_EQ(user->merchant.present, stayed == 3600);
    }
}

TEST_F(AccountRecordsTest, AnUnknownTaskCostsNoOther) {
    STaskInfo newer;
    newer.id = 99;
    CUserTask server;
    server.AddTask(newer);
    // Only one of the task's two stages has a count; the reader fills up the other with 0.
    server.AddTask(*ResFindTask(1))->subBattleWins = {4};
    server.AddFinishedTask(8191);
    server.AddFinishedTask(8192);
    const std::string form = Written(FORM(server.WriteNetData, true));

    CUserTask client;
    client.AddTask(*ResFindTask(2));
    // A form that is one byte short is refused as a whole, and the client keeps the task it had.
    EXPECT_FALSE(Reads(form.substr(0, form.size() - 1), FORM(client.ReadNetData)));
    EXPECT_TRUE(client.IsExistTask(2));
    ASSERT_TRUE(Reads(form, FORM(client.ReadNetData)));
    // Task 2 is replaced by what was sent, and 99, which the client's table does not have, is left
    // out without harm to task 1.
    EXPECT_EQ(client.GetNum(), 1);
    EXPECT_EQ(client.FindTask(1)->subBattleWins, (std::vector<uint8_t>{4, 0}));
    EXPECT_EQ(client.FindTask(1)->GetProgress(*user), 4);

    ASSERT_TRUE(Reads(Bytes(false, I16{1}, U16{99}, I16{0}, U8{1}), FORM(client.ReadNetData)));
    EXPECT_EQ(client.GetLimitTaskCurNum(99), 0);
    // The second form brought no finished tasks, so those from the first remain. The highest
    // number that can be marked as finished is 8191.
    EXPECT_TRUE(client.IsTaskFinished(8191));
    EXPECT_FALSE(client.IsTaskFinished(8192) || client.IsTaskFinished(-1));
}

TEST_F(AccountRecordsTest, EachDailyTaskBeginsAnewAtItsOwnHour) {
    CUserTask tasks;
    // Task 1 is finished once and task 2 twice, so with a limit of two only task 1 can be accepted
    // again.
    for (const uint32_t id : {1, 2, 2}) tasks.AddFinishedLimitTask(id);
    EXPECT_TRUE(tasks.CanAcceptLimitTask(1, 2));
    EXPECT_FALSE(tasks.CanAcceptLimitTask(2, 2));
    clock.Pass(2 * kHour);
    EXPECT_TRUE(tasks.CanAcceptLimitTask(2, 2));
    // Two hours bring 14 o'clock, which clears task 2 alone.
    EXPECT_EQ(tasks.GetLimitTaskCurNum(1), 1);

    // The same task may fill several slots, and DelTask then removes all of them at once.
    for (int i = 0; i < CUserTask::kSlots; ++i) ASSERT_TRUE(tasks.AddTask(*ResFindTask(1)));
    EXPECT_FALSE(tasks.AddTask(*ResFindTask(2)));
    tasks.DelTask(1);
    EXPECT_EQ(tasks.GetNum(), 0);

    // The clock now stands far before the finishes already recorded, and two new ones must still
    // count as 2.
    qo_lib::QoTime::SetWallSource([] { return uint32_t{200'000}; });  // a machine that has lost its date
    for (int i = 0; i < 2; ++i) tasks.AddFinishedLimitTask(2);
    EXPECT_EQ(tasks.GetLimitTaskCurNum(2), 2);
}

TEST_F(AccountRecordsTest, ADailyActivityStaysDailyWhenItIsReadAgain) {
    CUserActivityData& activities = user->GetActivities();
    // The end is the present second. The activity survives CheckReceive at that moment and is
    // removed a second later.
    activities.AddActivity(1, 2, GetServerTime()).progress = 5;
    ASSERT_TRUE(Reads(Written(FORM(activities.Serialize)), FORM(activities.Serialize)));
    activities.CrossDay();
    activities.CheckReceive();
    // The progress falls from 5 to 0 only if the daily kind came through writing and reading.
    EXPECT_EQ(activities.records.at(0).progress, 0u);
    clock.Pass(1000);
    activities.CheckReceive();
    EXPECT_TRUE(activities.records.empty());
}

TEST_F(AccountRecordsTest, ThePondGoesRoundAndRemembersTwentyItems) {
    CUserPond pond;
    for (int item = 1; item <= 21; ++item) {
        pond.AddGetItemData(item, 1);
        pond.NextShellIdx();
    }
    EXPECT_EQ(pond.shellIndex, 2);
    // Item 1, the oldest, made room for the twenty-first.
    EXPECT_EQ(pond.gotItems.front().itemId, 2);

    // Ten zero bytes come first, then a count of 25 and five bytes for each item. The reading
    // succeeds, but the limit of twenty holds here too.
    ASSERT_TRUE(Reads(std::string(10, 0) + Bytes(U8{25}) + std::string(25 * 5, 1), FORM(pond.Serialize)));
    EXPECT_EQ(pond.gotItems.size(), 20u);
}

TEST_F(AccountRecordsTest, FreeTicketsGoFirstAndThereIsNoFourthKind) {
    CExplorSD tickets;
    tickets.upData({3, 0, 0}, {4, -1, 0}, CExplorSD::kFirstTime);
    for (int i = 0; i < 4; ++i) tickets.AddExploreSD(0);
    // Three free tickets and four added ones make 7. The five taken use up the free ones first and
    // leave 2 of the others.
    tickets.SubExploreSD(0, 5);
    EXPECT_EQ(tickets.tickets[0].free, 0);
    EXPECT_EQ(tickets.GetCount(0), 2);
    // A purchase limit of -1 means no limit. Kind 0 has used its four, and kind 3 does not exist,
    // so adding to it changes nothing.
    EXPECT_TRUE(tickets.IsBuy(1));
    tickets.AddExploreSD(3);
    EXPECT_FALSE(tickets.IsBuy(0) || tickets.IsBuy(3) || tickets.IsCount(3));

    // The new day gives the three free tickets again on top of the 2 left, and the purchases are
    // counted from 0.
    tickets.upData({3, 0, 0}, {4, -1, 0}, CExplorSD::kNewDay);
    EXPECT_EQ(tickets.GetCount(0), 5);
    EXPECT_TRUE(tickets.IsBuy(0));
}

}  // namespace
