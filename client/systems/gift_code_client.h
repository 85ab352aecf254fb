#pragma once

#include <string>

#include "common/protocol/gift_code.h"
#include "common/world/system_part.h"
#include "qo_lib/event.h"

extern qo_lib::QoEventDefine CEV_GIFT_CODE_REFUSED;  // int CardTypeError

// Gift codes, as a part of the game system "misc". What a code has brought arrives as CEV_REWARDS.
class CGiftCodesClt : public CSystemPart {
public:
    void SendDuiHuan(const std::string& code) const;

private:
    void RegisterCmds(CCmdChannel& channel) override;
    void RC_GetCard(const SGiftCodeAnswer& answer);
};

CGiftCodesClt* GiftCodes();  // null without a world
