/*
 * Turns one gift into a change of the user. Values go straight to the user's own methods, while a
 * hero or an item is first created and then handed to its container. The result is false when the
 * amount isn't positive or when a hero or item could not be given.
 */
#include "localserver/realm/gifts.h"

#include <algorithm>

#include "common/model/creature/npc.h"
#include "common/model/item/bags.h"
#include "common/model/item/item_tables.h"
#include "common/model/user/user.h"
#include "common/systems/hero/hero_container.h"
#include "common/systems/hero/hero_system.h"
#include "common/systems/item/item_system.h"
#include "qo_lib/dbid.h"

namespace localserver {
namespace {

bool GiveHero(CGameUser& user, uint32_t npcId) {
    CGameNpc* hero = HeroSystem_Shared() ? HeroSystem_Shared()->CreateNpc(npcId) : nullptr;
    if (!hero) return false;
    hero->dbId = qo_lib::QoDBID::Generate();
    hero->CheckSkills();
    if (user.GetHeroes().AddHero(hero)) return true;
    // AddHero refused it, so the hero must be destroyed here.
    CGameSystemHero::DestroyNpc(hero);
    return false;
}

bool GiveItem(CGameUser& user, uint32_t itemId, int count) {
    // Room for the whole count is checked before the first piece goes in.
    if (!ItemSystem_Shared() || !user.GetBags().CheckAddItem(itemId, count)) return false;
    while (count > 0) {
        std::unique_ptr<CItemInstance> item = ItemSystem_Shared()->CreateItem(itemId);
        if (!item) return false;
        item->count = item->itemClass->countable ? count : 1;  // what does not stack takes a grid a piece
        count -= item->count;
        if (!user.GetBags().AddItem(std::move(item), kItemLogReward)) return false;
    }
    return true;
}

}  // namespace

bool Give(CGameUser& user, Gift gift, int amount, uint32_t id) {
    if (amount <= 0) return false;
    switch (gift) {
        case Gift::kMoney:
            user.AddMoney(amount);
            break;
        case Gift::kDiamonds:
            user.AddDiamond(amount);
            break;
        case Gift::kStamina:
            // The cast alone would turn 40000 into -25536; the limit gives 32767.
            user.AddUserBp(static_cast<int16_t>(std::min(amount, INT16_MAX)));
            break;
        case Gift::kSkillPoints:
            // Likewise 300 becomes 255, not 44.
            user.AddUserSP(static_cast<uint8_t>(std::min(amount, UINT8_MAX)));
            break;
        case Gift::kExp:
            user.AddExp(amount, true, true);
            break;
        case Gift::kVipPoints:
            user.AddRewardVip(static_cast<uint32_t>(amount));
            break;
        case Gift::kFeats:
            user.AddFeats(amount);
            break;
        case Gift::kHero:
            // The amount isn't used: one call gives one hero, and Grant asks for one.
            return GiveHero(user, id);
        case Gift::kItem:
            return GiveItem(user, id, amount);
    }
    return true;
}

}  // namespace localserver
