/*
 * Takes pictures of a hero's pages and popups at each design size, and asserts little more than
 * that they open. A round picks language and font, sets the screen, enters the game, walks through
 * the pages of two heroes and leaves the app again, so the next size starts from a fresh login.
 * Each popup is closed before the next is added, or they would cover one another in the pictures.
 */
#include "client/ui/hero/detail/role_layer.h"

#include "client/ui/hero/detail/lv_up_layer.h"
#include "client/ui/hero/detail/skill_layer.h"
#include "client/ui/hero/detail/talent_up_data_layer.h"
#include "common/battle/skill/skill_container.h"
#include "common/model/creature/npc.h"
#include "common/systems/hero/hero_container.h"
#include "localserver/areas.h"
#include "tests/client/ui/hub_test.h"

namespace {

class HeroDetailTest : public OnlineTest {
protected:
    bool EnterAsVeteran() {
        return ChooseServer(localserver::kVeteransServer) && BeginLogin() && AwaitGame();
    }
    static CGameNpc& Hero(int index) { return *GetUser()->GetHeroes().GetHero(index); }
    static CGameRoleLayer* Window() { return FindWindow<CGameRoleLayer>(kFuncHero); }
    // The window must be open. The wait lets the page finish sliding before a picture is taken.
    void ShowPage(ERoleInfoType page) {
        Window()->SetRoleInfo(page);
        Pass(400);
    }
};

TEST_F(HeroDetailTest, EveryPageLooksWellOnEveryScreen) {
    for (const engine::Size size : kDesignSizes) {
        if (size.width == 1136) UseChinese();
        if (size.width == 960) saveFontID(1);
        UseScreen(size);
        ASSERT_TRUE(EnterAsVeteran());
        ASSERT_TRUE(ShowHeroDetail(2));
        Pass(400);
        KeepPicture("hero-attributes");
        ShowPage(kRoleSkills);
        KeepPicture("hero-skills");
        ShowPage(kRoleTalent);
        KeepPicture("hero-talent");
        // Asking again for the page in view closes it, which leaves the hero without a page.
        ShowPage(kRoleTalent);
        KeepPicture("hero-alone");
        auto* refining = Window()->Add(engine::create<CGameTalentUpDataLayer>(), 10, CGameTalentUpDataLayer::kTag);
        // The layer is filled only after it has been added to the window, and it can refuse the
        // hero.
        ASSERT_TRUE(refining->OverLoad(Hero(2)));
        Frame();
        KeepPicture("hero-refining");
        refining->CloseUI();
        auto* popup = Hud()->Add(CGameLvUpLayer::OfAdvance(Hero(2), 10, 11, 1034), CGameLvUpLayer::kZ);
        ASSERT_TRUE(popup);
        Frame();
        KeepPicture("hero-advance-skill");
        popup->CloseUI();
        // With 0 in place of a skill's id, the popup tells of the advance alone.
        popup = Hud()->Add(CGameLvUpLayer::OfAdvance(Hero(2), 10, 11, 0), CGameLvUpLayer::kZ);
        Frame();
        KeepPicture("hero-advance");
        popup->CloseUI();
        popup = Hud()->Add(CGameLvUpLayer::OfEvolution(Hero(2), 3, 4), CGameLvUpLayer::kZ);
        ASSERT_TRUE(popup);
        Frame();
        KeepPicture("hero-evolution");
        popup->CloseUI();
        ASSERT_TRUE(ShowHeroDetail(12));
        ShowPage(kRoleSkills);
        KeepPicture("hero-skills-low");
        ShowPage(kRoleTalent);
        KeepPicture("hero-talent-low");
        ExitApp();
    }
}

}  // namespace
