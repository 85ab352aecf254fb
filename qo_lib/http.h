#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace qo_lib {

constexpr long kHttpTimeoutSeconds = 30;

// Fetches texts and files over HTTP and HTTPS: one request at a time, blocking for up to 30 seconds.
//
// A request answers libcurl's result code, where 0 is success and an error page of the server is none. The
// body of the answer is appended to "response", which keeps its old content alone when the request fails.
// A secure server must prove its name: to the certificates in the trust file, else to the system's.
class QoHttpClient {
public:
    using Headers = std::vector<std::string>;  // whole lines: "Name: value"

    // Once a process, before the first request and after the last.
    bool Init();
    void Exit();

    void SetDebug(bool on) { m_debug = on; }  // logs everything sent and received

    int Get(const std::string& url, std::string& response, const Headers* headers = nullptr,
            const std::string& cookie = {}) const;
    int Post(const std::string& url, const std::string& body, std::string& response, const Headers* headers = nullptr,
             const std::string& cookie = {}) const;
    int Gets(const std::string& url, std::string& response, const Headers* headers = nullptr,
             const char* trustFile = nullptr, const std::string& cookie = {}) const;
    int Posts(const std::string& url, const std::string& body, std::string& response, const Headers* headers = nullptr,
              const char* trustFile = nullptr, const std::string& cookie = {}) const;

private:
    int Perform(const std::string& url, const std::string* body, std::string& response, const Headers* headers,
                const char* trustFile, const std::string& cookie) const;

    bool m_debug = false;
};

// One request under the same rules that never blocks: it proceeds in Poll, and its owner decides how long to wait.
// Its end breaks it off at once. A redirection counts as an error page.
class QoHttpTransfer {
public:
    enum Method { kGet, kHead };

    QoHttpTransfer(const std::string& url, Method method);
    ~QoHttpTransfer();

    // For a download, before the first Poll: the body goes to the sink, whose false breaks the transfer off. So do 30
    // seconds without a connection, and then so many in which nothing comes.
    void StreamTo(long silentSeconds, std::function<bool(std::string_view)> sink);

    std::optional<int> Poll();    // the result code, once there is one
    void Wait(int milliseconds);  // at most, until Poll has something to do

    const std::string& GetBody() const;
    uint64_t GetAnnouncedSize() const;  // 0 when the server has not told it

private:
    struct State;
    const std::unique_ptr<State> m_state;
};

}  // namespace qo_lib
