/*
 * Lets the player pick a hero's piece, choose materials from the bag, see the result in advance
 * and send the request. Choosing a slot goes through SetEquipPart, which rebuilds the material
 * list and calls Preview; a count picked in the chooser comes back through enchantItem, which
 * calls Preview again. Preview feeds a copy of the piece and passes the outcome to the experience
 * bar and the prices. The two buttons check the real piece, send the request and put up a waiting
 * mask. The server's event then redraws everything from the player's data, so m_slot and the
 * material list are the only choices held here between calls.
 */
#include "client/ui/item/enchant/enchant_window.h"

#include <algorithm>
#include <memory>

#include "client/core/reactions.h"
#include "client/systems/item_client.h"
#include "client/ui/framework/grid_list.h"
#include "client/ui/framework/marks.h"
#include "client/ui/framework/prompts.h"
#include "client/ui/framework/windows.h"
#include "client/ui/hud/ui_layer.h"
#include "client/ui/item/enchant/feed_list.h"
#include "client/ui/kit/actions.h"
#include "client/ui/kit/attribute_lines.h"
#include "client/ui/kit/count_chooser.h"
#include "client/ui/kit/hero_head.h"
#include "client/ui/kit/item_icon.h"
#include "client/ui/kit/wait_mask.h"
#include "common/data/resources.h"
#include "common/data/vip_table.h"
#include "common/expr/game_expression.h"
#include "common/model/creature/npc.h"
#include "common/model/item/bags.h"
#include "common/model/item/equipment.h"
#include "common/model/user/user.h"
#include "common/systems/hero/hero_container.h"
#include "common/world/game_host.h"
#include "engine/pictures/sprite.h"
#include "engine/widgets/loading_bar.h"
#include "qo_lib/ini.h"

using namespace engine;

namespace {

// clang-format off
enum WidgetTag {
    // A slot's tag is kFirstSlot plus its index. The next tag in use is 9, so there is room for
    // six slots.
    kHead = 2, kFirstSlot = 3, kChangeHero = 9, kClose = 46,
    kPiece = 30, kPieceIcon = 29, kName = 31, kBar = 12, kExp = 13, kAttributes = 32,
    kMaterials = 28, kMaterial = 27, kHint = 10,
    kPrices = 33, kGold = 25, kDiamonds = 26, kEnchant = 18, kOneKey = 21,
    kWord = 34, kWordText = 35,
};
// clang-format on

constexpr float kNameWidth = 250;
constexpr Color kAddedColor{120, 255, 120};
constexpr Color kLackingColor{255, 90, 90};

// Raises the level of one of the pieces that a hero wears, by materials for gold or at once for diamonds.
//
// What the player chooses changes only a copy of the piece, and is forgotten with the next answer of the server.
class CGameEnchantUI : public CGameBaseLayer {
public:
    bool init() override;

    void UpDateUI(uint32_t npcId, int slot);
    void RefreshUI();
    void OnPlayerChanged() override;
    void showSuccess(int slot, bool rose);

private:
    // One grid of the bag that can be fed to the piece. It holds numbers instead of a pointer,
    // because the item may leave the bag while it is listed, and each use looks it up anew.
    struct SMaterial {
        int grid;
        uint32_t itemId;
        int chosen = 0;

        const CItemInstance* Item() const;  // null when the grid contains something else by now
    };

    CGameNpc* Hero(int* index = nullptr) const;
    CItemInstance* Piece() const;  // the real one; null when none is chosen, or it is gone

    void ShowHero();
    void ShowSlot(int slot, const CGameNpc& hero);
    void TapSlot(int slot);
    void SetEquipPart(int slot);

    ItemCounts Chosen() const;
    void Preview();
    void ShowExp();
    void ShowPrices(const ItemCounts& chosen, int overflow);
    void FillMaterial(CWidgets& cell, int index) const;
    void TouchMaterial(int index);
    void enchantItem(int grid, int chosen);

    void TouchEvent_Enchant();
    void TouchEvent_OneKey();
    void Await(bool sent);
    void SetWord(const char* key);

    uint32_t m_npcId = 0;
    // The chosen slot, or -1 for none.
    int m_slot = -1;
    // Made anew by each Preview, and null while no piece is chosen.
    std::unique_ptr<CItemInstance> m_preview;
    std::vector<SMaterial> m_materials;
    CGridList* m_list = nullptr;
};

const RegisterWindow<CGameEnchantUI> window(kFuncEnchant);
const RegisterWindow<CCountChooser> chooser(kFuncEnchantItem);

CGameEnchantUI* Opened() {
    return FindWindow<CGameEnchantUI>(kFuncEnchant);
}

const RegisterReactions reactions("enchant", [](CReactions& on) {
    on.Event(EVENT_ITEM_SMITHING, [](CGameCreature* hero, int slot, int rose) {
        // The refresh comes first, as it sets m_slot back to -1 when the piece is gone, and
        // showSuccess compares the slot with it. Without a hero the window is only refreshed.
        if (CGameEnchantUI* opened = Opened()) opened->RefreshUI();
        if (CGameEnchantUI* opened = hero ? Opened() : nullptr) opened->showSuccess(slot, rose != 0);
    });
});

// Needs a piece with both equip and itemClass, which Piece() guarantees.
bool IsAtTop(const CItemInstance& piece) {
    return piece.equip->level >= piece.itemClass->itemMaxLevel;
}

void SetPrice(Node& text, bool affordable) {
    text.SetColor(affordable ? kWhite : kLackingColor);
}

bool CGameEnchantUI::init() {
    LoadPlist({"res/plist/enchant.plist"});
    if (!LoadLayout("res/enchant.ExportJson")) return false;
    StandBelowBars();
    SetReturn(&Get(kClose));
    for (const int tag : {kHead, kChangeHero}) {
        OnTap(tag, [] { OpenWindow(kFuncEnchantHero); });
    }
    for (int slot = 0; slot < CEquipContainer::kSlotCount; ++slot) {
        OnTap(kFirstSlot + slot, [this, slot] { TapSlot(slot); });
    }
    // The list must exist before SetEquipPart below, which refills it.
    m_list =
        CGridList::InPlaceOf(Get(kMaterials), Get(kMaterial), [this](CWidgets& cell, int i) { FillMaterial(cell, i); });
    m_list->onCellTapped = [this](int index) { TouchMaterial(index); };
    OnTap(kEnchant, [this] { TouchEvent_Enchant(); });
    OnTap(kOneKey, [this] { TouchEvent_OneKey(); });
    // Makes the words fade together with their bubble in SetWord.
    Get(kWord).CascadeOpacity(true);
    ShowHero();
    SetEquipPart(-1);
    SetWord("UI_ENCHANT_ENTER");
    return HasAllWidgets();
}

const CItemInstance* CGameEnchantUI::SMaterial::Item() const {
    const CItemInstance* item = GetUser() ? GetUser()->GetBags().GetItemWithGrid(grid) : nullptr;
    // The same grid may hold another item by now, which must not be fed in place of the chosen
    // one. A stack of the same item passes, even if its count has changed.
    return item && item->itemId == itemId ? item : nullptr;
}

CGameNpc* CGameEnchantUI::Hero(int* index) const {
    CGameNpc* hero = GetUser() ? GetUser()->GetHeroes().FindHeroByIndex(m_npcId) : nullptr;
    // The index is the hero's place in the roster, which the requests to the server carry in place
    // of the npc id. It is left untouched when the hero isn't found.
    return hero && index ? GetUser()->GetHeroes().FindHero(hero->GetObjId(), index) : hero;
}

CItemInstance* CGameEnchantUI::Piece() const {
    const CGameNpc* hero = Hero();
    CItemInstance* piece = hero ? hero->Equipment().GetEquip(m_slot) : nullptr;
    // Whoever gets a piece from here can use its equip and itemClass without testing them again.
    return piece && piece->equip && piece->itemClass && piece->itemClass->canSmithing ? piece : nullptr;
}

void CGameEnchantUI::UpDateUI(uint32_t npcId, int slot) {
    // For the same hero the chosen slot and materials are kept.
    if (npcId != m_npcId) {
        m_npcId = npcId;
        m_slot = -1;
        ShowHero();
        SetEquipPart(-1);
    }
    // Goes through TapSlot, so a slot named by the caller is refused on the same grounds as a
    // tapped one: when it is empty, or its piece can't be enchanted.
    if (slot != -1) TapSlot(slot);
}

// After an answer. The chosen items may have left the bag, and the hero the roster.
void CGameEnchantUI::RefreshUI() {
    ShowHero();
    // As the slot is the same, the list doesn't jump to its top.
    SetEquipPart(m_slot);
}

// The chosen materials stay chosen as far as the player still has them.
void CGameEnchantUI::OnPlayerChanged() {
    // A copy, because RefreshUI empties m_materials and fills it with nothing chosen.
    const std::vector<SMaterial> former = m_materials;
    RefreshUI();
    for (const SMaterial& material : former) {
        // enchantItem looks only for the grid, so the former item id is tested here. It also
        // lowers the number to what is left: of 10 chosen with 6 still in the bag, 6 stay chosen.
        if (material.chosen > 0 && material.Item()) enchantItem(material.grid, material.chosen);
    }
}

// Clearing the slots also takes away the shining frame of the chosen one, so a call to
// SetEquipPart has to follow, as it does in init, UpDateUI and RefreshUI.
void CGameEnchantUI::ShowHero() {
    Widget& frame = Get(kHead);
    frame.RemoveChildren();
    CGameNpc* hero = Hero();
    if (hero) {
        frame.Add(CStarLvHead::CreateHead(*hero, false), At(frame.Middle()).Scale(0.88f));
        // Comes before ShowSlot, which asks for the item that would suit an empty slot.
        hero->Equipment().loadCanEquipIndex();
    } else {
        frame.Put<Sprite>(At(frame.Middle()), "decorate_35.png");
    }
    for (int slot = 0; slot < CEquipContainer::kSlotCount; ++slot) {
        Get(kFirstSlot + slot).RemoveChildren();
        if (hero) ShowSlot(slot, *hero);
    }
}

void CGameEnchantUI::ShowSlot(int slot, const CGameNpc& hero) {
    Widget& place = Get(kFirstSlot + slot);
    const CItemInstance* worn = hero.Equipment().GetEquip(slot);
    if (!worn) {
        const uint32_t wanted = hero.Equipment().GetEquipIndex(slot);
        place.Add(CGameItemIcon::CreateItemDefault(ItemSystem()->GetItemBaseClass(wanted)), At(place.Middle()));
        return;
    }
    place.Add(CGameItemIcon::CreateItemIcon(worn->itemClass), At(place.Middle()));
    const bool canSmith = worn->itemClass && worn->itemClass->canSmithing;
    // Slots are drawn in rising order, so the position of the last piece that can be enchanted
    // remains.
    if (canSmith) g_guideEffectPos = place.ToWorld(place.Middle());
    const int level = worn->equip ? worn->equip->level : 0;
    // A piece that could be enchanted but hasn't been gets no note, while one that can't be is
    // always marked.
    if (canSmith && level == 0) return;
    const std::string note = canSmith ? FormatText("+%d", level) : LanStringFind("UI_NOT_ENCHANT");
    const TextStyle style = TextStyle(18, canSmith ? kAddedColor : kWhite).Outlined();
    FitWidth(place.Put<Text>(At(place.Width() / 2, 14), note, style), place.Width());
}

void CGameEnchantUI::TapSlot(int slot) {
    const CGameNpc* hero = Hero();
    const CItemInstance* worn = hero ? hero->Equipment().GetEquip(slot) : nullptr;
    // Tapping the chosen slot again does nothing, since SetEquipPart would drop the chosen
    // materials.
    if (!worn || slot == m_slot) return;
    if (worn->itemClass && worn->itemClass->canSmithing) {
        SetEquipPart(slot);
    } else {
        SetWord("UI_ENCHANT_NOT_CAN");
    }
}

// With all materials as the bag has them, and none of them chosen.
void CGameEnchantUI::SetEquipPart(int slot) {
    // Compared before m_slot is overwritten. Only a change of slot scrolls the list back.
    const bool isOther = slot != m_slot;
    m_slot = slot;
    // Piece() reads m_slot, so it can be asked only after the slot is set. A slot without a usable
    // piece then falls back to -1.
    const CItemInstance* piece = Piece();
    if (!piece) m_slot = -1;

    constexpr int kShineTag = 77;
    for (int i = 0; i < CEquipContainer::kSlotCount; ++i) {
        Widget& place = Get(kFirstSlot + i);
        place.RemoveChild(kShineTag);
        if (i == m_slot) AddEffect(place, kShiningFrame, "Animation3", At(place.Middle()).Tag(kShineTag));
    }

    m_materials.clear();
    if (piece) {
        // A piece is found only through the user, so GetUser() can't be null here.
        for (const int grid : FeedList(*GetUser())) {
            m_materials.push_back({grid, GetUser()->GetBags().GetItemWithGrid(grid)->itemId});
        }
        Get(kPieceIcon).RemoveChildren();
        Get(kPieceIcon).Add(CGameItemIcon::CreateItemIcon(piece->itemClass), At(Get(kPieceIcon).Middle()));
    }
    // The cells read m_materials by index, so the list is refilled only once the materials are
    // complete.
    m_list->Refill(m_materials.size());
    if (isOther) m_list->JumpToTop();
    for (const int tag : {kPiece, kPrices}) Show(tag, piece != nullptr);
    Show(kHint, !piece);
    Preview();
}

ItemCounts CGameEnchantUI::Chosen() const {
    ItemCounts chosen;
    for (const SMaterial& material : m_materials) {
        // Grids with the same item are added up: 5 from one and 3 from another make 8. Items with
        // nothing chosen get no entry, so an empty result means that nothing is chosen.
        if (material.Item() && material.chosen > 0) chosen[material.itemId] += material.chosen;
    }
    return chosen;
}

// Shows the piece after the enchantment.
void CGameEnchantUI::Preview() {
    const CItemInstance* piece = Piece();
    // The experience goes into a copy, and the real piece keeps its level until the server
    // answers.
    m_preview = piece ? ItemSystem()->CreateItemFromExist(*piece) : nullptr;
    if (!m_preview || !m_preview->equip) return;

    int64_t fed = 0;
    const ItemCounts chosen = Chosen();
    // Summed in 64 bits and capped below, because the total is later handled as a 32-bit number.
    for (const auto& [itemId, count] : chosen) fed += int64_t{ItemSystem()->GetItemBaseClass(itemId)->feedExp} * count;
    uint32_t used = static_cast<uint32_t>(std::min<int64_t>(fed, INT32_MAX));
    // Kept because the next call lowers used to what the piece could take. Of 6000 offered and
    // 4500 used, 1500 are passed to ShowPrices as overflow.
    const uint32_t offered = used;
    ItemSystem()->AddEquipSmithingExp(GetUser(), m_preview.get(), used);

    const int level = m_preview->equip->level;
    const std::string& name = m_preview->itemClass->name;
    SetText(kName, level > 0 ? FormatText("%s +%d", name, level) : name);
    // Green as soon as the chosen materials would raise the level.
    Get(kName).SetColor(level > piece->equip->level ? kAddedColor : kWhite);
    FitWidth(Get(kName), kNameWidth);
    Get(kAttributes).RemoveChildren();
    Get(kAttributes)
        .Add(disPlayPro(m_preview.get(), {255, 212, 166}, kWhite, kAddedColor, 20, 5),
             At(0, Get(kAttributes).Height()).Anchor(kTopLeft));
    ShowExp();
    ShowPrices(chosen, static_cast<int>(offered - used));
}

void CGameEnchantUI::ShowExp() {
    if (IsAtTop(*m_preview)) {
        SetText(kExp, LanStringFind("EQUIP_ENCHANT_MAX"));
        return Get<LoadingBar>(kBar).SetPercent(100);
    }
    SExprContent context(GetUser());
    // The expression is worked out for the copy, so the need is that of the level it would reach,
    // not of the present one.
    context.item = m_preview.get();
    const int need = GameExpr()->GetExprInteger(m_preview->equip->equipClass->needExp, context);
    // With no positive need the text stays empty and the bar full, which also avoids dividing by
    // zero. Otherwise 150 of 600 gives 25 percent.
    SetText(kExp, need > 0 ? FormatText("%'d/%'d", int{m_preview->equip->exp}, need) : std::string());
    Get<LoadingBar>(kBar).SetPercent(need > 0 ? m_preview->equip->exp * 100.f / need : 100);
}

// Materials that the piece can't use aren't charged. The player must still have enough for everything chosen. Diamonds
// raise the piece as it is, whatever materials are chosen.
void CGameEnchantUI::ShowPrices(const ItemCounts& chosen, int overflow) {
    int gold = 0;
    const bool paysGold = ItemSystem()->CheckCanSmith(GetUser(), Piece(), chosen, &gold);
    // needGold is the price of one point of experience: with 12000 gold for everything chosen, an
    // overflow of 1500 and a needGold of 2, the price shown is 9000.
    SetText(kGold, FormatText("%'d", gold - overflow * m_preview->equip->equipClass->needGold));
    // A check that fails with no gold to pay has failed for something other than money, so a price
    // of 0 isn't shown as lacking.
    SetPrice(Get(kGold), paysGold || gold < 1);

    int diamonds = 0;
    const bool paysDiamonds = ItemSystem()->CheckOneKeySmith(GetUser(), Piece(), &diamonds);
    SetText(kDiamonds, FormatText("%'d", diamonds));
    SetPrice(Get(kDiamonds), paysDiamonds || diamonds < 1);
    Get({kPrices, kEnchant}).SetBright(paysGold && !chosen.empty());
    // Dim as well when there is nothing to pay for.
    Get({kPrices, kOneKey}).SetBright(paysDiamonds && diamonds > 0);
}

void CGameEnchantUI::FillMaterial(CWidgets& cell, int index) const {
    constexpr int kIcon = 1;
    constexpr int kMark = 2;
    const SMaterial& material = m_materials[index];
    const CItemInstance* item = material.Item();
    const Ref<CGameItemIcon> icon =
        CGameItemIcon::CreateItemIcon(item ? item->itemClass : nullptr, item ? item->count : 0, true);
    if (icon && material.chosen > 0) icon->setItemCount(item->count, material.chosen);
    cell.Replace(kIcon, icon);
    cell.Show(kMark, material.chosen > 0);
}

void CGameEnchantUI::TouchMaterial(int index) {
    const SMaterial& material = m_materials[index];
    const CItemInstance* item = material.Item();
    if (!item || !item->itemClass || !m_preview) return;

    int needed = 0;
    // Asked of the copy, so needed is the experience still missing after what is already chosen.
    ItemSystem()->CheckOneKeySmith(GetUser(), m_preview.get(), nullptr, &needed);
    // A material that is already chosen can still be opened when nothing more is needed, so that
    // its number can be lowered.
    if (needed <= 0 && material.chosen == 0) return SetWord("UI_ENCHANT_MAX_LEVEL");

    const int feedExp = item->itemClass->feedExp;
    // Rounds up, so that the last item may overshoot: with 250 needed and 100 from each, 3 more
    // can be chosen. With 2 chosen already the limit is 5, or the whole stack if that is smaller.
    // It needs a feedExp above 0.
    const int most = std::min(item->count, material.chosen + (needed + feedExp - 1) / feedExp);
    if (auto* asked = OpenWindow<CCountChooser>(kFuncEnchantItem)) {
        // Takes the grid's number and looks the window up again, since the window may have closed
        // and the list may have been rebuilt before the player answers.
        const auto choose = [grid = material.grid](int count) {
            if (CGameEnchantUI* opened = Opened()) opened->enchantItem(grid, count);
        };
        asked->Ask(CGameItemIcon::CreateItemIcon(item->itemClass), material.chosen, most, choose);
    }
}

// Takes the new total for the grid, not an addition to it. A grid that is no longer listed or
// holds another item changes nothing.
void CGameEnchantUI::enchantItem(int grid, int chosen) {
    for (SMaterial& material : m_materials) {
        if (material.grid == grid && material.Item()) material.chosen = std::clamp(chosen, 0, material.Item()->count);
    }
    m_list->Refill(m_materials.size());
    Preview();
}

void CGameEnchantUI::TouchEvent_Enchant() {
    int index = 0;
    const CItemInstance* piece = Piece();
    if (!piece || !Hero(&index)) return;
    const ItemCounts chosen = Chosen();
    int gold = 0;
    if (IsAtTop(*piece)) return SetWord("UI_ENCHANT_MAX_LEVEL");
    if (chosen.empty()) return SetWord("UI_ENCHANT_NOT_ITEM");
    // The full price counts here, including what would overflow. As in ShowPrices, a failure
    // without a price isn't blamed on gold.
    if (!ItemSystem()->CheckCanSmith(GetUser(), piece, chosen, &gold) && gold > 0)
        return SetWord("UI_ENCHANT_NOT_GOLD");
    // Sends the item counts, not the previewed result.
    Await(ItemSystem()->OnItemSmithing(chosen, m_slot, index));
}

void CGameEnchantUI::TouchEvent_OneKey() {
    int index = 0;
    CItemInstance* piece = Piece();
    if (!piece || !Hero(&index)) return;
    const int vipAbove = GetSpecialSetting("enchant", "onekeylv");
    const SVipInfo* vip = GetUser()->GetVipInfo();
    // The level must be above the setting: with a setting of 3, level 3 gets the tip and level 4
    // goes on.
    if (!vip || vip->level <= vipAbove) return ShowTip(FormatText(LanStringFind("UI_VIP_TIP"), vipAbove));
    if (IsAtTop(*piece)) return SetWord("UI_ENCHANT_MAX_LEVEL");
    if (!ItemSystem()->CheckOneKeySmith(GetUser(), piece)) return SetWord("UI_ENCHANT_NOT_DIAMOND");
    // The chosen materials play no part in this request.
    Await(ItemSystem()->OnItemKeySmithing(m_slot, index));
}

// The answer's event takes the mask away. Until then no second tap can pay again.
void CGameEnchantUI::Await(bool sent) {
    // Without a request there would be no answer to take the mask away.
    if (sent) Hud()->SetWaitingNode(create<CGameTaskTongXun>(CGameTaskTongXun::kUntilRemoved));
}

void CGameEnchantUI::showSuccess(int slot, bool rose) {
    SetWord("UI_ENCHANT_SUCCESS");
    // The player may have moved to another slot before the answer came, and its icon must not
    // celebrate.
    if (rose && slot == m_slot) LvUpAction(&Get(kPieceIcon));
}

// The enchanter says it, and falls silent after a while.
void CGameEnchantUI::SetWord(const char* key) {
    Widget& bubble = Get(kWord);
    SetText(kWordText, LanStringFind(key));
    // A fade still running from the former words would hide the new ones, and a finished one has
    // left the bubble invisible, hence the full opacity below.
    bubble.StopActions();
    bubble.SetOpacity(255);
    bubble.Run(act::Sequence({act::Wait(2), act::FadeOut(1.3f)}));
}

}  // namespace

// A slot of -1 opens the window without choosing a piece.
void ShowEnchant(uint32_t npcId, int slot) {
    if (auto* opened = OpenWindow<CGameEnchantUI>(kFuncEnchant)) opened->UpDateUI(npcId, slot);
}
