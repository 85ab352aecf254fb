/*
 * Runs the widgets that selling and crafting share, with m_count as the number in force. Typing
 * and the derived class's buttons go through SetCount(), which calls the derived upDateUI(); that
 * limits m_count and hands the totals to ShowNumbers().
 */
#include "client/ui/item/bag/count_dialog.h"

#include "client/ui/kit/item_icon.h"
#include "client/ui/kit/number_field.h"
#include "client/ui/kit/text_tools.h"
#include "common/model/item/item_tables.h"

using namespace engine;

namespace {

enum WidgetTag { kName = 1, kIcon = 2, kOwned = 3, kPieces = 9, kGold = 21, kAction = 37, kNumber = 50, kClose = 100 };

constexpr float kNameWidth = 290;

}  // namespace

bool CItemCountDialog::LoadDialog(const char* layout) {
    if (!LoadLayout(layout)) return false;
    SetReturn(&Get(kClose));
    OnNumber(Get<EditBox>(kNumber), [this](int typed) { SetCount(typed); });
    OnTap(kAction, [this] {
        // Act() comes first, while the window still holds its item and count.
        Act();
        CloseSoon();
    });
    return HasAllWidgets();
}

void CItemCountDialog::ShowItem(const CItemBaseClass& item) {
    Get(kIcon).RemoveChildren();
    Get(kIcon).Add(CGameItemIcon::CreateItemIcon(&item), At(Get(kIcon).Middle()));
    SetText(kName, item.name);
    FitWidth(Get(kName), kNameWidth);
    // This runs the derived upDateUI() at once, so the derived class must have stored its item's
    // id before calling ShowItem().
    SetCount(1);
}

void CItemCountDialog::ShowNumbers(int owned, int64_t pieces, int64_t gold) {
    SetText(kOwned, FormatText(LanStringFind("buyItem_label_4"), owned));
    // The field is left alone during typing, so it can briefly differ from m_count: with 45 pieces
    // owned, a typed 500 may stand there while the sale already counts 45.
    if (!Get<EditBox>(kNumber).IsEditing()) Get<EditBox>(kNumber).SetText(std::to_string(m_count));
    SetText(kPieces, numToThreeString(pieces));
    SetText(kGold, numToThreeString(gold));
}

void CItemCountDialog::SetCount(int count) {
    m_count = count;
    upDateUI();
}
