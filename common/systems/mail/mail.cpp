/*
 * Moves mails through packets and stored records, and keeps a player's list of them. One function
 * serves both reading and writing, so the order of its fields is the format, and a change to it
 * affects both directions. Items have two forms, one for the network and one for the database.
 * Errors gather in the packet or in the stored fields and are asked for at the end.
 */
#include "common/systems/mail/mail.h"

#include <algorithm>

#include "common/model/record/record_io.h"
#include "common/model/record/stored_fields.h"
#include "qo_lib/log.h"

using qo_lib::QoPacket;

namespace {

constexpr uint8_t kAccessoryVersion = 2;  // the first had no patches of the PvE arena
constexpr char kAccessoryKey[] = "accessory";

void SerializeItems(QoPacket& packet, std::vector<std::unique_ptr<CItemInstance>>& items, ItemForm form) {
    SerializeList<uint8_t>(packet, items, [&](std::unique_ptr<CItemInstance>& item) {
        // When reading, a slot can still be empty and needs an item to read into. The form is a
        // member function, which picks the network or the database layout.
        if (!item) item = std::make_unique<CItemInstance>();
        (*item.*form)(packet);
    });
}

}  // namespace

bool SMailA::IsEmpty() const {
    return items.empty() && std::all_of(amounts.begin(), amounts.end(), [](uint32_t amount) { return amount == 0; });
}

const CItemInstance* SMailA::FindItem(uint32_t key) const {
    // Items are dereferenced unchecked, so the list must not hold null pointers.
    const auto found = std::find_if(items.begin(), items.end(), [key](const auto& item) { return item->objId == key; });
    return found == items.end() ? nullptr : found->get();
}

bool SMailA::Serialize(QoPacket& packet) {
    packet << amounts;
    SerializeItems(packet, items, &CItemInstance::Serialize);
    return !packet.IsError();
}

bool SMailA::SerializeDatabase(QoPacket& packet) {
    // Writing stores the current version; reading replaces it with the block's own, which then
    // decides what follows.
    uint8_t version = kAccessoryVersion;
    packet << version;
    if (version < 1 || version > kAccessoryVersion) packet.SetError();
    for (uint32_t& amount : amounts) {
        // The address tells which amount this is. A block of version 1 has no PvE patches, so that
        // amount is skipped and keeps the value it had, 0 in a new mail.
        if (version > 1 || &amount != &amounts[kMailPvePatches]) packet << amount;
    }
    SerializeItems(packet, items, &CItemInstance::SerializeDatabase);
    return !packet.IsError();
}

bool SMail::Serialize(QoPacket& packet) {
    packet << id << senderId << receiverId << senderName << receiverName << isRead << title << content;
    packet << limitTime << startTime << deleteAfterReading;
    // Only a flag travels for an empty accessory. Clearing it matters when reading into a used
    // mail, which would otherwise keep its old items.
    if (!SerializePresence(packet, CheckA())) {
        accessory = {};
    } else {
        accessory.Serialize(packet);
    }
    return !packet.IsError();
}

// Serves Save and Load alike; the mode of the fields decides the direction. The local variables
// give the record its columns when saving, and what is loaded into them is dropped: whether there
// is an accessory follows from its content.
void SMail::StoreFields(CStoredFields& fields) {
    bool hasAccessory = CheckA();
    bool deleted = false;  // a deleted mail isn't stored
    uint32_t deleteTime = 0;
    fields("mailid", id);
    fields("senderid", senderId);
    fields("recvid", receiverId);
    fields("sendername", senderName);
    fields("recvname", receiverName);
    fields("isread", isRead);
    fields("title", title);
    fields("content", content);
    fields("limittime", limitTime);
    fields("starttime", startTime);
    fields("haveaccessory", hasAccessory);
    fields.Form(kAccessoryKey, [this](QoPacket& block) { accessory.SerializeDatabase(block); });
    fields("deleted", deleted);
    fields("deletetime", deleteTime);
    fields("forcedeletetime", deleteTime);
    fields("para1", para1);
    fields("para2", para2);
    fields("bIsDel", deleteAfterReading);
}

bool SMail::Save(qo_lib::QoDict& record) {
    CStoredFields fields(record, CStoredFields::kSave, "SMail::Save");
    StoreFields(fields);
    return !fields.HasFailed();
}

bool SMail::Load(qo_lib::QoDict& record) {
    // A record without the accessory block is refused before a single field of the mail is
    // changed.
    if (!FindBlock(record, kAccessoryKey)) return false;
    CStoredFields fields(record, CStoredFields::kLoad, "SMail::Load");
    StoreFields(fields);
    return !fields.HasFailed();
}

// The pointer leads into the vector, so adding or deleting a mail can invalidate it.
SMail* SUserMail::FindMail(uint64_t id) {
    const auto found = std::find_if(mails.begin(), mails.end(), [id](const SMail& mail) { return mail.id == id; });
    return found == mails.end() ? nullptr : &*found;
}

bool SUserMail::AddMail(SMail&& mail) {
    if (FindMail(mail.id)) {
        qo_lib::qoLog().Error("SUserMail::AddMail Error: repeated");
        return false;
    }
    mails.push_back(std::move(mail));
    return true;
}

bool SUserMail::DelMail(uint64_t id) {
    const SMail* mail = FindMail(id);
    // The distance from the start of the array is the index to erase, 2 for the third mail. The
    // others keep their order.
    if (mail) mails.erase(mails.begin() + (mail - mails.data()));
    return mail != nullptr;
}

bool SUserMail::UpdateMailA(SMail&& mail) {
    SMail* held = FindMail(mail.id);
    // The whole mail is replaced, its text and flags included, not just the accessory.
    if (held) *held = std::move(mail);
    return held != nullptr;
}

bool SUserMail::Serialize(QoPacket& packet) {
    // When writing, the count is capped: of 60 mails the first 50 go out, and the ten that arrived
    // last stay behind.
    const size_t count = SerializeCount<int32_t>(packet, std::min(mails.size(), kMaxMails));
    SerializeElements(packet, mails, count, [&packet](SMail& mail) { mail.Serialize(packet); });
    return !packet.IsError();
}
