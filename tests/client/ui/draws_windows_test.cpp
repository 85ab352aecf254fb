/*
 * Plays the results of draws to the client as events and looks at how the windows present them
 * over time. Most steps let the clock run between an event and a check, because prizes, gold and
 * the wheel appear through animations. The lottery's prizes have a window of their own, which
 * opens with the event.
 */
#include "client/systems/golden_hand_client.h"
#include "client/systems/lottery_client.h"
#include "client/systems/recharge_return_client.h"
#include "common/data/npc_table.h"
#include "common/protocol/recharge_return.h"
#include "common/systems/recharge_return/wheel.h"
#include "common/world/events.h"
#include "tests/client/ui/hub_test.h"

namespace {

class DrawsWindowsTest : public HubTest {
protected:
    // The prizes are passed as a pointer to the local copy, which is gone when this returns.
    static void Bring(std::vector<SLotteryItem> prizes) { Broadcast(EVENT_LOTTERY, uint8_t{kGoldLottery}, &prizes); }
    static CGameBaseLayer* Prizes() { return FindWindow(kFuncLotteryResult); }
    static size_t CountPrizes() {
        constexpr int kIcons = 8000;
        return Prizes()->Find(kIcons)->ChildCount();
    }
};

TEST_F(DrawsWindowsTest, PrizesComeOneByOneAndHeroesAreSeenFirst) {
    Bring({});
    EXPECT_FALSE(Prizes()) << "refused";

    // The hero stands between two plain prizes, so the row has to stop for him and go on
    // afterwards.
    Bring({{2001, 3, 0}, {HeroRewardCode(110), 1, 0}, {2002, 1, 0}});
    Pass(1500);
    EXPECT_EQ(CountPrizes(), 1u);
    EXPECT_FALSE(Shows("ItemBox_2_Label_251"));
    Pass(6000);
    EXPECT_TRUE(Shows(ResFindNpc(110)->name));
    ASSERT_TRUE(TapText("BUTTON_OK"));
    Pass(1500);
    // Three icons and the light, which is a child of the same node.
    EXPECT_EQ(CountPrizes(), 4u) << "with the light behind the hero";
    EXPECT_TRUE(Shows("ItemBox_2_Label_251"));
}

TEST_F(DrawsWindowsTest, ALaterDrawTakesThePlaceOfOneThatIsStillShown) {
    Bring(std::vector<SLotteryItem>(10, {2001, 1, 0}));
    Pass(1500);
    // The ten prizes of the first draw are still coming out. A count of one below means that none
    // of them has slipped into the new window.
    Bring({{2002, 1, 0}});
    Pass(1500);
    EXPECT_EQ(CountPrizes(), 1u);
    ASSERT_TRUE(TapText("BUTTON_OK"));
    Pass(300);
    EXPECT_FALSE(Prizes());
}

TEST_F(DrawsWindowsTest, WhoBecomesAVipWhileHeLooksFindsTheRoyalChest) {
    ASSERT_TRUE(OpenWindow(kFuncLottery));
    EXPECT_FALSE(Shows("ITEM_BOX_VIP"));
    GetUser()->AddRewardVip(20000);
    // The window stays open and has to notice the new rank by itself.
    Pass(600);
    EXPECT_TRUE(Shows("ITEM_BOX_VIP"));
}

// The multipliers come with that of the last use first: the sixth use brought 12500, the seventh 4 x 13000.
TEST_F(DrawsWindowsTest, EachUseOfTheHandIsListedWithItsOwnGold) {
    ASSERT_TRUE(OpenWindow(kFuncGoldenHand));
    GetUser()->goldHand.uses = 8;
    // Read from the back, 1 belongs to the sixth use, 4 to the seventh and 2 to the eighth. The
    // eighth brings 2 x 13500, hence the 27000 below.
    const std::vector<uint8_t> multipliers = {2, 4, 1};
    Broadcast(EVENT_GOLD_HAND_MORE, &multipliers);
    Pass(1500);
    for (const int gold : {12500, 52000, 27000}) {
        EXPECT_TRUE(Shows(FormatText(LanStringFind("UI_GOLDHAND_GETNUM"), gold))) << gold;
    }
}

TEST_F(DrawsWindowsTest, TheWheelStopsAtTheSectorThatHasWon) {
    constexpr int kWheel = 13;
    constexpr int kSector = 3;
    auto* window = OpenWindow(kFuncRechargeLottery);
    ASSERT_TRUE(window);
    SSpins spins;
    spins.results = {{WheelNumbers().at(kSector), kSector}};
    Broadcast(EVENT_RECHARGE_RETURN, const_cast<const SSpins*>(&spins));
    Pass(2500);
    engine::Node& wheel = *window->Find(kWheel);
    // The numbers have the tags after the wheel's own, so sector 3 has 13 + 1 + 3 = 17.
    const engine::Node& number = *wheel.Find(kWheel + 1 + kSector);
    // The middle stays put while the wheel turns, but the number moves with it. Compared in world
    // coordinates, the winner must end in line with the middle, within 2 units, and on the side
    // where y is greater.
    const engine::Vec2 middle = wheel.ToWorld(wheel.Middle());
    const engine::Vec2 stopped = number.ToWorld({0, 0});
    EXPECT_NEAR(stopped.x, middle.x, 2);
    EXPECT_GT(stopped.y, middle.y);
}

}  // namespace
