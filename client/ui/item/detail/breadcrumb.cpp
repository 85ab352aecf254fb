/*
 * Draws the trail from scratch at each call: a ground picture, then the icons from the top down
 * with a rotated picture between neighbours. Entries before the last are buttons that report their
 * own index, while the last is the item already on show and can't be tapped.
 */
#include "client/ui/item/detail/breadcrumb.h"

#include <algorithm>

#include "client/ui/framework/press.h"
#include "client/ui/kit/item_icon.h"
#include "common/systems/item/item_system.h"
#include "engine/pictures/sprite.h"
#include "engine/widgets/panel.h"

using namespace engine;

CGameEquipNav::CGameEquipNav(float height) : Node({kWidth, height}) {
    SetAnchor(kTopLeft);
}

void CGameEquipNav::Show(const std::vector<uint32_t>& itemIds, const std::function<void(size_t)>& onEntry) {
    constexpr float kIconWidth = 66;
    constexpr float kStep = 98;
    constexpr float kMargin = 5;
    RemoveChildren();
    // The list must not be empty, as size() - 1 would wrap around. The step shrinks to fit a long
    // trail into the height: at 468, five icons stand 98 apart, but nine only 49.
    const auto further = static_cast<float>(itemIds.size() - 1);
    const float step = std::min(kStep, (Height() - kWidth) / std::max(further, 1.f));
    const Size ground{kWidth + 2 * kMargin, kWidth + further * step + 2 * kMargin};
    Put<Panel>(At(-kMargin, Height() + kMargin).Anchor(kTopLeft), ground).SetBackground("decorate_39.png");
    Vec2 place{kWidth / 2, Height() - kWidth / 2};
    for (size_t i = 0; i < itemIds.size(); ++i, place.y -= step) {
        const Ref<CGameItemIcon> icon =
            CGameItemIcon::CreateItemIcon(ItemSystem_Shared()->GetItemBaseClass(itemIds[i]));
        // The place stays empty, and later entries keep the index they have in the trail.
        if (!icon) continue;
        Add(icon, At(place).Scale(kIconWidth / icon->Width()));
        if (i + 1 < itemIds.size()) {
            MakeButton(*icon, [onEntry, i] { onEntry(i); });
            Put<Sprite>(At(place - Vec2{0, step / 2}), "decorate_113.png").SetRotation(90);
        } else {
            Put<Sprite>(At(place).Z(1), "rim_17.png");
        }
    }
}
