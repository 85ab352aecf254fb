#pragma once

#include "common/protocol/seven_days.h"
#include "common/world/system_part.h"
#include "qo_lib/event.h"

extern qo_lib::QoEventDefine CEV_DAY_GIFT_TAKEN;  // const std::vector<SReward>*, bool whether its hero came as stones

// Claims the gifts of the player's first seven days. CGameUser::sevenDays contains those already claimed.
class CSevenDaysClt : public CSystemPart {
public:
    void Send7DayGet() const;

private:
    void RegisterCmds(CCmdChannel& channel) override;
    void RC_7DayGet(CGameUser& user, const SDayGift& gift);
};

CSevenDaysClt* SevenDaysSystem();  // null without a world
