/*
 * Asks the server for its time and sets the client's clocks by the answer. Init registers the
 * command that brings the time and listens for the player's entry and for the updates that follow
 * it.
 */
#include "client/core/sync/sync_system.h"

#include "client/core/client_events.h"
#include "client/core/game_client.h"
#include "common/protocol/sync.h"
#include "common/world/events.h"
#include "common/world/world.h"
#include "qo_lib/packet.h"

using qo_lib::QoPacket;

QO_DEFINE_CLASS(CGameSystemSyncClt, CGameSystemImp, 0)

CGameSystemSyncClt* SystemSync() {
    return FindSystem<CGameSystemSyncClt>(kSyncSystemName);
}

bool CGameSystemSyncClt::Init(const qo_lib::QoIni&) {
    using Sync = CGameSystemSyncClt;
    static const Command<Sync> kCommands[] = {
        {s2c_sync::kServerTime, &Sync::RC_ServerTime, "s2c_sync_get_server_time"},
    };
    RegisterCmd(this, kCommands);
    Listen(EV_UserEnterGame, this, &Sync::Event_UserEnterGame);
    Listen(EV_UserEnterUpdate, this, &Sync::Event_UserEnterUpdate);
    return true;
}

void CGameSystemSyncClt::OnGetServerTime() {
    constexpr uint32_t kPauseSeconds = 30;
    if (m_timeRequestPause.IsAhead()) return;
    // Counted from the request, not the answer: after one at second 0, a call at second 12 sends
    // nothing.
    m_timeRequestPause.Start(kPauseSeconds);
    App()->SendPacket(BeginWriteCmd(Packet(), c2s_sync::kGetServerTime));
}

int CGameSystemSyncClt::RC_ServerTime(QoPacket& in) {
    uint32_t seconds = 0;
    // An unreadable answer leaves the clocks as they were.
    if (!in.ReadUint(seconds)) return kUnreadable;
    App()->Clocks().SetServerTime(seconds);
    return kHandled;
}
