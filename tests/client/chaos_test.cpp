// Everything that can happen to a player's connection, at random moments and all at once.

#include <set>

#include "client/core/requests.h"
#include "common/protocol/sync.h"
#include "qo_lib/digest.h"
#include "tests/client/online_test.h"
#include "tests/common/dice.h"

namespace {

using localserver::Fault;
using localserver::Gift;
using localserver::Server;
using localserver::Step;

constexpr Server kServers[] = {Server::kList, Server::kLogin, Server::kFirstGame, Server::kSecondGame, Server::kChat};

// Another phone that logs in with the player's account.
class Rival : qo_lib::Qo_NetClientNotify {
public:
    // The net is shut down while the members its callbacks use still exist.
    ~Rival() override { m_net.Exit(); }

    template <class Login>
    void LogIn(uint16_t port, const Login& login) {
        Call(port, c2l::kAccountLogin, login);
    }
    void Leave() {
        // The member is cleared before the connection is closed, so a report from within Close no
        // longer matches it and can't close it twice.
        if (m_connection) std::exchange(m_connection, nullptr)->Close(0);
    }
    void Tick() { m_net.Tick(); }
    bool AwaitsSeed() const { return m_net.AwaitsSeed(); }

private:
    template <class... Fields>
    void Call(uint16_t port, Fields... fields) {
        // The rival has one connection at a time: the game's takes the place of the login's.
        Leave();
        // The first message is written now and sent by OnConnect, so it has to be a member that
        // lasts until then.
        m_greeting.BeginWrite();
        WriteFields(m_greeting, fields...);
        m_connection = m_net.CreateClient();
        if (!m_connection->Init("localhost", 0, this) || !m_connection->Connect(localserver::kHost, port)) Leave();
    }
    void OnConnect(qo_lib::Qo_NetClient* connection, int code) override {
        if (code != qo_lib::kConnectReady) return OnDisconnect(connection, code);
        connection->SendPacket(m_greeting);
    }
    void OnDisconnect(qo_lib::Qo_NetClient* connection, int) override {
        // A late report about a connection already replaced must not end the new one.
        if (connection == m_connection) Leave();
    }
    void OnReceive(qo_lib::Qo_NetClient*, qo_lib::QoPacket& in) override {
        int16_t id = 0;
        SRedirect redirect;
        // Anything but a redirect is ignored. The redirect holds the game server's port and the
        // ticket to log in there with, which is what throws the player out.
        if ((in << id << redirect).IsError() || id != l2c::kRedirect) return;
        Call(redirect.server.port, c2s::kLogin, SGameLogin{redirect.ticket, 1});
    }

    qo_lib::Qo_NetDevice m_net;
    qo_lib::Qo_NetClient* m_connection = nullptr;
    qo_lib::QoPacket m_greeting{256};
};

// Declared before the fixture, so that it counts before the first object is created and after the last one is gone.
class LeakWatch {
protected:
    ~LeakWatch() {
        // Descriptors are closed at once, so their number has to be the same as before.
        EXPECT_EQ(Count("fd"), m_descriptors);
        // The system lists a thread for a moment after it has been joined.
        for (int wait = 0; wait < 20000 && Count("task") > m_threads; ++wait) usleep(1000);
        EXPECT_LE(Count("task"), m_threads);
    }

private:
    static long Count(const std::string& kind) {
        return std::distance(std::filesystem::directory_iterator("/proc/self/" + kind), {});
    }

    const long m_descriptors = Count("fd");
    const long m_threads = Count("task");
};

class ChaosTest : LeakWatch, public OnlineTest, public testing::WithParamInterface<unsigned> {
protected:
    struct Event {
        const char* name;
        bool harmless;  // it must not lose a request that is on its way
        void (ChaosTest::*happen)();
    };
    static const std::vector<Event> kEvents;

    // Each round uses only a few kinds of events, so that they meet often.
    void Storm() {
        // Advance and ask are part of each storm, or there would be no player on the way and no
        // request to lose.
        std::vector<Event> events = {kEvents[0], kEvents[1]};
        // One to seven more draws. The same event may be drawn again, and then it just happens
        // more often.
        for (int kinds = 1 + m_dice.Below(7); kinds > 0; --kinds) events.push_back(m_dice.Among(kEvents));
        for (int step = 0; step < 40; ++step) {
            const Event& event = m_dice.Among(events);
            story += std::string(" ") + event.name;
            // Stays set until CheckRequests, since a request may be lost some steps after the
            // event that harmed it.
            m_harmed |= !event.harmless;
            if (App()) (this->*event.happen)();
            Watch();
            // In about a quarter of the steps nothing settles, so the next event meets this one
            // half done.
            if (!m_dice.OneIn(4)) Settle(m_dice.Below(16));
            if (m_dice.OneIn(3)) clock.Pass(1000);
        }
    }

    // Ends every disturbance and then gives the client up to 60 turns of 5 seconds, five minutes
    // in all, to stop waiting. Returns false if it still waits.
    bool CalmDown() {
        m_rival.Leave();
        servers.ClearFaults();
        servers.SetQueueLength(0);
        for (const Server server : kServers) servers.SetReachable(server, true);
        for (int passed = 0; passed < 300 && Settle() && IsWaiting(); passed += 5) clock.Pass(5000);
        return !IsWaiting();
    }

    void CheckScreen() {
        EXPECT_FALSE(m_owesExplanation) << "a login has ended without a word";
        // With a box on the screen the player has something to tap, and without an app there is no
        // screen to be stuck on.
        if (!App() || !Boxes().empty()) return;
        if (RoleStage().IsCurrent()) {
            EXPECT_TRUE(RoleStage().IsNameWanted() && App()->IsServerConnected()) << "stuck at the role";
        } else if (GameStage().IsCurrent()) {
            // Without a box the game must be connected, with nothing held back and a user loaded.
            EXPECT_TRUE(App()->Link().autoReconnect && IsDirect() && GetUser()) << "stuck in the game";
        }
    }

    // Behaves like a patient player: answers every box and tries again.
    testing::AssertionResult PlayOn() {
        for (int step = 0; step < 60; ++step) {
            if (App() && !Boxes().empty()) {
                const size_t boxes = Boxes().size();
                TapBox();
                // A tap has to take a box away. If there are as many as before, the player can't
                // get past them.
                if (App() && Boxes().size() >= boxes) return testing::AssertionFailure() << "stays: " << BoxText();
            } else if (GetUser() && IsDirect()) {
                // Being connected is not enough: the player is in once the server has answered a
                // new request.
                if (IsAnswered()) return testing::AssertionSuccess();
                if (Boxes().empty()) return testing::AssertionFailure() << "waits for ever";
                if (App()->Link().autoReconnect) Restart();  // the server hangs and keeps the connection
            } else {
                if (!App()) Restart();
                Advance();
                Settle();
                // Three seconds, so that a channel's login that waits for its next check gets it.
                clock.Pass(3000);
            }
            Settle();
        }
        return testing::AssertionFailure() << "does not get in";
    }

    void CheckRequests() {
        // Whatever Watch still expects has to arrive now that nothing disturbs the connection.
        EXPECT_TRUE(Await([this] { return m_sent.empty() && m_buffered.empty(); })) << "a request is lost";
        m_harmed = false;
    }

    void Restart() {
        struct Guests : CPluginsMgr {
            bool IsSelfAccountLogin() const override { return false; }
        };
        ExitApp();
        // The user is gone, so requests that were open are forgotten before the next app sends its
        // own.
        Watch();
        // One of four is the channel's SDK and one a channel without accounts of its own. The
        // other two keep the ordinary login.
        const int kind = m_dice.Below(4);
        UseSdk(kind == 0);
        if (kind == 1) SetPluginsMgr(std::make_unique<Guests>());
        ASSERT_TRUE(StartApp());
        Frame();
    }
    bool WantsRestart() { return m_dice.OneIn(3); }

    std::string story;

private:
    // The next step of a player on the way into the game, if nothing covers the screen.
    void Advance() {
        if (IsMasked() || !Boxes().empty()) return;
        if (RoleStage().IsCurrent() && RoleStage().IsNameWanted()) {
            // The counter makes a new name for each attempt, so a name already taken can't hold
            // the player up.
            RoleStage().SenderCreateRole("Hero" + std::to_string(++m_names));
        }
        if (!StartStage().IsCurrent()) return;
        if (!ServerAreas().Find(1)) return StartStage().RequestAreas();

        // After a refused ticket the player either logs in at the channel again or tries the same
        // login once more.
        const bool refused = StartStage().GetLastResult() == ELR_SERIAL_WRONG && m_dice.OneIn(2);
        if (PluginsMgr()->IsPluginsLogin() && (refused || PluginsMgr()->GetLoginState() != kLoginConfirmed)) {
            // A login that is being checked is left to finish.
            if (PluginsMgr()->GetLoginState() != kLoginChecking) PluginsMgr()->Login();
            return;
        }
        // Noted before the login, so that a message box of the phone that it brings counts as its
        // explanation.
        m_messagesBefore = host.Messages().size();
        const SAreaInfo& server = ServerAreas().chosen = m_dice.Among(ServerAreas().list);
        // One password in eight is wrong. If the account login does not begin, the fast one is
        // tried. Once either has begun, it owes the player the game, the question for a name or a
        // message.
        m_owesExplanation = BeginLogin(m_dice.OneIn(8) ? "wrong" : kPassword) ||
                            StartStage().DoConnectFast(server.host, server.port, server.serverId);
    }

    void Ask() {
        if (!GetUser()) return;
        // The text carries a rising number behind the mark, by which Watch recognises the request
        // in the raw packets at the server.
        EXPECT_TRUE(::Ask(c2s_sync::kLocation, SLocation{false, 0, kMark + std::to_string(++m_asked)}));
        m_buffered.insert(m_asked);
        if (m_dice.OneIn(2)) AskForReply();
    }
    static void AskForReply() {
        App()->SendPacket(WriteMessage(BeginRequest(kSyncSystemName), c2s_sync::kGetServerTime), s2c_sync::kServerTime);
    }
    // Asks for the time and lets CalmDown wait for it. A box means that the request has failed.
    bool IsAnswered() {
        AskForReply();
        return CalmDown() && Boxes().empty();
    }

    void Register() {
        if (!StartStage().IsCurrent()) return;
        // There are just three names, so a registration also meets an account that already exists.
        const std::string account = "newcomer" + std::to_string(m_dice.Below(3));
        if (StartStage().DoRegister(localserver::kHost, ports.login, account, kPassword, SRegistration::kCreate))
            m_owesExplanation = false;
    }
    void Misbehave() {
        // The ranges end at the last step and the last kind named here. One added behind them
        // would not be drawn.
        const auto step = static_cast<Step>(m_dice.Below(static_cast<int>(Step::kChatMessage) + 1));
        const auto kind = static_cast<Fault::Kind>(m_dice.Below(Fault::kOutOfOrder + 1));
        const int value = m_dice.Below(kind == Fault::kDelay ? 100000 : 40);
        const Step inGame[] = {Step::kReconnect, Step::kJoin, Step::kSystemMessage};
        // In the game half of the faults go to steps that happen there. Many others would wait for
        // the next login.
        servers.AddFault(
            {GetUser() && m_dice.OneIn(2) ? m_dice.Among(inGame) : step, kind, value, 1 + m_dice.Below(2)});
    }
    void Tap() {
        if (m_dice.OneIn(2)) return host.Tap({5, 5});
        if (!Boxes().empty()) TapBox();
    }
    void Sleep() {
        host.GetEngine().Pause();
        PluginsMgr()->OnAppEnterBackground();
        // One to four jumps, each followed by a frame, so that timers run out while the game is in
        // the background.
        for (int turns = m_dice.Below(4); turns >= 0; --turns, Frame()) JumpClock();
        host.GetEngine().Resume();
        PluginsMgr()->OnAppEnterForeground();
    }
    // From two seconds to a whole day, given in milliseconds.
    void JumpClock() { clock.Pass(1000 * m_dice.Among(std::array{2, 16, 31, 61, 91, 301, 3601, 86400})); }
    // Uses the last name known, so the server can act on the player even while the client has no
    // user.
    void Drop() { servers.Drop(m_name); }
    void Switch() { servers.Switch(m_name); }
    void Dismiss() { servers.Dismiss(m_name, "maintenance"); }
    void Give() { servers.Give(m_name, m_dice.OneIn(2) ? Gift::kMoney : Gift::kItem, 1, 2001); }
    void Queue() { servers.SetQueueLength(m_dice.Below(3)); }
    void Unplug() { servers.SetReachable(m_dice.Among(kServers), m_dice.OneIn(2)); }
    void RestartServersAtTimes() { ASSERT_TRUE(!m_dice.OneIn(4) || RestartServers()); }
    void RestartAtTimes() { m_dice.OneIn(4) ? Restart() : void(); }
    void LogOut() { PluginsMgr()->Logout(); }
    void LogInElsewhere() {
        m_rival.LogIn(ports.login, SAccountLogin{kAccount, qo_lib::MD5Hash(kPassword).GetMD5_32(), {1, 1}});
    }
    void Chat() {
        if (!App()->Chat()->IsConnected()) App()->SetChatInfo(localserver::kHost, ports.chat);
        App()->Chat()->SendChatMsg(kChatCountry, "Hail");
    }

    static bool IsDirect() { return App()->IsServerConnected() && !App()->Link().hold; }
    // True as long as the client owes the next step: a masked screen, an open reply, a login, a
    // role that is neither asked for nor explained, or a reconnect.
    static bool IsWaiting() {
        if (!App()) return false;
        if (IsMasked() || !App()->Link().AwaitedReplies().IsEmpty() || StartStage().IsLoggingIn()) return true;
        if (RoleStage().IsCurrent()) return !RoleStage().IsNameWanted() && Boxes().empty();
        return GameStage().IsCurrent() && App()->Link().autoReconnect && !IsDirect();
    }

    void BeforeFrame() override {
        // The rival's greeting is finished within one frame, because both sides get their turns
        // until the seed has arrived.
        do {
            OnlineTest::BeforeFrame();
            m_rival.Tick();
        } while (m_rival.AwaitsSeed());
        Watch();
    }

    // No request is heard twice or out of turn. One may be lost only with a connection that it has been sent on.
    void Watch() {
        for (const std::string& packet : servers.TakeReceived(m_name)) {
            // One packet may hold several requests, so the search goes on behind each mark.
            for (size_t at = 0; (at = packet.find(kMark, at)) != std::string::npos;) {
                const int number = std::atoi(&packet[at += std::strlen(kMark)]);
                // Numbers may be left out but not repeated or go back: after 5 a 7 is fine, then
                // another 7 or a 6 fails. They run on over restarts of the app.
                EXPECT_GT(number, std::exchange(m_heard, number));
                m_sent.erase(number);
                m_buffered.erase(number);
            }
        }
        // Outside the game, or once reconnecting has been given up, no request is expected to
        // arrive.
        if (!GetUser() || !App()->Link().autoReconnect) {
            m_buffered.clear();
            m_sent.clear();
        } else if (IsDirect()) {
            // With a direct connection everything buffered counts as sent on it.
            m_sent.merge(m_buffered);
        } else if (m_harmed) {
            // The connection is gone after a harmful event, and what was sent on it may be lost
            // with it. What is still buffered has to arrive later.
            m_sent.clear();
        }
        if (GetUser()) m_name = GetUser()->name;
        // The login has come to an end the player can see: the game, the question for a name, a
        // message or a box.
        if (!App() || GetUser() || RoleStage().IsNameWanted() || host.Messages().size() > m_messagesBefore ||
            (engine::RunningScene() && !Boxes().empty())) {
            m_owesExplanation = false;
        }
    }

    static constexpr char kMark[] = "<mark ";

    Dice m_dice{GetParam()};
    Rival m_rival;
    std::string m_name;
    int m_names = 0;
    int m_asked = 0;
    int m_heard = 0;
    // Asked, but not yet known to be on a connection.
    std::set<int> m_buffered;
    // Sent on a connection and not yet heard by the server.
    std::set<int> m_sent;
    bool m_harmed = false;
    bool m_owesExplanation = false;
    size_t m_messagesBefore = 0;  // the phone's own message boxes before the latest login
};

// Storm takes the first two entries by their place, so advance and ask have to stay in front. The
// fault stands here twice to be drawn twice as often.
const std::vector<ChaosTest::Event> ChaosTest::kEvents = {
    {"advance", true, &ChaosTest::Advance},
    {"ask", true, &ChaosTest::Ask},
    {"switch", true, &ChaosTest::Switch},
    {"tap", true, &ChaosTest::Tap},
    {"give", true, &ChaosTest::Give},
    {"chat", true, &ChaosTest::Chat},
    {"queue", true, &ChaosTest::Queue},
    {"register", true, &ChaosTest::Register},
    {"logout", true, &ChaosTest::LogOut},
    {"restart", true, &ChaosTest::RestartAtTimes},
    {"fault", false, &ChaosTest::Misbehave},
    {"fault", false, &ChaosTest::Misbehave},
    {"drop", false, &ChaosTest::Drop},
    {"dismiss", false, &ChaosTest::Dismiss},
    {"unplug", false, &ChaosTest::Unplug},
    {"rival", false, &ChaosTest::LogInElsewhere},
    {"servers", false, &ChaosTest::RestartServersAtTimes},
    {"jump", false, &ChaosTest::JumpClock},
    {"sleep", false, &ChaosTest::Sleep},
};

TEST_P(ChaosTest, AfterEveryStormThePlayerCanPlayOn) {
    Restart();
    // Stops at the first failure, so that the story ends with the storm that led to it.
    for (int round = 0; round < 5 && !HasFailure(); ++round) {
        story += "\n";
        Storm();
        EXPECT_TRUE(CalmDown());
        CheckScreen();
        EXPECT_TRUE(PlayOn());
        CheckRequests();
        if (WantsRestart()) Restart();
    }
    // The story has one line of event names for each round. The seed in the test's name repeats
    // the same throws of the dice.
    EXPECT_FALSE(HasFailure()) << story;
}

INSTANTIATE_TEST_SUITE_P(Seed, ChaosTest, testing::ValuesIn(Seeds(2)), testing::PrintToStringParamName());

}  // namespace
