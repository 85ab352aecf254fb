#pragma once

#include <functional>

#include "client/ui/framework/widgets.h"

class CGameBaseLayer;

// The introduction of the VIP levels: a page for each, with its privileges and its pack. It borrows its panel, and the
// window on which questions and errors appear.
class CVipPages : CWidgets {
public:
    CVipPages(CGameBaseLayer& window, engine::Node& panel);

    // By the stored level, which is one higher than the displayed one. A level without a page changes nothing.
    void refreshVipIntro(int page);
    void Refresh() { refreshVipIntro(m_page); }

    using CWidgets::HasAllWidgets;

private:
    void ShowPack(int vipLevel);
    void BuyPack();
    void LookIntoPack() const;
    int VipLevel() const { return m_page - 1; }  // as it is displayed

    CGameBaseLayer& m_window;
    int m_page = 0;
};
