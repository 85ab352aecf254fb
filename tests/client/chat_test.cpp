/*
 * Runs the client's chat against loopback servers in both directions: packets pushed to the client
 * must end up in its channels and lists, and what it sends must match byte for byte. The fixture
 * enters the game and joins the chat first, so its tests start connected. After pushing packets a
 * test waits for their effect, since later frames handle them.
 */
#include "common/data/head_table.h"
#include "common/data/npc_table.h"
#include "common/model/creature/creature_events.h"
#include "common/world/events.h"
#include "tests/client/loopback_peer.h"
#include "tests/client/online_test.h"

namespace {

class ChatTest : public OnlineTest {
protected:
    void SetUp() override {
        OnlineTest::SetUp();
        // Written before the game is entered. The world channel's test counts on both values:
        // level 2 opens the channel, and 5 is the pause between messages.
        SetIni("client_game.ini", "chat", "open_chat_level", "2");
        SetIni("client_game.ini", "chat", "send_cool", "5");
        ASSERT_TRUE(EnterGame() && JoinChat());
    }

    static CGameChatClt& Chat() { return *App()->Chat(); }
    static SChatMsgInfo Message(const std::string& text) {
        SChatMsgInfo message;
        message.senderName = "Mira";
        message.text = text;
        return message;
    }
};

TEST_F(ChatTest, AChannelKeepsItsNewestMessagesAndThePreviewFades) {
    for (uint32_t id = 1; id <= 31; ++id) {
        servers.SendChat(kRole, Bytes(chat2c::kMessages, SChatBatch{kChatPrivate, id, {Message(std::to_string(id))}}));
    }
    const SChatMsgMgr& channel = *Chat().GetChannel(kChatPrivate);
    // The last id shows that the earlier messages are in too. The channel keeps 30 of the 31, so
    // "1" is dropped and "2" comes to the front.
    ASSERT_TRUE(Await([&] { return channel.lastMessageId == 31; }));
    EXPECT_EQ(channel.messages.size(), 30u);
    EXPECT_EQ(channel.messages.front().text, "2");
    EXPECT_EQ(Chat().GetUnreadCount(), 10);

    Wait(30);
    EXPECT_EQ(Chat().GetPreview(), "[Private]Mira to you: 31");
    Wait(1);
    EXPECT_EQ(Chat().GetPreview(), "");
}

TEST_F(ChatTest, OfDamagedAnswersOnlyWholeRecordsAreKept) {
    servers.SendChat(kRole, Bytes(chat2c::kMessages, SChatBatch{5, 1, {Message("nowhere")}}));
    // The count promises 30000 messages, but one whole message and a stray string follow: only the
    // whole one is kept.
    servers.SendChat(kRole,
                     Bytes(chat2c::kMessages, kChatFamily, uint32_t{1}, int16_t{30000}, Message("whole"), "half"));
    servers.SendChat(kRole, Bytes(chat2c::kNearby, uint8_t{1}, SNearbyPlayer{1, 6, "of an earlier answer"}));
    servers.SendChat(kRole, Bytes(chat2c::kNearby, uint8_t{200}, SNearbyPlayer{1, 7, "East", 101, 0, 1, 9},
                                  SNearbyPlayer{1, 8, "Here", 2, 0, 0, 9}));
    // The first answer leaves one player, so more than one means that the second is in. It
    // replaces the list: two players, not three.
    ASSERT_TRUE(Await([] { return Chat().nearbyPlayers.size() > 1; }));

    EXPECT_EQ(Chat().GetChannel(kChatFamily)->messages.size(), 1u);
    ASSERT_EQ(Chat().nearbyPlayers.size(), 2u);
    EXPECT_EQ(Chat().nearbyPlayers[0].headPicture, ResFindNpc(101)->head);
    // One degree along the equator, in kilometres. A player at the very same place gets 0.1
    // instead of 0.
    EXPECT_NEAR(Chat().nearbyPlayers[0].distance, 111.32, 0.01);
    EXPECT_EQ(Chat().nearbyPlayers[1].headPicture, ResFindShowHead(2)->path);
    EXPECT_FLOAT_EQ(Chat().nearbyPlayers[1].distance, 0.1f);
}

TEST_F(ChatTest, TheWorldChannelAsksForALevelAndAPause) {
    EXPECT_FALSE(Chat().SendChatMsg(kChatWorld, "too green"));
    GetUser()->data.level = 2;
    EXPECT_TRUE(Chat().SendChatMsg(kChatWorld, "first"));
    Wait(4);
    EXPECT_FALSE(Chat().SendChatMsg(kChatWorld, "too soon"));
    EXPECT_FALSE(Chat().SendChatMsg(kChatPrivate, "to nobody"));
    Chat().SetPrivateInfo(7, "Mira");
    EXPECT_TRUE(Chat().SendChatMsg(kChatPrivate, "psst"));
    // The whisper went out 4 after "first", so the pause doesn't hold it back, but it begins the
    // pause anew: 8 after "first" is still too soon, 9 is enough.
    Wait(4);
    EXPECT_FALSE(Chat().SendChatMsg(kChatWorld, "the whisper has begun another pause"));
    Wait(1);
    EXPECT_TRUE(Chat().SendChatMsg(kChatWorld, "second"));
}

TEST_F(ChatTest, ANewLevelIsRegistered) {
    App()->SetChatLevel(7);
    Broadcast(EV_CreLevelUp, static_cast<CGameCreature*>(GetUser()), false, 0, 0, 0, 0);
    EXPECT_EQ(BytesOf(Packet()), Bytes(c2chat::kRegister, SChatRegistration{1, Player().roleId, kRole, 7, 0, "",
                                                                            GetUser()->profile.headId}));
}

TEST_F(ChatTest, ANewConnectionIsToldAllThatTheServerMustKnow) {
    LoopbackPeer server;
    java.Locate(48.5, 9.25);
    Settle();
    App()->SetChatInfo(server.Address().host, server.Address().port);
    // Tries are 30 seconds apart, so 31 are sure to cover one.
    ASSERT_TRUE(AwaitOverTime(31, [&] { return server.received.size() == 4; }));
    ASSERT_TRUE(App()->GetAroundBaiDu(9) && Await([&] { return server.received.size() == 5; }));

    const SChatRegistration player{1, Player().roleId, kRole, 1, 0, "", GetUser()->profile.headId};
    EXPECT_EQ(server.received, (std::vector{Bytes(int16_t{105}, true), Bytes(int16_t{103}, player), Bytes(int16_t{104}),
                                            Bytes(int16_t{106}, 48.5, 9.25), Bytes(int16_t{107}, uint16_t{9})}));
}

TEST_F(ChatTest, ItTriesAgainEveryThirtySeconds) {
    Chat().SetConnectTo(localserver::kHost, servers.GetPorts().chat);
    servers.SetReachable(Server::kChat, false);
    // The try at 30 fails, 35 + 24 = 59 stops just short of the next, and the one at 60 falls
    // within the last wait.
    Wait(35);
    servers.SetReachable(Server::kChat, true);
    Wait(24);
    EXPECT_FALSE(Chat().IsConnected());
    EXPECT_TRUE(AwaitOverTime(20, [this] { return Chat().IsConnected() && Player().inChat; }));
}

TEST(ChatDistance, IsANumberForOppositePoints) {
    for (double latitude = 0; latitude < 90; latitude += 0.37) {
        // Rounding can push the argument of an inverse sine or cosine past 1 here, and the
        // resulting NaN would fail the comparison. The distance is half the equator.
        EXPECT_NEAR(CGameChatClt::GetDistance(latitude, 0, -latitude, 180), 20037.5, 0.1) << latitude;
    }
}

}  // namespace
