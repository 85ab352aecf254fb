/*
 * Drives a headless engine the way a player would: it looks for texts on the screen, waits for
 * conditions and touches nodes. The library's clock is replaced by a counter that moves only in
 * Pass and Hesitate, while Await runs frames against the real clock and leaves the counter alone.
 * Taps and drags first let a short span of counted time go by, so that two of them in a row stay
 * separate. The constructor installs the counter and the destructor takes it away again.
 */
#include "desktop/tourist.h"

#include <atomic>
#include <chrono>
#include <thread>

#include "client/ui/framework/shown_texts.h"
#include "common/data/language.h"
#include "engine/host/screen.h"
#include "qo_lib/time.h"

namespace desktop {
namespace {

constexpr std::chrono::seconds kPatience{60};
constexpr uint32_t kFrameMs = 25;
constexpr uint32_t kNoDoubleTapMs = 325;

// Lives outside the class and is never set back, so a second Tourist continues from the time where
// the first one stopped.
std::atomic<uint64_t> g_passedMs{0};

const engine::Node* FindText(const std::string& keyOrText) {
    return FindShownText(*engine::RunningScene(), LanStringFind(keyOrText.c_str()));
}

}  // namespace

Tourist::Tourist(engine::Headless& host) : m_host(host) {
    qo_lib::QoTime::SetSource([] { return g_passedMs.load(); });
}

Tourist::~Tourist() {
    qo_lib::QoTime::SetSource(nullptr);
}

void Tourist::Pass(uint32_t milliseconds) {
    // Time passes in whole frames and is rounded up: Pass(60) runs three frames and moves the
    // clock by 75 ms, Pass(0) does nothing.
    for (uint32_t passed = 0; passed < milliseconds; passed += kFrameMs) {
        g_passedMs += kFrameMs;
        qo_lib::QoTime::Milliseconds();
        m_host.Frames();
    }
}

bool Tourist::Await(const std::function<bool()>& condition) {
    // The condition is tested before the first frame, so one that already holds costs neither a
    // frame nor a sleep.
    for (const auto limit = std::chrono::steady_clock::now() + kPatience; !condition(); m_host.Frames()) {
        if (std::chrono::steady_clock::now() > limit) return false;
        std::this_thread::sleep_for(std::chrono::microseconds(200));
    }
    return true;
}

void Tourist::Hesitate() {
    // The gap is added in one jump, and the single frame of Pass then lets the engine see it, 350
    // ms in total.
    g_passedMs += kNoDoubleTapMs;
    Pass(kFrameMs);
}

bool Tourist::Tap(const engine::Node* node) {
    if (!node) return false;
    // Hesitate runs a frame, in which the scene may drop the node; the reference keeps it alive
    // until its position has been read.
    const engine::Ref<const engine::Node> alive(node);
    Hesitate();
    m_host.Tap(node->ToWorld(node->Middle()));
    return true;
}

bool Tourist::TapText(const std::string& keyOrText) {
    // The text is looked up again after the wait, because Await tells only that it is there and
    // not where. No frame runs between the two look-ups.
    return Await([&] { return Shows(keyOrText); }) && Tap(FindText(keyOrText));
}

bool Tourist::Enter(const std::string& text) {
    if (!m_host.ShownKeyboard()) return false;
    m_host.Type(text);
    m_host.Strike(engine::Key::kEnter);
    return true;
}

bool Tourist::Drag(float right) {
    Hesitate();
    m_host.Drag(engine::ScreenMiddle(), engine::ScreenMiddle() + engine::Vec2{right, 0});
    return true;
}

bool Tourist::Shows(const std::string& keyOrText) {
    return FindText(keyOrText) != nullptr;
}

}  // namespace desktop
