#pragma once

#include <deque>

#include "common/protocol/chat_server.h"
#include "localserver/realm/realm.h"

namespace localserver {

// Passes lines on by channel, keeps the latest of each, and tells who is nearby.
//
// A link speaks for a player only after its registration, and then with the name, level and family that he has in the
// game, whatever it has claimed.
class ChatServer : public FramedServer {
public:
    explicit ChatServer(Realm& realm) : FramedServer(realm.faults, false), m_realm(realm) {}

private:
    struct Line {
        uint32_t id;
        uint64_t circle;  // those for whom it is meant: see CircleOf
        uint64_t targetId;
        SChatMsgInfo info;
    };
    // What a client tells about itself, even before it registers.
    struct Device {
        bool receiving = true;
        std::optional<std::pair<double, double>> position;
    };

    void OnPacket(Link& link, QoPacket& in) override;
    bool OnRegister(Link& link, QoPacket& in);
    bool OnMessage(Link& link, QoPacket& in);
    bool OnChangeChannel(Link& link, QoPacket& in);
    bool OnGetInfo(Link& link, QoPacket& in);
    bool OnReceiveChat(Link& link, QoPacket& in);
    bool OnPosition(Link& link, QoPacket& in);
    bool OnNearby(Link& link, QoPacket& in);

    Player* PlayerOn(const Link& link) const;
    Device& DeviceOf(Link& link) { return m_devices[link.shared_from_this()]; }
    void SendNews(Player& player, uint8_t channel);

    Realm& m_realm;
    std::map<uint8_t, std::deque<Line>> m_lines;  // by channel, oldest first
    std::map<std::shared_ptr<Link>, Device> m_devices;
    uint32_t m_lastId = 0;
};

}  // namespace localserver
