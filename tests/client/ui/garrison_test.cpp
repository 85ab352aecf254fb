/*
 * Tests heroes left in the family's garrison, heroes hired from it, and the family worship, all
 * against local servers. The fixture logs in as a veteran and joins a family; the tests then go
 * through the windows, let the servers answer with Settle, and compare what the client holds or
 * shows. Hiring is followed from the line-up to the map where the hired hero stands.
 */
#include "client/systems/family_client.h"
#include "client/systems/garrison_client.h"
#include "client/ui/line_up/line_up.h"
#include "common/data/npc_table.h"
#include "common/model/creature/npc.h"
#include "common/model/map/map.h"
#include "common/model/user/user_events.h"
#include "common/systems/hero/hero_container.h"
#include "localserver/areas.h"
#include "tests/client/ui/hub_test.h"

using namespace engine;

namespace {

// A veteran in the family that accepts players at once, whose members have left heroes for hire.
class GarrisonTest : public OnlineTest {
protected:
    void Enter() {
        ASSERT_TRUE(ChooseServer(localserver::kVeteransServer) && BeginLogin() && AwaitGame());
        ASSERT_TRUE(Settle());
        const auto& families = FamilyMgrSystem()->GetJoinList();
        // A joinType of 1 marks the family that takes players without approval, so the membership
        // is there as soon as the servers have answered.
        const auto open =
            std::find_if(families.begin(), families.end(), [](auto& family) { return family.joinType == 1; });
        ASSERT_NE(open, families.end());
        FamilyMgrSystem()->Send_JoinFamily(open->id);
        ASSERT_TRUE(Settle());
        ASSERT_TRUE(FindOwnFamilyMember(*GetUser()));
    }
    static uint32_t GarrisonedHero() {  // 0 when there is none
        uint32_t heroId = 0;
        // The sum equals the hero's id as long as no more than one place is taken, since empty
        // places add 0.
        for (const FamilyGarrisonInfo& place : FindOwnFamilyMember(*GetUser())->garrison) heroId += place.heroId;
        return heroId;
    }
};

TEST_F(GarrisonTest, AHeroIsLeftThereAndComesBackWithWhatHeHasEarned) {
    ASSERT_NO_FATAL_FAILURE(Enter());
    ASSERT_TRUE(OpenWindow(kFuncFamilyGarrison));
    Pass(300);
    ASSERT_TRUE(TapText("UI_FAMILY_GARRISON_NONE_SEND"));
    Pass(300);
    ASSERT_TRUE(FindWindow(kFuncGarrisonHero));
    KeepPicture("garrison-hero");
    Tap(*FindWindow(kFuncGarrisonHero)->Find(21));
    ASSERT_TRUE(Settle());
    Pass(300);
    EXPECT_FALSE(FindWindow(kFuncGarrisonHero));
    // The hero has to be known in both places: in the garrison of the member, and by his own
    // stayState.
    ASSERT_NE(GarrisonedHero(), 0u);
    const CGameNpc& hero = *GetUser()->GetHeroes().FindHeroByIndex(GarrisonedHero());
    EXPECT_EQ(hero.stayState, kStayGarrison);
    KeepPicture("garrison");

    ASSERT_TRUE(TapText("UI_FAMILY_GARRISON_ALL"));
    ASSERT_TRUE(Settle());
    Pass(300);
    KeepPicture("garrison-all");
}

TEST_F(GarrisonTest, WorshipShowsWhatIsLeft) {
    ASSERT_NO_FATAL_FAILURE(Enter());
    FamilyMgrSystem()->Send_WorshipOpen();
    ASSERT_TRUE(Settle());
    Pass(300);
    ASSERT_TRUE(FindWindow(kFuncFamilyWorship));
    KeepPicture("worship");

    GetUser()->family.worships = 1;
    // A worshipMoney of 7 is shown as 7,000, and must still be shown after the members have
    // arrived again.
    FindOwnFamilyMember(*GetUser())->worshipMoney = 7;
    FamilyMgrSystem()->Send_OpenFamily();  // the members arrive again
    ASSERT_TRUE(Settle());
    const int most = GetUser()->GetMaxWorship();
    // The counter is reset before the event goes out, so that listeners read the new value. The
    // one worship used is then given back, and the window shows the maximum out of the maximum.
    GetUser()->ResetDailyCounters();
    Broadcast(EV_UserCrossDay, GetUser(), kDailyCountersReset);
    EXPECT_TRUE(Shows("7,000") && Shows(FormatText("%d/%d", most, most)));
}

TEST_F(GarrisonTest, AHiredHeroIsPaidAtTheStartAndGoesAlong) {
    ASSERT_NO_FATAL_FAILURE(Enter());
    ASSERT_TRUE(ChooseLineUp({kLineUpGeneral, 1, kMapGeneral}));
    Pass(300);
    Tap(*FindWindow(kFuncLineUp)->Find(102));
    ASSERT_TRUE(TapText("Lineup_hired"));
    Pass(300);
    // Copied before the hire, so that the price can be compared afterwards. The offer is then
    // found in the list by its price, written with separators for the thousands.
    const SHireOffer offer = FamilyHires(*GetUser()).front();
    ASSERT_TRUE(TapText(FormatText("%'d", offer.price)));
    Pass(300);
    KeepPicture("hires");
    // Choosing the hero is free; the price is taken at the start, so the gold is noted just before
    // it.
    const int gold = GetUser()->data.money;
    ASSERT_TRUE(TapText("Lineup_start"));
    ASSERT_TRUE(Settle());
    EXPECT_EQ(GetUser()->data.money, gold - offer.price);
    ASSERT_TRUE(FindHiredHero(*GetUser(), offer.hire));
    EXPECT_TRUE(FindHiredHero(*GetUser(), offer.hire)->GetMap());
}

TEST_F(GarrisonTest, AHiredHeroWhoStillWaitsForHisFightCostsNothingMore) {
    ASSERT_NO_FATAL_FAILURE(Enter());
    const SHireOffer offer = FamilyHires(*GetUser()).front();
    // The hire is paid for here and not used up. Reconnecting then shows that the servers remember
    // it, as the same hero is offered for 0.
    Garrisons()->Send_GarrisonHero(offer.hire, kLineUpWorldBoss);  // and no fight begins
    ASSERT_TRUE(Settle() && DropConnection() && AwaitReconnect());
    EXPECT_EQ(FamilyHires(*GetUser()).front().price, 0);
    const int gold = GetUser()->data.money;
    // With no gold on the client, the start would fail if it still asked for a price.
    GetUser()->data.money = 0;
    ASSERT_TRUE(ChooseLineUp({kLineUpGeneral, 1, kMapGeneral}));
    Pass(300);
    Tap(*FindWindow(kFuncLineUp)->Find(102));
    ASSERT_TRUE(TapText("Lineup_hired"));
    Pass(300);
    // The hero is picked by name this time, because his price is now 0.
    ASSERT_TRUE(TapText(ResFindNpc(offer.hire.heroId)->name));
    Pass(300);
    ASSERT_TRUE(TapText("Lineup_start"));
    ASSERT_TRUE(Settle());
    ASSERT_TRUE(FindHiredHero(*GetUser(), offer.hire));
    EXPECT_TRUE(FindHiredHero(*GetUser(), offer.hire)->GetMap());
    // The client's own number was set to 0 above, so the gold is checked through Player(). The
    // fight has used up the hire, and the next one costs the full price again.
    EXPECT_EQ(Player().money, gold);
    EXPECT_EQ(FamilyHires(*GetUser()).front().price, offer.price);
}

TEST_F(GarrisonTest, WhoLosesHisFamilyBeforeAFightHiresNobody) {
    ASSERT_NO_FATAL_FAILURE(Enter());
    ASSERT_TRUE(ChooseLineUp({kLineUpGeneral, 1, kMapGeneral}));
    ASSERT_TRUE(TapText("Lineup_hired"));
    EXPECT_FALSE(Shows("UI_LINEUP_NO_HIRES"));
    // The player leaves while the list of hires is open, so the list has to empty itself without
    // being opened again.
    FamilyMgrSystem()->Send_LeaveFamily();
    ASSERT_TRUE(Settle());
    Pass(300);
    EXPECT_TRUE(Shows("UI_LINEUP_NO_HIRES"));
    KeepPicture("no-hires");
}

}  // namespace
