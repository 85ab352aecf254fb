#pragma once

#include "common/world/system_part.h"
#include "qo_lib/event.h"

extern qo_lib::QoEventDefine CEV_ABSENCE_ENDED;  // what the player has earned while he was away has been told
extern qo_lib::QoEventDefine CEV_ABSENCE_LEFT;   // what of it can still be bought has changed

// The experience of the player's last absence, which lies in CGameUser::absence as long as he may buy it once more.
class CAbsenceClt : public CSystemPart {
public:
    void SendBuyVipLeaveTime() const;

private:
    void RegisterCmds(CCmdChannel& channel) override;
    int RC_LeaveExp(qo_lib::QoPacket& in);
    int RC_VipLeaveExp(qo_lib::QoPacket& in);
};

CAbsenceClt* AbsenceSystem();  // null without a world
