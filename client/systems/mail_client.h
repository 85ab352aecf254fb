#pragma once

#include "common/protocol/mail.h"
#include "common/systems/mail/mail_system.h"
#include "common/world/events.h"

extern qo_lib::QoEventDefine CEV_MAILS;          // the mailbox has changed
extern qo_lib::QoEventDefine CEV_MAIL_REPLACED;  // so has one mail in it, as when its gifts have been taken
extern qo_lib::QoEventDefine CEV_MAIL_READ;      // SMail*: the server knows that the player is reading it

// The game system "mail" on the client: the player's mailbox as the server has sent it, and the player's requests. A
// request about a mail that doesn't exist isn't sent.
class CGameSystemMail_Clt : public CGameSystemMail {
    QO_CLASS(CGameSystemMail_Clt)

public:
    bool Init(const qo_lib::QoIni& config) override;

    const SUserMail& GetMails() const { return m_box; }
    const SMail* FindMail(uint64_t mailId) { return m_box.FindMail(mailId); }

    bool ReadMail(uint64_t mailId);
    bool DelMail(uint64_t mailId);
    bool GetMailAccessory(uint64_t mailId, SMailTake::EKind kind = SMailTake::kAll, uint32_t itemKey = 0);
    bool OneKeyDelMail();  // false when there is nothing to delete

private:
    void RC_Update(SUserMail box);
    void RC_UpdateOne(EMailChange change, SMail mail);
    void RC_SendMailRet(int32_t) {}
    void RC_Read(uint64_t mailId, uint32_t limitTime);
    void RC_OneKeyDel() {}  // it only ends the wait

    SUserMail m_box;
};

CGameSystemMail_Clt* SysMail_Clt();  // null without a world
