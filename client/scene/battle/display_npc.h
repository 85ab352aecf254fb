#pragma once

#include <cstdint>
#include <string>

#include "engine/figures/skeleton.h"

class CGameNpc;
class CMapScene;

// The figure of one fighter: it follows its creature, plays its actions, and carries effects, colours and a bar of hit
// points. The battle scene makes it when the creature enters the map, and removes it when that leaves.
//
// It keeps the creature's id, and does nothing for one that is gone.
class CDisplayNpc : public engine::Skeleton {
public:
    CDisplayNpc(const std::string& skeletonFile, const std::string& atlasFile);

    CGameNpc* GetNpc() const;  // null when the creature is gone
    uint32_t GetNpcId() const { return m_creatureId; }
    bool IsDead() const { return m_dead; }  // its death has been shown, some time after the model's

    bool PlayPose(const std::string& name, bool loops, float speed);
    void StopFigure();    // for a pause: the pose stands still
    void ResumeFigure();  // unless an effect has frozen it
    void SetHpBar(float percent, bool keepHidden);
    void HideHpBar();
    bool CheckClick(engine::Vec2 point) const;

private:
    friend class CMapScene;

    uint32_t m_creatureId = 0;
    bool m_dead = false;
};
