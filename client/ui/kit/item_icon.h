#pragma once

#include "engine/widgets/text.h"

struct CItemBaseClass;

// An item's picture in the rim of its quality; as large as the rim, and anchored in its middle. Fragments have two
// corners cut off. As a widget it can be a button in a scroll view, and any number of icons is one draw call.
//
//     cell.Add(CGameItemIcon::CreateItemIcon(ItemSystem_Shared()->GetItemBaseClass(id), count, true), At(50, 50));
//
// Without a class, its picture or its rim there is no icon: the factories give null, the updates false.
class CGameItemIcon : public engine::Widget {
public:
    static constexpr int kPictureTag = 101;  // not of a fragment

    // A count above 1 stands in the corner, or as "x3" beside the icon.
    static engine::Ref<CGameItemIcon> CreateItemIcon(const CItemBaseClass* item, int count = 0,
                                                     bool countInside = false);
    static engine::Ref<CGameItemIcon> CreateItemDefault(const CItemBaseClass* item);  // grey: the player has none

    // Each in place of all its children.
    bool upDateIcon(const CItemBaseClass* item, int count = 0, bool countInside = false);
    bool upDateDefaultIcon(const CItemBaseClass* item);

    void setItemCount(int owned, int chosen);  // "3/10" while some are chosen; nothing for more than there are
    void showUnlook(bool shown);               // the mark of an item that is new to the player

private:
    bool Build(const CItemBaseClass* item, bool owned);

    engine::Ref<engine::Text> m_count;
};

engine::Text& PutIconCount(engine::Node& icon, int count);  // in the corner, and no wider than the icon
