// The way to the map, the choice of a camp, the rules and the ranking, an enemy, the camp's own
// channel and the merit shop.

#include <algorithm>

#include "client/systems/camp_war_client.h"
#include "common/model/item/bags.h"
#include "common/model/user/user.h"
#include "common/systems/item/item_system.h"
#include "common/world/game_host.h"
#include "desktop/tours/camp_war/steps.h"
#include "engine/widgets/edit_box.h"

namespace desktop {
namespace {

const Target kWar = Window(kFuncCampWar);

void ClosePanel(Tour& tour) {
    tour.Tap(kWar.Picture("button_23.png"));
}

}  // namespace

// Needs a player whose level is too low for the war. That is why the tour begins in another city
// first and starts afresh for the rest.
void SeeTheClosedCamp(Tour& tour) {
    tour.TapBuilding(kFuncCampWar);
    tour.Expect("CAMPWARE_NOT_LEVEL");
    tour.Picture("closed");
    tour.Tap("BUTTON_OK");
}

// The first emblem belongs to camp 1. Later steps count on this, since they look for cities of
// that camp by its number.
void JoinACamp(Tour& tour) {
    tour.TapBuilding(kFuncCampWar);
    tour.Expect("camp_war_choose");
    tour.Tap(kWar.Picture("decorate_804.png").Nth(0));
    tour.Picture("choice");
    tour.Tap(kWar.Text("BUTTON_OK"));
    tour.ExpectNo("camp_war_choose");
    tour.Expect("he is a lion", [&] { return tour.User().campWar.camp == 1; });
    tour.Picture("map");
}

void ReadTheRules(Tour& tour) {
    tour.Tap(kWar.Text("CAMP_WAR_TIP_60"));
    tour.Picture("rules");
    // The first page is shown on opening, so three turns give pages 2 to 4 and four pictures in
    // all.
    for (int page = 2; page <= 4; ++page) {
        tour.Tap("CAMP_WAR_TIP_69");
        tour.Picture("rules");
    }
    ClosePanel(tour);

    tour.Tap(kWar.Text("CAMP_WAR_TIP_91"));
    tour.Picture("ranking");
    tour.Tap("CAMP_WAR_TIP_87");
    tour.Picture("posts");
    ClosePanel(tour);
    // This leaves the ranking but not the map, on which ConquerACity begins.
    tour.Tap(kWar.Picture("button_18.png"));
    tour.ExpectNo("CAMP_WAR_TIP_87");
}

// Nothing is done to provoke the enemy, so the limit is long. Any city of camp 1 that is being
// fought over will do, which means the player must still be a Lion.
void MeetTheEnemy(Tour& tour) {
    const auto isAttacked = [] {
        const auto& cities = CampWarSystem()->GetMap().Cities();
        return std::any_of(cities.begin(), cities.end(),
                           [](const auto& city) { return city->camp == 1 && city->state == kCityFight; });
    };
    tour.Expect("an enemy comes", isAttacked, 400s);
    tour.Glimpse("enemy-attacks");
    tour.Tap(kWar.Text("CAMP_WAR_TIP_59"));
    tour.Picture("events");
    ClosePanel(tour);
}

void TalkToTheCamp(Tour& tour) {
    const Target chat = Window(kFuncChat);
    tour.Tap(kWar.Picture("font_224.png"));
    tour.Tap(chat.Text("CHAT_COUNTRY_TITLE"));
    tour.Type(chat.Kind<engine::EditBox>(), "To Old Tolvarne!");
    tour.Tap("chat_label_1");
    // Searched for inside the chat window and after sending, so the text must have arrived among
    // the messages of the channel.
    tour.Expect(chat.Text("To Old Tolvarne!"));
    tour.Picture("camps-channel");
    tour.Tap(chat.Picture("button_23.png"));
    tour.ExpectNo(chat);
    // The button for the chat is on the map, and seeing it again shows that the map is back in
    // front.
    tour.Expect(kWar.Picture("font_224.png"));
}

void SpendMerit(Tour& tour) {
    const Target shop = Window(kFuncCampWarShop);
    // Merit is the money of this shop; the gift makes the purchase independent of what the war has
    // brought in so far.
    tour.Give(localserver::Gift::kFeats, 1000);
    tour.Tap(kWar.Text("camp_war_shop"));
    tour.Tap(shop.Picture("button_23.png"));  // offers to buy what the player can't use
    tour.Picture("merit-shop");
    // The same item that cures the wounded. Its id comes from the settings and its name from the
    // item's class, so the entry is found even if either changes.
    const auto salve = static_cast<uint32_t>(CampWarSystem()->GetSettings().cureItem);
    tour.Tap(shop.Text(ItemSystem_Shared()->GetItemBaseClass(salve)->name));
    tour.Tap(Window(kFuncBuyItem).Text("UI_BUY"));
    tour.Expect("he has a salve", [&] { return tour.User().GetBags().GetItemCount(salve) > 0; });
    tour.Picture("salve-bought");
    tour.Tap(shop.Picture("button_18.png"));
    tour.ExpectNo(shop);
}

// Continues from the choice that ChangeSides has left open. The player becomes an Eagle and then
// meets his own former truce as an outsider.
void JoinAnotherCamp(Tour& tour) {
    tour.Tap(kWar.Picture("decorate_805.png").Nth(1));
    tour.Tap(kWar.Text("BUTTON_OK"));
    tour.ExpectNo("camp_war_choose");
    tour.Expect("he is an eagle", [&] { return tour.User().campWar.camp == 3; });
    tour.Picture("new-camp");
    tour.ExpectSameOnServers();

    // The truce that the player has declared. Which cities the Lions still had for it depends on the war.
    const auto& cities = CampWarSystem()->GetMap().Cities();
    // Takes the first city that still belongs to the Lions and whose lock ends later than the
    // servers' present time. A truce that has run out, or a city lost since then, does not count.
    const auto truce = std::find_if(cities.begin(), cities.end(), [](const auto& city) {
        return city->camp == 1 && city->GetLockEnd(3) > GetServerTime();
    });
    // 0 stands for no such city, which keeps the end of the list from being read and turns the
    // case into a failed expectation below.
    const int city = truce == cities.end() ? 0 : (*truce)->GetId();
    // The search is not repeated while waiting: the lambda holds a copy of the number found above.
    tour.Expect("a truce protects a city of the Lions", [=] { return city != 0; });
    tour.Tap(OnMap(city));
    // The panel names the truce, which shows that it binds the new camp as well.
    tour.Expect("CAMP_WAR_TIP_128");
    tour.Picture("truce");
    ClosePanel(tour);
}

}  // namespace desktop
