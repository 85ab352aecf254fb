// The player's mines and plunders, against the local servers.

#include "client/systems/mining_client.h"

#include "client/core/client_events.h"
#include "client/scene/battle/map_client.h"
#include "client/ui/kit/adaptive_desc.h"
#include "common/model/creature/npc.h"
#include "common/protocol/mining.h"
#include "common/systems/hero/hero_container.h"
#include "localserver/areas.h"
#include "tests/client/online_test.h"

namespace {

constexpr uint64_t kMinute = 60'000;
// The gaps are deliberate: a mine closes them up, as the first test checks.
constexpr LineUp kTwoHeroes = {5, kNoHero, 6, kNoHero, kNoHero};

class MiningOnlineTest : public OnlineTest {
protected:
    // On this server the player is strong enough for the hall. The plain EnterGame gives one who
    // is not.
    bool Enter() { return ChooseServer(localserver::kVeteransServer) && BeginLogin() && AwaitGame(); }
    bool LogInAgain() {
        ExitApp();
        return RestartServers() && Enter();
    }
    bool EnterHall() {
        MiningSystem()->Send_EnterHall();
        return Settle();
    }
    bool Open(const LineUp& heroes) {
        MiningSystem()->Send_OpenMining(CGsMiningInfoOne::kGold, 0, heroes);
        return Settle();
    }
    // Plays a whole fight without its battle: it enters, lets one side fall, reports the outcome
    // and leaves.
    bool Fight(const LineUp& heroes, bool win) {
        MiningSystem()->Send_EnterFight(heroes);
        // The servers refuse a line-up by opening no map, so false can mean that there was no
        // fight at all.
        if (!Settle() || !MapSystem()->GetCurMap()) return false;
        for (int place = 0; place < kLineUpSize; ++place) {
            // Places may be empty, which gives null, and heroes who are dead already must not die
            // twice.
            CGameNpc* fallen = win ? Mining().GetEnemy(place) : App()->selfFightHeroes[place].Get();
            if (fallen && !fallen->IsDead()) fallen->Die(nullptr, 0);
        }
        // The outcome is reported while the fight is still there, before Leave takes the map away.
        MiningSystem()->Send_PlunderFight();
        MapSystem()->Leave();
        return Settle();
    }
    // Tells whether the client is still waiting for a reply that it asked for.
    static bool Waits() { return !App()->Link().AwaitedReplies().IsEmpty(); }
    static CUserMiningInfo& Mining() { return GetUser()->GetMining(); }
    static EStayState StayOf(int slot) { return GetUser()->GetHeroes().GetHero(slot)->stayState; }
};

TEST_F(MiningOnlineTest, AMineWorksThroughANightAndPaysOnce) {
    ASSERT_TRUE(Enter() && Open(kTwoHeroes));
    const CGsMiningInfoOne& mine = Mining().mines[0];
    // The heroes of places 0 and 2 have moved up to places 0 and 1.
    EXPECT_EQ(mine.heroSlots, (LineUp{5, 6, kNoHero, kNoHero, kNoHero}));
    EXPECT_TRUE(StayOf(5) == kStayMining && StayOf(7) == kStayFree);
    ASSERT_TRUE(Open(kTwoHeroes));  // they are away
    // Heroes who are digging cannot open a second mine.
    EXPECT_TRUE(Mining().mines[1].IsEmpty());
    // Hero 5 is replaced by 7 while 6 stays, so 5 must become free again.
    MiningSystem()->Send_ChangeHero(mine.id, {6, 7, kNoHero, kNoHero, kNoHero});
    ASSERT_TRUE(Settle());
    EXPECT_TRUE(StayOf(5) == kStayFree && StayOf(7) == kStayMining);

    ASSERT_TRUE(LogInAgain());
    // The mine and the state of its heroes are both stored.
    EXPECT_TRUE(StayOf(6) == kStayMining && StayOf(7) == kStayMining);
    // Read anew, since the login has loaded the mines again.
    const uint32_t mineId = Mining().mines[0].id;
    const int gold = GetUser()->data.money;
    MiningSystem()->Send_MiningReward(mineId);  // too early
    ASSERT_TRUE(Settle());
    EXPECT_EQ(GetUser()->data.money, gold);

    // The jump in time makes the client reconnect first. Only then can the hall be asked for the
    // mine's reward as it stands after eleven minutes.
    clock.Pass(11 * kMinute);
    ASSERT_TRUE(AwaitReconnect() && EnterHall());
    // Noted before the claim, because the claim empties the mine.
    const int yield = static_cast<int>(Mining().mines[0].reward);
    EXPECT_GT(yield, 1000);
    // Both claims go out before an answer arrives, yet the money rises by one yield.
    for (int i = 0; i < 2; ++i) MiningSystem()->Send_MiningReward(mineId);
    ASSERT_TRUE(Settle() && EnterHall());
    EXPECT_EQ(GetUser()->data.money, gold + yield);
    EXPECT_TRUE(Mining().mines[0].IsEmpty() && StayOf(6) == kStayFree);

    // A stranger has raided the mine, and the details of the fights are sent on request.
    MiningSystem()->Send_GetPlunderList();
    ASSERT_TRUE(Settle());
    // A reference, so the fights that arrive with the later answer can be seen through it. A time
    // of 0 marks an empty entry, hence there was one visit.
    const CPlunderInfo& visit = Mining().plunders[0];
    EXPECT_TRUE(visit.time != 0 && !visit.name.empty() && Mining().plunders[1].time == 0);
    MiningSystem()->Send_GetPlunderFight(visit.id);
    ASSERT_TRUE(Settle() && !visit.fights.empty());
    // The two heroes who were in the mine, 6 and 7.
    EXPECT_EQ(visit.fights[0].defenders.size(), 2u);
}

TEST_F(MiningOnlineTest, WhoEntersTheHallWaitsForItsMinesButNotForLaterNews) {
    ASSERT_TRUE(Enter() && OpenWindow(kFuncMining));
    EXPECT_TRUE(Waits());
    ASSERT_TRUE(Settle());
    EXPECT_FALSE(Waits());
    // This makes the window ask for the hall a second time, as the count below shows, but without
    // keeping the player waiting.
    Broadcast(CEV_USER_UPDATED);
    EXPECT_FALSE(Waits());
    EXPECT_EQ(TakeSent(c2s_mining::kEnterHall), 2);
}

TEST_F(MiningOnlineTest, WhoIsTooWeakForTheHallDoesNotWaitForIt) {
    ASSERT_TRUE(EnterGame());
    MiningSystem()->Send_EnterHall();
    // The refusal ends the waiting just as a success would, and a box tells the player why.
    EXPECT_TRUE(Waits() && Settle());
    EXPECT_FALSE(Waits() || BoxText().empty());
}

TEST_F(MiningOnlineTest, AMineIsDoneWhileHeLooksAtTheNextPage) {
    ASSERT_TRUE(Enter() && Open(kTwoHeroes) && OpenWindow(kFuncMining) && Settle());
    // Only the client's copy is changed, to end in three seconds, and the true time is kept. If
    // that value returns, the client must have asked the servers again.
    const uint32_t end = std::exchange(Mining().mines[0].endTime, GetServerTime() + 3);
    // Makes the window take over the changed time before the page is turned.
    Broadcast(CEV_MINING_HALL);
    constexpr int kNext = 22;
    Tap(*FindWindow(kFuncMining)->Find(kNext));
    EXPECT_TRUE(AwaitOverTime(6, [end] { return Mining().mines[0].endTime == end; }));  // the hall has asked
}

TEST_F(MiningOnlineTest, WoundsStayOnBothSidesUntilThePlunderIsWon) {
    ASSERT_TRUE(Enter());
    const int plunders = CGsMiningMgr::GetPlundersLeft(*GetUser());
    MiningSystem()->Send_SearchMining();
    ASSERT_TRUE(Settle() && Mining().plunder.targetId != 0);
    // One weak hero is enough to refuse the whole line-up, although hero 0 is fit.
    ASSERT_FALSE(Fight({15, 0, kNoHero, kNoHero, kNoHero}, false));  // the first is too weak for a mine
    EXPECT_EQ(MapSystem()->GetCurMap(), nullptr);
    ASSERT_TRUE(Fight({3, kNoHero, 4, kNoHero, kNoHero}, false));
    ASSERT_TRUE(EnterHall());
    EXPECT_TRUE(Mining().heroStates.states[3].dead && Mining().heroStates.states[4].dead);
    // Hero 3 fell in the last fight and cannot enter again, even beside a fit one.
    MiningSystem()->Send_EnterFight({3, 0, kNoHero, kNoHero, kNoHero});
    ASSERT_TRUE(Settle());
    EXPECT_EQ(MapSystem()->GetCurMap(), nullptr);

    ASSERT_TRUE(Fight({0, 1, kNoHero, kNoHero, kNoHero}, true));
    // Two fights were fought but just one plunder is used up, since the lost fight does not count.
    EXPECT_EQ(CGsMiningMgr::GetPlundersLeft(*GetUser()), plunders - 1);
    // A copy, because the login below replaces the data it comes from.
    const CSelfPlunderInfo::Reward reward = Mining().plunder.reward;
    EXPECT_GT(reward.amount, 0);
    MiningSystem()->Send_SearchMining();  // not before the player has claimed it
    ASSERT_TRUE(LogInAgain() && EnterHall());
    EXPECT_EQ(Mining().plunder.reward.amount, reward.amount);
    // Still no target, so the search above was refused while the reward was waiting.
    EXPECT_EQ(Mining().plunder.targetId, 0u);

    const int diamonds = GetUser()->data.diamonds;
    // Claimed twice in a row, paid once.
    for (int i = 0; i < 2; ++i) MiningSystem()->Send_PlunderReward();
    ASSERT_TRUE(Settle());
    EXPECT_TRUE(Mining().plunder.reward.IsEmpty());
    EXPECT_EQ(GetUser()->data.diamonds, diamonds + reward.diamonds);
}

TEST_F(MiningOnlineTest, AReportThatWasLostIsToldAgain) {
    ASSERT_TRUE(Enter());
    MiningSystem()->Send_SearchMining();
    ASSERT_TRUE(Settle());
    MiningSystem()->Send_EnterFight({0, 1, kNoHero, kNoHero, kNoHero});
    ASSERT_TRUE(Settle() && MapSystem()->GetCurMap());
    // All the enemies fall, so the report below is that of a won fight.
    for (int place = 0; place < kLineUpSize; ++place) {
        if (Mining().GetEnemy(place)) Mining().GetEnemy(place)->Die(nullptr, 0);
    }
    MiningSystem()->Send_PlunderFight();
    // The connection drops right after the report, before anything has settled. The reward can
    // then arrive only if the outcome is told again after the reconnect.
    ASSERT_TRUE(DropConnection() && AwaitReconnect());
    MapSystem()->Leave();
    EXPECT_FALSE(Mining().plunder.reward.IsEmpty());
}

TEST_F(MiningOnlineTest, AnOutcomeThatTheServersIgnoreDoesNotEndTheNextFight) {
    constexpr LineUp kTeam = {0, 1, kNoHero, kNoHero, kNoHero};
    ASSERT_TRUE(Enter());
    MiningSystem()->Send_SearchMining();
    ASSERT_TRUE(Settle());
    MiningSystem()->Send_EnterFight(kTeam);
    ASSERT_TRUE(Settle() && MapSystem()->GetCurMap());
    // The first report ends the fight, so the servers have no use for the second. No enemy has
    // fallen, so there is no victory and the same target can be fought again.
    for (int i = 0; i < 2; ++i) {
        MiningSystem()->Send_PlunderFight();
        ASSERT_TRUE(Settle());
    }
    MapSystem()->Leave();

    MiningSystem()->Send_EnterFight(kTeam);
    ASSERT_TRUE(Settle() && MapSystem()->GetCurMap());
    // Reconnecting is the moment when an unanswered report is told again. One left over from the
    // first fight would end this one here, before its enemies fall.
    ASSERT_TRUE(DropConnection() && AwaitReconnect() && Settle());
    for (int place = 0; place < kLineUpSize; ++place) {
        if (Mining().GetEnemy(place)) Mining().GetEnemy(place)->Die(nullptr, 0);
    }
    MiningSystem()->Send_PlunderFight();
    MapSystem()->Leave();
    ASSERT_TRUE(Settle());
    // The reward shows that the second fight was still running and that its own outcome counted.
    EXPECT_FALSE(Mining().plunder.reward.IsEmpty());
}

TEST_F(MiningOnlineTest, WhatHeHasWonComesBeforeAnyButton) {
    ASSERT_TRUE(Enter());
    MiningSystem()->Send_SearchMining();
    ASSERT_TRUE(Settle() && Fight({0, 1, kNoHero, kNoHero, kNoHero}, true));
    ASSERT_TRUE(OpenWindow(kFuncMining) && Settle());
    // The rules are recognized by the type of their node among the window's direct children.
    const auto hasRules = [] {
        for (const auto& child : FindWindow(kFuncMining)->Children()) {
            if (dynamic_cast<CGameAdaptiveDesc*>(child.Get())) return true;
        }
        return false;
    };
    // The same button does two things: while a reward waits, the tap claims it and shows no rules.
    // Once that is over, the second tap opens them.
    ASSERT_TRUE(TapText("mining_back_11") && Settle());
    EXPECT_TRUE(Mining().plunder.reward.IsEmpty() && !hasRules());
    Pass(1200);  // it rises
    ASSERT_TRUE(Settle() && TapText("mining_back_11"));
    EXPECT_TRUE(hasRules());
}

// "For how long?" takes the place of "What to dig for?".
TEST_F(MiningOnlineTest, AHastySecondTapDoesNotAnswerTheNextQuestion) {
    ASSERT_TRUE(Enter() && OpenWindow(kFuncMining) && Settle() && TapText("UI_MINING_ZHANLIN"));
    Pass(700);
    const engine::Node& gold = *FindShownText(*Hud(), LanStringFind("mining_choose1_46"));
    // Remembered as a point, since the text itself goes away with the first tap.
    const engine::Vec2 place = gold.ToWorld(gold.Middle());
    // The first tap brings the second question. The next comes 375 ms later and must be ignored,
    // so the question still shows; the third, 750 ms after the first, answers it.
    for (const bool isNext : {true, true, false}) {
        host.Tap(place);
        Pass(375);
        EXPECT_EQ(Shows("mining_choose2_42"), isNext);
    }
}

TEST_F(MiningOnlineTest, PlundersAreBoughtUpToTheVipLevel) {
    ASSERT_TRUE(Enter());
    const int left = CGsMiningMgr::GetPlundersLeft(*GetUser());
    const int price = CGsMiningMgr::GetNeedBuyGold(*GetUser());
    const int diamonds = GetUser()->data.diamonds;
    int bought = 0;
    // The check comes first, so a refusal is not counted as a purchase. The bound of 20 keeps the
    // loop from running on if the limit never came.
    while (CGsMiningMgr::CheckCanBuy(*GetUser()) == kMiningOk && ++bought < 20) {
        MiningSystem()->Send_BuyTime();
        ASSERT_TRUE(Settle());
        // The price was read before the first purchase, so it is compared with that one alone.
        if (bought == 1) EXPECT_EQ(GetUser()->data.diamonds, diamonds - price);
    }
    EXPECT_EQ(CGsMiningMgr::GetPlundersLeft(*GetUser()), left + bought);
    // One more is sent although the check already says no, and the number must stay the same.
    MiningSystem()->Send_BuyTime();
    ASSERT_TRUE(Settle());
    EXPECT_EQ(CGsMiningMgr::GetPlundersLeft(*GetUser()), left + bought);
}

}  // namespace
