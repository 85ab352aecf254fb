#pragma once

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
    int RC_LeaveExp(qo_lib::QoPacket& in);
    int RC_VipLeaveExp(qo_lib::QoPacket& in);
};

CAbsenceClt* AbsenceSystem();  // null without a world
