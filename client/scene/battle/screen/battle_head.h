#pragma once

#include <cstdint>

#include "engine/tree/node.h"

class CGameNpc;
class CHeadGauge;
class CHeroHead;

namespace engine {
class Armature;
class Label;
}  // namespace engine

// One fighter's portrait with its name and bars. It glows while the fighter can cast an ultimate. It stores the
// fighter's id, so the fighter may enter the map later, and leave it.
class CBattleHead : public engine::Node {
public:
    explicit CBattleHead(const CGameNpc& hero);
    bool init() override { return m_head != nullptr; }

    CGameNpc* FindHero() const;
    void UpDataHp();
    bool AwaitsTap() const;  // it glows, and its hero casts nothing without the player

private:
    void ShowFallen();
    void ShowFury(float percent);
    void Shine(bool on);
    void MoveHead();

    const uint32_t m_heroId;
    CHeroHead* m_head = nullptr;
    CHeadGauge* m_hp = nullptr;
    CHeadGauge* m_fury = nullptr;
    engine::Label* m_furyText = nullptr;
    engine::Armature* m_flames = nullptr;
    bool m_shakes = false;
};
