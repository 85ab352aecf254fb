// Where a piece of equipment comes from, how it is made, and the exchange of soul stones.

#include "client/ui/framework/grid_list.h"
#include "common/model/creature/npc.h"
#include "common/model/item/equipment.h"
#include "common/model/user/user.h"
#include "common/systems/hero/hero_container.h"
#include "desktop/touring/tour.h"
#include "desktop/tours/heroes/steps.h"
#include "engine/scrolling/scroll_view.h"

namespace desktop {
namespace {

// Makes three separate walks: from a crown down to its materials, from an empty slot to a worn
// piece, and through two exchanges of soul stones. Each walk opens its window from the city's menu
// and closes it at the end, so the next can begin there. The second tests the model directly, and
// the last relies on the comparison with the servers.
const Target kItem = Window(kFuncItemDetail);
const Target kPiece = Window(kFuncEquip);
const Target kExchange = Window(kFuncChangeChip);
// A tag in the item window. Adding 3 gives 1007, the material pictured as silk.
constexpr int kFirstMaterial = 1004;
// The tag 12 on the screen and the index 0 in GetEquip stand for the same slot; change them
// together.
constexpr int kFirstSlot = 12;

void LookUpMaterials(Tour& tour) {
    tour.TapMenu(kFuncBag);
    tour.Tap(Window(kFuncBag).Text("bag_Label_2"));
    const Target crown = Window(kFuncBag).Picture("item_1037.png");
    // The crown may lie below the visible rows, so the list is dragged until it can be tapped.
    tour.DragUntil(Window(kFuncBag).Kind<CGridList>(), {0, 150}, crown);
    tour.Tap(crown);
    tour.Tap("UI_ITEM_DETAIL");
    tour.Picture("crown");
    tour.Tap(kItem.Tag(kFirstMaterial));
    tour.Picture("visor");
    // The same tag now belongs to the visor's own recipe, so this tap goes one level deeper, from
    // the visor to its shard.
    tour.Tap(kItem.Tag(kFirstMaterial));
    tour.Picture("shard");
    tour.Tap("BUTTON_BACK");
    // Returns to the crown, whose fourth material is wanted next. Nth(0) settles which picture is
    // meant if there are several.
    tour.Tap(kItem.Picture("item_1037.png").Nth(0));
    tour.Tap(kItem.Tag(kFirstMaterial + 3));
    tour.Picture("silk");
    tour.Tap(kItem.Picture("button_23.png"));
    tour.Tap(Window(kFuncBag).Picture("button_18.png"));
}

void MakeAndPutOn(Tour& tour) {
    constexpr uint32_t kRowena = 114;
    tour.TapMenu(kFuncHeroes);
    const Target rowena = Window(kFuncHeroes).Text("table_npc_114");
    tour.DragUntil(Window(kFuncHeroes).Kind<engine::ScrollView>(), {0, 150}, rowena);
    tour.Tap(rowena);
    tour.Tap(Window(kFuncHero).Tag(kFirstSlot));
    tour.Picture("piece-to-make");
    tour.Tap(kPiece.Text("UI_EQUIP_SYN"));
    tour.Picture("recipe");
    tour.Tap(kPiece.Tag(10));
    tour.Expect("SYNTHESIS_SUCCESS");
    tour.Glimpse("made");
    tour.Tap("UI_BAG_EQUIP");
    // An empty slot gives null, so a pointer here proves that the new piece is on.
    tour.Expect("she wears it",
                [&] { return tour.User().GetHeroes().FindHeroByIndex(kRowena)->Equipment().GetEquip(0) != nullptr; });
    tour.ExpectSameOnServers();

    tour.Tap(Window(kFuncHero).Tag(kFirstSlot));
    tour.Picture("piece-worn");
    tour.Tap(kPiece.Text("UI_EQUIP_ENCHANT"));
    // The enchanting window must open with the piece she has just put on.
    tour.Expect(Window(kFuncEnchant).Picture("item_1009.png"));
    tour.Tap(Window(kFuncEnchant).Picture("button_23.png"));
    tour.Tap(kPiece.Text("BUTTON_OK"));
    tour.Tap(Window(kFuncHero).Tag(7));
    tour.Picture("soul-stones");
    tour.Tap("BUTTON_BACK");
    tour.Tap(Window(kFuncHero).Picture("button_23.png"));
    tour.Tap(Window(kFuncHeroes).Picture("button_18.png"));
}

void Exchange(Tour& tour) {
    tour.TapMenu(kFuncChangeChip);
    tour.Picture("exchange");
    // The tags 18 and 19 each lead to a choice of hero. Both are made before the tag 12 exchanges
    // the stones.
    tour.Tap(kExchange.Tag(18));
    tour.Picture("whose-stones");
    tour.Tap(kExchange.Picture("head107.png"));
    tour.Tap(kExchange.Tag(19));
    tour.Tap(kExchange.Picture("head110.png"));
    tour.Picture("heroes-chosen");
    tour.Tap(kExchange.Tag(12));
    tour.Picture("exchanged");
    tour.Tap("BUTTON_OK");
    tour.Tap(kExchange.Tag(16));
    tour.Picture("random-price");
    // The first button accepts the price of the random draw, and the second closes its result.
    tour.Tap("BUTTON_OK");
    tour.Picture("drawn");
    tour.Tap("BUTTON_OK");
    tour.ExpectSameOnServers();
    tour.Tap(kExchange.Picture("button_23.png"));
}

}  // namespace

void MakeAndExchangeItems(Tour& tour) {
    LookUpMaterials(tour);
    MakeAndPutOn(tour);
    Exchange(tour);
}

}  // namespace desktop
