#pragma once

#include "client/ui/framework/base_layer.h"
#include "client/ui/framework/tabs.h"
#include "client/ui/hero/roster/hero_data.h"

class CGameHeroList;

// The roster: all heroes of the game, by their position in a fight. A tap opens one of the player's own heroes, summons
// one whose soul stones are complete, or shows where to find more of them.
class CGameHeroLayer : public CGameBaseLayer {
public:
    bool init() override;
    void OpenUI() override;
    void OnPlayerChanged() override { OpenUI(); }
    std::function<bool(CGameBaseLayer&)> Bookmark() const override;

    CGameHeroList& List() const { return *m_list; }
    HeroType GetHeroType() const;

private:
    void Touch(const HeroItemInfo& hero);
    void AskToSummon(uint32_t npcId);

    CGameHeroList* m_list = nullptr;
    CTabs m_tabs;
};
