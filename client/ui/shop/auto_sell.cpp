/*
 * Offers to sell every configured junk item that the player holds. showAutoSell opens the window
 * only if Junk finds something, and the window keeps those ids in m_items, which feeds the rows,
 * the total and the request alike. When the player changes, the list is built anew, and the window
 * closes once it is empty.
 */
#include "client/ui/shop/auto_sell.h"

#include <vector>

#include "client/core/game_client.h"
#include "client/systems/item_client.h"
#include "client/ui/framework/base_layer.h"
#include "client/ui/framework/grid_list.h"
#include "client/ui/kit/item_icon.h"
#include "common/data/columns.h"
#include "common/model/item/bags.h"
#include "common/model/user/user.h"

using namespace engine;

namespace {

// clang-format off
enum WidgetTag {
    kClose = 1, kList = 2, kTotal = 3, kSell = 4,
    kItem = 10, kIcon = 11, kName = 12,
};
// clang-format on

constexpr int kOverTheShop = 10;

// What the settings call junk and the player has.
std::vector<uint32_t> Junk() {
    std::vector<uint32_t> held;
    // The setting is a list such as "101|205|300"; if only 205 is held, the result is {205}. The
    // config has to name an id just once, because a repeated one gets two rows and counts twice in
    // the total. The caller makes sure that there is a user.
    for (const int itemId : SplitList<int>(App()->Config().game["autosell"]["itemid"].value, "|")) {
        if (GetUser()->GetBags().GetItemCount(itemId) > 0) held.push_back(itemId);
    }
    return held;
}

class CGameAutoSell : public CGameBaseLayer {
public:
    explicit CGameAutoSell(std::vector<uint32_t> items) : CGameBaseLayer(150), m_items(std::move(items)) {}
    bool init() override;
    void OnPlayerChanged() override;

private:
    void ShowTotal();
    void FillItem(CWidgets& cell, int index) const;
    void sendSellItem();

    std::vector<uint32_t> m_items;
    CGridList* m_list = nullptr;
};

bool CGameAutoSell::init() {
    if (!LoadLayout("res/auto_sell.ExportJson")) return false;
    SetReturn(&Get(kClose));
    m_list = CGridList::InPlaceOf(Get(kList), Get(kItem), [this](CWidgets& cell, int index) { FillItem(cell, index); });
    m_list->Refill(m_items.size());
    ShowTotal();
    OnTap(kSell, [this] { sendSellItem(); });
    return HasAllWidgets();
}

void CGameAutoSell::OnPlayerChanged() {
    // Junk, ShowTotal and FillItem use the user or the item system without checking, so this guard
    // stands for all of them.
    if (!GetUser() || !ItemSystem()) return;
    // Replaced before Refill, since FillItem uses the row number as an index into m_items.
    m_items = Junk();
    if (m_items.empty()) return CloseUI();
    m_list->Refill(m_items.size());
    ShowTotal();
}

void CGameAutoSell::ShowTotal() {
    int64_t total = 0;
    for (const uint32_t itemId : m_items) {
        const CItemBaseClass* item = ItemSystem()->GetItemBaseClass(itemId);
        // Widened before the multiplication so that a large stack can't overflow an int. Three
        // items worth 50 and two worth 20 give 190; an id without item data adds nothing.
        if (item) total += int64_t{item->sellValue} * GetUser()->GetBags().GetItemCount(itemId);
    }
    Format(kTotal, total);
}

void CGameAutoSell::FillItem(CWidgets& cell, int index) const {
    constexpr float kNameWidth = 180;
    const CItemBaseClass* item = ItemSystem()->GetItemBaseClass(m_items[index]);
    if (!item) return;
    Widget& place = cell.Get(kIcon);
    place.Add(CGameItemIcon::CreateItemIcon(item), At(place.Middle()).Scale(0.5f));
    cell.SetText(kName, FormatText("%s x%d", item->name, GetUser()->GetBags().GetItemCount(item->id)));
    FitWidth(cell.Get(kName), kNameWidth);
}

void CGameAutoSell::sendSellItem() {
    // Only ids are sent, without counts, and the window closes without waiting for an answer.
    if (ItemSystem()) ItemSystem()->SendSellItem(m_items);
    CloseSoon();
}

}  // namespace

void showAutoSell(CGameBaseLayer& shop) {
    if (!GetUser() || !ItemSystem()) return;
    std::vector<uint32_t> junk = Junk();
    if (!junk.empty()) shop.Add(create<CGameAutoSell>(std::move(junk)), kOverTheShop);
}
