/*
 * Lets the player drag from a hero to a place and sends the hero there on release. Begin stores
 * the hero's id, touches then just move m_point, and Follow redraws the line at each tick because
 * the hero moves as well. End always hides the marks and frees the id, but gives the order only
 * after a normal release while orders are taken.
 */
#include "client/scene/battle/screen/drag.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "client/scene/battle/screen/current_fight.h"
#include "common/battle/ai/ai_object.h"
#include "engine/host/screen.h"
#include "engine/pictures/sprite.h"

using namespace engine;

namespace {

constexpr float kMargin = 20;  // from the screen's edges
constexpr float kDegrees = 57.29578f;

}  // namespace

CHeroDrag::CHeroDrag(std::function<bool()> takesTouches)
    : m_takesTouches(std::move(takesTouches)),
      m_line(create<Sprite>("line00.png")),
      m_circle(create<Sprite>("yuan00.png")) {
    // The line is scaled and turned around its left end, which lies on the hero.
    m_line->SetAnchor(kLeft);
    TouchListener& listener = SwallowTouches();
    listener.began = [this](Touch& touch) { return Begin(touch.point); };
    listener.moved = [this](Touch& touch) { m_point = touch.point; };
    listener.ended = [this](Touch& touch) {
        m_point = touch.point;
        End(true);
    };
    listener.cancelled = [this](Touch&) { End(false); };
}

// They are among the fighters, so that the nearer fighters cover them.
void CHeroDrag::onEnter() {
    Layer::onEnter();
    if (!FightScene()) return;
    for (const Ref<Node>& mark : {m_line, m_circle}) {
        mark->SetVisible(false);
        FightScene()->CreatureLayer().Add(mark);
    }
}

bool CHeroDrag::Begin(Vec2 point) {
    // A second finger can't start another drag while m_heroId is set.
    const CDisplayNpc* figure =
        FightScene() && !m_heroId && m_takesTouches() ? FightScene()->FindCreature(point) : nullptr;
    const CGameNpc* hero = figure ? figure->GetNpc() : nullptr;
    if (!hero || hero->charmCount > 0 || !hero->GetAI() || !hero->GetAI()->IsValid()) return false;
    m_heroId = hero->GetObjId();
    m_point = point;
    return true;
}

void CHeroDrag::Follow() {
    if (!m_heroId) return;
    const CDisplayNpc* figure = FightScene() ? FightScene()->FindCreature(m_heroId) : nullptr;
    if (!figure || figure->IsDead() || !m_takesTouches()) return End(false);

    const Vec2 way = m_point - figure->Position();
    const float length = std::hypot(way.x, way.y);
    m_line->SetPosition(figure->Position());
    // The sign is reversed for the node's rotation: a way straight up gives 90 degrees from atan2,
    // and -90 here.
    m_line->SetRotation(-std::atan2(way.y, way.x) * kDegrees);
    // A way of 200 with a picture 50 wide gives a scale of 4. The minimum of 1 prevents a division
    // by zero.
    m_line->SetScale({length / std::max(m_line->Width(), 1.0f), 1});
    m_circle->SetPosition(m_point);
    for (const Ref<Node>& mark : {m_line, m_circle}) {
        // The hero's depth can change while it walks, and the marks follow it.
        if (mark->Z() != figure->Z()) mark->SetZ(figure->Z());
        mark->SetVisible(true);
    }
}

void CHeroDrag::End(bool walks) {
    m_line->SetVisible(false);
    m_circle->SetVisible(false);
    const CGameNpc* hero = FindNpc(std::exchange(m_heroId, 0));
    if (!walks || !hero || !hero->GetMap() || !hero->GetAI() || !m_takesTouches()) return;
    const CDisplayNpc* figure = FightScene()->FindCreature(hero->GetObjId());
    const float x = m_point.x - (figure ? figure->RowLean() : 0);
    // Just x is passed on, the height of the touch doesn't count. A touch at x = 5 without lean
    // becomes 20.
    hero->GetAI()->SetUserMovePos(std::clamp(x, kMargin, ScreenSize().width - kMargin));
}
