#pragma once

#include <functional>
#include <vector>

#include "client/ui/framework/base_layer.h"
#include "client/ui/modes/mining/pages.h"
#include "common/systems/mining/plunder.h"

// The mining hall: a strip with a page for each of the player's mines, for the raid, and for new mines. The strip shows
// one page at a time, and the line below it describes the page. The pages are created again whenever the server has
// sent the mines.
class CGamMiningBackUI : public CGameBaseLayer {
public:
    bool init() override;
    void OpenUI() override;

    void SetMiningPos();   // describes the visible page
    void OpenOnPlunder();  // the next time that the pages are made
    void Send_SearchMining();
    void CollectPlunder();  // once
    // the player has received it: it rises, and the page is finished
    void ReloadReward(const CSelfPlunderInfo::Reward& reward);

private:
    void UnlessRewardWaits(const std::function<void()>& action);
    void Turn(int pages);
    void ShowPage(bool glides);
    void SetShowPlunder(const MiningPosInfo& page);

    engine::Node* m_strip = nullptr;
    std::vector<MiningPosInfo> m_pages;
    int m_page = 0;
    bool m_opensOnPlunder = false;
    bool m_rewardWaits = false;
};
