/*
 * Runs each web request as a node that polls its transfer once per update, until it ends or the
 * time limit passes. The node then removes itself and hands the result to FetchText or FetchSize,
 * which turn a failure into an empty optional. A counter of the requests on the running scene
 * answers IsFetching.
 */
#include "client/core/web_request.h"

#include "client/core/deadline.h"
#include "engine/services/files.h"
#include "engine/services/system_log.h"
#include "qo_lib/http.h"
#include "qo_lib/ini.h"

using qo_lib::QoHttpTransfer;

namespace {

int g_requestCount = 0;

class CWebRequest : public engine::Node {
public:
    using OnEnd = std::function<void(QoHttpTransfer* succeeded)>;

    CWebRequest(const std::string& url, QoHttpTransfer::Method method, OnEnd onEnd)
        : m_url(url), m_transfer(url, method), m_onEnd(std::move(onEnd)) {
        m_limit.Start(qo_lib::kHttpTimeoutSeconds);
        StartUpdates();
    }

    void onEnter() override { ++g_requestCount; }
    // Also reached when the owner leaves the scene early, so an abandoned request doesn't keep
    // IsFetching true.
    void onExit() override { --g_requestCount; }

    void update(float) override {
        const std::optional<int> result = m_transfer.Poll();
        qo_lib::QoTime::Milliseconds();  // before the client runs, nobody else updates the clock
        if (!result && !m_limit.IsOver()) return;
        // An empty result, which here means the time limit has passed, also differs from 0 and so
        // is logged and reported as a failure.
        if (result != 0) engine::SystemLog("%s: %s", m_url.c_str(), m_transfer.GetFailure().c_str());
        Remove();
        m_onEnd(result == 0 ? &m_transfer : nullptr);
    }

private:
    const std::string m_url;
    QoHttpTransfer m_transfer;
    const OnEnd m_onEnd;
    CDeadline m_limit;
};

}  // namespace

void TrustCertificatesOf(const qo_lib::QoIni& user) {
    const std::string& name = user["updata"]["certificates"].value;
    const std::string path = engine::FullPath(name);
    // If no full path is found, the name is used as configured.
    qo_lib::TrustCertificatesIn(path.empty() ? name : path);  // a missing file is named in the log of the first request
}

void FetchText(engine::Node& owner, const std::string& url, std::function<void(std::optional<std::string>)> onAnswer) {
    owner.Add(engine::create<CWebRequest>(url, QoHttpTransfer::kGet, [onAnswer](QoHttpTransfer* transfer) {
        // An empty body is still an answer; only a failed request gives nullopt.
        onAnswer(transfer ? std::optional(transfer->GetBody()) : std::nullopt);
    }));
}

void FetchSize(engine::Node& owner, const std::string& url, std::function<void(std::optional<uint64_t>)> onAnswer) {
    owner.Add(engine::create<CWebRequest>(url, QoHttpTransfer::kHead, [onAnswer](QoHttpTransfer* transfer) {
        onAnswer(transfer ? std::optional(transfer->GetAnnouncedSize()) : std::nullopt);
    }));
}

bool IsFetching() {
    return g_requestCount > 0;
}
