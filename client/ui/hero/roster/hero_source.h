#pragma once

#include <cstdint>

#include "client/ui/framework/base_layer.h"
#include "common/model/creature/owned_npc.h"

class CGameSource;

// Shows where to find the soul stones of a hero that the player doesn't have yet, and what the hero can become.
class CGameHeroSource : public CGameBaseLayer {
public:
    bool init() override;
    bool setHero(uint32_t npcId);  // false for a hero that can't be summoned: then close it
    std::function<bool(CGameBaseLayer&)> Bookmark() const override;
    void OnPlayerChanged() override;

private:
    void openNpcPro();

    uint32_t m_npcId = 0;
    COwnedNpc m_preview;  // the hero at the highest level, with the best colour and skills
    CGameSource* m_panel = nullptr;
};

void ShowHeroSource(uint32_t npcId);
