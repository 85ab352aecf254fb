/*
 * Takes the player from the redirect to the game in a chain of replies: DoConnect opens the
 * connection, Event_Connected sends the ticket, and the queue, the role list and perhaps a new
 * role lead to RC_EnterGame, which hands over to the game stage. One deadline, m_answerDue, runs
 * while the next move is the server's and stops while the player queues or chooses a name. GiveUp
 * is the shared way out for a timeout, a lost connection and a close reason, and m_givenUp lets it
 * act once per visit.
 */
#include "client/stages/role/role_stage.h"

#include <random>

#include "client/core/client_events.h"
#include "client/core/fonts.h"
#include "client/core/game_client.h"
#include "client/stages/game/game_stage.h"
#include "client/stages/role/role_scene.h"
#include "client/stages/start/start_stage.h"
#include "client/ui/framework/tip_box.h"
#include "common/data/language.h"
#include "common/world/events.h"
#include "engine/host/host.h"

QO_DEFINE_CLASS(CGameStageCreateChar, CGameStage, 0)

namespace {

// Anybody who knows the token can take over the player's session, so it isn't made from the game's random numbers.
uint32_t DrawToken() {
    return std::random_device("/dev/urandom")();
}

// Not the common sheets: the hub is created before this stage is left, and has just asked for them.
void UnloadRoleSheets() {
    engine::UnloadSheet("res/plist/editname.plist");
    engine::UnloadSheet(GetFontPath() + "picture_openfunc_editname.plist");
}

void BackToStart() {
    if (App()) App()->SetCurStage(kStartStage);
}

}  // namespace

bool CGameStageCreateChar::Init(const qo_lib::QoIni&) {
    using Stage = CGameStageCreateChar;
    static const Command<Stage> kCommands[] = {
        {l2c::kRedirect, &Stage::RC_Redirect, "l2c_redir"},
        {s2c::kLoginRet, &Stage::RC_LoginRet, "s2c_relogin_ret"},
        {s2c::kWaiting, &Stage::RC_Waiting, "s2c_waiting"},
        {s2c::kRoleList, &Stage::RC_RoleList, "s2c_list_char"},
        {s2c::kCreateRoleRet, &Stage::RC_CreateRoleRet, "s2c_create_char_ret"},
        {s2c::kEnterGame, &Stage::RC_EnterGame, "s2c_enter_game"},
        {s2c::kKusoTime, &Stage::RC_KusoTime, "s2c_kuso_Time"},
        {s2c::kCloseReason, &Stage::RC_CloseReason, "sys_close_reason"},
    };
    RegisterCmd(this, kCommands);
    Listen(CEV_CONNECTSERVER_OK, this, &Stage::Event_Connected);
    Listen(CEV_CONNECTSERVER_FAILED, this, &Stage::Event_ConnectFailed);
    Listen(CEV_DISCONNECT_SERVER, this, &Stage::Event_Disconnected);
    Listen(CEV_SYS_CLOSE_REASON, this, &Stage::Event_CloseReason);
    return true;
}

void CGameStageCreateChar::EnterStage() {
    m_queuePosition = 0;
    m_nameWanted = false;
    // Left set from an earlier visit, this would keep GiveUp from doing anything, and a lost
    // connection would go unreported.
    m_givenUp = false;
    AwaitServer(true);
    RunScene(engine::create<CGameCreateCharScene>());
}

CGameCreateCharScene* CGameStageCreateChar::Scene() const {
    // The cast holds because EnterStage runs this kind of scene and no other.
    return static_cast<CGameCreateCharScene*>(GetScene());
}

void CGameStageCreateChar::LeaveStage() {
    ForgetScene();
}

void CGameStageCreateChar::Tick(uint32_t) {
    if (m_answerDue.IsOver()) GiveUp("MSG_SERVER_CONNECT_TIMEOUT");
}

void CGameStageCreateChar::AwaitServer(bool awaited) {
    if (awaited) {
        // Each call starts the full time again, so every step of the login has its own allowance.
        m_answerDue.Start(GetOutTime());
    } else {
        m_answerDue.Stop();
    }
}

// The ticket is valid for one connection, so the only way on is another login.
void CGameStageCreateChar::GiveUp(const char* textKey) {
    if (!IsCurrent() || m_givenUp) return;
    // Set before the disconnect, so that a disconnect event which follows finds it and shows no
    // second box.
    m_givenUp = true;
    AwaitServer(false);
    App()->DisconnectServer();
    ShowBox(GetScene(), LanStringFind(textKey), BackToStart);
}

void CGameStageCreateChar::DoConnect() {
    AwaitServer(true);
    App()->Link().address = m_redirect.server;
    App()->DisconnectServer();
    App()->ConnectServer();
}

bool CGameStageCreateChar::SenderCreateRole(const std::string& name) {
    if (!IsCurrent()) return false;
    // If the packet isn't accepted, the state stays as it was: a name is still wanted and the
    // clock stays stopped.
    if (!App()->SendPacket(ToServer(c2s::kCreateRole, name))) return false;
    m_nameWanted = false;
    AwaitServer(true);
    return true;
}

void CGameStageCreateChar::Event_Connected() {
    if (!IsCurrent()) return;
    // Every connection gets a new token. It is kept in App()->login because the game stage sends
    // it, together with gameLoginId, when it reconnects.
    App()->login.token = DrawToken();
    App()->SendPacket(ToServer(c2s::kLogin, SGameLogin{m_redirect.ticket, App()->login.token}));
}

void CGameStageCreateChar::Event_ConnectFailed() {
    // Once GiveUp has shown its box, the way back belongs to that box's button.
    if (!IsCurrent() || m_givenUp) return;
    const char* text = LanStringFind("gameserver_connect_failed");
    engine::ShowSystemMessage(text, text);
    App()->DisconnectServer();
    BackToStart();
}

void CGameStageCreateChar::Event_Disconnected() {
    GiveUp("MSG_LOGIN_CONNECTION_LOST");
}

void CGameStageCreateChar::Event_CloseReason() {
    GiveUp("msg_sys_close");
}

void CGameStageCreateChar::RC_Redirect(SRedirect redirect) {
    m_redirect = std::move(redirect);
    App()->login.gameLoginId = m_redirect.ticket.loginId;
    DoConnect();
}

void CGameStageCreateChar::RC_Waiting(int32_t position) {
    m_queuePosition = position;
    // At place 5 the clock stops and the tip shows 5. At place 0 the tip goes and the clock
    // starts, unless the player still has to enter a name, which may take any time.
    AwaitServer(m_queuePosition == 0 && !m_nameWanted);
    if (Scene()) m_queuePosition != 0 ? Scene()->updateWaitTip(m_queuePosition) : Scene()->hideWaitTip();
}

void CGameStageCreateChar::RC_RoleList(SRoleCount roles) {
    m_nameWanted = roles.count == 0;
    // With a role the server goes on by itself and the clock runs; without one it is the player's
    // turn.
    AwaitServer(!m_nameWanted);
    if (m_nameWanted && Scene()) Scene()->addCreateName();
}

void CGameStageCreateChar::RC_CreateRoleRet(uint8_t result) {
    // Any result but 0 gives the turn back to the player. After a 0 the clock runs on until the
    // game is entered.
    m_nameWanted = result != 0;
    AwaitServer(!m_nameWanted);
    if (m_nameWanted && Scene()) Scene()->RefuseName();
    Broadcast(CEV_CREATE_ROLE, result);
}

void CGameStageCreateChar::RC_EnterGame(SSentPlayer&& player) {
    App()->SetCurStage(kGameStage);
    // The listeners get a pointer to this call's argument, so they must take what they need before
    // Broadcast returns.
    Broadcast(EV_UserEnterGame, &player);
    UnloadRoleSheets();
    // The listeners should have made a user from the data by now. Without one there is nothing to
    // play, so the connection is dropped and the player returns to the start stage.
    if (GetUser()) return;

    App()->DisconnectServer();
    BackToStart();
    // Shown after the change of stage, so the box goes on the scene that is running by then.
    ShowBox(engine::RunningScene(), LanStringFind("MSG_ENTER_GAME_FAILED"));
}

void CGameStageCreateChar::RC_KusoTime(uint32_t endTime) {
    App()->kusoEndTime = endTime;
}
