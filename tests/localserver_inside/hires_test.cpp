// A hired hero takes part in the next fight of the right kind, and in no other.

#include "localserver/game/hires.h"

#include "common/model/map/map.h"
#include "common/protocol/battle.h"
#include "tests/localserver_inside/probe.h"

namespace localserver {
namespace {

class HiredFighterTest : public ProbeTest {};

TEST_F(HiredFighterTest, AStagesFightTakesTheOneWhoWaitsForIt) {
    Enter();
    Player& annika = Probe::Annika();
    Hires& hires = annika.realm.features.Get<Hires>();
    HiredHero hero;
    hero.memberId = 7;
    hero.heroId = 101;
    hires.Give(annika.roleId, hero);
    const auto waits = [&] { return hires.Renew(annika.roleId, hero.memberId, hero.heroId, hero.lineUpKind); };
    Ask(c2s_battle::kEnter, int32_t{1}, int32_t{kMapElite});  // it doesn't begin
    clock.Pass(60'000);
    Ask(c2s_battle::kEnter, int32_t{1}, int32_t{kMapGeneral});  // it begins without the hero
    EXPECT_TRUE(waits());
    Ask(c2s_battle::kEnter, int32_t{1}, int32_t{kMapGeneral});
    EXPECT_FALSE(waits());
}

}  // namespace
}  // namespace localserver
