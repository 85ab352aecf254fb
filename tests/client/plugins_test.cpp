/*
 * Drives the account login from the first request to logout, restart and the report of the
 * player's role. SdkLoginTest plays the list server itself: after Login() the client sends a
 * request that ends in a seed, and an answer confirms the login if it is whole and repeats that
 * seed. So NextRequest() has to run before an answer can be built, and StateAfter() then sends it
 * and waits for the verdict. Time is moved by hand to get past the pauses between attempts.
 */
#include <optional>

#include "client/boot/plugins_android.h"
#include "client/core/server_areas.h"
#include "common/model/user/user.h"
#include "common/world/world.h"
#include "tests/client/client_test.h"
#include "tests/client/loopback_peer.h"

namespace {

using platform::Channel;

using PluginsTest = ClientTest;

// The app must outlive the call to Logout(), as its caller may still be using it, and end with the
// next frame. The second start shows that the old logout does not end the new app too.
TEST_F(PluginsTest, ALogoutEndsTheClientOnceAndNotUnderItsCaller) {
    ASSERT_TRUE(StartApp());
    EXPECT_TRUE(PluginsMgr()->IsSelfAccountLogin());
    PluginsMgr()->Logout();
    PluginsMgr()->ChangeFont();
    EXPECT_NE(App(), nullptr);
    Frame();
    EXPECT_EQ(App(), nullptr);

    ASSERT_TRUE(StartApp());
    Pass(100);
    EXPECT_NE(App(), nullptr);
}

// Bytes are escaped one by one, so the two bytes C3 A9 of a single letter become %C3%A9. The tab
// comes out as %20, like the space.
TEST(UrlEncodeTest, KeepsOnlyPlainLetters) {
    EXPECT_EQ(URLEncode("x_y.z-1 A\t#\xC3\xA9"), "x_y.z-1%20A%20%23%C3%A9");
}

class SdkLoginTest : public ClientTest {
protected:
    void SetUp() override {
        UseSdk(true);
        Channel().user = {"app", "sdk", "ada", "secret"};
        ASSERT_TRUE(StartApp());
        // The port is known once the peer listens. Whoever replaces the peer must set the port
        // again.
        SetListServerPort(listServer.emplace().Address().port);
        Frame();
        ASSERT_EQ(State(), kLoginSdkReady);
    }

    static ELoginState State() { return PluginsMgr()->GetLoginState(); }

    // Lets the pause between two attempts pass, and returns the seed of the request that follows.
    int32_t NextRequest() {
        // Without this an earlier request would end the wait at once and its old seed would be
        // returned.
        listServer->received.clear();
        clock.Pass(3000);
        if (!Await([this] { return !listServer->received.empty(); })) {
            ADD_FAILURE() << "no request";
            return 0;
        }
        const std::string& request = listServer->received[0];
        const std::string head = Bytes(uint8_t{47}, "sdk", "ada", "secret", "app");
        // The last four bytes are the seed, which the test cannot foresee, so they are cut off
        // before comparing.
        EXPECT_EQ(request.substr(0, request.size() - 4), head);
        qo_lib::QoPacket tail(&request[request.size() - 4], 4);
        tail.BeginRead();
        int32_t seed = 0;
        tail << seed;
        return seed;
    }
    ELoginState StateAfterCheck() {
        // A timeout is not reported here: the state is then still kLoginChecking, and the caller's
        // comparison fails.
        Await([] { return State() != kLoginChecking; });
        return State();
    }
    ELoginState StateAfter(const std::string& answer) {
        listServer->Send(answer);
        return StateAfterCheck();
    }
    static std::string Confirmation(int32_t seed) { return Bytes(uint8_t{12}, seed, uint8_t{0}, "acc", "token"); }

    std::optional<LoopbackPeer> listServer;
};

TEST_F(SdkLoginTest, OnlyAWholeAnswerToThisRequestConfirms) {
    PluginsMgr()->Login();
    EXPECT_EQ(StateAfter(Bytes(uint8_t{13}, NextRequest(), uint8_t{0}, "acc", "token")), kLoginCheckDue);
    EXPECT_EQ(StateAfter(Confirmation(NextRequest() ^ 1)), kLoginCheckDue);
    // 5 bytes hold the kind and the seed (1 + 4), 6 add the result, and 14 break off within the
    // two texts.
    for (const size_t length : {5, 6, 14}) {
        EXPECT_EQ(StateAfter(Confirmation(NextRequest()).substr(0, length)), kLoginCheckDue);
    }
    NextRequest();
    listServer->Drop();
    EXPECT_EQ(StateAfterCheck(), kLoginCheckDue);
    // Just short of the 3000 that NextRequest() passes, so no new attempt may have begun.
    Pass(2900);
    EXPECT_EQ(State(), kLoginCheckDue);
    EXPECT_FALSE(PluginsMgr()->IsLogind());

    EXPECT_EQ(StateAfter(Confirmation(NextRequest())), kLoginConfirmed);
    EXPECT_TRUE(PluginsMgr()->IsLogind());
    EXPECT_FALSE(PluginsMgr()->IsSelfAccountLogin());
    EXPECT_EQ(PluginsMgr()->GetUserId(), "acc");
    EXPECT_EQ(PluginsMgr()->GetSeed(), "token");
    EXPECT_TRUE(Await([this] { return !listServer->HasClient(); }));
}

TEST_F(SdkLoginTest, ARefusalAsksForANewLoginAndSilenceForANewCheck) {
    Channel().loginsToFail = 1;
    PluginsMgr()->Login();
    Frame();
    EXPECT_EQ(State(), kLoginFailed);

    testing::internal::CaptureStderr();
    PluginsMgr()->Login();
    NextRequest();
    // The first request stays unanswered. With the 3000 of NextRequest() 61 seconds go by, and the
    // client must ask again by itself.
    clock.Pass(58'000);
    EXPECT_EQ(StateAfter(Bytes(uint8_t{12}, NextRequest(), uint8_t{1})), kLoginFailed);
    const std::string log = testing::internal::GetCapturedStderr();
    EXPECT_EQ(log.find("secret"), std::string::npos);
    EXPECT_EQ(log.find("ada"), std::string::npos);
}

TEST_F(SdkLoginTest, TheThirtiethAttemptRestartsTheClientAndTheNextLoginBeginsAfresh) {
    PluginsMgr()->Login();
    // 29 attempts get a useless answer; the pause after them brings the thirtieth.
    for (int attempt = 1; attempt < 30; ++attempt) {
        NextRequest();
        ASSERT_EQ(StateAfter("?"), kLoginCheckDue);
    }
    clock.Pass(3000);
    ASSERT_TRUE(Await([] { return !App(); }));
    EXPECT_EQ(State(), kLoginSdkReady);

    ASSERT_TRUE(StartApp());
    SetListServerPort(listServer.emplace().Address().port);
    PluginsMgr()->Login();
    EXPECT_EQ(StateAfter(Confirmation(NextRequest())), kLoginConfirmed);
}

TEST_F(SdkLoginTest, ALogoutRestartsTheClientAlsoWhenTheNextLoginFollowsAtOnce) {
    PluginsMgr()->Login();
    ASSERT_EQ(StateAfter(Confirmation(NextRequest())), kLoginConfirmed);
    PluginsMgr()->Logout();
    PluginsMgr()->Login();
    Pass(100);
    EXPECT_EQ(App(), nullptr);
    EXPECT_FALSE(PluginsMgr()->IsLogind());
    EXPECT_EQ(PluginsMgr()->GetSeed(), "");
}

TEST_F(SdkLoginTest, TheChannelAsksWhetherToLeave) {
    using Answer = platform::ChannelStandIn::ExitAnswer;
    // The refusal comes first, because after a confirmed exit the engine has quit.
    for (const Answer answer : {Answer::kDeclined, Answer::kConfirmed}) {
        Channel().exitAnswer = answer;
        host.Strike(engine::Key::kBack);
        Frame();
        EXPECT_EQ(host.GetEngine().HasQuit(), answer == Answer::kConfirmed);
        EXPECT_EQ(Channel().destroyed, answer == Answer::kConfirmed);
    }
}

TEST_F(SdkLoginTest, TheChannelIsToldOfTheRole) {
    PluginsMgr()->SubmitLoginGameRole(kRoleEntered);  // there is no player yet
    CGameUser* user = World()->CreateUser();
    SetUser(user);
    // The largest 64-bit number: it would show up as -1 if the id were written as a signed one.
    user->account.dbId = 18446744073709551615u;
    user->name = "A\"da";
    user->data.level = 12;
    user->data.money = 340;
    ServerAreas().chosen.areaId = 2;
    ServerAreas().chosen.name = "Oak";

    PluginsMgr()->SubmitLoginGameRole(9);
    EXPECT_TRUE(Channel().data.empty());
    // The three texts joined: level "12", zone "2" and name "Oak".
    EXPECT_EQ(Channel().role.level + Channel().role.zoneId + Channel().role.zoneName, "122Oak");
    PluginsMgr()->SubmitLoginGameRole(kRoleLevelUp);
    EXPECT_EQ(Channel().data["levelup"],
              R"({"roleId":"18446744073709551615","roleName":"A\"da","roleLevel":12,"zoneId":2,)"
              R"("zoneName":"S2 Oak","balance":340,"vip":)" +
                  std::to_string(user->GetVipLevel()) +
                  R"(,"partyName":"无帮派","roleCTime":"21322222","roleLevelMTime":"54456556"})");
}

}  // namespace
