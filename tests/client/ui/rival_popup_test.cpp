/*
 * Opens the popup about a rival over a blank window and taps it in two places. A tap in the middle
 * only closes it, while one on its button closes it and starts the fight. The fixture counts the
 * fights through the popup's callback.
 */
#include "client/ui/modes/rival_popup.h"

#include "common/model/user/user.h"
#include "common/systems/hero/hero_container.h"
#include "localserver/areas.h"
#include "tests/client/ui/hub_test.h"

namespace {

class RivalPopupTest : public HubTest {
protected:
    void SetUp() override {
        // The login below chooses its own server, so this calls OnlineTest::SetUp and passes over
        // the one of HubTest.
        ASSERT_NO_FATAL_FAILURE(OnlineTest::SetUp());
        ASSERT_TRUE(ChooseServer(localserver::kVeteransServer) && BeginLogin() && AwaitGame());
    }

    // With a fresh fighter, a wounded one, a dead one and two without known values.
    void ShowRivalOver(CGameBaseLayer& window) {
        SRival rival;
        rival.picture = "head1000.png";
        rival.level = 34;
        rival.name = "Ferron";
        rival.aside = "(3/50)";
        const std::optional<SBabelHeroState> states[] = {
            SBabelHeroState{}, SBabelHeroState{0.4f, 700, false}, SBabelHeroState{0, 0, true}, {}, {}};
        for (int place = 0; place < 5; ++place) {
            // A place without a hero gives null and is left out, so the popup may get fewer than
            // five fighters.
            const CGameNpc* hero = GetUser()->GetHeroes().GetHero(place);
            if (hero) rival.fighters.push_back({CStarLvHead::CreateHead(*hero, false), states[place]});
        }
        rival.onFight = [this] { ++fights; };
        ShowRival(window, std::move(rival));
        Pass(500);
    }

    // Gives kFuncMail an empty window for the popup to lie over.
    const RegisterWindow<Blank> blank{kFuncMail};
    int fights = 0;
};

TEST_F(RivalPopupTest, AnyTouchClosesItAndOnlyTheButtonFights) {
    CGameBaseLayer* window = OpenWindow(kFuncMail);
    ASSERT_TRUE(window);
    const engine::Vec2 middle = window->Middle();
    ShowRivalOver(*window);
    KeepPicture("rival");
    EXPECT_TRUE(Shows("Ferron") && Shows("UI_BABEL_DEAD"));
    host.Tap(middle);
    EXPECT_FALSE(Shows("Ferron"));
    EXPECT_EQ(fights, 0);

    ShowRivalOver(*window);
    host.Tap(middle + engine::Vec2{289, 0});
    // No time passes between the two taps, and still fights may only reach 1.
    host.Tap(middle + engine::Vec2{289, 0});  // twice in a hurry
    Pass(500);
    EXPECT_FALSE(Shows("Ferron"));
    EXPECT_EQ(fights, 1);
}

}  // namespace
