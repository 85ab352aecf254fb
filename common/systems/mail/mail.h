#pragma once

#include <array>
#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "common/model/item/item.h"

namespace qo_lib {
class QoDict;
class QoPacket;
}  // namespace qo_lib

class CStoredFields;

enum EMailAmount { kMailGold, kMailDiamonds, kMailOrvikPatches, kMailPvePatches, kMailAmountCount };

// What comes with a mail. It owns its items; their object ids are the keys by which one of them is taken.
struct SMailA {
    bool IsEmpty() const;
    const CItemInstance* FindItem(uint32_t key) const;

    bool Serialize(qo_lib::QoPacket& packet);
    bool SerializeDatabase(qo_lib::QoPacket& packet);

    std::array<uint32_t, kMailAmountCount> amounts{};
    std::vector<std::unique_ptr<CItemInstance>> items;
};

// One mail. It has one owner, so a window that shows it only keeps its id.
struct SMail {
    bool CheckA() const { return !accessory.IsEmpty(); }  // whether anything is left to take

    bool Serialize(qo_lib::QoPacket& packet);
    bool Save(qo_lib::QoDict& record);
    bool Load(qo_lib::QoDict& record);

    uint64_t id = 0;
    uint64_t senderId = 0;  // 0 is the realm itself
    std::string senderName;
    uint64_t receiverId = 0;
    std::string receiverName;
    bool isRead = false;
    std::string title;
    std::string content;
    SMailA accessory;
    uint32_t limitTime = 0;  // when it expires, in server time
    uint32_t startTime = 0;
    uint32_t para1 = 0;  // these two never travel
    uint32_t para2 = 0;
    int32_t deleteAfterReading = 0;

private:
    void StoreFields(CStoredFields& fields);
};

// A player's mails, in the order of their arrival.
struct SUserMail {
    static constexpr size_t kMaxMails = 50;  // that travel

    SMail* FindMail(uint64_t id);
    bool AddMail(SMail&& mail);  // refuses a mail whose id already exists
    bool DelMail(uint64_t id);
    bool UpdateMailA(SMail&& mail);  // in place of the held one of its id

    bool Serialize(qo_lib::QoPacket& packet);

    std::vector<SMail> mails;
};
