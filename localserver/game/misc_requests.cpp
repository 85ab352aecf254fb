/*
 * Answers a player's requests for a new name, a new head or more stamina, and tells the client
 * where the chat server is. A handler reads its fields from the packet, asks the shared rules,
 * changes the user and sends the answer. Its result says only whether the packet could be read: a
 * request that the rules refuse is still answered and gives true.
 */
#include "localserver/game/misc_requests.h"

#include <utility>

#include "common/data/language.h"
#include "common/data/resources.h"
#include "common/data/vip_table.h"
#include "common/model/user/user.h"
#include "common/model/user/user_events.h"
#include "common/systems/misc/profile_rules.h"
#include "common/world/events.h"
#include "localserver/realm.h"

namespace localserver {

bool OnChangeName(Player& player, QoPacket& in) {
    std::string name;
    if (!in.ReadString(name)) return false;
    CGameUser& user = *player.user;
    Roles& roles = player.realm.roles;
    if (CheckRename(&user, name) != kNameAllowed || !roles.IsFreeName(name)) {
        user.SysMsg(LanStringFind("UI_CHANGE_ERROR"), kSysMsgToast);
        return true;
    }

    // Paid before the counters change, because RenamePrice works from the same user.
    user.RemoveDiamond(RenamePrice(user));
    const bool isFirst = std::exchange(user.profile.renamed, 1) == 0;
    ++user.profile.renames;
    roles.Rename(user, name);
    Broadcast(EV_UserChangeName, &user);

    QoPacket answer = player.Begin(kMiscSystemName, s2c_misc::kChangeName);
    // The flag is written only at the first renaming, ahead of the name, so this answer has two
    // layouts and the reader must know which one to expect.
    if (isFirst) WriteFields(answer, user.profile.renamed);
    player.Send(WriteFields(answer, name, user.profile.renames));
    return true;
}

// The client shows its choice at once, so a refusal too tells it which head it has.
bool OnChangeHead(Player& player, QoPacket& in) {
    uint8_t kind = 0;
    uint32_t headId = 0;
    if ((in << kind << headId).IsError()) return false;
    CGameUser& user = *player.user;
    if (CheckChangeHead(&user, headId, static_cast<EHeadKind>(kind))) user.profile.headId = headId;
    player.Send(kMiscSystemName, s2c_misc::kChangeHead, user.profile.headId);
    return true;
}

bool OnBuyStamina(Player& player, QoPacket&) {
    CGameUser& user = *player.user;
    const EBuyBpResult result = user.CheckBuyBp();
    if (result == kBuyBpAllowed) {
        // The count before this purchase selects the price: the first one pays buyBp[0].
        // CheckBuyBp must have allowed it, since the index is not tested here.
        user.RemoveDiamond(user.GetVipInfo()->buyBp[user.stamina.purchases++]);
        user.AddUserBp(static_cast<int16_t>(GetBuyBPCount()));
    }
    player.Send(kMiscSystemName, s2c_misc::kBuyBpBack, static_cast<uint8_t>(result));
    return true;
}

void SendChatServer(Player& player) {
    const SServerAddress chat = player.realm.AddressOf(Server::kChat);
    player.Send(kMiscSystemName, s2c_misc::kChatServerInfo, chat.host, int32_t{chat.port});
}

}  // namespace localserver
