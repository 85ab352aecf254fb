/*
 * Asks for the daily sign-in rewards after the shared rules have allowed them, and announces the
 * server's answers as events. The player's record is loaded from RC_Init, while the reward answers
 * only raise CEV_SIGN_IN_TAKEN and change no record themselves. LoadData runs when the player
 * enters the world.
 */
#include "client/systems/register_client.h"

#include "client/core/client_events.h"
#include "client/core/requests.h"
#include "common/model/user/user.h"
#include "common/world/events.h"
#include "common/world/world.h"

QO_DEFINE_CLASS(CGsRegisterMgrClt, CGsRegisterMgr, 0)

qo_lib::QoEventDefine CEV_SIGN_IN_TOLD("SignInTold", "");
qo_lib::QoEventDefine CEV_SIGN_IN_TAKEN("SignInTaken", "");

CGsRegisterMgrClt* RegisterSystem() {
    return FindSystem<CGsRegisterMgrClt>(kRegisterSystemName);
}

bool CGsRegisterMgrClt::Init(const qo_lib::QoIni& config) {
    if (!CGsRegisterMgr::Init(config)) return false;
    using Self = CGsRegisterMgrClt;
    using namespace s2c_register;
    static const Command<Self> kCommands[] = {
        {kInit, &Self::RC_Init, "s2c_register_init"},
        {kGetRewardBack, &Self::RC_GetReward, "s2c_register_get_reward_back"},
        {kGetVipRewardBack, &Self::RC_GetVipReward, "s2c_register_get_vipreward_back"},
    };
    RegisterCmd(this, kCommands);
    Listen(EV_UserEnterWorld, this, &Self::Event_UserEnterWorld);
    return true;
}

bool CGsRegisterMgrClt::Send_GetReward() const {
    // The order matters: the user is tested before it is dereferenced, and Ask comes last so that
    // a refused check sends nothing.
    return GetUser() && CheckCanGet(*GetUser()) && Ask(c2s_register::kGetReward);
}

bool CGsRegisterMgrClt::Send_GetVipReward() const {
    // CheckCanGetVip wants a place for the entry it finds; the value is not used here.
    const SRegisterInfo* entry = nullptr;
    return GetUser() && CheckCanGetVip(*GetUser(), entry, true) && Ask(c2s_register::kGetVipReward);
}

void CGsRegisterMgrClt::RC_Init(CGameUser& user, SSignInRecord&& record) {
    // A record that cannot be read raises no event.
    if (record.Read(user)) Broadcast(CEV_SIGN_IN_TOLD);
}

void CGsRegisterMgrClt::RC_GetReward(CGameUser&) {
    Broadcast(CEV_SIGN_IN_TAKEN);
}

void CGsRegisterMgrClt::RC_GetVipReward(CGameUser& user) {
    RC_GetReward(user);
}
