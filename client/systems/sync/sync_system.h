#pragma once

#include <functional>
#include <optional>

#include "client/core/deadline.h"
#include "client/systems/sync/system_messages.h"
#include "common/protocol/game_server.h"
#include "common/world/game_host.h"
#include "common/world/game_system.h"
#include "common/world/wire.h"

class CAction;
class CGameNpc;
struct SCurrency;

// Keeps the player on this device identical to the server's record. It creates the player at the entry into the game,
// reads the record again after a reconnect, and applies the server's small updates in between. In a fight on the server
// it does the same for the fighters, and reports what the player's hero does. It also shows the player's system
// messages.
class CGameSystemSyncClt : public CGameSystemImp {
    QO_CLASS(CGameSystemSyncClt)

public:
    bool Init(const qo_lib::QoIni& config) override;
    void Tick(uint32_t elapsedMs) override { m_messages.Tick(elapsedMs); }
    void Exit() override { m_messages.Clear(); }

    void CenterMsg(const std::string& text) { m_messages.Show(text, kSysMsgCenter); }
    void MarqueeMsg(const std::string& text) { m_messages.Show(text, kSysMsgMarquee); }

    void OnGetServerTime();  // asks the server, at most once in 30 seconds
    // Sends the player's record at the location service: the existing id, or else the text.
    void Send_BaiDu(const CGameUser& user, bool byRecord, const std::string& text) const;
    void Send_Kuso() const;  // asks how the time-limited challenge stands

private:
    template <class... Fields>
    void Request(int16_t id, const Fields&... fields) const {
        Send(WriteFields(BeginWriteCmd(Packet(), id), fields...));
    }
    static void Send(qo_lib::QoPacket& request);

    void Event_UserSysMSG(CGameUser* user, const char* text, uint8_t flags);
    void Event_ShowImg(CGameUser* user, const char* frameName);
    int RC_SysMsg(qo_lib::QoPacket& in);
    int RC_ShowImage(qo_lib::QoPacket& in);
    int RC_ServerTime(qo_lib::QoPacket& in);

    // sync_entry.cpp
    void Event_UserEnterGame(SSentPlayer* player);
    void Event_UserEnterUpdate(SPlayerReturn* player);
    bool RC_UserEnterWorld(SSentPlayer& player);

    // sync_player.cpp
    static int ReadAmount(qo_lib::QoPacket& in, const SCurrency& currency);
    int RC_Stamina(qo_lib::QoPacket& in);
    int RC_SkillPoints(qo_lib::QoPacket& in);
    int RC_Exp(qo_lib::QoPacket& in);
    int RC_LevelUp(qo_lib::QoPacket& in);
    int RC_Charm(qo_lib::QoPacket& in);
    int RC_RewardVip(qo_lib::QoPacket& in);
    int RC_KusoData(qo_lib::QoPacket& in);
    int RC_UserUpdate(qo_lib::QoPacket& in);
    int RC_CrossDay(qo_lib::QoPacket& in);
    // "read" reads the user in that mode. "then" reads and does what belongs to a form that was whole, before anybody
    // hears of the new roster.
    using ReadUser = std::function<bool(CGameUser&)>;
    static bool UpdateUser(int32_t mode, const ReadUser& read, const std::function<void(CGameUser&)>& then = {});
    static bool ReadUserUpdate(int32_t mode, const ReadUser& read, const std::function<void(CGameUser&)>& then = {});

    // steered_hero.cpp
    void Event_CreActionBegin(CGameCreature* creature, CAction* action);
    void Event_CreActionUpdate(CGameCreature* creature, CAction* action);
    void Event_CreActionEnd(CGameCreature* creature, CAction* action);
    static void BeginForServer(CGameNpc& hero, qo_lib::QoPacket& action, char type);

    // server_fight.cpp
    int RC_ActionBegin(qo_lib::QoPacket& in);
    int RC_ActionUpdate(qo_lib::QoPacket& in);
    int RC_Position(qo_lib::QoPacket& in);
    int RC_CreatureDie(qo_lib::QoPacket& in);
    int RC_CreatureRevive(qo_lib::QoPacket& in);
    int RC_ShownAttributes(qo_lib::QoPacket& in);
    int RC_Effects(qo_lib::QoPacket& in);
    int RC_SpecialState(qo_lib::QoPacket& in);
    int RC_Fury(qo_lib::QoPacket& in);
    int RC_MapBackground(qo_lib::QoPacket& in);
    int RC_ModelRate(qo_lib::QoPacket& in);

    std::optional<int16_t> m_earlyGoal;  // of a walk that hasn't begun yet
    CSystemMessages m_messages;
    CDeadline m_timeRequestPause;
};

CGameSystemSyncClt* SystemSync();  // null without a world
