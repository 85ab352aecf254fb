// The bag, the fragments, and the small windows that open over them.

#include "client/systems/item_client.h"
#include "client/ui/framework/entrances.h"
#include "client/ui/framework/grid_list.h"
#include "client/ui/framework/marks.h"
#include "client/ui/framework/toast.h"
#include "client/ui/framework/window_dispatcher.h"
#include "client/ui/item/bag/hero_exp.h"
#include "client/ui/item/bag/item_page.h"
#include "client/ui/item/bag/sell.h"
#include "client/ui/item/bag/synthesis.h"
#include "client/ui/kit/count_chooser.h"
#include "client/ui/kit/hero_head.h"
#include "client/ui/kit/roster_order.h"
#include "common/model/creature/npc.h"
#include "common/model/item/bags.h"
#include "common/systems/hero/hero_container.h"
#include "engine/widgets/edit_box.h"
#include "localserver/areas.h"
#include "tests/client/ui/hub_test.h"

namespace {

using engine::EditBox;
using localserver::Gift;

constexpr uint32_t kPotion = 2001, kStaminaPotion = 2005, kChest = 2008, kTicket = 2101;
constexpr uint32_t kSoulStone = 3101, kDust = 4001, kShard = 4101, kTrollbane = 1025;

class BagTest : public OnlineTest {
protected:
    void SetUp() override {
        ASSERT_NO_FATAL_FAILURE(OnlineTest::SetUp());
        ASSERT_TRUE(EnterGame());
    }

    void Give(uint32_t itemId, int count) {
        ASSERT_TRUE(servers.Give(kRole, Gift::kItem, count, itemId));
        Settle();
    }
    static int Owned(uint32_t itemId) { return GetUser()->GetBags().GetItemCount(itemId); }
    static CItemPage* Page(EFUNC_TYPE id) { return FindWindow<CItemPage>(id); }
    static engine::Node& In(EFUNC_TYPE id, int tag) { return *FindWindow(id)->Find(tag); }
    // The list has to be the first child of the tagged node. An empty node or another type there
    // throws instead of giving null.
    static CGridList& Grid(EFUNC_TYPE id, int tag) { return dynamic_cast<CGridList&>(*In(id, tag).Children().at(0)); }
    // The counts on a page's icons, in their order.
    static std::string Counts(EFUNC_TYPE id) {
        std::string counts;
        for (int i = 0; const engine::Node* cell = Grid(id, 11).CellAt(i); ++i) {
            for (const SShownText& text : ShownTexts(*cell)) counts += text.text + " ";
        }
        return counts;
    }
    static std::string FieldOf(EFUNC_TYPE id) { return FindWindow(id)->Find<EditBox>(50)->GetText(); }
    // Ends the editing by hand after setting the text, since the tests want the number as the
    // window corrects it.
    static void Type(EFUNC_TYPE id, const std::string& digits) {
        auto& field = *FindWindow(id)->Find<EditBox>(50);
        field.SetText(digits);
        field.editBoxEditingDidEnd();
    }
    static bool ShowsToast() { return !ShownNodes<CGameTipAutoDisappear>(*Hud()).empty(); }
};

TEST_F(BagTest, ItsTabsSortTheItemsAndTellWhatIsNewUntilItCloses) {
    // Three different counts, so that each stack can be told by its number in the lists below.
    for (const auto& [itemId, count] : {std::pair{kDust, 21}, {kShard, 22}, {kSoulStone, 23}}) Give(itemId, count);
    ItemSystem()->ForgetNewItems();
    Give(kTicket, 1);
    OpenWindow(kFuncBag);
    Frame();
    // The missing 22 are the fragments, which have their own page; 10 tickets were there before,
    // and the new one makes 11.
    EXPECT_EQ(Counts(kFuncBag), "11 2 5 3 21 23 ");  // the ticket is new, and so it leads
    for (const auto& [tab, isMarked] : {std::pair{2, true}, {3, false}, {5, false}, {7, false}, {9, true}}) {
        EXPECT_EQ(HasRedDot(In(kFuncBag, tab)), isMarked) << tab;
    }
    for (const auto& [tab, counts] :
         {std::pair{"bag_Label_2", "2 "}, {"bag_Label_3", "3 21 "}, {"bag_Label_4", "23 "}}) {
        ASSERT_TRUE(TapText(tab));
        EXPECT_EQ(Counts(kFuncBag), counts);
    }

    Give(kShard, 2);  // while it is open
    EXPECT_TRUE(HasRedDot(In(kFuncBag, 14)));
    FindWindow(kFuncBag)->CloseUI();
    EXPECT_TRUE(ItemSystem()->NewItems().empty());
}

TEST_F(BagTest, TheFragmentsTakeItsPlaceAndNeverOutliveIt) {
    Give(kShard, 40);
    Enter(kFuncChips);  // from the menu, without a bag
    Frame();
    // The fragments open over a bag even when none was there; it stays hidden and is shown once
    // they close.
    ASSERT_TRUE(Page(kFuncChips) && Page(kFuncBag));
    EXPECT_FALSE(Page(kFuncBag)->IsVisible());
    EXPECT_EQ(Counts(kFuncChips), "40 ");

    Give(kTicket, 7);
    FindWindow(kFuncChips)->CloseUI();
    Frame();
    EXPECT_TRUE(Page(kFuncBag)->IsVisible());
    // 10 tickets and the 7 given while the bag was hidden, so it has caught up.
    EXPECT_EQ(Counts(kFuncBag), "17 2 5 3 ");

    Enter(kFuncChips);
    // Dropping the bag must take the fragments with it, without a CloseUI() on them.
    Windows()->DropFunction(kFuncBag);
    EXPECT_FALSE(FindWindow(kFuncChips));
}

TEST_F(BagTest, AnItemIsUsedByItsOwnRulesOrSaysWhyNot) {
    Give(kChest, 3);
    OpenWindow(kFuncBag);
    Page(kFuncBag)->Select(kChest);
    // The button for ten offers 3 here, since no more are owned.
    ASSERT_TRUE(TapText(FormatText(LanStringFind("UI_ITEM_USE_TEN"), 3)));
    Settle();
    EXPECT_EQ(Owned(kChest), 0);
    ASSERT_TRUE(TapText("BUTTON_OK"));   // what was in them
    EXPECT_FALSE(Shows("UI_ITEM_USE"));  // and their panel is gone

    Give(kStaminaPotion, 1);
    GetUser()->stamina.points = 999;
    Page(kFuncBag)->Select(kStaminaPotion);
    Pass(5000);
    ASSERT_TRUE(TapText("UI_ITEM_USE"));
    EXPECT_TRUE(ShowsToast());
    EXPECT_EQ(Owned(kStaminaPotion), 1);
}

TEST_F(BagTest, ASaleIsHeldToItsStackAndEndsWithIt) {
    Give(kDust, 7);
    const auto stack = [] { return GetUser()->GetBags().GetItemWithIndex(kDust); };
    const int price = static_cast<int>(stack()->itemClass->sellValue);
    SellItem(stack()->objId);
    // The number is held between 1 and the stack of 7: 0 and an empty field become 1, and 99
    // becomes 7.
    for (const auto& [typed, shown] : {std::pair{"0", "1"}, {"99", "7"}, {"", "1"}}) {
        Type(kFuncSell, typed);
        EXPECT_EQ(FieldOf(kFuncSell), shown);
    }
    // One less than 1 is still 1; the button with tag 25 then goes up to 2.
    Tap(In(kFuncSell, 23));
    EXPECT_EQ(FieldOf(kFuncSell), "1");
    Tap(In(kFuncSell, 25));
    EXPECT_TRUE(Shows(std::to_string(2 * price)));

    const int money = GetUser()->data.money;
    Tap(In(kFuncSell, 37));
    // No Settle() stands between the taps, so the second comes while the first sale is under way.
    // Selling twice would leave 3 and not 5.
    Tap(In(kFuncSell, 37));  // a double tap sells once
    Pass(200);
    Settle();
    EXPECT_EQ(GetUser()->data.money, money + 2 * price);
    EXPECT_EQ(Owned(kDust), 5);
    EXPECT_FALSE(FindWindow(kFuncSell));

    SellItem(stack()->objId);
    // Sells the rest past the open window, which has to close by itself when its stack is gone.
    ItemSystem()->SendSellItem(stack()->objId, 5);
    Settle();
    EXPECT_FALSE(FindWindow(kFuncSell));
}

TEST_F(BagTest, ASynthesisAsksForWhatTheFragmentsAllow) {
    struct SCase {
        int owned;
        const char* typed;
        const char* shown;
        const char* most;
    };
    int given = 0;
    // A piece takes 20 fragments. With 10 or 20 a typed 3 stays as it is and the button for the
    // most gives 1; with 50 both the typed 9 and the button come to 2.
    for (const SCase& row : {SCase{10, "3", "3", "1"}, SCase{20, "3", "3", "1"}, SCase{50, "9", "2", "2"}}) {
        // Gifts add up, so only the difference is given: 10, 10 and then 30.
        Give(kShard, row.owned - given);
        given = row.owned;
        SynthesiseChips(kShard);
        Type(kFuncSynthesis, row.typed);
        EXPECT_EQ(FieldOf(kFuncSynthesis), row.shown) << row.owned;
        Tap(In(kFuncSynthesis, 30));
        EXPECT_EQ(FieldOf(kFuncSynthesis), row.most) << row.owned;
        FindWindow(kFuncSynthesis)->CloseUI();
    }
    ASSERT_TRUE(servers.Give(kRole, Gift::kMoney, 100000));
    Settle();
    SynthesiseChips(kShard);
    Tap(In(kFuncSynthesis, 30));
    Tap(In(kFuncSynthesis, 37));
    Pass(200);
    Settle();
    // 2 pieces use 40 of the 50 fragments, which leaves 10.
    EXPECT_EQ(Owned(kTrollbane), 2);
    EXPECT_EQ(Owned(kShard), 10);
}

class FeedingTest : public BagTest {
protected:
    static constexpr uint32_t kAldric = 101, kPip = 113, kLark = 116;

    void SetUp() override {
        // Goes past BagTest::SetUp(), which would enter the game before the other server could be
        // chosen.
        ASSERT_NO_FATAL_FAILURE(OnlineTest::SetUp());
        ASSERT_TRUE(ChooseServer(localserver::kVeteransServer) && BeginLogin() && AwaitGame());
        FeedHeroes(kPotion);
        Frame();
    }

    static CGameNpc& Hero(uint32_t npcId) { return *GetUser()->GetHeroes().FindHeroByIndex(npcId); }

    static engine::Node& Card(uint32_t npcId) {
        // The window lists the heroes in sorted order, so the hero has to be turned into a place
        // there, and the list is scrolled to the cell before it is fetched. He must be on the
        // roster, or place runs past the end.
        const std::vector<int> roster = SortedRoster();
        const auto isHe = [npcId](int index) { return GetUser()->GetHeroes().GetHero(index)->GetNpcId() == npcId; };
        const auto place = static_cast<int>(std::find_if(roster.begin(), roster.end(), isHe) - roster.begin());
        CGridList& list = Grid(kFuncHeroExp, 1);
        list.ScrollToCell(place);
        return *list.CellAt(place);
    }
    // False when the player isn't asked how many.
    bool Feed(uint32_t npcId, int pieces) {
        Tap(Card(npcId));
        if (ShownNodes<CCountChooser>(*Hud()).empty()) return false;
        auto& field = *ShownNodes<CCountChooser>(*Hud()).back()->Find<EditBox>(13);
        field.SetText(std::to_string(pieces));
        field.editBoxEditingDidEnd();
        return TapText("BUTTON_OK");
    }
};

TEST_F(FeedingTest, HeroesGrowInTheWindowAtOnceAndForGoodWhenItCloses) {
    const int owned = Owned(kPotion);
    ASSERT_TRUE(Feed(kLark, 30) && Feed(kPip, 1) && Feed(kLark, 2));
    // Until the window closes only the card shows the growth; the hero's own data still says 1.
    EXPECT_EQ(Hero(kLark).GetLevel(), 1);
    Pass(4000);
    const int level = ShownNodes<CStarLvHead>(Card(kLark)).at(0)->getLevel();
    EXPECT_GT(level, 5);

    FindWindow(kFuncHeroExp)->CloseUI();
    // Closing sends the order and returns before the reply, so the potions are counted only after
    // Settle(). 30, 1 and 2 make the 33.
    EXPECT_FALSE(App()->Link().AwaitedReplies().IsEmpty());
    Settle();
    EXPECT_TRUE(App()->Link().AwaitedReplies().IsEmpty());
    EXPECT_EQ(Owned(kPotion), owned - 33);
    EXPECT_EQ(Hero(kLark).GetLevel(), level);
    EXPECT_GT(Hero(kPip).data.exp, 0);
}

TEST_F(FeedingTest, WhatWasGivenIsKeptHoweverTheWindowGoes) {
    ASSERT_TRUE(Feed(kLark, 30));
    ASSERT_TRUE(DropConnection() && AwaitReconnect());
    ASSERT_TRUE(Feed(kLark, 1));
    // Dropped without CloseUI(), and with a reconnect between the two feedings, yet both the 30
    // and the 1 must reach the server.
    Windows()->DropFunction(kFuncHeroExp);
    Settle();
    EXPECT_EQ(Owned(kPotion), 200 - 31);
    EXPECT_GT(Hero(kLark).GetLevel(), 5);
}

TEST_F(FeedingTest, NobodyIsFedBeyondThePlayersLevelOrTheBag) {
    // So much experience leaves no room to grow, and the client refuses without asking for a
    // count.
    Hero(kAldric).data.exp = INT32_MAX;
    EXPECT_FALSE(Feed(kAldric, 1));
    EXPECT_TRUE(ShowsToast());
    Pass(5000);
    // 9999 is cut to the potions in the bag. That leaves none for the next hero, although the
    // window is still open.
    ASSERT_TRUE(Feed(kLark, 9999));
    EXPECT_FALSE(Feed(kPip, 1));
    Pass(5000);
    FindWindow(kFuncHeroExp)->CloseUI();
    Settle();
    EXPECT_EQ(Owned(kPotion), 0);

    // Opened and closed without feeding, the window must send nothing.
    FeedHeroes(kPotion);
    FindWindow(kFuncHeroExp)->CloseUI();
    EXPECT_TRUE(App()->Link().AwaitedReplies().IsEmpty());
}

}  // namespace
