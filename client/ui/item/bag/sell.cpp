/*
 * Asks how many pieces of one stack to sell. SellItem() opens the dialog and SetItemObj() stores
 * the stack's object id, from which Stack() looks the stack up for each use, so a change of the
 * bag is noticed. Each new count passes through upDateUI(), which limits it and shows the price,
 * and the dialog's button sends id and count through Act().
 */
#include "client/ui/item/bag/sell.h"

#include <algorithm>

#include "client/systems/item_client.h"
#include "client/ui/framework/windows.h"
#include "client/ui/item/bag/count_dialog.h"
#include "common/model/item/bags.h"
#include "common/model/user/user.h"
#include "common/world/game_host.h"

namespace {

enum WidgetTag { kMinus = 23, kPlus = 25, kAll = 26 };

class CGameSellLayer : public CItemCountDialog {
public:
    bool init() override;
    void SetItemObj(uint32_t objId);
    void upDateUI() override;

private:
    void Act() override;
    const CItemInstance* Stack() const;

    uint32_t m_objId = 0;
};

const RegisterWindow<CGameSellLayer> window(kFuncSell);

bool CGameSellLayer::init() {
    if (!LoadDialog("res/sellitem.ExportJson")) return false;
    // No limits are needed here: at 1 this asks for 0, and upDateUI() brings it back to 1.
    OnTap(kMinus, [this] { SetCount(m_count - 1); });
    OnTap(kPlus, [this] { SetCount(m_count + 1); });
    OnTap(kAll, [this] { SetCount(Stack() ? Stack()->count : 1); });
    return HasAllWidgets();
}

void CGameSellLayer::SetItemObj(uint32_t objId) {
    // Stored first, because ShowItem() ends in upDateUI(), which closes the window when it finds
    // no stack.
    m_objId = objId;
    if (Stack()) ShowItem(*Stack()->itemClass);
}

const CItemInstance* CGameSellLayer::Stack() const {
    const CItemInstance* stack = GetUser() ? GetUser()->GetBags().GetItemWithObjID(m_objId) : nullptr;
    return stack && stack->itemClass ? stack : nullptr;
}

void CGameSellLayer::upDateUI() {
    const CItemInstance* stack = Stack();
    if (!stack) return CloseUI();
    // Of a stack of 45, a typed 500 becomes 45 and a typed 0 becomes 1. The inner max() keeps the
    // upper limit from falling below the lower one, which std::clamp requires.
    m_count = std::clamp(m_count, 1, std::max(1, stack->count));
    // Held in 64 bits so that the product is too: 100000 for each of 50000 pieces is 5000000000,
    // more than a 32-bit int holds.
    const int64_t price = stack->itemClass->sellValue;
    ShowNumbers(stack->count, price, price * m_count);
}

void CGameSellLayer::Act() {
    if (ItemSystem()) ItemSystem()->SendSellItem(m_objId, m_count);
}

}  // namespace

void SellItem(uint32_t objId) {
    if (auto* sale = OpenWindow<CGameSellLayer>(kFuncSell)) sale->SetItemObj(objId);
}
