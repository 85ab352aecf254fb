/*
 * Runs the local servers in one process around one realm, and gives a caller the means to steer
 * and inspect them. Start builds a Running and keeps it only if its own Start succeeds; Stop
 * destroys it, which ends the players and commits. Time moves only when the caller calls Tick,
 * which runs the rules, the features, the network, the players and the chat in turn. The other
 * calls mostly act on the realm directly, and many commit before they return. Apart from Start,
 * Stop and Tick, they need a successful Start first.
 */
#include "localserver/local_servers.h"

#include <unistd.h>

#include <cstdio>
#include <set>
#include <utility>

#include "common/data/script_config.h"
#include "common/model/creature/npc.h"
#include "common/model/map/map.h"
#include "common/model/user/user.h"
#include "common/model/user/whole_form.h"
#include "common/world/rules_host.h"
#include "common/world/world.h"
#include "localserver/asset_check.h"
#include "localserver/chat_server.h"
#include "localserver/fights/fights.h"
#include "localserver/game_server.h"
#include "localserver/list_server.h"
#include "localserver/login_server.h"
#include "localserver/realm/gifts.h"
#include "localserver/update_server.h"
#include "qo_lib/base.h"
#include "qo_lib/folder_files.h"
#include "qo_lib/log.h"
#include "qo_lib/net.h"
#include "qo_lib/time.h"
#include "qo_lib/util.h"

namespace localserver {
namespace {

using qo_lib::QoTime;

// One table serves both Start, which listens on these ports, and GetPorts, which reads them back.
// The update server is no part of it, because it is started by its own call with more arguments.
constexpr std::pair<Server, uint16_t Ports::*> kPorts[] = {
    {Server::kList, &Ports::list},           {Server::kLogin, &Ports::login},
    {Server::kFirstGame, &Ports::firstGame}, {Server::kSecondGame, &Ports::secondGame},
    {Server::kChat, &Ports::chat},
};

// LocalServers::Start compares the complaint with this text to set m_portWasInUse, so both kinds
// of failed listening return this same constant.
constexpr char kPortInUse[] = "a port is in use";

bool g_running = false;  // the library has one world and one clock

// For a designer who has made a mistake in a table, because the log may be off or go to a file. Several features may
// read the same table, so each message is printed once.
void PrintComplaint(const char* message) {
    // The set lives as long as the process, so a message is not repeated after Stop and another
    // Start.
    static std::set<std::string> printed;
    if (printed.insert(message).second) std::fprintf(stderr, "%s\n", message);
}

// This library's copy of the foundation, with its files and clocks.
class Foundation {
public:
    // The listener and the clocks are set before qoBaseInit, so that whatever it logs or times
    // already uses them.
    explicit Foundation(const Settings& settings)
        : m_files({settings.dataFolder, TOLVARNE_SERVER_FILES, settings.assetFolder}) {
        g_running = true;
        const bool isLogSeen = settings.printLog && isatty(STDOUT_FILENO);
        // PrintComplaint steps in only if the caller has no listener and the log is not seen on a
        // terminal. With printLog on and the output sent to a file, isatty is false and complaints
        // still reach stderr.
        qo_lib::qoLog().SetListener(settings.logListener || isLogSeen ? settings.logListener : PrintComplaint);
        QoTime::SetSource(settings.milliseconds);
        QoTime::SetWallSource(settings.seconds);
        const std::string config = "+[base]\nname = servers\n[net]\nversion = 1\n[log]\nprint = ";
        m_started = qo_lib::qoBaseInit((config + (settings.printLog ? "true\n" : "false\n")).c_str(), &m_files);
        if (settings.seconds) qo_lib::qoRandomSeed(settings.seconds());  // a made-up time repeats its luck too
    }
    ~Foundation() {
        // The base goes down while the clocks are still set and m_files still exists. The flag is
        // cleared last, after the base and the clocks are released.
        qo_lib::qoBaseExit();
        QoTime::SetSource(nullptr);
        QoTime::SetWallSource(nullptr);
        g_running = false;
    }

    bool IsStarted() const { return m_started; }

private:
    qo_lib::QoFolderFiles m_files;
    bool m_started = false;
};

}  // namespace

// The members stand in the order in which they need each other.
struct LocalServers::Running {
    explicit Running(const Settings& settings) : foundation(settings), realm(settings.passwordRounds) {
        realm.servers = {&list, &login, &firstGame, &secondGame, &chat};
    }
    ~Running() {
        // The players are ended while the realm and the servers still stand. After a failed start
        // nothing is committed, as the realm may not be open.
        realm.players.EndAll();
        if (started) realm.Commit();
    }

    Complaint Start(const Settings& settings);
    void Step(uint32_t elapsedMs);

    Foundation foundation;
    CRulesHost rules;
    Realm realm;
    ListServer list{realm};
    LoginServer login{realm};
    GameServer firstGame{realm, Server::kFirstGame};
    GameServer secondGame{realm, Server::kSecondGame};
    ChatServer chat{realm};
    UpdateServer update{realm.faults};
    bool started = false;
    // Must come after foundation, which sets the clock that is read here.
    uint32_t lastTick = QoTime::Milliseconds();
};

Complaint LocalServers::Running::Start(const Settings& settings) {
    const Path data = settings.dataFolder;
    // Each part is tried only if the one before it succeeded, and any complaint makes the caller
    // destroy this Running.
    if (!foundation.IsStarted() || !rules.Start() || !realm.players.Init()) return "the rules cannot be loaded";
    if (data.empty()) return "there is no data folder";
    if (Complaint complaint = realm.Open(data / "realm.db")) return complaint;

    rules.runsFights = true;
    // The lambda may keep this, because Running stays at one address on the heap when its pointer
    // moves to m_running. False tells the rules that the user is null or that no player has that
    // role.
    rules.send = [this](CGameUser* user, QoPacket& packet) {
        Player* player = user ? realm.players.FindByRole(user->GetDbId()) : nullptr;
        if (player) player->SendBytes(BytesOf(packet));
        return player != nullptr;
    };
    for (const auto& [server, port] : kPorts) {
        if (!realm.Get(server).Listen(settings.ports.*port)) return kPortInUse;
    }
    const std::vector<Path> pages = {data / "update", Path(TOLVARNE_SERVER_FILES) / "update"};
    if (!update.Start(settings.ports.update, pages, CGsCfg::defaultversion, list.GetPort())) return kPortInUse;
    CheckAssets();
    // PrintComplaint was for the start only; from here on the caller's own listener is used, or
    // none.
    qo_lib::qoLog().SetListener(settings.logListener);
    started = true;
    return std::nullopt;
}

// Fights need small steps. After a long pause, as of a debugger, they catch up with its first seconds only.
void LocalServers::Running::Step(uint32_t elapsedMs) {
    constexpr uint32_t kLongest = 50;
    constexpr int kMostSteps = 100;
    const bool areFights = realm.features.Get<Fights>().AreAny();
    // With fights, 120 ms become steps of 50, 50 and 20. After 10000 ms, 100 steps use up 5000,
    // and the remaining 5000 go to the rules in one step below. Without fights the whole time is
    // one step.
    for (int step = 0; areFights && elapsedMs > kLongest && step < kMostSteps; ++step, elapsedMs -= kLongest) {
        rules.Step(kLongest);
    }
    rules.Step(elapsedMs);
}

// Defined here because deleting m_running needs the whole definition of Running, which stands
// above.
LocalServers::LocalServers() = default;
LocalServers::~LocalServers() = default;

bool LocalServers::Start(const Settings& settings) {
    Complaint failure = "they run already";
    if (!g_running) {
        // A failed set is destroyed at the end of this block, which clears g_running, so Start can
        // be tried again.
        auto running = std::make_unique<Running>(settings);
        failure = running->Start(settings);
        if (!failure) m_running = std::move(running);
    }
    if (failure) std::fprintf(stderr, "The local servers do not start: %s.\n", failure->c_str());
    m_portWasInUse = failure == kPortInUse;
    return !failure;
}

void LocalServers::Stop() {
    m_running.reset();
}

void LocalServers::Tick() {
    if (!m_running) return;
    const uint32_t now = QoTime::Milliseconds();
    // lastTick moves on before the work starts, so the time spent in this tick is counted in the
    // next.
    const uint32_t elapsedMs = QoTime::Elapsed(std::exchange(m_running->lastTick, now), now);
    m_running->Step(elapsedMs);
    m_running->realm.features.Tick(elapsedMs);
    qo_lib::QoBase::Instance().GetEnginePtr("net")->Tick();
    m_running->realm.players.Tick();
    m_running->chat.Tick();
    m_running->realm.EndTick();
}

void LocalServers::AwaitWork() const {
    constexpr int kStepMs = 25;  // a frame of a fight
    static_cast<qo_lib::Qo_NetDevice*>(qo_lib::QoBase::Instance().GetEnginePtr("net"))->GetWatch().Wait(kStepMs);
}

Ports LocalServers::GetPorts() const {
    Ports ports;
    for (const auto& [server, port] : kPorts) ports.*port = m_running->realm.Get(server).GetPort();
    ports.update = m_running->update.GetPort();
    return ports;
}

void LocalServers::GuideNewcomers(bool on) {
    m_running->realm.roles.guidesNewcomers = on;
}

bool LocalServers::AddAccount(const std::string& account, const std::string& password) {
    // The checks run from left to right, so a bad name is not added, and a failed Add is not
    // committed.
    return Accounts::IsValidName(account) && m_running->realm.accounts.Add(account, Accounts::Digest(password)) &&
           m_running->realm.Commit();
}

bool LocalServers::AddRole(const std::string& account, int serverId, const std::string& name) {
    const Account* owner = m_running->realm.accounts.Find(account);
    return owner && FindArea(serverId) && m_running->realm.roles.Create(*owner, serverId, name) == Roles::kCreated &&
           m_running->realm.Commit();
}

bool LocalServers::BarAccount(const std::string& account, uint32_t untilSecond, const std::string& reason) {
    return m_running->realm.accounts.Bar(account, untilSecond, reason) && m_running->realm.Commit();
}

void LocalServers::SetQueueLength(int length) {
    m_running->realm.players.SetQueueLength(length);
}

bool LocalServers::OfferPackage(const std::string& version, const std::string& bytes) {
    return m_running->update.AddPackage(version, bytes);
}

bool LocalServers::HasFaults() const {
    return !m_running->realm.faults.IsEmpty();
}

void LocalServers::AddFault(const Fault& fault) {
    m_running->realm.faults.Add(fault);
}

void LocalServers::ClearFaults() {
    m_running->realm.faults.Clear();
}

bool LocalServers::SetReachable(Server server, bool reachable) {
    FramedServer& listener = m_running->realm.Get(server);
    if (reachable) return listener.Listen(listener.GetPort());
    listener.Shut();
    return true;
}

std::optional<PlayerState> LocalServers::FindPlayer(const std::string& name) const {
    const Player* player = m_running->realm.players.FindByName(name);
    if (!player) return std::nullopt;
    PlayerState state;
    state.roleId = player->roleId;
    state.serverId = player->area.serverId;
    state.connected = player->IsConnected();
    state.away = player->away;
    state.inChat = player->IsInChat();
    state.level = player->user->GetLevel();
    state.money = player->user->data.money;
    state.diamonds = player->user->data.diamonds;
    state.stamina = player->user->stamina.points;
    return state;
}

std::string LocalServers::WholeUser(const std::string& name) const {
    const Player* player = m_running->realm.players.FindByName(name);
    return player ? WholeForm(*player->user) : std::string();
}

std::vector<FighterState> LocalServers::Fighters(const std::string& name) const {
    const Player* player = m_running->realm.players.FindByName(name);
    const CGameNpc* hero = player ? player->user->GetServerFightHero() : nullptr;
    std::vector<FighterState> fighters;
    // Without a hero on a map the list is empty; otherwise it covers every creature on that map,
    // dead ones too.
    if (!hero || !hero->GetMap()) return fighters;
    for (const CGameCreature* creature : hero->GetMap()->GetCreatures()) {
        const SCreData& data = creature->data;
        fighters.push_back({creature->GetObjId(), data.hp, data.Value(kAttrMaxHp), data.fury, creature->IsDead(),
                            creature->GetPosX()});
    }
    return fighters;
}

size_t LocalServers::CountObjects() const {
    return World()->GetObjectCount();
}

bool LocalServers::Give(const std::string& name, Gift gift, int amount, uint32_t id) {
    Player* player = m_running->realm.players.FindByName(name);
    // The qualified name is needed, since the member Give hides the free function.
    if (!player || !localserver::Give(*player->user, gift, amount, id)) return false;
    if (gift == Gift::kHero || gift == Gift::kItem) player->SendWholeUser();
    return m_running->realm.Commit();
}

bool LocalServers::Tell(const std::string& name, const std::string& text, uint8_t flags) {
    Player* player = m_running->realm.players.FindByName(name);
    if (player) player->user->SysMsg(text.c_str(), flags);
    return player && m_running->realm.Commit();
}

bool LocalServers::Send(const std::string& name, const std::string& bytes) {
    Player* player = m_running->realm.players.FindByName(name);
    if (player) player->SendBytes(bytes);
    return player && m_running->realm.Commit();
}

bool LocalServers::SendChat(const std::string& name, const std::string& bytes) {
    Player* player = m_running->realm.players.FindByName(name);
    if (!player || !player->IsInChat()) return false;
    player->chat.link->Send(bytes);
    return m_running->realm.Commit();
}

std::vector<std::string> LocalServers::TakeReceived(const std::string& name) {
    Player* player = m_running->realm.players.FindByName(name);
    if (!player) return {};
    // The queue is emptied as it is read, so each packet is handed out once.
    const std::deque<std::string> packets = std::exchange(player->received, {});
    return {packets.begin(), packets.end()};
}

std::vector<std::string> LocalServers::RequestHeads(const std::string& name) const {
    const Player* player = m_running->realm.players.FindByName(name);
    if (!player) return {};
    std::vector<std::string> heads;
    // Each head has the message kind, the player's index for the system and the request's id, the
    // order in which GameServer::OnSystemMessage takes them. Systems without an index for this
    // player are left out.
    for (const auto& [system, id] : m_running->realm.features.Requests()) {
        const auto index = player->systems.find(system);
        QoPacket head(3 * sizeof id);
        if (index != player->systems.end())
            heads.push_back(BytesOf(WritePacket(head, kGameSystemMessage, index->second, id)));
    }
    return heads;
}

bool LocalServers::Switch(const std::string& name) {
    Player* player = m_running->realm.players.FindByName(name);
    return player && m_running->realm.players.Switch(*player) && m_running->realm.Commit();
}

bool LocalServers::Drop(const std::string& name) {
    Player* player = m_running->realm.players.FindByName(name);
    // Only the link is cut, and the player is not ended here as in Dismiss, so a reconnect may
    // still find them.
    if (player) player->link->Abort();
    return player;
}

bool LocalServers::Dismiss(const std::string& name, const std::string& reason) {
    Player* player = m_running->realm.players.FindByName(name);
    if (!player) return false;
    // The reason goes out while the player still holds the link, before End.
    player->link->CloseWithReason(reason);
    m_running->realm.players.End(*player);
    return m_running->realm.Commit();
}

}  // namespace localserver
