// The cities: a march, a conquest that is watched, the wounded, the garrisons, and what the capital pays a day later.

#include "client/systems/camp_war_client.h"
#include "client/ui/framework/grid_list.h"
#include "common/model/user/user.h"
#include "common/systems/task/task_system.h"
#include "desktop/tours/camp_war/steps.h"

namespace desktop {
namespace {

constexpr int kFarCity = 2;
constexpr int kAlderFord = 10;  // two roads from the Lions' capital
constexpr int kOldTolvarne = 13;

const Target kMap = Window(kFuncCampWar);
const Target kLineUp = Window(kFuncLineUp);

// Camps are numbers: 1 is the Lions, 3 the Eagles, and a player without a camp has 0.
uint8_t CampOf(int cityId) {
    return CampWarSystem()->GetCityData(cityId)->camp;
}

// A button that is not on the screen counts as unlit too, because the cast of null gives null.
// Whoever wants to see a grey button must check that it exists as well.
bool IsLit(const Target& button) {
    const auto* widget = dynamic_cast<const engine::Widget*>(button.Find());
    return widget && widget->IsEnabled();
}

void ClosePanel(Tour& tour) {
    tour.Tap(kMap.Picture("button_23.png"));
}

// Needs an open line-up. The heads are searched for in its list alone, and the wait at the end
// keeps the next tap from landing on a line-up that is still closing.
void Send(Tour& tour, std::initializer_list<const char*> heads) {
    for (const char* head : heads) tour.Tap(kLineUp.Kind<CGridList>().Picture(head));
    tour.Tap("CAMP_WAR_SEND");
    tour.ExpectNo(kLineUp);
}

}  // namespace

// The map tags its cities with 1000 plus their id, so Alder Ford with id 10 has the tag 1010.
Target OnMap(int cityId) {
    constexpr int kFirstCity = 1000;
    return kMap.Tag(kFirstCity + cityId);
}

void ConquerACity(Tour& tour) {
    constexpr int kSend = 169;
    constexpr uint32_t kTask = 1011;  // two clashes in the camp war
    tour.Tap(OnMap(kFarCity));
    // The button must be there and be grey. Without the first half the test would already pass
    // before the city's panel has opened.
    tour.Expect("no way leads there", [&] { return kMap.Tag(kSend).Find() && !IsLit(kMap.Tag(kSend)); });
    tour.Picture("far-city");
    ClosePanel(tour);

    tour.Tap(OnMap(kAlderFord));
    tour.Picture("city");
    tour.Tap("CAMP_WAR_TIP_27");
    Send(tour, {"head101.png", "head102.png", "head103.png", "head104.png", "head105.png"});
    tour.Expect(kMap.Text("CAMP_WAR_TIP_33"));
    tour.Picture("team-sent");
    // Opens the line-up a second time just to see the five heroes marked as away, and closes it
    // without sending anybody.
    tour.Tap("CAMP_WAR_TIP_27");
    tour.Expect(kLineUp.Text("UI_LINEUP_CAMP_A"));
    tour.Picture("heroes-away");
    tour.Tap(kLineUp.Picture("button_18.png"));

    // The button to watch lights up only when the team has arrived and a clash is going on.
    tour.Expect("there is fighting", [&] { return IsLit(kMap.Text("CAMP_WAR_TIP_17")); });
    tour.Tap("CAMP_WAR_TIP_17");
    tour.Wait(2500ms);
    tour.Glimpse("clash");
    tour.Expect(
        "the city has fallen", [] { return CampOf(kAlderFord) == 1; }, 120s);
    // The message lies over the city's panel, so it is confirmed first and the panel closed after
    // it.
    tour.Expect("CAMP_WAR_FALLEN_MERIT");
    tour.Picture("conquest");
    tour.Tap("BUTTON_OK");
    ClosePanel(tour);
    tour.Expect("he has earned merit", [&] { return tour.User().campWar.feats > 0; });
    tour.Expect("the day's task is done", [&] { return TaskSystem_Shared()->CanFinishTask(kTask, tour.User()); });
    tour.Picture("map-after-conquest");
}

// Sends three heroes into a fight that hurts them, then cures them one by one and finally all at
// once.
void CureTheWounded(Tour& tour) {
    const auto countWounded = [] {
        std::vector<CampWarUserData::Hero> wounded;
        CampWarSystem()->GetRecord().GetNeedCureHero(wounded);
        return wounded.size();
    };
    // The conquest may have left wounded behind, so the count is relative: with 2 before, 5 are
    // expected afterwards.
    const size_t before = countWounded();
    tour.Tap(OnMap(kOldTolvarne));
    tour.Tap("CAMP_WAR_TIP_27");
    // Three heroes who were not among the five of the conquest, so none of them is still away or
    // already hurt from it.
    Send(tour, {"head106.png", "head107.png", "head108.png"});
    ClosePanel(tour);
    tour.Expect(
        "all three are hurt", [&] { return countWounded() == before + 3; }, 60s);
    tour.Picture("map-with-wounded");

    // The item's id comes from the settings, so the tour follows them when they change.
    tour.Give(localserver::Gift::kItem, 5, static_cast<uint32_t>(CampWarSystem()->GetSettings().cureItem));
    tour.Tap(kMap.Picture("camp_cure.png"));
    tour.Picture("wounded");
    for (const char* payment : {"CAMP_WAR_TIP_47", "CAMP_WAR_TIP_48"}) {
        // Taken before the tap, as the target of the wait: with 3 wounded the first round waits
        // for 2 and the second for 1.
        const size_t left = countWounded() - 1;
        tour.Tap(kMap.Kind<CGridList>().Text("CAMP_WAR_TIP_49").Nth(0));
        tour.Tap(payment);
        tour.Expect("he is well", [&] { return countWounded() == left; });
        tour.Glimpse("cured");
        tour.Wait(1500ms);
    }
    // At least three were wounded and two have been cured, so somebody is left for the button that
    // chooses everyone.
    tour.Tap("CAMP_WAR_TIP_45");
    tour.Picture("all-chosen");
    tour.Tap("CAMP_WAR_TIP_133");
    // This hint takes the place of the list and shows that nobody is left to cure.
    tour.Expect("CAMP_NO_CURE_TIP");
    tour.Picture("all-well");
    ClosePanel(tour);
}

void CallTeamsHome(Tour& tour) {
    const auto countTeams = [] { return CampWarSystem()->GetRecord().teams.size(); };
    tour.Tap(OnMap(kApplegarth));
    // Each hero is sent alone, which makes two teams in the same city: one to be called back
    // singly, the other by the button for all.
    for (const char* head : {"head106.png", "head107.png"}) {
        tour.Tap("CAMP_WAR_TIP_28");
        Send(tour, {head});
    }
    ClosePanel(tour);
    tour.Tap(kMap.Picture("camp_defence.png"));
    tour.Picture("garrisons");
    // The second entry of the list leads to its city, where the panel shows the teams that stand
    // there.
    tour.Tap(kMap.Kind<CGridList>().Text("CAMP_WAR_TIP_57").Nth(1));
    tour.Expect("CAMP_WAR_TIP_28");
    // Read after both teams have been sent and before one is recalled, so that exactly one less is
    // expected.
    const size_t teams = countTeams();
    tour.Tap(kMap.Kind<CGridList>().Text("CAMP_WAR_TIP_33").Nth(0));
    tour.Expect("one team is home", [&] { return countTeams() == teams - 1; });
    tour.Picture("one-called-home");
    // The city's panel has replaced the list of garrisons, which must be opened anew for the
    // recall of everybody.
    ClosePanel(tour);
    tour.Tap(kMap.Picture("camp_defence.png"));
    tour.Tap("CAMP_WAR_TIP_56");
    tour.Expect("all are home", [&] { return countTeams() == 0; });
    tour.Picture("no-garrisons");
    ClosePanel(tour);
}

// A fight continues while its player is away, and the next day brings the share for it.
void ComeBackTheNextDay(Tour& tour) {
    tour.Tap(OnMap(kOldTolvarne));
    tour.Tap("CAMP_WAR_TIP_27");
    Send(tour, {"head106.png"});
    // Quits right after sending, so the march and the fight run on without the player.
    tour.Quit();
    tour.Skip(24h);
    tour.ComeBack();
    tour.Tap("BUTTON_CANCEL");  // the offer after such a long absence
    tour.TapBuilding(kFuncCampWar);
    // No team may be left in his record: the fight was decided and the hero returned while he was
    // away.
    tour.Expect("his hero has come home", [] { return CampWarSystem()->GetRecord().teams.empty(); });

    const Target capital = kMap.Picture("camp_capital.png");
    tour.Tap(capital);
    tour.Picture("capital");
    tour.Tap("CAMP_WAR_TIP_70");
    tour.Picture("tomorrows-share");
    tour.Tap("BUTTON_OK");
    tour.Tap("CAMP_WAR_TIP_15");
    tour.Tap("BUTTON_OK");
    // The button to collect disappears with the payment, so the same share can't be taken twice.
    tour.ExpectNo("CAMP_WAR_TIP_15");
    tour.Picture("collected");
    tour.ExpectSameOnServers();
    tour.Tap("CAMP_WAR_TIP_9");
    tour.Picture("revenue");
    tour.Tap(kMap.Kind<CGridList>().Text("CAMP_WAR_TIP_57").Nth(1));
    tour.Expect("CAMP_WAR_TIP_28");
    tour.Picture("city-from-revenue");
    ClosePanel(tour);
}

// Ends with the choice of a camp on the screen, which is where JoinAnotherCamp begins.
void ChangeSides(Tour& tour) {
    tour.Tap(kMap.Picture("camp_capital.png"));
    tour.Tap(kMap.Picture("button_rules.png"));
    tour.Picture("treason-rules");
    tour.Tap(Screen().At({0.5f, 0.05f}));
    tour.Tap("CAMP_WAR_TIP_73");
    tour.Picture("treason");
    tour.Tap("BUTTON_OK");
    // The camp becomes 0 once the servers have accepted the treason.
    tour.Expect("he has no camp", [&] { return tour.User().campWar.camp == 0; });
    tour.Picture("choice-anew");
}

}  // namespace desktop
