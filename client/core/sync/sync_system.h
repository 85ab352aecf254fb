#pragma once

#include "client/core/deadline.h"
#include "common/world/game_system.h"

// Keeps the player on this device as the server has him: it builds him when he enters the game, reads him anew after
// a reconnect, and applies the server's small updates in between.
class CGameSystemSyncClt : public CGameSystemImp {
    QO_CLASS(CGameSystemSyncClt)

public:
    bool Init(const qo_lib::QoIni& config) override;

    void OnGetServerTime();  // asks the server, at most once in 30 seconds

private:
    int RC_ServerTime(qo_lib::QoPacket& in);

    // sync_entry.cpp
    void Event_UserEnterGame(qo_lib::QoPacket* in);
    void Event_UserEnterUpdate(qo_lib::QoPacket* in);
    bool RC_UserEnterWorld(qo_lib::QoPacket& in);

    CDeadline m_timeRequestPause;
};

CGameSystemSyncClt* SystemSync();  // null without a world
