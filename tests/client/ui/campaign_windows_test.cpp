// The campaign's windows, from the chapter map to the line-up.

#include <algorithm>
#include <functional>
#include <numeric>

#include "client/scene/battle/screen/current_fight.h"
#include "client/systems/battle_client.h"
#include "client/ui/campaign/chapter_map.h"
#include "client/ui/campaign/stage_info.h"
#include "client/ui/campaign/star_box.h"
#include "client/ui/framework/windows.h"
#include "client/ui/kit/hero_head.h"
#include "client/ui/kit/reward_popup.h"
#include "client/ui/line_up/line_up.h"
#include "common/protocol/battle.h"
#include "common/systems/hero/hero_container.h"
#include "common/systems/mining/user_mining.h"
#include "common/world/events.h"
#include "localserver/areas.h"
#include "tests/client/online_test.h"

namespace {

// The victories are written into the client's own copy of the player. The server is not told of
// them, which the refused start at stage 9 relies on.
class CampaignWindowsTest : public OnlineTest {
protected:
    // The player has won this many stages, with one to three stars.
    bool EnterWith(int stagesWon) {
        if (!ChooseServer(localserver::kVeteransServer) || !BeginLogin() || !AwaitGame()) return false;
        UserBattle& progress = GetUser()->GetBattle();
        // Stage 1 gets two stars, stage 2 three, stage 3 one, and so on: stage 4 has two and stage
        // 8 three. With no stages won nothing is added, and stage 1 is the next.
        for (int stage = 1; stage <= stagesWon; ++stage) progress.AddBattleStar(stage, stage % 3 + 1);
        progress.nextGeneral = stagesWon + 1;
        return true;
    }

    static int CountChosen() {
        // The heads of the chosen heroes share a parent with widget 101, so the children are
        // sorted out by type. The line-up has to be open, as nothing here checks for a missing
        // window.
        const auto& widgets = FindWindow(kFuncLineUp)->Find(101)->Parent()->Children();
        return static_cast<int>(std::count_if(widgets.begin(), widgets.end(), [](const auto& widget) {
            return dynamic_cast<CStarLvHead*>(widget.Get()) != nullptr;
        }));
    }
};

TEST_F(CampaignWindowsTest, TheyShowAPlayersWay) {
    ASSERT_TRUE(EnterWith(8));
    ShowStageOnMap(9);
    Wait(1);
    KeepPicture("chapter-map");
    ShowStageOnMap(3, false);
    Wait(1);
    KeepPicture("chapter-1");

    ShowStageInfo(2);
    Wait(1);
    KeepPicture("stage");
    ASSERT_TRUE(FindWindow(kFuncStageInfo));
    ASSERT_TRUE(ChooseLineUp({kLineUpGeneral, 2, 0}));
    Wait(1);
    KeepPicture("line-up");
    FindWindow(kFuncLineUp)->CloseUI();

    SSweep sweep;
    sweep.stageId = 2;
    sweep.rows.resize(3);
    // The first row has few prizes and the second has many. The third keeps the default values
    // from the resize, so a row without prizes is drawn as well.
    sweep.rows[0] = {60, 35, {{1001, 1}, {2001, 2}}, 0};
    sweep.rows[1] = {60, 35, {{1001, 1}, {2001, 2}, {1003, 1}, {1004, 1}, {1005, 1}}, 0};
    sweep.extras = {{2001, 3}};
    // The cast gives the event's argument the type of a pointer to const. The sweep itself stays a
    // local of this test and outlives the call.
    Broadcast(CEV_BATTLE_SWEPT, const_cast<const SSweep*>(&sweep));
    Wait(2);
    KeepPicture("sweep");
}

TEST_F(CampaignWindowsTest, AStartThatGoesDownWithTheConnectionCanBeRepeated) {
    ASSERT_TRUE(EnterWith(0));
    ShowStageInfo(1);
    ASSERT_TRUE(TapText("BattleInfo_Label_140"));
    // The link drops right after the tap, before any fight has begun. The second tap below finds
    // the same button, so the line-up must have stayed open through the reconnect.
    ASSERT_TRUE(TapText("Lineup_start") && DropConnection() && AwaitReconnect());
    ASSERT_FALSE(FightMap());
    ASSERT_TRUE(TapText("Lineup_start"));
    EXPECT_TRUE(Await([] { return FightMap() != nullptr; }));
}

TEST_F(CampaignWindowsTest, ALineUpForAnotherFightTakesThePlaceOfTheOpenOne) {
    ASSERT_TRUE(EnterWith(8));
    ShowStageInfo(2);
    ASSERT_TRUE(TapText("BattleInfo_Label_140"));
    // The campaign's line-up comes filled, while the one for the camp war starts empty. The count
    // therefore tells which of the two is on the screen.
    EXPECT_EQ(CountChosen(), kLineUpSize);
    ASSERT_TRUE(ChooseLineUp({kLineUpCampWar}));
    EXPECT_EQ(CountChosen(), 0);
    FindWindow(kFuncLineUp)->CloseUI();
    // The stage's window was waiting beneath both line-ups, and closing the second one brings it
    // back.
    EXPECT_TRUE(FindWindow(kFuncStageInfo)->IsVisible());
}

// The last team stands there. The strongest do when there was none, or when nobody of it can go.
TEST_F(CampaignWindowsTest, ALineUpBeginsWithATeam) {
    ASSERT_TRUE(EnterWith(8));
    UserBattle& progress = GetUser()->GetBattle();
    // A saved team of one stays a team of one: the free places are not filled with strong heroes.
    progress.lineUps[UserBattle::kElite] = {2, kNoHero, kNoHero, kNoHero, kNoHero};
    ASSERT_TRUE(ChooseLineUp({kLineUpElite, 101, kMapElite}));
    EXPECT_EQ(CountChosen(), 1);
    progress.lineUps[UserBattle::kElite] = kEmptyLineUp;
    auto& mining = GetUser()->GetMining();
    // The mine's last team consists of hero 2 alone, and he is dead. Nobody of it can go, so the
    // mine also has to fall back on the strongest.
    mining.lineUp = {2, kNoHero, kNoHero, kNoHero, kNoHero};
    mining.heroStates.states[2].dead = true;

    std::vector<int> powers;
    for (CGameNpc* hero : GetUser()->GetHeroes().Heroes()) {
        // The power is read from computed values, so these are brought up to date before the
        // heroes are compared.
        hero->data.Recompute();
        powers.push_back(hero->GetHeroCombat());
    }
    std::sort(powers.begin(), powers.end(), std::greater<>());
    // With no more heroes than places any full team would have the best total, and the check below
    // would prove nothing.
    ASSERT_GT(powers.size(), size_t{kLineUpSize});
    const int best = std::accumulate(powers.begin(), powers.begin() + kLineUpSize, 0);
    for (const EHeroLineUpType kind : {kLineUpElite, kLineUpExplore, kLineUpPveOrvik, kLineUpDuelAsk, kLineUpMine}) {
        ASSERT_TRUE(ChooseLineUp({kind}));
        EXPECT_EQ(CountChosen(), kLineUpSize) << kind;
        // The total is what tells the strongest team from any other full one. It is shown with
        // grouped digits, hence the flag in the format.
        EXPECT_TRUE(Shows(FormatText("%'d", best))) << kind;
    }
    ASSERT_TRUE(ChooseLineUp({kLineUpPlunder}));
    EXPECT_EQ(CountChosen(), kLineUpSize);
}

TEST_F(CampaignWindowsTest, ARefusalAtTheGateIsTold) {
    ASSERT_TRUE(EnterWith(8));  // as the client believes
    ShowStageInfo(9);
    ASSERT_TRUE(TapText("BattleInfo_Label_140"));
    // The second round shows that a refusal leaves the line-up open and its button usable.
    for (int start = 0; start < 2; ++start) {
        ASSERT_TRUE(TapText("Lineup_start") && Settle());
        ASSERT_TRUE(Shows("BATTLE_NEED_AGO") && TapText("BUTTON_OK"));
        Pass(500);
    }
}

TEST_F(CampaignWindowsTest, ALockedChestSaysWhatItNeeds) {
    // One victory brings two stars, which is too few for the middle chest.
    ASSERT_TRUE(EnterWith(1));
    ShowStageOnMap(2, false);
    Wait(1);
    const std::vector<CStarBox*> chests = ShownNodes<CStarBox>();
    ASSERT_EQ(chests.size(), 3u);
    // The middle one of the three, which matches the entry with index 1 in the chapter's list
    // below.
    Tap(*chests[1]);
    Wait(1);
    const SSection* chapter = BattleSystem()->FindSubBattleInfo(1)->chapter;
    EXPECT_TRUE(Shows(FormatText(LanStringFind("STAR_ITEM_NEED_TITLE"), chapter->starGet[1].stars)));
}

// On the map, since the next stage that the player opens has no stars yet.
TEST_F(CampaignWindowsTest, TheGuideTellsOfSweepsAfterAVictoryWithThreeStars) {
    constexpr int kChests = 22, kSweeps = 23;
    // Stage 4 has only two stars at first (4 % 3 + 1), so nothing is told until it gets its third
    // below.
    ASSERT_TRUE(EnterWith(4));
    GetUser()->data.level = 10;
    GetUser()->guide = {};
    GetUser()->AddGuide(kChests);
    ShowStageOnMap(5);
    const auto told = [this] {
        Wait(2);
        return Shows("table_guide_23");
    };
    EXPECT_FALSE(told());
    GetUser()->GetBattle().AddBattleStar(4, 3);
    GetUser()->GetBattle().curStage = 4;
    // The condition is met by now, but the stage's window covers the map. The hint has to wait
    // until that window is closed.
    ShowStageInfo(5);
    EXPECT_FALSE(told());
    FindWindow(kFuncStageInfo)->CloseUI();
    EXPECT_TRUE(told());
    KeepPicture("sweeps-explained");
    // Being shown does not finish a step of the guide.
    EXPECT_FALSE(GetUser()->IsGuideFinished(kSweeps));
}

TEST_F(CampaignWindowsTest, AChestThatOpensTellsOnlyOfItsOwnChapter) {
    ASSERT_TRUE(EnterWith(8));
    // Both chests belong to chapter 1. For the first the map stays there and the reward pops up;
    // for the second the map moves on and nothing may appear.
    for (const int chest : {0, 1}) {
        ShowStageOnMap(3, false);
        GetUser()->GetBattle().AddStarGetCount(1, chest);
        Broadcast(CEV_BATTLE_CHEST, 1, chest);
        // The map leaves after the news has come, so the chest is already opening when its chapter
        // goes out of sight.
        if (chest == 1) ShowStageOnMap(9, false);
        Pass(4000);
        const auto popups = ShownNodes<CGameCardTypeReward>();
        EXPECT_EQ(popups.size(), chest == 0 ? 1u : 0u);
        // A popup left standing would be counted again in the next round.
        for (CGameCardTypeReward* popup : popups) popup->Remove();
    }
}

}  // namespace
