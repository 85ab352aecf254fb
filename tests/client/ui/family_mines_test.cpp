#include "client/ui/modes/mining/family_mines.h"

#include "client/systems/family_mines_client.h"
#include "common/protocol/mining.h"
#include "common/systems/family/family.h"
#include "localserver/areas.h"
#include "tests/client/ui/hub_test.h"

using namespace engine;

namespace {

class FamilyMinesTest : public OnlineTest {
protected:
    void Enter() {
        ASSERT_TRUE(ChooseServer(localserver::kVeteransServer) && BeginLogin() && AwaitGame());
        CGameUser& user = *GetUser();
        const auto family = std::make_shared<FamilyInfo>();
        family->id = 1001;
        family->level = 3;
        user.family.record = family;
        family->AddMember(user);
    }
};

TEST_F(FamilyMinesTest, EachPhaseTellsWhatTheFamilyCanDo) {
    ASSERT_NO_FATAL_FAILURE(Enter());
    CGameBaseLayer* hall = OpenWindow(kFuncMining);
    ASSERT_TRUE(hall);
    ShowFamilyMines(*hall);
    Pass(300);
    KeepPicture("family-mines");
}

}  // namespace
