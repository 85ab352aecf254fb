#pragma once

#include <cstdint>
#include <map>
#include <memory>

#include "common/model/item/item.h"
#include "common/model/item/item_tables.h"
#include "common/world/game_system.h"
#include "qo_lib/event.h"

class CGameCreature;
class CGameNpc;
class CGameUser;

extern qo_lib::QoEventDefine EVENT_ITEM_SYNTHESIS;  // the recipe's id, its type
extern qo_lib::QoEventDefine EVENT_ITEM_SELL;
extern qo_lib::QoEventDefine EVENT_ITEM_SMITHING;  // hero, slot, whether the level rose
extern qo_lib::QoEventDefine EVENT_ITEM_USE_EXP;   // user
extern qo_lib::QoEventDefine EVENT_ITEM_GET_SHOW;  // the player who opened a box, the box, id and count of its content

enum ESynthesisError { kSynthesisOk, kSynthesisLacksMaterial, kSynthesisLacksGold, kSynthesisLacksRoom };
enum EChangeChipError { kChangeChipOk, kChangeChipLacksDiamonds, kChangeChipUnlikeHeroes, kChangeChipLacksChips };

using ItemCounts = std::map<uint32_t, int>;  // pieces by item id

// Where the piece for one empty slot comes from when a hero is equipped in one go.
struct SKeyEquip {
    enum ESource { kFromBag, kSynthesised };

    int itemId = 0;
    ESource source = kFromBag;
};

// The game system "item": it owns the item tables, makes items, and holds the rules that client and server both check.
//
// No check changes the player. Counts may come straight from a request: a product that overflows is refused.
class CGsItem : public CGameSystemImp {
    QO_CLASS(CGsItem)

public:
    bool Init(const qo_lib::QoIni& config) override;

    const CItemBaseClass* GetItemBaseClass(uint32_t itemId) const { return FindRow(m_items, itemId); }
    std::optional<CItemEquip> GetItemEquip(uint32_t itemId) const;
    const SItemSynthesis* GetItemSynthesis(uint32_t itemId) const { return FindRow(m_syntheses, itemId); }
    const SItemSynthesis* GetChipSynthesis(uint32_t chipId) const;
    const std::vector<const CItemBaseClass*>& AllItems() const { return AllRows(m_items); }
    const std::vector<const SItemSynthesis*>& AllSyntheses() const { return AllRows(m_syntheses); }

    std::unique_ptr<CItemInstance> CreateItem(uint32_t itemId) const;
    std::unique_ptr<CItemInstance> CreateItemFromMemPacket(qo_lib::QoPacket& in) const;
    std::unique_ptr<CItemInstance> CreateItemFromMemPacketDatabase(qo_lib::QoPacket& in) const;
    std::unique_ptr<CItemInstance> CreateItemFromExist(const CItemInstance& item) const;  // a copy with ids of its own

    void OnEquipSmithing(CGameNpc* hero, int slot, int levelRose) const;
    void OnUseExpItem(CGameUser* user) const;

    // Using items. Count and "failed" are those of CBagMgr::checkUseItem.
    bool CheckUseItem(CGameCreature* user, uint32_t itemId, int grid, int& count, int heroIndex,
                      int* failed = nullptr) const;
    bool CheckUseItem(CGameCreature* user, uint32_t itemId, int grid, int& count, CGameNpc* hero,
                      int* failed = nullptr) const;
    bool CheckUseItemId(CGameCreature* user, uint32_t objId, int& count, int heroIndex) const;

    // Adds what making the item takes from the bag and the purse; missing materials are made in turn.
    bool GetSynthesisItem(CGameUser* user, uint32_t itemId, int count, ItemCounts& materials, int& gold) const;
    bool CheckItemSynthesis(CGameUser* user, uint32_t itemId, int count, const ItemCounts& materials, int gold,
                            ESynthesisError* error = nullptr) const;
    // "gold" is the available gold, which is reduced by the price.
    bool CheckChipSynthesis(CGameUser* user, const SItemSynthesis* rule, int& gold, int count,
                            ESynthesisError* error = nullptr) const;
    bool CheckChipSynthesis(CGameUser* user, uint32_t chipId, int& gold, int count,
                            ESynthesisError* error = nullptr) const;
    // Exchanges soul stones of one hero for those of another, or of a random one when the target is 0.
    bool CheckChangeChip(CGameUser* user, int count, uint32_t npcId, uint32_t targetNpcId,
                         EChangeChipError* error = nullptr) const;

    // Smithing.
    bool CheckEquipAddExp(CGameUser* user, const CItemInstance* item) const;
    bool CheckEquipAddExp(CGameUser* user, uint32_t heroObjId, int slot) const;
    void AddEquipSmithingExp(CGameUser* user, CItemInstance* item, uint32_t& exp) const;  // leaves what it used
    void subEquipSmithingExp(CGameUser* user, CItemInstance* item, uint32_t exp) const;
    bool CheckOneKeySmith(CGameUser* user, CItemInstance* item, int* diamonds = nullptr, int* exp = nullptr) const;
    bool CheckCanSmith(CGameUser* user, const CItemInstance* item, const ItemCounts& materials, int* gold = nullptr,
                       uint32_t* exp = nullptr) const;

    // Plans, by slot, how to fill a hero's empty slots. "affordable" is false when one stays empty because gold is
    // missing.
    bool GetOneKeyEquip(CGameUser* user, int heroIndex, std::map<int, SKeyEquip>& plan, int* gold = nullptr,
                        bool* affordable = nullptr) const;

private:
    bool LoadResource();

    // The bag is stored with its player.
    void OnUserSave(CGameUser* user, qo_lib::QoDict* record, bool* failed);
    void OnUserLoad(CGameUser* user, qo_lib::QoDict* record, bool* failed);

    std::unique_ptr<CGameResTableItem> m_items;
    std::unique_ptr<CGameResTableEquip> m_equips;
    std::unique_ptr<CGameResTableSynthesis> m_syntheses;
};

CGsItem* ItemSystem_Shared();  // null without a world
