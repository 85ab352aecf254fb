// A new player's first hour.

#include "client/scene/battle/screen/big_skill.h"
#include "client/scene/battle/screen/current_fight.h"
#include "client/ui/story/help_hero.h"
#include "common/data/npc_table.h"
#include "desktop/touring/tour.h"

namespace desktop {
namespace {

// The picture of a hero who can cast his big skill now, or empty.
std::string ReadyHead() {
    std::string head;
    ForEachFighter([&head](CGameNpc& npc, CDisplayNpc&) {
        if (IsOwn(npc) && IsBigSkillReady(npc)) head = npc.GetNpcInfo()->head;
    });
    return head;
}

void SeeTheFirstFight(Tour& tour) {
    const Target speaker = Screen().Kind<CHelpHero>();
    tour.Expect(speaker);
    tour.Picture("welcome");
    tour.Tap(speaker);
    tour.Picture("promise");
    tour.Tap(speaker);
    tour.Expect(
        "a hero is ready, and the player is told", [&] { return speaker.Find() && !ReadyHead().empty(); }, 20s);
    tour.Glimpse("ready-to-cast");
    tour.Tap(Screen().Picture(ReadyHead()));
    tour.ExpectNo(speaker);
    tour.Expect(speaker, 40s);
    tour.Picture("victory");
    tour.Tap(speaker);
    tour.Picture("farewell");
    tour.Tap(speaker);
    tour.Expect("he is in the city", [] { return !FightMap(); });
    tour.Picture("how-to-fight");
}

void Play(Tour& tour) {
    tour.Servers().GuideNewcomers(true);
    tour.BeginWithRole("King's Meadow");
    SeeTheFirstFight(tour);
}

const RegisterTour registration("guide", Play);

}  // namespace
}  // namespace desktop
