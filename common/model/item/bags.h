#pragma once

#include <array>
#include <cstdint>
#include <memory>

#include "common/model/item/item.h"
#include "qo_lib/event.h"

namespace qo_lib {
class QoDict;
}

class CGameNpc;
class CGameUser;
enum EITEM_BAG_TYPE : int;

extern qo_lib::QoEventDefine EVENT_ITEM_BAGITEM_BEFORE_ADD;     // user, item, reason
extern qo_lib::QoEventDefine EVENT_ITEM_BAGITEM_AFTER_ADD;      // user, grid, reason
extern qo_lib::QoEventDefine EVENT_ITEM_BAGITEM_UPDATE;         // user, grid, reason
extern qo_lib::QoEventDefine EVENT_ITEM_BAGITEM_BEFORE_REMOVE;  // user, grid, reason
extern qo_lib::QoEventDefine EVENT_ITEM_BAGITEM_AFTER_REMOVE;   // user, grid, reason

// Numbered grids, which are empty or own one item each, and functions to search and count them.
class CBag {
public:
    static constexpr int kGridCount = 2048;

    static bool IsGridValid(int grid) { return grid >= 0 && grid < kGridCount; }

    CItemInstance* GetItemWithGrid(int grid) const { return IsGridValid(grid) ? m_grids[grid].get() : nullptr; }
    CItemInstance* GetItemWithObjID(uint32_t objId, int* grid = nullptr) const;
    CItemInstance* GetItemWithIndex(uint32_t itemId, int* grid = nullptr) const;  // the first item with that id

    int GetBagSize() const { return m_itemCount; }   // grids in use
    int GetItemCount(uint32_t itemId) const;         // pieces
    int GetEBTItemCount(EITEM_BAG_TYPE page) const;  // grids in use on that page

    bool CheckAddItem(const CItemInstance& item) const;
    bool CheckAddItem(uint32_t itemId, int count) const;
    bool CheckCanAddItem() const;  // a grid is free and no stack is full

    void ClearBag();

protected:
    CBag() = default;
    ~CBag();

    int FindEnbleGrid(const CItemInstance& item) const;  // its stack, else the first empty grid, else -1
    std::unique_ptr<CItemInstance> SetItem(std::unique_ptr<CItemInstance> item, int grid);  // returns the old one

private:
    template <class Test>
    CItemInstance* Find(const Test& test, int* grid = nullptr) const;
    const CItemInstance* FindStack(const CItemInstance& item, int* grid = nullptr) const;
    void Count(const CItemInstance* item, int change);

    std::array<std::unique_ptr<CItemInstance>, kGridCount> m_grids;
    std::array<int, 8> m_typeCounts{};
    int m_itemCount = 0;
};

// A bag that merges stackable items and tells its subclass about every change, except clearing and reading.
//
// An item that is refused stays with the caller. Pieces that don't fit into a stack are lost, so call CheckAddItem
// first.
class CBags : public CBag {
public:
    virtual ~CBags() = default;

    bool AddItem(std::unique_ptr<CItemInstance>&& item, EItemLog reason, int* grid = nullptr, bool* isNew = nullptr);
    bool PushItem(std::unique_ptr<CItemInstance>&& item, int grid, EItemLog reason);  // onto an empty grid
    bool ReplaceItem(std::unique_ptr<CItemInstance>&& item, int grid, EItemLog reason);
    std::unique_ptr<CItemInstance> RemoveItem(int grid, EItemLog reason);
    bool SubItemCount(uint32_t itemId, int count, EItemLog reason);  // all of them or none

    bool Serialize(qo_lib::QoPacket& packet);
    bool SerializeDatabase(qo_lib::QoPacket& packet);

private:
    virtual void BeforeAddItem(CItemInstance& /*item*/, EItemLog /*reason*/) {}
    virtual void AfterAddItem(int /*grid*/, EItemLog /*reason*/) {}
    virtual void UpdateBagItem(int /*grid*/, EItemLog /*reason*/) {}
    virtual void BeforeRemoveItem(int /*grid*/, EItemLog /*reason*/) {}
    virtual void AfterRemoveItem(int /*grid*/, EItemLog /*reason*/) {}

    bool SerializeGrids(qo_lib::QoPacket& packet, ItemForm form);
};

// The player's bag, whose changes are events.
class CBagMgr : public CBags {
public:
    explicit CBagMgr(CGameUser* user) : m_user(user) {}

    void Destroy() { ClearBag(); }

    bool SaveBag(qo_lib::QoDict& record);
    bool LoadBag(qo_lib::QoDict& record);

    // Lowers the count to the number that can be used at once. "failed" is the index of the item's first condition that
    // isn't met.
    bool checkUseItem(uint32_t itemId, int grid, int& count, CGameNpc* hero, int* failed = nullptr) const;

private:
    void BeforeAddItem(CItemInstance& item, EItemLog reason) override;
    void AfterAddItem(int grid, EItemLog reason) override;
    void UpdateBagItem(int grid, EItemLog reason) override;
    void BeforeRemoveItem(int grid, EItemLog reason) override;
    void AfterRemoveItem(int grid, EItemLog reason) override;

    void SerializeBlock(qo_lib::QoPacket& block);

    CGameUser* const m_user;
};
