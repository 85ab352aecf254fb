/*
 * Turns the touch of one finger into walking directions. Begin moves the stick to the finger, Move
 * drags the knob and reports left or right, and End puts the stick back and reports a stop.
 * m_finger is set from Begin to End, and meanwhile Begin refuses other touches.
 */
#include "client/scene/battle/pvp/joystick.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "engine/pictures/sprite.h"

using namespace engine;

namespace {

constexpr Vec2 kHome{128, 120};
constexpr float kKnobScale = 0.8f;
constexpr float kReach = 67;         // of the knob, from the middle
constexpr float kFromMiddle = -100;  // where the stick's part of the screen ends

}  // namespace

CGameOptionLayer::CGameOptionLayer(std::function<void(EMoveType)> onWalk)
    : m_onWalk(std::move(onWalk)),
      m_base(Put<Sprite>(At(kHome), "decorate_21.png")),
      m_knob(Put<Sprite>(At(kHome).Scale(kKnobScale), "decorate_22.png")) {
    TouchListener& listener = ListenToTouches();
    listener.began = [this](Touch& touch) { return Begin(touch); };
    listener.moved = [this](Touch& touch) { Move(touch); };
    listener.ended = listener.cancelled = [this](Touch&) { End(); };
}

bool CGameOptionLayer::Begin(const Touch& touch) {
    // On a screen 960 wide, touches up to x = 380 are taken.
    if (m_finger || touch.point.x > Width() / 2 + kFromMiddle) return false;
    m_finger = touch.finger;
    m_base.SetPosition(touch.point);
    m_knob.SetPosition(touch.point);
    return true;
}

void CGameOptionLayer::Move(const Touch& touch) {
    const Vec2 way = touch.Way();
    const float length = std::hypot(way.x, way.y);
    // Within 67 the knob stays under the finger, and at a distance of 134 the share is 0.5, which
    // holds it at 67. The lower bound of 1 prevents a division by zero when the finger is back at
    // its start.
    const float share = std::min(length, kReach) / std::max(length, 1.0f);
    m_knob.SetPosition(touch.start + way * share);
    // A purely vertical way has no direction, so the last report stays in force.
    if (way.x != 0) m_onWalk(way.x < 0 ? kMoveLeft : kMoveRight);
}

void CGameOptionLayer::End() {
    m_finger.reset();
    m_base.SetPosition(kHome);
    m_knob.SetPosition(kHome);
    m_onWalk(kMoveNone);
}
