#pragma once

#include "client/core/deadline.h"
#include "client/core/font_change.h"
#include "client/core/reactions.h"
#include "client/core/stage.h"
#include "client/stages/game/latency_readout.h"
#include "common/protocol/game_server.h"

class CGameCreature;
class CGameTipBox;
class CGameUser;

// The stage of the game itself: it ticks the world, passes the server's messages to their systems, and keeps the
// player connected. It also holds the features' reactions to the model's events.
//
// It restores a lost connection, always to the home server. Requests wait in the player's buffer during that time, and
// also while the server moves the player to another server.
class CGameStageGame : public CGameStage {
    QO_CLASS(CGameStageGame)

public:
    enum class ESwitch : uint8_t { kNone, kAcross, kUnreachable, kDropped };  // the last two: on the way home

    CGameStageGame();
    ~CGameStageGame() override;

    bool Init(const qo_lib::QoIni& config) override;
    void Tick(uint32_t elapsedMs) override;
    void TickLink() override;
    void EnterStage() override;
    void LeaveStage() override;
    const char* GetName() const override { return kGameStage; }

    static void UserQuitGame();

    ESwitch GetSwitchState() const { return m_switch; }
    bool IsReconnecting() const { return m_inOutage; }

private:
    static CGameBaseScene* ShownScene();  // the hub or a battle

    void RunHubScene();
    void Event_ChangeFont(uint16_t id) { m_fontChange.setFontID(id); }
    void RC_GameSystem(int16_t index, FreeFields&& message);
    void RC_EnterUpdate(uint32_t objId, uint8_t mode, SUserRecord&& record, STimeBehindRecord&& serverTime);

    // game_stage_connection.cpp
    void ListenToConnection();
    void TickReconnect();
    void TickAwaitedReplies();
    void TickNotices();
    void HeadHome();
    void LiftMask();
    void EndOutage();
    void OfferLogout(const char* textKey);
    void JoinAcross();
    void ReportSwitchEnd();
    void RC_ReconnectRet(uint8_t result);
    void RC_ConnectAcross(const SConnectAcross& order);
    void Event_Connected();
    void Event_ConnectFailed();
    void Event_Disconnected();
    void Event_CloseReason();
    void Event_GoHome();
    void Event_UserUpdated();

    // game_stage_events.cpp
    void ListenToModel();
    void Event_SetUser(CGameUser* user);
    void Event_SetControl(CGameCreature* creature);
    void Event_UserEnterWorld();
    void Event_HeroEnterBattle();
    void Event_HeroLeaveMap();
    void Event_HeroLeaveBattle();
    void Event_CreLevelUp();

    SServerAddress m_home;
    ESwitch m_switch = ESwitch::kNone;
    int32_t m_switchKey = 0;

    bool m_inOutage = false;  // from the first failure until a server has taken the player again
    CDeadline m_nextAttempt;
    CDeadline m_patience;        // stopped once the player has been informed
    CDeadline m_replyDue;        // starts again with each awaited reply that arrives
    uint32_t m_outageStart = 0;  // seconds since 1970
    int m_reconnects = 0;
    int m_failures = 0;
    int m_drops = 0;

    // Messages for the player about the connection wait for the hub.
    bool m_timeOutDue = false;
    engine::Ref<CGameTipBox> m_timeOutBox;  // disappears when the server is back
    const char* m_givenUpKey = nullptr;     // about the player's request; this box stays

    CReactions m_reactions;
    CLatencyReadout m_latency;
    CGameFontChange m_fontChange;
};
