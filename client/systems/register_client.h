#pragma once

#include "common/protocol/register.h"
#include "common/systems/register/register_system.h"
#include "qo_lib/event.h"

extern qo_lib::QoEventDefine CEV_SIGN_IN_TOLD;   // the player's record has arrived
extern qo_lib::QoEventDefine CEV_SIGN_IN_TAKEN;  // the player has received one of the day's rewards

// The game system "register" on the client: it asks for the day's rewards and keeps the player's record identical to
// the server's.
class CGsRegisterMgrClt : public CGsRegisterMgr {
    QO_CLASS(CGsRegisterMgrClt)

public:
    bool Init(const qo_lib::QoIni& config) override;

    // Each sends nothing, and answers false, when the reward is not to be had.
    bool Send_GetReward() const;
    bool Send_GetVipReward() const;

private:
    void Event_UserEnterWorld() { LoadData(); }

    void RC_Init(CGameUser& user, SSignInRecord&& record);
    void RC_GetReward(CGameUser&);
    void RC_GetVipReward(CGameUser& user);
};

CGsRegisterMgrClt* RegisterSystem();  // null without a world
