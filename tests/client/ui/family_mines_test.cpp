#include "client/ui/modes/mining/family_mines.h"

#include "client/systems/family_mines_client.h"
#include "client/systems/mining_client.h"
#include "common/protocol/mining.h"
#include "common/systems/family/family.h"
#include "localserver/areas.h"
#include "tests/client/ui/hub_test.h"

using namespace engine;
using qo_lib::QoPacket;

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

TEST_F(FamilyMinesTest, AnAnswerAboutNoMineOfTheFiveOpensNothing) {
    constexpr int kDefenders = 999;
    ASSERT_NO_FATAL_FAILURE(Enter());
    CGameBaseLayer* hall = OpenWindow(kFuncMining);
    ASSERT_TRUE(hall);
    ShowFamilyMines(*hall);
    Pass(300);
    KeepPicture("family-mines");
    for (const int32_t place : {-1, kFamilyMineCount}) {
        for (const int16_t id : {s2c_mining::kDefenceSet, s2c_mining::kDefenders}) {
            QoPacket answer(QoPacket::kMaxCapacity);
            WritePacket(answer, place, int16_t{0}, int16_t{0});
            answer.BeginRead();
            EXPECT_TRUE(MiningSystem()->ProcessCmd(id, answer));
            EXPECT_FALSE(hall->Find(kDefenders)) << place;
        }
    }
}

}  // namespace
