/*
 * Turns rewards into a strip of icons that appear one after another. Equal items are merged first,
 * then each gets an icon with its tip, and the strip is sized by the icons that were really made.
 */
#include "client/scene/battle/screen/result_items.h"

#include <algorithm>

#include "client/ui/framework/held_tip.h"
#include "client/ui/kit/item_icon.h"
#include "client/ui/kit/item_tip.h"
#include "client/ui/kit/wearers.h"
#include "common/systems/item/item_system.h"
#include "engine/pictures/sprite.h"
#include "engine/scrolling/scroll_view.h"

using namespace engine;

namespace {

constexpr Size kStripSize{650, 100};
constexpr float kStep = 110;
constexpr float kIconScale = 0.83f;
constexpr float kFadeSeconds = 1.5f;

Ref<Node> CreateTip(int itemId) {
    const auto tip = create<CGameItemTip>();
    return tip->LoadUI(static_cast<uint32_t>(itemId), false, true) ? Ref<Node>(tip) : nullptr;
}

Ref<Node> CreateDropItem(const SReward& item) {
    const CItemBaseClass* itemClass = ItemSystem_Shared()->GetItemBaseClass(static_cast<uint32_t>(item.ItemId()));
    const Ref<CGameItemIcon> icon =
        item.count > 0 ? CGameItemIcon::CreateItemIcon(itemClass, item.count, true) : nullptr;
    if (!icon) return nullptr;
    // Lets the mark added below fade in together with its icon.
    icon->CascadeOpacity(true);
    if (isHaveHeroEquip(static_cast<uint32_t>(item.ItemId()))) {
        icon->Put<Sprite>(At(icon->Width(), icon->Height()), "decorate_06_z.png");
    }
    ShowTipOnHold(*icon, [itemId = item.ItemId()] { return CreateTip(itemId); });
    return icon;
}

}  // namespace

Ref<Node> CreateResultItems(const std::vector<SReward>& items) {
    const Ref<ScrollView> strip = create<ScrollView>(kStripSize, ScrollDirection::kHorizontal);
    std::vector<Ref<Node>> icons;
    for (const SReward& item : AddUp(items)) {
        if (const Ref<Node> icon = CreateDropItem(item)) icons.push_back(icon);
    }
    // Six icons need exactly the visible 650; seven widen the content to 760, and fewer keep it at
    // 650.
    strip->SetContentSize(
        {std::max(kStripSize.width, static_cast<float>(icons.size()) * kStep - 10), kStripSize.height});
    for (size_t i = 0; i < icons.size(); ++i) {
        const auto place = static_cast<float>(i);
        icons[i]->SetOpacity(0);
        // Each icon waits one second longer than the one before and fades for 1.5 seconds, so
        // neighbours overlap by half a second. Opacity 0 hides it during the wait.
        icons[i]->Run(act::Sequence({act::Wait(place), act::FadeIn(kFadeSeconds)}));
        strip->Add(icons[i], At(kStep * place + 50, kStripSize.height / 2).Scale(kIconScale));
    }
    return strip;
}
