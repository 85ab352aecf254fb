#pragma once

#include <array>
#include <cstdint>
#include <string>

#include "engine/text/label.h"

// Shows when stamina regenerates, while a finger rests on its bar.
class CGameTLInfoLayer : public engine::Node {
public:
    CGameTLInfoLayer();

    void update(float seconds) override;

private:
    enum ELine { kTime, kPurchases, kNextPoint, kAllPoints, kInterval, kLineCount };

    void SetValue(ELine line, std::string text);

    std::array<engine::Label*, kLineCount> m_values{};
    std::array<uint32_t, 3> m_shownFor{};  // the second, the points and the purchases
};

engine::Ref<engine::Node> CreateStaminaTip();  // placed below the bars; null without a player
