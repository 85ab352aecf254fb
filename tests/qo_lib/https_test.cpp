/*
 * Checks which certificates the client accepts, by sending it to real TLS servers on this machine.
 * MakeCertificate writes a self-signed certificate into a temporary folder, and Fetch starts a
 * server that shows it, learns the port and passes the address to the request. A server ends after
 * one connection, so each request needs its own Fetch.
 */
#include <gtest/gtest.h>

#include <cstdio>
#include <cstdlib>
#include <functional>
#include <memory>

#include "qo_lib/http.h"
#include "tests/qo_lib/temporary_folder.h"

namespace qo_lib {
namespace {

constexpr int kNotVerified = 60;  // libcurl's result for a certificate or a name that proves nothing

// The servers are the openssl program, with certificates made for the test.
class HttpsTest : public testing::Test {
protected:
    void SetUp() override { ASSERT_TRUE(m_client.Init()); }
    void TearDown() override { m_client.Exit(); }

    // Self-signed; the key is beside it.
    std::string MakeCertificate(const std::string& name, const std::string& address) const {
        const std::string path = m_folder.Path(name);
        // The name and the path enter the shell without quotes, so they must be free of blanks and
        // special characters. The address goes into subjectAltName because the requests name the
        // server by its number.
        const std::string command =
            "openssl req -x509 -newkey ec -pkeyopt ec_paramgen_curve:prime256v1 -nodes -days 2 -subj /CN=" + name +
            " -addext subjectAltName=IP:" + address + " -out " + path + " -keyout " + path + ".key 2>/dev/null";
        EXPECT_EQ(std::system(command.c_str()), 0);
        return path;
    }

    using Request = std::function<int(const std::string& url)>;

    // One request to a server that shows the certificate and ends after one connection.
    static int Fetch(const std::string& certificate, const Request& request) {
        // Port 0 lets the system choose. The time limit ends a server to which nobody connects,
        // since pclose waits for the program to end.
        const std::string command = "timeout 30 openssl s_server -www -naccept 1 -accept 127.0.0.1:0 -cert " +
                                    certificate + " -key " + certificate + ".key 2>/dev/null";
        const std::unique_ptr<FILE, int (*)(FILE*)> server(popen(command.c_str(), "r"), &pclose);
        int port = 0;
        char line[256];
        // Other lines leave the port at 0. If the output ends without the awaited line, the
        // request goes to port 0 and fails.
        while (server && port == 0 && std::fgets(line, sizeof(line), server.get())) {
            std::sscanf(line, "ACCEPT 127.0.0.1:%d", &port);
        }
        return request("https://127.0.0.1:" + std::to_string(port) + "/");
    }

    QoHttpClient m_client;

private:
    TemporaryFolder m_folder;
};

TEST_F(HttpsTest, ServerMustProveItsName) {
    const std::string ours = MakeCertificate("ours", "127.0.0.1");
    const std::string stranger = MakeCertificate("stranger", "127.0.0.1");
    const std::string elsewhere = MakeCertificate("elsewhere", "127.0.0.2");
    const struct {
        const std::string& shown;
        const char* trusted;
        int result;
    } cases[] = {
        {ours, ours.c_str(), 0},
        {ours, nullptr, kNotVerified},
        {stranger, ours.c_str(), kNotVerified},
        {elsewhere, elsewhere.c_str(), kNotVerified},
    };
    for (const auto& item : cases) {
        std::string response;
        const auto get = [&](const std::string& url) { return m_client.Gets(url, response, nullptr, item.trusted); };
        EXPECT_EQ(Fetch(item.shown, get), item.result) << item.shown;
        EXPECT_EQ(response.empty(), item.result != 0) << item.shown;
    }
}

TEST_F(HttpsTest, TheGamesOwnCertificatesCountForEveryRequest) {
    const std::string ours = MakeCertificate("ours", "127.0.0.1");
    std::string failure;
    const auto get = [&](const std::string& url) {
        QoHttpTransfer transfer(url, QoHttpTransfer::kGet);
        // The optional tells a transfer that still runs from one that ended with 0, the result for
        // success.
        std::optional<int> result;
        while (!(result = transfer.Poll())) transfer.Wait(100);
        failure = transfer.GetFailure();
        return *result;
    };
    EXPECT_EQ(Fetch(ours, get), kNotVerified);
    EXPECT_NE(failure.find("self-signed certificate"), std::string::npos) << failure;
    // Not bound to a client or a transfer: it counts for the transfers made afterwards, which name
    // no certificate themselves.
    TrustCertificatesIn(ours);
    EXPECT_EQ(Fetch(ours, get), 0);
    // A file that cannot be read makes the request fail, and the reason names the file.
    TrustCertificatesIn("missing.pem");
    EXPECT_NE(Fetch(ours, get), 0);
    EXPECT_NE(failure.find("missing.pem"), std::string::npos) << failure;
    TrustCertificatesIn("");
}

}  // namespace
}  // namespace qo_lib
