#pragma once

#include <deque>
#include <set>
#include <utility>

#include "common/data/name_filter.h"
#include "common/protocol/chat_server.h"
#include "localserver/realm/realm.h"

namespace localserver {

// Passes lines on by channel, keeps the latest of each, and lists the players nearby.
//
// A link can only speak for a player after its registration. It then uses the player's name, level and family in the
// game, whatever it has claimed. The stand-ins greet on the channels, and answer players who talk to them.
class ChatServer : public FramedServer {
public:
    explicit ChatServer(Realm& realm);

    void Tick();

private:
    struct Line {
        uint32_t id;
        uint64_t circle;  // the players that the line is meant for: see CircleOf
        uint64_t targetId;
        SChatMsgInfo info;
    };
    struct Answer {
        uint32_t time;
        const Area* area;
        uint64_t standIn;
        uint64_t roleId;  // of the player who has talked to the stand-in
    };
    // What a client says about itself, even before it registers.
    struct Device {
        bool receiving = true;
        std::optional<std::pair<double, double>> position;
    };

    void OnPacket(Link& link, QoPacket& in) override;
    bool OnRegister(Link& link, const SChatRegistration& claim);
    bool OnMessage(Link& link, const SChatLine& said);
    bool OnChangeChannel(Link& link, const SChannelChange& change);
    bool OnGetInfo(Link& link);
    bool OnReceiveChat(Link& link, bool isOn);
    bool OnPosition(Link& link, double latitude, double longitude);
    bool OnNearby(Link& link, uint16_t lowestLevel);

    Player* PlayerOn(const Link& link) const;
    Device& DeviceOf(Link& link) { return m_devices[link.shared_from_this()]; }
    bool MaySay(const Player& player, const SChatLine& line) const;
    void Say(uint8_t channel, uint64_t circle, uint64_t targetId, const SChatMsgInfo& info);
    void Greet(const Player& player, uint8_t channel);
    SChatMsgInfo SaidByStandIn(const Area& area, uint64_t roleId, const char* text) const;
    void SendNews(Player& player, uint8_t channel);

    Realm& m_realm;
    CChecker m_bannedWords;
    int m_openLevel = 0;  // for the world channel, as is the pause
    uint32_t m_coolDownSeconds = 0;
    std::deque<Answer> m_answers;                      // the first is due first
    std::set<std::pair<uint8_t, uint64_t>> m_greeted;  // channels and their circles
    std::map<uint8_t, std::deque<Line>> m_lines;       // by channel, oldest first
    std::map<std::shared_ptr<Link>, Device> m_devices;
    uint32_t m_lastId = 0;
};

}  // namespace localserver
