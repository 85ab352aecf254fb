/*
 * Tests the chat server over connections of its own. Join makes an account and a role, enters the
 * game with it and only then registers at the chat server, which checks claims against the game.
 * HasHeardAll asks for the server's info and wants the answer as the very next packet, so it
 * proves both that no line was waiting and that the earlier requests of that connection brought
 * nothing more. Delays come from moving the test clock.
 */
#include "common/protocol/chat_server.h"
#include "tests/localserver/servers_test.h"

namespace {

class ChatServerTest : public ServersTest {
protected:
    // Keeps the game visit beside the chat connection, because a Peer closes its connection when
    // it is destroyed and the role would lose its place in the game.
    struct Talker {
        Visit visit;
        uint64_t id;
        std::unique_ptr<Peer> chat;
    };

    // What follows the name is the same invention for every role, among it the family "Liars". The
    // first test expects a line without a family and with sender level 1 all the same.
    static SChatRegistration Claim(uint64_t id, const std::string& name) { return {1, id, name, 99, 7, "Liars", 0, 0}; }

    Talker Join(const std::string& name, int16_t serverId = 1) {
        const std::string account = name + "Account";
        EXPECT_TRUE(servers.AddAccount(account, kPassword) && servers.AddRole(account, serverId, name));
        // Braced initializers run from left to right, so the role has entered the game before its
        // id is looked up and the chat connection opens.
        Talker talker{Enter(account, serverId), servers.FindPlayer(name).value().roleId,
                      std::make_unique<Peer>(*this, ports.chat)};
        talker.chat->Say(c2chat::kRegister, Claim(talker.id, name));
        EXPECT_TRUE(HasHeardAll(talker));
        return talker;
    }
    static bool HasHeardAll(const Talker& talker) {
        talker.chat->Say(c2chat::kGetInfo);
        return talker.chat->Next() == Bytes(chat2c::kInit, TestClock::Seconds());
    }
    static void Say(Peer& peer, uint8_t channel, const std::string& text, uint64_t target = 0) {
        peer.Say(c2chat::kMessage, SChatLine{1, channel, text, target, ""});
    }
    static SChatMsgInfo HearOne(const Talker& talker) {
        // The batch must hold a single line. With an empty one, at(0) throws instead of reading
        // past the end.
        const auto batch = talker.chat->Hear<SChatBatch>(chat2c::kMessages);
        EXPECT_EQ(batch.messages.size(), 1u);
        return batch.messages.at(0);
    }
};

TEST_F(ChatServerTest, BelievesOnlyWhatTheGameKnows) {
    const Talker bertil = Join("Bertil");
    const Visit annika = Enter();
    Peer liar(*this, ports.chat);
    // The claims are an id of nobody, the id and name of Bertil from a second connection, and
    // Annika's id under another name. She is in the game, so that claim can fail only on its name.
    // Had one been believed, Bertil would hear "lies" before "hello".
    for (const SChatRegistration& claim :
         {Claim(5, "Ghost"), Claim(bertil.id, "Bertil"), Claim(servers.FindPlayer("Annika")->roleId, "Queen")}) {
        liar.Say(c2chat::kRegister, claim);
        Say(liar, kChatWorld, "lies");
    }
    Say(*bertil.chat, kChatFamily, "of no family");
    Say(*bertil.chat, 9, "on no channel");
    Say(*bertil.chat, kChatWorld, "hello");

    const SChatMsgInfo line = HearOne(bertil);
    EXPECT_EQ(line.text, "hello");
    EXPECT_EQ(line.senderLevel, 1);
    EXPECT_EQ(line.familyName, "");
    EXPECT_TRUE(HasHeardAll(bertil));

    servers.Dismiss("Bertil", "bedtime");
    EXPECT_TRUE(bertil.chat->Ends());
}

TEST_F(ChatServerTest, ALineReachesOnlyThoseForWhomItIsMeant) {
    const Talker bertil = Join("Bertil");
    const Talker merged = Join("Cilla", 3);
    const Talker foreign = Join("Doris", 2);
    // The target is set although the channel is the world. Doris on server 2 must not get the
    // line, so "to Doris" is the first thing she hears, while Cilla on server 3 shares the world
    // with server 1.
    Say(*bertil.chat, kChatWorld, "to the area", foreign.id);
    Say(*bertil.chat, kChatPrivate, "to Doris", foreign.id);

    EXPECT_EQ(HearOne(merged).text, "to the area");
    EXPECT_EQ(HearOne(foreign).text, "to Doris");
    // Asking for the private lines from id 0 on must not give Cilla the one meant for Doris.
    merged.chat->Say(c2chat::kChangeChannel, SChannelChange{1, kChatPrivate, 0});
    EXPECT_TRUE(HasHeardAll(merged));
}

TEST_F(ChatServerTest, WhoDoesNotReceiveGetsTheLatestLinesOnceWhenHeAsks) {
    const Talker bertil = Join("Bertil");
    bertil.chat->Say(c2chat::kReceiveChat, false);
    for (int i = 1; i <= 35; ++i) Say(*bertil.chat, kChatPrivate, std::to_string(i), bertil.id);
    EXPECT_TRUE(HasHeardAll(bertil));

    // The first request brings 30 of the 35 lines, ending with "35", so the oldest are left out.
    // The second asks from 0 again and must bring nothing.
    for (int i = 0; i < 2; ++i) bertil.chat->Say(c2chat::kChangeChannel, SChannelChange{1, kChatPrivate, 0});
    const auto batch = bertil.chat->Hear<SChatBatch>(chat2c::kMessages);
    ASSERT_EQ(batch.messages.size(), 30u);
    EXPECT_EQ(batch.messages.back().text, "35");
    EXPECT_TRUE(HasHeardAll(bertil));
}

TEST_F(ChatServerTest, AfterARestartNoNewLineIsTakenForAKnownOne) {
    const Talker bertil = Join("Bertil");
    Say(*bertil.chat, kChatPrivate, "before", bertil.id);
    const uint32_t known = bertil.chat->Hear<SChatBatch>(chat2c::kMessages).lastMessageId;

    ASSERT_TRUE(Start());
    clock.Pass(1000);
    const Talker cilla = Join("Cilla");
    cilla.chat->Say(c2chat::kReceiveChat, false);
    for (int i = 0; i < 2; ++i) Say(*cilla.chat, kChatPrivate, "after", cilla.id);
    // The id from before the restart is given as the last one known. If the numbers had begun anew
    // below it, the two new lines would count as old and be missing from the batch.
    cilla.chat->Say(c2chat::kChangeChannel, SChannelChange{1, kChatPrivate, known});
    EXPECT_EQ(cilla.chat->Hear<SChatBatch>(chat2c::kMessages).messages.size(), 2u);
}

TEST_F(ChatServerTest, TheWorldHearsNoFloodAndNobodyHearsWhatIsNotAllowed) {
    const Talker bertil = Join("Bertil");
    Say(*bertil.chat, kChatPrivate, "the ad min", bertil.id);
    Say(*bertil.chat, kChatPrivate, "two\nlines", bertil.id);
    Say(*bertil.chat, kChatCountry, "to those without a camp");
    // The lines before this one would have reached Bertil first if they had been let through. "too
    // soon" is sent with the clock unmoved, and "second" after 5000 ms.
    Say(*bertil.chat, kChatWorld, "first");
    Say(*bertil.chat, kChatWorld, "too soon");
    EXPECT_EQ(HearOne(bertil).text, "first");
    EXPECT_TRUE(HasHeardAll(bertil));
    clock.Pass(5000);
    Say(*bertil.chat, kChatWorld, "second");
    EXPECT_EQ(HearOne(bertil).text, "second");
}

TEST_F(ChatServerTest, StandInsGreetOnceAndAnswerWhoeverSpeaksToThem) {
    const Talker bertil = Join("Bertil");
    const Talker doris = Join("Doris", 2);
    for (int i = 0; i < 2; ++i) bertil.chat->Say(c2chat::kChangeChannel, SChannelChange{1, kChatWorld, 0});
    uint64_t standIn = 0;
    // Three greetings arrive, each in its own batch. The world was asked for twice, so HasHeardAll
    // below shows that they are not repeated, and that Doris on server 2 gets none.
    for (int i = 0; i < 3; ++i) standIn = HearOne(bertil).senderId;
    EXPECT_TRUE(HasHeardAll(bertil) && HasHeardAll(doris));

    Say(*bertil.chat, kChatPrivate, "Is anybody there?", standIn);
    // Bertil's own line comes back at once; the answer waits until the clock has moved by 2000 ms.
    EXPECT_EQ(HearOne(bertil).senderId, bertil.id);
    EXPECT_TRUE(HasHeardAll(bertil));
    clock.Pass(2000);
    EXPECT_EQ(HearOne(bertil).senderId, standIn);
    EXPECT_TRUE(HasHeardAll(doris));
}

}  // namespace
