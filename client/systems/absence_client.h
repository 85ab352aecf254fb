#pragma once

#include "common/protocol/absence.h"
#include "common/world/system_part.h"
#include "qo_lib/event.h"

extern qo_lib::QoEventDefine CEV_ABSENCE_ENDED;  // the experience for the player's absence has arrived
extern qo_lib::QoEventDefine CEV_ABSENCE_LEFT;   // what of it can still be bought has changed

// The experience for the player's last absence. It is in CGameUser::absence while the player can buy it once more.
class CAbsenceClt : public CSystemPart {
public:
    void SendBuyVipLeaveTime() const;

private:
    void RegisterCmds(CCmdChannel& channel) override;
    void RC_LeaveExp(CGameUser& user, const SLeaveExp& absence);
    void RC_VipLeaveExp(CGameUser& user, const SLeaveExp& absence);
};

CAbsenceClt* AbsenceSystem();  // null without a world
