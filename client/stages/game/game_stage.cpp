/*
 * Runs the client while the player is in the game. Init registers the handlers for server
 * commands, model events and the connection, and EnterStage shows the hub. After that, Tick drives
 * the world, the shown scene and the stage's helpers, while server messages go through
 * RC_GameSystem to the system with their index. LeaveStage lets the scene go.
 */
#include "client/stages/game/game_stage.h"

#include "client/core/base_scene.h"
#include "client/core/client_events.h"
#include "client/core/game_client.h"
#include "client/scene/hub/play_scene.h"
#include "client/stages/role/role_stage.h"
#include "client/ui/framework/item_source.h"
#include "client/ui/framework/tip_box.h"
#include "common/world/events.h"
#include "common/world/world.h"

using qo_lib::QoPacket;

QO_DEFINE_CLASS(CGameStageGame, CGameStage, 0)

CGameStageGame::CGameStageGame() = default;
// Defined here, where CGameTipBox is complete. The header only declares it, but m_timeOutBox holds
// a reference to one.
CGameStageGame::~CGameStageGame() = default;

bool CGameStageGame::Init(const qo_lib::QoIni&) {
    static const Command<CGameStageGame> kCommands[] = {
        {s2c::kToSystem, &CGameStageGame::RC_GameSystem, "game_system"},
        {s2c::kReconnectRet, &CGameStageGame::RC_ReconnectRet, "s2c_reconnect_play_ret"},
        {s2c::kCloseReason, &CGameStageGame::RC_CloseReason, "sys_close_reason"},
        {s2c::kConnectAcross, &CGameStageGame::RC_ConnectAcross, "s2c_connect_across"},
        {s2c::kEnterUpdate, &CGameStageGame::RC_EnterUpdate, "s2c_enter_update"},
    };
    RegisterCmd(this, kCommands);
    ListenToModel();
    ListenToConnection();
    Listen(EVENT_CHANGE_FONT, this, &CGameStageGame::Event_ChangeFont);
    return m_reactions.Subscribe();
}

void CGameStageGame::EnterStage() {
    // Must come first, because GetScene is used right after it without a check. RunHubScene runs a
    // bare scene if the hub can't be made.
    RunHubScene();
    GetScene()->startLoadPlist();
    m_latency.Configure(App()->Config().user);
    // If the role stage isn't found, m_home keeps its former value.
    if (const auto* roleStage = ObjectCast<CGameStageCreateChar>(App()->FindStage(kRoleStage))) {
        m_home = roleStage->GetGameServer();
    }
}

void CGameStageGame::LeaveStage() {
    setToSource(kFuncNone);
    ForgetScene();
}

// Null while the running scene is of another kind, which Tick allows for.
CGameBaseScene* CGameStageGame::ShownScene() {
    return dynamic_cast<CGameBaseScene*>(engine::RunningScene());
}

void CGameStageGame::RunHubScene() {
    App()->Link().AwaitedReplies().ForgetUnimportant();  // nobody in the new hub has asked for them
    const auto hub = engine::create<CGamePlayScene>();
    // Done whether or not the hub could be made, so a failed attempt also gives up its preloads.
    App()->Preloads().ForgetHub();
    if (hub) return RunScene(hub);

    // An update has damaged its files. A bare scene keeps the client running, and the next login looks for a mend.
    RunScene(engine::create<CGameBaseScene>());
    OfferLogout("MSG_CITY_DAMAGED");
}

void CGameStageGame::Tick(uint32_t elapsedMs) {
    // The world goes first, so the scene and the notices see the state of this tick. The scene
    // gets seconds: 50 ms become 0.05.
    World()->Tick(elapsedMs);
    if (CGameBaseScene* scene = ShownScene()) scene->SelfTick(static_cast<float>(elapsedMs) / 1000);
    TickNotices();
    m_fontChange.Tick();
    m_latency.Tick(elapsedMs);
    m_reactions.Tick();
}

void CGameStageGame::TickLink() {
    TickReconnect();
    TickAwaitedReplies();
}

void CGameStageGame::UserQuitGame() {
    if (!GetUser()) return;
    App()->SendPacket(ToServer(c2s::kQuit));
}

// Of a message for an unknown system only the index is read.
void CGameStageGame::RC_GameSystem(int16_t index, FreeFields&& message) {
    const CGameSystemImp* system = World()->GetGameSystem(index);
    const auto process = [&](QoPacket& in) {
        int16_t id = 0;
        // A message too short to contain an id is dropped here as well, before anything counts it
        // as a reply.
        if (!system || !in.ReadShort(id)) return;
        // First, because the handler may ask the same again.
        App()->Link().OnMessage(index, id);
        // Only an awaited reply stops the deadline, so other traffic from the server doesn't
        // prolong the wait. It happens before the handler runs, which may send new requests.
        if (App()->Link().AwaitedReplies().Answer(index, id)) m_replyDue.Stop();
        system->ProcessCmd(id, in);
    };
    message.Read(process);
}

void CGameStageGame::RC_EnterUpdate(uint32_t objId, uint8_t mode, SUserRecord&& record,
                                    STimeBehindRecord&& serverTime) {
    // Lives only during this call, so a listener has to copy whatever it needs later.
    SPlayerReturn player{objId, mode, record, serverTime};
    Broadcast(EV_UserEnterUpdate, &player);
}
