#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "common/model/item/item.h"
#include "common/world/message.h"

// The messages of the game system "item". A "hero" is its position in the roster, and a "slot" one of the six of a
// hero's equipment.

inline constexpr char kItemSystemName[] = "item";

constexpr uint8_t kNoHeroIndex = 255;  // in a reply that refuses

// An item as a message's field. The sender names the item, and the receiver gets a copy.
class SSentItem {
public:
    SSentItem() = default;
    explicit SSentItem(const CItemInstance& item) : m_sent(&item) {}

    bool Serialize(qo_lib::QoPacket& packet) {
        if (packet.IsWritting()) return const_cast<CItemInstance*>(m_sent)->Serialize(packet);  // leaves it as it is
        copy = ReadItem(packet, &CItemInstance::Serialize);
        return copy != nullptr;
    }

    std::unique_ptr<CItemInstance> copy;

private:
    const CItemInstance* m_sent = nullptr;
};

struct SItemPile {
    bool Serialize(qo_lib::QoPacket& packet) { return !(packet << itemId << count).IsError(); }

    uint32_t itemId = 0;
    int32_t count = 0;
};
using SItemPiles = Rows<int32_t, SItemPile>;

using SIdList = Rows<int32_t, uint32_t>;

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

    EKind kind = kRandom;
    std::vector<SItemPile> chips;  // one for a directed exchange
};

namespace s2c_item {
template <class... Fields>
using Message = SystemMessage<kItemSystemName, Fields...>;

constexpr Message<int32_t, SSentItem> kBagItemAdded{101};       // grid
constexpr Message<int32_t, SSentItem> kBagItemUpdate{102};      // grid
constexpr Message<int32_t> kBagItemRemoved{103};                // grid
constexpr Message<uint8_t, uint8_t, SSentItem> kEquipped{104};  // slot, hero
constexpr Message<uint8_t, uint32_t> kSynthesised{106};         // the recipe's type, its id
constexpr Message<> kSold{107};
constexpr Message<SSmithing> kSmithed{108};
constexpr Message<uint8_t, uint8_t, uint32_t> kSmithedFully{109};  // slot, hero, enchant points
constexpr Message<uint32_t, int32_t> kUsed{110};                   // item id, pieces
constexpr Message<std::string, std::string> kShowGained{111};      // item ids, counts; both separated by ';'
constexpr Message<> kExpItemsUsed{112};
constexpr Message<SChangedChips> kChipsChanged{113};
constexpr Message<> kEquippedFully{114};
}  // namespace s2c_item

namespace c2s_item {
template <class... Fields>
using Request = SystemRequest<kItemSystemName, Fields...>;

constexpr Request<SItemUse> kUse{101};
constexpr Request<uint32_t, int32_t, int32_t> kEquip{102, s2c_item::kEquipped};  // item id, slot, hero
constexpr Request<uint32_t, int32_t> kSynthesise{103, s2c_item::kSynthesised, ERefusal::kByMessage};  // recipe, pieces
constexpr Request<uint32_t, int32_t> kSynthesiseChips{kSynthesise.id};  // the same, but the player needn't wait
constexpr Request<uint32_t, int32_t> kSell{104};                        // object id, pieces
constexpr Request<uint8_t, uint8_t, SItemPiles> kSmith{105};            // slot, hero, materials
constexpr Request<uint8_t, uint8_t> kSmithFully{106};                   // slot, hero
constexpr Request<SIdList> kSellAll{107};                               // item ids, each with all its pieces
constexpr Request<SExpItemUse> kUseExpItems{108, s2c_item::kExpItemsUsed};
constexpr Request<int32_t, uint32_t, uint32_t> kChangeChip{109};        // times, npc id, target's npc id or 0
constexpr Request<int32_t> kEquipFully{110, s2c_item::kEquippedFully};  // hero
}  // namespace c2s_item
