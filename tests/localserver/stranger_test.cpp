// Peers that mean harm: they get at no role, cost no player anything, and cannot make a server grow without end.

#include "common/protocol/chat_server.h"
#include "common/protocol/list_server.h"
#include "common/protocol/sync.h"
#include "tests/common/dice.h"
#include "tests/localserver/servers_test.h"

namespace {

// The same number leads the requests built by SyncRequest and the reply that NoisyStrangerTest
// waits for at its end.
constexpr int16_t kSync = 2;

class StrangerTest : public ServersTest {
protected:
    static std::string SyncRequest(const MessageNumber& id) { return Bytes(kGameSystemMessage, kSync, id); }
};

class NoisyStrangerTest : public StrangerTest, public testing::WithParamInterface<unsigned> {};

// Each seed plays sixty turns of whole, damaged and unframed packets while annika stays connected.
// What counts comes afterwards: her connection still answers, and the servers start again from
// what they stored and let her in.
TEST_P(NoisyStrangerTest, DisturbsNoOtherPlayer) {
    Dice dice(GetParam());
    const Visit annika = Enter();
    const uint64_t role = servers.FindPlayer("Annika")->roleId;
    ASSERT_TRUE(servers.AddAccount("mallory", kPassword) && servers.AddRole("mallory", 1, "Mallory"));
    // The comma lets Mallory enter first, because FindPlayer is asked for her while she is in the
    // game. The visit is a temporary that ends with this statement, so only the id is kept.
    const uint64_t ownRole = (Enter("mallory"), servers.FindPlayer("Mallory")->roleId);

    // The stranger knows everything about her except the secrets.
    const std::vector<std::string> list = {Bytes(c2list::kAreas, SAreaRequest{}), Bytes(c2list::kRecharge, +"237"),
                                           Bytes(c2list::kSdkCheck, +"sdk", +"annika", +"token", +"app", 5)};
    // Requests in annika's name carry an empty or a wrong secret. The one for mallory has the
    // right password, so some noise comes from a peer that does get through the login.
    const std::vector<std::string> login = {
        Bytes(c2l::kQuickLogin, SQuickLogin{0, "", "", {1, 1}}),
        Bytes(c2l::kQuickLogin, SQuickLogin{0, "annika", "", {1, 1}}),
        Bytes(c2l::kAccountLogin, SAccountLogin{"annika", Digest(""), {1, 1}}),
        Bytes(c2l::kAccountLogin, SAccountLogin{"mallory", Digest(kPassword), {1, 1}}),
        Bytes(c2l::kSdkLogin, SSdkLogin{"", "237", "annika", {1, 1}}),
        Bytes(c2l::kRegister, SRegistration{"annika", Digest("mine"), SRegistration::kCreate})};
    // The login id and the token from annika.secret are never sent together: each goes with zeros
    // in the other fields.
    const std::vector<std::string> game = {Bytes(c2s::kLogin, SGameLogin{{0, 0, annika.secret.loginId}, 0}),
                                           Bytes(c2s::kReconnect, SReconnect{0, annika.secret.token}),
                                           Bytes(c2s::kJoinAcross, SJoinAcross{1, role, 0}),
                                           Bytes(c2s::kCreateRole, +"Annika"),
                                           Bytes(c2s::kCreateRole, +"../Malice"),
                                           Bytes(c2s::kSwitchEnded, kSwitchDropped),
                                           Bytes(c2s::kQuit),
                                           SyncRequest(c2s_sync::kGetServerTime),
                                           SyncRequest(c2s_sync::kKuso),
                                           SyncRequest(c2s_sync::kLocation) + dice.Noise(9),
                                           SyncRequest(c2s_sync::kPoseBegin) + dice.Noise(9)};
    const std::string registration = Bytes(c2chat::kRegister, SChatRegistration{1, ownRole, "Mallory", 1, 0, "", 0, 0});
    const std::vector<std::string> chat = {registration,
                                           Bytes(c2chat::kMessage, SChatLine{1, kChatPrivate, "Psst", role, "Annika"}),
                                           Bytes(c2chat::kChangeChannel, SChannelChange{1, kChatPrivate, 0}),
                                           Bytes(c2chat::kPosition, 1.0, 2.0),
                                           Bytes(c2chat::kNearby, uint16_t{9}),
                                           Bytes(c2chat::kGetInfo)};
    const auto babble = [&](Peer& peer, const std::vector<std::string>& samples) {
        // Tick is the loop's step, so the servers get a turn after each packet and meet the next
        // one in whatever state the last one left.
        for (int packets = 1 + dice.Below(8); packets > 0; --packets, Tick()) {
            std::string bytes = dice.Among(samples);
            while (dice.OneIn(3)) bytes += dice.Among(samples);
            // Some packets go out whole on purpose: damage alone would mostly test the parsing and
            // seldom reach the handlers behind it.
            dice.OneIn(20) ? peer.SayUnframed(dice.Noise(20))
                           : peer.SayBytes(dice.OneIn(3) ? bytes : dice.Damage(bytes));
        }
    };

    // The chat port isn't among these doors, since the talker below visits it in the turns that
    // use mallory's account.
    const std::pair<uint16_t, const std::vector<std::string>*> doors[] = {
        {ports.list, &list}, {ports.login, &login}, {ports.firstGame, &game}, {ports.secondGame, &game}};
    for (int turn = 0; turn < 60; ++turn) {
        const auto& [port, samples] = dice.Among(doors);
        // The peer is a temporary, so it is gone as soon as babble returns and no stranger from an
        // earlier turn is left connected.
        babble(*std::make_unique<Peer>(*this, port), *samples);
        if (!dice.OneIn(3)) continue;

        // With the stranger's own account: in the queue, at the name, in the game or between two servers.
        servers.SetQueueLength(dice.OneIn(4));
        // Mallory's role was added on server 1 only. At server 2 she therefore has none, which is
        // how a turn gets stuck at the name.
        const Visit mallory = Knock("mallory", dice.OneIn(3) ? 2 : 1);
        if (dice.OneIn(4)) servers.Switch("Mallory");
        Peer talker(*this, ports.chat);
        // The undamaged registration goes first, so that the chat lines after it come from a
        // registered peer. The second round of chat follows the noise on the game connection,
        // which may have ended her game by then.
        talker.SayBytes(registration);
        babble(talker, chat);
        babble(*mallory.peer, game);
        babble(talker, chat);
    }

    annika.peer->SayBytes(SyncRequest(c2s_sync::kGetServerTime));
    EXPECT_EQ(annika.peer->Hear<int16_t>(kGameSystemMessage), kSync);
    EXPECT_EQ(servers.TakeReceived("Annika").size(), 1u);
    // The last turn may have left a queue behind, which would hold up the Enter below.
    servers.SetQueueLength(0);
    // The new start reads the stored data back, so anything the noise had spoiled in it would show
    // here.
    ASSERT_TRUE(Start());
    Enter();
}

INSTANTIATE_TEST_SUITE_P(Seed, NoisyStrangerTest, testing::ValuesIn(Seeds(2)), testing::PrintToStringParamName());

TEST_F(StrangerTest, AConnectionHasOneLoginHoweverManyItAsksFor) {
    const std::string guest = Bytes(c2l::kQuickLogin, SQuickLogin{0, "", "", {1, 1}});
    Peer peer(*this, ports.login);
    // Two requests in one packet and a third in its own cover both ways in which a second login
    // could slip in behind the first.
    peer.SayBytes(guest + guest);
    peer.SayBytes(guest);
    peer.Hear(l2c::kLoginRet);
    peer.Hear(l2c::kRedirect);
    peer.Say(int16_t{0});
    EXPECT_TRUE(peer.Ends());

    servers.Stop();
    const std::string stored = folder.Read("realm.db");
    const size_t first = stored.find("guest");
    ASSERT_NE(first, std::string::npos);
    // Searching from one past the first match finds any second guest in the stored bytes.
    EXPECT_EQ(stored.find("guest", first + 1), std::string::npos);
}

TEST_F(StrangerTest, ConnectionsBeyondAServersRoomAreEnded) {
    // A deque never moves its elements when it grows at the end, so Peer need not be movable.
    std::deque<Peer> crowd;
    for (int i = 0; i < 128; ++i) crowd.emplace_back(*this, ports.chat);
    EXPECT_TRUE(Peer(*this, ports.chat).Ends());
    // The crowd is still connected here, so a full chat server must not keep a player out of the
    // game.
    Enter();
}

}  // namespace
