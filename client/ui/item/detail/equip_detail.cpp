#include "client/ui/item/detail/equip_detail.h"

#include "client/ui/framework/windows.h"

void ShowEquipDetail(uint32_t, int, const CGameNpc&, EEquipState, bool) {
    OpenWindow(kFuncEquip);
}
