/*
 * Checks the length of a mail's texts and picks the mails that can go.
 */
#include "common/systems/mail/mail_system.h"

QO_DEFINE_ABSTRACT_CLASS(CGameSystemMail, CGameSystemImp)

bool CGameSystemMail::TitleCheck(const std::string& title) {
    // Bytes count, not characters: twenty UTF-8 characters of three bytes fill a title.
    return !title.empty() && title.size() <= kMaxTitleBytes;
}

bool CGameSystemMail::ContentCheck(const std::string& content) {
    return content.size() <= kMaxContentBytes;
}

std::vector<uint64_t> CGameSystemMail::GetCanDelMail(const SUserMail& box) {
    std::vector<uint64_t> ids;
    for (const SMail& mail : box.mails) {
        if (mail.isRead && !mail.CheckA()) ids.push_back(mail.id);
    }
    return ids;
}
