#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <utility>
#include <vector>

#include "common/world/message.h"
#include "localserver/net/link.h"

namespace localserver {

// A packet with room for any message. It is used again, since clearing a new one takes longer than most writing.
class Draft {
public:
    Draft() {
        if (s_spares.empty()) s_spares.push_back(std::make_unique<QoPacket>(QoPacket::kMaxBinaryLength));
        m_packet = std::move(s_spares.back());
        s_spares.pop_back();
        m_packet->BeginWrite();
    }
    ~Draft() { s_spares.push_back(std::move(m_packet)); }
    Draft(const Draft&) = delete;
    Draft& operator=(const Draft&) = delete;

    QoPacket& operator*() const { return *m_packet; }
    QoPacket* operator->() const { return m_packet.get(); }

private:
    std::unique_ptr<QoPacket> m_packet;
    static inline std::vector<std::unique_ptr<QoPacket>> s_spares;  // one, and more only for a message within another
};

// A message of a game system to a client, or none:
//     Reply(s2c_misc::kChangeHead, headId)
struct Reply {
    static Reply None() { return {}; }

    template <const char* kSystem, class... Fields, class... Given>
    explicit Reply(const SystemMessage<kSystem, Fields...>& message, const Given&... given) : system(kSystem) {
        const Draft draft;
        bytes = BytesOf(WriteMessage(*draft, message, given...));
    }

    const char* system = nullptr;
    std::string bytes;  // id and payload; empty when they could not be written

private:
    Reply() = default;
};

}  // namespace localserver
