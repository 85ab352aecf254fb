/*
 * Checks how the recharge system loads and finds its offers, when a month card may be renewed and
 * pays out, and how activities are kept. LoadWith replaces the offer table and reloads it, so a
 * test chooses the rows it needs. The card tests set the user's card relative to the server time
 * and then ask the system.
 */
#include "common/systems/recharge/recharge_system.h"

#include <cmath>

#include "common/model/user/user.h"
#include "common/systems/recharge/user_recharge.h"
#include "tests/common/rules_test.h"

namespace {

constexpr uint32_t kDay = 86400;

class RechargeRulesTest : public RulesTest {
protected:
    bool LoadWith(const std::string& rows) {
        WriteFile("recharge.csv", "ID,type,needRMB,productId\n" + rows);
        return recharge->LoadResource();
    }
    void SetUp() override {
        ASSERT_NO_FATAL_FAILURE(RulesTest::SetUp());
        recharge = RechargeSystem_Shared();
        user = World()->CreateUser();
    }

    CGameSysRecharge* recharge = nullptr;
    CGameUser* user = nullptr;
};

TEST_F(RechargeRulesTest, OffersAreListedByTheirTypesAndFoundByTheirProducts) {
    // Id 0 is neither listed nor found by its product. Type 6 is missing from the full list,
    // though offer 3 can still be found by id and by product.
    ASSERT_TRUE(LoadWith("0,0,1,none\n64,0,1,a\n2,1,2,b\n3,6,3,c\n4,5,4,d\n"));
    const auto ids = [](const CGameRechargeRes::List& offers) {
        std::vector<int> list;
        for (const SRecharge* offer : offers) list.push_back(offer->id);
        return list;
    };
    EXPECT_EQ(ids(recharge->GetAllRecharge()), (std::vector{64, 2, 4}));
    EXPECT_EQ(ids(recharge->GetMonthRecharge()), (std::vector{2}));
    EXPECT_EQ(ids(recharge->GetOneRecharge()), (std::vector{64}));
    EXPECT_EQ(recharge->GetRecharge("c"), recharge->GetRecharge(3));
    EXPECT_EQ(recharge->GetRecharge("none"), nullptr);

    // Refused are an id above 64, an id that would turn into 1 if cut to 16 bits, a type above 6,
    // and two offers sharing one product.
    for (const char* rows : {"65,0,1,a\n", "65537,0,1,a\n", "1,7,1,a\n", "1,0,1,a\n2,0,1,a\n"}) {
        EXPECT_FALSE(LoadWith(rows)) << rows;
    }
    ASSERT_TRUE(LoadWith("1,0,1,a\n"));
}

TEST_F(RechargeRulesTest, ACardIsRenewedOnlyInItsLastDays) {
    SMonthRecharge& card = user->GetRecharge().GetMonthRecharge();
    for (const auto& [days, allowed] : {std::pair(0, true), {31, true}, {32, false}}) {
        card.endTime = GetServerTime() + days * kDay;
        EXPECT_EQ(recharge->CanRecharegeMonth(*user), allowed) << days;
    }
}

TEST_F(RechargeRulesTest, ADayIsPaidWhenItHasPassedWhole) {
    ASSERT_TRUE(LoadWith("1,1,1,a\n2,2,1,b\n"));
    SMonthRecharge& card = user->GetRecharge().GetMonthRecharge();
    // Whole days count, limited by the days left: 49 hours give 2, but only 1 when one day is
    // left. Offer 2 has another type and pays nothing.
    const auto due = [&](uint32_t hours, int daysLeft, uint32_t offer = 1) {
        card.lastPayTime = GetServerTime() - hours * 3600;
        card.daysLeft = daysLeft;
        return recharge->CanGetDayDiamond(*user, offer).value_or(0);
    };
    EXPECT_EQ(due(23, 5), 0);
    EXPECT_EQ(due(49, 5), 2);
    EXPECT_EQ(due(49, 1), 1);
    EXPECT_EQ(due(49, 0), 0);
    EXPECT_EQ(due(49, 5, 2), 0);
    // A last payment in the future must give no value at all, which value_or(0) in the helper
    // would hide. An unsigned difference would wrap to a huge number of hours here.
    card.lastPayTime = GetServerTime() + 1;
    EXPECT_EQ(recharge->CanGetDayDiamond(*user, 1), std::nullopt);
}

TEST_F(RechargeRulesTest, AnActivityRunsUntilItIsFinished) {
    // Rates are held between 0 and 5, and NAN, which fails ordinary range comparisons, becomes 0.
    // Adding id 7 again replaces its rate.
    for (const auto& [told, kept] : {std::pair(0.5f, 0.5f), {7.5f, 5.f}, {-1.f, 0.f}, {NAN, 0.f}}) {
        recharge->addRechargeActivity({7, 1, told});
        EXPECT_EQ(recharge->HaveRechargeActivity(7)->rate, kept);
    }
    recharge->addRechargeActivity({3, 1, 1});
    // Id 3 was added last and yet stands first.
    EXPECT_EQ(recharge->GetAllRechargeActivity().front().id, 3u);

    recharge->finishRechargeActivity(7);
    recharge->removeRechargeActivity(3);
    EXPECT_EQ(recharge->HaveRechargeActivity(7), nullptr);
    EXPECT_EQ(recharge->GetRechargeActivityNum(), 0);
}

}  // namespace
