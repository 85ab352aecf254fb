#include "client/core/requests.h"
#include "client/systems/shop_client.h"
#include "client/ui/framework/entrances.h"
#include "client/ui/framework/windows.h"
#include "client/ui/recharge/tiers.h"
#include "common/model/item/bags.h"
#include "common/protocol/shop.h"
#include "common/systems/recharge/recharge_system.h"
#include "common/systems/recharge/user_recharge.h"
#include "engine/widgets/loading_bar.h"
#include "tests/client/online_test.h"

namespace {

using localserver::Gift;

class RechargeWindowTest : public OnlineTest {
protected:
    static constexpr int kProgress = 7;
    static constexpr int kSwitch = 2;

    static engine::Node& RechargeWindow() { return *FindWindow(kFuncRecharge); }
    void OpenVipPages() {  // at the player's own level
        Enter(kFuncRecharge);
        Tap(*RechargeWindow().Find<engine::Node>(kSwitch));
    }
    static std::vector<int> Tiers() {
        std::vector<int> ids;
        for (const SRecharge* tier : ListTiers(*GetUser())) ids.push_back(tier->id);
        return ids;
    }
};

TEST_F(RechargeWindowTest, TheOffersThatEndStandFirst) {
    WriteFile("recharge.csv",
              "ID,type,day,needRMB,productId\n"
              "1,2,0,6,a\n2,2,0,98,b\n3,1,30,25,c\n4,0,0,6,d\n5,0,0,30,e\n6,5,0,1,f\n7,5,0,1,g\n8,6,0,1,h\n");
    ASSERT_TRUE(EnterGame());
    RechargeSystem_Shared()->addRechargeActivity({6, 1, 0.5f});
    EXPECT_EQ(Tiers(), (std::vector{6, 5, 3, 4, 2, 1}));

    GetUser()->GetRecharge().addRechargeOne(5);
    ServerAreas().channelRecharge = {2, 8, 99, 8};
    EXPECT_EQ(Tiers(), (std::vector{6, 4, 3, 2, 1, 8}));
    Enter(kFuncRecharge);
    EXPECT_TRUE(Shows(FormatText(LanStringFind("UI_RECHARGE_ACTIVITY"), 50.0)));
}

TEST_F(RechargeWindowTest, TheBarSaysHowFarTheNextLevelIs) {
    ASSERT_TRUE(EnterGame());
    GetUser()->vip.rechargeDiamonds = 10;
    GetUser()->vip.rewardPoints = 5;
    Enter(kFuncRecharge);
    EXPECT_TRUE(Shows("15/60") && Shows("45"));
    EXPECT_EQ(RechargeWindow().Find<engine::LoadingBar>(kProgress)->Percent(), 25);

    GetUser()->AddRewardVip(1000000);
    EXPECT_TRUE(Shows("UI_VIP_MAX_LEVEL"));
    EXPECT_EQ(RechargeWindow().Find<engine::LoadingBar>(kProgress)->Percent(), 100);
}

TEST_F(RechargeWindowTest, APackIsBoughtOnceAtTheShownPrice) {
    ASSERT_TRUE(EnterGame() && servers.Give(kRole, Gift::kVipPoints, 60) && servers.Give(kRole, Gift::kDiamonds, 1000));
    ASSERT_TRUE(Settle());
    const SVipPacks pack = *CGameSystemShop::GetVipPacksInfo(1);
    const int diamonds = GetUser()->data.diamonds;
    OpenVipPages();
    ASSERT_TRUE(Shows(std::to_string(pack.FullPrice())) && TapText("UI_VIP_BUY") && Settle());
    EXPECT_EQ(GetUser()->data.diamonds, diamonds - pack.FullPrice());
    EXPECT_EQ(GetUser()->GetBags().GetItemCount(pack.itemId), pack.itemCount);
    EXPECT_TRUE(Shows("UI_VIP_BUYED") && TapText("UI_VIP_BUYED") && Settle());

    // Past the client's own checks: the same again, one of a higher level, and some that do not exist.
    for (const U8 level : {1, 2, 0, 15, 255}) Ask(c2s_shop::kVipPacks, level);
    ASSERT_TRUE(Settle());
    EXPECT_EQ(Player().diamonds, diamonds - pack.FullPrice());
}

TEST_F(RechargeWindowTest, WhoLacksDiamondsForAPackIsLedToTheOffers) {
    ASSERT_TRUE(EnterGame() && servers.Give(kRole, Gift::kVipPoints, 300) && Settle());
    GetUser()->data.diamonds = 0;
    OpenVipPages();
    ASSERT_FALSE(Shows("table_recharge_12"));
    ASSERT_TRUE(TapText("UI_VIP_BUY") && Shows("UI_NOR_RMB") && TapText("UI_GOTO_VIP"));
    EXPECT_TRUE(Shows("table_recharge_12"));
}

}  // namespace
