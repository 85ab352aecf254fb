/*
 * Adds tabs, marks and button actions to CItemPage, which keeps the grid, the chosen item and the
 * panel. init() ties each tab to a page of the bag. On a refresh CItemPage calls ShowLook() for
 * the marks, and ShowActions() when the panel has an item to show. The panel's buttons lead to
 * UseOrDetail() or Sell(), which ask Chosen() again at the tap, because the item may have been
 * used up or replaced since the panel was filled.
 */
#include "client/ui/item/bag/backpack.h"

#include <algorithm>

#include "client/systems/item_client.h"
#include "client/ui/framework/entrances.h"
#include "client/ui/framework/marks.h"
#include "client/ui/framework/toast.h"
#include "client/ui/framework/window_dispatcher.h"
#include "client/ui/framework/windows.h"
#include "client/ui/item/bag/hero_exp.h"
#include "client/ui/item/bag/sell.h"
#include "client/ui/item/bag/use_refusal.h"
#include "client/ui/item/detail/item_detail.h"
#include "client/ui/kit/item_intro.h"
#include "common/model/user/user.h"
#include "common/world/game_host.h"

using namespace engine;

namespace {

// The tag is that of the tab's widget in the layout. Both init() and ShowLook() walk this table,
// so a new row gets its tab and its red mark together.
constexpr struct {
    int tag;
    EITEM_BAG_TYPE page;
} kTabs[] = {{2, kBagGeneral}, {3, kBagEquipment}, {5, kBagMaterials}, {7, kBagSoulStones}, {9, kBagConsumables}};

// The types of what is used from the bag itself. All else that can be used is given to a hero.
constexpr int kPurse = 198;  // and whatever else is used one by one

constexpr int kMostAtOnce = 10;

const RegisterWindow<CGameBackpack> window(kFuncBag, kBelowBars);

}  // namespace

bool CGameBackpack::init() {
    if (!LoadPage("res/bag.ExportJson", kBagGeneral)) return false;
    for (const auto& tab : kTabs) {
        m_tabs.Add(Get<ImageView>(tab.tag), [this, page = tab.page] { ShowPage(page); });
    }
    OnTap(kOtherPage, [] { Enter(kFuncChips); });
    return HasAllWidgets();
}

void CGameBackpack::onExit() {
    CItemPage::onExit();
    if (Windows()) Windows()->DropFunction(kFuncChips);
    if (GetUser() && ItemSystem()) ItemSystem()->ForgetNewItems();
}

std::function<bool(CGameBaseLayer&)> CGameBackpack::Bookmark() const {
    // The tab and the chosen item are read now and applied later, to whichever window is passed
    // in. A target that isn't a bag gives false, and the base class's part isn't run on it.
    return [tab = m_tabs.Chosen(), choose = CItemPage::Bookmark()](CGameBaseLayer& target) {
        auto* bag = dynamic_cast<CGameBackpack*>(&target);
        if (bag) bag->m_tabs.Choose(tab);
        return bag && choose(target);
    };
}

void CGameBackpack::ShowLook() {
    constexpr float kInset = 3;
    for (const auto& tab : kTabs) SetRedDot(Get(tab.tag), HasNewItems(tab.page), kInset);
    SetRedDot(Get(kOtherPage), HasNewItems(kBagAllChips));
}

void CGameBackpack::ShowActions(const CItemInstance& chosen) {
    const CItemBaseClass& item = *chosen.itemClass;
    const bool isBox = OpensInTens(item);
    // For the caption only: a stack of 4 boxes offers 4, a stack of 37 offers 10.
    const int atOnce = std::min(chosen.count, kMostAtOnce);
    Panel().Show(kPrice, IsForSale(item));
    Panel().Show(kSell, IsForSale(item) || isBox);
    Panel().SetText(kSellCaption,
                    isBox ? FormatText(LanStringFind("UI_ITEM_USE_TEN"), atOnce) : LanStringFind("UI_ITEM_SELL"));
    // One button has two jobs. For a box, opening several comes before selling.
    Panel().OnTap(kSell, [this, isBox] { isBox ? UseOrDetail(kMostAtOnce) : Sell(); });

    const bool isUsed = item.useType == CItemBaseClass::kUseFromBag;
    Panel().SetText(kUseCaption, LanStringFind(isUsed ? "UI_ITEM_USE" : "UI_ITEM_DETAIL"));
    Panel().OnTap(kUse, [this] { UseOrDetail(1); });
}

void CGameBackpack::UseOrDetail(int count) {
    int grid = -1;
    // Without a user Chosen() is null, so GetUser() needs no check of its own further down. If the
    // item is gone, the refresh hides the panel.
    const CItemInstance* chosen = Chosen(&grid);
    if (!chosen || !ItemSystem()) return OverLoaded(true);
    const CItemBaseClass& item = *chosen->itemClass;
    if (item.useType != CItemBaseClass::kUseFromBag) return ShowItemDetail(item.id);
    // Stands before the branch to the heroes, so an item for level 30 is refused to a player of
    // level 29 before any hero can be picked.
    if (GetUser()->GetLevel() < item.minLevel) {
        return ShowToast(FormatText(LanStringFind("UI_USE_ITEM_LEVEL"), item.minLevel));
    }
    // What is neither a box nor of the purse type goes to heroes, and the count isn't used for it.
    if (!OpensInTens(item) && item.type != kPurse) return FeedHeroes(item.id);

    int failed = -1;
    if (!ItemSystem()->SendUseItem(item.id, grid, count, -1, &failed)) ShowUseRefusal(item, failed);
}

void CGameBackpack::Sell() const {
    if (const CItemInstance* chosen = Chosen()) SellItem(chosen->objId);
}
