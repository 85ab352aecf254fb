#pragma once

struct CItemBaseClass;

// Tells the player why an item cannot be used, if it says so itself: by the place of its first false condition.
void ShowUseRefusal(const CItemBaseClass& item, int failedCondition);
