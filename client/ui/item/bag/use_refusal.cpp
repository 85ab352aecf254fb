/*
 * Shows the text of the failed condition as a toast; an index below 0 or past the item's texts
 * shows nothing.
 */
#include "client/ui/item/bag/use_refusal.h"

#include "client/ui/framework/toast.h"
#include "common/model/item/item_tables.h"

void ShowUseRefusal(const CItemBaseClass& item, int failedCondition) {
    const bool isKnown = failedCondition >= 0 && failedCondition < static_cast<int>(item.conditionTexts.size());
    if (isKnown) ShowToast(item.conditionTexts[failedCondition]);
}
