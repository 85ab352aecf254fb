// The entrance to the duel hall. It opens with the server's answer.

#include "client/systems/lbs_client.h"
#include "client/ui/framework/entrances.h"

namespace {

const RegisterEntrance entrance(kFuncDuels, [](SEntrance& hall) {
    hall.gate = FromLevel(CGsLBSMgr::GetHallLevel, "LBSE_NOT_LEVEL");
    hall.open = [](EFUNC_TYPE, EFUNC_TYPE) {
        if (LBSSystem()) LBSSystem()->Send_EnterHall(true);
    };
});

}  // namespace
