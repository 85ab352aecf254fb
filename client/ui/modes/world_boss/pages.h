#pragma once

#include "client/ui/framework/widgets.h"
#include "engine/tree/node.h"

class CGridList;

// The left half of the world boss's window, while the boss can be fought.
class CWorldBossFightPage : public engine::Node, private CWidgets {
public:
    bool init() override;
    void ReloadFight();  // after each answer of the server

private:
    void ShowOwn();
    void ShowPower();
    void ShowRest();
};

// The same while nobody can fight: the last boss, the players who have fought it, and the player's reward.
class CWorldBossWaitPage : public engine::Node, private CWidgets {
public:
    bool init() override;
    void Reload();

private:
    void ReloadGetReward();
    void FillRow(CWidgets& row, int index) const;

    CGridList* m_best = nullptr;
};
