#pragma once

#include <cstdint>
#include <vector>

#include "qo_lib/lua_object.h"

namespace qo_lib {
class QoLuaScript;
class QoPacket;
}  // namespace qo_lib

enum EShop : int {
    kGeneralShop,
    kMerchantShop,
    kTowerShop,
    kOrvikShop,
    kLbsShop,
    kPveOrvikShop,
    kFeatShop,
    kShopCount,
};

// One offer of a shop.
struct SShopInfo {
    uint32_t entryId = 0;  // names it in requests and replies
    uint32_t itemId = 0;
    int32_t amount = 0;
    uint8_t sold = 0;
    int32_t price = 0;  // these two are in no form
    int32_t costType = 0;
};

// One shop as one player sees it. Scripts fill it through addItem.
class CShop : public qo_lib::QoLuaObject<CShop> {
public:
    static constexpr const char* kLuaClass = "CShop";
    static bool StaticInitScript(qo_lib::QoLuaScript& script);

    explicit CShop(EShop type) : m_type(type) {}

    int GetShopType() const { return m_type; }
    void addItem(int itemId, int amount);
    void setItemPrice(int index, int price, int costType);
    void Clear() { entries.clear(); }

    // Null when there is no such entry.
    SShopInfo* GetShopInfo(int index);
    SShopInfo* GetShopInfo(uint32_t entryId, int* index);

    bool Serialize(qo_lib::QoPacket& packet);
    bool SerializeDatabase(qo_lib::QoPacket& packet);  // reading gives the entries new ids

    uint32_t lastRefreshTime = 0;
    uint32_t lastResetTime = 0;
    int32_t diamondRefreshes = 1;    // the number of the next refresh for diamonds, which decides its price
    std::vector<SShopInfo> entries;  // in the order in which they are shown

private:
    size_t SerializeHead(qo_lib::QoPacket& packet);  // gives the number of entries

    EShop m_type;
};
