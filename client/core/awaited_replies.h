#pragma once

#include <cstdint>
#include <functional>
#include <vector>

#include "common/world/message.h"

// The replies that the player is waiting for. The waiting mask is visible while there are any.
//
// Only a request that has been sent, or is in the player's buffer, is listed, and each pair only once.
class CAwaitedReplies {
public:
    enum class ERequest { kSent, kBuffered };

    void Add(int16_t system, int16_t reply, ERequest request, ERefusal refusal = ERefusal::kInReply);
    bool Answer(int16_t system, int16_t command);  // for every message of a game system; true when it was awaited
    void AnswerByMessage();                        // the server has sent a toast or a tip box
    void AnswerAll(int16_t system);                // the server has refused a request without saying which one
    void MarkAllSent();
    void ForgetSent();         // their connection is gone, and no answer will come
    void ForgetUnimportant();  // all except purchases and requests in the buffer
    void ForgetAll();

    bool IsEmpty() const { return m_replies.empty(); }
    bool Has(int16_t system, int16_t reply) const;

    // For ui/framework/spending.h. A purchase that was sent and never answered is in doubt: it may have changed the
    // player's money and prices. It stays in doubt until the server has sent the player's record again, and the player
    // is told.
    void Purchase(const std::function<void()>& send);  // the replies that it comes to await are a purchase's
    uint32_t CountPurchases() const { return m_purchases; }
    bool HasPurchase() const;
    // For what the player has been shown as done already. It is in doubt in the same way, but holds up no purchase.
    bool Foresee(const std::function<bool()>& send);
    bool IsPurchaseInDoubt() const { return m_inDoubt; }
    void EndDoubt() { m_inDoubt = false; }

private:
    enum class EStake { kNone, kForeseen, kPurchase };
    struct Reply {
        int16_t system;
        int16_t id;
        ERequest request;
        ERefusal refusal;
        EStake stake;
    };
    using Which = std::function<bool(const Reply&)>;

    void SendFor(EStake stake, const std::function<void()>& send);
    bool Any(const Which& which) const;
    bool Remove(const Which& which);  // true when there was one
    void Forget(const Which& which);  // removes them unanswered

    std::vector<Reply> m_replies;
    uint32_t m_purchases = 0;
    EStake m_stake = EStake::kNone;  // of what is being sent
    bool m_inDoubt = false;
};
