/*
 * Checks the order and the timing of the channel's answers to login, logout and exit. The fixture
 * registers itself as the callback for all three kinds of answers and notes each one as a short
 * text in heard. Requests go out through Sdk, Channel() sets how they are answered, and Frame()
 * runs the engine and returns what was heard. After a failure or a logout the fixture logs in
 * again from inside the callback, so a further answer follows one frame later.
 */
#include <utility>

#include "engine/services/secrets.h"
#include "platform/sdk/channel_stand_in.h"
#include "tests/engine/engine_test.h"

using namespace platform;

namespace {

using Sdk = SFGameNativeInterface;
using Texts = std::vector<std::string>;

// Behaves as the game does: it logs in again after a failure and after a logout.
class ChannelTest : public EngineTest,
                    SFNativeOnlineInitCallback,
                    SFNativeOnlineLoginCallback,
                    SFNativeOnlineExitCallback {
protected:
    ChannelTest() {
        Sdk::setInitCallback(this);
        Sdk::setLoginCallback(this);
        Sdk::setExitCallback(this);
    }
    // The callbacks point to this object, so the channel is reset before it is gone.
    ~ChannelTest() override { ResetChannel(); }

    Texts Frame() {
        host.Frames();
        // Empties the list as well, so each call returns only what came since the one before.
        return std::exchange(heard, {});
    }

    Texts heard;

private:
    void onResponse(const std::string&, const std::string&) override { heard.push_back("ready"); }
    void onLoginSuccess(const SFNativeOnlineUser& user, const std::string&) override {
        heard.push_back(user.channelUserId + ":" + user.token);
    }
    void onLoginFailed(const std::string&, const std::string&) override { LogInAgain("failed"); }
    void onLogout(const std::string&) override { LogInAgain("out"); }
    void onSDKExit(bool confirmed) override { heard.push_back(confirmed ? "leave" : "stay"); }
    void onNoExiterProvide() override { heard.push_back("no question"); }

    // Notes the reason before it asks, so the reason stands ahead of whatever the new login
    // brings.
    void LogInAgain(const char* why) {
        heard.push_back(why);
        Sdk::login("login");
    }
};

TEST_F(ChannelTest, ARequestFromACallbackIsAnsweredInALaterFrame) {
    Channel().user.channelUserId = "ann";
    Channel().user.token = "t0ken";
    Channel().loginsToFail = 1;
    Sdk::login("login");
    EXPECT_TRUE(heard.empty());
    EXPECT_EQ(Frame(), (Texts{"ready", "failed"}));
    EXPECT_EQ(Frame(), Texts{"ann:t0ken"});
    Sdk::logout("logout");
    EXPECT_EQ(Frame(), Texts{"out"});
    EXPECT_EQ(Frame(), Texts{"ann:t0ken"});
    // The three are the test's own login, the one after the failure and the one after the logout.
    EXPECT_EQ(Channel().loginsAsked, 3);
}

TEST_F(ChannelTest, HeldAnswersKeepTheirOrder) {
    HoldChannelAnswers(true);
    Sdk::login("login");
    EXPECT_TRUE(Frame().empty());
    HoldChannelAnswers(false);
    // The answer to the start was held as well, so both it and the login arrive in one frame.
    EXPECT_EQ(Frame().size(), 2u);
}

TEST_F(ChannelTest, EachInstallationIsAPlayerOfItsOwn) {
    // Takes the "ready" out of the way, so that the first text of each login below is the player.
    Frame();
    const auto logIn = [this](const std::string& installation) {
        // The old secrets are closed before those of the other folder are opened. Clearing
        // Channel() drops the set user, so the identity has to come from the installation.
        engine::CloseSecrets();
        engine::OpenFiles(TOLVARNE_ASSETS, folder.Path(installation));
        engine::OpenSecrets(folder.Path(installation + "/private"));
        Channel() = {};
        Sdk::login("login");
        return Frame();
    };
    const Texts ann = logIn("ann");
    const Texts ben = logIn("ben");
    EXPECT_GT(ann[0].size(), 20u);
    EXPECT_NE(ann, ben);
    // Coming back to the first folder gives the same player, so the identity is kept there and not
    // made up at each login.
    EXPECT_EQ(logIn("ann"), ann);
}

TEST_F(ChannelTest, ExitIsAnsweredAsChosen) {
    using Answer = ChannelStandIn::ExitAnswer;
    Frame();
    for (const auto& [answer, expected] :
         {std::pair{Answer::kNoQuestion, "no question"}, {Answer::kDeclined, "stay"}, {Answer::kConfirmed, "leave"}}) {
        Channel().exitAnswer = answer;
        Sdk::exit();
        EXPECT_EQ(Frame(), Texts{expected});
    }
}

TEST_F(ChannelTest, NothingReachesAWithdrawnCallbackOrFollowsTheEnd) {
    Sdk::login("login");
    // The request is already under way here; only the answer to the start, which has another
    // callback, still arrives.
    Sdk::setLoginCallback(nullptr);
    EXPECT_EQ(Frame(), Texts{"ready"});
    Sdk::exit();
    Sdk::onDestroy();
    EXPECT_TRUE(Frame().empty());
    EXPECT_TRUE(Channel().destroyed);
}

TEST_F(ChannelTest, RoleDataCanBeReadBack) {
    Sdk::setData("levelup", "{}");
    Sdk::setRoleData("7", "Ann", "12", "3", "East");
    const ChannelStandIn::Role& role = Channel().role;
    EXPECT_EQ((Texts{role.id, role.name, role.level, role.zoneId, role.zoneName, Channel().data["levelup"]}),
              (Texts{"7", "Ann", "12", "3", "East", "{}"}));
}

}  // namespace
