/*
 * Keeps items in a row of numbered grids and tells listeners when they change. CBag does the
 * searching and counting, CBags wraps adding and removing in hooks and also reads and writes the
 * bag, and CBagMgr turns the hooks into events for its user. Items enter and leave through
 * SetItem, which keeps the grids, the page tallies and the number of used grids in step; ClearBag
 * resets all three itself. The searches depend on that number being exact.
 */
#include "common/model/item/bags.h"

#include <algorithm>
#include <numeric>

#include "common/expr/game_expression.h"
#include "common/model/creature/npc.h"
#include "common/model/item/item_tables.h"
#include "common/model/record/stored_fields.h"
#include "common/model/user/user.h"
#include "common/world/events.h"

using qo_lib::qoLog;
using qo_lib::QoPacket;

// The letters give the kind of each Broadcast argument in order, p for a pointer and i for a
// number. This event passes the item itself because it has no grid yet.
qo_lib::QoEventDefine EVENT_ITEM_BAGITEM_BEFORE_ADD("bag_item_before_add", "ppi");
qo_lib::QoEventDefine EVENT_ITEM_BAGITEM_AFTER_ADD("bag_item_after_add", "pii");
qo_lib::QoEventDefine EVENT_ITEM_BAGITEM_UPDATE("bag_item_update", "pii");
qo_lib::QoEventDefine EVENT_ITEM_BAGITEM_BEFORE_REMOVE("bag_item_before_remove", "pii");
qo_lib::QoEventDefine EVENT_ITEM_BAGITEM_AFTER_REMOVE("bag_item_after_remove", "pii");

namespace {

constexpr char kRecordKey[] = "bag";
constexpr uint8_t kStorageVersion = 1;

bool IsStackable(const CItemInstance& item) {
    return item.itemClass && item.itemClass->countable;
}

// The item must have a class. The sum is made in 64 bits, so a huge number of pieces can't wrap
// around and seem to fit.
bool HasRoom(const CItemInstance& stack, int pieces) {
    return int64_t{stack.count} + pieces <= stack.itemClass->maxCount;
}

}  // namespace

// The grids free their items in any case. To avoid the message, call ClearBag first, which CBagMgr
// does in Destroy.
CBag::~CBag() {
    if (m_itemCount > 0) qoLog().Error("[CBag::~CBag] error Destroy");
}

// Stops once it has seen m_itemCount items, so with items in grids 0 and 5 it doesn't look past
// grid 5. The loop has no other bound: a number above the grids in use would take it off the end
// of the array.
template <class Test>
CItemInstance* CBag::Find(const Test& test, int* grid) const {
    for (int place = 0, unseen = m_itemCount; unseen > 0; ++place) {
        CItemInstance* item = m_grids[place].get();
        if (!item) continue;
        --unseen;
        if (!test(*item)) continue;
        if (grid) *grid = place;
        return item;
    }
    return nullptr;
}

CItemInstance* CBag::GetItemWithObjID(uint32_t objId, int* grid) const {
    return Find([objId](const CItemInstance& item) { return item.objId == objId; }, grid);
}

CItemInstance* CBag::GetItemWithIndex(uint32_t itemId, int* grid) const {
    return Find([itemId](const CItemInstance& item) { return item.itemId == itemId; }, grid);
}

const CItemInstance* CBag::FindStack(const CItemInstance& item, int* grid) const {
    const CItemInstance* stack = IsStackable(item) ? GetItemWithIndex(item.itemId, grid) : nullptr;
    return stack && IsStackable(*stack) ? stack : nullptr;
}

// The first stack answers for a stackable id, since AddItem keeps merging into it. Other items
// count as one piece for each grid. An item without a class gives 0, so SubItemCount refuses it.
int CBag::GetItemCount(uint32_t itemId) const {
    const CItemInstance* first = GetItemWithIndex(itemId);
    if (!first || !first->itemClass) return 0;
    if (IsStackable(*first)) return first->count;
    return static_cast<int>(std::count_if(m_grids.begin(), m_grids.end(),
                                          [itemId](const auto& item) { return item && item->itemId == itemId; }));
}

// kBagGeneral adds up the pages numbered below it. Items without a class are on no page and show
// up only in GetBagSize.
int CBag::GetEBTItemCount(EITEM_BAG_TYPE page) const {
    if (page == kBagGeneral) return std::accumulate(&m_typeCounts[0], &m_typeCounts[kBagGeneral], 0);
    if (page == kBagAllChips) return m_typeCounts[kBagScrollChips] + m_typeCounts[kBagEquipmentChips];
    return page >= 0 && page < kBagTypeCount ? m_typeCounts[page] : 0;
}

bool CBag::CheckAddItem(const CItemInstance& item) const {
    const CItemInstance* stack = FindStack(item);
    return stack ? HasRoom(*stack, item.count) : m_itemCount < kGridCount;
}

bool CBag::CheckAddItem(uint32_t itemId, int count) const {
    CItemInstance wanted;
    wanted.SetItemId(itemId);
    wanted.count = count;
    if (!wanted.itemClass) return false;
    // The comparison is strict: with 2000 of the 2048 grids in use, 47 pieces pass and 48 don't.
    if (!IsStackable(wanted)) return count < kGridCount - m_itemCount;
    // With no stack yet, CheckAddItem asks only for a free grid, so the limit is tested here. With
    // maxCount 99 and 90 pieces held, 9 more pass and 10 don't.
    return count <= wanted.itemClass->maxCount && CheckAddItem(wanted);
}

bool CBag::CheckCanAddItem() const {
    const auto isFull = [](const CItemInstance& item) { return item.itemClass && !HasRoom(item, 1); };
    return m_itemCount < kGridCount && !Find(isFull);
}

// It doesn't ask items for their class, because a bag that is left when the world ends outlives the tables.
void CBag::ClearBag() {
    for (auto& item : m_grids) item.reset();
    m_typeCounts = {};
    m_itemCount = 0;
}

int CBag::FindEnbleGrid(const CItemInstance& item) const {
    if (int grid = 0; FindStack(item, &grid)) return grid;
    const auto empty = std::find(m_grids.begin(), m_grids.end(), nullptr);
    return empty == m_grids.end() ? -1 : static_cast<int>(empty - m_grids.begin());
}

// Adds, replaces or takes out, since Count ignores null on either side. The grid must be valid. An
// item's class must not change while it is in the bag, or the wrong page would lose one when it
// leaves.
std::unique_ptr<CItemInstance> CBag::SetItem(std::unique_ptr<CItemInstance> item, int grid) {
    Count(item.get(), 1);
    m_grids[grid].swap(item);
    Count(item.get(), -1);
    return item;
}

void CBag::Count(const CItemInstance* item, int change) {
    if (!item) return;
    m_itemCount += change;
    if (item->itemClass) m_typeCounts[item->itemClass->GetBagType()] += change;
}

// A hook may change the bag, so every operation checks again after calling one.
bool CBags::AddItem(std::unique_ptr<CItemInstance>&& item, EItemLog reason, int* grid, bool* isNew) {
    if (!item || FindEnbleGrid(*item) < 0) return false;
    BeforeAddItem(*item, reason);
    const int place = FindEnbleGrid(*item);
    if (place < 0) return false;

    CItemInstance* stack = GetItemWithGrid(place);
    if (grid) *grid = place;
    if (isNew) *isNew = !stack;
    if (stack) {
        stack->AddItemCount(item->count);
        // Success must leave the caller's pointer null. Merging doesn't move the item away, so it
        // is destroyed here.
        item.reset();
        UpdateBagItem(place, reason);
    } else {
        SetItem(std::move(item), place);
        AfterAddItem(place, reason);
    }
    return true;
}

bool CBags::PushItem(std::unique_ptr<CItemInstance>&& item, int grid, EItemLog reason) {
    if (!item || !IsGridValid(grid) || GetItemWithGrid(grid)) return false;
    BeforeAddItem(*item, reason);
    if (GetItemWithGrid(grid)) return false;
    SetItem(std::move(item), grid);
    AfterAddItem(grid, reason);
    return true;
}

// The same id is swapped in place and reported as one update. Another id means a removal and then
// an addition, and the old item is destroyed before PushItem starts, so false doesn't mean that
// the grid is unchanged.
bool CBags::ReplaceItem(std::unique_ptr<CItemInstance>&& item, int grid, EItemLog reason) {
    if (!item) return false;
    const CItemInstance* old = GetItemWithGrid(grid);
    if (old && old->itemId == item->itemId) {
        SetItem(std::move(item), grid);
        UpdateBagItem(grid, reason);
        return true;
    }
    RemoveItem(grid, reason);
    return PushItem(std::move(item), grid, reason);
}

// The first hook still finds the item in its grid. If that hook takes it out itself, nothing is
// left to return and the second hook is skipped.
std::unique_ptr<CItemInstance> CBags::RemoveItem(int grid, EItemLog reason) {
    if (!GetItemWithGrid(grid)) return nullptr;
    BeforeRemoveItem(grid, reason);
    std::unique_ptr<CItemInstance> item = SetItem(nullptr, grid);
    if (item) AfterRemoveItem(grid, reason);
    return item;
}

bool CBags::SubItemCount(uint32_t itemId, int count, EItemLog reason) {
    if (count <= 0 || GetItemCount(itemId) < count) return false;

    int grid = 0;
    CItemInstance* first = GetItemWithIndex(itemId, &grid);
    if (!IsStackable(*first)) {
        // Searches again each time, since hooks may change the bag. With the id in grids 2, 7 and
        // 9 and a count of 2, grids 2 and 7 are emptied.
        for (; count > 0 && GetItemWithIndex(itemId, &grid); --count) RemoveItem(grid, reason);
        return true;
    }
    first->SubItemCount(count);
    if (first->count > 0) {
        UpdateBagItem(grid, reason);
    } else {
        RemoveItem(grid, reason);
    }
    return true;
}

bool CBags::Serialize(QoPacket& packet) {
    int32_t itemCount = GetBagSize();  // the reading code counts by itself
    packet << itemCount;
    return SerializeGrids(packet, &CItemInstance::Serialize);
}

bool CBags::SerializeDatabase(QoPacket& packet) {
    return SerializeGrids(packet, &CItemInstance::SerializeDatabase);
}

// One loop serves both directions, because the packet's operator reads or writes. A grid's number
// isn't stored but follows from its position, so another kGridCount would change the format. A
// failed item sets the error flag that ends the loop, and the items read before it stay.
bool CBags::SerializeGrids(QoPacket& packet, ItemForm form) {
    if (packet.IsReading()) ClearBag();
    for (int grid = 0; grid < kGridCount && !packet.IsError(); ++grid) {
        CItemInstance* held = GetItemWithGrid(grid);
        uint8_t present = held != nullptr;
        packet << present;
        if (held) {
            (held->*form)(packet);
        } else if (present) {
            SetItem(ReadItem(packet, form), grid);
        }
    }
    return !packet.IsError();
}

bool CBagMgr::SaveBag(qo_lib::QoDict& record) {
    return SaveBlock(record, kRecordKey, "CBagMgr::SaveBag", [this](QoPacket& block) { SerializeBlock(block); });
}

bool CBagMgr::LoadBag(qo_lib::QoDict& record) {
    return LoadBlock(record, kRecordKey, "CBagMgr::LoadBag", [this](QoPacket& block) { SerializeBlock(block); });
}

void CBagMgr::SerializeBlock(QoPacket& block) {
    uint8_t version = kStorageVersion;  // there is only one, so the number that is read isn't checked
    SerializeDatabase(block << version);
}

// Lowers "count" to the smallest of the request, the formula's limit and the pieces held: 10
// asked, 5 allowed and 3 held give 3. It stays lowered when a condition fails. A refusal before
// the conditions leaves "failed" untouched.
bool CBagMgr::checkUseItem(uint32_t itemId, int grid, int& count, CGameNpc* hero, int* failed) const {
    CItemInstance* item = GetItemWithGrid(grid);
    if (count <= 0 || !item || item->itemId != itemId || !m_user) return false;
    const CItemBaseClass* itemClass = item->itemClass;
    if (!itemClass || itemClass->useType != CItemBaseClass::kUseFromBag) return false;
    if (m_user->GetLevel() < itemClass->minLevel) return false;

    SExprContent context(m_user);
    if (hero) context.target = hero;
    context.item = item;
    const int most = GameExpr()->GetExprInteger(itemClass->releaseMaxItem, context);
    if (most <= 0) return false;
    count = std::min({count, most, GetItemCount(itemId)});
    if (count < 1) return false;

    // The conditions are judged for the lowered number, so this must follow the limits.
    context.multiplier = count;
    return GameExpr()->GetExprListBool(itemClass->releaseConditions, context, failed);
}

void CBagMgr::BeforeAddItem(CItemInstance& item, EItemLog reason) {
    Broadcast(EVENT_ITEM_BAGITEM_BEFORE_ADD, m_user, &item, reason);
}

void CBagMgr::AfterAddItem(int grid, EItemLog reason) {
    Broadcast(EVENT_ITEM_BAGITEM_AFTER_ADD, m_user, grid, reason);
}

void CBagMgr::UpdateBagItem(int grid, EItemLog reason) {
    Broadcast(EVENT_ITEM_BAGITEM_UPDATE, m_user, grid, reason);
}

void CBagMgr::BeforeRemoveItem(int grid, EItemLog reason) {
    Broadcast(EVENT_ITEM_BAGITEM_BEFORE_REMOVE, m_user, grid, reason);
}

void CBagMgr::AfterRemoveItem(int grid, EItemLog reason) {
    Broadcast(EVENT_ITEM_BAGITEM_AFTER_REMOVE, m_user, grid, reason);
}
