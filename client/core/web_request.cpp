#include "client/core/web_request.h"

#include "client/core/deadline.h"
#include "qo_lib/http.h"

using qo_lib::QoHttpTransfer;

namespace {

int g_requestCount = 0;

class CWebRequest : public engine::Node {
public:
    using OnEnd = std::function<void(QoHttpTransfer* succeeded)>;

    CWebRequest(const std::string& url, QoHttpTransfer::Method method, OnEnd onEnd)
        : m_transfer(url, method), m_onEnd(std::move(onEnd)) {
        m_limit.Start(qo_lib::kHttpTimeoutSeconds);
        StartUpdates();
    }

    void onEnter() override { ++g_requestCount; }
    void onExit() override { --g_requestCount; }

    void update(float) override {
        const std::optional<int> result = m_transfer.Poll();
        qo_lib::QoTime::Milliseconds();  // before the client runs, nobody else updates the clock
        if (!result && !m_limit.IsOver()) return;
        Remove();
        m_onEnd(result == 0 ? &m_transfer : nullptr);
    }

private:
    QoHttpTransfer m_transfer;
    const OnEnd m_onEnd;
    CDeadline m_limit;
};

}  // namespace

void FetchText(engine::Node& owner, const std::string& url, std::function<void(std::optional<std::string>)> onAnswer) {
    owner.Add(engine::create<CWebRequest>(url, QoHttpTransfer::kGet, [onAnswer](QoHttpTransfer* transfer) {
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
