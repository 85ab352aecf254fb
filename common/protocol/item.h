#pragma once

#include <cstdint>
#include <vector>

#include "common/model/record/record_io.h"
#include "common/world/wire.h"

// The commands of the game system "item". "Item" is an item's network form; "hero index" is a place in the roster, and
// "slot" one of the six of a hero's equipment.

constexpr char kItemSystemName[] = "item";

struct SItemPile {
    bool Serialize(qo_lib::QoPacket& packet) { return !(packet << itemId << count).IsError(); }

    uint32_t itemId = 0;
    int32_t count = 0;
};

namespace c2s_item {
enum Id : int16_t {
    kUse = 101,          // SItemUse
    kEquip = 102,        // uint32 item id, int32 slot, int32 hero index
    kSynthesise = 103,   // uint32 recipe id, int32 count
    kSell = 104,         // uint32 object id, int32 count
    kSmith = 105,        // byte slot, byte hero index, SItemPiles
    kSmithFully = 106,   // byte slot, byte hero index
    kSellAll = 107,      // SIdList of item ids, each with all its pieces
    kUseExpItems = 108,  // SExpItemUse
    kChangeChip = 109,   // int32 count, uint32 npc id, uint32 target's npc id or 0
    kEquipFully = 110,   // int32 hero index
};
constexpr const char* SystemOf(Id) {
    return kItemSystemName;
}
}  // namespace c2s_item

namespace s2c_item {
enum Id : int16_t {
    kBagItemAdded = 101,    // int32 grid, item
    kBagItemUpdate = 102,   // int32 grid, item
    kBagItemRemoved = 103,  // int32 grid
    kEquipped = 104,        // byte slot, byte hero index, item
    kSynthesised = 106,     // byte recipe type, uint32 recipe id
    kSold = 107,            // nothing
    kSmithed = 108,         // SSmithing
    kSmithedFully = 109,    // byte slot, byte hero index, uint32 enchant points
    kUsed = 110,            // uint32 item id, int32 count
    kShowGained = 111,      // string item ids, string counts; both separated by ';'
    kExpItemsUsed = 112,    // nothing
    kChipsChanged = 113,    // SChangedChips
    kEquippedFully = 114,   // nothing
};
constexpr const char* SystemOf(Id) {
    return kItemSystemName;
}
}  // namespace s2c_item

constexpr uint8_t kNoHeroIndex = 255;  // in a reply that refuses

struct SItemPiles {
    bool Serialize(qo_lib::QoPacket& packet) {
        SerializeList<int32_t>(packet, entries);
        return !packet.IsError();
    }

    std::vector<SItemPile> entries;
};

struct SIdList {
    bool Serialize(qo_lib::QoPacket& packet) {
        SerializeList<int32_t>(packet, ids, [&packet](uint32_t& id) { packet << id; });
        return !packet.IsError();
    }

    std::vector<uint32_t> ids;
};

struct SItemUse {
    bool Serialize(qo_lib::QoPacket& packet) { return !(packet << itemId << grid << count << heroIndex).IsError(); }

    uint32_t itemId = 0;
    int32_t grid = 0;
    int32_t count = 0;
    int32_t heroIndex = -1;  // for an item that is used on a hero
};

// How the heroes share out the pieces of one item of experience. Each pile's id is a hero's npc id.
struct SExpItemUse {
    bool Serialize(qo_lib::QoPacket& packet) {
        packet << itemId;
        SerializeList<int32_t>(packet, heroes);
        return !packet.IsError();
    }

    uint32_t itemId = 0;
    std::vector<SItemPile> heroes;
};

struct SSmithing {
    bool Serialize(qo_lib::QoPacket& packet) {
        return !(packet << slot << heroIndex << level << exp << enchantPoints).IsError();
    }

    uint8_t slot = 0;
    uint8_t heroIndex = kNoHeroIndex;
    uint8_t level = 0;
    uint16_t exp = 0;
    uint32_t enchantPoints = 0;
};

// The soul stones that an exchange has given.
struct SChangedChips {
    enum EKind : uint8_t { kRandom = 0, kDirected = 1 };

    bool Serialize(qo_lib::QoPacket& packet) {
        packet << kind;
        if (kind == kRandom) {
            SerializeList<uint16_t>(packet, chips);
        } else {
            SerializeElements(packet, chips, kind == kDirected ? 1 : 0, [&packet](SItemPile& pile) { packet << pile; });
        }
        return !packet.IsError();
    }

    uint8_t kind = kRandom;
    std::vector<SItemPile> chips;  // one for a directed exchange
};
