#pragma once

#include <cstdint>

#include "client/ui/framework/base_layer.h"

class CGameNpc;

// Celebrates that a hero has advanced to another colour level, or gained a star: the values before and after.
// It reads the hero when it is created, and keeps nothing of it. Null when the script or a layout fails.
//
//     Hud()->Add(CGameLvUpLayer::OfEvolution(hero, 3, 4), CGameLvUpLayer::kZ);
class CGameLvUpLayer : public CGameBaseLayer {
public:
    static constexpr int kZ = 899;

    static engine::Ref<CGameLvUpLayer> OfAdvance(CGameNpc& hero, int oldColor, int newColor, uint32_t newSkillId);
    static engine::Ref<CGameLvUpLayer> OfEvolution(const CGameNpc& hero, int oldStars, int newStars);

    CGameLvUpLayer() : CGameBaseLayer(150) {}
    bool init() override;
    void onEnter() override;
    void onExit() override;

private:
    bool CreateAdvanced(CGameNpc& hero, int oldColor, int newColor, uint32_t newSkillId);
    bool ShowSkill(CGameNpc& hero, uint32_t skillId);
    bool CreateEvolution(const CGameNpc& hero, int oldStars, int newStars);
};
