#include "client/systems/mail_client.h"

#include <utility>

#include "client/core/requests.h"
#include "common/world/world.h"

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
    return FindMail(mailId) && Ask(c2s_mail::kRead, mailId);
}

bool CGameSystemMail_Clt::DelMail(uint64_t mailId) {
    return FindMail(mailId) && Ask(c2s_mail::kDelete, mailId);
}

bool CGameSystemMail_Clt::GetMailAccessory(uint64_t mailId, SMailTake::EKind kind, uint32_t itemKey) {
    const SMail* mail = FindMail(mailId);
    if (!mail || !mail->CheckA()) return false;
    if (kind == SMailTake::kOneItem && !mail->accessory.FindItem(itemKey)) return false;
    return Ask(c2s_mail::kTake, SMailTake{mailId, kind, itemKey});
}

bool CGameSystemMail_Clt::OneKeyDelMail() {
    return !GetCanDelMail(m_box).empty() && Ask(c2s_mail::kOneKeyDelete);
}

void CGameSystemMail_Clt::RC_Update(SUserMail box) {
    m_box = std::move(box);
    Broadcast(CEV_MAILS);
}

void CGameSystemMail_Clt::RC_UpdateOne(int32_t change, SMail mail) {
    if (change == kMailAdded) m_box.AddMail(std::move(mail));
    if (change == kMailDeleted) m_box.DelMail(mail.id);
    const bool replaced = change == kMailReplaced && m_box.UpdateMailA(std::move(mail));
    Broadcast(CEV_MAILS);
    if (replaced) Broadcast(CEV_MAIL_REPLACED);
}

void CGameSystemMail_Clt::RC_Read(uint64_t mailId, uint32_t limitTime) {
    SMail* mail = m_box.FindMail(mailId);
    if (!mail || mail->isRead) return;  // it is gone, or the answer has come twice
    mail->isRead = true;
    mail->limitTime = limitTime;
    Broadcast(CEV_MAIL_READ, mail);
}
