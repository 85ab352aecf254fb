#pragma once

#include <functional>
#include <optional>

#include "client/core/deadline.h"
#include "client/systems/sync/system_messages.h"
#include "common/protocol/game_server.h"
#include "common/protocol/sync.h"
#include "common/world/game_host.h"
#include "common/world/game_system.h"

class CAction;
class CGameNpc;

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
    void Event_UserSysMSG(CGameUser* user, const char* text, uint8_t flags);
    void Event_ShowImg(CGameUser* user, const char* frameName);
    void RC_SysMsg(const std::string& text, uint8_t flags);
    void RC_ShowImage(CGameUser& user, const std::string& frameName);
    void RC_ServerTime(uint32_t seconds);

    // sync_entry.cpp
    void Event_UserEnterGame(SSentPlayer* player);
    void Event_UserEnterUpdate(SPlayerReturn* player);
    bool RC_UserEnterWorld(SSentPlayer& player);

    // sync_player.cpp
    void RC_Stamina(CGameUser& user, int16_t points, uint32_t lastAddTime, uint32_t serverTime);
    void RC_SkillPoints(CGameUser& user, uint8_t points, uint32_t lastAddTime, uint8_t purchases);
    void RC_Exp(CGameUser& user, const SGainedExp& gained);
    void RC_LevelUp(CGameUser& user, uint16_t level);
    void RC_Charm(CGameUser& user, uint32_t heroId, uint8_t count);
    void RC_RewardVip(CGameUser& user, uint32_t points);
    void RC_KusoData(uint32_t endTime, SChallengeRecord&& record);
    void RC_UserUpdate(uint8_t mode, SUserRecord&& record);
    void RC_CrossDay(ECrossDay kind, SDailyRecord&& record);
    // "read" reads the user in that mode. "then" is called after a complete form, before anybody hears of the new
    // roster.
    using ReadUser = std::function<bool(CGameUser&)>;
    static bool UpdateUser(int32_t mode, const ReadUser& read, const std::function<void(CGameUser&)>& then = {});
    static void ReadUserUpdate(uint8_t mode, SUserRecord& record, const std::function<void(CGameUser&)>& then = {});

    // steered_hero.cpp
    void Event_CreActionBegin(CGameCreature* creature, CAction* action);
    void Event_CreActionUpdate(CGameCreature* creature, CAction* action);
    void Event_CreActionEnd(CGameCreature* creature, CAction* action);
    static void BeginForServer(CGameNpc& hero, qo_lib::QoPacket& action, char type);

    // server_fight.cpp
    void RC_ActionBegin(uint32_t id, int16_t x, SActionBlock block);
    void RC_ActionUpdate(uint32_t id, int16_t x);
    void RC_Position(uint32_t id, int32_t x);
    void RC_CreatureDie(uint32_t id, uint32_t killerId, uint8_t reason);
    void RC_CreatureRevive(uint32_t id, uint32_t reviverId, float hpRate, int16_t x);
    void RC_ShownAttributes(const SShownAttributes& told);
    void RC_Effects(uint32_t id, SShownEffects&& effects);
    void RC_SpecialState(int16_t states);
    void RC_Fury(uint32_t id, int32_t change);
    void RC_MapBackground(const std::string& sheet, const std::string& frame, uint32_t durationMs);
    void RC_ModelRate(uint32_t id, float rate, float growTime, float shrinkTime, uint32_t durationMs);

    std::optional<int16_t> m_earlyGoal;  // of a walk that hasn't begun yet
    CSystemMessages m_messages;
    CDeadline m_timeRequestPause;
};

CGameSystemSyncClt* SystemSync();  // null without a world
