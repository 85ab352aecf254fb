/*
 * Builds the panel for one recipe, sets what the player owns against what it needs, and starts the
 * crafting of one piece. Each price and verdict comes from a fresh SMaking, which asks the item
 * system what the piece would use up right now, so the panel caches nothing about the bag. The
 * later methods rely on the recipe and the icons that Build has set up, which is why Create hands
 * out a panel only when Build succeeds. A tap on the button ends in an error message or in a
 * purchase given to the spending prompts.
 */
#include "client/ui/item/detail/synthesis_panel.h"

#include <algorithm>

#include "client/systems/item_client.h"
#include "client/ui/framework/prompts.h"
#include "client/ui/framework/spending.h"
#include "client/ui/framework/window_dispatcher.h"
#include "client/ui/framework/windows.h"
#include "client/ui/kit/item_icon.h"
#include "client/ui/kit/text_tools.h"
#include "client/ui/kit/ui_text.h"
#include "common/model/item/bags.h"
#include "common/model/user/user.h"
#include "common/world/game_host.h"

using namespace engine;

namespace {

enum WidgetTag { kProduct = 3, kName = 2, kFirstMaterial = 4, kPrice = 8, kMake = 10 };
constexpr int kMostMaterials = 4;
// Added to a slot's tag for the icon in it, so the icons of slots 4 to 7 are found under 1004 to
// 1007.
constexpr int kIconTag = 1000;  // and the slot's tag
constexpr int kCountTag = 1;
constexpr float kNameWidth = 320;

constexpr SError kErrors[] = {
    {kSynthesisLacksMaterial, "SYNTHESIS_ERROR_EQUIP", SError::kToast},
    {kSynthesisLacksGold, "SYNTHESIS_ERROR_GOLD", SError::kToast},
    {kSynthesisLacksRoom, "SYNTHESIS_ERROR_BAG", SError::kToast},
};

int Owned(uint32_t itemId) {
    return GetUser() ? GetUser()->GetBags().GetItemCount(itemId) : 0;
}

// The materials and gold for one piece. Missing materials are crafted too, if the player has what they need.
struct SMaking {
    explicit SMaking(uint32_t itemId) {
        // When no list of materials can be worked out, error keeps its initial value and the piece
        // counts as lacking materials.
        if (!GetUser() || !ItemSystem()->GetSynthesisItem(GetUser(), itemId, 1, materials, gold)) return;
        if (ItemSystem()->CheckItemSynthesis(GetUser(), itemId, 1, materials, gold, &error)) error = kSynthesisOk;
    }

    ItemCounts materials;
    int gold = 0;
    ESynthesisError error = kSynthesisLacksMaterial;
};

// Empty when the piece can't be made at the moment, whatever the reason.
std::optional<int64_t> PriceOf(uint32_t itemId) {
    const SMaking making(itemId);
    return making.error == kSynthesisOk ? std::optional<int64_t>(making.gold) : std::nullopt;
}

// Lines like "Visor Shard x20", for materials that are used up but aren't in the recipe.
std::string TellOtherMaterials(const SItemSynthesis& recipe, const ItemCounts& materials) {
    std::string told;
    for (const auto& [itemId, count] : materials) {
        const CItemBaseClass* item = ItemSystem()->GetItemBaseClass(itemId);
        // The recipe's own materials are left out: if it asks for A and B, and A x2 and C x20
        // would be used up, only C gets a line.
        if (!item || std::count(recipe.itemIds.begin(), recipe.itemIds.end(), itemId)) continue;
        told += (told.empty() ? "" : "\n") + FormatText("%s x%'d", item->name, count);
    }
    return told;
}

}  // namespace

CGameEquipSyn::CGameEquipSyn() : m_sheet("res/plist/item_detail.plist") {
}

Ref<CGameEquipSyn> CGameEquipSyn::Create(uint32_t itemId, std::function<void(uint32_t)> onMaterial) {
    const Ref<CGameEquipSyn> panel = create<CGameEquipSyn>();
    return panel->Build(itemId, onMaterial) ? panel : nullptr;
}

bool CGameEquipSyn::Build(uint32_t itemId, const std::function<void(uint32_t)>& onMaterial) {
    const CItemBaseClass* item = ItemSystem() ? ItemSystem()->GetItemBaseClass(itemId) : nullptr;
    m_recipe = item ? ItemSystem()->GetItemSynthesis(itemId) : nullptr;
    if (!m_recipe || m_recipe->itemIds.empty()) return false;

    // The layout is picked by this number, so two materials load EquipSynthesis_2 and six load
    // EquipSynthesis_4.
    const int materials = std::min(static_cast<int>(m_recipe->itemIds.size()), kMostMaterials);
    SetRoot(Add(LoadGameLayout(FormatText("res/EquipSynthesis_%d.ExportJson", materials))));
    if (!Root()) return false;
    SetSize(Root()->GetSize());
    Replace(kProduct, CGameItemIcon::CreateItemIcon(item));
    SetText(kName, item->name);
    FitWidth(Get(kName), kNameWidth);
    for (int i = 0; i < materials; ++i) {
        if (!AddMaterial(i, onMaterial)) return false;
    }
    OnTap(kMake, [this] { TouchEvent_OneKey(); }, {1.1f});
    // Has to follow AddMaterial, because it finds the icons by the tags set there.
    UpDateUI();
    return HasAllWidgets();
}

bool CGameEquipSyn::AddMaterial(int index, const std::function<void(uint32_t)>& onMaterial) {
    const uint32_t itemId = m_recipe->itemIds[index];
    const int slot = kFirstMaterial + index;
    Node* icon = Replace(slot, CGameItemIcon::CreateItemIcon(ItemSystem()->GetItemBaseClass(itemId)));
    if (!icon) return false;
    icon->SetTag(kIconTag + slot);
    // The text is a child of the icon and is scaled with it: at a scale of 0.5 it is set at 44 to
    // appear at 22.
    const float size = 22 / icon->Scale().x;  // as large as the panel's other texts
    icon->Put<CGameUiText>(At(icon->Width() / 2, -4).Anchor(kTop).Tag(kCountTag), "", TextStyle(size).Outlined());
    // The button keeps its own copy of the function, since the reference may not outlive the call
    // to Create.
    MakeButton(*icon, [onMaterial, itemId] { onMaterial(itemId); });
    return true;
}

void CGameEquipSyn::UpDateUI() {
    // A piece that can't be made now has no worked-out price, so the recipe's plain one stands in.
    const int price = static_cast<int>(PriceOf(m_recipe->id).value_or(m_recipe->needGold));
    SetText(kPrice, Labelled(LanStringFind("SYNTHESIS_USE_MONEY"), numToThreeString(price)));
    // This only dims the button. A tap still arrives and tells what is lacking.
    Get(kMake).SetBright(SMaking(m_recipe->id).error == kSynthesisOk);
    for (int i = 0; i < kMostMaterials; ++i) {
        Node* icon = Root()->Find(kIconTag + kFirstMaterial + i);
        // Icons are added from the first slot on without gaps, so the first one missing ends the
        // list and keeps i inside the recipe's arrays.
        if (!icon) return;
        const int owned = Owned(m_recipe->itemIds[i]);
        const int needed = m_recipe->itemCounts[i];
        auto& count = *icon->Child<Text>(kCountTag);
        count.SetText(FormatText("%d/%d", owned, needed));
        count.SetColor(CountColor(owned, needed));
        FitWidth(count, icon->Width());
    }
}

void CGameEquipSyn::TouchEvent_OneKey() {
    if (!GetUser() || !ItemSystem()) return;
    const uint32_t itemId = m_recipe->id;
    // Worked out again at the tap, as the bag may have changed since the button was last drawn.
    const SMaking making(itemId);
    if (making.error != kSynthesisOk) {
        ShowErrorOf(kErrors, making.error);
        return;
    }
    // The functions hold only the item's id, not the panel, so they still work if the panel closes
    // before the purchase goes through.
    const SPurchase piece{{ECoin::kGold, making.gold},
                          [itemId](const CGameUser&) { return PriceOf(itemId); },
                          [itemId] { ItemSystem()->OnItemSynthesis(itemId, 1); }};
    const std::string others = TellOtherMaterials(*m_recipe, making.materials);
    if (others.empty()) {
        Spend(Windows(), piece);
    } else {
        ConfirmSpending(Windows(), FormatText(LanStringFind("SYNTHESIS_OF_PARTS"), making.gold, others), piece);
    }
}

// Copies of the material icons fly from their slots to the product in half a second and then
// remove themselves. The real icons stay in place, where UpDateUI needs them.
void CGameEquipSyn::runSynthesisAction() {
    constexpr int kFlyingZ = 1000;
    constexpr float kSeconds = 0.5f;
    const Vec2 product = Get(kProduct).Position();
    for (int i = 0; i < kMostMaterials; ++i) {
        const Node* icon = Root()->Find(kIconTag + kFirstMaterial + i);
        if (!icon) return;
        const Ref<Node> flying = CGameItemIcon::CreateItemIcon(ItemSystem()->GetItemBaseClass(m_recipe->itemIds[i]));
        Root()->Add(flying, icon->GetPlacement().Z(kFlyingZ));
        flying->Run(act::Sequence({act::MoveTo(kSeconds, product), act::Remove()}));
    }
}
