#pragma once

#include <array>
#include <memory>
#include <string>
#include <vector>

#include "client/core/client_clocks.h"
#include "client/core/client_config.h"
#include "client/core/location.h"
#include "client/core/notifications.h"
#include "client/core/open_panels.h"
#include "client/core/preloads.h"
#include "client/core/server_link.h"
#include "client/core/sound.h"
#include "client/core/stage_list.h"
#include "common/data/name_filter.h"
#include "common/model/creature/owned_npc.h"
#include "common/model/user/line_up.h"
#include "common/world/game_host.h"
#include "qo_lib/object.h"

class CGameChatClt;

constexpr char kVideoFinished[] = "video_finished";  // the engine signal at which the tutorial fight begins

// The application object: it starts the client, updates it once a frame and ends it, and owns everything that exists as
// long.
//
// InitApp creates it and ExitApp deletes it, many times in one process, so keep no pointer to it or into it. Its
// members do the work, each with its own header. Only the functions that almost everybody calls are repeated here.
class CGameClient : public qo_lib::QoObject, public CGameHost {
    QO_CLASS(CGameClient)

public:
    // The player's identity for the game server, also after a lost connection.
    struct SLogin {
        uint64_t gameLoginId = 0;
        uint32_t token = 0;  // never for a log
        std::string serverName;
    };

    CGameClient();
    ~CGameClient() override;

    bool DoInit();  // the log says why not; DoExit takes back what was done up to there
    void DoExit();
    bool IsInit() const { return m_state == EState::kRunning; }
    void OnFrameMove(float seconds);

    const SClientConfig& Config() const { return m_config; }
    CStageList& Stages() { return m_stages; }
    CServerLink& Link() { return m_link; }
    CClientClocks& Clocks() { return m_clocks; }
    CSound& Sound() { return m_sound; }
    CNotifications& Notifications() { return m_notifications; }
    CLocation& Location() { return m_location; }
    COpenPanels& Panels() { return m_panels; }
    CPreloads& Preloads() { return m_preloads; }
    const CChecker& NameFilter() const { return m_nameFilter; }
    CGameChatClt* Chat() const { return m_chat.get(); }  // null before the start and during the exit
    const std::string& GetLocalPath() const { return m_localPath; }

    CGameStage* GetCurStage() const { return m_stages.GetCurStage(); }
    CGameStage* FindStage(std::string_view name) const { return m_stages.FindStage(name); }
    bool SetCurStage(std::string_view name) { return m_stages.SetCurStage(name); }

    bool ConnectServer() { return m_link.Connect(); }
    void DisconnectServer() { m_link.Disconnect(); }
    bool IsServerConnected() const { return m_link.IsConnected(); }
    // A request, and the command that answers it; 0 when the player need not wait for one. It is a command of the same
    // system, unless the index of another is given.
    bool SendPacket(qo_lib::QoPacket& packet, int16_t replyId = 0, ERefusal refusal = ERefusal::kInReply,
                    std::optional<int16_t> replySystem = {}) {
        return m_link.Send(packet, replyId, refusal, replySystem);
    }
    bool SendPacket(CGameUser* user, qo_lib::QoPacket& packet, bool flag) override;

    uint32_t GetServerTime() const override { return m_clocks.GetServerTime(); }
    uint32_t GetLocalMSecond() const override;
    qo_lib::QoLuaScript* GetScript() const override { return m_script; }

    void SaveSysSet() const;  // all the player's switches; each is also saved when it changes

    void SetChatInfo(const std::string& host, uint16_t port);
    void SendRegister(int16_t serverRecord);
    void SetIsReciveChat(bool on);  // saves it, and tells the chat server
    bool IsReciveChat() const { return m_receiveChat; }
    void SetChatLevel(uint16_t level) { m_chatLevel = level; }  // the player's level, as the chat server should know it
    uint16_t GetChatLevel() const { return m_chatLevel; }
    bool GetAroundBaiDu(uint16_t lowestLevel);  // asks the chat server for the players nearby

    void setGameSpeed(int32_t speed) { m_gameSpeed = speed; }  // of battles
    int32_t GetGameSpeed() const { return m_gameSpeed; }

    void PlayVideo(const std::string& file) const;
    void PlayFinish() const;  // of the video: in the game stage it raises kVideoFinished

    bool CheckUserName(const std::string& name, bool skipFilter) const;
    void ClearSelfFightHero();

    SLogin login;
    uint32_t kusoEndTime = 0;  // of the time-limited challenge, in server time
    bool automaticFight = false;
    std::array<COwnedNpc, kLineUpSize> selfFightHeroes;  // the server's copies of the line-up, by place

private:
    enum class EState { kIdle, kStarting, kRunning };

    bool Start();
    bool LoadConfigFile();
    void LoadSysSet();

    EState m_state = EState::kIdle;
    const std::string m_localPath;  // empty: the search paths find the data files
    SClientConfig m_config;
    CStageList m_stages;
    CServerLink m_link;
    CClientClocks m_clocks;
    CSound m_sound;
    CNotifications m_notifications;
    CLocation m_location;
    COpenPanels m_panels;
    CPreloads m_preloads{m_config.game};
    std::unique_ptr<CGameChatClt> m_chat;
    CChecker m_nameFilter;
    qo_lib::QoLuaScript* m_script = nullptr;
    bool m_receiveChat = true;
    uint16_t m_chatLevel = 0;
    int32_t m_gameSpeed = 0;
};

CGameClient* App();  // null before InitApp and after ExitApp

inline qo_lib::QoLuaScript* ClientScript() {
    return GameScript();
}
