#include "client/systems/pond_client.h"
#include "common/model/user/user_events.h"
#include "common/systems/pond/user_pond.h"
#include "common/world/events.h"
#include "engine/scrolling/scroll_view.h"
#include "localserver/areas.h"
#include "tests/client/ui/hub_test.h"

using namespace engine;

namespace {

class PondTest : public OnlineTest {
protected:
    void SetUp() override {
        ASSERT_NO_FATAL_FAILURE(OnlineTest::SetUp());
        ASSERT_TRUE(ChooseServer(localserver::kVeteransServer) && BeginLogin() && AwaitGame());
        ASSERT_TRUE(OpenWindow(kFuncPond));
        Pass(100);
    }
    static int Opened() { return GetUser()->GetPond().dayCount; }
    static size_t Listed() { return FindWindow(kFuncPond)->Find<ScrollView>(51)->ChildCount() / 2; }
    // At once, and whether that has opened a shell.
    bool TapOpen() {
        const int before = Opened();
        const Node& button = *FindWindow(kFuncPond)->Find(26);
        host.Tap(button.ToWorld(button.Middle()));
        return Await([frames = 12, before]() mutable { return Opened() > before || --frames < 0; }) &&
               Opened() > before;
    }
};

TEST_F(PondTest, TheNextShellWaitsUntilTheFindHasLanded) {
    EXPECT_TRUE(TapOpen());
    EXPECT_FALSE(TapOpen());
    EXPECT_EQ(Listed(), 0u);
    Pass(1000);
    EXPECT_EQ(Listed(), 1u);
    EXPECT_TRUE(TapOpen());
    Pass(1000);

    // An item that this client does not know cannot fly.
    const auto system = static_cast<int16_t>(CGsPontCltSystem()->GetIndex());
    ASSERT_TRUE(servers.Send(kRole, Bytes(kGameSystemMessage, system, s2c_pond::kShellOpened, SOpenedShell{2, 1, 1})));
    ASSERT_TRUE(Await([] { return Opened() == 3; }));
    EXPECT_TRUE(TapOpen());
    Pass(1000);

    GetUser()->GetPond().EverydayReset();
    Broadcast(EV_UserCrossDay, GetUser(), kDailyCountersReset);
    EXPECT_EQ(Listed(), 0u);
}

TEST_F(PondTest, WhoHasUsedTheLastResetDoesNotBuyOneByTappingOn) {
    const auto tapReset = [this] {
        const Node& button = *FindWindow(kFuncPond)->Find(20);
        host.Tap(button.ToWorld(button.Middle()));
        return TakeSent(c2s_pond::kBuyReset);
    };
    Pass(600);
    GetUser()->GetPond().resets = UINT8_MAX;
    FindWindow(kFuncPond)->OpenUI();
    EXPECT_EQ(tapReset(), 0);
    Pass(600);
    EXPECT_EQ(tapReset(), 1);
}

}  // namespace
