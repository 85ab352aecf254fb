// How the game stage keeps the player connected: the reconnect and the switch to another server.

#include <utility>

#include "client/core/base_scene.h"
#include "client/core/client_events.h"
#include "client/core/game_client.h"
#include "client/core/plugins.h"
#include "client/core/server_areas.h"
#include "client/stages/game/game_stage.h"
#include "client/ui/framework/loading_mask.h"
#include "client/ui/framework/tip_box.h"
#include "common/data/language.h"
#include "common/model/user/user.h"
#include "common/world/events.h"
#include "engine/services/system_log.h"

using engine::SystemLog;
using qo_lib::QoTime;

namespace {

constexpr uint32_t kRetrySeconds = 1;
constexpr uint32_t kAnswerSeconds = 30;
constexpr uint32_t kServerMemorySeconds = 3600;  // within these, a refusal means another login or a restart

void Logout() {
    PluginsMgr()->Logout();
}

}  // namespace

void CGameStageGame::ListenToConnection() {
    Listen(CEV_CONNECTSERVER_OK, this, &CGameStageGame::Event_Connected);
    Listen(CEV_CONNECTSERVER_FAILED, this, &CGameStageGame::Event_ConnectFailed);
    Listen(CEV_DISCONNECT_SERVER, this, &CGameStageGame::Event_Disconnected);
    Listen(CEV_SYS_CLOSE_REASON, this, &CGameStageGame::Event_CloseReason);
    Listen(CEV_GO_HOME, this, &CGameStageGame::Event_GoHome);
    Listen(CEV_USER_UPDATED, this, &CGameStageGame::Event_UserUpdated);
}

void CGameStageGame::TickReconnect() {
    if (m_patience.IsOver()) {
        m_patience.Stop();
        LiftMask();  // nothing else would do it while the server is unreachable
        m_timeOutDue = true;
    }
    if (m_nextAttempt.IsOver()) {
        m_nextAttempt.Stop();
        if (App()->Link().autoReconnect) App()->ConnectServer();
    }
}

// A server may keep the connection and still never answer; the waiting mask must go all the same. After a purchase
// in doubt, what it owes is the player's record.
void CGameStageGame::TickAwaitedReplies() {
    CServerLink& link = App()->Link();
    const CAwaitedReplies& awaited = link.AwaitedReplies();
    const auto isWaiting = [&] { return !awaited.IsEmpty() || (awaited.IsPurchaseInDoubt() && !m_inOutage); };
    if (m_replyDue.IsOver() && isWaiting()) {
        m_replyDue.Stop();
        if (link.GiveUpWaiting()) {
            m_givenUpKey = "MSG_REQUEST_NOT_SENT";
        } else if (awaited.IsPurchaseInDoubt()) {
            link.Disconnect();  // the reconnect brings the server's record of the player
        } else {
            m_timeOutDue = true;
        }
    }
    if (!isWaiting()) {
        m_replyDue.Stop();
    } else if (!m_replyDue.IsSet()) {
        m_replyDue.Start(GetOutTime());
    }
}

// In every tick, since the scene may change during an outage.
void CGameStageGame::TickNotices() {
    if (CGameBaseScene* hub = GetScene()) {
        if (std::exchange(m_timeOutDue, false)) {
            if (m_timeOutBox) m_timeOutBox->CloseTip();
            m_timeOutBox = engine::Ref<CGameTipBox>(AddOutGame(hub));
        }
        if (const char* key = std::exchange(m_givenUpKey, nullptr)) AddOutGame(hub, LanStringFind(key));
    }
    CGameBaseScene* scene = m_patience.IsSet() ? ShownScene() : nullptr;
    if (scene && scene->TakesReconnectMask()) AddLoadingAction(scene, LanStringFind("MSG_RECONNECTING"));
}

void CGameStageGame::LiftMask() {
    CloseLoadingAction(engine::RunningScene());
}

void CGameStageGame::HeadHome() {
    App()->Link().address = m_home;
    App()->Link().hold = true;
    m_nextAttempt.Start(kRetrySeconds);
    if (m_inOutage) return;
    m_inOutage = true;
    m_outageStart = QoTime::Second();
    m_patience.Start(GetOutTime());
}

void CGameStageGame::EndOutage() {
    m_inOutage = false;
    m_nextAttempt.Stop();
    m_patience.Stop();
    m_replyDue.Stop();  // what leaves the buffer now has its whole time
    App()->Link().hold = false;
    LiftMask();
    m_timeOutDue = false;
    if (const engine::Ref<CGameTipBox> box = std::exchange(m_timeOutBox, nullptr)) box->CloseTip();
}

// The server will not have the player again: no attempt follows, and no reply will come.
void CGameStageGame::OfferLogout(const char* textKey) {
    EndOutage();
    App()->Link().autoReconnect = false;
    App()->Link().GiveUpWaiting();
    m_givenUpKey = nullptr;
    if (!engine::RunningScene()) return Logout();
    ShowBox(engine::RunningScene(), LanStringFind(textKey), Logout);
}

void CGameStageGame::Event_Connected() {
    if (!IsCurrent()) return;
    if (m_switch == ESwitch::kAcross) return JoinAcross();

    const SReconnect request{App()->login.gameLoginId, App()->login.token};
    App()->Link().SendNow(ToServer(c2s::kReconnect, request));
    App()->Link().hold = true;
    m_nextAttempt.Start(kAnswerSeconds);  // a server may answer pings and nothing else
    SystemLog("stage game:send reconnect %d", ++m_reconnects);
}

void CGameStageGame::Event_ConnectFailed() {
    if (!IsCurrent()) return;
    HeadHome();
    if (m_switch == ESwitch::kAcross) {
        m_switch = ESwitch::kUnreachable;
    } else {
        SystemLog("stage game:connect fail %d", ++m_failures);
    }
}

void CGameStageGame::Event_Disconnected() {
    if (!IsCurrent() || !App()->Link().autoReconnect) return;
    HeadHome();
    if (m_switch == ESwitch::kAcross) {
        m_switch = ESwitch::kDropped;
    } else {
        SystemLog("stage game:disconnect %d", ++m_drops);
    }
}

// The other server closes the connection to send the player home.
void CGameStageGame::Event_CloseReason() {
    if (IsCurrent() && m_switch != ESwitch::kAcross && App()->Link().autoReconnect) OfferLogout("msg_sys_close");
}

void CGameStageGame::Event_GoHome() {
    if (m_switch == ESwitch::kAcross) App()->DisconnectServer();
}

// Not earlier: the record may come seconds after the connection, and until then the displayed prices are the old ones.
void CGameStageGame::Event_UserUpdated() {
    CAwaitedReplies& awaited = App()->Link().AwaitedReplies();
    if (!awaited.IsPurchaseInDoubt()) return;
    awaited.EndDoubt();
    m_givenUpKey = "MSG_PURCHASE_UNANSWERED";
}

void CGameStageGame::RC_ReconnectRet(uint8_t result) {
    SystemLog("reconnect ret : %d", result);

    if (result != 0) {
        const bool recent = QoTime::Second() - m_outageStart <= kServerMemorySeconds;
        return OfferLogout(recent ? "MSG_SERVER_OTHER_CONNECT_ERROR" : "MSG_SERVER_CONNECT_ERROR");
    }
    EndOutage();
    App()->Link().SendKept();  // the outcome of a fight comes before what the player has asked since
    if (CGameUser* user = GetUser()) user->OnReConnect();
    ReportSwitchEnd();
}

void CGameStageGame::RC_ConnectAcross(const SConnectAcross& order) {
    m_switch = ESwitch::kAcross;
    m_switchKey = order.key;
    m_nextAttempt.Stop();
    App()->Link().address = order.server;
    App()->Link().hold = true;
    App()->DisconnectServer();
    App()->ConnectServer();
}

void CGameStageGame::JoinAcross() {
    EndOutage();
    CGameUser* user = GetUser();
    if (!user) return;
    const SJoinAcross join{GetCurServerId(), user->GetDbId(), m_switchKey};
    App()->SendPacket(ToServer(c2s::kJoinAcross, join));
    user->SendBuffered();
}

void CGameStageGame::ReportSwitchEnd() {
    if (m_switch != ESwitch::kUnreachable && m_switch != ESwitch::kDropped) return;
    const ESwitchEnd end = m_switch == ESwitch::kUnreachable ? kSwitchUnreachable : kSwitchDropped;
    App()->SendPacket(ToServer(c2s::kSwitchEnded, end));
    m_switch = ESwitch::kNone;
}
