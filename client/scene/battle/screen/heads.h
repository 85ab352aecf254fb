#pragma once

#include <functional>
#include <vector>

#include "engine/pictures/nine_slice.h"

class CBattleHead;
class CGameNpc;

// The player's heroes at the bottom of a battle, the foremost at the right. A head shines when its hero can cast his
// big skill, and casts it when tapped.
class CHeadBar : public engine::NineSlice {
public:
    explicit CHeadBar(std::function<bool()> takesTaps);

    void CreateHero();  // of all who are on the map now
    void CreateHero(const std::vector<CGameNpc*>& heroes);
    void UpDataHeroHead();

private:
    void ShowGuideTheWay();

    const std::function<bool()> m_takesTaps;
    std::vector<CBattleHead*> m_heads;
    const CBattleHead* m_guidedTo = nullptr;  // one of them
};
