#pragma once

#include <array>
#include <map>
#include <optional>

#include "common/systems/shop/shop.h"
#include "common/world/wire.h"
#include "qo_lib/event.h"

namespace qo_lib {
class QoDict;
}

class CGameUser;

// Each with the user.
extern qo_lib::QoEventDefine EVENT_SHOP_MAN_COME;
extern qo_lib::QoEventDefine EVENT_SHOP_MAN_LEAVE;
extern qo_lib::QoEventDefine EVENT_SHOP_PACKAGE_INFO;

// A player's seven shops, the gift packages that the player has bought, and the player's offer in the login shop.
class CShopContainer {
public:
    struct LoginOffer {
        bool Exists() const { return itemId != 0; }
        bool IsBought() const { return Exists() && closed == 1; }
        bool IsOpen() const { return Exists() && closed != 1; }
        int64_t FullPrice() const { return int64_t{unitPrice} * count; }

        bool Serialize(qo_lib::QoPacket& packet) {
            return !(packet << itemId << count << unitPrice << closed).IsError();
        }

        uint32_t itemId = 0;
        int32_t count = 0;
        int32_t unitPrice = 0;  // in diamonds
        uint8_t closed = 1;     // there is nothing to buy, or it is bought
    };

    explicit CShopContainer(CGameUser& user) : m_user(user) {}

    static bool isEnableShop(int index) { return index >= 0 && index < kShopCount; }
    CShop* GetShop(int index);  // made at its first use; null for a number that is no shop's

    // The two ways in which the scripts restock a shop.
    bool RefreshShop(int index);
    bool RefreshShopTwo(int index);

    bool Serialize(qo_lib::QoPacket& packet);  // without the login offer, which is sent separately
    bool Load(qo_lib::QoDict& record);
    bool Save(qo_lib::QoDict& record);

    std::map<uint32_t, uint32_t> packagesBought;  // how many, by package
    uint32_t packageListVersion = 0;              // of the list that these belong to
    LoginOffer loginOffer;

private:
    void SerializeStored(qo_lib::QoPacket& block, uint8_t version);
    void SerializePurchases(qo_lib::QoPacket& packet, uint8_t version);

    CGameUser& m_user;
    std::array<std::optional<CShop>, kShopCount> m_shops;
};

// Whether the travelling merchant's shop is open for this player: for a while or, above a VIP level, always.
bool IsMerchantStaying(const CGameUser& user);
bool IsMerchantStayingForGood(const CGameUser& user);
int64_t GetMerchantStaySeconds();
