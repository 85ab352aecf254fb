/*
 * Draws the plates at the top of a battle and the banner for the end of the time. A plate changes
 * its label just when the text differs, so Show may be called at each tick. The clock adds a light
 * that pulses through the last ten seconds until StopBlinking.
 */
#include "client/scene/battle/screen/counters.h"

#include <utility>

#include "common/data/language.h"
#include "engine/pictures/sprite.h"

using namespace engine;

namespace {

constexpr float kHeight = 46;
constexpr float kIconInset = 5;
constexpr float kClockWidth = 108;
constexpr int kBlinkBelow = 10000;

}  // namespace

CCounter::CCounter(std::string_view icon, float width, std::string text)
    : NineSlice("ui_03.png", {width, kHeight}),
      m_text(Put<Label>(At(Middle()).Z(2), std::move(text), TextStyle(24).Outlined())) {
    const Sprite& picture = Put<Sprite>(At(width - kIconInset, kHeight / 2).Anchor(kRight).Z(1), icon);
    // Centers the number in the room beside the icon: a plate of 108 with an icon of 33 gives (108
    // - 5 - 33) / 2 = 35.
    m_text.SetX((width - kIconInset - picture.Width()) / 2);
}

void CCounter::Show(std::string text) {
    if (text != m_text.GetText()) m_text.SetText(std::move(text));
}

CFightClock::CFightClock()
    : CCounter("decorate_07.png", kClockWidth, ""), m_light(Put<NineSlice>(At(Middle()).Z(3), "ui_30.png", GetSize())) {
    m_light.SetOpacity(0);
}

void CFightClock::ShowTime(int milliseconds) {
    if (milliseconds < 1) return;
    // 75400 ms becomes 1:15.
    Show(FormatText("%d:%02d", milliseconds / 60000, milliseconds / 1000 % 60));
    // The exchange is reached only at ten seconds or less, and lets the endless action start once
    // until StopBlinking clears the flag.
    if (milliseconds > kBlinkBelow || std::exchange(m_blinks, true)) return;
    m_light.Run(act::Forever(act::Sequence({act::FadeIn(0.2f), act::Wait(0.1f), act::FadeOut(0.2f), act::Wait(0.1f)})));
}

void CFightClock::StopBlinking() {
    m_blinks = false;
    m_light.StopActions();
    m_light.SetOpacity(0);
}

void runTimeOutAction(Node& screen) {
    auto& banner = screen.Put<Sprite>(At(screen.Middle()).Z(10101), "font_107.png");
    banner.Run(act::Sequence({act::ScaleBy(0.25f, 1.5f), act::ScaleBy(0.25f, 1 / 1.5f), act::Wait(5), act::Remove()}));
}
