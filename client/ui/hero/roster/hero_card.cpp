/*
 * Fills the widgets of one hero card, found by their tags in a copy of a layout sample. A hero of
 * the player gets a head, job, name and a picture or mark in each equipment slot, while another
 * hero gets a table entry's head and name and the progress of its soul stones. Both ways return
 * early when the hero can't be found, which leaves the copy as it was. Neither keeps any state, so
 * a changed hero needs its card filled again.
 */
#include "client/ui/hero/roster/hero_card.h"

#include "client/systems/hero_client.h"
#include "client/ui/kit/hero_head.h"
#include "client/ui/kit/slot_state.h"
#include "client/ui/kit/text_tools.h"
#include "client/ui/kit/ui_text.h"
#include "common/data/npc_table.h"
#include "common/model/creature/npc.h"
#include "common/model/item/bags.h"
#include "common/model/item/equipment.h"
#include "common/model/item/item_tables.h"
#include "common/model/user/user.h"
#include "common/systems/hero/hero_container.h"
#include "common/systems/item/item_system.h"
#include "common/world/game_host.h"
#include "engine/pictures/nine_slice.h"
#include "engine/pictures/sheets.h"
#include "engine/pictures/sprite.h"
#include "engine/widgets/loading_bar.h"

using namespace engine;

namespace {

// clang-format off
enum WidgetTag {
    kGround = 14, kHead = 100, kPlate = 55, kJob = 34, kName = 35, kFirstSlot = 201,
    kNote = 36, kSoulsRim = 10, kSoulsBar = 5, kSoulsCount = 6,
};
// clang-format on

constexpr float kRoomForName = 186;
// Compared with the campType of the hero's table entry; it only chooses between the two grounds
// for locked heroes.
constexpr int kCampOfOthers = 2;

// The card marks a piece that is still to be made by whether the hero could then wear it.
bool CanWearOnceMade(CGameNpc& hero, int slot) {
    // The piece exists only for this check: it is made from the slot's equip index, lent to
    // CheckEquip as a plain pointer and destroyed on return.
    const std::unique_ptr<CItemInstance> piece = ItemSystem_Shared()->CreateItem(hero.Equipment().GetEquipIndex(slot));
    return hero.Equipment().CheckEquip(piece.get(), slot, false);
}

// A worn piece shows its icon, scaled by width: one 68 wide gets 34 / 68 = 0.5. A piece without an
// item class, or whose icon has no frame, leaves the slot blank.
void ShowSlot(Node& frame, CGameNpc& hero, int slot) {
    constexpr float kPictureSize = 34;
    constexpr float kMarkScale = 0.7f;
    if (const CItemInstance* piece = hero.Equipment().GetEquip(slot)) {
        if (!piece->itemClass) return;
        const Frame picture = FindFrame(piece->itemClass->icon);
        if (picture) frame.Put<Sprite>(At(frame.Middle()).Scale(kPictureSize / picture.area.width), picture);
        return;
    }
    // From here on the slot is empty. A lacking piece gets no mark at all; otherwise the picture
    // tells whether the hero can wear it. The trial piece is created only for kSlotCanBeMade, as
    // the tests before it short-circuit.
    const EEquipState state = SlotState(*GetUser(), hero, slot);
    if (state == kSlotLacking) return;
    const bool canWear = state == kSlotReady || (state == kSlotCanBeMade && CanWearOnceMade(hero, slot));
    frame.Put<Sprite>(At(frame.Middle()).Scale(kMarkScale), canWear ? "decorate_35.png" : "decorate_34.png");
}

}  // namespace

void FillOwnedCard(CWidgets& card, int heroIndex) {
    CGameNpc* hero = HeroAt(heroIndex);
    if (!hero || !hero->GetNpcInfo()) return;
    card.Replace(kHead, CStarLvHead::CreateHead(*hero, false));
    card.Get<ImageView>(kJob).SetFrame(GetRoleJobIcon(hero->GetNpcInfo()->job));
    Node& plate = card.Get(kPlate);
    if (Node* name = plate.Add(CreateNameNode(*hero), At(plate.Middle() + Vec2{14, 0}))) FitWidth(*name, kRoomForName);

    // Comes before the loop because ShowSlot then asks the same container about each slot.
    hero->Equipment().loadCanEquipIndex();
    // Slot widgets have consecutive tags, so slot 0 fills widget 201 and slot 1 fills 202. New
    // slots need tags that continue this run.
    for (int slot = 0; slot < CEquipContainer::kSlotCount; ++slot) ShowSlot(card.Get(kFirstSlot + slot), *hero, slot);
}

void FillOtherCard(CWidgets& card, const HeroItemInfo& info) {
    const SNpc* npc = ResFindNpc(static_cast<int>(info.npcId));
    if (!npc) return;
    const bool canCall = info.state == HeroItemInfo::kSummonable;
    // The reference is kept because the head still gets its shade and text, or its colour mask,
    // after it has been put into the card.
    const Ref<CHeroHead> head = CHeroHead::CreateHead(npc->head, 1, npc->campType, false);
    card.Replace(kHead, head);
    if (canCall) {
        // The text at Z 100 has to stay above the shade at Z 99, or the strip would cover it.
        const Placement below = At(head->Width() / 2, 2).Anchor(kBottom).Z(100);
        head->Put<NineSlice>(At(head->Width() / 2, 16).Z(99), "shade_15.png", Size{head->Width(), 28});
        FitWidth(head->Put<CGameUiText>(below, LanStringFind("HERO_CALL"), TextStyle(22, {0, 254, 69}).Outlined()),
                 head->Width());
    } else {
        constexpr Color kShaded{150, 150, 165};
        head->SetColorMask(kShaded);
    }
    card.Get<ImageView>(kGround).SetFrame(canCall                          ? "shade_14_call.png"
                                          : npc->campType == kCampOfOthers ? "shade_14_h.png"
                                                                           : "shade_14_s.png");
    card.Get<ImageView>(kJob).SetFrame(GetRoleJobIcon(npc->job));
    card.SetText(kName, npc->name);
    FitWidth(card.Get(kName), kRoomForName);

    // Without a hero system or a summoning entry the rim of the soul bar is hidden, and the
    // function ends before any count is written.
    const SCallHero* call = HeroSystem() ? HeroSystem()->FindCallHero(info.npcId) : nullptr;
    card.Show(kSoulsRim, call != nullptr);
    if (!call || !GetUser()) return;
    if (canCall) card.SetText(kNote, FormatText(LanStringFind("CALL_COST"), call->goldCount));
    const int owned = GetUser()->GetBags().GetItemCount(call->soulId);
    card.SetText(kSoulsCount, FormatText("%d/%d", owned, call->soulCount));
    // The casts keep the fraction: 15 of 30 stones give 0.5 and so 50 percent, where integers
    // would give 0. A requirement of zero counts as full, which also avoids dividing by zero.
    const float share = call->soulCount > 0 ? static_cast<float>(owned) / static_cast<float>(call->soulCount) : 1;
    card.Get<LoadingBar>(kSoulsBar).SetPercent(100 * share);
}
