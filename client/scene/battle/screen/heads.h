#pragma once

#include <functional>
#include <vector>

#include "engine/pictures/nine_slice.h"

class CBattleHead;
class CGameNpc;

// The portraits of the player's heroes at the bottom of a battle, with the foremost hero on the right. A portrait glows
// when its hero can cast an ultimate, and casts it when tapped.
class CHeadBar : public engine::NineSlice {
public:
    explicit CHeadBar(std::function<bool()> takesTaps);

    void CreateHero();  // of everybody who is on the map now
    void CreateHero(const std::vector<CGameNpc*>& heroes);
    void UpDataHeroHead();

private:
    void ShowGuideTheWay();

    const std::function<bool()> m_takesTaps;
    std::vector<CBattleHead*> m_heads;
    const CBattleHead* m_guidedTo = nullptr;  // one of them
};
