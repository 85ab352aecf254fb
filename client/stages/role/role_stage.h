#pragma once

#include <string>

#include "client/core/deadline.h"
#include "client/core/stage.h"
#include "common/protocol/game_server.h"

class CGameCreateCharScene;

// The stage between the accepted login and the game: it follows the redirect to the game server, waits in its queue
// and lets the player name a role.
//
// When the connection is lost, a box says so, and its button leads back to the start stage.
class CGameStageCreateChar : public CGameStage {
    QO_CLASS(CGameStageCreateChar)

public:
    bool Init(const qo_lib::QoIni& config) override;
    void Tick(uint32_t elapsedMs) override;
    void EnterStage() override;
    void LeaveStage() override;
    const char* GetName() const override { return kRoleStage; }

    void DoConnect();
    bool SenderCreateRole(const std::string& name);  // the answer is CEV_CREATE_ROLE

    const SServerAddress& GetGameServer() const { return m_redirect.server; }
    int32_t GetQueuePosition() const { return m_queuePosition; }  // 0: not in the queue
    bool IsNameWanted() const { return m_nameWanted; }

private:
    CGameCreateCharScene* Scene() const;  // null unless it is the current stage
    void AwaitServer(bool awaited);
    void GiveUp(const char* textKey);

    void RC_Redirect(SRedirect redirect);
    void RC_LoginRet(uint8_t) {}
    void RC_Waiting(int32_t position);
    void RC_RoleList(SRoleCount roles);
    void RC_CreateRoleRet(uint8_t result);
    void RC_EnterGame(SSentPlayer&& player);
    void RC_KusoTime(uint32_t endTime);
    void Event_Connected();
    void Event_ConnectFailed();
    void Event_Disconnected();
    void Event_CloseReason();

    SRedirect m_redirect;
    CDeadline m_answerDue;  // not set while the player waits in the queue or thinks of a name
    int32_t m_queuePosition = 0;
    bool m_nameWanted = false;
    bool m_givenUp = false;
};
