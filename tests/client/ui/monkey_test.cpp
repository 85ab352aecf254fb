// Random fingers on every screen and in every registered window, while the network and the phone misbehave.

#include "client/core/web_request.h"
#include "client/stages/start/notice.h"
#include "client/ui/framework/tip_layer.h"
#include "client/ui/framework/windows.h"
#include "client/ui/hud/info_block.h"
#include "client/update/update_views.h"
#include "engine/pictures/sprite.h"
#include "engine/widgets/edit_box.h"
#include "engine/widgets/image_view.h"
#include "localserver/zip_writer.h"
#include "tests/client/boot/launch_test.h"
#include "tests/client/ui/every_window.h"
#include "tests/common/dice.h"

namespace {

using namespace engine;
using localserver::Gift;

class MonkeyTest : public LaunchTest, public testing::WithParamInterface<unsigned> {
protected:
    void SetUp() override {
        LaunchTest::SetUp();
        ASSERT_TRUE(servers.AddAccount(kTyped, kTyped));
        UseScreen(dice.Among(kDesignSizes));
        UseSdk(dice.OneIn(3));
        platform::Channel().exitAnswer = platform::ChannelStandIn::ExitAnswer::kDeclined;
        if (dice.OneIn(2)) Publish("notice", "#Harvest fair#Come and see");
        ASSERT_TRUE(StartShell() && PassLogo());
    }
    void TearDown() override {
        LaunchTest::TearDown();
        CGameNotice::ForgetNotice();
        ForgetFontSwitch();
    }

    // Each storm uses only a few kinds of events, so that they meet often.
    void Storm(int progressOneIn) {
        std::vector<Event> events(3, kEvents[0]);
        for (int kinds = 1 + dice.Below(6); kinds > 0; --kinds) events.push_back(dice.Among(kEvents));
        m_story += "\n";
        for (int step = 0; step < 60; ++step) {
            const Event& event = dice.OneIn(progressOneIn) ? kEvents[1] : dice.Among(events);
            m_story += std::string(" ") + event.name;
            if (GetUser()) m_role = GetUser()->name;
            (this->*event.happen)();
            if (!dice.OneIn(4)) Settle(dice.Below(12));
            if (!dice.OneIn(4)) Idle(325);
        }
    }

    // The player stays in the window, however often taps close it, while its answers are late or missing.
    void Rummage(EFUNC_TYPE id) {
        static constexpr void (MonkeyTest::*kFingers[])() = {&MonkeyTest::Poke, &MonkeyTest::Drag, &MonkeyTest::Hold,
                                                             &MonkeyTest::TwoFingers, &MonkeyTest::Type};
        m_story += "\nwindow " + std::to_string(id);
        for (int step = 0; step < 30; ++step) {
            if (!FindWindow(id)) Open(id);
            Frame();
            if (dice.OneIn(30)) Misbehave();
            dice.OneIn(3) ? (this->*dice.Among(kFingers))() : Poke();
            Settle(dice.Below(8));
            Idle(325);
        }
    }

    static void Open(EFUNC_TYPE id) {
        if (!OpenWithSample(id)) OpenWindow(id);
    }

    // Almost everything is unlocked, and the player can pay for every tap.
    void Enrich() {
        for (const Gift gift : {Gift::kExp, Gift::kVipPoints, Gift::kMoney, Gift::kDiamonds}) {
            ASSERT_TRUE(servers.Give(GetUser()->name, gift, 500000));
        }
        ASSERT_TRUE(Settle());
    }

    // Behaves like a patient player, until the portrait in the hub opens the profile.
    testing::AssertionResult GetsOn() {
        servers.ClearFaults();
        servers.SetQueueLength(0);
        for (const Server server : kServers) servers.SetReachable(server, true);
        for (const int finger : {1, 2}) LetGo(finger);
        for (int step = 0; step < 400; ++step) {
            Settle(9);
            Idle(step < 100 ? 400 : 3000);
            if (GetUser() && Hud() && !FindWindow(kFuncUserInfo)) {
                TapPortrait();
                if (FindWindow(kFuncUserInfo)) return testing::AssertionSuccess();
                Idle(400);
            }
            Advance();
        }
        if (host.GetEngine().HasQuit()) m_story += "\nends the game and";
        KeepPicture("monkey" + std::to_string(GetParam()));
        testing::AssertionResult stuck = testing::AssertionFailure() << m_story << "\nleaves him before:";
        for (const SShownText& shown : ShownTexts(*RunningScene())) stuck << " [" << shown.text << "]";
        return stuck;
    }

    void OfferUpdate() {
        const std::string version = "1.0." + std::to_string(++m_updates);
        const std::string package = localserver::MakeZip({{"note.txt", version}});
        ASSERT_TRUE(servers.OfferPackage(version, package));
    }

    Dice dice{GetParam()};

private:
    struct Event {
        const char* name;
        void (MonkeyTest::*happen)();
    };
    static const std::vector<Event> kEvents;
    static constexpr char kTyped[] = "traveller";  // an account and its password
    static constexpr Server kServers[] = {Server::kList, Server::kLogin, Server::kFirstGame, Server::kSecondGame};

    static Vec2 MiddleOf(const Node& node) { return node.ToWorld(node.Middle()); }

    // The update server answers by the real clock, which the test's must not outrun.
    void Idle(uint32_t milliseconds) {
        EXPECT_TRUE(Await([] { return GetUser() || (!IsFetching() && ShownNodes<CUpdateProgress>().empty()); }));
        clock.Pass(milliseconds);
        servers.Tick();  // otherwise a page that is requested next would seem to have been silent all that time
        host.GetEngine().Step(milliseconds / 1000.f);  // or a mask would outlast the silence that it waits for
    }

    // Mostly on something that invites a tap, and rather in front than behind.
    Vec2 Aim() {
        std::vector<Vec2> points;
        if (dice.OneIn(4)) {
            for (const SShownText& shown : ShownTexts(*RunningScene())) points.push_back(MiddleOf(*shown.node));
        } else if (dice.OneIn(5)) {
            for (const Sprite* sprite : ShownNodes<Sprite>()) points.push_back(MiddleOf(*sprite));
        } else {
            for (const Widget* widget : ShownNodes<Widget>()) {
                if (widget->IsTouchable()) points.push_back(MiddleOf(*widget));
            }
        }
        if (points.empty() || dice.OneIn(12)) {
            return {ScreenSize().width * dice.Below(100) / 100, ScreenSize().height * dice.Below(100) / 100};
        }
        return points[points.size() - 1 -
                      dice.Below(dice.OneIn(3) ? points.size() : std::min<size_t>(points.size(), 6))];
    }

    // Buttons that lead on, if the screen shows any. Otherwise everything visible is tried.
    void Advance() {
        const auto tap = [this](const char* key) {
            const Node* text = ::App() ? FindShownText(*RunningScene(), LanStringFind(key)) : nullptr;
            if (text) host.Tap(MiddleOf(*text));
            return text != nullptr;
        };
        if (dice.OneIn(5)) return Poke();
        if (const std::vector<CGameTipBox*> boxes = ShownNodes<CGameTipBox>(); !boxes.empty()) {
            return host.Tap(MiddleOf(*ShownNodes<Button>(*dice.Among(boxes)).at(0)));
        }
        if (::App() && Shows("UI_LOGIN_LOGIN")) {
            for (EditBox* box : ShownNodes<EditBox>()) box->SetText(kTyped);
        }
        const bool asksNothing = !ShownNodes<CGameTipLayer>().empty() && !Shows("BUTTON_CANCEL");
        if (asksNothing && tap("BUTTON_OK")) return;
        if (dice.OneIn(2) && TapWayOut()) return;  // a window may cover the question
        if (!tap("BUTTON_CANCEL") && !TapWayOut() && !tap("UI_LOGIN_LOGIN") && !tap("ENTER_GAME")) Poke();
    }
    // A cross, or the return button that a window of the whole screen has at its top left.
    static bool IsWayOut(const Node& node) {
        constexpr int kReturnTag = 100;
        const auto isCross = [cross = PeekFrame("button_23.png")](const auto* picture) {
            return picture && picture->GetFrame().texture == cross.texture && picture->GetFrame().area == cross.area;
        };
        if (isCross(dynamic_cast<const ImageView*>(&node)) || isCross(dynamic_cast<const Sprite*>(&node))) return true;
        return dynamic_cast<const CGameBaseLayer*>(node.Parent()) && node.Parent()->Child<Sprite>(kReturnTag) == &node;
    }
    bool TapWayOut() {
        const Node* foremost = nullptr;
        for (const Node* node : ShownNodes<Node>()) {
            if (IsWayOut(*node)) foremost = node;
        }
        if (foremost) host.Tap(MiddleOf(*foremost));
        return foremost != nullptr;
    }
    void TapPortrait() {
        for (const CInfoBlock* block : ShownNodes<CInfoBlock>()) host.Tap(MiddleOf(*block));
    }

    void Poke() { host.Tap(Aim()); }
    void Drag() {
        const Vec2 from = Aim();
        host.Drag(from, Aim(), 3);
    }
    // A finger stays down while anything else happens, even other touches.
    void Hold() {
        const int finger = 1 + dice.Below(2);
        m_held[finger] ? LetGo(finger) : host.Press(m_held[finger].emplace(Aim()), finger);
    }
    void LetGo(int finger) {
        if (m_held[finger]) host.Lift(*std::exchange(m_held[finger], std::nullopt), finger);
    }
    void TwoFingers() {
        const Vec2 first = Aim();
        const Vec2 second = dice.OneIn(3) ? first : Aim();
        host.Press(first, 3);
        if (dice.OneIn(2)) Idle(325);
        host.Press(second, 4);
        host.Lift(first, 3);
        host.Lift(second, 4);
    }
    void Type() {
        if (const std::vector<EditBox*> boxes = ShownNodes<EditBox>(); !boxes.empty())
            host.Tap(MiddleOf(*dice.Among(boxes)));
        for (int count = dice.Below(2) * 12; count > 0; --count) host.Strike(Key::kBackspace);
        host.Type(dice.Among(std::array<std::string, 5>{kTyped, "Bo", "%s%n#", "\xE7\x8E\x8B", dice.Noise(30)}));
        if (dice.OneIn(2)) host.Strike(Key::kEnter);
    }
    void Back() {
        host.Strike(Key::kBack);
        if (!java.TakeCalls().empty()) java.AnswerDialog(false);
    }
    void Sleep() {
        Idle(0);
        host.GetEngine().Pause();
        JumpClock();
        Frame();
        host.GetEngine().Resume();
    }
    void JumpClock() { Idle(1000 * dice.Among(std::array{2, 16, 31, 61, 301, 86400})); }
    void Misbehave() {
        const Step inGame[] = {Step::kReconnect, Step::kSystemMessage, Step::kSystemMessage};
        const auto step = static_cast<Step>(dice.Below(static_cast<int>(Step::kPackage) + 1));
        const auto kind = static_cast<Fault::Kind>(dice.Below(Fault::kOutOfOrder + 1));
        const int value = dice.Below(kind == Fault::kDelay ? 40000 : 40);
        if (GetUser()) return servers.AddFault({dice.Among(inGame), kind, value});
        // Without the list of resources the game ends, a cut version asks for a new app, and Idle waits for every page.
        const bool endsGame = step == Step::kResourceList || (step == Step::kVersion && kind == Fault::kCutCommand);
        const bool withholdsPage = step >= Step::kVersion && (kind == Fault::kDelay || kind == Fault::kSilence);
        if (!endsGame && !withholdsPage) servers.AddFault({step, kind, value});
    }
    void Drop() { servers.Drop(m_role); }
    void Dismiss() { servers.Dismiss(m_role, "maintenance"); }
    void Unplug() { servers.SetReachable(dice.Among(kServers), dice.OneIn(2)); }
    void Queue() { servers.SetQueueLength(dice.Below(2)); }
    void Give() { servers.Give(m_role, dice.Among(std::array{Gift::kDiamonds, Gift::kExp, Gift::kVipPoints}), 300); }
    void OpenAnyWindow() { OpenWindow(dice.Among(CWindowRegistration::Ids())); }
    void NewHub() {
        if (GetUser() && Hud()) GameStage().EnterStage();
    }
    void LogOutAtTimes() {
        if (dice.OneIn(4)) PluginsMgr()->Logout();
    }

    std::optional<Vec2> m_held[3];
    std::string m_role;
    std::string m_story;
    int m_updates = 0;
};

const std::vector<MonkeyTest::Event> MonkeyTest::kEvents = {
    {"poke", &MonkeyTest::Poke},
    {"advance", &MonkeyTest::Advance},
    {"portrait", &MonkeyTest::TapPortrait},
    {"drag", &MonkeyTest::Drag},
    {"hold", &MonkeyTest::Hold},
    {"two", &MonkeyTest::TwoFingers},
    {"type", &MonkeyTest::Type},
    {"back", &MonkeyTest::Back},
    {"sleep", &MonkeyTest::Sleep},
    {"jump", &MonkeyTest::JumpClock},
    {"fault", &MonkeyTest::Misbehave},
    {"fault", &MonkeyTest::Misbehave},
    {"drop", &MonkeyTest::Drop},
    {"dismiss", &MonkeyTest::Dismiss},
    {"unplug", &MonkeyTest::Unplug},
    {"queue", &MonkeyTest::Queue},
    {"give", &MonkeyTest::Give},
    {"window", &MonkeyTest::OpenAnyWindow},
    {"hub", &MonkeyTest::NewHub},
    {"logout", &MonkeyTest::LogOutAtTimes},
};

TEST_P(MonkeyTest, InTheHub) {
    ASSERT_TRUE(GetsOn());
    for (int round = 0; round < 2; ++round) {
        Storm(20);
        ASSERT_TRUE(GetsOn());
    }
}

TEST_P(MonkeyTest, InEveryWindow) {
    ASSERT_TRUE(GetsOn());
    if (GetParam() % 2 == 1) Enrich();
    for (const EFUNC_TYPE id : CWindowRegistration::Ids()) {
        Rummage(id);
        ASSERT_TRUE(GetsOn());
    }
}

TEST_P(MonkeyTest, OnTheWayIn) {
    for (int round = 0; round < 2; ++round) {
        if (dice.OneIn(2)) OfferUpdate();
        Storm(3);
        Storm(3);
        ASSERT_TRUE(GetsOn());
        PluginsMgr()->Logout();
    }
}

INSTANTIATE_TEST_SUITE_P(Seed, MonkeyTest, testing::ValuesIn(Seeds(1)), testing::PrintToStringParamName());

}  // namespace
