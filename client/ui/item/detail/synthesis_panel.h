#pragma once

#include <cstdint>
#include <functional>
#include <map>

#include "client/ui/framework/widgets.h"
#include "engine/pictures/sheets.h"

struct SItemSynthesis;

// The recipe of an item: its materials and its price, and a button that makes one piece. Of a recipe with more than
// four materials it shows the first four.
class CGameEquipSyn : public engine::Node, private CWidgets {
public:
    // The function is called for a material that is tapped. Null for an item without a recipe.
    static engine::Ref<CGameEquipSyn> Create(uint32_t itemId, std::function<void(uint32_t materialId)> onMaterial);

    CGameEquipSyn();

    void UpDateUI();            // the player's materials have changed
    void runSynthesisAction();  // the materials fly into the piece

private:
    bool Build(uint32_t itemId, const std::function<void(uint32_t)>& onMaterial);
    bool AddMaterial(int index, const std::function<void(uint32_t)>& onMaterial);
    void TouchEvent_OneKey();

    const engine::SheetHold m_sheet;
    const SItemSynthesis* m_recipe = nullptr;
};
