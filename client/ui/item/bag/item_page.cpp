/*
 * Shows one page of the player's bag as a grid and the chosen item in a panel. ListItems()
 * rebuilds m_entries from the bag, and cells and taps refer to them by index. The choice is kept
 * as an id and a grid, which Chosen() resolves anew each time. OverLoaded() refreshes everything,
 * the panel before the grid, because updateItemInfo() may correct or clear the choice that
 * FillCell() marks. A derived window calls LoadPage() first and supplies ShowLook() and
 * ShowActions().
 */
#include "client/ui/item/bag/item_page.h"

#include <algorithm>

#include "client/systems/item_client.h"
#include "client/ui/framework/grid_list.h"
#include "client/ui/kit/item_icon.h"
#include "client/ui/kit/item_intro.h"
#include "client/ui/kit/text_tools.h"
#include "common/model/item/bags.h"
#include "common/model/user/user.h"
#include "common/world/game_host.h"
#include "engine/scrolling/scroll_view.h"

using namespace engine;

namespace {

enum GridTag { kGrid = 11, kSample = 20, kChosenMark = 21 };
enum InfoTag { kName = 3, kCount = 4, kIntro = 7, kPriceValue = 11, kDescription = 16, kIcon = 32, kIntroView = 35 };

constexpr size_t kColumns = 4;     // of the layout's grid
constexpr size_t kFewestRows = 4;  // empty ones are shown too

bool IsOn(EITEM_BAG_TYPE page, const CItemBaseClass& item) {
    const EITEM_BAG_TYPE type = item.GetBagType();
    // The general page takes every type up to its own value, so the order of the enum's values
    // matters here. The shards' page joins two types, and other pages match exactly one.
    if (page == kBagGeneral) return type <= kBagGeneral;
    if (page == kBagAllChips) return type == kBagScrollChips || type == kBagEquipmentChips;
    return type == page;
}

}  // namespace

bool CItemPage::LoadPage(const char* layout, EITEM_BAG_TYPE page) {
    LoadPlist({"res/plist/bag.plist"});
    if (!LoadLayout(layout)) return false;
    StandBelowBars();
    SetReturn("button_18.png");
    ReturnBreathingLight();

    m_panel = CWidgets(Root()->Add(LoadGameLayout("res/item.ExportJson"), At(0, 0)));
    m_grid =
        CGridList::InPlaceOf(Get(kGrid), Get(kSample), [this](CWidgets& cell, int index) { FillCell(cell, index); });
    m_grid->onCellTapped = [this](int index) {
        // The grid is padded with empty cells, and a tap on one of them has no entry behind it.
        if (index < static_cast<int>(m_entries.size())) Select(m_entries[index].itemId, m_entries[index].grid);
    };
    // Nothing is listed yet; the first listing comes with onEnter().
    m_page = page;
    return HasAllWidgets() && m_panel.HasAllWidgets();
}

void CItemPage::onEnter() {
    CGameBaseLayer::onEnter();
    OverLoaded(true);
}

void CItemPage::OpenUI() {
    // Must come first, because OverLoaded() does nothing on a hidden page.
    SetVisible(true);
    OverLoaded(false);
}

void CItemPage::OverLoaded(bool afterAnswer) {
    // This refresh covers whatever a scheduled one would have shown.
    StopTimer(&CItemPage::RefreshNow);
    if (!GetUser() || !IsVisible()) return;
    ShowLook();
    updateItemInfo(afterAnswer);
    ListItems();
}

void CItemPage::OverLoadSoon() {
    Once(0, &CItemPage::RefreshNow);
}

void CItemPage::RefreshNow(float) {
    // A mere change of the bag isn't an answer, so the panel of an item that doesn't stack stays
    // open.
    OverLoaded(false);
}

void CItemPage::ShowPage(EITEM_BAG_TYPE page) {
    // Only the grid changes; the chosen item and its panel stay, even if the item isn't on the new
    // page.
    m_page = page;
    ListItems();
    m_grid->JumpToTop();
}

void CItemPage::ListItems() {
    const CGameUser* user = GetUser();
    if (!user || !ItemSystem()) return;
    const std::set<uint32_t>& newItems = ItemSystem()->NewItems();
    m_entries.clear();
    for (int grid = 0; grid < CBag::kGridCount; ++grid) {
        const CItemInstance* item = user->GetBags().GetItemWithGrid(grid);
        if (!item || !item->itemClass || !IsOn(m_page, *item->itemClass)) continue;
        // New is judged by the item's id, so every stack of a new item is marked.
        m_entries.push_back({item->itemId, grid, item->count, newItems.count(item->itemId) > 0});
    }
    // Stable, so that both the new items and the rest keep the order of the bag's grids.
    std::stable_partition(m_entries.begin(), m_entries.end(), [](const SEntry& entry) { return entry.isNew; });

    // Rounds up to full rows: 18 entries need (18 + 3) / 4 = 5 rows, or 20 cells. 3 entries would
    // need one row but get the least of 4, or 16 cells.
    const size_t rows = std::max(kFewestRows, (m_entries.size() + kColumns - 1) / kColumns);
    m_grid->Refill(rows * kColumns);
}

void CItemPage::FillCell(CWidgets& cell, int index) const {
    const SEntry* entry = index < static_cast<int>(m_entries.size()) ? &m_entries[index] : nullptr;
    // Set before the return for empty cells, so that these lose the mark too. Id and grid must
    // both match, as one item can fill several grids.
    cell.Show(kChosenMark, entry && entry->itemId == m_chosenId && entry->grid == m_chosenGrid);
    if (!entry || !ItemSystem_Shared()) return;
    const CItemBaseClass* item = ItemSystem_Shared()->GetItemBaseClass(entry->itemId);
    const Ref<CGameItemIcon> icon = CGameItemIcon::CreateItemIcon(item, entry->count, true);
    if (!icon) return;
    icon->showUnlook(entry->isNew);
    cell.Root()->Add(icon, At(cell.Root()->Middle()));
}

void CItemPage::Select(uint32_t itemId, int grid) {
    m_chosenId = itemId;
    m_chosenGrid = grid;
    // Before the listing, because this replaces an unknown grid of -1 by the one where the item
    // was found, and FillCell() compares with it.
    updateItemInfo(false);
    ListItems();
}

std::function<bool(CGameBaseLayer&)> CItemPage::Bookmark() const {
    return [itemId = m_chosenId, grid = m_chosenGrid](CGameBaseLayer& window) {
        auto* page = dynamic_cast<CItemPage*>(&window);
        if (page) page->Select(itemId, grid);
        return page != nullptr;
    };
}

CItemInstance* CItemPage::Chosen(int* grid) const {
    if (!GetUser()) return nullptr;
    const CBag& bag = GetUser()->GetBags();
    int found = m_chosenGrid;
    CItemInstance* item = bag.GetItemWithGrid(found);
    // The grid may hold something else by now. If the item moved from grid 7 to grid 3, it is
    // found by its id, and the caller learns the new grid.
    if (!item || item->itemId != m_chosenId) item = bag.GetItemWithIndex(m_chosenId, &found);
    if (grid) *grid = found;
    return item && item->itemClass ? item : nullptr;
}

void CItemPage::updateItemInfo(bool afterAnswer) {
    CItemInstance* item = Chosen(&m_chosenGrid);
    // After an answer an item that doesn't stack counts as gone, even if Chosen() found another
    // piece with the same id.
    const bool isShown = item && (item->itemClass->countable || !afterAnswer);
    m_panel.Root()->SetVisible(isShown);
    if (!isShown) {
        // Clears the choice, so the next listing no longer marks its cell.
        m_chosenId = 0;
        return;
    }

    const CItemBaseClass& itemClass = *item->itemClass;
    Text& name = m_panel.Get<Text>(kName);
    name.SetText(itemClass.name);
    // The name gets the room from its left edge to 20 short of the panel's: 300 wide with the name
    // at 110 leaves 170.
    FitWidth(name, m_panel.Root()->Width() - name.Position().x - 20);
    m_panel.SetText(kCount, FormatText(LanStringFind("buyItem_label_4"), item->count));
    m_panel.SetText(kPriceValue, numToThreeString(itemClass.sellValue));
    m_panel.SetText(kDescription, LanStringFind(itemClass.desc.c_str()));
    Widget& icon = m_panel.Get(kIcon);
    icon.RemoveChildren();
    icon.Add(CGameItemIcon::CreateItemIcon(&itemClass), At(icon.Middle()));
    ShowItemIntro(m_panel.Get<ScrollView>(kIntroView), m_panel.Get<Text>(kIntro), *item);
    ShowActions(*item);
}

bool CItemPage::HasNewItems(EITEM_BAG_TYPE page) {
    if (!GetUser() || !ItemSystem()) return false;
    const std::set<uint32_t>& newItems = ItemSystem()->NewItems();
    return std::any_of(newItems.begin(), newItems.end(), [page](uint32_t itemId) {
        const CItemInstance* item = GetUser()->GetBags().GetItemWithIndex(itemId);
        // An id can still be listed as new after the last piece has left the bag, and then it must
        // not cause a mark.
        return item && item->itemClass && IsOn(page, *item->itemClass);
    });
}
