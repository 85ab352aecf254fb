#include "client/ui/hero/roster/hero_layer.h"

#include "client/ui/hero/roster/hero_list.h"
#include "common/model/creature/npc.h"
#include "common/systems/hero/hero_container.h"
#include "localserver/areas.h"
#include "tests/client/ui/hub_test.h"

namespace {

class RosterTest : public OnlineTest {
protected:
    bool EnterAsVeteran() {
        return ChooseServer(localserver::kVeteransServer) && BeginLogin() && AwaitGame() && OpenWindow(kFuncHeroes);
    }
};

TEST_F(RosterTest, ItLooksWellOnEveryScreen) {
    for (const engine::Size size : kDesignSizes) {
        if (size.width == 1136) UseChinese();
        if (size.width == 960) saveFontID(1);
        UseScreen(size);
        ASSERT_TRUE(EnterAsVeteran());
        Pass(500);
        KeepPicture("roster");
        FindWindow<CGameHeroLayer>(kFuncHeroes)->List().ScrollTo({0, -300});
        Pass(500);
        KeepPicture("roster-below");
        ExitApp();
    }
}

}  // namespace
