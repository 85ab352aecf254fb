/*
 * Holds a player's progress at the pond, reads shell descriptions from the script and stores the
 * progress in the player's record. Load and Save both go through Serialize, so one list of fields
 * serves both directions. Changing the order of those fields or the key makes stored records
 * unreadable or impossible to find.
 */
#include "common/systems/pond/user_pond.h"

#include "common/model/record/record_io.h"
#include "common/model/record/stored_fields.h"
#include "common/world/game_host.h"
#include "qo_lib/log.h"
#include "qo_lib/lua.h"

using qo_lib::QoPacket;

namespace {
constexpr const char* kKey = "pond";
}

bool CUserPond::GetCurShellData(int shell, SShellData& data) {
    if (!GameScript()) return false;
    qo_lib::QoLuaTable table;
    // Call returns an error text, or null on success. The data is filled only after that, so a
    // failure leaves it as it was.
    if (const char* error = GameScript()->Call("GetShellData", "i:t", shell, &table)) {
        qo_lib::qoLog().Error("Explore::GetShellData script error: %s", error);
        return false;
    }
    data.lostMin = static_cast<uint8_t>(table["lostmin"].ToInt());
    data.lostMax = static_cast<uint8_t>(table["lostmax"].ToInt());
    data.rate = static_cast<float>(table["rate"].ToNumber());
    data.currency = table["restype"].ToInt();
    data.price = table["needcount"].ToInt();
    data.itemType = table["itemtype"].ToInt();
    return true;
}

void CUserPond::NextShellIdx() {
    lostCount = 0;
    // Shells run from 1 to 5: 4 is followed by 5, and 5 by 1.
    shellIndex = shellIndex < kShells ? shellIndex + 1 : 1;
}

void CUserPond::EverydayReset() {
    ResetShellIdx();
    resets = 0;
    dayCount = 0;
    purchases = 0;
    gotItems.clear();
}

void CUserPond::AddResetCount() {
    // Lowers the number of used resets, which raises CGsPondMgr::ResetsLeft by one while the VIP
    // limit isn't exceeded. Without the check, 0 would wrap to 255 used resets.
    if (resets > 0) --resets;
}

void CUserPond::AddEveryDayCount(int32_t count) {
    // Added in 64 bits, because an overflow of int32_t would be undefined behaviour.
    dayCount = static_cast<int32_t>(int64_t{dayCount} + count);
}

void CUserPond::AddGetItemData(int32_t itemId, uint8_t count) {
    gotItems.push_back({itemId, count});
    DropOldestItems();
}

void CUserPond::DropOldestItems() {
    // With 23 items the first three go. The size check is needed because with fewer than 20 the
    // end of the range would lie before the beginning.
    if (gotItems.size() > kMaxGotItems) gotItems.erase(gotItems.begin(), gotItems.end() - kMaxGotItems);
}

bool CUserPond::Serialize(QoPacket& packet) {
    uint8_t version = 0;
    packet << version << shellIndex << resets << lostCount << needLostCount << purchases << dayCount;
    SerializeList<uint8_t>(packet, gotItems, [&](GotItem& item) { packet << item.itemId << item.count; });
    // A stored list may be longer than the limit, so it is shortened after reading too.
    DropOldestItems();
    return !packet.IsError();
}

bool CUserPond::Load(qo_lib::QoDict& record) {
    return LoadBlock(record, kKey, "CUserPond::Load", [this](QoPacket& block) { Serialize(block); });
}

bool CUserPond::Save(qo_lib::QoDict& record) {
    return SaveBlock(record, kKey, "CUserPond::Save", [this](QoPacket& block) { Serialize(block); });
}
