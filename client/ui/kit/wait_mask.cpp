/*
 * Darkens its parent and keeps touches from it, while one timer turns the sign and another may end
 * the wait.
 */
#include "client/ui/kit/wait_mask.h"

#include <cmath>

#include "engine/pictures/sprite.h"

using namespace engine;

CGameTaskTongXun::CGameTaskTongXun(ELife life)
    : ColorLayer({0, 0, 0, 125}), m_sign(Put<Sprite>(At(Middle()), "loading.png")) {
    constexpr float kLifetime = 10.1f;
    constexpr float kTick = 0.04f;
    // A hidden mask lets touches through.
    SwallowTouches().began = [this](Touch&) { return IsVisible(); };
    Every(kTick, &CGameTaskTongXun::UpdateTongXun);
    if (life == kTenSeconds) After(kLifetime, [this] { Remove(); });
}

void CGameTaskTongXun::UpdateTongXun(float) {
    constexpr float kDegreesPerTick = 20;
    // At 20 degrees every 0.04 seconds, a full turn takes 18 ticks, or 0.72 seconds.
    m_sign.SetRotation(std::fmod(m_sign.Rotation() + kDegreesPerTick, 360.f));
}
