// The player's shards, from which whole pieces are crafted. This window lies over the bag and returns to it.

#include "client/ui/framework/entrances.h"
#include "client/ui/framework/marks.h"
#include "client/ui/framework/windows.h"
#include "client/ui/item/bag/item_page.h"
#include "client/ui/item/bag/sell.h"
#include "client/ui/item/bag/synthesis.h"
#include "common/model/item/item.h"

namespace {

constexpr int kAll = 2;  // the only tab

// A CItemPage with a single tab, fixed to kBagAllChips. It relies on the bag being open beneath
// it: the bag is hidden on entering and shown again on leaving.
class CGameChipLayer : public CItemPage {
public:
    bool init() override;
    void onEnter() override;
    void onExit() override;
    bool StaysBehind(EFUNC_TYPE opened) const override { return opened != kFuncBag; }

private:
    void ShowActions(const CItemInstance& chosen) override;
    void ShowLook() override;
};

const RegisterWindow<CGameChipLayer> window(kFuncChips, kBelowBars);

const RegisterEntrance entrance(kFuncChips, [](SEntrance& chips) {
    chips.open = [](EFUNC_TYPE id, EFUNC_TYPE back) {
        // The bag has to be there first, because leaving this window leads back to it. An open bag
        // is kept as it is; otherwise it is opened and gets the way back. If that fails, this
        // window doesn't open either.
        if (FindWindow(kFuncBag) || OpenWindow(kFuncBag, back)) OpenWindow(id);
    };
});

bool CGameChipLayer::init() {
    if (!LoadPage("res/chip.ExportJson", kBagAllChips)) return false;
    OnTap(kOtherPage, [this] { CloseUI(); });
    return HasAllWidgets();
}

void CGameChipLayer::onEnter() {
    CItemPage::onEnter();
    // While hidden, the bag skips its refreshes, since OverLoaded() returns early for an invisible
    // page.
    if (auto* bag = FindWindow<CItemPage>(kFuncBag)) bag->HideUI();
}

void CGameChipLayer::onExit() {
    CItemPage::onExit();
    // The bag may be gone already when both close. Otherwise OpenUI() also catches up on what
    // changed while it was hidden.
    if (auto* bag = FindWindow<CItemPage>(kFuncBag)) bag->OpenUI();
}

void CGameChipLayer::ShowLook() {
    constexpr float kInset = 3;
    SetRedDot(Get(kAll), HasNewItems(kBagAllChips), kInset);
    // The button to the bag is marked for new items of the general page only, and that page takes
    // in every type up to kBagGeneral.
    SetRedDot(Get(kOtherPage), HasNewItems(kBagGeneral));
}

void CGameChipLayer::ShowActions(const CItemInstance&) {
    Panel().SetText(kSellCaption, LanStringFind("UI_ITEM_SELL"));
    Panel().OnTap(kSell, [this] {
        // Looked up at the tap, because an update of the bag may have replaced the item. Selling
        // needs the very stack, hence objId, while crafting below goes by the kind of item.
        if (const CItemInstance* chosen = Chosen()) SellItem(chosen->objId);
    });
    Panel().SetText(kUseCaption, LanStringFind("UI_SYNTHESIS"));
    Panel().OnTap(kUse, [this] {
        if (const CItemInstance* chosen = Chosen()) SynthesiseChips(chosen->itemId);
    });
}

}  // namespace
