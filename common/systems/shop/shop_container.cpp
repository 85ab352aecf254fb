/*
 * Makes a player's shops on demand, has scripts fill them, and carries them with the purchases and
 * login offer through packets and the stored record. Serialize is for sending, while Load and Save
 * share SerializeStored, so the stored order is written down once. The version passed along
 * decides which fields take part. The merchant functions at the end compare the player's arrival
 * time and VIP level with the settings.
 */
#include "common/systems/shop/shop_container.h"

#include "common/data/resources.h"
#include "common/model/record/record_io.h"
#include "common/model/record/stored_fields.h"
#include "common/model/user/user.h"
#include "common/world/game_host.h"
#include "qo_lib/ini.h"
#include "qo_lib/log.h"
#include "qo_lib/lua.h"

using qo_lib::qoLog;
using qo_lib::QoPacket;

qo_lib::QoEventDefine EVENT_SHOP_MAN_COME("EVENT_SHOP_MAN_COME", "p");
qo_lib::QoEventDefine EVENT_SHOP_MAN_LEAVE("EVENT_SHOP_MAN_LEAVE", "p");
qo_lib::QoEventDefine EVENT_SHOP_PACKAGE_INFO("EVENT_SHOP_PACKAGE_INFO", "p");

namespace {

constexpr const char* kKey = "shop";
// Load accepts versions 1 to this one. A new field needs a higher number and its own version
// check, or older records would be read out of step.
constexpr uint8_t kVersion = 5;

}  // namespace

CShop* CShopContainer::GetShop(int index) {
    if (!isEnableShop(index)) return nullptr;
    std::optional<CShop>& shop = m_shops[index];
    return shop ? &*shop : &shop.emplace(static_cast<EShop>(index));
}

// The script receives the shop itself and adds the items to it. The shop is emptied before the
// call, so after an error it no longer has its former entries.
bool CShopContainer::RefreshShop(int index) {
    CShop* shop = GetShop(index);
    if (!shop || !GameScript()) return false;
    shop->Clear();
    const char* error = GameScript()->Call("GetMerchantShop", "pi", shop, int{m_user.GetLevel()});
    if (error) qoLog().Error("CShopContainer::RefreshShop:GetMerchantShop error: %s", error);
    return !error;
}

bool CShopContainer::RefreshShopTwo(int index) {
    CShop* shop = GetShop(index);
    if (!shop || !GameScript()) return false;
    shop->Clear();
    qo_lib::QoLuaTable rows;
    if (const char* error = GameScript()->Call("GetShopItem", "ii:t", index, m_user.GetObjId(), &rows)) {
        qoLog().Error("CShopContainer::RefreshShopTwo GetShopItem error: %s", error);
        return false;
    }
    // Each row holds the item id and then the amount. Lua counts from 1, and the first nil row
    // ends the list.
    for (int row = 1; !rows[row].IsNil(); ++row) shop->addItem(rows[row][1].ToInt(), rows[row][2].ToInt());
    return true;
}

bool CShopContainer::Serialize(QoPacket& packet) {
    for (int index = 0; index < kShopCount; ++index) {
        if (!SerializePresence(packet, true) || !GetShop(index)->Serialize(packet)) continue;
        if (index == kMerchantShop && packet.IsReading() && IsMerchantStaying(m_user)) m_user.merchant.present = true;
    }
    // One version lower leaves out the login offer, which only version 5 includes.
    SerializePurchases(packet, kVersion - 1);
    // The offer still has its place in the packet, so an empty one is written there. A reader's
    // loginOffer therefore becomes empty.
    LoginOffer none;
    packet << (packet.IsWritting() ? none : loginOffer);
    return !packet.IsError();
}

void CShopContainer::SerializePurchases(QoPacket& packet, uint8_t version) {
    if (version >= 3) SerializeMap<uint16_t>(packet, packagesBought);
    if (version >= 4) packet << packageListVersion;
    if (version >= 5) packet << loginOffer;
}

void CShopContainer::SerializeStored(QoPacket& block, uint8_t version) {
    // Version 1 stored no count, so the number of shops is taken from kShopCount.
    const int count = version >= 2 ? static_cast<int>(SerializeCount<uint8_t>(block, kShopCount)) : kShopCount;
    for (int index = 0; index < count; ++index) {
        if (!SerializePresence(block, isEnableShop(index) && m_shops[index])) continue;
        // Its fields must be read all the same, or the next shop would start in the wrong place.
        CShop unknown(kShopCount);  // of a newer server: read and dropped
        (isEnableShop(index) ? *GetShop(index) : unknown).SerializeDatabase(block);
    }
    SerializePurchases(block, version);
}

bool CShopContainer::Load(qo_lib::QoDict& record) {
    QoPacket* block = FindBlock(record, kKey);
    // A player without a stored block is no error; the shops and purchases stay as they are.
    if (!block) return true;
    uint8_t version = 0;
    *block << version;
    if (version < 1 || version > kVersion) {
        qoLog().Error("[CShopContainer::Load] Serialize Error!");
        return false;
    }
    SerializeStored(*block, version);
    if (block->IsError()) qoLog().Error("[CShopContainer::Load] Serialize %d Error!", version);
    return !block->IsError();
}

bool CShopContainer::Save(qo_lib::QoDict& record) {
    QoPacket& block = BeginBlock();
    SerializeStored(WriteFields(block, kVersion), kVersion);
    if (block.IsError()) qoLog().Error("[CShopContainer::Save] Serialize %d Error!", kVersion);
    // A block with an error is not put into the record.
    return !block.IsError() && record.SetMemPacket(kKey, block);
}

bool IsMerchantStayingForGood(const CGameUser& user) {
    const int level = GetSpecialSetting("shopTime", "manforever");
    // The level must be above the setting: with manforever at 5, the merchant stays from level 6
    // on.
    return user.GetVipInfo() && user.GetVipLevel() > level;
}

int64_t GetMerchantStaySeconds() {
    const int minutes = GetSpecialSetting("shopTime", "manleave");
    // A setting of 30 gives 1800 seconds; zero or less falls back to an hour, 3600 seconds.
    return int64_t{minutes > 0 ? minutes : 60} * 60;
}

bool IsMerchantStaying(const CGameUser& user) {
    // Signed 64-bit arithmetic makes an arrival time ahead of the clock negative, which counts as
    // staying, instead of a huge number.
    const int64_t stayed = int64_t{GetServerTime()} - user.merchant.arrivalTime;
    return IsMerchantStayingForGood(user) || stayed <= GetMerchantStaySeconds();
}
