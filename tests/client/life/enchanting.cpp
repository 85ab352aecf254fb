// Dust makes the heroes' equipment stronger, and soul stones their bonds.

#include "client/systems/group_client.h"
#include "client/systems/item_client.h"
#include "common/data/group_table.h"
#include "common/model/creature/npc.h"
#include "common/model/item/bags.h"
#include "common/model/item/equipment.h"
#include "common/model/user/user.h"
#include "common/systems/hero/hero_container.h"
#include "common/systems/hero/hero_system.h"
#include "tests/client/life/life.h"

namespace {

// Spends dust on the best team's equipment and soul stones on groups of heroes, one accepted
// request a call. Enchant tries kinds of dust, heroes and places in turn until the client takes
// one combination. RaiseAGroup asks the group check first and then looks for a hero whose stones
// can pay.
bool Enchant(Life& life) {
    constexpr int kMost = 50;
    for (const uint32_t dust : {4001u, 4002u, 4003u}) {
        // At most 50 go into one request: of 120 pieces 50 are offered, of 30 all 30. With 0 the
        // inner loop doesn't run.
        const int pieces = std::min(Life::User().GetBags().GetItemCount(dust), kMost);
        for (const int32_t slot : Life::BestTeam()) {
            const CGameNpc* hero = slot == kNoHero ? nullptr : Life::User().GetHeroes().GetHero(slot);
            for (int place = 0; hero && pieces > 0 && place < CEquipContainer::kSlotCount; ++place) {
                if (ItemSystem()->OnItemSmithing({{dust, pieces}}, place, slot)) return life.Answered();
            }
        }
    }
    return false;
}

bool RaiseAGroup(Life& life) {
    constexpr int kStonesInAPlace = 3;
    for (const GroupUserInfo& group : Life::User().GetGroups()) {
        if (GroupSystem()->CheckUpLevel(Life::User(), group) != kGroupOk || !group.row) continue;
        for (const int npcId : group.row->heroIds) {
            const SCallHero* call = HeroSystem_Shared()->FindCallHero(npcId);
            // Passes over heroes who can't be summoned or have fewer than three stones; the
            // request then names this one kind alone.
            if (!call || Life::User().GetBags().GetItemCount(call->soulId) < kStonesInAPlace) continue;
            return GroupSystem()->Send_GroupUpLevel(group.id, {static_cast<int32_t>(call->soulId)}) && life.Answered();
        }
    }
    return false;
}

const RegisterChores chores({
    {"heroes' pieces are enchanted", kFuncEnchant, SChore::kAgain, Enchant},
    {"heroes' groups are raised", kFuncGroups, SChore::kAgain, RaiseAGroup},
});

}  // namespace
