#pragma once

#include <cstdint>

#include "client/ui/framework/base_layer.h"

class CGameNpc;

// The pages that slide out beside a hero's equipment. The guide knows their numbers.
enum ERoleInfoType { kRoleNothing = 0, kRoleAttributes = 1, kRoleSkills = 2, kRoleTalent = 3 };

// The detail of one hero: his equipment, and beside it one of the pages. It is the window of two functions: kFuncHero
// for the player's own heroes, and kFuncOtherHero to look at any other, without a button that changes him.
//
//     ShowHeroDetail(heroIndex);   // from the roster
//     ShowOtherHero(npc);          // reads him at once, and keeps nothing of him but his id
//
// Every page, the equipment's too, is 430 x 580: the smallest screen has room for two, and for the arrows beside them.
class CGameRoleLayer : public CGameBaseLayer {
public:
    virtual bool LoadUI(int heroIndex) = 0;       // builds it; -1 for a hero who is none of the player's
    virtual void RefreshInfo(int heroIndex) = 0;  // shows that hero; -1 refreshes the present one
    virtual void SetRoleInfo(ERoleInfoType page) = 0;
    virtual int ShownHero() const = 0;  // in the roster; -1 without one
};

CGameRoleLayer* ShowHeroDetail(int heroIndex);
CGameRoleLayer* ShowOtherHero(CGameNpc& hero);
