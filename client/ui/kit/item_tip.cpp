/*
 * Builds the card that explains an item or a hero, and a smaller summary card of fixed size. Each
 * way to load the larger card ends in the overload for an item instance or for an SNpc, which
 * clears the card, makes a heading and a body and hands them to Stack. Stack sizes the card from
 * their heights and places them from the top. The heading is drawn reduced, so the helpers that
 * put texts beside it convert between the card's units and the heading's own.
 */
#include "client/ui/kit/item_tip.h"

#include <algorithm>

#include "client/ui/framework/rich_label.h"
#include "client/ui/framework/widgets.h"
#include "client/ui/kit/attribute_lines.h"
#include "client/ui/kit/card.h"
#include "client/ui/kit/hero_head.h"
#include "client/ui/kit/item_icon.h"
#include "client/ui/kit/item_intro.h"
#include "client/ui/kit/text_tools.h"
#include "client/ui/kit/ui_text.h"
#include "client/ui/kit/wearers.h"
#include "common/data/npc_table.h"
#include "common/expr/game_expression.h"
#include "common/model/creature/npc.h"
#include "common/model/item/bags.h"
#include "common/model/user/user.h"
#include "common/script/call_script.h"
#include "common/systems/item/item_system.h"
#include "engine/pictures/nine_slice.h"
#include "engine/pictures/sprite.h"

using namespace engine;

namespace {

constexpr float kWidth = 300;
constexpr float kMargin = 20;
constexpr float kTextWidth = kWidth - 2 * kMargin;
constexpr float kBodySize = 18;
constexpr float kHeadingScale = 0.8f;

const TextStyle kWriting(22, kTipColor);

bool IsEquipment(const CItemInstance& item) {
    return item.itemClass->GetBagType() == kBagEquipment;
}

// The texts beside the icon or head are its children, but at full size.
Size RoomBeside(const Node& heading) {
    // In the card's units. A heading of 100 x 100 leaves 260 - 110 * 0.8 = 172 in width and 90 *
    // 0.8 = 72 in height.
    return {kTextWidth - (heading.Width() + 10) * kHeadingScale, (heading.Height() - 10) * kHeadingScale};
}

CGameUiText& PutBeside(Node& heading, Vec2 corner, std::string text) {
    // A child's position is in the heading's own units, which are drawn at 0.8, so the offset
    // within the room is divided by that scale. The text's scale of 1.25 cancels the reduction in
    // the same way. The corner is also the anchor, so a text grows from its corner into the room.
    const Vec2 position = Vec2{heading.Width() + 10, 5} + RoomBeside(heading).At(corner) * (1 / kHeadingScale);
    return heading.Put<CGameUiText>(At(position).Anchor(corner).Scale(1 / kHeadingScale), std::move(text), kWriting);
}

// The name above; below it the level that it needs, and how many of the fragments for a whole the player has.
Ref<Node> ItemHeading(const CItemBaseClass& item) {
    const Ref<CGameItemIcon> icon = CGameItemIcon::CreateItemIcon(&item);
    if (!icon || !ItemSystem_Shared()) return nullptr;

    // The texts share this room, so their order matters: the count is placed first, the level gets
    // the width that is left beside it, and the name gets the height that is left above.
    const Size room = RoomBeside(*icon);
    Size taken;
    if (const SItemSynthesis* rule = ItemSystem_Shared()->GetChipSynthesis(item.id)) {
        // The count needs a player. Without one the heading is null, and LoadUI fails with it.
        if (!GetUser()) return nullptr;
        const int owned = GetUser()->GetBags().GetItemCount(item.id);
        taken = PutBeside(*icon, kBottomRight, FormatText("(%d/%d)", owned, rule->itemCounts[0])).GetSize();
    }
    if (item.minLevel > 1) {
        Text& need = PutBeside(*icon, kBottomLeft, FormatText("%s%d", LanStringFind("UI_NEED_LEVEL"), item.minLevel));
        taken.height = need.Height();
        FitText(need, {room.width - taken.width, taken.height});
    }
    FitText(PutBeside(*icon, kTopLeft, item.name), {room.width, room.height - taken.height});
    return icon;
}

// Sets lines to the number of text lines, from which LoadUI works out the padding below.
Ref<Node> ItemBody(CItemInstance& item, int& lines) {
    constexpr Color kGreen{0, 255, 0};
    if (IsEquipment(item)) return disPlayPro(&item, kTipColor, kGreen, kGreen, kBodySize, 5, &lines);

    SExprContent context(GetUser());
    context.item = &item;
    // The expressions are replaced in a copy, because the item class is shared by its items and
    // the result depends on this player and this item.
    std::string description = item.itemClass->intro;
    Expr_ReplaceStr(description, context);
    const Ref<CGameRichLabel> label = create<CGameRichLabel>();
    label->setText(std::move(description), kTipColor, MyFont, kBodySize, kTextWidth, 0);
    // Read after setText, since the number of lines depends on the text and its wrapping width.
    lines = label->GetLine();
    return label;
}

// The price is a child of the coin and lies outside its size, so Stack reckons with the height of
// the coin alone.
Ref<Node> PriceBar(const CItemBaseClass& item) {
    const Ref<Sprite> coin = create<Sprite>("decorate_03.png");
    const std::string price = Labelled(LanStringFind("ITEM_SELL_PRICE"), numToThreeString(item.sellValue));
    coin->Put<CGameUiText>(At(coin->GetSize().At(kRight)).Anchor(kLeft), price, kWriting);
    return coin;
}

// Hands the script one integer and takes two back, of which only the second is used. An unknown id
// or a failing script gives 0, which Overload shows as no step.
int ColorStepOf(int npcId) {
    const SNpc* npc = ResFindNpc(npcId);
    int color = 0;
    int step = 0;
    const bool answered = npc && CallScript("CSummary::GetColor script error: %s", "GetNpcColor", "i:ii",
                                            npc->defaultColorLevel, &color, &step);
    return answered ? step : 0;
}

}  // namespace

CGameItemTip::CGameItemTip() {
    SetAnchor(kMiddle);
}

bool CGameItemTip::LoadUI(CItemInstance* item, bool showHeroes) {
    constexpr int kFewestLines = 3;
    RemoveChildren();
    if (!item || !item->itemClass) return false;
    int lines = 0;
    // Both parts are made before anything is added, so the card is still empty if one of them is
    // missing.
    const Ref<Node> heading = ItemHeading(*item->itemClass);
    const Ref<Node> body = ItemBody(*item, lines);
    if (!heading || !body) return false;

    // A short text gets padding up to the height of three lines: one line adds 18 * 2 = 36, three
    // or more add nothing.
    Stack(heading, body, kBodySize * std::max(kFewestLines - lines, 0),
          IsForSale(*item->itemClass) ? PriceBar(*item->itemClass) : nullptr);
    // Has to follow Stack, because Height() is the card's final height only from then on.
    if (showHeroes && IsEquipment(*item))
        Add(HeroCanEquip(item->itemId, 0.6f), At(kWidth + 2, Height()).Anchor(kTopLeft));
    return true;
}

bool CGameItemTip::LoadUI(const SNpc* npc) {
    RemoveChildren();
    if (!npc) return false;
    const Ref<CHeroHead> head = CHeroHead::CreateHead(npc->head, npc->defaultColorLevel, npc->campType, false);
    FitText(PutBeside(*head, kTopLeft, npc->name), RoomBeside(*head));
    Stack(head, create<CGameUiText>(npc->description, kWriting.Wrapped(kTextWidth)), 0, nullptr);
    return true;
}

// A null hero becomes a null SNpc, for which the overload above clears the card and answers false.
bool CGameItemTip::LoadUI(const CGameNpc* hero) {
    return LoadUI(hero ? hero->GetNpcInfo() : nullptr);
}

bool CGameItemTip::LoadUI(uint32_t id, bool isHero, bool showHeroes) {
    if (isHero) return LoadUI(ResFindNpc(static_cast<int>(id)));
    // This item lives only until the call returns, so nothing that LoadUI builds may keep a
    // pointer to it.
    const std::unique_ptr<CItemInstance> sample = ItemSystem_Shared() ? ItemSystem_Shared()->CreateItem(id) : nullptr;
    return LoadUI(sample.get(), showHeroes);
}

// From the top: the heading, the body in a hollow that is higher by the padding, and the foot if there is one.
void CGameItemTip::Stack(const Ref<Node>& heading, const Ref<Node>& body, float padding, const Ref<Node>& foot) {
    constexpr float kGap = 5;
    const float headingHeight = heading->Height() * kHeadingScale;
    const Size hollowSize{kWidth, body->Height() + 10 + padding};
    // The 30 is 10 above the heading, a gap of 5 on either side of the hollow and 10 at the
    // bottom. A heading drawn 80 high, a body of 60 and a foot of 30 give 80 + 70 + 30 + 30 = 210.
    MakeCard(*this, {kWidth, headingHeight + hollowSize.height + (foot ? foot->Height() : 0) + 30});

    float top = Height() - 10;
    Add(heading, At(kMargin, top).Anchor(kTopLeft).Scale(kHeadingScale));
    top -= headingHeight + kGap;
    auto& hollow = Put<NineSlice>(At(kWidth / 2, top).Anchor(kTop), "decorate_119.png", hollowSize);
    // Centred in height, so the padding is split evenly above and below the body.
    hollow.Add(body, At(kMargin, hollow.Height() / 2).Anchor(kLeft));
    Add(foot, At(kMargin, top - hollow.Height() - kGap).Anchor(kTopLeft));
}

CSummary::CSummary() {
    SetAnchor(kMiddle);
    MakeCard(*this, {kWidth, 110});
}

Ref<CSummary> CSummary::CreateSummary(const std::string& title, const std::string& description, int npcId) {
    const Ref<CSummary> summary = create<CSummary>();
    summary->Overload(title, description, npcId);
    return summary;
}

void CSummary::Overload(const std::string& title, const std::string& description, int npcId) {
    enum Tag { kStep = 1, kTitle = 3, kDescription = 4 };
    // Only the tagged texts go, and the card's background stays. The step is a child of the title
    // and is removed with it.
    RemoveChild(kTitle);
    RemoveChild(kDescription);
    auto& heading = Put<CGameUiText>(At(kMargin, Height() - 32).Anchor(kLeft).Tag(kTitle), title, TextStyle(24));
    FitText(Put<CGameUiText>(At(kMargin, 64).Anchor(kTopLeft).Tag(kDescription), description), {kTextWidth, 54});

    const int step = ColorStepOf(npcId);
    if (step <= 0) return;
    // Starts 10 to the right of the title, so it depends on the width of the new text.
    const Placement behind = At(heading.Width() + 10, 12).Anchor(kLeft).Tag(kStep);
    heading.Put<CGameUiText>(behind, FormatText("+%d", step), TextStyle(24, {120, 25, 55}).Outlined(kTipColor));
}
