/*
 * Tests the game servers by playing the client by hand: a login gives a ticket, the ticket opens a
 * visit, and a visit can be reconnected, switched to another server or fed with raw requests.
 * Answers are mostly compared byte for byte with what Bytes and Sync build. The tests act on the
 * server side through servers, with gifts, drops and a queue, and make hours pass by moving the
 * clock. Restarting with Start on the same folder tells stored state from state that was only in
 * memory.
 */
#include "common/protocol/sync.h"
#include "tests/localserver/servers_test.h"

namespace {

using localserver::Gift;

enum SystemMessage : int16_t { kSystem = kGameSystemMessage };
// Must match the ini that the fixture writes, where "sync" is the second system.
constexpr int16_t kSync = 2;

// Builds one request or answer of the sync system. The results can be joined with + to put several
// requests into one packet.
template <class... Fields>
std::string Sync(int16_t id, const Fields&... fields) {
    return Bytes(kSystem, kSync, id, fields...);
}

class GameServerTest : public ServersTest {
protected:
    bool IsTurnedAway(uint16_t port, const SGameTicket& ticket) {
        Peer peer(*this, port);
        peer.Say(c2s::kLogin, SGameLogin{ticket, 1});
        // The plus turns the literal into a const char*; a template parameter taken by reference
        // would otherwise be deduced as an array.
        return peer.Next() == Bytes(s2c::kCloseReason, +"unknown login") && peer.Ends();
    }
    // Gives the server's result, where 0 is success. The connection closes on return, so even a
    // successful reconnect does not last.
    uint8_t Reconnect(uint16_t port, const SReconnect& secret) {
        Peer peer(*this, port);
        peer.Say(c2s::kReconnect, secret);
        return peer.Hear(s2c::kReconnectRet);
    }
    // A player who is not found gives a default state, so a check on it fails in the ordinary way
    // and nothing throws.
    localserver::PlayerState Annika() { return servers.FindPlayer("Annika").value_or(localserver::PlayerState()); }
};

TEST_F(GameServerTest, ATicketHoldsOnceWholeInTimeAndAtItsOwnServer) {
    const SGameTicket ticket = LogIn().ticket;
    // Flipping the lowest bit surely changes a part of the ticket. The wrong attempts, the wrong
    // server included, come before the right one, which shows that they don't use the ticket up.
    EXPECT_TRUE(IsTurnedAway(ports.firstGame, {ticket.first ^ 1, ticket.second, ticket.loginId}));
    EXPECT_TRUE(IsTurnedAway(ports.firstGame, {ticket.first, ticket.second ^ 1, ticket.loginId}));
    EXPECT_TRUE(IsTurnedAway(ports.firstGame, {ticket.first, ticket.second, ticket.loginId ^ 1}));
    EXPECT_TRUE(IsTurnedAway(ports.secondGame, ticket));
    EXPECT_FALSE(IsTurnedAway(ports.firstGame, ticket));
    EXPECT_TRUE(IsTurnedAway(ports.firstGame, ticket));

    const SGameTicket old = LogIn().ticket;
    // 301 seconds, one more than five minutes.
    clock.Pass(301'000);
    EXPECT_TRUE(IsTurnedAway(ports.firstGame, old));
}

TEST_F(GameServerTest, NobodyMakesARoleFromTheQueueOrWithABadName) {
    servers.SetQueueLength(3);
    // Annika has a role on server 1 only, so here the login leads to a role list with 0 and not
    // into the game. That is why Knock is used and not Enter.
    const Visit visit = Knock("annika", 2);
    EXPECT_EQ(visit.peer->Hear<int32_t>(s2c::kWaiting), 3);
    visit.peer->Say(c2s::kCreateRole, +"Early");
    LogIn();  // lets it arrive
    servers.SetQueueLength(0);
    EXPECT_EQ(visit.peer->Hear<int32_t>(s2c::kWaiting), 0);
    EXPECT_EQ(visit.peer->Hear(s2c::kRoleList), 0);

    // The third name is a single character of three bytes. "Annika " with a space at its end and
    // the one with an invisible U+200B inside look like the name that is taken. Each refusal
    // leaves the connection open for the next attempt.
    for (const char* name : {"", "Al", "\xe9\xbe\x99", "Annika", "Queen Bee", "two\nlines", "a name of twenty-two b",
                             "Annika ", "An\u200Bnika", "QueenBee"}) {
        visit.peer->Say(c2s::kCreateRole, name);
        EXPECT_NE(visit.peer->Hear(s2c::kCreateRoleRet), 0) << name;
    }
    visit.peer->Say(c2s::kCreateRole, +"../Up");
    EXPECT_EQ(visit.peer->Hear(s2c::kCreateRoleRet), 0);
    EXPECT_TRUE(servers.FindPlayer("../Up"));
    // Names are shared by all servers, so "../Up" from server 2 is taken on server 5 too. "Early"
    // must still be free, which proves that the request from the queue made no role.
    EXPECT_FALSE(servers.AddRole("annika", 5, "../Up") || !servers.AddRole("annika", 5, "Early"));
}

TEST_F(GameServerTest, AMistakeInTheGiftsForNewRolesIsNotBlamedOnTheName) {
    const Visit visit = Knock("annika", 2);
    EXPECT_EQ(visit.peer->Hear(s2c::kRoleList), 0);
    // The misspelt key makes the file invalid. The visit must end with a close reason, where a
    // refused name would have brought kCreateRoleRet.
    folder.Write("new_role.ini", "[role]\nlevl = 5\n");
    visit.peer->Say(c2s::kCreateRole, +"Second");
    visit.peer->Hear(s2c::kCloseReason);
    EXPECT_TRUE(visit.peer->Ends());
}

TEST_F(GameServerTest, ASecondLoginEndsTheFirstAndFindsWhatItEarned) {
    const Visit first = Enter();
    const int money = Annika().money + 25;
    servers.Give("Annika", Gift::kMoney, 25);
    // The message carries the new total and then the gain.
    EXPECT_EQ(first.peer->Next(), Sync(s2c_sync::kMoney, money, 25));

    const Visit second = Enter();
    first.peer->Hear(s2c::kCloseReason);
    EXPECT_TRUE(first.peer->Ends());
    // Both visits use the same token, so only the login id tells the old secret from the new one.
    // The failed attempt must not disturb the second visit either.
    EXPECT_NE(Reconnect(ports.firstGame, first.secret), 0);
    EXPECT_TRUE(Annika().connected);
    EXPECT_EQ(Annika().money, money);
}

TEST_F(GameServerTest, AWrongReconnectDisturbsNobodyAndTheRightOneGetsWhatWaited) {
    const Visit visit = Enter();
    EXPECT_NE(Reconnect(ports.firstGame, {visit.secret.loginId, visit.secret.token + 1}), 0);
    EXPECT_NE(Reconnect(ports.secondGame, visit.secret), 0);
    EXPECT_TRUE(Annika().connected);

    servers.Drop("Annika");
    // Told while the connection is down, the message is kept and comes after the reconnect result
    // and before kEnterUpdate.
    servers.Tell("Annika", "meanwhile", 1);
    Peer back(*this, ports.firstGame);
    back.Say(c2s::kReconnect, visit.secret);
    EXPECT_EQ(back.Hear(s2c::kReconnectRet), 0);
    EXPECT_EQ(back.Next(), Sync(s2c_sync::kSysMsg, +"meanwhile", uint8_t{1}));
    back.Hear(s2c::kEnterUpdate);

    servers.Drop("Annika");
    // One second more than an hour, after which the secret no longer holds.
    clock.Pass(3601'000);
    EXPECT_NE(Reconnect(ports.firstGame, visit.secret), 0);
}

TEST_F(GameServerTest, ASwitchKeyHoldsOnceAndOnlyAtTheOtherServer) {
    const Visit visit = Enter();
    const auto joins = [this](uint16_t port, int32_t key) {
        Peer peer(*this, port);
        peer.Say(c2s::kJoinAcross, SJoinAcross{1, Annika().roleId, key});
        // A connection that is accepted shows itself by any packet, a refused one by ending
        // without a word.
        return !peer.Ends();
    };
    // No switch has been ordered yet, so a key of 0 must not pass for a match with a key that was
    // never set.
    EXPECT_FALSE(joins(ports.secondGame, 0));
    ASSERT_TRUE(servers.Switch("Annika"));
    const auto order = visit.peer->Hear<SConnectAcross>(s2c::kConnectAcross);
    EXPECT_FALSE(joins(ports.secondGame, order.key ^ 1));
    EXPECT_FALSE(joins(ports.firstGame, order.key));
    EXPECT_TRUE(joins(order.server.port, order.key));
    EXPECT_FALSE(joins(order.server.port, order.key));
}

TEST_F(GameServerTest, HandlesTheRequestsOfAPacketUpToOneThatItCannotRead) {
    const Visit visit = Enter();
    const std::string askTime = Sync(c2s_sync::kGetServerTime);
    // The first packet asks for the time before and after the unknown id 999, and only the first
    // question is answered, since the rest of the packet is dropped. The question behind kQuit
    // gets no answer either. Until kQuit the visit survives everything.
    const std::vector<std::string> packets = {
        Sync(c2s_sync::kMoveUpdate, int16_t{5}) + askTime + Sync(999) + askTime,
        Bytes(kSystem, int16_t{-7}, int16_t{105}),
        Sync(c2s_sync::kPoseBegin, int16_t{3000}),
        Bytes(c2s::kCreateRole, +"Another"),
        Bytes(c2s::kQuit) + askTime,
    };
    for (const std::string& packet : packets) visit.peer->SayBytes(packet);
    EXPECT_EQ(visit.peer->Next(), Sync(s2c_sync::kServerTime, TestClock::Seconds()));
    const std::string toast = Sync(s2c_sync::kSysMsg, +"MSG_REQUEST_UNKNOWN", uint8_t{0x20});
    EXPECT_EQ(visit.peer->Next(), toast);
    EXPECT_EQ(visit.peer->Next(), toast);
    EXPECT_TRUE(visit.peer->Ends());
    EXPECT_FALSE(servers.FindPlayer("Annika"));
}

TEST_F(GameServerTest, WhatTheRulesDoByThemselvesReachesOnlyThePlayerItConcerns) {
    // Annika was made in SetUp, before this file was written, so only Bertil begins with a stamina
    // of 1.
    folder.Write("new_role.ini", "[role]\nstamina = 1\nskillPoints = 10\n");
    ASSERT_TRUE(Start() && servers.AddAccount("bertil", kPassword) && servers.AddRole("bertil", 1, "Bertil"));
    const Visit rested = Enter();
    const Visit tired = Enter("bertil");
    servers.Give("Annika", Gift::kStamina, 500);
    rested.peer->Next();

    // Without connections, which would not outlast the silence.
    servers.Drop("Annika");
    servers.Drop("Bertil");
    // 50 minutes: long enough for stamina to grow, and short of the hour after which a reconnect
    // is refused.
    clock.Pass(3000'000);
    Peer annika(*this, ports.firstGame);
    Peer bertil(*this, ports.firstGame);
    annika.Say(c2s::kReconnect, rested.secret);
    bertil.Say(c2s::kReconnect, tired.secret);
    for (Peer* peer : {&annika, &bertil}) EXPECT_EQ(peer->Hear(s2c::kReconnectRet), 0);

    const auto stamina = static_cast<int16_t>(servers.FindPlayer("Bertil")->stamina);
    EXPECT_GT(stamina, 1);
    EXPECT_EQ(bertil.Next(), Sync(s2c_sync::kStamina, stamina, TestClock::Seconds(), TestClock::Seconds()));
    // Hear wants this as the next packet, so no stamina message came to Annika before it.
    annika.Hear(s2c::kEnterUpdate);
}

TEST_F(GameServerTest, RolesOutliveTheServersWithTheirHeroesAndValues) {
    const Visit before = Enter();
    EXPECT_FALSE(servers.Give("Annika", Gift::kHero, 1, 101));  // a new role has this hero
    EXPECT_FALSE(servers.Give("Annika", Gift::kItem, 1, 99999));
    EXPECT_TRUE(servers.Give("Annika", Gift::kItem, 3, 2001));
    EXPECT_TRUE(servers.Give("Annika", Gift::kHero, 1, 110));
    EXPECT_TRUE(servers.Give("Annika", Gift::kExp, 500));
    const localserver::PlayerState saved = Annika();
    // Makes sure that the level compared after the restart is not just that of a fresh role.
    EXPECT_GT(saved.level, 1);

    ASSERT_TRUE(Start());
    const Visit after = Enter();
    // This hero was given before the restart, and the refusal now shows that it was kept.
    EXPECT_FALSE(servers.Give("Annika", Gift::kHero, 1, 110));
    EXPECT_EQ(Annika().level, saved.level);
    EXPECT_EQ(Annika().stamina, saved.stamina);
    EXPECT_FALSE(servers.AddRole("annika", 2, "Annika"));
}

TEST_F(GameServerTest, ARoleStaysWhileTheTablesLackItsHeroes) {
    std::ifstream npcs(TOLVARNE_ASSETS "/npc.csv");
    std::string others;
    for (std::string row; std::getline(npcs, row);) {
        // The comma belongs to the comparison, so that only the id 101 is left out and not, say,
        // 1010.
        if (row.compare(0, 4, "101,") != 0) others += row + "\n";
    }
    const std::string withoutAldric = folder.Write("npc.csv", others);
    ASSERT_TRUE(Start());
    // Enter would wait for kEnterGame, but here the visit ends right after the login. Once the
    // full table is back, Enter succeeds, so the role was not deleted.
    Knock().peer->Hear(s2c::kCloseReason);
    std::filesystem::remove(withoutAldric);
    ASSERT_TRUE(Start());
    Enter();
}

TEST_F(GameServerTest, MoreThanAConnectionTakesAtOnceArrivesInTurn) {
    const Visit visit = Enter();
    // Each packet is filled with its own number, so a lost or swapped one is noticed. The 50 make
    // 3,000,000 bytes, sent before the client reads any.
    const auto packet = [](int number) { return std::string(60000, static_cast<char>(number)); };
    for (int number = 0; number < 50; ++number) servers.Send("Annika", packet(number));
    for (int number = 0; number < 50; ++number) ASSERT_TRUE(visit.peer->Next() == packet(number)) << number;

    // A client that doesn't read at all is disconnected.
    for (int number = 0; number < 500; ++number) servers.Send("Annika", packet(number));
    EXPECT_FALSE(servers.FindPlayer("Annika")->connected);
}

TEST_F(GameServerTest, ACommandThatFitsNoFrameEndsTheVisitWithAReason) {
    const Visit visit = Enter();
    // The text alone has 65533 bytes; with the command's head and its last field it is too long
    // for a frame.
    servers.Tell("Annika", std::string(65533, 'x'), 1);
    visit.peer->Hear(s2c::kCloseReason);
    EXPECT_TRUE(visit.peer->Ends());
}

}  // namespace
