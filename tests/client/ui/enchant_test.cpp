/*
 * Follows a piece of equipment through the enchant window, with a real local server behind it.
 * Materials are first tried on a copy, which gives a price and a promised name, and only the
 * button sends the request that changes the player's piece. The tests therefore note level, money
 * and bag before they choose, and compare them again once the server has answered. Piece reads the
 * true item, while TextOf and NumberOf read what the window claims.
 */
#include "client/ui/item/enchant/enchant_window.h"

#include <algorithm>

#include "client/ui/framework/grid_list.h"
#include "client/ui/item/enchant/feed_list.h"
#include "client/ui/kit/item_icon.h"
#include "common/model/creature/npc.h"
#include "common/model/item/bags.h"
#include "common/model/item/equipment.h"
#include "common/systems/hero/hero_container.h"
#include "common/systems/item/item_system.h"
#include "engine/widgets/edit_box.h"
#include "localserver/areas.h"
#include "tests/client/ui/hub_test.h"

using namespace engine;

namespace {

constexpr uint32_t kKnight = 101;
constexpr int kSlot = 0;

class EnchantTest : public OnlineTest {
protected:
    void SetUp() override {
        ASSERT_NO_FATAL_FAILURE(OnlineTest::SetUp());
        ASSERT_TRUE(ChooseServer(localserver::kVeteransServer) && BeginLogin() && AwaitGame());
    }

    // Looked up anew at each call, so nobody keeps a reference across a reconnect. The hero and
    // the piece must exist.
    static CItemInstance& Piece(int slot = kSlot) {
        return *GetUser()->GetHeroes().FindHeroByIndex(kKnight)->Equipment().GetEquip(slot);
    }
    static CGameBaseLayer& Window() { return *FindWindow(kFuncEnchant); }
    static CGridList& Materials() { return *FindGrid(Window()); }
    static std::string TextOf(int tag) { return Window().Find<Text>(tag)->GetText(); }
    static int NumberOf(int tag) {
        std::string digits = TextOf(tag);
        // The window groups its digits, so 12,500 has to become 12500. A text without a number
        // would make stoi throw.
        digits.erase(std::remove(digits.begin(), digits.end(), ','), digits.end());
        return std::stoi(digits);
    }

    // Chooses through the count dialog as a player would: a tap on the cell, a number, OK. The
    // index counts the cells of the material list, not the grids of the bag.
    void Feed(int index, int count) {
        Tap(*Materials().CellAt(index));
        Frame();
        ASSERT_TRUE(FindWindow(kFuncEnchantItem));
        EditBox& field = *FindWindow(kFuncEnchantItem)->Find<EditBox>(13);
        Tap(field);
        field.SetText("");
        host.Type(std::to_string(count));
        ASSERT_TRUE(TapText("BUTTON_OK"));
        Pass(200);
    }

private:
    // Searches depth first and returns the first list it meets, or null if there is none.
    static CGridList* FindGrid(Node& node) {
        if (auto* grid = dynamic_cast<CGridList*>(&node)) return grid;
        for (const auto& child : node.Children()) {
            if (CGridList* grid = FindGrid(*child)) return grid;
        }
        return nullptr;
    }
};

TEST_F(EnchantTest, FavouritesComeFirstFromTheLastGridToTheFirst) {
    const std::vector<int> grids = FeedList(*GetUser());
    ASSERT_GE(grids.size(), 3u);
    const uint32_t first[] = {4003, 4002, 4001};
    // The list holds grid numbers, so the bag has to say which item lies in each.
    for (int i = 0; i < 3; ++i) EXPECT_EQ(GetUser()->GetBags().GetItemWithGrid(grids[i])->itemId, first[i]);
}

TEST_F(EnchantTest, MaterialsShowWhatTheyWouldDoAndTheServerDoesIt) {
    ShowEnchant(kKnight, kSlot);
    Frame();
    const int level = Piece().equip->level;
    const int64_t money = GetUser()->data.money;
    const int owned = GetUser()->GetBags().GetItemCount(4003);

    // The first cell holds item 4003, the first of the favourites.
    Feed(0, 3);
    EXPECT_EQ(Piece().equip->level, level);  // only the copy has changed
    const int price = NumberOf(25);
    EXPECT_GT(price, 0);
    const std::string promised = TextOf(31);
    // The promise is more than the bare name, so the comparison after the server's answer means
    // something.
    EXPECT_NE(promised, Piece().itemClass->name);

    // A gift makes the server send news of the player, which must not reset the window.
    ASSERT_TRUE(servers.Give(kRole, localserver::Gift::kDiamonds, 1) && Settle());
    EXPECT_EQ(NumberOf(25), price);  // other news leaves the choice alone
    KeepPicture("enchant-chosen");
    ASSERT_TRUE(TapText("UI_EQUIP_ENCHANT"));
    ASSERT_TRUE(Settle());
    KeepPicture("enchant-done");
    EXPECT_GT(Piece().equip->level, level);
    EXPECT_EQ(GetUser()->data.money, money - price);
    EXPECT_EQ(GetUser()->GetBags().GetItemCount(4003), owned - 3);
    EXPECT_TRUE(Shows("UI_ENCHANT_SUCCESS"));
    EXPECT_EQ(TextOf(31), promised);
    // The materials are spent, so nothing is chosen any more and the price is back at zero.
    EXPECT_EQ(TextOf(25), "0");
}

TEST_F(EnchantTest, NobodyPaysForWhatAPieceCannotTakeAndAFullOneTakesNothing) {
    ShowEnchant(kKnight, kSlot);
    Frame();
    int needed = 0;
    // Tells how much the piece can still take. The price must be that amount times the gold for
    // each unit, however much was typed.
    ItemSystem_Shared()->CheckOneKeySmith(GetUser(), &Piece(), nullptr, &needed);
    Feed(0, 99999);  // held to what it takes
    EXPECT_EQ(NumberOf(25), needed * Piece().equip->equipClass->needGold);

    const int price = NumberOf(26);  // for the piece as it is, without the chosen materials
    EXPECT_GT(price, 0);
    // This way is paid in diamonds, whereas the chosen materials cost gold.
    const int diamonds = GetUser()->data.diamonds;
    ASSERT_TRUE(TapText("UI_ENCHANT_ONE_KEY"));
    ASSERT_TRUE(Settle());
    EXPECT_EQ(GetUser()->data.diamonds, diamonds - price);
    EXPECT_EQ(Piece().equip->level, Piece().itemClass->itemMaxLevel);
    // The piece is at its highest level now, so the same button only explains itself, and a tap on
    // a material opens no dialog.
    ASSERT_TRUE(TapText("UI_ENCHANT_ONE_KEY"));
    EXPECT_TRUE(Shows("UI_ENCHANT_MAX_LEVEL"));
    Tap(*Materials().CellAt(0));
    EXPECT_FALSE(FindWindow(kFuncEnchantItem));
}

TEST_F(EnchantTest, TheHeroIsChosenAmongThoseOfTheRosterAndSurvivesAReconnect) {
    ASSERT_TRUE(OpenWindow(kFuncEnchant));
    ASSERT_TRUE(TapText("UI_ENCHANT_CHANGE"));
    Pass(200);
    ASSERT_TRUE(FindWindow(kFuncEnchantHero));
    Tap(*FindWindow(kFuncEnchantHero)->Find(21)->Parent());
    Pass(300);
    EXPECT_FALSE(FindWindow(kFuncEnchantHero));

    ShowEnchant(kKnight, kSlot);
    ASSERT_TRUE(DropConnection() && AwaitReconnect());
    // The text has to begin with the piece's name, and more may follow it.
    EXPECT_EQ(TextOf(31).find(Piece().itemClass->name), 0u);
    // The heroes vanish under the open window, and the tap must find it able to cope. Piece cannot
    // be used after this.
    GetUser()->GetHeroes().Destroy();
    ASSERT_TRUE(TapText("UI_EQUIP_ENCHANT"));
}

}  // namespace
