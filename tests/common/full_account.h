#pragma once

#include "common/data/npc_table.h"
#include "common/model/creature/npc.h"
#include "common/model/item/bags.h"
#include "common/model/item/equipment.h"
#include "common/model/user/user.h"
#include "common/systems/campaign/user_battle.h"
#include "common/systems/hero/hero_container.h"
#include "common/systems/hero/hero_system.h"
#include "common/systems/item/item_system.h"
#include "common/systems/pond/user_pond.h"
#include "common/systems/recharge/user_recharge.h"
#include "common/systems/shop/shop_container.h"

// Gives a user what years of play would: heroes in full equipment, a bag of items, stars, stocked shops. The sample
// tables are smaller than that, so heroes and items repeat.
inline void FillAccount(CGameUser& user, int heroes, int items) {
    constexpr int kFirstHero = 101;
    constexpr int kSampleHeroes = 30;
    const CGsItem& itemSystem = *ItemSystem_Shared();

    user.name = "Odile";
    user.data.level = 60;
    user.data.money = 5000;
    for (int i = 0; i < heroes; ++i) {
        CGameNpc* hero = HeroSystem_Shared()->CreateNpc(kFirstHero + i % kSampleHeroes);
        hero->dbId = 7000 + i;
        hero->data.level = 60;
        user.GetHeroes()._AddHero(hero);
        CEquipContainer& equipment = hero->Equipment();
        equipment.loadCanEquipIndex();
        for (int slot = 0; slot < CEquipContainer::kSlotCount; ++slot) {
            equipment.Equip(itemSystem.CreateItem(equipment.GetEquipIndex(slot)), slot, false, false);
        }
    }
    for (int grid = 0; grid < items; ++grid) {
        const CItemBaseClass* kind = itemSystem.AllItems()[grid % itemSystem.AllItems().size()];
        user.GetBags().PushItem(itemSystem.CreateItem(kind->id), grid, kItemLogNone);
    }
    for (int stage = 1; stage <= heroes * 2; ++stage) user.GetBattle().AddBattleStar(stage, 1 + stage % 3);
    for (int offer = 0; offer < 6 * kShopCount; ++offer)
        user.GetShops().GetShop(offer % kShopCount)->addItem(1001, offer);
    user.GetShops().packagesBought[4] = 2;
    user.GetRecharge().addRechargeOne(3);
    user.GetRecharge().GetMonthRecharge().endTime = 1750000000;
    user.GetPond().AddGetItemData(2001, 3);
}
