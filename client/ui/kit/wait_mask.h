#pragma once

#include "engine/tree/layer.h"

// Covers its parent, with a turning sign, while a window waits for an answer that comes as an event.
//
//     Hud()->SetWaitingNode(engine::create<CGameTaskTongXun>(CGameTaskTongXun::kUntilRemoved));
//     ...
//     Hud()->CloseWaitingNode();  // in the reaction to that event
//
// On a window of its own it removes itself after ten seconds, since an answer may never come.
class CGameTaskTongXun : public engine::ColorLayer {
public:
    enum ELife { kTenSeconds, kUntilRemoved };

    explicit CGameTaskTongXun(ELife life = kTenSeconds);

private:
    void UpdateTongXun(float seconds);

    engine::Node& m_sign;
};
