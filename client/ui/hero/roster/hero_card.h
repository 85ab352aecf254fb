#pragma once

#include "client/ui/framework/widgets.h"
#include "client/ui/hero/roster/hero_data.h"

// Fills a copy of the layout's sample, for a hero that the player has or doesn't have.
void FillOwnedCard(CWidgets& card, int heroIndex);
void FillOtherCard(CWidgets& card, const HeroItemInfo& info);
