#pragma once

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

    int RC_Init(qo_lib::QoPacket& in);
    int RC_GetReward(qo_lib::QoPacket& in);
    int RC_GetVipReward(qo_lib::QoPacket& in);
};

CGsRegisterMgrClt* RegisterSystem();  // null without a world
