#include "client/systems/absence_client.h"

#include "client/core/game_client.h"
#include "common/model/user/user.h"
#include "common/protocol/absence.h"
#include "common/world/events.h"

using qo_lib::QoPacket;

qo_lib::QoEventDefine CEV_ABSENCE_ENDED("AbsenceEnded", "");
qo_lib::QoEventDefine CEV_ABSENCE_LEFT("AbsenceLeft", "");

namespace {

const RegisterSystemPart<CAbsenceClt> part(kMiscSystemName);

bool ReadAbsence(QoPacket& in) {
    SLeaveExp told;
    if (!told.Serialize(in) || !GetUser()) return false;
    GetUser()->absence.exp = told.exp;
    GetUser()->absence.seconds = told.seconds;
    return true;
}

}  // namespace

CAbsenceClt* AbsenceSystem() {
    return part.Find();
}

void CAbsenceClt::RegisterCmds(CCmdChannel& channel) {
    static const Command<CAbsenceClt> kCommands[] = {
        {s2c_absence::kCameBack, &CAbsenceClt::RC_LeaveExp, "s2c_misc_leave_exp"},
        {s2c_absence::kLeft, &CAbsenceClt::RC_VipLeaveExp, "s2c_misc_vip_leave_exp"},
    };
    channel.AddCmds(this, kCommands);
}

// Nobody waits for the answer, so the offer ends here. A refusal brings it back.
void CAbsenceClt::SendBuyVipLeaveTime() const {
    if (App()->SendPacket(BeginWriteCmd(Packet(), c2s_absence::kBuyAgain)) && GetUser()) GetUser()->absence.exp = 0;
}

int CAbsenceClt::RC_LeaveExp(QoPacket& in) {
    if (!ReadAbsence(in)) return kUnreadable;
    Broadcast(CEV_ABSENCE_ENDED);
    return kHandled;
}

int CAbsenceClt::RC_VipLeaveExp(QoPacket& in) {
    if (!ReadAbsence(in)) return kUnreadable;
    Broadcast(CEV_ABSENCE_LEFT);
    return kHandled;
}
