// The bag and the shards: the player opens chests, sells, crafts, and gives potions to heroes.

#include "client/systems/item_client.h"
#include "client/ui/framework/grid_list.h"
#include "client/ui/kit/count_chooser.h"
#include "client/ui/kit/reward_popup.h"
#include "common/model/creature/npc.h"
#include "common/model/item/bags.h"
#include "common/model/user/user.h"
#include "common/systems/hero/hero_container.h"
#include "desktop/touring/tour.h"
#include "desktop/tours/heroes/steps.h"
#include "engine/widgets/edit_box.h"

namespace desktop {
namespace {

// Goes through the bag once, from its tabs to a crafted piece, and tests changes against values
// read beforehand. WalkTheTabs opens the bag window, the next steps leave it open for their
// successors, and MakeTwoPieces closes it. Count and Level read the player's model, so the
// conditions test data while the pictures record the screen. FeedHeroes picks no item itself: it
// uses the flask that SellThree has chosen.
constexpr uint32_t kFlask = 2002, kChest = 2008, kShard = 4101, kTrollbane = 1025;
constexpr uint32_t kFinch = 106;

// These targets are built before a window exists. They describe where to look, and the search
// comes when a step uses them.
const Target kBag = Window(kFuncBag);
const Target kShards = Window(kFuncChips);
const Target kFeeding = Window(kFuncHeroExp);
const Target kGrid = kBag.Kind<CGridList>();

int Count(Tour& tour, uint32_t itemId) {
    return tour.User().GetBags().GetItemCount(itemId);
}

// The hero must already belong to the player, because the found pointer is followed without a
// test.
int Level(Tour& tour, uint32_t npcId) {
    return tour.User().GetHeroes().FindHeroByIndex(npcId)->GetLevel();
}

void WalkTheTabs(Tour& tour) {
    tour.TapMenu(kFuncBag);
    tour.Picture("bag");
    tour.Tap(kBag.Text("bag_Label_2"));
    tour.Tap(kGrid.Picture("item_1012.png"));
    tour.Expect(kBag.Text("UI_ITEM_DETAIL"));
    tour.Picture("gear");
    tour.Tap(kBag.Text("bag_Label_4"));
    tour.Tap(kGrid.Picture("head101.png"));
    tour.Picture("soul-stones");
}

void OpenTenChests(Tour& tour) {
    // Read before the chests are opened, since the condition below needs the old count: from 12
    // chests exactly 2 must remain.
    const int chests = Count(tour, kChest);
    tour.Tap(kBag.Text("bag_Label_5"));
    // The picture's name repeats the id in kChest, so another chest means changing both.
    tour.Tap(kGrid.Picture("item_2008.png"));
    tour.Tap(kBag.Text("UI_ITEM_USE_TEN"));
    tour.Expect(Screen().Kind<CGameCardTypeReward>());
    tour.Picture("ten-chests");
    tour.Expect("ten chests are open", [&] { return Count(tour, kChest) == chests - 10; });
    tour.Tap("BUTTON_OK");
    tour.ExpectNo(Screen().Kind<CGameCardTypeReward>());
    tour.Tap(kBag.Text("bag_Label_1"));
    tour.ExpectSameOnServers();
    tour.Picture("new-items-first");
}

void SellThree(Tour& tour) {
    // The 3 typed below and the 3 in the condition belong together: 20 flasks must become 17.
    const int flasks = Count(tour, kFlask);
    tour.Tap(kBag.Text("bag_Label_5"));
    tour.Tap(kGrid.Picture("item_2002.png"));
    tour.Tap(kBag.Text("UI_ITEM_SELL"));
    tour.Type(Window(kFuncSell).Kind<engine::EditBox>(), "3");
    tour.PressEnter();
    tour.Picture("sell");
    tour.Tap(Window(kFuncSell).Tag(37));
    tour.Expect("three flasks are sold", [&] { return Count(tour, kFlask) == flasks - 3; });
    tour.ExpectNo(Window(kFuncSell));
    tour.ExpectSameOnServers();
}

void FeedHeroes(Tour& tour) {
    const int levels = Level(tour, kFinch);
    // A null count means all. It is tested before the picture's name is built, because a
    // std::string can't be made from null; the names become "count-5" and "count-all".
    const auto feed = [&](const char* head, const char* count) {
        tour.Tap(kFeeding.Picture(head));
        if (count) tour.Type(Screen().Kind<CCountChooser>().Kind<engine::EditBox>(), count);
        if (!count) tour.Tap("BUTTON_ALL");
        tour.Picture(std::string("count-") + (count ? count : "all"));
        tour.Tap("BUTTON_OK");
    };
    // Given after the sale, so that the gift can't disturb the count that SellThree compares.
    tour.Give(localserver::Gift::kItem, 5000, kFlask);
    tour.Tap(kBag.Text("UI_ITEM_USE"));
    feed("head107.png", "5");
    // This is Finch, whose level was read above, so the growth tested below comes from this
    // portion and not from the five flasks.
    feed("head106.png", nullptr);
    tour.Expect(kFeeding.Text("HERO_MAX_EXP"));
    tour.Picture("fed");

    // The servers rest so that the waiting lasts long enough to be seen. They must go on before
    // the new level is expected.
    tour.LetServersRest(true);
    tour.Tap(kFeeding.Picture("button_23.png"));
    tour.Glimpse("waiting");
    tour.LetServersRest(false);
    tour.Expect("Finch has grown", [&] { return Level(tour, kFinch) > levels; });
    tour.ExpectSameOnServers();
    tour.Picture("bag-after-feeding");
}

void MakeTwoPieces(Tour& tour) {
    const int pieces = Count(tour, kTrollbane);
    tour.Give(localserver::Gift::kItem, 45, kShard);
    tour.Tap(kBag.Text("UI_BAG_CHIPS"));
    // The bag has to give way to the shards before the next tap looks for the piece there.
    tour.ExpectNo(kBag.Text("UI_BAG_CHIPS"));
    tour.Tap(kShards.Kind<CGridList>().Picture("item_1025.png"));
    tour.Tap(kShards.Text("UI_SYNTHESIS"));
    // The number typed here must match the condition below: with 1 piece before, 3 are expected.
    tour.Type(Window(kFuncSynthesis).Kind<engine::EditBox>(), "2");
    tour.PressEnter();
    tour.Picture("craft");
    tour.Tap(Window(kFuncSynthesis).Tag(37));
    tour.Expect("two pieces are made", [&] { return Count(tour, kTrollbane) == pieces + 2; });
    tour.Picture("crafted");

    tour.Tap(kShards.Text("UI_BAG_TITLE"));
    tour.ExpectNo(kShards);
    tour.Tap(kBag.Text("bag_Label_2"));
    tour.ExpectSameOnServers();
    tour.Picture("piece-in-the-bag");
    tour.Tap(kBag.Picture("button_18.png"));
    tour.ExpectNo(kBag);
}

}  // namespace

void UseTheBag(Tour& tour) {
    WalkTheTabs(tour);
    OpenTenChests(tour);
    SellThree(tour);
    FeedHeroes(tour);
    MakeTwoPieces(tour);
}

}  // namespace desktop
