#pragma once

#include "client/ui/hero/detail/hero_page.h"

// A hero's story, growth and attributes: the values from level, stars and colour, and behind them the additional ones.
class CGamePropertyLayer : public CHeroPage {
public:
    bool init() override;
    bool RefreshInfo(CGameNpc& hero) override;

private:
    bool addGrowth();
    void RefreshGrowth(const CGameNpc& hero);
    void addDetailed(const CGameNpc& hero);

    int m_rowCount = 0;  // of attributes
};
