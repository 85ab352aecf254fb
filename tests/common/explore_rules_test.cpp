// Exploration: what is open, whose tickets a place takes, and what they cost.

#include "common/systems/explore/explore_system.h"

#include "common/data/vip_table.h"
#include "common/model/user/user.h"
#include "common/systems/campaign/battle_system.h"
#include "common/systems/recharge/recharge_table.h"
#include "common/systems/recharge/user_recharge.h"
#include "qo_lib/lua.h"
#include "tests/common/rules_test.h"

namespace {

class ExploreRules : public RulesTest {
protected:
    void SetUp() override {
        RulesTest::SetUp();
        user = World()->CreateUser();
        user->data.level = 20;
        user->AddRewardVip(1000);
        user->stamina.points = 100;
    }
    static CGameSystemExplore& System() { return *ExploreSystem_Shared(); }
    static const SNodeInfo& Stage(int32_t id) { return *BattleSystem_Shared()->FindSubBattleInfo(id); }

    CGameUser* user = nullptr;
};

TEST_F(ExploreRules, AnAreaIsOpenByTheServersWordAndTheLevel) {
    const SExploreData first = *System().GetExploreData(1);
    const SExploreData third = *System().GetExploreData(3);
    EXPECT_EQ(System().CheckOpenExplore(user, first, 0), kAreaClosed);
    System().SetOpen({{{1, 0, 1}, {}, {}}});
    EXPECT_EQ(System().CheckOpenExplore(user, first, 0), kAreaOpen);
    EXPECT_EQ(System().CheckOpenExplore(user, first, 1), kAreaClosed);
    EXPECT_EQ(System().CheckOpenExplore(user, *System().GetExploreData(2), 0), kAreaClosed);
    EXPECT_EQ(System().CheckOpenExplore(user, third, 0), kAreaLacksLevel);
    EXPECT_EQ(System().CheckOpenExplore(user, first, 3), kAreaUnknownTab);
    EXPECT_EQ(System().CheckOpenExplore(nullptr, first, 0), kAreaNoUser);
}

TEST_F(ExploreRules, EveryDayOneTabHasOpenAndClosedAreas) {
    for (int day = 0; day < 4; ++day) {
        const auto isOpen = System().AskWhatIsOpen();
        for (const int tab : {0, 1}) {
            const auto open = std::count(isOpen[tab].begin(), isOpen[tab].end(), 1);
            EXPECT_TRUE(open > 0 && open < 3) << tab;
        }
        clock.Pass(24 * 3600'000);
    }
}

TEST_F(ExploreRules, EachPlaceIsAStageThatCostsWhatItSays) {
    int places = 0;
    for (int tab = 0; tab < CGameSystemExplore::kTabs; ++tab) {
        for (const int areaId : System().AreasOf(tab)) {
            const SExploreData area = *System().GetExploreData(areaId);
            for (const int placeId : area.places) {
                if (placeId == 0) continue;
                const auto place = System().GetExplorePlaceData(placeId);
                ASSERT_TRUE(place);
                const SNodeInfo& stage = Stage(place->stageId);
                EXPECT_EQ(stage.type, area.placeType) << placeId;
                EXPECT_EQ(stage.enterCost + stage.winCost, place->needStamina) << placeId;
                EXPECT_EQ(System().FindSpot(stage.id)->area.id, area.id);
                EXPECT_EQ(IsSpecialPlace(stage.type), SpecialTicketKind(stage) >= 0);
                EXPECT_EQ(IsSpecialPlace(stage.type), !System().GetSDItem(*user, stage.id).empty());
                ++places;
            }
        }
    }
    EXPECT_EQ(places, 25);
    EXPECT_FALSE(System().FindSpot(1));
}

TEST_F(ExploreRules, APlaceWantsALevelATicketRestAndStamina) {
    const SExplorePlaceData place = *System().GetExplorePlaceData(251);
    const auto check = [&] { return CGameSystemExplore::CheckEnter(user, place, Stage(251).type); };
    user->explore.shared.count = 5;
    EXPECT_EQ(check(), kPlaceLacksLevel);
    user->data.level = 30;
    EXPECT_EQ(check(), kPlaceLacksTickets);
    user->explore.places[1] = {1, GetServerTime() + 10};
    EXPECT_EQ(check(), kPlaceCoolsDown);
    clock.Pass(10'000);
    EXPECT_EQ(check(), kPlaceOk);
    user->stamina.points = 5;
    EXPECT_EQ(check(), kPlaceLacksStamina);
}

TEST_F(ExploreRules, TicketsAreSoldWhenNoneIsLeft) {
    const std::vector<int> prices = user->GetVipInfo()->exploreBuy;
    ASSERT_FALSE(prices.empty());
    const auto check = [this](uint8_t type) { return CGameSystemExplore::CheckExploreCanBuy(*user, type); };
    user->data.diamonds = prices[0] - 1;
    EXPECT_EQ(check(0), kExploreLacksDiamonds);
    user->data.diamonds = 100000;
    EXPECT_EQ(check(0), kExploreBuyOk);
    CGameSystemExplore::AddBoughtTickets(*user, 2);
    EXPECT_EQ(user->explore.shared.count, 3);
    EXPECT_EQ(check(0), prices.size() > 1 ? kExploreHasTickets : kExploreBoughtAll);
    EXPECT_EQ(check(4), kExploreBuyOk);
    user->explore.placePurchases = static_cast<int16_t>(prices.size());
    EXPECT_EQ(check(4), kExploreBoughtAll);
    EXPECT_EQ(check(6), kExploreBoughtAll);
}

TEST_F(ExploreRules, ADayBringsTicketsOfAllKinds) {
    user->CheckCrossDay();
    EXPECT_EQ(user->explore.shared.count, 5);
    EXPECT_EQ(user->explore.places[2].count, 5);
    EXPECT_EQ(user->GetExploreSD()[0].GetCount(2), 2);
    EXPECT_EQ(user->GetExploreSD()[1].GetCount(0), 1);
    EXPECT_TRUE(user->GetExploreSD()[1].IsBuy(0));
}

TEST_F(ExploreRules, AMonthCardAllowsMoreWhileItRuns) {
    const auto limit = [this] {
        System().GetSDMaxCount(*user, CExplorSD::kLimitsOnly);
        return user->GetExploreSD()[0].tickets[0].maxPurchases;
    };
    SMonthRecharge& card = user->GetRecharge().GetMonthRecharge();
    card.kind = kYearCard;
    card.endTime = GetServerTime() + 10;
    EXPECT_EQ(limit(), 5);
    clock.Pass(10'000);
    EXPECT_EQ(limit(), 1);
}

TEST_F(ExploreRules, WhereTheScriptHasNoAnswerNothingIsOffered) {
    using Explore = CGameSystemExplore;
    EXPECT_EQ(Explore::GetSDBuyRmb(user, 0, 0).verdict, 0);
    EXPECT_EQ(Explore::GetSDBuyRmb(nullptr, 0, 0).verdict, Explore::kNoUser);
    EXPECT_EQ(Explore::GetSDBuyRmb(user, 2, 0).verdict, Explore::kNoOffer);
    EXPECT_EQ(Explore::GetSDBuyRmb(user, 0, 3).verdict, Explore::kNoOffer);

    GameScript()->RunString("function GetSDEnemyLv() return '2,-99' end GetBuySDCount = nil");
    EXPECT_EQ(Explore::GetSDBuyRmb(user, 0, 0).verdict, Explore::kNoOffer);
    EXPECT_EQ(Explore::GetEnemyLv(*user, Stage(271), 1), (std::vector<int>{22, 20}));
    EXPECT_TRUE(Explore::GetEnemyLv(*user, Stage(211), 1).empty());
}

}  // namespace
