#pragma once

#include "common/protocol/golden_hand.h"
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
    void RC_GoldHand(CGameUser& user, EGoldHandResult result);
    void RC_MoreHand(CGameUser& user, const SHandUses& multipliers);

    int m_goldBefore = 0;  // the player's, at the last use
};

CGoldHandClt* GoldHand();  // null without a world
