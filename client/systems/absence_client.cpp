/*
 * Takes in what the server tells about the player's absence and stores it on the user. Both
 * answers store the values first and raise their event afterwards, so a listener can read the new
 * ones from the user.
 */
#include "client/systems/absence_client.h"

#include "client/core/requests.h"
#include "common/model/user/user.h"
#include "common/world/events.h"

qo_lib::QoEventDefine CEV_ABSENCE_ENDED("AbsenceEnded", "");
qo_lib::QoEventDefine CEV_ABSENCE_LEFT("AbsenceLeft", "");

namespace {

const RegisterSystemPart<CAbsenceClt> part(kMiscSystemName);

void Keep(CGameUser& user, const SLeaveExp& absence) {
    user.absence.exp = absence.exp;
    user.absence.seconds = absence.seconds;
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
    // The offer is cleared only when Ask reports success; otherwise the player can try again. Zero
    // experience is what marks it as gone, and the seconds stay as they are.
    if (Ask(c2s_absence::kBuyAgain)) GetUser()->absence.exp = 0;
}

void CAbsenceClt::RC_LeaveExp(CGameUser& user, const SLeaveExp& absence) {
    Keep(user, absence);
    Broadcast(CEV_ABSENCE_ENDED);
}

void CAbsenceClt::RC_VipLeaveExp(CGameUser& user, const SLeaveExp& absence) {
    Keep(user, absence);
    Broadcast(CEV_ABSENCE_LEFT);
}
