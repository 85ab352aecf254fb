// Two real players meet in the duel hall.

#include "client/systems/lbs_client.h"

#include "client/scene/battle/battle_mode.h"
#include "client/scene/battle/map_client.h"
#include "client/systems/battle_client.h"
#include "client/ui/story/talk_layers.h"
#include "common/model/creature/npc.h"
#include "common/model/map/map.h"
#include "common/systems/hero/hero_container.h"
#include "localserver/areas.h"
#include "tests/client/online_test.h"
#include "tests/client/other_player.h"

namespace {

constexpr int kServer = localserver::kVeteransServer;
constexpr LineUp kTeam = {0, 1, 2, 3, 4};

class LbsClientTest : public OnlineTest {
protected:
    void SetUp() override {
        ASSERT_NO_FATAL_FAILURE(OnlineTest::SetUp());
        ASSERT_TRUE(ChooseServer(kServer) && BeginLogin() && AwaitGame());
    }

    static bool IsOpen(EFUNC_TYPE id) { return FindWindow(id) != nullptr; }
    static int FightsLeft() { return CGsLBSMgr::GetFightsLeft(*GetUser()); }
    // Ends with the waiting window open and the challenge taken from Bea's messages, so that the
    // next Challenge in the same test waits for a new one.
    bool Challenge(OtherPlayer& bea) {
        LBSSystem()->SetClickUser({bea.RoleId(), "Beatrix", kServer});
        LBSSystem()->Send_FightAsk(kTeam);
        return Await([] { return IsOpen(kFuncDuelWait); }) && Await([&] { return bea.Has(s2c_lbs::kChallenged); }) &&
               bea.Take(s2c_lbs::kChallenged) == Bytes(SDuelChallenge{true, GetUser()->GetDbId(), kRole, kServer});
    }
    // Names the client's player as the one addressed. The same body serves Bea's challenge and her
    // answer, so a challenge carries accepts as true as well.
    SDuelCall Call(bool accepts) const { return {accepts, GetUser()->GetDbId(), kServer, kTeam}; }
    // Needs a fight on the screen, since the current map is dereferenced. The way out is the one
    // that belongs to the map's type.
    void LeaveDuel() {
        CMap& map = *MapSystem()->GetCurMap();
        BattleModeOf(map.type).leave(map, SBattleMode::kLeaveToCity);
    }
};

TEST_F(LbsClientTest, AChallengeIsRefusedCancelledOrFought) {
    OtherPlayer bea(servers, "Beatrix", kServer);
    ASSERT_TRUE(Await([&] { return bea.IsPlaying(); }) && Settle());
    const int fights = FightsLeft();
    ASSERT_GT(fights, 0);

    ASSERT_TRUE(Challenge(bea));
    EXPECT_TRUE(Player().away);
    // An acceptance for an id that isn't waiting must not start a duel; the refusal right after it
    // is the one that has to take effect.
    bea.Say(c2s_lbs::kFightAnswer, SDuelCall{true, 4711, kServer, kTeam});  // nobody has asked for that
    bea.Say(c2s_lbs::kFightAnswer, Call(false));
    ASSERT_TRUE(Await([] { return !IsOpen(kFuncDuelWait); }) && AwaitReconnect());
    EXPECT_EQ(BoxText(), LanStringFind("LBSE_USER_GIVE_UP"));
    EXPECT_FALSE(Player().away);

    ASSERT_TRUE(Challenge(bea));
    LBSSystem()->Send_FightCancel();
    ASSERT_TRUE(Await([&] { return bea.Has(s2c_lbs::kFightCancelled); }) && AwaitReconnect());
    EXPECT_FALSE(IsOpen(kFuncDuelWait));
    bea.Say(c2s_lbs::kFightAnswer, Call(true));  // too late
    ASSERT_TRUE(Settle());
    EXPECT_FALSE(bea.IsAway());
    // Neither the refusal nor the cancellation may cost a fight. With 5 at the start there are
    // still 5 here, and 4 after the duel below.
    EXPECT_EQ(FightsLeft(), fights);

    ASSERT_TRUE(Challenge(bea));
    bea.Say(c2s_lbs::kFightAnswer, Call(true));
    ASSERT_TRUE(Await([] { return MapSystem()->GetCurMap() != nullptr; }));
    ASSERT_TRUE(Await([&] { return bea.Has(s2c_lbs::kFightRoomState); }));
    EXPECT_EQ(bea.Take(s2c_lbs::kFightRoomInfo), Bytes(int8_t{LBSFightRoom::kNoResult}));
    EXPECT_EQ(bea.Take(s2c_lbs::kFightRoomState), Bytes(U8{LBSFightRoom::kFight}));
    EXPECT_EQ(MapSystem()->GetCurMap()->type, kMapDuel);
    EXPECT_TRUE(GetUser()->lbs.fightRoom->IsFighting());
    Wait(5);
    // Leaving early loses the duel: a fight is used up, no fragments are gained, and the room's
    // result goes to Bea's side.
    LeaveDuel();
    ASSERT_TRUE(AwaitReconnect());
    EXPECT_EQ(FightsLeft(), fights - 1);
    EXPECT_EQ(GetUser()->lbs.fragments, 0);
    // The first room info was taken above, so this waits for the second one, which carries the
    // result.
    ASSERT_TRUE(Await([&] { return bea.Has(s2c_lbs::kFightRoomInfo); }));
    EXPECT_EQ(bea.Take(s2c_lbs::kFightRoomInfo), Bytes(int8_t{1}));  // Bea stands on the right
    EXPECT_EQ(bea.Take(s2c_lbs::kFightRoomState), Bytes(U8{LBSFightRoom::kDecided}));
    EXPECT_EQ(GetUser()->GetHeroes().GetHeroCount(), static_cast<int>(GetUser()->GetHeroes().Heroes().size()));
}

TEST_F(LbsClientTest, EachDuelThatHeBuysCostsItsPrice) {
    const int fights = FightsLeft();
    int diamonds = GetUser()->data.diamonds;
    const int most = GetUser()->GetMaxLBSBuyNum();
    ASSERT_GT(most, 0);
    // Runs most + 1 times: with a limit of 3, bought goes from 0 to 3, which makes four requests
    // of which three succeed.
    for (int bought = 0; bought <= most; ++bought) {  // the last one is refused
        // Read before each request, because the price may change with the number bought. For the
        // refused last one it has to be 0, or the expected sum would be too low.
        diamonds -= CGsLBSMgr::GetPrice(*GetUser());
        LBSSystem()->Send_BuyNum();
        ASSERT_TRUE(Settle());
    }
    EXPECT_EQ(FightsLeft(), fights + most);
    EXPECT_EQ(GetUser()->data.diamonds, diamonds);
    EXPECT_EQ(BoxText(), LanStringFind("VIP_USED_UP"));
}

TEST_F(LbsClientTest, AChallengeWaitsForTheEndOfABattle) {
    OtherPlayer bea(servers, "Beatrix", kServer);
    ASSERT_TRUE(Await([&] { return bea.IsPlaying(); }) && Settle());
    constexpr uint32_t kLastOfItsChapter = 5;
    const auto isTalking = [] { return Hud()->Child(CGameTalkLayer::kZ) != nullptr; };
    // Lets a challenge arrive during a campaign battle. The client must know the challenger at
    // once, but show the window only when the battle is over.
    const auto winWhileChallenged = [&](OtherPlayer& challenger) {
        ASSERT_TRUE(MapSystem()->Begin(2, kMapGeneral) && MapSystem()->Show());
        challenger.Say(c2s_lbs::kFightAsk, Call(true));
        ASSERT_TRUE(Await([] { return LBSSystem()->GetChallenger() != nullptr; }));
        EXPECT_FALSE(IsOpen(kFuncDuelAsk));
        // Announces a victory instead of fighting for it. The event names stage 5 although stage 2
        // is on the screen, because a chapter's last stage brings the talk that introduces the
        // next chapter.
        Broadcast(EVENT_PVE_OUT_BATTLE, GetUser(), kLastOfItsChapter, uint8_t{3}, int{kMapGeneral}, false, true, true);
        ASSERT_TRUE(Await([] { return IsOpen(kFuncDuelAsk); }));
        EXPECT_FALSE(IsOpen(kFuncCampaign) || isTalking()) << "the challenge takes their place";
    };
    // An ASSERT inside the lambda leaves only the lambda; this wrapper passes a fatal failure on
    // to the test.
    ASSERT_NO_FATAL_FAILURE(winWhileChallenged(bea));

    // One second more than the player has for an answer. The window then closes, the talk that was
    // held back begins, and Bea is told no.
    Wait(kLbsAnswerSeconds + 1);
    EXPECT_FALSE(IsOpen(kFuncDuelAsk) || LBSSystem()->GetChallenger());
    EXPECT_TRUE(AwaitOverTime(10, isTalking)) << "the next chapter is introduced only once";
    EXPECT_TRUE(Await([&] { return bea.Has(s2c_lbs::kFightAnswered); }));
    EXPECT_EQ(bea.Take(s2c_lbs::kFightAnswered), Bytes(false));

    // The talk has to be gone before the second round, which checks that none is shown.
    Hud()->RemoveChild(CGameTalkLayer::kZ);
    OtherPlayer corwyn(servers, "Corwyn", kServer);
    ASSERT_TRUE(Await([&] { return corwyn.IsPlaying(); }) && Settle());
    ASSERT_NO_FATAL_FAILURE(winWhileChallenged(corwyn));
    GetUser()->GetBattle().AddBattleStar(kLastOfItsChapter + 1, 3);
    // The extra 10 seconds cover the time in which the talk was allowed to appear in the first
    // round.
    Wait(kLbsAnswerSeconds + 10);
    EXPECT_FALSE(isTalking()) << "the player has won the next chapter's first stage meanwhile";
}

TEST_F(LbsClientTest, AChallengeEndsWithTheConnection) {
    OtherPlayer bea(servers, "Beatrix", kServer);
    ASSERT_TRUE(Await([&] { return bea.IsPlaying(); }) && Settle());
    bea.Say(c2s_lbs::kFightAsk, Call(true));
    ASSERT_TRUE(Await([] { return IsOpen(kFuncDuelAsk); }));
    ASSERT_TRUE(DropConnection() && AwaitReconnect());
    EXPECT_FALSE(IsOpen(kFuncDuelAsk) || LBSSystem()->GetChallenger());
}

// The player hasn't waited for the other server.
TEST_F(LbsClientTest, WhoBeginsABattleMeanwhileFightsNoDuel) {
    OtherPlayer bea(servers, "Beatrix", kServer);
    ASSERT_TRUE(Await([&] { return bea.IsPlaying(); }) && Settle());
    const auto beginBattle = [] { return MapSystem()->Begin(2, kMapGeneral) && MapSystem()->Show(); };
    LBSSystem()->SetClickUser({bea.RoleId(), "Beatrix", kServer});
    LBSSystem()->Send_FightAsk(kTeam);
    // The battle begins before the client has reached the duel's server, so the duel is called
    // off: Bea hears of it, and the player is back home with the battle's map still there.
    ASSERT_TRUE(beginBattle() && Await([&] { return bea.Has(s2c_lbs::kFightCancelled); }) && AwaitReconnect());
    EXPECT_TRUE(MapSystem()->GetCurMap() && !Player().away);
    MapSystem()->Leave();

    bea.Say(c2s_lbs::kFightAsk, Call(true));
    ASSERT_TRUE(Await([] { return LBSSystem()->GetChallenger() != nullptr; }));
    LBSSystem()->Send_FightAnswer(kTeam);
    ASSERT_TRUE(beginBattle() && Await([&] { return bea.Has(s2c_lbs::kFightAnswered); }) && AwaitReconnect());
    // Bea has received an answer this time, yet the campaign map must stay. The away mark may go a
    // little later than the reconnect, hence the wait.
    EXPECT_TRUE(Await([this] { return !Player().away; }) && MapSystem()->GetCurMap()->type == kMapGeneral);
    MapSystem()->Leave();
}

TEST_F(LbsClientTest, WhoComesToACancelledDuelGoesHomeAgain) {
    OtherPlayer bea(servers, "Beatrix", kServer);
    ASSERT_TRUE(Await([&] { return bea.IsPlaying(); }) && Settle());
    bea.Say(c2s_lbs::kFightAsk, Call(true));
    ASSERT_TRUE(Await([] { return LBSSystem()->GetChallenger() != nullptr; }));
    LBSSystem()->Send_FightAnswer(kTeam);
    // Bea may cancel only once the client is across; any sooner, and this would test a
    // cancellation on the way.
    ASSERT_TRUE(Await([] { return GameStage().GetSwitchState() == CGameStageGame::ESwitch::kAcross; }));
    bea.Say(c2s_lbs::kFightCancel, GetUser()->GetDbId(), int32_t{kServer});
    // Waits for the way back to begin before waiting for its end, since the link to the other
    // server is still up at first.
    ASSERT_TRUE(Await([] { return GameStage().IsReconnecting(); }) && AwaitReconnect());
    EXPECT_FALSE(Player().away);
    EXPECT_EQ(BoxText(), LanStringFind("LBSE_USER_GIVE_UP"));
}

TEST_F(LbsClientTest, ALostLinkInADuelLeavesTheRosterWhole) {
    const std::string before = servers.WholeUser(kRole);
    // Puts 30 above the low kServerIdBits bits, which stay 0; with 8 such bits the id would be
    // 7680. No OtherPlayer plays this role, so the servers have to provide the opponent, which
    // gets a longer wait.
    LBSSystem()->SetClickUser({uint64_t{30} << localserver::kServerIdBits, "Blackthorn", kServer});
    LBSSystem()->Send_FightAsk(kTeam);
    ASSERT_TRUE(AwaitOverTime(20, [] { return MapSystem()->GetCurMap() != nullptr; }));
    Wait(5);
    ASSERT_TRUE(DropConnection() && AwaitReconnect());
    ASSERT_TRUE(Await([] { return !MapSystem()->GetCurMap() && Hud(); }));
    EXPECT_EQ(GetUser()->GetHeroes().Heroes().front()->master, GetUser());
    // Only the length is compared, since the duel may change values such as the fights left, but
    // must not add or drop a hero.
    EXPECT_EQ(servers.WholeUser(kRole).size(), before.size());
}

}  // namespace
