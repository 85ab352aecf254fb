/*
 * Starts, updates and ends the client in a fixed order. DoInit loads configuration, resources,
 * texts, tables, network and world, then enters the start stage. Each frame serves chat and
 * connection first, then the game's own time, which a battle pause stops. DoExit takes everything
 * down from any state but idle, so it serves a finished run and a failed start alike.
 */
#include "client/core/game_client.h"

#include "client/core/chat/chat_client.h"
#include "client/core/connections.h"
#include "client/core/fonts.h"
#include "client/core/java_bridge.h"
#include "client/core/stage.h"
#include "client/data/client_tables.h"
#include "common/data/language.h"
#include "common/data/resources.h"
#include "common/data/script_config.h"
#include "common/expr/game_expression.h"
#include "common/model/creature/npc.h"
#include "common/model/user/user.h"
#include "common/protocol/chat_server.h"
#include "common/script/game_script.h"
#include "common/systems/hero/hero_system.h"
#include "common/world/world.h"
#include "engine/services/settings.h"
#include "engine/services/signals.h"
#include "qo_lib/log.h"
#include "qo_lib/lua.h"
#include "qo_lib/time.h"

using qo_lib::qoLog;
using qo_lib::QoPacket;

QO_DEFINE_CLASS(CGameClient, qo_lib::QoObject, 0)

namespace {

constexpr char kChatSwitch[] = "IsReciveChat";

}  // namespace

CGameClient::CGameClient()
    : m_link([this](int id, QoPacket& packet) { return GetCurStage() && GetCurStage()->ProcessCmd(id, packet); }) {
}

CGameClient::~CGameClient() {
    DoExit();
}

bool CGameClient::DoInit() {
    if (IsInit()) return true;
    DoExit();  // what a failed start has left
    m_state = EState::kStarting;
    // After a failure the state stays kStarting, not kIdle, so the next DoInit or the destructor
    // still cleans up.
    if (!Start()) return false;
    // The state changes before the start stage is entered, so that stage already finds IsInit
    // true.
    m_state = EState::kRunning;
    SetCurStage(kStartStage);
    return true;
}

bool CGameClient::Start() {
    if (!LoadConfigFile()) return false;
    StartBaiDu();
    m_location.UpdataBaiduPos();

    GameExpr();
    if (!ResourceInit(m_localPath.c_str(), m_config.special, GetMessagePrefix())) return false;
    LoadSysSet();
    if (!LoadLanguageFile(m_localPath + GetMessagePrefix() + "message_ui.csv")) return false;
    m_chat = std::make_unique<CGameChatClt>();
    m_chat->Init(m_config.game);
    if (!LoadClientTables()) return false;

    m_clocks.StartLocal();
    m_nameFilter = {};
    m_nameFilter.AddBannedByCsv((m_localPath + "banned_name.csv").c_str(), "Banned");
    if (!NetDevice()) {
        qoLog().Error("client_engine.ini has no section [net]");
        return false;
    }
    return CreateWorld(m_config.game, kClientIds) && m_stages.InitStage(m_config.game);
}

bool CGameClient::LoadConfigFile() {
    // This comes first because the sound effects, the server address and the scripts below are
    // taken from these documents.
    if (!m_config.Load(m_localPath)) return false;
    m_sound.ReadEffects(m_config.game);
    m_link.address = m_config.listServer;

    if (!CGsCfg::LoadConfig("game_config.lua")) {
        qoLog().Error("CGameClient::LoadConfigFile:加载配置失败:game_config.lua");
        return false;
    }
    m_script = qo_lib::Script().CreateLuaScript();
    return m_script && LoadGameScripts(*m_script, {&m_config.special, &m_config.game});
}

void CGameClient::LoadSysSet() {
    m_receiveChat = engine::Settings().Flag(kChatSwitch, true);
    m_sound.LoadSwitches();
    m_notifications.LoadSwitches();
    // Writing the switches back at once stores the defaults for those that had no saved value.
    SaveSysSet();
}

void CGameClient::SaveSysSet() const {
    engine::Settings().SetFlag(kChatSwitch, m_receiveChat);
    m_sound.SaveSwitches();
    m_notifications.SaveSwitches();
}

void CGameClient::DoExit() {
    if (m_state == EState::kIdle) return;
    // Set first, so that IsInit is false during the teardown and a nested DoExit returns at once.
    m_state = EState::kIdle;
    m_chat.reset();
    m_stages.DestroyAll();
    ClearSelfFightHero();
    DestroyWorld();
    m_link.Shutdown();
    m_preloads.removeAllEfectPlist();
    ResourceExit();
    UnloadClientTables();
    DeleteGameExpr();
    if (m_script) qo_lib::Script().DestroyLuaScript(m_script);
    m_script = nullptr;
}

void CGameClient::OnFrameMove(float seconds) {
    if (!IsInit()) return;
    m_chat->Tick();
    m_location.SendPending(*m_chat);
    // The stage is fetched again further down, because TickLink may lead to another stage or to
    // none.
    if (CGameStage* stage = GetCurStage()) stage->TickLink();
    // A paused battle stops timers and the stage's Tick, but chat and the connection above go on.
    if (m_clocks.IsBattlePaused()) return;

    const uint32_t elapsedMs = m_clocks.AdvanceLocal(seconds);
    CGameObject::UpdateTimerObject(elapsedMs);
    if (CGameStage* stage = GetCurStage()) stage->Tick(elapsedMs);
}

bool CGameClient::SendPacket(CGameUser*, QoPacket& packet, bool) {
    return m_link.SendNow(packet);
}

// A fight that the server runs knows no pause.
uint32_t CGameClient::GetLocalMSecond() const {
    const CGameNpc* hero = GetOrvikHero();
    // In a server fight the library's clock is used, which keeps running while the local one
    // stands still in a pause.
    return hero && hero->IsInServerWar() ? qo_lib::QoTime::nowMSecond.load() : m_clocks.GetLocal();
}

void CGameClient::SetChatInfo(const std::string& host, uint16_t port) {
    if (m_chat) m_chat->SetConnectTo(host, port);
}

void CGameClient::SendRegister(int16_t serverRecord) {
    if (m_chat) m_chat->SendRegister(GetUser(), serverRecord);
}

void CGameClient::SetIsReciveChat(bool on) {
    // The choice is kept and saved even when there is no chat to tell.
    m_receiveChat = on;
    if (m_chat) m_chat->Send(c2chat::kReceiveChat, on);
    SaveSysSet();
}

bool CGameClient::GetAroundBaiDu(uint16_t lowestLevel) {
    return m_chat && m_chat->Send(c2chat::kNearby, lowestLevel);
}

void CGameClient::PlayVideo(const std::string& file) const {
    playVideo(file);
}

void CGameClient::PlayFinish() const {
    if (m_stages.IsIn(kGameStage)) engine::RaiseSignal(kVideoFinished);
}

bool CGameClient::CheckUserName(const std::string& name, bool skipFilter) const {
    // The limit counts bytes and holds even when the filter is skipped: nine three-byte UTF-8
    // characters make 27 and pass, ten make 30 and are refused.
    constexpr size_t kLongestName = 29;
    if (name.size() > kLongestName) return false;
    return skipFilter || m_nameFilter.CheckName(name);
}

void CGameClient::ClearSelfFightHero() {
    for (COwnedNpc& hero : selfFightHeroes) hero.Reset();
}
