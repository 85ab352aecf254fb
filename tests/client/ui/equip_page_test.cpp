#include "client/ui/hero/equip/equip_layer.h"
#include "common/model/creature/npc.h"
#include "common/model/item/equipment.h"
#include "common/systems/hero/hero_container.h"
#include "localserver/areas.h"
#include "tests/client/ui/hub_test.h"

namespace {

// The page alone, in a window as large as the screen.
class EquipPageTest : public OnlineTest {
protected:
    bool EnterAsVeteran() {
        return ChooseServer(localserver::kVeteransServer) && BeginLogin() && AwaitGame() && Show(0);
    }
    static CGameNpc& Hero(int index) { return *GetUser()->GetHeroes().GetHero(index); }

    bool Show(int heroIndex, bool isOwn = true) {
        window = Hud()->Add(engine::create<CGameBaseLayer>(), 500);
        page = window->Add(CGameEquipLayer::Make(isOwn, [this](ERoleInfoType shown) { wanted = shown; }),
                           At(window->Middle()));
        if (page) page->RefreshInfo(Hero(heroIndex), true);
        return page != nullptr;
    }

    engine::Ref<CGameBaseLayer> window;
    engine::Ref<CGameEquipLayer> page;
    ERoleInfoType wanted = kRoleNothing;
};

TEST_F(EquipPageTest, ItLooksWellOnEveryScreen) {
    for (const engine::Size size : kDesignSizes) {
        if (size.width == 1136) UseChinese();
        if (size.width == 960) saveFontID(1);
        UseScreen(size);
        ASSERT_TRUE(EnterAsVeteran());
        Pass(500);
        KeepPicture("equip-page");
        page = nullptr;
        window = nullptr;
        ExitApp();
    }
}

}  // namespace
