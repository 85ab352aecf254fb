// The fight that a new player sees first, against the local servers.

#include "client/scene/battle/screen/current_fight.h"
#include "common/model/user/user.h"
#include "engine/services/signals.h"
#include "tests/client/online_test.h"

namespace {

class FirstFightTest : public OnlineTest {
protected:
    bool EnterAnew() {
        ExitApp();
        return EnterGame();
    }
};

TEST_F(FirstFightTest, ItComesUntilItHasBeenSeenOrSkipped) {
    servers.GuideNewcomers(true);
    ASSERT_TRUE(EnterGame());
    ASSERT_TRUE(FightMap());
    Pass(3000);
    EXPECT_TRUE(Shows("guidetalk_1"));
    EXPECT_TRUE(App()->Clocks().IsBattlePaused());

    ASSERT_TRUE(EnterAnew());  // the player has quit in the middle of it
    ASSERT_TRUE(FightMap());
    Pass(3000);
    const engine::Node* skip = FindShownText(*engine::RunningScene(), LanStringFind("BORN_FIGHT_JUMP"));
    ASSERT_TRUE(skip);
    const engine::Vec2 place = skip->ToWorld(skip->Middle());
    host.Tap(place);
    host.Tap(place);
    ASSERT_TRUE(Await([] { return !FightMap() && Hud(); }));
    engine::RaiseSignal(kVideoFinished);  // a late one
    Settle();
    EXPECT_FALSE(App()->Clocks().IsBattlePaused());

    ASSERT_TRUE(EnterAnew());
    EXPECT_FALSE(FightMap());
    EXPECT_TRUE(Hud());
}

}  // namespace
