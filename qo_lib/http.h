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

// Later requests usually trust the certificates in this file, and no others. An empty name stands for the system's, of
// which libcurl finds none on Android.
void TrustCertificatesIn(const std::string& file);

// Fetches texts and files over HTTP and HTTPS: one request at a time, blocking for up to 30 seconds.
//
// A request returns libcurl's result code. 0 means success, and an error page of the server counts as a failure. The
// body of the answer is appended to "response", which keeps only its old content when the request fails.
// A secure server must prove its identity to the certificates in the trust file, or else to the usual ones.
class QoHttpClient {
public:
    using Headers = std::vector<std::string>;  // whole lines: "Name: value"

    // Call them once per process, before the first request and after the last one.
    bool Init();
    void Exit();

    void SetDebug(bool on) { m_debug = on; }  // logs everything that is sent and received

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

// One request under the same rules that never blocks. It progresses in Poll, and its owner decides how long to wait.
// Destroying it cancels it at once. A redirection counts as an error page.
class QoHttpTransfer {
public:
    enum Method { kGet, kHead };

    QoHttpTransfer(const std::string& url, Method method);
    ~QoHttpTransfer();

    // For a download, before the first Poll: the body goes to the sink, which returns false to cancel the transfer. The
    // transfer also ends after 30 seconds without a connection, or after "silentSeconds" in which nothing arrives.
    void StreamTo(long silentSeconds, std::function<bool(std::string_view)> sink);

    std::optional<int> Poll();    // the result code, as soon as there is one
    void Wait(int milliseconds);  // until Poll has something to do, but at most this long

    std::string GetFailure() const;  // in words, for the log
    const std::string& GetBody() const;
    uint64_t GetAnnouncedSize() const;  // 0 when the server hasn't told it

private:
    struct State;
    const std::unique_ptr<State> m_state;
};

}  // namespace qo_lib
