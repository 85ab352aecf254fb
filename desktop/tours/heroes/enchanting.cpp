// Enchanting: with dust for one of a hero's pieces, and at once for another.

#include "client/ui/framework/grid_list.h"
#include "common/model/creature/npc.h"
#include "common/model/item/equipment.h"
#include "common/model/item/item_tables.h"
#include "common/model/user/user.h"
#include "common/systems/hero/hero_container.h"
#include "desktop/touring/tour.h"
#include "desktop/tours/heroes/steps.h"
#include "engine/widgets/edit_box.h"

namespace desktop {
namespace {

// Brings two pieces of one hero to their top level, the first with chosen dust and the second with
// a single button. ChooseHeroAndPiece opens the window and picks the hero, the next steps work in
// that same window, and the last one closes it. Success is read from the player's model as well as
// from the screen.
constexpr uint32_t kKnight = 101;

const Target kEnchanting = Window(kFuncEnchant);
const Target kMaterials = kEnchanting.Kind<CGridList>();

// Slots 0 and 1 are the pieces behind the tags 3 and 4. The hero must be owned and the slot
// filled. The conditions call this anew at each test, so they see the current level.
const CItemInstance& Piece(Tour& tour, int slot) {
    return *tour.User().GetHeroes().FindHeroByIndex(kKnight)->Equipment().GetEquip(slot);
}

void ChooseHeroAndPiece(Tour& tour) {
    tour.TapMenu(kFuncEnchant);
    tour.Picture("empty");
    tour.Tap(kEnchanting.Text("UI_ENCHANT_CHANGE"));
    tour.Picture("heroes");
    tour.Tap(Window(kFuncEnchantHero).Picture("head101.png"));
    tour.Expect(kEnchanting.Picture("head101.png"));
    tour.Tap(kEnchanting.Tag(3));
    tour.Picture("piece");
}

void ChooseMoreDustThanItTakes(Tour& tour) {
    tour.Tap(kMaterials.Picture("item_4002.png"));
    tour.Type(Window(kFuncEnchantItem).Kind<engine::EditBox>(), "3");
    tour.Picture("count");
    tour.Tap("BUTTON_OK");
    tour.Tap(kMaterials.Picture("item_4003.png"));
    tour.Tap("BUTTON_ALL");
    tour.Tap("BUTTON_OK");
    tour.Expect(kEnchanting.Text("EQUIP_ENCHANT_MAX"));
    tour.Picture("chosen");

    // Holds the answer back until the waiting has been glimpsed.
    tour.LetServersRest(true);
    tour.Tap(kEnchanting.Text("UI_EQUIP_ENCHANT"));
    tour.Glimpse("waiting");
    tour.LetServersRest(false);
    tour.Expect(kEnchanting.Text("UI_ENCHANT_SUCCESS"));
    tour.Glimpse("success");
    // The limit comes from the piece's own class, so another piece with another top level needs no
    // change here.
    tour.Expect("it is at its top",
                [&] { return Piece(tour, 0).equip->level == Piece(tour, 0).itemClass->itemMaxLevel; });
    tour.ExpectSameOnServers();
    tour.Picture("enchanted");
}

void EnchantAnotherAtOnce(Tour& tour) {
    tour.Tap(kEnchanting.Tag(4));
    tour.Tap(kEnchanting.Text("UI_ENCHANT_ONE_KEY"));
    tour.Expect("it is at its top",
                [&] { return Piece(tour, 1).equip->level == Piece(tour, 1).itemClass->itemMaxLevel; });
    tour.ExpectSameOnServers();
    // A second tap on a finished piece must bring the message about the top level.
    tour.Tap(kEnchanting.Text("UI_ENCHANT_ONE_KEY"));
    tour.Expect(kEnchanting.Text("UI_ENCHANT_MAX_LEVEL"));
    tour.Picture("at-once");

    // The connection drops while the window is open, and the window must outlive it: its closing
    // button is tapped next.
    tour.DropConnection();
    tour.ExpectReconnect();
    tour.Picture("reconnected");
    tour.Tap(kEnchanting.Picture("button_23.png"));
    tour.ExpectNo(kEnchanting);
}

}  // namespace

void EnchantPieces(Tour& tour) {
    ChooseHeroAndPiece(tour);
    ChooseMoreDustThanItTakes(tour);
    EnchantAnotherAtOnce(tour);
}

}  // namespace desktop
