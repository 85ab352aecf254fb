/*
 * Logs in to the server whose new roles start grown up, as veteran.ini describes them, and checks
 * what the player finds: level, hero, equipment, and a city without boxes in the way.
 */
#include "client/ui/kit/level_up.h"
#include "common/model/creature/npc.h"
#include "common/model/item/equipment.h"
#include "common/systems/hero/hero_container.h"
#include "common/systems/lottery/draws.h"
#include "localserver/areas.h"
#include "tests/client/online_test.h"

namespace {

using VeteranTest = OnlineTest;

TEST_F(VeteranTest, HeEntersTheCityGrownAndUndisturbed) {
    ASSERT_TRUE(ChooseServer(localserver::kVeteransServer) && BeginLogin() && AwaitGame());
    Wait(3);
    KeepPicture("veteran");

    ASSERT_TRUE(Hud());
    EXPECT_TRUE(Boxes().empty() && ShownNodes<CGameUserLevelUp>().empty());
    EXPECT_EQ(GetUser()->GetLevel(), 60);
    EXPECT_EQ(CheckVipLottery(*GetUser()), kVipLotteryAllowed);
    EXPECT_EQ(GetUser()->data.money, Player().money);
    const CGameNpc* hero = GetUser()->GetHeroes().GetHero(0);
    ASSERT_TRUE(hero);
    EXPECT_EQ(hero->GetLevel(), 60);
    EXPECT_TRUE(hero->Equipment().CheckAllEquip());
}

TEST_F(VeteranTest, AMistakeInTheFileMakesNoRoleUntilItIsMended) {
    // A level of 600 is refused. The same call succeeds with 30, so the file is read anew for each
    // role, and the failed attempt leaves nothing behind that blocks the name.
    serverFolder.Write("veteran.ini", "[role]\nlevel = 600\n");
    EXPECT_FALSE(servers.AddRole(kAccount, localserver::kVeteransServer, kRole));
    serverFolder.Write("veteran.ini", "[role]\nlevel = 30\n");
    EXPECT_TRUE(servers.AddRole(kAccount, localserver::kVeteransServer, kRole));
}

}  // namespace
