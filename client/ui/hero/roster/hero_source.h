#pragma once

#include <cstdint>

#include "client/ui/framework/base_layer.h"
#include "common/model/creature/owned_npc.h"

class CGameSource;

// Tells where the soul stones are found of a hero whom the player has not yet, and shows what he can become.
class CGameHeroSource : public CGameBaseLayer {
public:
    bool init() override;
    bool setHero(uint32_t npcId);  // false for a hero that can't be summoned: then close it
    std::function<bool(CGameBaseLayer&)> Bookmark() const override;
    void OnPlayerChanged() override;

private:
    void openNpcPro();

    uint32_t m_npcId = 0;
    COwnedNpc m_preview;  // the hero at his best
    CGameSource* m_panel = nullptr;
};

void ShowHeroSource(uint32_t npcId);
