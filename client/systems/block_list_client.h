#pragma once

#include <cstdint>
#include <string>

#include "common/model/user/user_values.h"
#include "common/protocol/block_list.h"
#include "common/world/events.h"
#include "common/world/system_part.h"

extern qo_lib::QoEventDefine CEV_BLOCK_LIST;  // somebody has been blocked or unblocked

// The chat's block list in the game system "misc". The list itself is in CGameUser::chat. It changes at once, because
// the server only sends it when the player enters the game.
class CBlockListClt : public CSystemPart {
public:
    void Block(const SUserValues::BlockedPlayer& player) const;
    void Unblock(uint64_t playerId) const;

private:
    void SendAddChatBlack(uint64_t playerId, const std::string& name, const std::string& head, int16_t level) const;
    void SendRemoveChatBlack(uint64_t playerId) const;

    void RegisterCmds(CCmdChannel& channel) override;
    void RC_ChatBlack(CGameUser& user, const SBlockList& list);
};

CBlockListClt* BlockList();  // null without a world
