#pragma once

#include <chrono>
#include <memory>
#include <string>
#include <vector>

#include "common/data/res_table.h"
#include "common/model/reward.h"
#include "common/protocol/mail.h"
#include "common/systems/mail/mail.h"
#include "localserver/realm/stored.h"

struct SOrvikRewardInfo;

namespace localserver {

std::vector<SReward> RewardsOf(const SOrvikRewardInfo& rank);  // but for the arena's own currency

// A mail from a feature to a player. Rewards that don't fit into one mail follow in further mails. They can be gold,
// diamonds, items, and heroes, which arrive as the soul stones that summon them.
struct Letter {
    std::string title;  // of at most 60 bytes; as the content, a key that TellText knows, or a text for every language
    std::string content;
    std::vector<SReward> rewards;
    std::chrono::hours kept{30 * 24};  // from the day when it reaches the player's mailbox
    bool deleteAfterReading = false;   // as soon as nothing is left to take
    int orvikPatches = 0;              // these two currencies have no reward code
    int pveOrvikPatches = 0;
    uint64_t replacedId = 0;  // of a mail that is gone; this one takes its id, and so its turn
};

// The mailboxes of all roles, in the game or not.
//
//     const Letter letter{"TOLD_MAIL_ARENA", "TOLD_MAIL_ARENA_TEXT|7", {{kRewardDiamonds, 50}}};
//     GetRealm().features.Get<Mail>().Post(roleId, letter);
//
// A mail waits until the player is in the game and the mailbox has room for it. Only then does its time begin.
class Mail : public Feature {
public:
    void Post(uint64_t roleId, const Letter& letter);

private:
    struct StoredMail {
        bool Serialize(QoPacket& packet);
        SMail mail;
    };
    struct StoredBox {
        bool Serialize(QoPacket& packet);
        SUserMail mails;
    };
    struct PublicMail;  // a row of server_mails.csv
    class PublicMails;

    bool Start() override;
    void OnWholeUser(Player& player) override;
    bool TakeOverflow(Player& player, const SReward& reward) override;

    void GatherSurplus(Player& player, Letter& letter);
    void PostPublicMails(Player& player);
    void Deliver(Player& player);
    void Check(Player& player, CGameUser& user);

    Reply Read(Player& player, uint64_t mailId);
    Reply Delete(Player& player, uint64_t mailId);
    Reply Take(Player& player, const SMailTake& take);
    Reply DeleteAll(Player& player);

    SMail* FindMail(Player& player, uint64_t mailId);
    SUserMail& BoxOf(const Player& player) { return m_boxes[player.roleId].mails; }

    std::shared_ptr<PublicMails> m_publicMails;
    Stored<uint64_t> m_lastId{*this, "last id"};
    Stored<StoredMail> m_waiting{*this, "waiting"};  // by mail id, so in the order of their posting
    Stored<StoredBox> m_boxes{*this, "boxes"};
};

}  // namespace localserver
