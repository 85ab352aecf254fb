#pragma once

#include <cstdint>
#include <functional>
#include <vector>

#include "client/ui/framework/widgets.h"
#include "engine/pictures/sheets.h"
#include "engine/scrolling/list_view.h"

struct CItemBaseClass;

// Shows where an item comes from, and takes the player there: a list of the campaign's stages that drop it, or
// otherwise of its other sources. For a soul stone it also shows how many the hero needs next. Anchored in its middle.
//
//     Add(CGameSource::Create(soulId, [npcId] { ShowPreview(npcId); }, "UI_LOOK_PRO"), At(Middle()));
//
// When the player goes to a source, the previous windows close, and open again after that one. Each returns to the
// state in its Bookmark (framework/base_layer.h).
class CGameSource : public engine::Node, protected CWidgets {
public:
    // The button below calls back. Null for an unknown item.
    static engine::Ref<CGameSource> Create(uint32_t itemId, std::function<void()> onBack,
                                           const char* backKey = "BUTTON_BACK");

    CGameSource();

    void ShowSouls();  // as many as the player has now

protected:
    virtual void FillList(const CItemBaseClass& item) = 0;
    CWidgets AddRow(int sample);  // a copy at the list's end

private:
    bool Build(const CItemBaseClass& item);

    uint32_t m_itemId = 0;
    const engine::SheetHold m_sheet;
    const engine::SheetHold m_words;  // in the player's language
};

// The same panel as a window of its own, as for a hero's soul stones.
void ShowGetWay(uint32_t itemId);
