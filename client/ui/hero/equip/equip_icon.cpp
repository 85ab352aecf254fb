/*
 * Builds the picture for one equipment slot from an item and the slot's state. A worn piece gets
 * the item's normal icon; any other state gets the default one, with a word at the bottom and in
 * some cases a mark in the corner. Words, colours and marks come from a table.
 */
#include "client/ui/hero/equip/equip_icon.h"

#include "client/ui/framework/widgets.h"
#include "client/ui/kit/item_icon.h"
#include "client/ui/kit/ui_text.h"
#include "common/systems/item/item_system.h"
#include "engine/pictures/sprite.h"

using namespace engine;

namespace {

constexpr Color kGoodNews{0, 254, 69};
constexpr Color kNoNews{252, 212, 162};

struct SEmptyLook {
    EEquipState state;
    const char* key;
    Color color;
    // Null when the state has no mark.
    const char* mark;
};

// A worn piece has no row here, so the loop in Create adds neither word nor mark to it.
constexpr SEmptyLook kEmptyLooks[] = {
    {kSlotReady, "HERO_EQUIP", kGoodNews, "decorate_35.png"},
    {kSlotCanBeMade, "HERO_SYSN", kGoodNews, "decorate_35.png"},
    {kSlotTooEarly, "HERO_NOT_EQUIP", kNoNews, "decorate_34.png"},
    {kSlotLacking, "HERO_NO_EQUIP", kNoNews, nullptr},
};

}  // namespace

Ref<CGameEquipIcon> CGameEquipIcon::Create(uint32_t itemId, EEquipState state) {
    const CItemBaseClass* item = ItemSystem_Shared() ? ItemSystem_Shared()->GetItemBaseClass(itemId) : nullptr;
    const bool isWorn = state == kSlotWorn;
    const Ref<CGameItemIcon> picture =
        isWorn ? CGameItemIcon::CreateItemIcon(item) : CGameItemIcon::CreateItemDefault(item);
    // Without a picture there is no icon, and callers have to expect null.
    if (!picture) return nullptr;

    const Ref<CGameEquipIcon> icon = create<CGameEquipIcon>();
    icon->SetSize(picture->GetSize());
    icon->Add(picture, At(icon->Middle()));
    for (const SEmptyLook& look : kEmptyLooks) {
        if (look.state != state) continue;
        constexpr float kMargin = 6;
        if (look.mark) icon->Put<Sprite>(At(icon->GetSize().At(kTopRight)).Anchor(kTopRight), look.mark);
        const Placement below = At(icon->Width() / 2, kMargin).Anchor(kBottom);
        const std::string word = LanStringFind(look.key);
        // Long translations are fitted to the icon less 6, which leaves 3 on each side of the
        // centred word.
        FitWidth(icon->Put<CGameUiText>(below, word, TextStyle(20, look.color).Outlined()), icon->Width() - kMargin);
    }
    return icon;
}
