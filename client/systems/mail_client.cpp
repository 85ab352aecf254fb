/*
 * Keeps a copy of the player's mailbox in m_box in step with the server. The server's messages
 * reach the RC_ methods registered in Init, which change m_box first and then broadcast, so
 * listeners find the new state. The request methods look into m_box and send through Ask, but
 * leave m_box as it is: a deletion or a taken gift shows once the server's message about it
 * arrives.
 */
#include "client/systems/mail_client.h"

#include <algorithm>
#include <map>
#include <utility>

#include "client/core/client_events.h"
#include "client/core/requests.h"
#include "client/ui/kit/reward_popup.h"
#include "common/world/world.h"

QO_DEFINE_CLASS(CGameSystemMail_Clt, CGameSystemMail, 0)

qo_lib::QoEventDefine CEV_MAILS("Mails", "");
qo_lib::QoEventDefine CEV_MAIL_REPLACED("MailReplaced", "");
qo_lib::QoEventDefine CEV_MAIL_READ("MailRead", "p");

namespace {

// What the player has taken out of a mail, of which the servers only tell what is left in it.
std::vector<SReward> Difference(const SMailA& before, const SMailA& after) {
    constexpr std::pair<EMailAmount, int32_t> kCodes[] = {
        {kMailDiamonds, kRewardDiamonds},
        {kMailGold, kRewardGold},
        {kMailOrvikPatches, CurrencyCode(kCostOrvik)},
        {kMailPvePatches, CurrencyCode(kCostPve)},
    };
    // Counts what was there before and subtracts what is left, so several stacks of one item add
    // up under one code. With 100 gold and 3 of an item before, 0 gold and 1 of the item after,
    // the result is 100 gold and 2 of the item.
    std::map<int32_t, int64_t> taken;  // from the first currency to the last item
    for (const auto& [amount, code] : kCodes) taken[code] = int64_t{before.amounts[amount]} - after.amounts[amount];
    for (const auto& item : before.items) {
        if (item->itemClass) taken[static_cast<int32_t>(item->itemId)] += item->count;
    }
    for (const auto& item : after.items) taken[static_cast<int32_t>(item->itemId)] -= item->count;

    std::vector<SReward> rewards;
    for (const auto& [code, count] : taken) {
        // Zero means untouched and a negative count means the mail has gained something, so
        // neither is a reward. The sums are 64-bit, and a count too large for the reward is capped
        // at INT32_MAX instead of wrapping.
        if (count > 0) rewards.push_back({code, static_cast<int32_t>(std::min<int64_t>(count, INT32_MAX))});
    }
    return rewards;
}

}  // namespace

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
    // A single item must still be among the gifts; for the other kinds itemKey goes out unchecked.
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

void CGameSystemMail_Clt::RC_UpdateOne(EMailChange change, SMail mail) {
    if (change == kMailAdded) m_box.AddMail(std::move(mail));
    if (change == kMailDeleted) m_box.DelMail(mail.id);
    const SMail* former = change == kMailReplaced ? m_box.FindMail(mail.id) : nullptr;
    // Has to come before UpdateMailA, since former points into m_box and the new mail is moved
    // away there.
    const std::vector<SReward> taken = former ? Difference(former->accessory, mail.accessory) : std::vector<SReward>();
    const bool replaced = change == kMailReplaced && m_box.UpdateMailA(std::move(mail));
    Broadcast(CEV_MAILS);
    if (replaced) Broadcast(CEV_MAIL_REPLACED);
    // The event carries a pointer to a local vector, so a listener must copy what it wants to
    // keep.
    if (!taken.empty()) Broadcast(CEV_REWARDS, &taken, "UI_ITEM_GET_SHOW");
}

void CGameSystemMail_Clt::RC_Read(uint64_t mailId, uint32_t limitTime) {
    SMail* mail = m_box.FindMail(mailId);
    if (!mail || mail->isRead) return;  // it is gone, or the answer has come twice
    mail->isRead = true;
    mail->limitTime = limitTime;
    Broadcast(CEV_MAIL_READ, mail);
}
