#include "client/ui/hud/reply_mask.h"

#include <cmath>

#include "client/core/game_client.h"
#include "engine/pictures/sprite.h"

using namespace engine;

namespace {

bool IsWaiting() {
    return App() && !App()->Link().AwaitedReplies().IsEmpty();
}

}  // namespace

CGameTongXun::CGameTongXun() : ColorLayer({0, 0, 0, 125}), m_sign(Put<Sprite>(At(Middle()), "loading.png")) {
    SetVisible(false);
    // By the list and not by the look: a second touch may come in the very frame of the request.
    SwallowTouches().began = [](Touch&) { return IsWaiting(); };
    StartUpdates();
}

void CGameTongXun::update(float) {
    constexpr float kDegreesPerFrame = 20;
    SetVisible(IsWaiting());
    if (IsVisible()) m_sign.SetRotation(std::fmod(m_sign.Rotation() + kDegreesPerFrame, 360.f));
}
