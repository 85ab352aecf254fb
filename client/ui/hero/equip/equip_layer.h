#pragma once

#include <functional>

#include "client/ui/hero/detail/role_layer.h"
#include "engine/tree/node.h"

class CGameNpc;

// The page with a hero's equipment, the right half of the hero's detail: figure, name, stars, level, power and six
// slots, with the buttons that equip, advance and evolve the hero. It has the size of its layout and is anchored in its
// middle.
//
// It stores the hero's object id, and doesn't change when the hero is gone.
class CGameEquipLayer : public engine::Node {
public:
    // For a hero of the roster, or for any other, which can only be looked at. Null when the layout is damaged.
    static engine::Ref<CGameEquipLayer> Make(bool isOwn, std::function<void(ERoleInfoType)> onPage);

    virtual void RefreshInfo(CGameNpc& hero, bool rebuildsFigure) = 0;
    virtual void RefreshEquip(int slot) = 0;  // -1 for all
    virtual void RefreshCombat() = 0;

    // The texts that rise over the figure when its values change. Store the values before the change, then show the
    // difference. While all pieces of a one-key equip are awaited, these functions and RefreshEquip do nothing, and
    // EndKeyEquip then shows everything at once. Call it for CEV_EQUIPPED_FULLY, and after a reconnect, when that event
    // may never come.
    virtual void RecordOldCreData() = 0;
    virtual void runEquipAction() = 0;
    virtual void EndKeyEquip() = 0;
    // Each starts its animation and calls back at once, also when there is nothing to animate.
    virtual void runAdvancedAction(int oldColor, int newColor, std::function<void()> then) = 0;
    virtual void runEvolutionAction(int oldStars, int newStars, std::function<void()> then) = 0;
};
