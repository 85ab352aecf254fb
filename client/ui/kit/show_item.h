#pragma once

#include <string>
#include <vector>

#include "client/ui/framework/base_layer.h"
#include "common/model/reward.h"

class CGridList;

// The popup that lists what the player has received, or would receive, in two columns. Equal rewards become one row.
//
//     if (auto* list = OpenWindow<CGameShowItem>(kFuncShowItem)) {
//         list->setTitle(LanStringFind("UI_VIP_PACKS_INFO"));
//         list->setShowHero(newHeroes);  // only for rewards that the player has just received; see below
//         list->ShowItem(rewards);
//     }
class CGameShowItem : public CGameBaseLayer {
public:
    bool init() override;

    void setTitle(const std::string& title);
    // Presents the heroes on the whole screen, one after the other. These reward codes were new to the player; every
    // other hero, and the second of a new one, has become soul stones. Before ShowItem.
    void setShowHero(std::vector<int32_t> newHeroes);
    void ShowItem(const std::vector<SReward>& rewards);

private:
    void FillCell(CWidgets& cell, int index) const;

    CGridList* m_list = nullptr;
    std::vector<SReward> m_rewards;
    std::vector<int32_t> m_newHeroes;
    bool m_presentsHeroes = false;
};
