#include "localserver/game/mail.h"

#include <algorithm>
#include <iterator>
#include <utility>

#include "common/data/orvik_tables.h"
#include "common/model/arithmetic.h"
#include "common/model/item/bags.h"
#include "common/model/item/item_tables.h"
#include "common/model/user/user.h"
#include "common/model/user/user_events.h"
#include "common/systems/hero/hero_system.h"
#include "common/systems/item/item_system.h"
#include "common/systems/mail/mail_system.h"
#include "common/systems/shop/cost_type.h"
#include "common/world/game_host.h"
#include "localserver/realm/realm.h"
#include "qo_lib/dict.h"
#include "qo_lib/log.h"

namespace localserver {
namespace {

using std::chrono::hours;
using std::chrono::seconds;

constexpr char kSender[] = "TOLD_STEWARD";
constexpr char kSurplus[] = "TOLD_MAIL_OVERFLOW";             // the title of mails with what a bag has refused
constexpr char kFriend[] = "Puddlejump";                      // the stand-in that a new player can choose as a friend
constexpr size_t kMaxItems = 4;                               // in one mail
constexpr int kMaxStacks = SUserMail::kMaxMails * kMaxItems;  // of one reward
constexpr hours kKeptWhenRead{7 * 24};                        // unless it still contains gifts

uint32_t TimeIn(seconds time) {
    return GetServerTime() + static_cast<uint32_t>(time.count());
}

Reply Change(EMailChange change, const SMail& mail) {
    return Reply(s2c_mail::kChanged, change, mail);
}

// A message can't hold fifty long mails, so those after the first ones are sent one by one.
void SendBox(Player& player, SUserMail& box) {
    constexpr size_t kMailsInOne = 25;
    const auto others = box.mails.begin() + static_cast<std::ptrdiff_t>(std::min(box.mails.size(), kMailsInOne));
    std::vector<SMail> later(std::make_move_iterator(others), std::make_move_iterator(box.mails.end()));
    box.mails.erase(others, box.mails.end());
    player.Send(s2c_mail::kBox, box);
    for (SMail& mail : later) {
        player.Send(Change(kMailAdded, mail));
        box.mails.push_back(std::move(mail));
    }
}

void MarkRead(SMail& mail) {
    mail.isRead = true;
    if (!mail.CheckA()) mail.limitTime = std::min(mail.limitTime, TimeIn(kKeptWhenRead));
}

// Distributes rewards over as many mails as they need. There is always at least one.
class Packing {
public:
    bool Add(const SReward& reward) {
        if (reward.count <= 0) return true;
        switch (reward.Kind()) {
            case ERewardKind::Gold:
                return AddAmount(kMailGold, reward.count);
            case ERewardKind::Diamonds:
                return AddAmount(kMailDiamonds, reward.count);
            case ERewardKind::Item:
                return AddItems(reward.ItemId(), reward.count);
            case ERewardKind::Hero: {
                const SCallHero* row = HeroSystem_Shared()->FindCallHero(static_cast<uint32_t>(reward.HeroId()));
                return row && AddItems(static_cast<int32_t>(row->soulId), int64_t{row->soulCount} * reward.count);
            }
            default:
                return false;
        }
    }

    bool AddAmount(EMailAmount kind, int32_t count) {
        uint32_t& amount = m_accessories.front().amounts[kind];
        amount = static_cast<uint32_t>(Saturate(int64_t{amount} + count));
        return true;
    }

    std::vector<SMailA> Finish() { return std::move(m_accessories); }

private:
    bool AddItems(int32_t itemId, int64_t count) {
        const CItemBaseClass* itemClass = ItemSystem_Shared()->GetItemBaseClass(static_cast<uint32_t>(itemId));
        if (!itemClass) return false;
        const int64_t stack = itemClass->countable ? std::max<int64_t>(itemClass->maxCount, 1) : 1;
        if (count > stack * kMaxStacks) return false;
        for (; count > 0; count -= stack) {
            if (m_accessories.back().items.size() == kMaxItems) m_accessories.emplace_back();
            auto item = ItemSystem_Shared()->CreateItem(static_cast<uint32_t>(itemId));
            item->count = static_cast<int32_t>(std::min(count, stack));
            m_accessories.back().items.push_back(std::move(item));
        }
        return true;
    }

    std::vector<SMailA> m_accessories = std::vector<SMailA>(1);
};

// A bag holds at most one stack of an item. Of a larger reward, and of what a bag has refused before, the player gets
// as many pieces as fit now.
void LeaveSurplus(const CGameUser& user, const SMail& mail, SReward& reward) {
    const auto itemId = static_cast<uint32_t>(reward.ItemId());
    const CItemBaseClass& itemClass = *ItemSystem_Shared()->GetItemBaseClass(itemId);
    const int room = itemClass.maxCount - user.GetBags().GetItemCount(itemId);
    const bool isSurplus = mail.title == kSurplus || reward.count > itemClass.maxCount;
    if (itemClass.countable && isSurplus && room > 0) reward.count = std::min(reward.count, room);
}

// No character is cut in two.
std::string Shortened(const std::string& text, size_t maxBytes) {
    if (text.size() <= maxBytes) return text;
    while ((text[maxBytes] & 0xC0) == 0x80) --maxBytes;
    return text.substr(0, maxBytes);
}

void Replace(std::string& text, std::string_view what, const std::string& by) {
    for (size_t at = 0; (at = text.find(what, at)) != std::string::npos; at += by.size()) {
        text.replace(at, what.size(), by);
    }
}

}  // namespace

std::vector<SReward> RewardsOf(const SOrvikRewardInfo& rank) {
    std::vector<SReward> rewards = {{kRewardGold, rank.money}, {kRewardDiamonds, rank.diamonds}};
    for (size_t i = 0; i < rank.itemIds.size(); ++i) rewards.push_back({rank.itemIds[i], rank.itemCounts[i]});
    return rewards;
}

bool Mail::StoredMail::Serialize(QoPacket& packet) {
    qo_lib::QoDict record;
    if (packet.IsWritting()) return mail.Save(record) && !(packet << record).IsError();
    return !(packet << record).IsError() && mail.Load(record);
}

bool Mail::StoredBox::Serialize(QoPacket& packet) {
    auto count = static_cast<uint8_t>(mails.mails.size());
    packet << count;
    if (packet.IsReading()) mails.mails.resize(packet.IsError() ? 0 : count);
    for (SMail& mail : mails.mails) {
        StoredMail stored{std::move(mail)};
        packet << stored;
        mail = std::move(stored.mail);
    }
    return !packet.IsError();
}

// A mail to everybody. New ones need higher ids. Each player gets each of them once.
struct Mail::PublicMail {
    int32_t id = 0;
    std::string title;
    std::string content;  // "\n" is a new line, {friend} and {friendId} name a player to bind
    std::vector<qo_lib::QoExpr*> rewards;
};

class Mail::PublicMails : public CGameResTable<PublicMail> {
    ERowResult LoadLine(const qo_lib::QoCsvLine& line, PublicMail& row, bool) override {
        static const Column<PublicMail> kColumns[] = {
            {"ID", &PublicMail::id},
            {"title", &PublicMail::title},
            {"content", &PublicMail::content},
            {"rewards", &PublicMail::rewards},
        };
        ReadColumns(line, kColumns, row);
        Replace(row.content, "\\n", "\n");
        if (CGameSystemMail::TitleCheck(row.title) && CGameSystemMail::ContentCheck(row.content)) return kRowAccepted;
        return RejectRow("server mail %d has no title, or too long a text", row.id);
    }
};

bool Mail::Start() {
    Serve(c2s_mail::kRead, &Mail::Read);
    Serve(c2s_mail::kDelete, &Mail::Delete);
    Serve(c2s_mail::kTake, &Mail::Take);
    Serve(c2s_mail::kOneKeyDelete, &Mail::DeleteAll);
    Relay(EV_UserCheckServerMail, &Mail::Check);

    m_publicMails = std::make_shared<PublicMails>();
    return LoadTableFile(*m_publicMails, "server_mails.csv", ETexts::kNone);
}

void Mail::Post(uint64_t roleId, const Letter& letter) {
    if (StandIns::HasId(roleId)) return;
    if (!CGameSystemMail::TitleCheck(letter.title) || !CGameSystemMail::ContentCheck(letter.content)) {
        qo_lib::qoLog().Error("the mail '%s' has no title, or too long a text", letter.title.c_str());
    }
    Packing packing;
    for (const SReward& reward : letter.rewards) {
        if (!packing.Add(reward)) qo_lib::qoLog().Error("no mail can hold %d of %d", reward.count, reward.code);
    }
    packing.AddAmount(kMailOrvikPatches, letter.orvikPatches);
    packing.AddAmount(kMailPvePatches, letter.pveOrvikPatches);
    uint64_t replacedId = letter.replacedId;
    for (SMailA& accessory : packing.Finish()) {
        SMail mail;
        mail.id = replacedId ? std::exchange(replacedId, 0) : ++m_lastId[0];
        mail.receiverId = roleId;
        mail.senderName = kSender;
        mail.title = Shortened(letter.title, CGameSystemMail::kMaxTitleBytes);
        mail.content = Shortened(letter.content, CGameSystemMail::kMaxContentBytes);
        mail.accessory = std::move(accessory);
        mail.para1 = static_cast<uint32_t>(seconds(letter.kept).count());  // until Deliver makes a time of it
        mail.deleteAfterReading = letter.deleteAfterReading;
        m_waiting[mail.id].mail = std::move(mail);
    }
    if (Player* player = GetRealm().players.FindByRole(roleId)) Deliver(*player);
}

// Moves waiting mails into the player's mailbox, as far as there is room.
void Mail::Deliver(Player& player) {
    SUserMail& box = BoxOf(player);
    for (auto waiting = m_waiting.begin(); waiting != m_waiting.end() && box.mails.size() < SUserMail::kMaxMails;) {
        SMail& mail = waiting->second.mail;
        if (mail.receiverId != player.roleId) {
            ++waiting;
            continue;
        }
        mail.receiverName = player.user->name;
        mail.startTime = GetServerTime();
        mail.limitTime = TimeIn(seconds(mail.para1));
        player.Send(Change(kMailAdded, mail));
        box.AddMail(std::move(mail));
        waiting = m_waiting.erase(waiting);
    }
}

void Mail::PostPublicMails(Player& player) {
    auto& taken = player.user->serverMail;
    for (const PublicMail* row : m_publicMails->Rows()) {
        if (row->id <= taken.lowestId || player.user->isHaveServerMailID(row->id)) continue;
        player.user->AddServerMailID(row->id);
        taken.newestId = std::max(taken.newestId, row->id);

        Letter letter{row->title, row->content, RewardsOf(player, row->rewards)};
        Replace(letter.content, "{friendId}", std::to_string(StandIns::FindId(kFriend)));
        Replace(letter.content, "{friend}", kFriend);
        Post(player.roleId, letter);
    }
}

void Mail::OnWholeUser(Player& player) {
    Check(player, *player.user);
    SendBox(player, BoxOf(player));
}

// Each minute.
void Mail::Check(Player& player, CGameUser&) {
    std::vector<SMail>& mails = BoxOf(player).mails;
    for (auto mail = mails.begin(); mail != mails.end();) {
        if (mail->limitTime > GetServerTime()) {
            ++mail;
            continue;
        }
        player.Send(Change(kMailDeleted, *mail));
        mail = mails.erase(mail);
    }
    PostPublicMails(player);
    Deliver(player);
}

// A player whose stack is full gets more of the item each day, and a mail for each time would fill the mailbox. So the
// new mail replaces the former ones, up to a whole stack. It takes the id of the first: with a new one it would leave a
// full mailbox and wait behind all other mails.
void Mail::GatherSurplus(Player& player, Letter& letter) {
    SReward& reward = letter.rewards.front();
    const CItemBaseClass* itemClass = ItemSystem_Shared()->GetItemBaseClass(static_cast<uint32_t>(reward.ItemId()));
    if (!itemClass || !itemClass->countable) return;
    const auto isGathered = [&](const SMail& mail) {
        if (mail.title != kSurplus || mail.accessory.items.size() != 1) return false;
        const CItemInstance& item = *mail.accessory.items.front();
        if (item.itemClass != itemClass || item.count > itemClass->maxCount - reward.count) return false;
        reward.count += item.count;
        if (letter.replacedId == 0) letter.replacedId = mail.id;
        return true;
    };
    std::vector<SMail>& mails = BoxOf(player).mails;
    for (auto mail = mails.begin(); mail != mails.end();) {
        if (!isGathered(*mail)) {
            ++mail;
            continue;
        }
        player.Send(Change(kMailDeleted, *mail));
        mail = mails.erase(mail);
    }
    for (auto waiting = m_waiting.begin(); waiting != m_waiting.end();) {
        const SMail& mail = waiting->second.mail;
        waiting = mail.receiverId == player.roleId && isGathered(mail) ? m_waiting.erase(waiting) : std::next(waiting);
    }
}

bool Mail::TakeOverflow(Player& player, const SReward& reward) {
    if (!Packing().Add(reward)) return false;
    Letter letter{kSurplus, "TOLD_MAIL_OVERFLOW_TEXT", {reward}};
    letter.deleteAfterReading = true;
    GatherSurplus(player, letter);
    Post(player.roleId, letter);
    player.user->SysMsg("MAIL_OVERFLOW", kSysMsgCenter);  // a toast would end the client's wait for its answer
    return true;
}

// When the player asks for a mail that is gone, the current ones are sent.
SMail* Mail::FindMail(Player& player, uint64_t mailId) {
    SMail* mail = BoxOf(player).FindMail(mailId);
    if (!mail) SendBox(player, BoxOf(player));
    return mail;
}

Reply Mail::Read(Player& player, uint64_t mailId) {
    SMail* mail = FindMail(player, mailId);
    if (!mail) return Reply::None();
    MarkRead(*mail);
    return Reply(s2c_mail::kRead, mail->id, mail->limitTime);
}

Reply Mail::Delete(Player& player, uint64_t mailId) {
    SMail* mail = FindMail(player, mailId);
    if (!mail) return Reply::None();
    if (mail->CheckA()) return Refuse(player, "MAIL_HOLDS_GIFTS", Reply::None());
    player.Send(Change(kMailDeleted, *mail));
    BoxOf(player).DelMail(mailId);
    Deliver(player);
    return Reply::None();
}

// Takes everything in a mail, or one item of it, if the bag has room for all of that. Only a surplus stays in the mail
// until there is room again.
Reply Mail::Take(Player& player, const SMailTake& take) {
    SMail* mail = FindMail(player, take.mailId);
    if (!mail || !mail->CheckA()) return Reply::None();  // the second time after a double tap

    CGameUser& user = *player.user;
    SMailA& held = mail->accessory;
    const auto isTaken = [&take](const CItemInstance& item) {
        return take.kind == SMailTake::kAll || item.objId == take.itemKey;
    };
    std::vector<SReward> rewards;
    for (const auto& item : held.items) {
        // One that the tables have lost would hold back all the others.
        if (isTaken(*item) && item->itemClass) rewards.push_back({static_cast<int32_t>(item->itemId), item->count});
    }
    rewards = AddUp(rewards);
    for (SReward& reward : rewards) LeaveSurplus(user, *mail, reward);
    if (!HasRoom(user, rewards)) return Refuse(player, "MAIL_NO_ROOM", Reply::None());

    std::map<uint32_t, int> given;
    for (const SReward& reward : rewards) given[static_cast<uint32_t>(reward.ItemId())] = reward.count;
    for (const auto& item : held.items) {
        if (!isTaken(*item)) continue;
        const int pieces = item->itemClass ? std::min(given[item->itemId], item->count) : item->count;
        given[item->itemId] -= pieces;
        item->count -= pieces;
    }
    const auto isEmpty = [](const std::unique_ptr<CItemInstance>& item) { return item->count <= 0; };
    held.items.erase(std::remove_if(held.items.begin(), held.items.end(), isEmpty), held.items.end());
    std::array<uint32_t, kMailAmountCount> amounts{};
    if (take.kind == SMailTake::kAll) std::swap(amounts, held.amounts);
    MarkRead(*mail);
    player.Send(Change(kMailReplaced, *mail));

    rewards.push_back({kRewardGold, Saturate(amounts[kMailGold])});
    rewards.push_back({kRewardDiamonds, Saturate(amounts[kMailDiamonds])});
    user.AddPveOrvikPatch(Saturate(amounts[kMailPvePatches]));
    user.AddCurrency(kCostOrvik, Saturate(amounts[kMailOrvikPatches]));
    const std::vector<SReward> left = Grant(player, rewards);
    if (!left.empty()) qo_lib::qoLog().Error("%zu gifts of a mail could not be given", left.size());
    return Reply::None();
}

Reply Mail::DeleteAll(Player& player) {
    SUserMail& box = BoxOf(player);
    for (const uint64_t mailId : CGameSystemMail::GetCanDelMail(box)) box.DelMail(mailId);
    SendBox(player, box);
    Deliver(player);
    return Reply(s2c_mail::kOneKeyDeleted);
}

const FeatureEntry g_mail("mail", Make<Mail>);

}  // namespace localserver
