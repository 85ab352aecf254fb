// The details of items and equipment, how they are made, and where they are found.

#include "client/ui/item/detail/item_detail.h"

#include "client/ui/item/detail/equip_detail.h"
#include "client/ui/item/detail/source_panel.h"
#include "common/model/creature/npc.h"
#include "common/model/item/bags.h"
#include "common/model/item/equipment.h"
#include "common/systems/hero/hero_container.h"
#include "common/systems/item/item_system.h"
#include "tests/client/ui/hub_test.h"

using namespace engine;

namespace {

class ItemDetailTest : public HubTest {
protected:
};

TEST_F(ItemDetailTest, Pictures) {
    CGameNpc* hero = GetUser()->GetHeroes().GetHero(0);
    hero->Equipment().loadCanEquipIndex();
    ShowItemDetail(1037);
    Pass(500);
    KeepPicture("item-crown");
    ShowItemDetail(1021);
    Pass(500);
    KeepPicture("item-helm");
    ShowItemDetail(1001);
    Pass(500);
    KeepPicture("item-sword");
    ShowItemDetail(4006);
    Pass(500);
    KeepPicture("item-silk");
    FindWindow(kFuncItemDetail)->CloseUI();
    ShowGetWay(3101);
    Pass(500);
    KeepPicture("getway");
    FindWindow(kFuncGetWay)->CloseUI();
    for (const EEquipState state : {kSlotWorn, kSlotReady, kSlotCanBeMade, kSlotTooEarly, kSlotLacking}) {
        ShowEquipDetail(1017, 0, *hero, state);
        Pass(500);
        KeepPicture(FormatText("equip-%d", state));
    }
    EXPECT_TRUE(TapText("UI_EQUIP_SYN"));
    Pass(500);
    KeepPicture("equip-open");
}

}  // namespace
