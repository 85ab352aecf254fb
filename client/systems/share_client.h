#pragma once

#include <optional>

#include "common/protocol/share.h"
#include "common/world/system_part.h"
#include "qo_lib/event.h"

extern qo_lib::QoEventDefine CEV_SHARE_ASKED;     // the server knows that the player has shared the game
extern qo_lib::QoEventDefine CEV_SHARE_ANSWERED;  // and has answered

// Tells the server that the player has shared the game with friends. Today's progress is in CGameUser::profile.
class CShareClt : public CSystemPart {
public:
    void SendShareMessage() const { Send(std::nullopt); }
    void SendMisShareMessage(uint8_t kind) const { Send(kind); }

private:
    void RegisterCmds(CCmdChannel& channel) override;
    void Send(std::optional<uint8_t> kind) const;
    void RC_ShareMessage(CGameUser& user, SShareProgress&& progress);
    void RC_MisShare(uint8_t);
};

CShareClt* ShareSystem();  // null without a world
