#pragma once

#include "engine/tree/layer.h"

// Dims the hub and takes its touches while a request waits for its reply. It only follows the connection's list of
// requests, which also decides when to give up.
class CGameTongXun : public engine::ColorLayer {
public:
    CGameTongXun();

    void update(float seconds) override;

private:
    engine::Node& m_sign;
};
