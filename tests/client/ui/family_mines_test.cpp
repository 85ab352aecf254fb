/*
 * Tests the family's mines in the mining window against local servers. A player logs in, gets a
 * family record made up by the test, and opens the mines. One test feeds answers straight to the
 * mining system; the other moves the clock close to the end of a war step and watches an open list
 * change.
 */
#include "client/ui/modes/mining/family_mines.h"

#include "client/systems/family_mines_client.h"
#include "client/systems/mining_client.h"
#include "common/protocol/mining.h"
#include "common/systems/family/family.h"
#include "common/systems/mining/war_phase.h"
#include "localserver/areas.h"
#include "tests/client/ui/hub_test.h"

using namespace engine;
using qo_lib::QoPacket;

namespace {

class FamilyMinesTest : public OnlineTest {
protected:
    // A fatal assertion leaves just this function, so callers wrap it in ASSERT_NO_FATAL_FAILURE
    // to stop as well.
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
    // These are the nearest numbers outside the valid range, which runs from 0 to kFamilyMineCount
    // - 1.
    for (const int32_t place : {-1, kFamilyMineCount}) {
        for (const MessageNumber& id : std::vector<MessageNumber>{s2c_mining::kDefenceSet, s2c_mining::kDefenders}) {
            QoPacket answer(QoPacket::kMaxCapacity);
            WritePacket(answer, place, int16_t{0}, int16_t{0});
            answer.BeginRead();
            // The message still counts as handled; it merely must not open the list.
            EXPECT_TRUE(MiningSystem()->ProcessCmd(id, answer));
            EXPECT_FALSE(hall->Find(kDefenders)) << place;
        }
    }
}

TEST_F(FamilyMinesTest, AnOpenListOfDefendersFollowsTheWar) {
    constexpr int kFirstMine = 300;
    constexpr int kAct = 264;
    constexpr int kTimeLeft = 395;
    constexpr int kMineTimeLeft = 268;
    ASSERT_NO_FATAL_FAILURE(Enter());
    const uint32_t untilClosed = GetWarStep(GetServerTime()).seconds;
    ExitApp();
    // Ten seconds of the war step are left when the servers start again. The factor is 64 bits
    // wide so that the milliseconds don't wrap.
    clock.Pass((untilClosed - 10) * uint64_t{1000});
    ASSERT_TRUE(RestartServers());
    ASSERT_NO_FATAL_FAILURE(Enter());
    TapText("BUTTON_CANCEL");                              // the player has been away
    ::App()->Clocks().SetServerTime(GetServerTime() - 1);  // a phone's clock is always a little late
    // Enter fills in the family record but not this id, which has to match the family looked up
    // among the mines below.
    GetUser()->family.id = 1001;
    CGameBaseLayer* hall = OpenWindow(kFuncMining);
    ASSERT_TRUE(hall && Settle());
    ShowFamilyMines(*hall);
    ASSERT_TRUE(Settle());
    const int held = FamilyMines()->GetMines().FindMineOf(1001);
    ASSERT_GE(held, 0);
    Tap(*hall->Find(kFirstMine + held)->Find(kAct));
    ASSERT_TRUE(Settle() && hall->Find(kTimeLeft));
    EXPECT_FALSE(hall->Find(kTimeLeft)->IsVisible());
    // Ten seconds were left and the app's clock runs one behind, so 15 are enough for the step to
    // change.
    EXPECT_TRUE(AwaitOverTime(15, [hall] { return hall->Find(kTimeLeft)->IsVisible(); }));
    Wait(5);
    // Five characters are compared, so the rest of the countdown may vary with the length of the
    // wait.
    const Node* mine = hall->Find(kFirstMine + held);
    EXPECT_EQ(mine->Find<Text>(kMineTimeLeft)->GetText().substr(0, 5), "00:09");  // to the fights
    EXPECT_NE(hall->Find<Text>(kTimeLeft)->GetText().find("9:"), std::string::npos);
}

}  // namespace
