/*
 * Runs a countdown as a child of the node that it belongs to, so it is updated and removed
 * together with that node. The remaining time is worked out anew from the server's time in each
 * update, not summed up from frames. Countdown replaces an earlier one by its tag and reports at
 * once, and update then reports changes until it removes itself at 0.
 */
#include "client/ui/framework/countdown.h"

#include <algorithm>

#include "common/data/language.h"
#include "common/world/game_host.h"
#include "engine/widgets/text.h"

using namespace engine;

namespace {

// Must differ from the tags of the node's other children, because StopCountdown removes by this
// tag.
constexpr int kCountdownTag = 1012;

class CCountdown : public Node {
public:
    CCountdown(uint32_t endTime, std::function<void(uint32_t)> show, std::function<void()> onEnd)
        : m_endTime(endTime), m_show(std::move(show)), m_onEnd(std::move(onEnd)) {
        StartUpdates();
    }

    void ShowLeft() { m_show(m_shown = Left()); }

    void update(float) override {
        if (GetServerTime() == 0) return;  // the client has ended under a scene that is about to go
        if (Left() != m_shown) ShowLeft();
        // The callback in ShowLeft may have stopped or replaced this countdown. It then has no
        // parent and must not report an end.
        if (m_shown > 0 || !Parent()) return;
        // Removal comes before m_onEnd, so that the callback can start a new countdown on the same
        // node without losing it here.
        Remove();
        if (m_onEnd) m_onEnd();
    }

private:
    // The subtraction is unsigned, so the time is capped at the end: for an end of 100 at time 103
    // this gives 100 - 100 = 0 instead of a huge number.
    uint32_t Left() const { return m_endTime - std::min(m_endTime, GetServerTime()); }

    const uint32_t m_endTime;
    const std::function<void(uint32_t)> m_show;
    const std::function<void()> m_onEnd;
    uint32_t m_shown = 0;
};

}  // namespace

std::string FormatDuration(const char* format, int64_t seconds) {
    seconds = std::max<int64_t>(seconds, 0);
    // For example, 3725 seconds become 1, 2 and 5.
    return FormatText(format, seconds / 3600, seconds / 60 % 60, seconds % 60);
}

void Countdown(Node& node, uint32_t endTime, std::function<void(uint32_t)> show, std::function<void()> onEnd) {
    StopCountdown(node);
    const Ref<CCountdown> countdown = create<CCountdown>(endTime, std::move(show), std::move(onEnd));
    node.Add(countdown, 0, kCountdownTag)->ShowLeft();
}

void Countdown(Text& text, uint32_t endTime, std::string format, std::function<void()> onEnd) {
    const auto show = [&text, format = std::move(format)](uint32_t left) {
        text.SetText(FormatDuration(format.c_str(), left));
    };
    Countdown(static_cast<Node&>(text), endTime, show, std::move(onEnd));
}

void StopCountdown(Node& node) {
    node.RemoveChild(kCountdownTag);
}
