#pragma once

#include <cstdint>
#include <string>

#include "common/world/system_part.h"

// The part of the chat's block list in the game system "misc". The list itself is the player's: whoever blocks or
// unblocks somebody also calls CGameUser::AddChatBlack or RemoveChatBlack, for the server sends it at his entry only.
class CBlockListClt : public CSystemPart {
public:
    void SendAddChatBlack(uint64_t playerId, const std::string& name, const std::string& head, int16_t level) const;
    void SendRemoveChatBlack(uint64_t playerId) const;

private:
    void RegisterCmds(CCmdChannel& channel) override;
    int RC_ChatBlack(qo_lib::QoPacket& in);
};

CBlockListClt* BlockList();  // null without a world
