// The roster: a hero is found, summoned, dressed, advanced and given a star.

#include "client/ui/hero/roster/hero_list.h"
#include "common/data/npc_table.h"
#include "common/model/creature/npc.h"
#include "common/model/item/equipment.h"
#include "common/model/user/user.h"
#include "common/systems/hero/hero_container.h"
#include "desktop/touring/tour.h"
#include "desktop/tours/heroes/steps.h"

namespace desktop {
namespace {

// Takes three heroes through the roster: 127 is locked and merely looked at, 118 is summoned, and
// 114 is dressed and then advanced. The steps share the open roster and the place to which its
// list was scrolled. SummonAndDressHeroes opens the roster before them and closes the windows
// after them.
const Target kRoster = Window(kFuncHeroes);
const Target kDetail = Window(kFuncHero);
const Target kList = kRoster.Kind<CGameHeroList>();

// The card is found by the name in the table, so the id must be there. It needn't be in view yet,
// as DragUntil takes such a target too.
Target Card(int npcId) {
    return kList.Text(ResFindNpc(npcId)->name);
}

// Null means that the player doesn't have the hero, and SummonAHero waits for that to change.
// Callers that follow the pointer need a hero already owned.
CGameNpc* Hero(Tour& tour, uint32_t npcId) {
    return tour.User().GetHeroes().FindHeroByIndex(npcId);
}

void FindALockedHero(Tour& tour) {
    const Target heading = kList.Text("HERO_NO_HERO");
    // Stops at the heading first, so that the picture shows where the locked heroes begin, and
    // then goes on to 127.
    tour.DragUntil(kList, {0, 220}, heading);
    tour.Picture("locked-heroes");
    tour.DragUntil(kList, {0, 220}, Card(127));
    tour.Tap(Card(127));
    tour.Expect(Window(kFuncHeroSource).Text("UI_LOOK_PRO"));
    tour.Picture("soul-stones");
    tour.Tap("UI_LOOK_PRO");
    tour.Expect(Window(kFuncOtherHero));
    tour.Picture("preview");
    tour.Tap(Window(kFuncOtherHero).Picture("button_23.png"));
    tour.Tap(Window(kFuncHeroSource).Picture("button_23.png"));
}

void SummonAHero(Tour& tour) {
    tour.Tap(kRoster.Text("herolist_label_8"));
    tour.Picture("front");
    tour.Tap(kRoster.Text("herolist_label_6"));
    // Drags against the earlier direction, because the search for 127 has gone the other way.
    tour.DragUntil(kList, {0, -300}, Card(118));
    tour.Tap(Card(118));
    tour.Expect("COST_CALL_HERO");
    tour.Picture("summon");
    tour.Tap("BUTTON_OK");
    // The model is tested before the reveal, so the picture can't be taken for a hero who hasn't
    // come.
    tour.Expect("he has come", [&] { return Hero(tour, 118) != nullptr; });
    tour.Expect("BUTTON_OK");
    tour.Wait(1s);              // it fades in
    tour.Excuse("(180 x 75)");  // the crest behind the ribbon's text is no frame
    tour.Picture("reveal");
    tour.Tap("BUTTON_OK");
    tour.ExpectSameOnServers();
}

void DressAndAdvanceHer(Tour& tour) {
    tour.DragUntil(kList, {0, 220}, Card(114));
    tour.Tap(Card(114));
    tour.Picture("undressed");
    tour.Tap(kDetail.Text("HERO_ONEKEY_EQUIP"));
    tour.Picture("equip-all");
    tour.Tap("BUTTON_OK");
    tour.Expect("she wears all", [&] { return Hero(tour, 114)->Equipment().CheckAllEquip(); });
    tour.Wait(700ms);
    tour.Glimpse("gains");
    tour.ExpectSameOnServers();

    // Read before the advance, which must add exactly one: 2 becomes 3.
    const int color = Hero(tour, 114)->data.colorLevel;
    tour.Tap(kDetail.Text("HeroEquip_jinjie_1"));
    tour.Expect("UI_ADVANCED_TIP");
    tour.Tap("BUTTON_OK");
    tour.Expect("she has advanced", [&] { return Hero(tour, 114)->data.colorLevel == color + 1; });
    tour.Glimpse("pieces-fly");
    tour.Picture("advanced");
    tour.ExpectSameOnServers();
}

}  // namespace

void SummonAndDressHeroes(Tour& tour) {
    tour.TapMenu(kFuncHeroes);
    tour.Expect(kRoster);
    tour.Picture("roster");
    FindALockedHero(tour);
    SummonAHero(tour);
    DressAndAdvanceHer(tour);
    // Closes from the top down: first what the advance has left on the screen, then the hero's
    // window, then the roster.
    tour.Tap(Screen().Picture("button_23.png"));
    tour.Tap(kDetail.Picture("button_23.png"));
    tour.Tap(kRoster.Picture("button_18.png"));
}

}  // namespace desktop
