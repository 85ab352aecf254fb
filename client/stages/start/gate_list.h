#pragma once

#include <cstdint>
#include <optional>
#include <string>

#include "client/core/deadline.h"
#include "common/protocol/list_server.h"
#include "common/world/cmd_channel.h"
#include "qo_lib/net_client.h"

// Fetches the servers from the list server into ServerAreas(), over a connection of its own.
//
// It is made stopped. Once started it tries again after every failure, for as long as its owner polls it, and stops
// when a whole list has arrived.
class CGetGateList : public qo_lib::Qo_NetClientNotify {
public:
    CGetGateList(std::string host, int port);
    ~CGetGateList() override;

    void Start(std::optional<uint16_t> areaGroup = {});  // without a group: that of the last time
    void Stop();
    void Poll();

    const std::string& GetLastError() const { return m_lastError; }

    void OnConnect(qo_lib::Qo_NetClient* connection, int code) override;
    void OnDisconnect(qo_lib::Qo_NetClient* connection, int reason) override;
    void OnReceive(qo_lib::Qo_NetClient* connection, qo_lib::QoPacket& in) override;

private:
    void Connect();
    void OnTimeout();
    void OnError(const char* text);
    void ReadAreas(SSentAreas&& told);
    void ReadRecharge(std::vector<int32_t> offers);

    CCmdChannel m_answers{"CGetGateList"};
    const std::string m_host;
    const int m_port;
    qo_lib::Qo_NetClient* m_connection = nullptr;
    CDeadline m_pause;   // before the next attempt
    CDeadline m_answer;  // of this attempt
    std::string m_lastError;
    uint16_t m_areaGroup = 0;
    bool m_stopped = true;
    bool m_hasRecharge = false;
};
