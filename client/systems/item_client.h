#pragma once

#include <cstdint>
#include <map>
#include <set>
#include <string>
#include <vector>

#include "common/protocol/item.h"
#include "common/systems/item/item_system.h"

extern qo_lib::QoEventDefine EVENT_CHANGE_CHIP;   // const SChangedChips*: an exchange has been answered
extern qo_lib::QoEventDefine CEV_ITEM_USED;       // uint32_t item id, int pieces: the server has used them
extern qo_lib::QoEventDefine CEV_EQUIPPED_FULLY;  // the hero has got all pieces of a one-key equip

// The game system "item" on the client: it asks the shared rules before it sends a request, and changes bag and
// equipment as the server says. A request that the rules refuse is not sent.
//
// "Hero index" is a place in the roster. It also remembers which items are new to the player, until the bag has shown
// them.
class CGameSysItemClt : public CGsItem {
    QO_CLASS(CGameSysItemClt)

public:
    bool Init(const qo_lib::QoIni& config) override;

    // Lowers the count to what may be used at once. "failed" is the place of the item's first false condition.
    bool SendUseItem(uint32_t itemId, int grid, int& count, int heroIndex = -1, int* failed = nullptr);
    bool SendUseExpItem(uint32_t itemId, const std::map<uint32_t, int>& heroes);  // pieces by the heroes' npc ids

    bool SendEquip(uint32_t itemId, int slot, int heroIndex) const;
    bool SendKeyEquip(int heroIndex) const;

    bool OnItemSynthesis(uint32_t itemId, int count) const;
    bool OnChipSynthesis(uint32_t chipId, int count) const;  // shows the player why not
    bool SendSellItem(uint32_t objId, int count) const;
    bool SendSellItem(const std::vector<uint32_t>& itemIds) const;  // all pieces of each

    bool OnItemSmithing(const ItemCounts& materials, int slot, int heroIndex) const;
    bool OnItemKeySmithing(int slot, int heroIndex) const;
    // Exchanges soul stones of one hero for those of another, or of a random one when the target is 0.
    bool OnChangeChip(int count, uint32_t npcId, uint32_t targetNpcId, EChangeChipError* error = nullptr) const;

    const std::set<uint32_t>& NewItems() const { return m_newItems; }
    void ForgetNewItems();

private:
    void NoteNew(uint32_t itemId, bool isNew);

    void RC_BagItemAdded(CGameUser& user, int32_t grid, SSentItem item);
    void RC_BagItemUpdate(CGameUser& user, int32_t grid, SSentItem item);
    void RC_BagItemRemoved(CGameUser& user, int32_t grid);
    void RC_HeroEquiped(uint8_t slot, uint8_t heroIndex, SSentItem item);
    void RC_Synthesis(uint8_t kind, uint32_t recipe);
    void RC_Sell();
    void RC_Smithing(const SSmithing& smithing);
    void RC_KeySmithing(uint8_t slot, uint8_t heroIndex, uint32_t enchantPoints);
    void RC_UseBack(uint32_t itemId, int32_t count);
    void RC_GetShow(const std::string& items, const std::string& counts);
    void RC_ExpItem(CGameUser& user);
    void RC_ChangeChip(const SChangedChips& changed);
    void RC_KeyEquip();

    std::set<uint32_t> m_newItems;
};

CGameSysItemClt* ItemSystem();  // null without a world
