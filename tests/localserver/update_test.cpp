/*
 * Asks the running update server for pages over HTTP on the loopback address and compares the
 * answers with files written to the test's own folder. Get uses the library's client and yields a
 * page only when the client reports success, while StatusOf writes the request by hand and reads
 * just the status. Files and faults are set up before the request that should meet them, and
 * changes made while the server runs have to show in the next answer.
 */
#include <arpa/inet.h>
#include <sys/socket.h>

#include "qo_lib/http.h"
#include "qo_lib/ini.h"
#include "tests/localserver/servers_test.h"

namespace {

// Nothing here ticks the servers: a client that waits for a page cannot either.
class UpdateServerTest : public ServersTest {
protected:
    UpdateServerTest() {
        m_http.Init();
        // This creates the parent folder, update, as well, and the tests write into both.
        std::filesystem::create_directories(folder.Path("update/packages"));
    }
    ~UpdateServerTest() override { m_http.Exit(); }

    std::optional<std::string> Get(const std::string& name) const {
        std::string page;
        const std::string url = "http://127.0.0.1:" + std::to_string(ports.update) + "/orvik/android/" + name;
        return m_http.Get(url, page) == 0 ? std::optional(page) : std::nullopt;
    }

    // Without a client that tidies the path.
    std::string StatusOf(const std::string& path) const {
        const int peer = qo_lib::QoCreateTCPFileDescriptor();
        const sockaddr_in address{AF_INET, htons(ports.update), {htonl(INADDR_LOOPBACK)}, {}};
        const std::string request = "GET " + path + " HTTP/1.1\r\n\r\n";
        // Room for the twelve characters of "HTTP/1.1 200" and a closing zero.
        char head[13] = {};
        qo_lib::QoSetTimeout(peer, 20);
        if (connect(peer, reinterpret_cast<const sockaddr*>(&address), sizeof(address)) == 0) {
            // Without MSG_NOSIGNAL, a server that has already closed the connection would end the
            // whole test program with SIGPIPE.
            send(peer, request.data(), request.size(), MSG_NOSIGNAL);
            // MSG_WAITALL asks for all twelve characters even if they arrive in pieces.
            recv(peer, head, sizeof(head) - 1, MSG_WAITALL);
        }
        qo_lib::QoCloseSocket(peer);
        // sizeof counts the closing zero, so 9 skips "HTTP/1.1" and the space and leaves "200". If
        // nothing was received, the result is empty and matches no status.
        return head + sizeof("HTTP/1.1");
    }

private:
    qo_lib::QoHttpClient m_http;
};

TEST_F(UpdateServerTest, NamesTheListServerAndANoticeThatTheDataFolderMayReplace) {
    qo_lib::QoIni version;
    // What is passed is the text of the page behind a plus sign, not the name of a file.
    ASSERT_TRUE(version.LoadFile(("+" + Get("proversion").value()).c_str()));
    EXPECT_EQ(static_cast<int>(version["port"]["default"]), ports.list);
    EXPECT_NE(version["versionName"]["default"].value, "");
    EXPECT_EQ(Get(version["notice"]["default"].value).value().front(), '#');
    folder.Write("update/notice", "#Own#news");
    EXPECT_EQ(Get("notice"), "#Own#news");
}

TEST_F(UpdateServerTest, ListsPackagesOldestFirstWithTheirDigests) {
    EXPECT_EQ(Get("resversion"), "");
    // A comma in a name would break the comma-separated lines, so that package must be left out.
    // The two others show that versions are ordered as numbers: as text, 1.10 would come before
    // 1.9.
    for (const char* name : {"1.10.zip", "1.9.zip", "no,list.zip"})
        folder.Write(std::string("update/packages/") + name, "abc");
    const std::string digest = "ba7816bf8f01cfea414140de5dae2223b00361a396177a9cb410ff61f20015ad";
    EXPECT_EQ(Get("resversion"), "1.9,packages/1.9.zip," + digest + "\n1.10,packages/1.10.zip," + digest + "\n");
    EXPECT_EQ(Get("packages/1.9.zip"), "abc");
}

TEST_F(UpdateServerTest, NoPathLeavesTheUpdateFolder) {
    // A page that is found comes first, so that the 404s below can't come from a server that
    // refuses everything.
    EXPECT_EQ(StatusOf("/orvik/areainfo.csv"), "200");
    for (const std::string& name : std::vector<std::string>{"../realm.db", "packages/../../realm.db", "..",
                                                            folder.Path("realm.db"), "packages", "packages/", ""}) {
        EXPECT_EQ(StatusOf("/orvik/android/" + name), "404") << name;
    }
}

TEST_F(UpdateServerTest, MisbehavesAsTold) {
    folder.Write("update/packages/1.zip", "abcdef");
    const std::pair<Fault, std::optional<std::string>> cases[] = {
        {{Step::kPackage, Fault::kRefuse, 500}, std::nullopt}, {{Step::kPackage, Fault::kDrop}, std::nullopt},
        {{Step::kPackage, Fault::kCutFrame}, std::nullopt},    {{Step::kPackage, Fault::kCutCommand, 2}, "ab"},
        {{Step::kPackage, Fault::kDelay, 5}, "abcdef"},        {{Step::kNotice, Fault::kDrop}, "abcdef"},
    };
    // The cases share one server, so a package fault must be used up by its own request or it
    // would spoil the next case. The last fault is for another step and must leave the package
    // whole.
    for (const auto& [fault, page] : cases) {
        servers.AddFault(fault);
        EXPECT_EQ(Get("packages/1.zip"), page) << fault.kind;
    }
}

}  // namespace
