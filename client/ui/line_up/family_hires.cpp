/*
 * Collects an offer for each occupied garrison place of the player's fellow family members, in the
 * order of the record, and returns none without a family record.
 */
#include "client/ui/line_up/line_up.h"
#include "common/data/npc_table.h"
#include "common/model/user/user.h"
#include "common/systems/family/family.h"

std::vector<SHireOffer> FamilyHires(const CGameUser& user) {
    std::vector<SHireOffer> offers;
    if (!user.family.record) return offers;
    for (const FamilyInfo::Member& member : user.family.record->members) {
        if (member->id == user.GetDbId()) continue;
        for (const FamilyGarrisonInfo& place : member->garrison) {
            // A hero that the npc table doesn't know is left out, like an empty place.
            if (place.IsEmpty() || !ResFindNpc(static_cast<int>(place.heroId))) continue;
            SHireOffer& offer = offers.emplace_back();
            offer.hire = {member->id, place.heroId};
            offer.star = place.star;
            offer.color = place.color;
            offer.level = place.level;
            offer.combat = static_cast<int>(place.combat);
            // A place that waits is offered for nothing, whatever price it carries.
            offer.price = place.waits ? 0 : place.price;
        }
    }
    return offers;
}
