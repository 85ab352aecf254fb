// The arena in which players steer one hero each: alone, with a team of the family, and as the guest of another.

#include "client/core/client_events.h"
#include "client/scene/battle/map_client.h"
#include "client/scene/battle/pvp/skill_button.h"
#include "client/ui/kit/hero_head.h"
#include "common/model/creature/npc.h"
#include "common/model/map/map.h"
#include "common/model/user/user.h"
#include "common/systems/hero/hero_container.h"
#include "common/systems/orvik/fight_room.h"
#include "desktop/touring/tour.h"
#include "desktop/tours/arenas/steps.h"
#include "desktop/tours/family/steps.h"

namespace desktop {
namespace {

// These targets are made before any window exists; they describe where to look, and the search
// happens when they are used.
const Target kHall = Window(kFuncOrvik);
const Target kRoom = Window(kFuncOrvikWait);

const Target kLeave = Screen().Text("END_BUTTON_LEAVE");

// A current map is the sign that the fight has begun. The further second lets the scene settle
// before anything is touched.
void ExpectFight(Tour& tour) {
    tour.Expect("the fight has begun", [] { return MapSystem()->GetCurMap() != nullptr; });
    tour.Wait(1s);
}

// Holds the steering control, pulls it 60 to the right for half a second and lets go. Hold and
// Lift belong together: without the Lift the finger would still be down at the next step.
void Walk(Tour& tour) {
    tour.Hold(Screen().Picture("decorate_21.png"));
    tour.Move({60, 0});
    tour.Wait(500ms);
    tour.Lift();
}

// Attacks anybody nearby, and casts every skill that is ready, until the fight is over.
void FightOn(Tour& tour) {
    const Target attack = Screen().Picture("decorate_23.png");
    // The fight is over for this loop when a winner is known or when the attack button has gone,
    // whichever is seen first. The room is read without a check, so a fight must have begun before
    // FightOn is called.
    const auto goesOn = [&] { return tour.User().orvik.fightRoom->winner == kNoWinner && attack.Find(); };
    while (goesOn()) {
        tour.Hold(attack);
        tour.Wait(1s);
        tour.Lift();
        const Target skills = Screen().Kind<CGamePvPSkill>();
        // Asks again before each of the four skills, because the fight can end between two taps
        // and take the buttons with it.
        for (size_t i = 0; i < 4 && goesOn(); ++i) tour.Tap(skills.Nth(i));
    }
    // The winner may be known before the result is shown, so the way out is awaited separately.
    tour.Expect(kLeave, 30s);
}

// The hall shows at once; how many fights are left comes with the servers' answer.
void GoBackToHall(Tour& tour) {
    tour.Tap(kLeave);
    tour.Expect(kHall);
    tour.Wait(1s);
}

// Expects the room to be open and returns to it. It does not wait for the friend to arrive;
// callers who need him there look for him in the room themselves.
void Invite(Tour& tour, const char* friendsName) {
    const Target list = Window(kFuncOrvikInvite);
    tour.Tap(kRoom.Text("UI_ORVIK_WAIT_ROLE_INVITE"));
    tour.Picture("family");
    tour.Tap(list.Text(friendsName));
    tour.Tap("BUTTON_OK");
    tour.Tap(list.Picture("button_23.png"));
}

}  // namespace

void FightAlone(Tour& tour) {
    tour.TapBuilding(kFuncOrvik);
    tour.Expect(kHall.Text("UI_ORVIK_ONE"));
    tour.Picture("hall");
    tour.Tap("UI_ORVIK_BUTTON_HELP");
    tour.Picture("guide");
    tour.Tap(Screen().Picture("button_23.png"));
    tour.Tap("UI_ORVIK_BUTTON_INFO");
    tour.Picture("rules");
    tour.Tap("UI_ORVIK_TITLE");
    tour.Tap("UI_ORVIK_BUTTON_TOP");
    tour.Picture("ranking");
    tour.Tap(Window(kFuncOrvikTop).Picture("button_23.png"));

    tour.Tap("UI_ORVIK_ONE");
    tour.Picture("room-of-one");
    tour.Tap("UI_ORVIK_WAIT_ROLE_SELF");
    tour.Picture("choice");
    tour.Tap(Window(kFuncOrvikHeroes).Kind<CStarLvHead>().Nth(0));
    // Slot 0 stands for the hero he has at the start, so any other value shows that the choice has
    // been taken over.
    tour.Expect("another hero comes", [&] { return tour.User().orvik.heroSlot != 0; });
    tour.Tap("UI_ORVIK_START");
    tour.Expect("UI_ORVIK_STOP");
    tour.Glimpse("search");
    // The first search is called off on purpose, to try the button that stops it; the second one
    // leads to the fight.
    tour.Tap("UI_ORVIK_STOP");
    tour.Tap("UI_ORVIK_START");
    ExpectFight(tour);
    Walk(tour);
    tour.Glimpse("fight");
    FightOn(tour);
    tour.Expect("END_POINTS");
    tour.Picture("result");
    tour.Tap(kLeave);
    tour.Expect(kHall);
    tour.Picture("hall-after-a-win");
    tour.Tap(kHall.Picture("button_18.png"));
}

// Joining the family comes first, since the friends to invite are picked from its list. The player
// leads a team in the first fight and is a guest in the second.
void FightInATeam(Tour& tour) {
    JoinHearth(tour);
    tour.TapBuilding(kFuncOrvik);
    tour.Tap("UI_ORVIK_THREE");
    tour.Picture("room-of-three");
    Invite(tour, "Goldenmane");
    tour.Picture("invited");
    Invite(tour, "Copperpot");
    tour.Expect(kRoom.Text("Copperpot"));
    tour.Picture("team");
    // The first of the two buttons belongs to Goldenmane, who was invited first. He is sent away
    // and asked again, so that the team is complete for the search.
    tour.Tap(kRoom.Text("UI_ORVIK_WAIT_ROLE_KICK").Nth(0));
    tour.Picture("kick");
    tour.Tap("BUTTON_OK");
    tour.ExpectNo(kRoom.Text("Goldenmane"));
    Invite(tour, "Goldenmane");
    // Index 1 is the second such picture in the room, so the search starts only when it is there
    // twice.
    tour.Expect(kRoom.Picture("decorate_108.png").Nth(1));
    tour.Tap("UI_ORVIK_START");
    tour.Picture("search-as-a-team");
    ExpectFight(tour);
    tour.Glimpse("team-fight");
    FightOn(tour);
    tour.Tap(kLeave);

    // One of them returns the favour.
    tour.Expect(Screen().Text("ORVIKE_INVITE_INFO"));
    tour.Picture("invitation");
    tour.Tap("BUTTON_OK");
    tour.Picture("as-a-guest");
    // A guest reports that he is ready; the search is started by the one who has invited him.
    tour.Tap("UI_ORVIK_READY");
    ExpectFight(tour);
    // The player neither walks nor attacks here and just waits for the end, which is meant to be a
    // defeat.
    tour.Expect(kLeave, 120s);
    tour.Picture("defeat");
    GoBackToHall(tour);
}

void BuyAFight(Tour& tour) {
    // Every round has to use up a free fight, or the loop would not end. The count is fresh at
    // this test because GoBackToHall has waited for the servers' answer. With an old count of 1
    // the loop would go round once more and meet the offer to buy instead of the room.
    while (tour.User().orvik.freeFights > 0) {
        tour.Tap("UI_ORVIK_ONE");
        tour.Tap("UI_ORVIK_START");
        ExpectFight(tour);
        Walk(tour);
        FightOn(tour);
        GoBackToHall(tour);
    }
    // With no free fight left the same button offers to sell one, and the confirmation below buys
    // it.
    tour.Tap("UI_ORVIK_ONE");
    tour.Picture("no-fight-left");
    tour.Tap("BUTTON_OK");
    tour.Expect("he has another fight", [&] { return tour.User().orvik.boughtFights == 1; });
    tour.Tap("UI_ORVIK_ONE");
    // Opening the room is enough to show that the bought fight counts; it is left again without a
    // search.
    tour.Expect(kRoom);
    tour.Tap(kRoom.Picture("button_18.png"));
    tour.Tap("UI_ORVIK_BUTTON_TOP");
    tour.Picture("climbing");
    tour.Tap(Window(kFuncOrvikTop).Picture("button_23.png"));
    tour.Tap(kHall.Picture("button_18.png"));
    tour.ExpectNo(kHall);
    tour.ExpectSameOnServers();

    // Noted before the servers restart. Finding the same score afterwards shows that it was stored
    // and not merely held in memory.
    const uint32_t score = tour.User().orvik.score;
    tour.Quit();
    tour.RestartServers();
    tour.ComeBack();
    tour.TapBuilding(kFuncOrvik);
    tour.Expect("his score is kept", [&] { return tour.User().orvik.score == score; });
    // The ranks are paid when the day has changed, and the reward comes by mail.
    tour.Skip(24h);
    tour.Tap(kHall.Picture("button_18.png"));
    tour.TapMenu(kFuncMail);
    tour.Tap(Window(kFuncMail).Text("TOLD_MAIL_ARENA"));
    tour.Picture("reward");
    tour.Tap("MAIL_TAKE");
    tour.ExpectNo(Window(kFuncMailDetail));
    tour.Picture("reward-taken");
    tour.Tap("BUTTON_OK");
    tour.Tap(Window(kFuncMail).Picture("button_23.png"));
}

// Wherever the connection is lost, the player is back in the city with the right heroes.
void LoseTheConnection(Tour& tour) {
    // Counted before anything is interrupted. Since a fight here is fought with a single hero, the
    // number tells later whether he has his own heroes back.
    const int heroes = tour.User().GetHeroes().GetHeroCount();
    // Only the number is compared, not which heroes they are; he must also have left the fight's
    // map.
    const auto isWhole = [&] { return !MapSystem()->GetCurMap() && tour.User().GetHeroes().GetHeroCount() == heroes; };
    tour.TapBuilding(kFuncOrvik);
    tour.Tap("UI_ORVIK_ONE");
    tour.Tap("UI_ORVIK_START");
    // The connection is lost twice: here during the search, and further down in the middle of a
    // fight. After the first loss the room is gone, but the hall is open for the second attempt.
    tour.DropConnection();
    tour.ExpectReconnect();
    tour.ExpectNo(kRoom);
    tour.Expect(kHall);

    tour.Tap("UI_ORVIK_ONE");
    tour.Tap("UI_ORVIK_START");
    ExpectFight(tour);
    tour.DropConnection();
    tour.ExpectReconnect();
    tour.Expect("he is back with all his heroes", isWhole);
    // Losing a fight this way brings a message, which has to be closed before the hall can be
    // used.
    tour.Expect("BATTLE_LINK_LOST");
    tour.Picture("after-a-lost-connection");
    tour.Tap("BUTTON_OK");
    tour.Expect(kHall);
    tour.Tap(kHall.Picture("button_18.png"));
    tour.ExpectSameOnServers();
}

}  // namespace desktop
