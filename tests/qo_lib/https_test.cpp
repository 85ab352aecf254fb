#include <gtest/gtest.h>

#include <cstdio>
#include <cstdlib>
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
        const std::string command =
            "openssl req -x509 -newkey ec -pkeyopt ec_paramgen_curve:prime256v1 -nodes -days 2 -subj /CN=" + name +
            " -addext subjectAltName=IP:" + address + " -out " + path + " -keyout " + path + ".key 2>/dev/null";
        EXPECT_EQ(std::system(command.c_str()), 0);
        return path;
    }

    // One request to a server that shows the certificate and ends after one connection.
    int Fetch(const std::string& certificate, const char* trustFile, std::string& response) const {
        const std::string command = "timeout 30 openssl s_server -www -naccept 1 -accept 127.0.0.1:0 -cert " +
                                    certificate + " -key " + certificate + ".key 2>/dev/null";
        const std::unique_ptr<FILE, int (*)(FILE*)> server(popen(command.c_str(), "r"), &pclose);
        int port = 0;
        char line[256];
        while (server && port == 0 && std::fgets(line, sizeof(line), server.get())) {
            std::sscanf(line, "ACCEPT 127.0.0.1:%d", &port);
        }
        return m_client.Gets("https://127.0.0.1:" + std::to_string(port) + "/", response, nullptr, trustFile);
    }

private:
    TemporaryFolder m_folder;
    QoHttpClient m_client;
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
        EXPECT_EQ(Fetch(item.shown, item.trusted, response), item.result) << item.shown;
        EXPECT_EQ(response.empty(), item.result != 0) << item.shown;
    }
}

}  // namespace
}  // namespace qo_lib
