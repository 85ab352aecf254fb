#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <vector>

namespace localserver {

constexpr char kHost[] = "127.0.0.1";

// The areas are server 1, with server 3 merged into it, on the first game server, and server 2 on the second.
// Each names the login server as its address, and is listed as closed while its game server is unreachable.
enum class Server { kList, kLogin, kFirstGame, kSecondGame, kChat };

struct Ports {
    uint16_t list = 0;  // 0 takes any free port
    uint16_t login = 0;
    uint16_t firstGame = 0;
    uint16_t secondGame = 0;
    uint16_t chat = 0;
    uint16_t update = 0;
};
constexpr Ports kUsualPorts{7301, 7302, 7303, 7304, 7305, 7380};

struct Settings {
    std::string assetFolder;
    std::string dataFolder;  // the database and update files; its files come before the assets
    Ports ports;
    uint64_t (*milliseconds)() = nullptr;  // null: the machine's clocks
    uint32_t (*seconds)() = nullptr;
    int passwordRounds = 100000;  // how far new passwords are stretched
    bool printLog = false;
    void (*logListener)(const char* message) = nullptr;  // hears their errors and warnings, on any thread
};

// The answers at which a server can misbehave.
enum class Step {
    kAreaList,
    kSdkCheck,
    kRegister,
    kLogin,
    kRedirect,
    kGameLogin,
    kRoleList,  // "you have no role yet"
    kCreateRole,
    kEnterGame,
    kReconnect,
    kJoin,           // at the other game server, after a switch
    kSystemMessage,  // any message of a game system
    kChatMessage,
    kVersion,
    kNotice,
    kResourceList,
    kPackage,
};

struct Fault {
    enum Kind {
        kRefuse,      // with "value" as result or HTTP status; otherwise the connection ends, in the game with a reason
        kDelay,       // this answer and all behind it, by "value" milliseconds
        kSilence,     // the connection stays and answers pings, but nothing else
        kCutCommand,  // a whole frame whose command ends after "value" bytes
        kCutFrame,    // half of the frame or HTTP answer, then the connection ends
        kDrop,        // the connection ends in place of the answer
        kOutOfOrder,  // the answer follows the connection's next one
    };

    Step step;
    Kind kind;
    int value = 0;
    int times = 1;
};

enum class Gift { kMoney, kDiamonds, kStamina, kSkillPoints, kExp, kVipPoints, kFeats, kHero, kItem };

struct PlayerState {
    uint64_t roleId = 0;
    int serverId = 0;
    bool connected = false;
    bool away = false;  // on the other game server
    bool inChat = false;
    int level = 0;
    int money = 0;
    int diamonds = 0;
    int stamina = 0;
};

// A creature on the map of a fight that the servers run.
struct FighterState {
    uint32_t id = 0;  // its object id, the same on the client
    int hp = 0;
    int maxHp = 0;
    int fury = 0;
    bool dead = false;
    int x = 0;
};

// The list, login, game, chat and update servers for one machine, on the loopback address.
//
// They live in a shared library with a hidden copy of the foundation and the rules, so they share no world, table,
// event or clock with a client in the same process. One set runs at a time. Call it from one thread; only the update
// server answers without Tick, on a thread of its own, because a client waits for its answers.
class LocalServers {
public:
    LocalServers();
    ~LocalServers();

    bool Start(const Settings& settings);                 // false after a line on the standard error stream
    void Tick();                                          // never waits
    void Stop();                                          // Start may follow
    bool PortWasInUse() const { return m_portWasInUse; }  // and that is why the last Start failed

    // The rest needs running servers. What it changes is stored when it answers true.

    // For a thread that does nothing but Tick: sleeps until a peer is heard or the rules are due for their next step.
    // Other threads may use the servers meanwhile, but not stop them.
    void AwaitWork() const;
    Ports GetPorts() const;

    bool AddAccount(const std::string& account, const std::string& password);
    bool AddRole(const std::string& account, int serverId, const std::string& name);
    void GuideNewcomers(bool on);  // off: new roles have seen the tutorial fight, and want no guide
    bool BarAccount(const std::string& account, uint32_t untilSecond, const std::string& reason);
    void SetQueueLength(int length);  // the length of the queue before everybody who logs in; all wait until it is 0

    // Kept in the data folder, and listed from now on. The bytes need not be sound; zip_writer.h makes such as are.
    bool OfferPackage(const std::string& version, const std::string& bytes);

    void AddFault(const Fault& fault);
    void ClearFaults();
    bool HasFaults() const;                            // that are still to come
    bool SetReachable(Server server, bool reachable);  // an unreachable one ends its connections and takes none

    // Players are identified by the name of their role, from entering the game until they quit or have been gone for an
    // hour. For anybody else these functions return false or nothing.
    std::optional<PlayerState> FindPlayer(const std::string& name) const;
    std::string WholeUser(const std::string& name) const;  // written by WholeForm
    // in the player's fight, by ascending id; none without a fight
    std::vector<FighterState> Fighters(const std::string& name) const;
    // all objects in the servers' world, whoever owns them
    size_t CountObjects() const;
    bool Give(const std::string& name, Gift gift, int amount, uint32_t id = 0);  // the id of a hero or an item
    bool Tell(const std::string& name, const std::string& text, uint8_t flags);  // a system message
    bool Send(const std::string& name, const std::string& bytes);  // as one packet; it waits while the player is gone
    bool SendChat(const std::string& name, const std::string& bytes);
    // the player's newest packets to the game servers
    std::vector<std::string> TakeReceived(const std::string& name);
    // how each possible request of the player begins
    std::vector<std::string> RequestHeads(const std::string& name) const;
    // to the game server that isn't the player's home
    bool Switch(const std::string& name);
    // the player can come back, to the home server
    bool Drop(const std::string& name);
    bool Dismiss(const std::string& name, const std::string& reason);  // a close reason; the player can't come back

private:
    struct Running;
    std::unique_ptr<Running> m_running;
    bool m_portWasInUse = false;
};

}  // namespace localserver
