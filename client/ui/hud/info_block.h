#pragma once

#include <cstdint>
#include <string>

#include "engine/pictures/sprite.h"
#include "engine/text/label.h"

// The player's portrait, name, level and VIP badge in the top left corner. A tap opens the player's profile.
class CInfoBlock : public engine::Node {
public:
    CInfoBlock();

    void ShowHead(uint32_t headId);
    void ShowName(const std::string& name);
    void ShowLevel(int level);
    void ShowVip(int level);  // no badge below 1

private:
    engine::Sprite* m_head = nullptr;
    engine::Label* m_name = nullptr;
    engine::Label* m_level = nullptr;
    engine::Sprite* m_vipBadge = nullptr;
    engine::Label* m_vipDigits = nullptr;
};
