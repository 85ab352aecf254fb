/*
 * Logs a second account in to the local servers and keeps what they send to it. The login server
 * answers with a ticket and an address, the game server at that address lets the player in, and
 * from then on messages are queued for Has and Take. An order to cross to another game server is
 * followed in the same way. One connection is in use at a time, and the ticket and the order
 * decide how the next one introduces itself. Everything happens in network callbacks, so a test
 * has to let frames run and await the result.
 */
#pragma once

#include <deque>
#include <optional>
#include <string>
#include <utility>

#include "client/core/connections.h"
#include "common/protocol/game_server.h"
#include "common/protocol/login_server.h"
#include "common/world/game_system.h"
#include "common/world/world.h"
#include "localserver/local_servers.h"
#include "qo_lib/digest.h"
#include "qo_lib/net.h"
#include "tests/common/packet_bytes.h"

// A second real player on the servers of an OnlineTest, who can send and receive anything while the client plays.
//
//     OtherPlayer bea(servers, "Bea");
//     ASSERT_TRUE(Await([&] { return bea.IsPlaying(); }));
//     bea.Say(c2s_family::kJoin, familyId);
//     ASSERT_TRUE(Await([&] { return bea.Has(s2c_family::kJoined); }));
//     EXPECT_EQ(bea.Take(s2c_family::kJoined), Bytes(U8{kFamilyOk}, 0));
//
// It needs the running client's network device, so it must end before the app does.
class OtherPlayer : qo_lib::Qo_NetClientNotify {
public:
    OtherPlayer(localserver::LocalServers& servers, const std::string& name, int16_t serverId = 1)
        : m_servers(servers), m_account(name), m_serverId(serverId) {
        // Account and role get the same name, which lets RoleId find the player by the account's
        // name.
        EXPECT_TRUE(servers.AddAccount(m_account, kPassword) && servers.AddRole(m_account, serverId, name));
        Connect({localserver::kHost, servers.GetPorts().login});
    }
    ~OtherPlayer() override { CloseConnection(m_connection); }

    bool IsPlaying() const { return m_isPlaying; }
    uint64_t RoleId() const { return m_servers.FindPlayer(m_account).value_or(localserver::PlayerState()).roleId; }
    // on the other game server, where this player follows every order
    bool IsAway() const { return m_across.has_value(); }

    template <class Id, class... Fields>
    void Say(Id id, const Fields&... fields) {
        SayBytes(Head(id) + Bytes(fields...));
    }

    // The oldest message of that kind, without its head. It and all earlier messages are removed.
    template <class Id>
    bool Has(Id id) const {
        // Find returns the size of the queue when nothing fits.
        return Find(Head(id)) < m_heard.size();
    }
    template <class Id>
    std::string Take(Id id) {
        const size_t place = Find(Head(id));
        // A message without a payload gives an empty string as well, so a test that must tell them
        // apart asks Has first.
        if (place == m_heard.size()) return {};
        const std::string payload = m_heard[place].substr(Head(id).size());
        m_heard.erase(m_heard.begin(), m_heard.begin() + static_cast<int>(place) + 1);
        return payload;
    }
    void Forget() { m_heard.clear(); }

private:
    static constexpr char kPassword[] = "open sesame";

    template <class Id>
    static std::string Head(Id id) {
        // The index is looked up in the client's own list of systems, so a head can only be built
        // while that exists.
        return Bytes(I16{kGameSystemMessage},
                     static_cast<int16_t>(FindSystem<CGameSystemImp>(SystemOf(id))->GetIndex()), id);
    }
    size_t Find(const std::string& head) const {
        size_t place = 0;
        while (place < m_heard.size() && m_heard[place].substr(0, head.size()) != head) ++place;
        return place;
    }

    void Connect(const SServerAddress& address) {
        // The old connection ends first, so a redirect never leaves two open.
        CloseConnection(m_connection);
        m_connection = OpenConnection(*this);
        EXPECT_TRUE(m_connection && m_connection->Connect(address.host.c_str(), address.port));
    }
    void SayBytes(const std::string& bytes) {
        // Without a connection the message is dropped silently, and a test notices only that no
        // answer comes.
        if (m_connection) m_connection->SendPacket({bytes.data(), static_cast<int>(bytes.size())});
    }

    void OnConnect(qo_lib::Qo_NetClient*, int) override {
        // The latest stage is asked first: after a crossing the ticket is still there, and would
        // otherwise cause a normal login on the other server. With neither, this is the login
        // server, which gets name and password digest.
        if (m_across) return SayBytes(Bytes(c2s::kJoinAcross, SJoinAcross{m_serverId, RoleId(), m_across->key}));
        if (m_ticket) return SayBytes(Bytes(c2s::kLogin, SGameLogin{*m_ticket, 1}));
        const std::string digest = qo_lib::MD5Hash(kPassword).GetMD5_32();
        SayBytes(Bytes(c2l::kAccountLogin, SAccountLogin{m_account, digest, {m_serverId, 1}}));
    }
    void OnDisconnect(qo_lib::Qo_NetClient* connection, int) override {
        // A late notice about a connection that has been replaced must not clear the new one.
        if (connection == m_connection) m_connection = nullptr;
    }
    void OnReceive(qo_lib::Qo_NetClient*, qo_lib::QoPacket& in) override {
        // Copied whole before the fields are read, because the queue keeps messages with their
        // heads, by which Find compares.
        const std::string bytes = BytesOf(in);
        int16_t id = 0;
        SRedirect redirect;
        in << id;
        // Only the first redirect counts. Once there is a ticket, a message with the same number
        // is treated like any other.
        if (!m_ticket && id == l2c::kRedirect && !(in << redirect).IsError()) {
            m_ticket = redirect.ticket;
            return Connect(redirect.server);
        }
        SConnectAcross order;
        if (m_isPlaying && id == s2c::kConnectAcross && !(in << order).IsError()) {
            // The order is kept for its key, which the next greeting must show. It returns before
            // the queue, so Has never finds it.
            m_across = order;
            return Connect(order.server);
        }
        // Stays true once set, also during a crossing. The message that lets the player in is
        // itself the first in the queue.
        m_isPlaying |= m_ticket && id == s2c::kEnterGame;
        if (m_isPlaying) m_heard.push_back(bytes);
    }

    const localserver::LocalServers& m_servers;
    const std::string m_account;
    const int16_t m_serverId;
    qo_lib::Qo_NetClient* m_connection = nullptr;
    std::optional<SGameTicket> m_ticket;
    std::optional<SConnectAcross> m_across;
    bool m_isPlaying = false;
    std::deque<std::string> m_heard;
};
