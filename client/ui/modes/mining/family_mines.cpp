#include "client/ui/modes/mining/family_mines.h"

#include "client/ui/framework/prompts.h"
#include "common/data/language.h"

void ShowFamilyMines(CGameBaseLayer&) {
    ShowTip(LanStringFind("FUNCTION_UNOPEND"));
}
