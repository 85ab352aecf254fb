/*
 * Runs whole logins of the client against local servers, from the choice of a server to the player
 * in the game. ChooseServer comes first, since the login goes to the server it has set; then a
 * login is begun and awaited, and boxes, mask and current stage are checked. Faults and
 * unreachable servers are set up before the step they disturb. The table of failures repeats one
 * such run for the steps of a login and demands that the next attempt succeeds.
 */
#include "tests/client/online_test.h"

namespace {

using localserver::Fault;
using localserver::Step;

class LoginTest : public OnlineTest {
protected:
    bool BeginFastLogin() {
        // Reads the chosen server, so ChooseServer must have succeeded before.
        const SAreaInfo& server = ServerAreas().chosen;
        return StartStage().DoConnectFast(server.host, server.port, server.serverId);
    }
    // True means that the request was sent and has ended, not that the account exists: a name
    // already taken also gives true. The outcome is in the box and in GetLastResult().
    bool Register(const std::string& account, const std::string& password, SRegistration::Purpose purpose) {
        return StartStage().DoRegister(ServerAreas().loginHost, ServerAreas().loginPort, account, password, purpose) &&
               Await([] { return !StartStage().IsLoggingIn(); });
    }
};

TEST_F(LoginTest, ANewAccountIsRegisteredAndLogsInWithWhatTheStageHasKept) {
    ASSERT_TRUE(ChooseServer(3));
    ASSERT_TRUE(Register(kAccount, "another", SRegistration::kCreate));
    EXPECT_TRUE(Shows("ELR_USER_NAME_EXIST"));
    EXPECT_EQ(StartStage().savedLogin.account, "");
    EXPECT_TRUE(TapText("BUTTON_OK"));

    ASSERT_TRUE(Register("newcomer", "hush hush", SRegistration::kCreate));
    EXPECT_EQ(StartStage().GetLastResult(), ELR_OK);
    // Gives a late box or mask the time to appear before their absence is checked.
    Settle();
    EXPECT_EQ(BoxText(), "");
    EXPECT_FALSE(IsMasked());

    ASSERT_TRUE(BeginFastLogin() && AwaitGame());
    EXPECT_EQ(App()->login.serverName, ServerAreas().Find(3)->name);
    EXPECT_EQ(StartStage().savedLogin.secret, "");
}

TEST_F(LoginTest, AQuickLoginGetsAPairThatLeadsToTheSameRoleAgain) {
    struct Guests : CPluginsMgr {
        bool IsSelfAccountLogin() const override { return false; }
    };
    SetPluginsMgr(std::make_unique<Guests>());
    ASSERT_TRUE(ChooseServer());
    // With a manager that denies self-account logins, the ordinary login must refuse to begin;
    // only the fast one goes through.
    EXPECT_FALSE(BeginLogin());
    ASSERT_TRUE(BeginFastLogin() && AwaitGame());
    // Copied by value, because ExitApp() ends the client whose stage holds it. The new stage is
    // then given this pair, and the same database id proves that no second role was made.
    const SCredentials pair = StartStage().savedLogin;
    const uint64_t role = GetUser()->GetDbId();
    ExitApp();

    ASSERT_TRUE(ChooseServer());
    StartStage().savedLogin = pair;
    ASSERT_TRUE(BeginFastLogin() && Await(GetUser));
    EXPECT_EQ(GetUser()->GetDbId(), role);
}

TEST_F(LoginTest, AnSdkLoginWaitsForItsConfirmation) {
    UseSdk(true);
    ASSERT_TRUE(ChooseServer());
    EXPECT_FALSE(BeginFastLogin());
    // The refusal has to come before any connection is opened, not after a server has been asked.
    EXPECT_FALSE(App()->Link().HasConnection());

    PluginsMgr()->Login();
    ASSERT_TRUE(AwaitOverTime(30, [] { return PluginsMgr()->GetLoginState() == kLoginConfirmed; }));
    EXPECT_TRUE(BeginFastLogin() && AwaitGame());
}

TEST_F(LoginTest, ABarredPlayerIsToldWhyAndUntilWhen) {
    servers.BarAccount(kAccount, TestClock::Seconds() + 3600, "Cheating");
    ASSERT_TRUE(ChooseServer() && BeginLogin() && Await([] { return !Boxes().empty(); }));
    // The box joins the reason, a line break, a label and the end of the bar. The bar lasts 3600
    // seconds and the end reads 13:00:00, so the test clock has to stand at 12:00:00 when it is
    // set.
    EXPECT_EQ(BoxText(), std::string("Cheating\n") + LanStringFind("CAN_NOT_LOGIN_TIME") + "2025-03-03 13:00:00");
    EXPECT_TRUE(TapBox());
}

TEST_F(LoginTest, TheMaskGoesAlsoWhenTheTimeOutHasNoText) {
    SetIni("client_user.ini", "network", "msgtimeout", "");
    servers.AddFault({Step::kLogin, Fault::kSilence});
    ASSERT_TRUE(ChooseServer() && BeginLogin() && Await(IsMasked));
    // Brackets the limit: the mask still stands after 89 and is gone after 89 + 2 = 91.
    Wait(89);
    EXPECT_TRUE(IsMasked());
    Wait(2);
    EXPECT_FALSE(IsMasked());
    EXPECT_EQ(BoxText(), "");
}

TEST_F(LoginTest, NeitherTheQueueNorTheChoiceOfANameTimesOut) {
    ASSERT_TRUE(servers.AddAccount("namesake", "first come") && servers.AddRole("namesake", 1, "Roland"));
    servers.SetQueueLength(4);
    ASSERT_TRUE(ChooseServer() && BeginLogin() && Await([] { return RoleStage().GetQueuePosition() > 0; }));
    // 100 is beyond the limit of about 90 that ends a silent login, so a time-out wrongly running
    // in the queue would show. The same wait is repeated below while a name is wanted.
    Wait(100);
    servers.SetQueueLength(0);
    ASSERT_TRUE(AwaitOverTime(10, [] { return RoleStage().IsNameWanted(); }));
    EXPECT_EQ(RoleStage().GetQueuePosition(), 0);
    Wait(100);
    EXPECT_EQ(BoxText(), "");

    // The result only says that the request went out. The refusal arrives later and makes the
    // stage want a name again; no other name is given here, so AwaitGame has to supply one.
    ASSERT_TRUE(RoleStage().SenderCreateRole("Roland") && Await([] { return RoleStage().IsNameWanted(); }));
    EXPECT_EQ(BoxText(), LanStringFind("UI_CHANGE_ERROR"));
    EXPECT_TRUE(TapBox() && AwaitGame());
}

TEST_F(LoginTest, TheServerListComesByItselfOnceItsServerAnswers) {
    // The faults are used up one after the other by repeated requests: no answer, an answer cut
    // short, a dropped connection. RequestAreas is called just once, so the client must repeat the
    // request itself.
    servers.AddFault({Step::kAreaList, Fault::kSilence});
    servers.AddFault({Step::kAreaList, Fault::kCutCommand, 8});
    servers.AddFault({Step::kAreaList, Fault::kDrop});
    ASSERT_TRUE(StartApp());
    StartStage().RequestAreas();
    Wait(95);
    EXPECT_FALSE(StartStage().HasNewAreas());
    EXPECT_NE(BoxText(), "");
    ASSERT_TRUE(AwaitOverTime(30, [] { return StartStage().HasNewAreas(); }));
    EXPECT_TRUE(ServerAreas().groups);
    EXPECT_TRUE(ChooseServer(2));  // now without the table, because the client has that version
}

TEST_F(LoginTest, AGameServerThatCannotBeReachedIsToldOnce) {
    ASSERT_TRUE(ChooseServer());
    servers.SetReachable(localserver::Server::kFirstGame, false);
    ASSERT_TRUE(BeginLogin() && AwaitOverTime(120, [this] { return !host.Messages().empty(); }));
    // The comparison below is with a list of exactly one message, so a second one needs time to
    // arrive first. This failure is told through the host's messages, and no box may open.
    Settle();
    EXPECT_EQ(host.Messages(), std::vector<std::string>{LanStringFind("gameserver_connect_failed")});
    EXPECT_TRUE(StartStage().IsCurrent() && Boxes().empty() && !IsMasked());
    servers.SetReachable(localserver::Server::kFirstGame, true);
    EXPECT_TRUE(BeginLogin() && AwaitGame());
}

struct Failure {
    const char* name;
    Fault fault;
    const char* textKey;  // null for the configured text of the time-out
    // When set, this server is made unreachable and the fault is not added.
    std::optional<localserver::Server> unreachable = {};
};

constexpr char kLost[] = "MSG_LOGIN_CONNECTION_LOST";
constexpr char kSilent[] = "MSG_SERVER_CONNECT_TIMEOUT";

// Rows follow the order of the steps. Silence at the login gives the configured text, at later
// steps kSilent, and a dropped connection gives kLost. A command cut short at the login or
// redirect counts as silence, while a cut frame counts as a lost connection. A cut entry has a
// text of its own. Code 99 stands for a refusal without its own text.
const Failure kFailures[] = {
    {"LoginUnreachable", {}, "MSG_LOGIN_CONNECT_FAILED", localserver::Server::kLogin},
    {"LoginRefused", {Step::kLogin, Fault::kRefuse, ELR_USER_PASSWORD_WRONG}, "ELR_USER_PASSWORD_WRONG"},
    {"LoginRefusedOddly", {Step::kLogin, Fault::kRefuse, 99}, "MSG_LOGIN_REFUSED"},
    {"LoginSilent", {Step::kLogin, Fault::kSilence}, nullptr},
    {"LoginDropped", {Step::kLogin, Fault::kDrop}, kLost},
    {"LoginFrameCut", {Step::kLogin, Fault::kCutFrame}, kLost},
    {"LoginAnswerCut", {Step::kLogin, Fault::kCutCommand, 3}, nullptr},
    {"RedirectSilent", {Step::kRedirect, Fault::kSilence}, kSilent},
    {"RedirectDropped", {Step::kRedirect, Fault::kDrop}, kLost},
    {"RedirectCut", {Step::kRedirect, Fault::kCutCommand, 20}, kSilent},
    {"GameLoginSilent", {Step::kGameLogin, Fault::kSilence}, kSilent},
    {"GameLoginDropped", {Step::kGameLogin, Fault::kDrop}, kLost},
    {"RoleListSilent", {Step::kRoleList, Fault::kSilence}, kSilent},
    {"RoleListDropped", {Step::kRoleList, Fault::kDrop}, kLost},
    {"CreationSilent", {Step::kCreateRole, Fault::kSilence}, kSilent},
    {"CreationDropped", {Step::kCreateRole, Fault::kDrop}, kLost},
    {"EntryRefused", {Step::kEnterGame, Fault::kRefuse}, "msg_sys_close"},
    {"EntrySilent", {Step::kEnterGame, Fault::kSilence}, kSilent},
    {"EntryDropped", {Step::kEnterGame, Fault::kDrop}, kLost},
    {"EntryWithoutAnObject", {Step::kEnterGame, Fault::kCutCommand, 3}, "MSG_ENTER_GAME_FAILED"},
    {"EntryCut", {Step::kEnterGame, Fault::kCutCommand, 60}, "MSG_ENTER_GAME_FAILED"},
};

class LoginFailureTest : public OnlineTest, public testing::WithParamInterface<Failure> {};

TEST_P(LoginFailureTest, IsExplainedAndTheNextAttemptSucceeds) {
    const Failure& failure = GetParam();
    ASSERT_TRUE(ChooseServer());
    if (failure.unreachable) {
        servers.SetReachable(*failure.unreachable, false);
    } else {
        servers.AddFault(failure.fault);
    }

    ASSERT_TRUE(BeginLogin());
    // The condition also acts: it sends a name whenever one is wanted, because the rows from
    // CreationSilent on are reached only with a role. Earlier failures open their box before that.
    ASSERT_TRUE(AwaitOverTime(120, [] {
        if (RoleStage().IsNameWanted()) RoleStage().SenderCreateRole(kRole);
        return !Boxes().empty();
    }));
    // Read from the running client's configuration, so the row needs no copy of the text.
    const std::string timeOut = App()->Config().user["network"]["msgtimeout"].value;
    // The fault's value is passed to the text as its argument, so a refusal can name its code,
    // such as 99.
    EXPECT_EQ(BoxText(), failure.textKey ? FormatText(LanStringFind(failure.textKey), failure.fault.value) : timeOut);
    Settle();
    EXPECT_TRUE(TapBox());
    EXPECT_TRUE(StartStage().IsCurrent());
    EXPECT_TRUE(Boxes().empty());
    EXPECT_FALSE(IsMasked());

    // Unreachability lasts until it is undone, whereas an added fault is spent by the first
    // attempt; that is why only this case needs a step here.
    if (failure.unreachable) servers.SetReachable(*failure.unreachable, true);
    ASSERT_TRUE(BeginLogin() && AwaitGame());
    EXPECT_EQ(GetUser()->name, kRole);
    EXPECT_TRUE(Boxes().empty());
}

// Each row's name becomes part of the test's name, so names must be unique and made of letters,
// digits or underscores.
INSTANTIATE_TEST_SUITE_P(AtEachStep, LoginFailureTest, testing::ValuesIn(kFailures),
                         [](const auto& test) { return test.param.name; });

}  // namespace
