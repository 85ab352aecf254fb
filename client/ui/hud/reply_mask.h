#pragma once

#include "engine/tree/layer.h"

// Dims the hub and takes its touches while a request awaits its reply. It only follows the link's list of those, which
// also knows when to give up.
class CGameTongXun : public engine::ColorLayer {
public:
    CGameTongXun();

    void update(float seconds) override;

private:
    engine::Node& m_sign;
};
