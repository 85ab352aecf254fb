// The garrison: the player leaves a hero there, looks at another member's, and hires that one for a stage.

#include "client/scene/battle/map_client.h"
#include "client/ui/framework/grid_list.h"
#include "client/ui/kit/hero_head.h"
#include "client/ui/story/talk_layers.h"
#include "common/model/creature/npc.h"
#include "common/model/map/map.h"
#include "common/model/user/user.h"
#include "common/systems/family/family.h"
#include "desktop/touring/tour.h"
#include "desktop/tours/family/steps.h"

namespace desktop {
namespace {

// Places a hero in the family's garrison, looks at one that stands there, and then hires a hero
// for a stage of the campaign. The first step checks the places in the member's record; the second
// follows the player's gold and the state of the current battle. Both need the player to be in a
// family, so they come after the joining.
const Target kFamily = Window(kFuncFamily);
const Target kGarrison = Window(kFuncFamilyGarrison);
const Target kLineUp = Window(kFuncLineUp);

// One occupied place is enough, whichever it is, so the check doesn't depend on which place the
// hero was given. The member's record is read directly and must exist.
bool StandsInGarrison(Tour& tour) {
    for (const FamilyGarrisonInfo& place : FindOwnFamilyMember(tour.User())->garrison) {
        if (!place.IsEmpty()) return true;
    }
    return false;
}

// Null both before a battle system exists and while it has no map, so the conditions below can be
// asked at any moment and simply stay false.
CMap* Fight() {
    return MapSystem() ? MapSystem()->GetCurMap() : nullptr;
}

}  // namespace

void LeaveAHero(Tour& tour) {
    OpenFamily(tour);
    tour.Tap(kFamily.Text("family_list_garrison"));
    // The empty places read the same; counting starts at 0, so this is the first of them.
    tour.Tap(kGarrison.Text("UI_FAMILY_GARRISON_NONE_SEND").Nth(0));
    tour.Picture("garrison-choice");
    tour.Tap(Window(kFuncGarrisonHero).Kind<CStarLvHead>().Nth(5));
    tour.Expect("he stands there", [&] { return StandsInGarrison(tour); });
    tour.Picture("garrison");
    tour.Tap(kGarrison.Text("UI_FAMILY_GARRISON_ALL"));
    tour.Picture("garrison-family");
    tour.Tap(kGarrison.Kind<CGridList>().Kind<CStarLvHead>().Nth(0));
    tour.Expect(Window(kFuncOtherHero));
    tour.Picture("garrison-hero");
    tour.Tap(Window(kFuncOtherHero).Picture("button_23.png"));
    tour.ExpectNo(Window(kFuncOtherHero));
    tour.Tap(kGarrison.Picture("button_23.png"));
    tour.Tap(kFamily.Picture("button_18.png"));
    tour.ExpectNo(kFamily);
}

void HireAHero(Tour& tour) {
    tour.TapBuilding(kFuncCampaign);
    tour.Tap(Window(kFuncCampaign).Tag(91).Tag(1));
    tour.Tap(Window(kFuncStageInfo).Text("BattleInfo_Label_140"));
    tour.Tap(kLineUp.Tag(102));
    tour.Tap(kLineUp.Text("Lineup_hired"));
    tour.Tap(kLineUp.Kind<CGridList>().Kind<CStarLvHead>().Nth(0));
    tour.Picture("hired");
    // Read after the hero is chosen and before the start, so that the drop is tied to starting the
    // battle.
    const int gold = tour.User().data.money;
    tour.Tap(kLineUp.Text("Lineup_start"));
    tour.Expect("the battle has begun", [] { return Fight() && !Fight()->settled; });
    tour.Expect("the hire is paid", [&] { return tour.User().data.money < gold; });
    tour.Wait(3s);
    tour.Glimpse("hired-hero-fights");
    tour.Expect(
        "the fight is over", [] { return Fight() && Fight()->settled; }, 240s);
    tour.Wait(1s);
    tour.Tap("END_BUTTON_LEAVE");
    // The talk can have any number of lines, even none, so it is tapped until it is gone; only
    // then is the campaign's own button used.
    const Target talk = Screen().Kind<CGameTalkLayer>();
    while (talk.Find()) tour.Tap(talk);
    tour.Tap(Window(kFuncCampaign).Picture("button_18.png"));
    tour.ExpectNo(Window(kFuncCampaign));
}

}  // namespace desktop
