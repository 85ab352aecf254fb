#pragma once

#include <cstdint>
#include <vector>

#include "client/ui/framework/base_layer.h"
#include "common/model/item/item_tables.h"

class CGridList;
class CItemInstance;

// The common part of the bag and the window of shards: a grid of the player's items, the new ones first, and beside
// it a panel about the chosen item, with two buttons for it.
//
// Each update of the bag replaces its items, so an entry stores an id and a grid. A hidden page shows what has
// changed when it is shown again.
class CItemPage : public CGameBaseLayer {
public:
    void onEnter() override;
    void OpenUI() override;  // shows it, too
    void HideUI() { SetVisible(false); }

    // After an answer the panel of an item that doesn't stack closes, because exactly that piece was used or sold.
    void OverLoaded(bool afterAnswer);
    void OverLoadSoon();  // in the next frame, since a bag changes item by item

    void Select(uint32_t itemId, int grid = -1);
    std::function<bool(CGameBaseLayer&)> Bookmark() const override;

protected:
    enum PanelTag { kPrice = 8, kSell = 12, kSellCaption = 13, kUse = 14, kUseCaption = 15 };
    enum PageTag { kOtherPage = 14 };

    bool LoadPage(const char* layout, EITEM_BAG_TYPE page);
    void ShowPage(EITEM_BAG_TYPE page);
    CItemInstance* Chosen(int* grid = nullptr) const;  // null when the player has none any more
    CWidgets& Panel() { return m_panel; }

    static bool HasNewItems(EITEM_BAG_TYPE page);

private:
    struct SEntry {
        uint32_t itemId;
        int grid;
        int count;
        bool isNew;
    };

    virtual void ShowActions(const CItemInstance& chosen) = 0;  // on the panel's buttons
    virtual void ShowLook() = 0;                                // marks the tabs with new items

    void FillCell(CWidgets& cell, int index) const;
    void ListItems();
    void updateItemInfo(bool afterAnswer);
    void RefreshNow(float seconds);

    CGridList* m_grid = nullptr;
    CWidgets m_panel;
    std::vector<SEntry> m_entries;
    EITEM_BAG_TYPE m_page = kBagGeneral;
    uint32_t m_chosenId = 0;
    int m_chosenGrid = -1;
};
