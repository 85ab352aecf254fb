/*
 * Adds up the elapsed time in Tick and, once per interval, hands the link's round-trip time to
 * Show, which writes it into two labels. The labels belong to the running scene and are found
 * again by their tags, so a new scene gets its own pair and no pointer is kept here. Tick does
 * nothing unless Configure has found the readout switched on.
 */
#include "client/stages/game/latency_readout.h"

#include "client/core/game_client.h"
#include "engine/host/screen.h"
#include "engine/text/label.h"
#include "engine/tree/scene.h"

using namespace engine;

namespace {

constexpr uint32_t kIntervalMs = 15000;  // as often as the connection measures
constexpr int kGoodMs = 100;
constexpr int kFairMs = 200;
constexpr Color kGood{30, 200, 30};
constexpr Color kFair{255, 255, 0};
constexpr Color kPoor{255, 0, 0};

Label& FindOrPut(Node& scene, int tag, float fromRight, float fontSize, float width) {
    if (Label* label = scene.Child<Label>(tag)) return *label;
    const Placement corner = At(ScreenSize().width - fromRight, 0).Anchor({1, 0}).Z(3).Tag(tag);
    return scene.Put<Label>(corner, "", TextStyle(fontSize).Wrapped(width, 50));
}

}  // namespace

void CLatencyReadout::Configure(const qo_lib::QoIni& userConfig) {
    userConfig.GetEntry("rtt", "open", &m_open);
    userConfig.GetEntry("rtt", "delay", &m_caption);
}

void CLatencyReadout::Tick(uint32_t elapsedMs) {
    if (!m_open) return;
    m_sinceShownMs += elapsedMs;
    if (m_sinceShownMs < kIntervalMs) return;
    // Subtracting keeps the remainder: at 15016 ms, 16 ms already count towards the next interval.
    m_sinceShownMs -= kIntervalMs;
    Show(App()->Link().GetNetInfo().roundTripMs);
}

void CLatencyReadout::Show(int roundTripMs) const {
    Scene* scene = RunningScene();
    if (!scene) return;
    Label& value = FindOrPut(*scene, kValueTag, 0, 24, 80);
    Label& caption = FindOrPut(*scene, kCaptionTag, 80, 22, 100);
    value.SetText(roundTripMs < 0 ? "" : std::to_string(roundTripMs) + "ms");
    caption.SetText(m_caption);

    // Both limits are inclusive: 100 is still green, 101 to 200 are yellow, 201 is red.
    const Color color = roundTripMs <= kGoodMs ? kGood : roundTripMs <= kFairMs ? kFair : kPoor;
    value.SetColor(color);
    caption.SetColor(color);
}
