#include "client/systems/mail_client.h"

#include "client/core/game_client.h"
#include "common/world/world.h"

using qo_lib::QoPacket;

QO_DEFINE_CLASS(CGameSystemMail_Clt, CGameSystemMail, 0)

qo_lib::QoEventDefine CEV_MAILS("Mails", "");
qo_lib::QoEventDefine CEV_MAIL_REPLACED("MailReplaced", "");
qo_lib::QoEventDefine CEV_MAIL_READ("MailRead", "p");

CGameSystemMail_Clt* SysMail_Clt() {
    return FindSystem<CGameSystemMail_Clt>(kMailSystemName);
}

bool CGameSystemMail_Clt::Init(const qo_lib::QoIni& config) {
    using Self = CGameSystemMail_Clt;
    using namespace s2c_mail;
    static const Command<Self> kCommands[] = {
        {kBox, &Self::RC_Update, "s2c_mail_update"},
        {kChanged, &Self::RC_UpdateOne, "s2c_mail_update_one"},
        {kSent, &Self::RC_SendMailRet, "s2c_mail_sendmail_ret"},
        {kRead, &Self::RC_Read, "s2c_mail_read"},
        {kOneKeyDeleted, &Self::RC_OneKeyDel, "s2c_mail_onekey_del"},
    };
    RegisterCmd(this, kCommands);
    return CGameSystemMail::Init(config);
}

bool CGameSystemMail_Clt::ReadMail(uint64_t mailId) {
    return FindMail(mailId) && App()->SendPacket(WriteFields(BeginWriteCmd(Packet(), c2s_mail::kRead), mailId));
}

bool CGameSystemMail_Clt::DelMail(uint64_t mailId) {
    return FindMail(mailId) && App()->SendPacket(WriteFields(BeginWriteCmd(Packet(), c2s_mail::kDelete), mailId));
}

bool CGameSystemMail_Clt::GetMailAccessory(uint64_t mailId, SMailTake::EKind kind, uint32_t itemKey) {
    const SMail* mail = FindMail(mailId);
    if (!mail || !mail->CheckA()) return false;
    if (kind == SMailTake::kOneItem && !mail->accessory.FindItem(itemKey)) return false;
    const SMailTake take{mailId, kind, itemKey};
    return App()->SendPacket(WriteFields(BeginWriteCmd(Packet(), c2s_mail::kTake), take));
}

bool CGameSystemMail_Clt::OneKeyDelMail() {
    return !GetCanDelMail(m_box).empty() &&
           App()->SendPacket(BeginWriteCmd(Packet(), c2s_mail::kOneKeyDelete), s2c_mail::kOneKeyDeleted);
}

int CGameSystemMail_Clt::RC_Update(QoPacket& in) {
    SUserMail box;
    if (!box.Serialize(in)) return kUnreadable;
    m_box = std::move(box);
    Broadcast(CEV_MAILS);
    return kHandled;
}

int CGameSystemMail_Clt::RC_UpdateOne(QoPacket& in) {
    int32_t change = 0;
    SMail mail;
    if ((in << change << mail).IsError()) return kUnreadable;
    if (change == kMailAdded) m_box.AddMail(std::move(mail));
    if (change == kMailDeleted) m_box.DelMail(mail.id);
    const bool replaced = change == kMailReplaced && m_box.UpdateMailA(std::move(mail));
    Broadcast(CEV_MAILS);
    if (replaced) Broadcast(CEV_MAIL_REPLACED);
    return kHandled;
}

int CGameSystemMail_Clt::RC_SendMailRet(QoPacket& in) {
    int32_t result = 0;
    return in.ReadInt(result) ? kHandled : kUnreadable;
}

int CGameSystemMail_Clt::RC_Read(QoPacket& in) {
    uint64_t mailId = 0;
    uint32_t limitTime = 0;
    if ((in << mailId << limitTime).IsError()) return kUnreadable;
    SMail* mail = m_box.FindMail(mailId);
    if (!mail || mail->isRead) return kHandled;  // it is gone, or the answer has come twice
    mail->isRead = true;
    mail->limitTime = limitTime;
    Broadcast(CEV_MAIL_READ, mail);
    return kHandled;
}

// The new mailbox has come before it.
int CGameSystemMail_Clt::RC_OneKeyDel(QoPacket&) {
    return kHandled;
}
