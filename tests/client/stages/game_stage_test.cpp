/*
 * Follows a player's connection through loss, reconnect, switch between servers, refusal and
 * silence. A test enters the game, plants a fault or cuts the link, lets time pass and then
 * compares both sides. What reached the servers is read from marks hidden in location requests,
 * while masks, boxes and awaited replies show what the client makes of it. A fault has to be
 * planted before the step that it should hit.
 */
#include "client/core/client_events.h"
#include "client/core/reactions.h"
#include "client/core/requests.h"
#include "client/systems/sync/sync_system.h"
#include "common/protocol/sync.h"
#include "common/systems/hero/hero_container.h"
#include "common/world/events.h"
#include "common/world/world.h"
#include "engine/text/label.h"
#include "tests/client/online_test.h"

namespace {

using ESwitch = CGameStageGame::ESwitch;

class GameStageTest : public OnlineTest {
protected:
    static int16_t SyncIndex() { return static_cast<int16_t>(SystemSync()->GetIndex()); }
    static std::string ServerTimeMessage(uint32_t time) {
        return Bytes(kGameSystemMessage, SyncIndex(), s2c_sync::kServerTime, time);
    }

    // A request that the server accepts without an answer, and that can be distinguished from all others.
    static void Ask(const std::string& mark) { EXPECT_TRUE(::Ask(c2s_sync::kLocation, SLocation{false, 0, mark})); }
    // Unlike Ask(), this names the message that must come back, and so fills the list that
    // AwaitsReply() looks at.
    static void AskAndAwaitReply() {
        EXPECT_TRUE(App()->SendPacket(WriteMessage(BeginRequest(kSyncSystemName), c2s_sync::kGetServerTime),
                                      s2c_sync::kServerTime));
    }
    static bool AwaitsReply() { return !App()->Link().AwaitedReplies().IsEmpty(); }

    // The marks "<...>" that have reached the servers since the last call.
    std::string Heard() {
        // Lets requests on their way arrive first. The packets stay in m_received until the next
        // call, because HeardSwitchEnd() searches them.
        Settle();
        m_received.clear();
        for (const std::string& packet : servers.TakeReceived(kRole)) m_received += packet;
        std::string marks;
        // The mark's letter stands six characters after the start of "<mark ", so "<mark a>" adds
        // "a". Requests that came twice or in the wrong order show in the result.
        for (size_t at = 0; (at = m_received.find("<mark ", at)) != std::string::npos; ++at)
            marks += m_received[at + 6];
        return marks;
    }
    // Sees what the last Heard() collected, so that must be called first.
    bool HeardSwitchEnd(ESwitchEnd end) const {
        return m_received.find(Bytes(c2s::kSwitchEnded, end)) != std::string::npos;
    }

private:
    std::string m_received;
};

TEST_F(GameStageTest, TheWholeJourney) {
    ASSERT_TRUE(EnterGame());
    EXPECT_EQ(GetUser()->name, kRole);
    EXPECT_EQ(GetUser()->GetDbId(), Player().roleId);
    EXPECT_EQ(GetUser()->data.money, Player().money);
    EXPECT_EQ(GetCtrlCre(), GetUser());
    EXPECT_EQ(GetServerTime(), TestClock::Seconds());
    const int heroes = GetUser()->GetHeroes().GetHeroCount();

    ASSERT_TRUE(JoinChat());
    App()->Chat()->SendChangeCannel(kChatWorld);
    ASSERT_TRUE(App()->Chat()->SendChatMsg(kChatWorld, "Well met"));
    ASSERT_TRUE(Await([] { return !App()->Chat()->GetChannel(kChatWorld)->messages.empty(); }));
    EXPECT_EQ(App()->Chat()->GetPreview(), "[World]Aldric: Well met");

    Ask("<mark a>");
    EXPECT_EQ(Heard(), "a");
    ASSERT_TRUE(DropConnection());
    EXPECT_TRUE(IsMasked());
    // Given while the link is down, so the client can learn of it just from the state that the
    // reconnect brings.
    servers.Give(kRole, localserver::Gift::kMoney, 500);
    Ask("<mark b>");
    AskAndAwaitReply();
    Ask("<mark c>");
    EXPECT_TRUE(AwaitsReply());
    ASSERT_TRUE(AwaitReconnect());
    // Requests made during the outage are kept and sent in their order, each once.
    EXPECT_EQ(Heard(), "bc");
    EXPECT_FALSE(HeardSwitchEnd(kSwitchDropped));
    EXPECT_FALSE(IsMasked() || AwaitsReply());
    EXPECT_EQ(GetUser()->data.money, Player().money);
    // The reconnect delivers the player's state again, which must replace the heroes and not add
    // to them.
    EXPECT_EQ(GetUser()->GetHeroes().GetHeroCount(), heroes);
    EXPECT_EQ(World()->FindUserByObjId(GetUser()->GetObjId()), GetUser());

    // One request falls into the middle of the switch and one after the arrival; neither may be
    // lost.
    ASSERT_TRUE(servers.Switch(kRole) && Await([] { return GameStage().GetSwitchState() == ESwitch::kAcross; }));
    Ask("<mark d>");
    ASSERT_TRUE(Await([this] { return Player().away && Player().connected; }));
    Ask("<mark e>");
    EXPECT_EQ(Heard(), "de");

    ExitApp();
    EXPECT_TRUE(Await([this] { return !servers.FindPlayer(kRole); }));
}

TEST_F(GameStageTest, WhatAPlayerWritesInTheChatIsNoKeyOfATextForItsReaders) {
    ASSERT_TRUE(EnterGame() && JoinChat());
    // The player writes to himself, so this one client is also the reader. The line must appear as
    // it was typed, though it has the form of a text key.
    App()->Chat()->SetPrivateInfo(GetUser()->GetDbId(), kRole);
    ASSERT_TRUE(App()->Chat()->SendChatMsg(kChatPrivate, "TOLD_TALK_FAMILY"));
    const auto& lines = App()->Chat()->GetChannel(kChatPrivate)->messages;
    ASSERT_TRUE(Await([&] { return !lines.empty(); }));
    EXPECT_EQ(lines.back().text, "TOLD_TALK_FAMILY");
}

TEST_F(GameStageTest, ARequestLostInFlightIsNotAwaitedAnyMore) {
    ASSERT_TRUE(EnterGame());
    // The fault hits the request after it has left the client, unlike one made during an outage,
    // which would still be waiting to be sent.
    servers.AddFault({Step::kSystemMessage, Fault::kDrop});
    AskAndAwaitReply();
    ASSERT_TRUE(Await([] { return GameStage().IsReconnecting(); }) && AwaitReconnect());
    EXPECT_FALSE(AwaitsReply());
}

TEST_F(GameStageTest, ASecondTapIsNoSecondRequestUntilTheAnswerHasCome) {
    ASSERT_TRUE(EnterGame());
    // Just a repetition of the request before it is held back: a, a, b, a, a arrives as a, b, a.
    for (const char* mark : {"<mark a>", "<mark a>", "<mark b>", "<mark a>", "<mark a>"}) Ask(mark);
    EXPECT_EQ(Heard(), "aba");
    AskAndAwaitReply();
    // Takes the marks so far, and lets the answer arrive that makes the same request possible
    // again.
    Heard();
    Ask("<mark a>");
    EXPECT_EQ(Heard(), "a");
    // Even without an answer, two seconds are enough to allow the repetition.
    Wait(2);
    Ask("<mark a>");
    EXPECT_EQ(Heard(), "a") << "nothing has answered, as after a refusal by toast";
}

TEST_F(GameStageTest, AReplyThatNeverComesIsGivenUp) {
    ASSERT_TRUE(EnterGame());
    servers.AddFault({Step::kSystemMessage, Fault::kSilence});
    AskAndAwaitReply();
    // The limit lies between 89 and 91 seconds of silence.
    Wait(89);
    EXPECT_TRUE(AwaitsReply());
    Wait(2);
    EXPECT_FALSE(AwaitsReply());
    EXPECT_EQ(BoxText(), LanStringFind("MSG_SERVER_CONNECT_TIMEOUT"));
}

TEST_F(GameStageTest, RepliesThatKeepComingAreNoTimeOut) {
    ASSERT_TRUE(EnterGame());
    constexpr int16_t kLateReply = 9999;
    // Nothing ever answers this number. The two waits make 120 seconds, more than a silent server
    // is given, but the reply between them starts the time anew.
    App()->Link().AwaitedReplies().Add(SyncIndex(), kLateReply, CAwaitedReplies::ERequest::kSent);
    Wait(60);
    AskAndAwaitReply();
    Wait(60);
    EXPECT_TRUE(AwaitsReply() && Boxes().empty());
}

TEST_F(GameStageTest, RequestsOutlastReconnectsThatFail) {
    ASSERT_TRUE(EnterGame());
    // Three attempts fail in different ways: the link breaks, nobody answers, or the answer is cut
    // short. The request made before them and the one made in between must both survive.
    servers.AddFault({Step::kReconnect, Fault::kDrop});
    servers.AddFault({Step::kReconnect, Fault::kSilence});
    servers.AddFault({Step::kReconnect, Fault::kCutFrame});
    ASSERT_TRUE(DropConnection());
    Ask("<mark a>");
    Wait(10);
    Ask("<mark b>");
    ASSERT_TRUE(AwaitReconnect());
    EXPECT_EQ(Heard(), "ab");
    EXPECT_FALSE(IsMasked());
}

TEST_F(GameStageTest, TheLinkComesBackWhileABattleIsPaused) {
    ASSERT_TRUE(EnterGame());
    // The reconnect must not depend on the clock that a paused battle stops.
    App()->Clocks().SetBattlePause(true);
    ASSERT_TRUE(DropConnection());
    EXPECT_TRUE(AwaitReconnect());
    App()->Clocks().SetBattlePause(false);
}

TEST_F(GameStageTest, ALongOutageIsToldOnceAndStillEnds) {
    ASSERT_TRUE(EnterGame());
    servers.AddFault({Step::kReconnect, Fault::kDrop, 0, 1000});
    ASSERT_TRUE(DropConnection());
    // After 89 seconds there is just the mask, and after 94 the box has come. Once it is
    // confirmed, another 95 seconds bring neither mask nor box, although the attempts go on.
    Wait(89);
    EXPECT_TRUE(IsMasked() && Boxes().empty());
    Wait(5);
    EXPECT_EQ(BoxText(), LanStringFind("MSG_SERVER_CONNECT_TIMEOUT"));
    EXPECT_TRUE(TapBox());
    servers.SetReachable(Server::kFirstGame, false);
    Wait(95);
    EXPECT_TRUE(!IsMasked() && Boxes().empty());

    servers.ClearFaults();
    servers.SetReachable(Server::kFirstGame, true);
    EXPECT_TRUE(AwaitReconnect());
}

TEST_F(GameStageTest, ARequestThatIsGivenUpLeavesTheBufferToTheOthers) {
    ASSERT_TRUE(EnterGame());
    servers.AddFault({Step::kReconnect, Fault::kDrop, 0, 1000});
    ASSERT_TRUE(DropConnection());
    for (const char* mark : {"<mark a>", "<mark b>"}) {
        // This request can't leave while the link is down, and its reply is awaited, so it is
        // given up in time. It lies between the others in the buffer, and taking it out must leave
        // their bytes whole.
        WriteMessage(BeginRequest(kSyncSystemName), c2s_sync::kLocation, SLocation{false, 0, "<mark x>"});
        ASSERT_TRUE(App()->SendPacket(Packet(), s2c_sync::kServerTime));
        Ask(mark);
    }
    Wait(95);
    // One box tells of the time-out and the other of the request that was not sent. The reconnect
    // takes away the first.
    EXPECT_EQ(Boxes().size(), 2u);
    servers.ClearFaults();
    ASSERT_TRUE(AwaitReconnect());
    EXPECT_EQ(Heard(), "ab");
    ASSERT_EQ(Boxes().size(), 1u);  // the time-out is over
    EXPECT_EQ(BoxText(), LanStringFind("MSG_REQUEST_NOT_SENT"));
}

TEST_F(GameStageTest, TheShownSceneIsTickedAndMaskedAndTheNoticeWaitsForTheHub) {
    // Counts its ticks, to show that the stage also drives a scene that isn't its own.
    struct Battle : CGameBaseScene {
        void SelfTick(float) override { ++ticks; }
        int ticks = 0;
    };
    const auto fight = [this] {
        const engine::Ref<Battle> battle = engine::create<Battle>();
        // The scene must be shown before the event, so that the stage finds it when the battle
        // begins.
        engine::ShowScene(battle);
        Broadcast(EV_HeroEnterBattle);
        return Settle() && battle->ticks > 0;
    };
    const auto comeHome = [this] {
        Broadcast(EV_HeroLeaveBattle);
        return Settle();
    };
    ASSERT_TRUE(EnterGame() && fight());
    servers.AddFault({Step::kReconnect, Fault::kSilence, 0, 1000});
    ASSERT_TRUE(DropConnection());
    EXPECT_TRUE(IsMasked());
    ASSERT_TRUE(comeHome());
    EXPECT_TRUE(IsMasked());

    ASSERT_TRUE(fight());
    // The time runs out during the fight: the mask goes, but the box is held back until the player
    // is home.
    Wait(95);
    EXPECT_TRUE(!IsMasked() && Boxes().empty());
    ASSERT_TRUE(comeHome());
    EXPECT_EQ(BoxText(), LanStringFind("MSG_SERVER_CONNECT_TIMEOUT"));
}

TEST_F(GameStageTest, AnOutageSaysWhatItIsOnEveryScreenInBothLanguages) {
    for (const uint16_t font : {1, 2}) {
        for (const engine::Size size : kDesignSizes) {
            // The font and the screen are set before the game is entered, and the app is closed
            // after each round, so that the next one starts with its own.
            saveFontID(font);
            UseScreen(size);
            ASSERT_TRUE(EnterGame() && DropConnection());
            EXPECT_TRUE(Shows("MSG_RECONNECTING"));
            KeepPicture("reconnecting-" + std::to_string(font));
            servers.AddFault({Step::kReconnect, Fault::kRefuse, 1});
            ASSERT_TRUE(AwaitReconnect());
            KeepPicture("session-ended-" + std::to_string(font));
            ExitApp();
        }
    }
}

TEST_F(GameStageTest, ReactionsRunByTheirFeaturesNamesAndBeginAnewWithEachStart) {
    // Static, so that the lambdas can use it without capturing it. The "is" stands for a number
    // and a text, which the handlers below must fit.
    static qo_lib::QoEventDefine event("reactions_test", "is");
    std::string heard;
    const RegisterReactions later("zebra", [&](CReactions& on) {
        // The count belongs to the handler, which is made anew at each start; so the second start
        // hears "z1" again and not "z2".
        on.Event(event, [&, calls = 0](bool, const char* text) mutable { heard += text + std::to_string(++calls); });
    });
    // Registered second but run first, as "ant" sorts before "zebra": the number is heard before
    // the text.
    const RegisterReactions earlier(
        "ant", [&](CReactions& on) { on.Event(event, [&](int number) { heard += std::to_string(number); }); });
    for (int start = 0; start < 2; ++start) {
        heard.clear();
        ASSERT_TRUE(StartApp());
        Broadcast(event, -7, "z");
        ExitApp();
        // After the exit nobody listens any more, so this adds nothing to what was heard.
        Broadcast(event, -7, "z");
        EXPECT_EQ(heard, "-7z1");
    }

    // The event begins with a number and this handler wants a text, which must stop the start.
    const RegisterReactions unfit("wrong", [](CReactions& on) { on.Event(event, [](const char*) {}); });
    EXPECT_FALSE(StartApp());
}

TEST_F(GameStageTest, ARefusedReconnectOffersTheLogoutOnce) {
    // The explanation depends on the time away: ten seconds give one text, and just over an hour
    // the other.
    for (const auto& [away, key] :
         {std::pair{10, "MSG_SERVER_OTHER_CONNECT_ERROR"}, std::pair{3601, "MSG_SERVER_CONNECT_ERROR"}}) {
        ASSERT_TRUE(EnterGame());
        servers.AddFault({Step::kReconnect, Fault::kRefuse, 1});
        ASSERT_TRUE(DropConnection());
        AskAndAwaitReply();
        clock.Pass(away * 1000);
        ASSERT_TRUE(AwaitReconnect());
        const size_t boxes = Boxes().size();
        // Long enough for the ordinary time-out to pass, which must add no second box.
        Wait(100);
        EXPECT_EQ(Boxes().size(), boxes);
        EXPECT_EQ(BoxText(), LanStringFind(key));
        EXPECT_FALSE(AwaitsReply());
        EXPECT_TRUE(TapBox() && Await([] { return !GetUser(); }));
        ExitApp();
    }
}

TEST_F(GameStageTest, ACloseReasonEndsTheRetries) {
    ASSERT_TRUE(EnterGame() && servers.Dismiss(kRole, "maintenance"));
    // Time for several attempts, none of which may happen after the servers have given a reason.
    Wait(5);
    EXPECT_EQ(Boxes().size(), 1u);
    EXPECT_EQ(BoxText(), LanStringFind("msg_sys_close"));
    EXPECT_FALSE(App()->Link().HasConnection());
    // A tap beside the box must leave it open, or TapBox() would find nothing.
    host.Tap({20, 20});  // beside the box, which is the only way on
    EXPECT_TRUE(TapBox());
}

TEST_F(GameStageTest, AFailedSwitchLeadsHomeAndIsReportedThere) {
    ASSERT_TRUE(EnterGame());
    servers.SetReachable(Server::kSecondGame, false);
    // The second server can't be reached, so the client goes back to the first one, with the
    // request made on the way.
    ASSERT_TRUE(servers.Switch(kRole) && Await([] { return GameStage().IsReconnecting(); }));
    Ask("<mark a>");
    ASSERT_TRUE(AwaitReconnect());
    EXPECT_EQ(Heard(), "a");
    EXPECT_TRUE(HeardSwitchEnd(kSwitchUnreachable));

    servers.SetReachable(Server::kSecondGame, true);
    ASSERT_TRUE(servers.Switch(kRole) && Await([this] { return Player().away && Player().connected; }));
    // At home a reason to close ends the session, but away it just ends the visit: the client
    // returns without a box and reports the switch as dropped.
    servers.Send(kRole, Bytes(s2c::kCloseReason, "the match is over"));
    ASSERT_TRUE(Settle() && DropConnection() && AwaitReconnect());
    // Called for the packets it collects, which the next line searches.
    Heard();
    EXPECT_TRUE(HeardSwitchEnd(kSwitchDropped));
    EXPECT_EQ(GameStage().GetSwitchState(), ESwitch::kNone);
    EXPECT_TRUE(Boxes().empty());
}

TEST_F(GameStageTest, APacketMayHoldSeveralMessagesAndOnesForNoSystem) {
    ASSERT_TRUE(EnterGame());
    // The message in the middle belongs to no system and must be skipped without losing the one
    // behind it, which sets the time to 2000.
    servers.Send(kRole, ServerTimeMessage(1000) + Bytes(kGameSystemMessage, int16_t{39}) + ServerTimeMessage(2000));
    EXPECT_TRUE(Await([] { return GetServerTime() == 2000; }));

    // The time was requested when the player entered.
    Wait(29);
    // Too soon after the last request, so it is not sent and the clock just runs on: 2000 + 29 + 2
    // = 2031. The same call two seconds later does fetch the real time.
    SystemSync()->OnGetServerTime();
    Wait(2);
    EXPECT_EQ(GetServerTime(), 2031u);
    SystemSync()->OnGetServerTime();
    EXPECT_TRUE(Await([] { return GetServerTime() == TestClock::Seconds(); }));
}

TEST_F(GameStageTest, ADamagedUpdateLeavesThePlayerInTheWorld) {
    ASSERT_TRUE(EnterGame());
    // The update breaks off shortly after the new object id. By then the id has changed, and the
    // world must find the player under it all the same.
    servers.Send(kRole, Bytes(s2c::kEnterUpdate, uint32_t{777777}, uint8_t{255}));
    ASSERT_TRUE(Await([] { return GetUser()->GetObjId() == 777777; }));
    EXPECT_EQ(World()->FindUserByObjId(777777), GetUser());
}

TEST_F(GameStageTest, TheLatencyShowsAfterFifteenSecondsWhereItIsAskedFor) {
    SetIni("client_user.ini", "rtt", "open", "true");
    ASSERT_TRUE(EnterGame());
    // Looks the label up at each call, since it doesn't exist at first.
    const auto readout = [] { return engine::RunningScene()->Child<engine::Label>(CLatencyReadout::kValueTag); };
    host.Wait(13);
    EXPECT_FALSE(readout());
    host.Wait(3);
    ASSERT_TRUE(readout());
    EXPECT_EQ(readout()->GetText(), "0ms");

    // The values lie on the borders of the colours: 200 ms still belongs to the middle one, and
    // 201 is the first without green.
    for (const auto& [ms, green] : {std::pair{100, 200}, std::pair{200, 255}, std::pair{201, 0}}) {
        CLatencyReadout().Show(ms);
        EXPECT_EQ(readout()->GetColor().g, green) << ms;
    }
}

}  // namespace
