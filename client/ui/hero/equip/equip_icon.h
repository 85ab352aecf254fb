#pragma once

#include "client/ui/kit/slot_state.h"
#include "engine/widgets/widget.h"

// The piece in a hero's slot: in colour when the hero wears it, otherwise grey with a word about where it could come
// from. As large as an item's icon. The slot takes the touches, not the icon.
class CGameEquipIcon : public engine::Widget {
public:
    static engine::Ref<CGameEquipIcon> Create(uint32_t itemId, EEquipState state);  // null for an unknown item
};
