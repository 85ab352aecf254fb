#pragma once

#include "client/ui/hero/slot_state.h"
#include "engine/widgets/widget.h"

// The piece in a hero's slot: in colour when he wears it, else grey under a word on where it could come from.
// As large as an item's icon. It takes no touch: the slot does.
class CGameEquipIcon : public engine::Widget {
public:
    static engine::Ref<CGameEquipIcon> Create(uint32_t itemId, EEquipState state);  // null for an unknown item
};
