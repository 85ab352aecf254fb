#pragma once

#include <string>

#include "common/systems/mail/mail.h"
#include "common/world/game_system.h"

// The game system "mail": what client and servers both check.
class CGameSystemMail : public CGameSystemImp {
    QO_CLASS(CGameSystemMail)

public:
    static constexpr size_t kMaxTitleBytes = 60;
    static constexpr size_t kMaxContentBytes = 1500;

    bool Init(const qo_lib::QoIni&) override { return true; }

    static bool TitleCheck(const std::string& title);      // neither empty nor too long
    static bool ContentCheck(const std::string& content);  // which may be empty

    // What one-key deletion removes: mails that have been read and hold nothing.
    static std::vector<uint64_t> GetCanDelMail(const SUserMail& box);
};
