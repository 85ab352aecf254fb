#pragma once

#include "common/world/system_part.h"
#include "qo_lib/event.h"

extern qo_lib::QoEventDefine EVENT_GOLD_HAND;  // one use has brought its gold
extern qo_lib::QoEventDefine
    EVENT_GOLD_HAND_MORE;  // const std::vector<uint8_t>*: the multipliers of several, last first

// The golden hand's part of the game system "misc". The windows ask the player's own checks first.
class CGoldHandClt : public CSystemPart {
public:
    void SendGoldHand();
    void SendMoreHand() const;

private:
    void RegisterCmds(CCmdChannel& channel) override;
    int RC_GoldHand(qo_lib::QoPacket& in);
    int RC_MoreHand(qo_lib::QoPacket& in);

    int m_goldBefore = 0;  // the player's, at the last use
};

CGoldHandClt* GoldHand();  // null without a world
