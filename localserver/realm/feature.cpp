/*
 * Finds the player behind an event's creature, and gives features their common way to refuse a
 * request and to report progress to all features.
 */
#include "localserver/realm/feature.h"

#include "common/model/user/user.h"
#include "common/model/user/user_events.h"
#include "localserver/realm/realm.h"

namespace localserver {

void Feature::AddRequest(const char* system, int16_t id, Handler handler) {
    m_requests.push_back({system, id, std::move(handler)});
}

// A hero leads to its master. A user whose login isn't in the playing phase has no owner here, so
// Relay drops the event.
Player* Feature::FindOwner(const CGameCreature& creature) const {
    const CGameCreature* owner = creature.IsUser() ? &creature : creature.GetMaster();
    return m_realm->players.Find(
        [owner](const Player& player) { return player.phase == Player::kPlaying && player.user == owner; });
}

Reply Refuse(Player& player, const char* textKey, Reply harmless) {
    player.user->SysMsg(textKey, kSysMsgToast);
    return harmless;
}

void Count(Player& player, Deed what, uint32_t id, int amount) {
    if (amount > 0) player.realm.features.Tell(&Feature::OnCount, player, what, id, amount);
}

}  // namespace localserver
