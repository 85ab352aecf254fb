/*
 * Runs the library's HTTP client and server against each other and against hand-made peers, all in
 * one process. The client blocks while the server needs the engine's ticks, so Run puts the client
 * on a second thread and ticks until its result is there. Where exact bytes or the moment of
 * closing matter, RawClient stands in for the client on a bare socket and ScriptedSocket for the
 * server. Url reads the port from the running server, so the server has to be started before an
 * address is made.
 */
#include "qo_lib/http.h"

#include <future>

#include "qo_lib/http_server.h"
#include "tests/qo_lib/log_capture.h"
#include "tests/qo_lib/simple_net_fixture.h"

namespace qo_lib {
namespace {

// Answers with the request's own content, with a package, or not at all.
class TestServer : public QoHttpServer {
public:
    void OnRequest(QoHttpSocket* socket, int method, const std::string& path, const std::string& parameters) override {
        ++requests;
        // The request stays open: the test answers later through the kept pointer.
        if (path == "/later") {
            waiting = socket;
        } else if (path == "/package") {
            EXPECT_TRUE(Response(socket, package));
        } else if (path == "/missing") {
            EXPECT_TRUE(Response404Error(socket));
        } else {
            // The number of the method comes first: a GET of /a?x=1&y=2 gives "1 /a x=1&y=2", a
            // POST of name=me to /b gives "2 /b name=me". Without parameters the text still ends
            // in a blank, hence the "1 / " that tests wait for.
            EXPECT_TRUE(Response(socket, std::to_string(method) + " " + path + " " + parameters));
        }
    }

    std::string package;
    QoHttpSocket* waiting = nullptr;
    int requests = 0;
};

// Answers every request with the same bytes and ends the connection; it keeps the request.
class ScriptedSocket : public QoSimpleSocket {
public:
    // Both strings are held by reference and must outlive the socket. A test can therefore change
    // the answer between two connections.
    ScriptedSocket(const std::string& answer, std::string& request) : m_answer(answer), m_request(request) {}

    int OnRecv(const char* bytes, int length) override {
        m_request.assign(bytes, static_cast<size_t>(length));
        EXPECT_TRUE(PushData(m_answer.data(), static_cast<int>(m_answer.size())));
        m_answered = true;
        return length;
    }
    void Tick() override {
        QoSimpleSocket::Tick();
        // Waiting for the unsent bytes lets the whole answer leave first. Without m_answered a new
        // connection, which has nothing to send yet, would close before its request came.
        if (m_answered && GetUnsentSize() == 0) Close();
    }

private:
    const std::string& m_answer;
    std::string& m_request;
    bool m_answered = false;
};

class HttpTest : public SimpleNetTest {
protected:
    void SetUp() override {
        ASSERT_TRUE(m_client.Init());
        // Port 0 lets the system choose a free one, which GetPort then tells.
        ASSERT_TRUE(m_server.Init("127.0.0.1", 0));
    }
    void TearDown() override {
        m_client.Exit();
        SimpleNetTest::TearDown();
    }

    std::string Url(const char* path) const { return "http://127.0.0.1:" + std::to_string(m_server.GetPort()) + path; }

    // The client blocks, so it runs beside the ticking engine.
    template <class Request>
    int Run(Request request) {
        // The launch policy forces a real thread. A deferred call would start only in get, so
        // wait_for would not report ready however long the engine ticks.
        std::future<int> result = std::async(std::launch::async, request);
        EXPECT_TRUE(TickUntil([&] { return result.wait_for(std::chrono::seconds(0)) == std::future_status::ready; }));
        // Blocks if the ticking gave up early, so the request's captured references stay valid
        // until the client has returned.
        return result.get();
    }
    int Get(const char* path, std::string& response) {
        return Run([&, url = Url(path)] { return m_client.Get(url, response); });
    }

    // One connection that sends exactly the given bytes.
    class RawClient {
    public:
        RawClient(HttpTest& test, uint16_t port) : m_test(test), m_socket(QoBindClient("localhost", 0)) {
            // otherwise the system accepts whole packages in advance
            EXPECT_TRUE(QoSetRecvBufferSize(m_socket, 16384));
            uint32_t ipv4 = 0;
            EXPECT_TRUE(QoResolve("127.0.0.1", ipv4) && QoStartConnect(m_socket, ipv4, port));
            // The connect was only started above; the socket becomes writable when it is through,
            // and the server needs ticks meanwhile.
            EXPECT_TRUE(m_test.TickUntil([&] { return QoIsWritable(m_socket); }));
        }
        ~RawClient() { QoCloseSocket(m_socket); }

        void Send(const std::string& text) {
            size_t sent = 0;
            // Sends what the socket takes and ticks in between so that the server can read. A
            // negative count ends the loop without a failure, because the server may close while a
            // long request is still on its way.
            EXPECT_TRUE(m_test.TickUntil([&] {
                const int count = QoSend(m_socket, text.data() + sent, static_cast<int>(text.size() - sent));
                if (count > 0) sent += static_cast<size_t>(count);
                return count < 0 || sent == text.size();
            }));
        }
        // False once the server has closed the connection.
        bool Read() {
            char buffer[65536];
            // Zero means that nothing has come yet and counts as open; a negative count is the
            // end.
            const int count = QoReceive(m_socket, buffer, sizeof(buffer));
            if (count > 0) received.append(buffer, static_cast<size_t>(count));
            return count >= 0;
        }
        // Keeps reading while it waits; otherwise a server with much left to send could not finish
        // and close.
        bool WaitForEnd() {
            return m_test.TickUntil([&] { return !Read(); });
        }
        // Looks at the end of all that was received so far. To wait for the same text twice, clear
        // received in between, or the first answer matches at once.
        bool WaitForText(const std::string& last) {
            return m_test.TickUntil([&] {
                Read();
                return received.size() >= last.size() &&
                       received.compare(received.size() - last.size(), last.size(), last) == 0;
            });
        }

        std::string received;

    private:
        HttpTest& m_test;
        int m_socket;
    };

    QoHttpClient m_client;
    TestServer m_server;
};

TEST_F(HttpTest, ClientAsksAndServerAnswers) {
    // The answer is appended to what the string holds, so "old " stays in front.
    std::string response = "old ";
    EXPECT_EQ(Get("/a?x=1&y=2", response), 0);
    EXPECT_EQ(response, "old 1 /a x=1&y=2");

    response.clear();
    EXPECT_EQ(Run([&] { return m_client.Post(Url("/b"), "name=me", response); }), 0);
    EXPECT_EQ(response, "2 /b name=me");

    // A failed request leaves the string as it was.
    response = "old";
    EXPECT_NE(Get("/missing", response), 0);
    EXPECT_EQ(response, "old");
}

TEST_F(HttpTest, PackagesArriveWhole) {
    // With i * 7 alone the bytes would repeat after 256. The second term shifts them, so that even
    // a lost block of 4096 bytes shows: the bytes behind it are off by 16 or 17.
    for (int i = 0; i < 6000000; ++i) m_server.package += static_cast<char>(i * 7 + i / 251);
    std::string response;
    EXPECT_EQ(Get("/package", response), 0);
    EXPECT_TRUE(response == m_server.package);

    // Now the server has to close after the answer, but not before the last byte has gone.
    const QoHttpClient::Headers close = {"Connection: close", ""};
    response.clear();
    EXPECT_EQ(Run([&] { return m_client.Get(Url("/package"), response, &close); }), 0);
    EXPECT_TRUE(response == m_server.package);
}

TEST_F(HttpTest, SlowDownloadsOutliveSilenceAndLinger) {
    m_server.package.assign(6000000, 'p');
    RawClient client(*this, m_server.GetPort());
    client.Send("GET /package HTTP/1.1\r\nConnection: close\r\n\r\n");
    // Twelve rounds of 30000 make 360000 in which the client mostly reads nothing. The last round
    // wants more than the 6000000 bytes of the package, which works because received also holds
    // the response's header.
    for (size_t wanted = 500000; wanted <= m_server.package.size(); wanted += 500000) {
        ASSERT_TRUE(TickUntil([&] { return !client.Read() || client.received.size() > wanted; }));
        ASSERT_GT(client.received.size(), wanted) << "cut off";
        Pass(30000);
    }
    EXPECT_TRUE(client.WaitForEnd());
}

TEST_F(HttpTest, ClientSendsHeadersAndCookieAndDropsBrokenAnswers) {
    std::string answer = "HTTP/1.1 200 OK\r\nContent-Length: 4\r\n\r\nfull";
    std::string request;
    const auto listening =
        Engine().Listen("127.0.0.1", 0, [&] { return std::make_unique<ScriptedSocket>(answer, request); });
    ASSERT_TRUE(listening);
    const std::string url = "http://127.0.0.1:" + std::to_string(listening->GetPort()) + "/";
    // The empty entry must not end the list: X-Zone behind it is looked for below.
    const QoHttpClient::Headers headers = {"X-Channel: 7", "", "X-Zone: 2"};
    std::string response;
    EXPECT_EQ(Run([&] { return m_client.Get(url, response, &headers, "id=5"); }), 0);
    EXPECT_EQ(response, "full");
    for (const char* line : {"\r\nX-Channel: 7\r\n", "\r\nX-Zone: 2\r\n", "\r\nCookie: id=5\r\n"}) {
        EXPECT_NE(request.find(line), std::string::npos) << request;
    }

    // Three bytes now follow where four are announced, and then the connection ends. The client
    // has to report that and must not add the partial content to the response.
    answer.resize(answer.size() - 1);
    EXPECT_NE(Run([&] { return m_client.Get(url, response); }), 0);
    EXPECT_EQ(response, "full");
}

TEST_F(HttpTest, DebugLogHoldsWhatTravelled) {
    m_client.SetDebug(true);
    std::string response;
    LogCapture capture;
    EXPECT_EQ(Get("/seen", response), 0);
    const std::string log = capture.Text();
    for (const char* line : {"Notice: [HEADER_OUT]GET /seen HTTP/1.1\r\n", "Notice: [HEADER_IN]HTTP/1.1 200 OK\r\n",
                             "Notice: [DATA_IN]1 /seen \n"}) {
        EXPECT_NE(log.find(line), std::string::npos) << log;
    }
}

TEST_F(HttpTest, ClientReportsAnUnreachableServer) {
    // Taken while the server still listens; after the engine's end nobody answers at this port.
    // The client can then be called without Run, as there is nothing to tick.
    const std::string url = Url("/");
    QoBase::Instance().Exit();
    std::string response;
    EXPECT_NE(m_client.Get(url, response), 0);
    EXPECT_NE(m_client.Get("file:///etc/hostname", response), 0);
    EXPECT_EQ(response, "");
}

TEST_F(HttpTest, RequestsArriveInAnyPieces) {
    RawClient client(*this, m_server.GetPort());
    const std::string request = "POST /p HTTP/1.1\r\nContent-Length: 10\r\n\r\n0123456789";
    for (const char byte : request) {
        // Checked before each byte, the last one included, so the request may not be handed over
        // until all ten bytes of content are there.
        EXPECT_EQ(m_server.requests, 0);
        client.Send(std::string(1, byte));
        Tick();
    }
    EXPECT_TRUE(client.WaitForText("\r\n\r\n2 /p 0123456789"));

    // Three requests in one piece have to be answered one by one and in order.
    client.Send("GET /1 HTTP/1.1\r\n\r\nHEAD /2 HTTP/1.1\r\n\r\nGET /3 HTTP/1.1\r\n\r\n");
    EXPECT_TRUE(client.WaitForText("1 /3 "));
    // The first body, "1 /1 ", has five bytes and the next header follows it directly. The answer
    // to HEAD still announces the 5 bytes that a GET would bring.
    EXPECT_NE(client.received.find("1 /1 HTTP/1.1 200 OK\r\nContent-Length: 5\r\n"), std::string::npos);
    EXPECT_EQ(client.received.find("1 /2"), std::string::npos) << "a HEAD request gets no body";
}

TEST_F(HttpTest, ConnectionsStayOpenUntilAskedOrOld) {
    const std::string request = "GET / HTTP/1.1\r\n\r\n";
    // The capital letter must work as well as the small one in the other tests.
    const std::string closing = "GET / HTTP/1.1\r\nConnection: Close\r\n\r\n";
    const struct {
        uint32_t age;
        const std::string& request;
        bool closes;
    } cases[] = {{0, request, false}, {0, closing, true}, {60000, request, false}, {60001, request, true}};
    for (const auto& expected : cases) {
        SCOPED_TRACE(expected.age);
        RawClient client(*this, m_server.GetPort());
        client.Send(request);
        ASSERT_TRUE(client.WaitForText("1 / "));
        Pass(expected.age);
        client.received.clear();
        client.Send(expected.request);
        ASSERT_TRUE(client.WaitForText("1 / "));
        // Even a connection that is to close is still open one tick after its answer; the end
        // comes within the next 1000.
        Tick();
        EXPECT_TRUE(client.Read());
        Pass(1000);
        EXPECT_EQ(client.Read(), !expected.closes);
    }
}

TEST_F(HttpTest, BadAndOversizedRequestsCloseTheConnection) {
    // An unsupported method, a negative length, and a first line that does not end and is refused
    // for its size alone.
    const std::string cases[] = {
        "PUT / HTTP/1.1\r\n\r\n",
        "POST / HTTP/1.1\r\nContent-Length: -5\r\n\r\n",
        "GET /" + std::string(200000, 'a'),
    };
    for (const std::string& text : cases) {
        RawClient client(*this, m_server.GetPort());
        client.Send(text);
        EXPECT_TRUE(client.WaitForEnd()) << text.substr(0, 60);
    }
    EXPECT_EQ(m_server.requests, 0);
}

TEST_F(HttpTest, LateAnswersReachOnlyTheirClient) {
    {
        RawClient client(*this, m_server.GetPort());
        client.Send("GET /later HTTP/1.1\r\n\r\nGET /next HTTP/1.1\r\n\r\n");
        // The second request arrived together with the first and must wait, although the server
        // could answer it at once. The tick gives it the chance to overtake.
        ASSERT_TRUE(TickUntil([&] { return m_server.waiting != nullptr; }));
        Tick();
        EXPECT_TRUE(m_server.Response(m_server.waiting, "now"));
        EXPECT_TRUE(client.WaitForText("1 /next "));
        EXPECT_LT(client.received.find("\r\n\r\nnow"), client.received.find("1 /next "));
    }
    // The client is gone with its scope. Once the server has noticed, the kept pointer merely
    // names an ended connection, and both kinds of answer must be refused.
    EXPECT_TRUE(TickUntil([&] { return !m_server.CanPushData(m_server.waiting); }));
    EXPECT_FALSE(m_server.Response(m_server.waiting, "too late"));
    EXPECT_FALSE(m_server.Response404Error(m_server.waiting));
}

TEST_F(HttpTest, ServerStartsAgainAfterTheEngineAndMayEndFirst) {
    RawClient client(*this, m_server.GetPort());
    client.Send("GET / HTTP/1.1\r\n\r\n");
    ASSERT_TRUE(client.WaitForText("1 / "));
    EXPECT_FALSE(m_server.Init("127.0.0.1", 0)) << "it listens already";
    QoBase::Instance().Exit();
    // The same server object must fail cleanly here and be able to start again once there is an
    // engine.
    EXPECT_FALSE(m_server.Init("127.0.0.1", 0)) << "no engine";
    StartEngines();
    ASSERT_TRUE(m_server.Init("127.0.0.1", 0));
    std::string response;
    EXPECT_EQ(Get("/again", response), 0);

    auto shortLived = std::make_unique<TestServer>();
    ASSERT_TRUE(shortLived->Init("127.0.0.1", 0));
    RawClient other(*this, shortLived->GetPort());
    other.Send("GET / HTTP/1.1\r\n\r\n");
    ASSERT_TRUE(other.WaitForText("1 / "));
    // The server ends while a client is still connected. The engine ticks on without it and has to
    // close that connection.
    shortLived.reset();
    Pass(1000);
    EXPECT_TRUE(other.WaitForEnd());
}

}  // namespace
}  // namespace qo_lib
