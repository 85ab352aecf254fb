#pragma once

#include "client/ui/hero/detail/hero_page.h"

// A hero's story, his growth and his attributes: what his level, stars and colour make of him, and behind it what he
// has gained beside that.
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
