#pragma once

#include <cstdint>
#include <memory>
#include <set>
#include <string>

#include "qo_lib/simple_net.h"

namespace qo_lib {

class QoHttpServer;

// One client of an HTTP server. Its next request waits until the answer to the one before has been sent.
class QoHttpSocket : public QoSimpleSocket {
public:
    QoHttpSocket();
    ~QoHttpSocket() override;

    void OnConnect(int code) override;
    void OnDisconnect(int reason) override;
    int OnRecv(const char* bytes, int length) override;
    void Tick() override;
    bool PushData(const char* bytes, int length) override;

private:
    friend class QoHttpServer;

    QoHttpServer* FindServer() const;
    void LeaveServer();
    bool Answer(const std::string& text);

    bool m_keepAlive = true;
    bool m_headOnly = false;
    bool m_owesAnswer = false;
};

// A small HTTP server for files and texts, on the engine "netsimple". A subclass answers the requests.
class QoHttpServer {
public:
    QoHttpServer() = default;
    QoHttpServer(const QoHttpServer&) = delete;
    QoHttpServer& operator=(const QoHttpServer&) = delete;
    virtual ~QoHttpServer();  // closes its connections when their answers have been sent

    // Gets the method as 1 (GET) or 2 (POST), and the query or form as it was sent: CHttpParamParser splits it. The
    // answer may follow later, as long as CanPushData says that the client is still there. Forget a pointer to a lost
    // client within 10 seconds.
    virtual void OnRequest(QoHttpSocket* socket, int method, const std::string& path,
                           const std::string& parameters) = 0;

    bool Init(const char* address, uint16_t port);  // port 0 takes any free port
    uint16_t GetPort() const { return m_listening ? m_listening->GetPort() : 0; }

    // False when the client is gone or the answer is larger than 64 MB.
    bool Response(QoHttpSocket* socket, const std::string& body);
    bool Response404Error(QoHttpSocket* socket);
    bool CanPushData(QoHttpSocket* socket) const { return m_sockets.count(socket) > 0; }

private:
    friend class QoHttpSocket;

    std::shared_ptr<QoListenSocket> m_listening;
    std::set<QoHttpSocket*> m_sockets;
};

}  // namespace qo_lib
