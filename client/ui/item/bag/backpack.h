#pragma once

#include "client/ui/framework/tabs.h"
#include "client/ui/item/bag/item_page.h"

// The player's bag. Its items count as new until it closes. The window of shards replaces it, and opens it again.
class CGameBackpack : public CItemPage {
public:
    bool init() override;
    void onExit() override;
    std::function<bool(CGameBaseLayer&)> Bookmark() const override;

private:
    void ShowActions(const CItemInstance& chosen) override;
    void ShowLook() override;

    void UseOrDetail(int count);
    void Sell() const;

    CTabs m_tabs;
};
