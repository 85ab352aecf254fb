/*
 * Tests mail without a world or tables: which mails a bulk deletion may take, how long texts may
 * be, and whether a mail survives being stored. The two helpers build mails that differ only in id
 * and in whether an item is attached.
 */
#include "common/systems/mail/mail_system.h"

#include <gtest/gtest.h>

#include "common/model/record/stored_fields.h"
#include "qo_lib/dict.h"

namespace {

SMail MailOf(uint64_t id) {
    SMail mail;
    mail.id = id;
    return mail;
}

SMail MailWithItem(uint64_t id) {
    SMail mail = MailOf(id);
    mail.accessory.items.push_back(std::make_unique<CItemInstance>());
    mail.accessory.items[0]->itemId = 2001;
    return mail;
}

TEST(Mail, OneKeyDeletionSparesWhatIsUnreadOrHoldsSomething) {
    SUserMail box;
    for (uint64_t id = 1; id <= 4; ++id) EXPECT_TRUE(box.AddMail(id == 2 ? MailWithItem(id) : MailOf(id)));
    // An id that is already in the box is refused.
    EXPECT_FALSE(box.AddMail(MailOf(4)));
    // Mail 1 is unread, 2 holds an item and 3 gets an amount, so each is spared for a reason of
    // its own and only 4 remains.
    for (SMail& mail : box.mails) mail.isRead = mail.id != 1;
    box.FindMail(3)->accessory.amounts[kMailPvePatches] = 1;
    EXPECT_EQ(CGameSystemMail::GetCanDelMail(box), std::vector<uint64_t>{4});
}

TEST(Mail, TextsAreCheckedByTheirBytes) {
    EXPECT_TRUE(CGameSystemMail::TitleCheck(std::string(60, 'a')));
    EXPECT_FALSE(CGameSystemMail::TitleCheck(std::string(61, 'a')));
    EXPECT_FALSE(CGameSystemMail::TitleCheck(""));
    // Unlike a title, the content may be empty.
    EXPECT_TRUE(CGameSystemMail::ContentCheck("") && CGameSystemMail::ContentCheck(std::string(1500, 'a')));
    EXPECT_FALSE(CGameSystemMail::ContentCheck(std::string(1501, 'a')));
}

TEST(Mail, IsStoredWithWhatCameInIt) {
    SMail mail = MailWithItem(7);
    mail.title = "Prize";
    mail.para1 = 8;
    mail.accessory.amounts = {1, 2, 3, 4};
    qo_lib::QoDict record;
    ASSERT_TRUE(mail.Save(record));
    SMail loaded;
    ASSERT_TRUE(loaded.Load(record));
    EXPECT_EQ(loaded.id, 7u);
    EXPECT_EQ(loaded.title, "Prize");
    EXPECT_EQ(loaded.para1, 8u);
    EXPECT_EQ(loaded.accessory.amounts, mail.accessory.amounts);
    EXPECT_EQ(loaded.accessory.items.at(0)->itemId, 2001u);

    // The first version had three amounts.
    ASSERT_TRUE(SaveBlock(record, "accessory", "test", [](qo_lib::QoPacket& block) {
        for (const uint8_t byte : {1, 0, 0, 0, 5, 0, 0, 0, 6, 0, 0, 0, 7, 0}) block.WriteByte(byte);
    }));
    SMail old;
    ASSERT_TRUE(old.Load(record));
    EXPECT_EQ(old.accessory.amounts, (std::array<uint32_t, kMailAmountCount>{5, 6, 7, 0}));
    EXPECT_TRUE(old.accessory.items.empty());

    record.RemoveValue("accessory");
    // An older block is accepted, but a record with no block at all is not.
    EXPECT_FALSE(SMail().Load(record));
}

}  // namespace
