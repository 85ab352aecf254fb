/*
 * Turns the drops of a fallen enemy into gold on a counter and chests on the ground. A chest bears
 * kLyingTag until Open or CollectAll takes it, and both change the tag before anything else, so no
 * chest is counted twice. Open counts its chest when the item reaches the counter, CollectAll
 * counts all of them at once.
 */
#include "client/scene/battle/screen/chests.h"

#include <algorithm>

#include "client/scene/battle/screen/counters.h"
#include "client/scene/battle/screen/current_fight.h"
#include "client/ui/kit/text_tools.h"
#include "common/model/item/item_tables.h"
#include "common/systems/item/item_system.h"
#include "engine/pictures/sprite.h"

using namespace engine;

namespace {

constexpr int kLyingTag = 1;  // until it is tapped or collected
constexpr float kFlySeconds = 0.5f;
constexpr float kGap = 10;
constexpr float kMargin = 60;
constexpr Vec2 kFirstPlace{-50, 12};  // from the fallen
constexpr float kItemScale = 0.4f;

}  // namespace

CFightChests::CFightChests(CCounter& gold, CCounter& chests) : m_goldCounter(gold), m_chestCounter(chests) {
}

void CFightChests::ShowDropItem(const CGameNpc& enemy, Vec2 place) {
    if (!FightMap()) return;
    for (const SDropSlot& slot : FightMap()->GetDropSlots()) {
        if (slot.enemyId != static_cast<int32_t>(enemy.GetObjId())) continue;
        m_gold = WrapAdd(m_gold, slot.gold);
        m_goldCounter.Show(numToThreeString(m_gold));

        Vec2 target = place + kFirstPlace;
        for (const int itemId : slot.items) {
            if (itemId < 0) return;
            const CItemBaseClass* item = ItemSystem_Shared()->GetItemBaseClass(itemId);
            // Such an item gets no chest and leaves no gap in the row.
            if (!item || item->icon.empty()) continue;
            // An enemy that falls at x = 80 would have its first chest at 30. The clamp moves it
            // to 60, where it can be tapped.
            DropChest(item->icon, place, {std::clamp(target.x, kMargin, Width() - kMargin), target.y});
            target.x += FindFrame("box.png").GetSize().width + kGap;
        }
    }
}

void CFightChests::DropChest(const std::string& itemIcon, Vec2 from, Vec2 to) {
    auto& chest = Put<Sprite>(At(from).Tag(kLyingTag), "box.png");
    chest.Run(act::MoveTo(kFlySeconds, to));
    TouchListener& listener = chest.ListenToTouches();
    listener.swallows = true;
    // A touch is claimed just when it hits a lying chest, so others can still reach what is below.
    listener.began = [&chest](Touch& touch) { return chest.Tag() == kLyingTag && chest.IsHit(touch.point); };
    listener.ended = [this, &chest, itemIcon](Touch& touch) {
        // CollectAll may have taken the chest between the finger's going down and up, so the tag
        // is tested again.
        if (chest.Tag() == kLyingTag && chest.IsHit(touch.point)) Open(chest, itemIcon);
    };
}

void CFightChests::Open(Node& chest, const std::string& itemIcon) {
    chest.SetTag(kNoTag);
    auto& item = Put<Sprite>(At(chest.Position()).Scale(kItemScale), itemIcon);
    item.Run(act::Sequence(
        {act::MoveTo(kFlySeconds, m_chestCounter.Position()), act::Call([this] { Count(1); }), act::Remove()}));
    static_cast<Sprite&>(chest).SetFrame("box_open.png");
    chest.Run(act::Sequence({act::FadeOut(0.1f), act::Remove()}));
}

void CFightChests::CollectAll() {
    int collected = 0;
    for (const Ref<Node>& chest : Children()) {
        // Opened chests that still fade and items in flight are children too, and the tag keeps
        // them out.
        if (chest->Tag() != kLyingTag) continue;
        chest->SetTag(kNoTag);
        chest->Run(act::Sequence({act::MoveTo(kFlySeconds, m_chestCounter.Position()), act::Remove()}));
        ++collected;
    }
    if (collected > 0) Count(collected);
}

void CFightChests::Count(int chests) {
    m_collected += chests;
    m_chestCounter.Show(std::to_string(m_collected));
}
