#pragma once

struct CItemBaseClass;

// Tells the player why an item can't be used, if the item has a text for that. The index is that of its first condition
// that isn't met.
void ShowUseRefusal(const CItemBaseClass& item, int failedCondition);
