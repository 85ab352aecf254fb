#pragma once

#include <string>
#include <vector>

#include "client/ui/framework/base_layer.h"
#include "common/model/reward.h"
#include "common/systems/shop/currencies.h"

// The code of a currency that has none of its own, such as the badges. Only for what is shown: it is never sent.
constexpr int32_t CurrencyCode(ECostType currency) {
    return -currency;
}

// The popup that shows what the player has got: a grid of rewards under a title, closed by a tap.
//
// A system's handler broadcasts CEV_REWARDS, and the popup appears on the HUD in place of one that is still there.
// A window that previews rewards makes one itself:
//
//     if (auto* popup = Add(engine::create<CGameCardTypeReward>(), CGameCardTypeReward::kZ)) {
//         popup->SetInfo(rewards, LanStringFind("STAR_ITEM_GET_TITLE"));
//     }
class CGameCardTypeReward : public CGameBaseLayer {
public:
    static constexpr int kZ = 778899;  // and its tag on the HUD

    CGameCardTypeReward() : CGameBaseLayer(150) {}
    bool init() override;

    void SetInfo(std::vector<SReward> rewards, const std::string& title);

private:
    void addListener() override;
    void ShowReward(CWidgets& cell, int index) const;

    std::vector<SReward> m_rewards;
    bool m_isNew = true;  // its rewards pop up one after the other
};
