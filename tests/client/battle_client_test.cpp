// The campaign against the local servers, without its windows: the player's record on both ends, whatever happens to
// the connection.

#include "client/systems/battle_client.h"

#include "client/scene/battle/map_scene.h"
#include "common/data/resources.h"
#include "common/model/creature/npc.h"
#include "common/model/item/bags.h"
#include "common/systems/hero/hero_container.h"
#include "common/world/events.h"
#include "common/world/world.h"
#include "tests/client/stage_fight_test.h"

namespace {

using localserver::Gift;

class CampaignTest : public StageFightTest {
protected:
    // Restarting the servers as well means that the second record can come only from what they
    // have kept, not from anything left in the client.
    void ExpectSameAtTheNextLogin() {
        const auto record = [] {
            return std::make_tuple(Battle().GetBattleStar(1), Battle().GetBattleStar(2), Plays(1), Plays(2),
                                   Battle().nextGeneral, Stamina(), GetUser()->GetLevel());
        };
        const auto before = record();
        ExitApp();
        ASSERT_TRUE(RestartServers() && EnterGame());
        EXPECT_EQ(before, record());
    }
};

TEST_F(CampaignTest, AWinBringsBothEndsOnByOneStage) {
    const int stamina = Stamina();
    const int money = GetUser()->data.money;
    ASSERT_TRUE(Enter(1));
    EXPECT_EQ(Stamina(), stamina - 1);
    EXPECT_TRUE(MapSystem()->GetCurScene());
    std::vector<int> sides;
    for (CGameCreature* creature : Map()->GetCreatures()) sides.push_back(ObjectCast<CGameNpc>(creature)->side);
    EXPECT_EQ(std::count(sides.begin(), sides.end(), 0), 3);
    EXPECT_EQ(std::count(sides.begin(), sides.end(), 1), 1);

    // The server refuses the report of a fight that is too short, so time has to pass before a
    // result is shown.
    clock.Pass(60'000);
    const SBattleMode::SResult result = BattleModeOf(kMapGeneral).result(*Map());
    EXPECT_EQ(result.heroes.size(), 3u);
    // The gold is already fixed at the entry, so it is read from there before the report goes out.
    const int gold = Battle().enterValues[SBattleEntry::kGold];
    ShowResult(2);
    // No answer has come yet, so the win must not be in the record.
    EXPECT_EQ(Battle().GetBattleStar(1), 0);
    Settle();
    EXPECT_EQ(GetUser()->GetLevel(), result.level);
    EXPECT_EQ(GetUser()->data.money, money + gold);
    // At least this many, because the bags may have held some of the item before.
    for (const SReward& item : result.items) EXPECT_GE(GetUser()->GetBags().GetItemCount(item.ItemId()), item.count);

    struct : qo_lib::QoObject {
        void Hear(int shown, int, bool, int) { stage = shown; }
        int stage = 0;
    } heard;
    Listen(CEV_BATTLE_LEFT, &heard, &decltype(heard)::Hear);
    Leave();
    EXPECT_EQ(heard.stage, 2);
    EXPECT_FALSE(Map());
    EXPECT_TRUE(Await([] { return Hud() != nullptr; }));
    EXPECT_EQ(Battle().GetBattleStar(1), 2);
    EXPECT_EQ(Battle().nextGeneral, 2u);
    EXPECT_EQ(BattleSystem()->CheckCanFight(GetUser(), 1), kBattleWonBefore);
    ExpectSameAtTheNextLogin();
}

TEST_F(CampaignTest, ALostFightCostsTheEntryAlone) {
    const int stamina = Stamina();
    ASSERT_TRUE(Enter(1));
    // No stars means a defeat. The stamina paid at the entry stays spent, but no play is counted.
    ShowResult(0);
    Leave();
    EXPECT_EQ(Stamina(), stamina - 1);
    EXPECT_EQ(Plays(1), 0);
    ExpectSameAtTheNextLogin();
}

TEST_F(CampaignTest, AFightOutlastsTheConnectionAndCountsOnce) {
    // The win and the leaving each fall before or after the reconnect. Leaving before the win
    // isn't a case, as there would be nothing to report.
    const struct { bool winsBefore, leavesBefore; } cases[] = {{false, false}, {true, false}, {true, true}};
    // Stage 2 can't be entered until stage 1 has been won.
    ASSERT_TRUE(Win(1));
    for (const auto& [winsBefore, leavesBefore] : cases) {
        const int plays = Plays(2);
        ASSERT_TRUE(Enter(2));
        // The pointer is kept to show later that the reconnect leaves the same object in the fight
        // and in the user's heroes, not a copy.
        const CGameNpc* hero = GetUser()->GetHeroes().GetHero(0);
        const int32_t maxHp = hero->data.Value(kAttrMaxHp);
        const uint32_t heroId = hero->GetObjId();
        // A hero built anew from the server's record wouldn't have just 7 left, so the value shows
        // whether the fight was kept.
        const_cast<CGameNpc*>(hero)->data.hp = 7;
        // Nobody moves, otherwise the hero would lose the rest during a slow reconnect.
        for (CGameCreature* fighter : Map()->GetCreatures()) ObjectCast<CGameNpc>(fighter)->ClearAI();
        clock.Pass(60'000);
        ASSERT_TRUE(DropConnection());
        if (winsBefore) ShowResult(3);
        if (leavesBefore) Leave();
        ASSERT_TRUE(AwaitReconnect());
        if (!leavesBefore) {
            EXPECT_EQ(Map()->FindCreById(heroId), hero);
            EXPECT_EQ(hero->data.hp, 7);
            EXPECT_EQ(hero->data.Value(kAttrMaxHp), maxHp);
            EXPECT_EQ(GetUser()->GetHeroes().GetHero(0), hero);
        }
        if (!winsBefore) ShowResult(3);
        Settle();
        if (!leavesBefore) Leave();
        Settle();
        // However often the report was sent, it counts as one play.
        EXPECT_EQ(Plays(2), plays + 1);
        EXPECT_EQ(Battle().GetBattleStar(2), 3);
    }
    ExpectSameAtTheNextLogin();
}

TEST_F(CampaignTest, AReportThatGoesDownWithTheConnectionIsSentAgain) {
    ASSERT_TRUE(Enter(1));
    clock.Pass(60'000);
    const int money = GetUser()->data.money;
    // Only the servers' end is cut, so the client sends its report into a connection that is
    // already dead.
    ASSERT_TRUE(servers.Drop(kRole));
    ShowResult(3);  // the client hasn't noticed yet
    // Makes sure of the case under test: had the client noticed the loss already, the report would
    // have waited for the reconnect.
    ASSERT_FALSE(GameStage().IsReconnecting());
    ASSERT_TRUE(AwaitOverTime(80, [money] { return GetUser()->data.money > money; }) && AwaitReconnect());
    Leave();
    const int won = GetUser()->data.money;
    // The report has been answered by now, so another reconnect must not send it again or pay for
    // it twice.
    ASSERT_TRUE(DropConnection() && AwaitReconnect());
    EXPECT_EQ(GetUser()->data.money, won);
    EXPECT_EQ(Plays(1), 1);
}

TEST_F(CampaignTest, AFightThatBeginsOverALostConnectionHasItsOwnTeam) {
    constexpr LineUp kTeam = {2, 1, kNoHero, kNoHero, kNoHero};
    ASSERT_TRUE(DropConnection());
    // Both requests are made without a connection. The record that comes with the reconnect must
    // not put an older line-up over this one.
    BattleSystem()->SenderSaveLineup(kMapGeneral, kTeam);
    ASSERT_EQ(BattleSystem()->EnterBattle(1, kMapGeneral, {kTeam, {}}), kBattleOk);
    ASSERT_TRUE(AwaitReconnect() && Map());
    EXPECT_EQ(Battle().lineUps[UserBattle::kGeneral], kTeam);
}

TEST_F(CampaignTest, ALateAnswerToAnotherEntryBuildsNothing) {
    ASSERT_EQ(BattleSystem()->EnterBattle(1, kMapGeneral, {{0, 1, 2, kNoHero, kNoHero}, {}}), kBattleOk);
    // An answer for stage 2 while stage 1 is awaited. It is handed straight to the system, so it
    // arrives before the real one.
    Result<EBattleError, SBattleEntry> late;
    late.value.stageId = 2;
    qo_lib::QoPacket in(64);
    in.BeginWrite();
    late.Serialize(in);
    // Goes back to the start of what was written, so that ProcessCmd can read it.
    in.BeginRead();
    BattleSystem()->ProcessCmd(s2c_battle::kEntered, in);
    EXPECT_FALSE(Map());
    ASSERT_TRUE(Settle() && Map());
    EXPECT_EQ(Map()->stage->id, 1);
}

TEST_F(CampaignTest, TheHelpHeroAndGapsStayOutOfWhatTheServerKeeps) {
    ASSERT_EQ(BattleSystem()->SenderSaveLineup(kMapGeneral, {2, kNoHero, 0, CHeroContainer::kHelpHeroIndex, kNoHero}),
              kBattleOk);
    // The gap is closed at once, and the borrowed hero stays as 999 on the client. After the next
    // login he is missing, because the server keeps only 2 and 0.
    EXPECT_EQ(Battle().lineUps[0], (LineUp{2, 0, 999, kNoHero, kNoHero}));
    // There is no line-up for a map type of 3, so nothing is sent or stored.
    EXPECT_EQ(BattleSystem()->SenderSaveLineup(3, kEmptyLineUp), kBattleUnknown);
    Settle();
    ExitApp();
    ASSERT_TRUE(RestartServers() && EnterGame());
    EXPECT_EQ(Battle().lineUps[0], (LineUp{2, 0, kNoHero, kNoHero, kNoHero}));
}

TEST_F(CampaignTest, SweepsPurchasesAndChestsAreGrantedAsAnswered) {
    // Plenty of stamina, so that running out of it can't stop the many fights and sweeps below.
    ASSERT_TRUE(servers.Give(kRole, Gift::kStamina, 900) && servers.Give(kRole, Gift::kVipPoints, 10000) && Settle());
    for (int32_t stage = 1; stage <= 5; ++stage) ASSERT_TRUE(Win(stage)) << stage;
    ASSERT_TRUE(Enter(101, kMapElite));
    for (CGameCreature* creature : Map()->GetCreatures()) {
        // The opponents must begin with full health, measured against their final maximum.
        if (ObjectCast<CGameNpc>(creature)->side != 0) EXPECT_EQ(creature->data.hp, creature->data.Value(kAttrMaxHp));
    }
    clock.Pass(60'000);
    ShowResult(3);
    Leave();
    Settle();

    const int tickets = GetUser()->GetBags().GetItemCount(GetRaidsId());
    const int wisdom = GetUser()->GetBags().GetItemCount(2001);
    ASSERT_EQ(BattleSystem()->SenderRaids(2, 3), kBattleOk);
    Settle();
    // One win and three sweeps make four plays; each sweep takes a ticket and brings at least one
    // of item 2001.
    EXPECT_EQ(Plays(2), 4);
    EXPECT_EQ(GetUser()->GetBags().GetItemCount(GetRaidsId()), tickets - 3);
    EXPECT_GE(GetUser()->GetBags().GetItemCount(2001), wisdom + 3);

    ASSERT_EQ(BattleSystem()->SenderRaids(101, 2), kBattleOk);
    Settle();
    // The win and the two sweeps have used up the plays of this stage, and only a purchase opens
    // it again.
    EXPECT_EQ(BattleSystem()->CheckCanFight(GetUser(), 101), kBattleUsedUp);
    ASSERT_TRUE(servers.Give(kRole, Gift::kDiamonds, 1000) && Settle());
    const int diamonds = GetUser()->data.diamonds;
    BattleSystem()->SendBuyCount(101);
    Settle();
    EXPECT_LT(GetUser()->data.diamonds, diamonds);
    EXPECT_EQ(BattleSystem()->CheckCanFight(GetUser(), 101), kBattleOk);

    const int money = GetUser()->data.money;
    // The return value is the chest's state at the time of asking: closed means that the request
    // goes out, and taken that there is nothing left to get.
    ASSERT_EQ(BattleSystem()->SenderStarItemGet(1, 0), kStarChestClosed);
    Settle();
    EXPECT_GT(GetUser()->data.money, money);
    EXPECT_EQ(BattleSystem()->SenderStarItemGet(1, 0), kStarChestTaken);
    ExpectSameAtTheNextLogin();
}

TEST_F(CampaignTest, TheServerGrantsNothingAgainstTheRules) {
    const int money = GetUser()->data.money;
    const int stamina = Stamina();
    // Demand puts requests to the server directly, without the client's own checks, so the server
    // has to refuse them by itself. Here stage 2 comes before stage 1 has been won.
    Demand(c2s_battle::kEnter, 2, 0);
    Demand(c2s_battle::kEnter, 1, 1);
    // A victory is reported although no fight has begun.
    Demand(c2s_battle::kEnd, SBattleEnd{true, 1, 3, false, 0});
    Demand(c2s_battle::kSweep, 1, U8{1});
    Demand(c2s_battle::kBuyPlays, 1);
    BattleSystem()->SendBuyCount(1);
    Settle();
    // A refusal is an answer too. If it didn't clear the awaited reply, the client would go on
    // waiting.
    EXPECT_TRUE(App()->Link().AwaitedReplies().IsEmpty());
    Demand(c2s_battle::kTakeChest, 1, U8{0});
    Demand(c2s_battle::kSweepExplore, 1, 1);
    // The same hero stands in two places, and the next line-up names a hero the player doesn't
    // have.
    Demand(c2s_battle::kSaveLineUp, kMapGeneral, LineUp{1, 1, kNoHero, kNoHero, kNoHero});
    Demand(c2s_battle::kSaveLineUp, kMapGeneral, LineUp{100, kNoHero, kNoHero, kNoHero, kNoHero});
    EXPECT_FALSE(Map());
    EXPECT_EQ(Stamina(), stamina);

    ASSERT_TRUE(Enter(1));
    Demand(c2s_battle::kEnd, SBattleEnd{true, 1, 3, false, 0});  // no fight is so short
    clock.Pass(60'000);
    // The wrong stage, and then more than three stars. Neither may end the fight, or the proper
    // report below would find none.
    Demand(c2s_battle::kEnd, SBattleEnd{true, 2, 3, false, 0});
    Demand(c2s_battle::kEnd, SBattleEnd{true, 1, 4, false, 0});
    EXPECT_EQ(GetUser()->data.money, money);
    EXPECT_EQ(Battle().GetBattleStar(1), 0);
    Demand(c2s_battle::kEnd, SBattleEnd{true, 1, 3, false, 0});
    const int won = GetUser()->data.money;
    EXPECT_GT(won, money);
    // The fight is over with the first accepted report, so the same one again pays nothing.
    Demand(c2s_battle::kEnd, SBattleEnd{true, 1, 3, false, 0});
    EXPECT_EQ(GetUser()->data.money, won);
}

TEST_F(CampaignTest, AHeroIsLentForOneStage) {
    for (int32_t stage = 1; stage <= 3; ++stage) ASSERT_TRUE(Win(stage)) << stage;
    // The borrowed hero comes with the fourth win, for stage 5, and not before.
    EXPECT_FALSE(GetUser()->GetHeroes().GetHero(CHeroContainer::kHelpHeroIndex));
    ASSERT_TRUE(Win(4));
    ASSERT_TRUE(GetUser()->GetHeroes().GetHero(CHeroContainer::kHelpHeroIndex));
    ASSERT_TRUE(Enter(5, kMapGeneral, {999, 0, 1, 2, kNoHero}));
    // He has to stand in the fight itself and not just in the line-up.
    EXPECT_EQ(GetUser()->GetHeroes().GetHero(CHeroContainer::kHelpHeroIndex)->GetMap(), Map());
    clock.Pass(60'000);
    ShowResult(3);
    Leave();
    Settle();
    EXPECT_FALSE(GetUser()->GetHeroes().GetHero(CHeroContainer::kHelpHeroIndex));
    // He is gone after the stage, and the others move up: 999, 0, 1, 2 becomes 0, 1, 2.
    EXPECT_EQ(Battle().lineUps[0], (LineUp{0, 1, 2, kNoHero, kNoHero}));
}

}  // namespace
