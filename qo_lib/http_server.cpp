#include "qo_lib/http_server.h"

#include <strings.h>

#include "qo_lib/http_message.h"
#include "qo_lib/log.h"
#include "qo_lib/time.h"

namespace qo_lib {
namespace {

constexpr int kAnswerBufferSize = 64 * 1024 * 1024;
constexpr uint32_t kKeepAliveLimitMs = 60000;
constexpr uint32_t kLingerMs = 1000;

// All listening servers. The list is never destroyed, because a server may be static.
std::set<QoHttpServer*>& Servers() {
    static auto* const servers = new std::set<QoHttpServer*>;
    return *servers;
}

}  // namespace

QoHttpSocket::QoHttpSocket() : QoSimpleSocket(CHttpParser::kSizeLimit, kAnswerBufferSize) {
}

QoHttpSocket::~QoHttpSocket() {
    LeaveServer();
}

QoHttpServer* QoHttpSocket::FindServer() const {
    for (QoHttpServer* server : Servers()) {
        if (server->m_listening == GetListening()) return server;
    }
    return nullptr;
}

void QoHttpSocket::OnConnect(int code) {
    QoHttpServer* server = FindServer();
    if (server && code == kConnectReady) server->m_sockets.insert(this);
}

void QoHttpSocket::OnDisconnect(int) {
    LeaveServer();
}

void QoHttpSocket::LeaveServer() {
    if (QoHttpServer* server = FindServer()) server->m_sockets.erase(this);
}

int QoHttpSocket::OnRecv(const char* bytes, int length) {
    if (m_owesAnswer || GetUnsentSize() > 0) return 0;
    if (length >= CHttpParser::kSizeLimit) {
        qoLog().Error("QoHttpSocket::OnRecv so big %d", length);
        return length;
    }
    CHttpParser request;
    const int size = request.parse(bytes, length);
    if (size <= 0) return size;

    m_owesAnswer = true;
    m_headOnly = request.IsHeadOnly();
    const std::string* connection = request.FindHeader("Connection");
    const bool isOld = QoTime::Elapsed(GetReadyTime(), QoTime::nowMSecond) > kKeepAliveLimitMs;
    if (isOld || (connection && strcasecmp(connection->c_str(), "close") == 0)) m_keepAlive = false;

    QoHttpServer* server = FindServer();
    if (server && request.GetMethod() != CHttpParser::kResponse) {
        server->OnRequest(this, request.GetMethod(), request.GetPath(), std::string(request.GetParameterText()));
    } else {
        Answer(CHttpResponseMaker::make_404_error(m_headOnly));
    }
    return size;
}

bool QoHttpSocket::Answer(const std::string& text) {
    return text.size() < kAnswerBufferSize && PushData(text.data(), static_cast<int>(text.size()));
}

bool QoHttpSocket::PushData(const char* bytes, int length) {
    const bool pushed = QoSimpleSocket::PushData(bytes, length);
    if (pushed) m_owesAnswer = false;
    if (!m_keepAlive) Close(kLingerMs);
    return pushed;
}

// A client that is still receiving a large answer isn't silent and must not be closed.
void QoHttpSocket::Tick() {
    const int unsent = GetUnsentSize();
    QoSimpleSocket::Tick();
    if (unsent == 0) return;
    if (GetUnsentSize() < unsent) MarkAlive();
    PostponeClose(kLingerMs);
}

QoHttpServer::~QoHttpServer() {
    Servers().erase(this);
    if (m_listening) m_listening->Close();
    for (QoHttpSocket* socket : m_sockets) socket->Close(kLingerMs);
}

bool QoHttpServer::Init(const char* address, uint16_t port) {
    auto* engine = static_cast<Qo_NetSimple*>(QoBase::Instance().GetEnginePtr("netsimple"));
    if (!engine || (m_listening && m_listening->IsListening())) return false;
    m_listening = engine->Listen(address, port, [] { return std::make_unique<QoHttpSocket>(); });
    if (!m_listening) return false;
    Servers().insert(this);
    return true;
}

bool QoHttpServer::Response(QoHttpSocket* socket, const std::string& body) {
    return CanPushData(socket) && socket->Answer(CHttpResponseMaker::make_ok(body, socket->m_headOnly));
}

bool QoHttpServer::Response404Error(QoHttpSocket* socket) {
    return CanPushData(socket) && socket->Answer(CHttpResponseMaker::make_404_error(socket->m_headOnly));
}

}  // namespace qo_lib
