// The player's climb, against the local servers.

#include "client/systems/tower_client.h"

#include "client/systems/map_client.h"
#include "common/model/creature/npc.h"
#include "localserver/areas.h"
#include "tests/client/online_test.h"

namespace {

class TowerOnlineTest : public OnlineTest {
protected:
    void SetUp() override {
        ASSERT_NO_FATAL_FAILURE(OnlineTest::SetUp());
        ASSERT_TRUE(ChooseServer(localserver::kVeteransServer) && BeginLogin() && AwaitGame());
        BabelSystem()->Send_SaveInfo({{0, 1, kNoHero, kNoHero, kNoHero}, {}});
        ASSERT_TRUE(Await([] { return MapSystem()->GetCurMap() != nullptr; }));
    }

    static CBabelHeroInfo& Climb() { return GetUser()->GetBabel(); }
    static void Win() {
        for (const COwnedNpc& enemy : Climb().enemies) {
            if (!enemy.Get()->IsDead()) enemy.Get()->Die(nullptr, 0);
        }
        BabelSystem()->Send_Result(*MapSystem()->GetCurMap());
    }
    bool TakeChest() {
        BabelSystem()->Send_GetReward();
        return Settle() && Climb().floor == 2;
    }
};

TEST_F(TowerOnlineTest, AFightGoesOnOverALostConnection) {
    const CGameNpc* enemy = Climb().enemies[0].Get();
    ASSERT_TRUE(DropConnection() && AwaitReconnect());
    EXPECT_EQ(Climb().enemies[0].Get(), enemy);
    Win();
    MapSystem()->Leave();
    ASSERT_TRUE(Settle());
    EXPECT_TRUE(TakeChest());
    EXPECT_TRUE(TakeChest());  // and gets nothing more
}

TEST_F(TowerOnlineTest, AReportThatWasLostIsToldAgain) {
    Win();
    ASSERT_TRUE(DropConnection() && AwaitReconnect());
    MapSystem()->Leave();
    EXPECT_TRUE(GetUser()->tower.floorDone);
    EXPECT_TRUE(TakeChest());
}

}  // namespace
