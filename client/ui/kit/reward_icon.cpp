/*
 * Turns a reward code into an icon, a name or a tip. A code can stand for one of the values in the
 * table here, a hero, a currency or an item, and each lookup answers null for a code that is not
 * its own, so the public functions try them in turn. The icon gets its count and its tip only
 * after the bare picture exists, and the tip is built from the code alone.
 */
#include "client/ui/kit/reward_icon.h"

#include "client/ui/framework/held_tip.h"
#include "client/ui/kit/hero_head.h"
#include "client/ui/kit/item_icon.h"
#include "client/ui/kit/item_tip.h"
#include "client/ui/kit/reward_popup.h"
#include "common/data/language.h"
#include "common/data/npc_table.h"
#include "common/systems/item/item_system.h"
#include "engine/pictures/sprite.h"

using namespace engine;

namespace {

constexpr Size kIconSize{88, 88};
constexpr float kHeadScale = 0.8f;  // makes the rim of a head that large

// Each value has two pictures: the small one is for lines of text, through CurrencyPicture, and
// the icon is for CreateRewardIcon.
constexpr struct SValue {
    int32_t code;
    const char* nameKey;
    const char* tipKey;
    const char* picture;
    const char* icon;
} kValues[] = {
    {kRewardDiamonds, "UI_SHOW_DIAMOND", "UI_TIP_DIAMOND", "decorate_04.png", "reward_1.png"},
    {kRewardGold, "UI_SHOW_GOLD", "UI_TIP_GOLD", "decorate_03.png", "reward_2.png"},
    {kRewardExp, "UI_SHOW_EXP", "UI_TIP_EXP", "font_87.png", "reward_3.png"},
    {kRewardStamina, "UI_SHOW_BP", "UI_TIP_BP", "decorate_02.png", "reward_4.png"},
    {kRewardVipPoints, "UI_SHOW_VIPEXP", "UI_TIP_VIPEXP", "vipexp.png", "reward_5.png"},
};

const SValue* ValueOf(int32_t code) {
    for (const SValue& value : kValues) {
        if (value.code == code) return &value;
    }
    return nullptr;
}

const SCurrency* CurrencyOf(int32_t code) {
    // Such a code is the negated number of the currency, so negating it again gives the number to
    // look up. The accepted numbers run from kCostOrvik up to, but not including, kCostTypeCount.
    return code <= CurrencyCode(kCostOrvik) && code > -kCostTypeCount ? FindCurrency(-code) : nullptr;
}

const CItemBaseClass* ItemOf(int32_t code) {
    // An id of 0 means that the code names no item; HeroOf treats its id in the same way.
    const int32_t id = SReward{code}.ItemId();
    return id != 0 && ItemSystem_Shared() ? ItemSystem_Shared()->GetItemBaseClass(id) : nullptr;
}

const SNpc* HeroOf(int32_t code) {
    const int32_t id = SReward{code}.HeroId();
    return id != 0 ? ResFindNpc(id) : nullptr;
}

Ref<Widget> CreateBareIcon(int32_t code) {
    const SValue* value = ValueOf(code);
    const SNpc* hero = HeroOf(code);
    const SCurrency* currency = CurrencyOf(code);
    // What is left can only be an item, whose icon is complete as it is. The other kinds are put
    // together below on an empty widget of a fixed size.
    if (!value && !hero && !currency) return CGameItemIcon::CreateItemIcon(ItemOf(code));

    const Ref<Widget> icon = create<Widget>();
    icon->SetSize(kIconSize);
    const Placement asHead = At(icon->Middle()).Scale(kHeadScale);
    if (hero) {
        icon->Add(CHeroHead::CreateHead(hero->head, hero->defaultColorLevel, hero->campType, false), asHead);
    } else {
        constexpr float kCurrencyScale = 1.4f;
        // The table's icons are used at their own size, while a currency has just its picture,
        // which is enlarged.
        icon->Put<Sprite>(At(icon->Middle()).Scale(value ? 1 : kCurrencyScale),
                          value ? value->icon : currency->picture);
        // Added after the picture so that it lies over it. A head gets no rim here.
        icon->Put<Sprite>(asHead, "rim_100.png");
    }
    return icon;
}

}  // namespace

Ref<Widget> CreateRewardIcon(SReward reward, ERewardTip tip) {
    const Ref<Widget> icon = CreateBareIcon(reward.code);
    if (!icon) return nullptr;
    if (reward.count > 1) PutIconCount(*icon, reward.count);
    // The tip is made later, when this call has long returned, so the lambda holds a copy of the
    // code and no reference to the reward.
    if (tip == ERewardTip::kOnHold) ShowTipOnHold(*icon, [code = reward.code] { return CreateRewardTip(code); });
    return icon;
}

std::string RewardName(int32_t code) {
    if (const SValue* value = ValueOf(code)) return LanStringFind(value->nameKey);
    if (const SNpc* hero = HeroOf(code)) return hero->name;
    if (const SCurrency* currency = CurrencyOf(code)) return LanStringFind(currency->nameKey);
    const CItemBaseClass* item = ItemOf(code);
    return item ? item->name : std::string();
}

Ref<Node> CreateRewardTip(int32_t code) {
    if (const SValue* value = ValueOf(code)) {
        return CSummary::CreateSummary(RewardName(code), LanStringFind(value->tipKey), 0);
    }
    const Ref<CGameItemTip> tip = create<CGameItemTip>();
    // If the code is neither an item nor a hero, HeroOf gives null, LoadUI answers false and there
    // is no tip.
    const bool loaded = ItemOf(code) ? tip->LoadUI(code, false, true) : tip->LoadUI(HeroOf(code));
    return loaded ? tip : nullptr;
}

const char* CurrencyPicture(int32_t code) {
    // Searches the table alone, so a currency that only CurrencyOf finds has no picture here.
    const SValue* value = ValueOf(code);
    return value ? value->picture : nullptr;
}
