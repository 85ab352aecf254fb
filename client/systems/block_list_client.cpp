/*
 * Changes the player's own block list at once, sends the matching request, and then broadcasts
 * CEV_BLOCK_LIST, so listeners hear of a change without waiting for an answer. A list from the
 * server is merged in and ends with the same broadcast. CEV_BLOCK_PLAYER takes the same path as a
 * direct call of Block.
 */
#include "client/systems/block_list_client.h"

#include "client/core/client_events.h"
#include "client/core/reactions.h"
#include "client/core/requests.h"
#include "common/model/user/user.h"

qo_lib::QoEventDefine CEV_BLOCK_LIST("BlockList", "");

namespace {

const RegisterSystemPart<CBlockListClt> part(kMiscSystemName);

const RegisterReactions reactions("block list", [](CReactions& on) {
    // Without a world BlockList() is null and the event is dropped. The event must carry a player,
    // because the pointer is dereferenced unchecked.
    on.Event(CEV_BLOCK_PLAYER, [](const SUserValues::BlockedPlayer* player) {
        if (BlockList()) BlockList()->Block(*player);
    });
});

}  // namespace

CBlockListClt* BlockList() {
    return part.Find();
}

void CBlockListClt::RegisterCmds(CCmdChannel& channel) {
    static const Command<CBlockListClt> kCommands[] = {
        {s2c_block_list::kBlocked, &CBlockListClt::RC_ChatBlack, "s2c_misc_chat_black"},
    };
    channel.AddCmds(this, kCommands);
}

// Without a user nothing is changed, sent or broadcast.
void CBlockListClt::Block(const SUserValues::BlockedPlayer& player) const {
    if (!GetUser()) return;
    GetUser()->AddChatBlack(player.id, player.name, player.head, player.level);
    SendAddChatBlack(player.id, player.name, player.head, player.level);
    Broadcast(CEV_BLOCK_LIST);
}

void CBlockListClt::Unblock(uint64_t playerId) const {
    if (!GetUser()) return;
    GetUser()->RemoveChatBlack(playerId);
    SendRemoveChatBlack(playerId);
    Broadcast(CEV_BLOCK_LIST);
}

void CBlockListClt::SendAddChatBlack(uint64_t playerId, const std::string& name, const std::string& head,
                                     int16_t level) const {
    const SUserValues::BlockedPlayer player{playerId, name, head, level};
    Ask(c2s_block_list::kBlock, player);
}

void CBlockListClt::SendRemoveChatBlack(uint64_t playerId) const {
    Ask(c2s_block_list::kUnblock, playerId);
}

// Entries are only added, so a blocked player who is missing from the message stays blocked. One
// broadcast covers the whole list.
void CBlockListClt::RC_ChatBlack(CGameUser& user, const SBlockList& list) {
    for (const auto& player : list) user.AddChatBlack(player.id, player.name, player.head, player.level);
    Broadcast(CEV_BLOCK_LIST);
}
