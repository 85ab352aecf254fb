/*
 * Follows rewards from the event that announces them to what the player sees: the popup, the
 * reveal of a single hero, and the list that merges rewards and presents its heroes. The tests
 * broadcast events or call the windows directly, let time pass for the animations and then tap OK.
 * The reveal counts as an open panel, so the panel on top tells whether one is still running.
 */
#include "client/core/client_events.h"
#include "client/systems/hero_client.h"
#include "client/ui/kit/hero_reveal.h"
#include "client/ui/kit/reward_popup.h"
#include "client/ui/kit/show_item.h"
#include "common/data/npc_table.h"
#include "common/world/events.h"
#include "tests/client/ui/hub_test.h"

using namespace engine;

namespace {

class RewardsTest : public HubTest {
protected:
    static CGameCardTypeReward* Popup() { return Hud()->Child<CGameCardTypeReward>(CGameCardTypeReward::kZ); }
    // The vector travels by its address and may be a temporary that ends with the calling
    // statement, so a listener that needs it later has to copy it.
    static void Tell(const std::vector<SReward>& rewards) { Broadcast(CEV_REWARDS, &rewards, "UI_ITEM_GET_SHOW"); }
};

TEST_F(RewardsTest, ANewPopupTakesTheOldOnesPlaceAndATapBesideItCloses) {
    Tell({{kRewardDiamonds, 50}, {1000, 3}});
    // This comes while the first popup is still open, so its x50 must be gone afterwards.
    Tell({{kRewardGold, 1200}, {1001, 1}, {HeroRewardCode(102), 1}});
    Pass(1500);
    EXPECT_TRUE(Shows("x1,200") && Shows(ResFindNpc(102)->name));
    EXPECT_FALSE(Shows("x50"));

    host.Tap({20, 20});
    Pass(200);
    EXPECT_FALSE(Popup());

    Tell({{kRewardGold, 7}});
    ASSERT_TRUE(TapText("BUTTON_OK"));
    Pass(200);
    EXPECT_FALSE(Popup());
}

TEST_F(RewardsTest, AHeroIsRevealedUntilOkIsTappedAndThenTheNextOneComes) {
    int closed = 0;
    Broadcast(CEV_HERO_CALLED, 102u);
    Pass(2000);
    EXPECT_EQ(::App()->Panels().GetOpenPanel(), kPanelHeroReveal);
    // OK can't be tapped yet at this moment of the reveal, but it can after the next pause.
    EXPECT_FALSE(TapText("BUTTON_OK"));
    Pass(4000);
    EXPECT_TRUE(Shows(ResFindNpc(102)->name));
    ASSERT_TRUE(TapText("BUTTON_OK"));
    Pass(200);
    EXPECT_FALSE(Shows(ResFindNpc(102)->name));
    EXPECT_EQ(::App()->Panels().GetOpenPanel(), kPanelMainCity);

    // Tapping OK runs the callback. The unknown hero 9999 shows nothing but still runs its own
    // callback, so closed becomes 1 and the reveal of 104 can follow.
    RevealHero(103, true, [&closed] {
        RevealHero(9999, false, [&closed] { ++closed; });
        RevealHero(104);
    });
    Pass(6000);
    EXPECT_TRUE(Shows("UI_HERO_TO_CHIP"));
    ASSERT_TRUE(TapText("BUTTON_OK"));
    Pass(1000);
    EXPECT_EQ(closed, 1);
    EXPECT_EQ(::App()->Panels().GetOpenPanel(), kPanelHeroReveal);
}

// The knight is new and comes twice. The player already has the archer, and there is also an unknown hero.
TEST_F(RewardsTest, TheListMergesEqualRewardsAndPresentsItsHeroesInTurn) {
    const int32_t knight = HeroRewardCode(101);
    const int32_t archer = HeroRewardCode(102);
    auto* list = OpenWindow<CGameShowItem>(kFuncShowItem);
    ASSERT_TRUE(list);
    list->setShowHero({knight});
    list->ShowItem(
        {{kRewardGold, 100}, {1001, 3}, {archer, 1}, {knight, 2}, {kRewardGold, 50}, {HeroRewardCode(999), 1}});
    Pass(6000);
    // The new knight comes first as himself. His second copy and the archer then come as
    // fragments, and the unknown hero has no turn.
    const bool fragments[] = {false, true, true};
    for (const bool asFragments : fragments) {
        EXPECT_EQ(Shows("UI_HERO_TO_CHIP"), asFragments);
        EXPECT_EQ(Shows("UI_HERO_NEW"), !asFragments);
        ASSERT_TRUE(TapText("BUTTON_OK"));
        Pass(6000);
    }
    EXPECT_TRUE(Shows("x150") && Shows("x3") && Shows("x7"));
    // 100 and 50 gold were merged into x150, so neither the single amount nor the knight's count
    // of 2 may appear.
    EXPECT_FALSE(Shows("x100") || Shows("x2"));
    ASSERT_TRUE(TapText("BUTTON_OK"));
    Pass(200);
    EXPECT_FALSE(FindWindow(kFuncShowItem));

    list = OpenWindow<CGameShowItem>(kFuncShowItem);
    // Together the equal counts make 4294967294, which is more than an int32_t holds.
    list->ShowItem({{knight, INT32_MAX}, {knight, INT32_MAX}});  // a preview presents nobody
    Pass(2000);
    EXPECT_EQ(::App()->Panels().GetOpenPanel(), kFuncShowItem);
}

}  // namespace
