/*
 * Drives a CServerLink against a peer on the same machine. The link reports its ups and downs as
 * events, which EventLog notes in order, and passes commands to a handler that notes their ids;
 * the peer keeps what it received. With these records the tests check the order of commands,
 * failing and replaced connections, which replies are still awaited, which messages are repeated
 * after an outage, and when a repeated request is held back.
 */
#include <optional>

#include "client/core/client_events.h"
#include "common/model/user/user.h"
#include "common/world/events.h"
#include "common/world/world.h"
#include "tests/client/client_test.h"
#include "tests/client/loopback_peer.h"

namespace {

using Texts = std::vector<std::string>;

constexpr int16_t kSystem = 3;
constexpr int16_t kUnknownCommand = 99;

struct EventLog : qo_lib::QoObject {
    EventLog() {
        Listen(CEV_CONNECTSERVER_OK, this, &EventLog::Connected);
        Listen(CEV_CONNECTSERVER_FAILED, this, &EventLog::Failed);
        Listen(CEV_DISCONNECT_SERVER, this, &EventLog::Dropped);
    }
    void Connected() { Note("ok"); }
    void Failed() { Note("failed"); }
    void Dropped() { Note("dropped"); }
    void Note(const char* event) {
        heard.push_back(event);
        // The reaction is taken out before it runs, so it happens once, even if it sets off
        // another event, and it may set a new one.
        if (const auto reaction = std::exchange(next, nullptr)) reaction();
    }

    Texts heard;
    std::function<void()> next;  // runs inside the next event
};

// A link of the test's own, so that no stage takes part.
class ServerLinkTest : public ClientTest {
protected:
    void SetUp() override {
        ASSERT_TRUE(StartApp());
        link.address = peer.emplace().Address();
    }

    bool ComesUp() {
        return Await([this] { return link.IsConnected(); });
    }
    bool Hears(size_t count) {
        return Await([&] { return events.heard.size() >= count; });
    }
    // Sends command 101 of kSystem. With 0 as the reply nothing is noted as awaited.
    bool Ask(int16_t reply) {
        Packet().BeginWrite();
        return link.Send(WriteFields(Packet(), kGameSystemMessage, kSystem, int16_t{101}), reply);
    }
    bool Awaits(int16_t reply) { return link.AwaitedReplies().Has(kSystem, reply); }

    std::optional<LoopbackPeer> peer;
    EventLog events;
    std::vector<int> handled;
    // Declared last, so the link goes first on destruction, while the log, the list and the peer
    // still exist.
    CServerLink link{[this](int id, qo_lib::QoPacket&) {
        if (id != kUnknownCommand) handled.push_back(id);
        return id != kUnknownCommand;
    }};
};

TEST_F(ServerLinkTest, CommandsFollowEachOtherUpToAnUnknownOne) {
    events.next = [this] {
        // During the event the link doesn't count as connected yet, but a message sent from it
        // must arrive.
        EXPECT_FALSE(link.IsConnected());
        EXPECT_TRUE(Ask(0));
    };
    ASSERT_TRUE(link.Connect());
    ASSERT_TRUE(Await([this] { return !peer->received.empty(); }));
    EXPECT_EQ(peer->received, Texts{Bytes(kGameSystemMessage, kSystem, int16_t{101})});
    EXPECT_TRUE(link.AwaitedReplies().IsEmpty());

    // The unknown command ends its packet: 3 is never handled, because nobody knows where the
    // parameters of 99 end. The next packet starts afresh with 4, and its single byte left over is
    // too short for a command. That leaves 1, 2 and 4.
    peer->Send(Bytes(int16_t{1}, int16_t{2}, kUnknownCommand, int16_t{3}));
    peer->Send(Bytes(int16_t{4}, uint8_t{0}));
    ASSERT_TRUE(Await([this] { return handled.size() >= 3; }));
    EXPECT_EQ(handled, (std::vector{1, 2, 4}));
}

TEST_F(ServerLinkTest, EveryAttemptThatFailsIsToldOnce) {
    const SServerAddress hopeless[] = {{"127.0.0.1", 0}, {"127.0.0.1", 1}};  // can't begin; is refused
    for (const SServerAddress& address : hopeless) {
        events.heard.clear();
        link.address = address;
        link.Connect();
        ASSERT_TRUE(Hears(1));
        // Leaves time for a second event, which would be a mistake.
        Pass(200);
        EXPECT_EQ(events.heard, Texts{"failed"});
        EXPECT_FALSE(link.HasConnection());
    }
}

TEST_F(ServerLinkTest, AFailureMayBeAnsweredWithTheNextAttempt) {
    link.address.port = 1;
    events.next = [this] {
        link.address = peer->Address();
        link.Connect();
    };
    link.Connect();
    ASSERT_TRUE(ComesUp());
    EXPECT_EQ(events.heard, (Texts{"failed", "ok"}));
}

TEST_F(ServerLinkTest, AReplacedConnectionIsNotHeardButADismissedOneEnds) {
    link.Connect();
    ASSERT_TRUE(ComesUp());
    const int64_t bytes = link.GetNetBytes();
    // Still under way when the next line replaces the connection, so it must never reach the
    // handler.
    peer->Send(Bytes(int16_t{1}));
    link.Connect();
    EXPECT_FALSE(link.IsConnected());
    ASSERT_TRUE(ComesUp());
    EXPECT_TRUE(handled.empty());
    // The count goes on across connections, and the second one costs at least as much as the
    // first.
    EXPECT_GE(link.GetNetBytes(), 2 * bytes);

    link.Disconnect();
    ASSERT_TRUE(Hears(3));
    EXPECT_EQ(events.heard, (Texts{"ok", "ok", "dropped"}));
    EXPECT_EQ(link.GetNetInfo().roundTripMs, -1);
}

TEST_F(ServerLinkTest, OnlyRepliesThatCanStillComeAreAwaited) {
    EXPECT_FALSE(Ask(201));  // no connection, and no player to keep it
    EXPECT_FALSE(Awaits(201));

    SetUser(World()->CreateUser());
    link.Connect();
    EXPECT_TRUE(Ask(202));  // buffered, because the connection isn't ready yet
    ASSERT_TRUE(ComesUp());
    EXPECT_TRUE(Ask(203));
    EXPECT_TRUE(Ask(203));
    // One answer settles both requests for 203.
    link.AwaitedReplies().Answer(kSystem, 203);
    EXPECT_FALSE(Awaits(203));

    EXPECT_TRUE(Ask(204));
    // From here on messages stay in the buffer. When the connection drops, 204 is lost with it,
    // while 202 and 205 are still in the buffer and can be answered later.
    link.hold = true;
    EXPECT_TRUE(Ask(205));
    peer->Drop();
    ASSERT_TRUE(Hears(2));
    EXPECT_FALSE(Awaits(204));
    EXPECT_TRUE(Awaits(202) && Awaits(205));

    // Fills the buffer; with reply 0 this adds nothing to the awaited ones.
    while (Ask(0)) {
    }
    EXPECT_FALSE(Ask(206));  // the buffer is full
    EXPECT_FALSE(Awaits(206));

    // Once the buffer has been flushed, its replies are lost with the connection too.
    link.Connect();
    ASSERT_TRUE(ComesUp());
    link.hold = false;
    EXPECT_TRUE(link.SendNow(Packet()));
    peer->Drop();
    ASSERT_TRUE(Hears(4));
    EXPECT_TRUE(link.AwaitedReplies().IsEmpty());
}

TEST_F(ServerLinkTest, AnOutcomeIsSentAfterEachOutageUntilItIsAnsweredOrWithdrawn) {
    const auto reconnect = [this] {
        link.Connect();
        const bool isUp = ComesUp();
        // Kept messages aren't repeated by connecting alone; this has to follow once the link is
        // up.
        link.SendKept();
        return isUp;
    };
    const auto said = [](int16_t outcome) { return Bytes(kGameSystemMessage, kSystem, outcome); };
    const auto tell = [this](int16_t outcome, int16_t reply) {
        link.SendUntilAnswered(WritePacket(Packet(), kGameSystemMessage, kSystem, outcome), kSystem, reply);
    };
    const auto hears = [this](const Texts& all) {
        Await([&] { return peer->received.size() >= all.size(); });
        EXPECT_EQ(peer->received, all);
        peer->received.clear();
    };
    SetUser(World()->CreateUser());
    tell(101, 201);
    tell(102, 202);
    // Outcomes are kept apart from the player's buffer.
    EXPECT_EQ(GetUser()->GetBufferedBytes(), 0);
    ASSERT_TRUE(reconnect());
    tell(103, 203);
    hears({said(101), said(102), said(103)});
    EXPECT_TRUE(link.AwaitedReplies().IsEmpty());

    link.OnMessage(kSystem, 201);
    link.Withdraw(kSystem, 203);
    // Has the same reply as 102 and takes its place. With 201 answered and 203 withdrawn, 104 is
    // the only one left to repeat.
    tell(104, 202);
    hears({said(104)});
    ASSERT_TRUE(reconnect());
    // Ask also sends 101, here as an end mark: if an older outcome were repeated, it would stand
    // before it.
    EXPECT_TRUE(Ask(0));
    hears({said(104), said(101)});
}

TEST_F(ServerLinkTest, ASecondTapSendsNothingWhileTheAnswerToTheFirstCanStillCome) {
    const auto sent = [this](size_t count) {
        Await([&] { return peer->received.size() >= count; });
        // Gives a surplus message time to arrive, so that it is counted as well.
        Pass(100);
        return std::exchange(peer->received, {}).size();
    };
    link.Connect();
    ASSERT_TRUE(ComesUp());
    const struct {
        int roundTripMs;  // 0 while the connection hasn't measured it
        uint32_t second;  // when a tap comes too early
        uint32_t next;
    } cases[] = {{0, 1200, 1600}, {40, 300, 600}, {3000, 3200, 3600}};
    for (const auto& taps : cases) {
        if (taps.roundTripMs > 0) {
            ASSERT_TRUE(peer->SendRoundTrip(static_cast<uint32_t>(taps.roundTripMs)));
            ASSERT_TRUE(Await([&] { return link.GetNetInfo().roundTripMs == taps.roundTripMs; }));
        }
        EXPECT_TRUE(Ask(0));
        peer->Send(Bytes(int16_t{1}));  // a toast, for example
        Pass(taps.second);
        // A tap that is held back still returns true; only the count at the peer shows the
        // difference.
        EXPECT_TRUE(Ask(0));
        EXPECT_EQ(sent(1), 1u) << taps.roundTripMs;
        // The count above took another 100, so in the first case this tap comes at about 1700
        // after the first one, not at 1600.
        Pass(taps.next - taps.second);
        EXPECT_TRUE(Ask(0));
        EXPECT_EQ(sent(1), 1u) << taps.roundTripMs;
        // A message of the same system ends the wait, so the next case begins with a first tap.
        link.OnMessage(kSystem, 201);
    }

    // The connection stalls, and the answer may come late.
    EXPECT_TRUE(Ask(0));
    EXPECT_EQ(sent(1), 1u);
    Pass(5000);
    EXPECT_TRUE(Ask(0));
    // While nothing arrives from the peer, even 5000 isn't long enough. Any message shows that the
    // connection is alive again, and the next tap goes out.
    EXPECT_EQ(sent(0), 0u);
    peer->Send(Bytes(int16_t{1}));
    Pass(100);
    EXPECT_TRUE(Ask(0));
    EXPECT_EQ(sent(1), 1u);
    link.OnMessage(kSystem, 201);

    // What could not be sent is no first tap.
    for (const size_t length : {size_t{30'000}, size_t{0}}) {  // until nothing fits into the buffer any more
        const std::string filling(length, '.');
        while (link.SendNow(WritePacket(Packet(), int16_t{1}, filling))) {
        }
    }
    EXPECT_FALSE(Ask(0));
    // If the refused tap had counted as the first, this one would be held back and return true.
    EXPECT_FALSE(Ask(0));
}

}  // namespace
