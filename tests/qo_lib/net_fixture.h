#pragma once

#include <functional>
#include <string>
#include <vector>

#include "qo_lib/net.h"
#include "qo_lib/packet.h"
#include "qo_lib/time.h"
#include "tests/qo_lib/tick_fixture.h"

namespace qo_lib {

class NetTest : public TickTest {
protected:
    ~NetTest() override { m_device.Exit(); }

    void Tick() override {
        QoTime::Milliseconds();
        m_device.Tick();
    }

    Qo_NetDevice m_device;
};

inline QoPacket Command(const std::string& bytes) {
    return QoPacket(bytes.data(), static_cast<int>(bytes.size()));
}

inline std::string Rest(QoPacket& command) {
    std::string bytes(static_cast<size_t>(command.GetUnreadSize()), '\0');
    command.ReadData(bytes.data(), static_cast<int>(bytes.size()));
    return bytes;
}

// Notes what a connection reports: "connect 0", "receive hello", "disconnect 1".
struct ClientLog : Qo_NetClientNotify {
    void OnConnect(Qo_NetClient* connection, int code) override { Note(connection, "connect " + std::to_string(code)); }
    void OnDisconnect(Qo_NetClient* connection, int reason) override {
        Note(connection, "disconnect " + std::to_string(reason));
    }
    void OnReceive(Qo_NetClient* connection, QoPacket& command) override {
        Note(connection, "receive " + Rest(command));
    }
    void Note(Qo_NetClient* connection, const std::string& line) {
        lines.push_back(line);
        if (react) react(connection, line);
    }
    bool Has(const std::string& line) const { return !lines.empty() && lines.back() == line; }

    std::vector<std::string> lines;
    std::function<void(Qo_NetClient*, const std::string&)> react;
};

using Lines = std::vector<std::string>;

}  // namespace qo_lib
