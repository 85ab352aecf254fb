// What other players' clients make the servers say of the arena.

#include "client/systems/orvik_client.h"

#include "client/core/client_events.h"
#include "client/scene/battle/map_client.h"
#include "client/systems/battle_client.h"
#include "client/systems/world_boss_client.h"
#include "client/ui/framework/entrances.h"
#include "client/ui/framework/windows.h"
#include "common/model/creature/npc.h"
#include "common/model/user/user.h"
#include "common/systems/hero/hero_container.h"
#include "tests/client/ui/hub_test.h"

namespace {

// Hands messages directly to the client's systems, as if a server had sent them. So a test can
// choose their order and moment, which other players would decide in the real game.
class OrvikClientTest : public HubTest {
protected:
    // No frame runs here, so a test sees what the message alone has done, and nothing from the
    // local servers can come in between. The payload is a copy because the packet reads from a
    // buffer that can be written to.
    static void HearAtOnce(const MessageNumber& id, std::string payload) {
        qo_lib::QoPacket in;
        in.BeginRead(payload.data(), static_cast<int>(payload.size()));
        EXPECT_TRUE(OrvikSystem()->ProcessCmd(id, in));
    }
    void Hear(const MessageNumber& id, const std::string& payload) {
        HearAtOnce(id, payload);
        // Gives windows and boxes time to appear or go.
        Pass(100);
    }
    void Invite(const char* inviter, uint32_t roomId) {
        Hear(s2c_orvik::kInvited, Bytes(SOrvikInvitation{roomId, inviter, 3, kOrvikThree, 20}));
    }
};

TEST_F(OrvikClientTest, WhoAgreesToOneInvitationIsRidOfTheOthers) {
    Invite("Ann", 1);
    // The name is made of signs that could be taken for text markup. The box must show it as plain
    // text, with a blank for each semicolon, bar and hash.
    Invite("1;255;0;0;9999;Bob|#", 2);
    EXPECT_TRUE(Shows("1 255 0 0 9999 Bob   (level 20) invites you to a 3 vs 3 fight. Will you come?"));
    // Without a free fight the entry check refuses. One fight and heroes of level 20 then let the
    // player pass, so that the tap on OK can succeed.
    GetUser()->orvik.freeFights = 0;
    EXPECT_EQ(OrvikSystem()->CheckEnterWait(*GetUser()), kOrvikNoFightsLeft);
    GetUser()->orvik.freeFights = 1;
    for (CGameNpc* hero : GetUser()->GetHeroes().Heroes()) hero->data.level = 20;
    ASSERT_TRUE(TapText("BUTTON_OK"));
    Pass(100);
    // Ann's invitation came first and was still open, and agreeing to Bob's must take it away too.
    EXPECT_FALSE(Shows("Ann (level 20) invites you to a 3 vs 3 fight. Will you come?"));
    EXPECT_EQ(GetUser()->orvik.roomKind, kOrvikThree);
}

TEST_F(OrvikClientTest, ARoomJoinedDuringABattleOpensAfterIt) {
    // The battle has to be running before the room's messages arrive, because that is what delays
    // the window.
    ASSERT_TRUE(MapSystem()->Begin(1, kMapGeneral) && MapSystem()->Show());
    Broadcast(EV_HeroEnterMap);
    Frame();
    OrvikWaitRoom room;
    room.seatCount = 3;
    room.seats[0].userId = 1;
    room.seats[1].userId = GetUser()->GetDbId();
    Hear(s2c_orvik::kWaitInit, Bytes(room));
    // This agreement would open the room, but during a battle it is only remembered. The reconnect
    // below has to make the client forget it.
    Hear(s2c_orvik::kInviteAgree, Bytes(kOrvikOk));
    GetUser()->OnReConnect();  // the player left that room with the old connection
    EXPECT_FALSE(OrvikSystem()->EnterWaitRoom());
    // Agreed again after the reconnect, so there is once more a room to enter. It must wait until
    // the broadcast below tells the end of the battle.
    Hear(s2c_orvik::kInviteAgree, Bytes(kOrvikOk));
    EXPECT_FALSE(FindWindow(kFuncOrvikWait));
    Broadcast(EVENT_PVE_OUT_BATTLE, GetUser(), 1u, uint8_t{0}, int{kMapGeneral}, false, false, true);
    EXPECT_TRUE(Await([] { return FindWindow(kFuncOrvikWait) != nullptr; }));
    EXPECT_FALSE(FindWindow(kFuncCampaign)) << "the room takes its place";
    // A second window of the arena on top, to show that being kicked closes both.
    ASSERT_TRUE(OpenWindow(kFuncOrvikHeroes));
    Hear(s2c_orvik::kKicked, "");
    EXPECT_FALSE(FindWindow(kFuncOrvikWait) || FindWindow(kFuncOrvikHeroes));
    EXPECT_TRUE(Shows("ORVIKE_BEEN_KICK"));
}

TEST_F(OrvikClientTest, ALateAnswerOpensNoHallOrLairThatThePlayerHasLeft) {
    GetUser()->data.level = 60;
    Enter(kFuncOrvik);
    ASSERT_TRUE(FindWindow(kFuncOrvik));
    FindWindow(kFuncOrvik)->CloseUI();
    // The player left while an answer was due, so the client drops one answer. The next one was
    // not asked for and opens the hall again, which shows that only one is dropped.
    HearAtOnce(s2c_orvik::kEnterHall, Bytes(kOrvikOk));
    EXPECT_FALSE(FindWindow(kFuncOrvik));
    HearAtOnce(s2c_orvik::kEnterHall, Bytes(kOrvikOk));
    EXPECT_TRUE(FindWindow(kFuncOrvik)) << "unasked";

    // Builds the payload anew for each call, since the packet reads from a local buffer.
    const auto hearOfTheBoss = [] {
        std::string payload = Bytes(SWorldBossWait());
        qo_lib::QoPacket in;
        in.BeginRead(payload.data(), static_cast<int>(payload.size()));
        return WorldBossSystem()->ProcessCmd(s2c_world_boss::kWaitInfo, in);
    };
    ASSERT_TRUE(hearOfTheBoss() && FindWindow(kFuncWorldBoss)) << "unasked";
    // The request goes out before the window closes, so the answer that follows is a late one and
    // must not open the window again.
    WorldBossSystem()->Send_OpenWorldBoss();
    FindWindow(kFuncWorldBoss)->CloseUI();
    EXPECT_TRUE(hearOfTheBoss());
    EXPECT_FALSE(FindWindow(kFuncWorldBoss));
}

TEST_F(OrvikClientTest, WhoIsSentAwayIsBackInTheHall) {
    GetUser()->data.level = 60;
    Hear(s2c_orvik::kWaitInit, Bytes(OrvikWaitRoom(kOrvikThree)));
    ASSERT_TRUE(FindWindow(kFuncOrvikWait));
    // The hall must take the room's place within the message itself, without waiting for a frame.
    HearAtOnce(s2c_orvik::kKicked, "");
    EXPECT_TRUE(FindWindow(kFuncOrvik) && !FindWindow(kFuncOrvikWait));

    // Without a room there is nothing to show, so the window must refuse to open.
    GetUser()->orvik.waitRoom.reset();  // as before the player is in the world
    EXPECT_FALSE(OpenWindow(kFuncOrvikWait));
}

// The caption changes when the answer comes, and a player who waits for that taps again.
TEST_F(OrvikClientTest, ASecondTapInTheWaitRoomDoesNotUndoTheFirst) {
    GetUser()->data.level = 60;
    // The owner sits in seat 0 and starts the fight, a guest sits in seat 1 and reports ready.
    // Both use a button whose meaning changes with the answer.
    for (const bool isOwner : {true, false}) {
        const int own = isOwner ? 0 : 1;
        OrvikWaitRoom joined(kOrvikThree);
        joined.seats[own].userId = GetUser()->GetDbId();
        joined.seats[1 - own].userId = 1;
        joined.seats[1].state = kSeatNotReady;
        Hear(s2c_orvik::kWaitInit, Bytes(joined));
        const engine::Node* button =
            FindShownText(*engine::RunningScene(), LanStringFind(isOwner ? "UI_ORVIK_START" : "UI_ORVIK_READY"));
        ASSERT_TRUE(button);
        Pass(600);

        const engine::Vec2 place = button->ToWorld(button->Middle());
        // Counts what has reached the servers since the last count, so the first call also
        // includes the press and lift before it.
        const auto tap = [&] {
            host.Tap(place);
            return isOwner ? TakeSent(c2s_orvik::kStartFight) : TakeSent(c2s_orvik::kChangeState);
        };
        OrvikWaitRoom& room = *GetUser()->orvik.waitRoom;
        // The room is changed first and announced afterwards, as an answer would do it.
        room.isStarting = isOwner;
        room.seats[1].state = kSeatReady;
        const auto hear = [&room] { Broadcast(EV_OrvikWaitChangeOwner, &room); };
        // The answer comes while the finger is down. Neither this lift nor a tap 325 ms later may
        // send anything, for the player still means the old caption.
        host.Press(place);
        hear();
        host.Lift(place);
        Pass(325);
        EXPECT_EQ(tap(), 0);
        Pass(600);
        // The button's state is the same as before, so this news must not start the delay again,
        // and the tap that follows counts.
        hear();  // of something else
        EXPECT_EQ(tap(), 1);
        FindWindow(kFuncOrvikWait)->CloseUI();
    }
}

}  // namespace
