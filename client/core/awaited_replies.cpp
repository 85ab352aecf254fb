/*
 * Keeps the list of replies that requests still wait for, and remembers when one with a stake was
 * given up unanswered. Add enters a pair, the Answer methods take out what the server has settled,
 * and the Forget methods take out what will get no answer. Purchase and Foresee set a stake while
 * their callback sends, and Add stamps it on the replies that are listed meanwhile.
 */
#include "client/core/awaited_replies.h"

#include <algorithm>
#include <utility>

void CAwaitedReplies::Add(int16_t system, int16_t reply, ERequest request, ERefusal refusal) {
    // The newer request takes the place of the older.
    EStake stake = m_stake;
    // The higher stake survives: a purchase's pair that a plain request lists again stays a
    // purchase. std::max relies on the order of the values in EStake.
    for (const Reply& old : m_replies) {
        if (old.system == system && old.id == reply) stake = std::max(stake, old.stake);
    }
    Answer(system, reply);
    m_replies.push_back({system, reply, request, refusal, stake});
}

bool CAwaitedReplies::Answer(int16_t system, int16_t command) {
    return Remove([=](const Reply& reply) { return reply.system == system && reply.id == command; });
}

void CAwaitedReplies::AnswerByMessage() {
    Remove(
        [](const Reply& reply) { return reply.refusal == ERefusal::kByMessage && reply.request == ERequest::kSent; });
}

void CAwaitedReplies::AnswerAll(int16_t system) {
    Remove([=](const Reply& reply) { return reply.system == system && reply.request == ERequest::kSent; });
}

void CAwaitedReplies::MarkAllSent() {
    for (Reply& reply : m_replies) reply.request = ERequest::kSent;
}

void CAwaitedReplies::ForgetSent() {
    Forget([](const Reply& reply) { return reply.request == ERequest::kSent; });
}

// Foreseen replies stay too, so this can't raise the doubt.
void CAwaitedReplies::ForgetUnimportant() {
    Forget([](const Reply& reply) { return reply.request == ERequest::kSent && reply.stake == EStake::kNone; });
}

void CAwaitedReplies::ForgetAll() {
    // Sent entries go through ForgetSent first, because a bare clear would lose the doubt about
    // them.
    ForgetSent();
    m_replies.clear();
}

bool CAwaitedReplies::Has(int16_t system, int16_t reply) const {
    return Any([=](const Reply& listed) { return listed.system == system && listed.id == reply; });
}

void CAwaitedReplies::Purchase(const std::function<void()>& send) {
    ++m_purchases;
    SendFor(EStake::kPurchase, send);
}

bool CAwaitedReplies::Foresee(const std::function<bool()>& send) {
    bool isSent = false;
    SendFor(EStake::kForeseen, [&] { isSent = send(); });
    return isSent;
}

// Sending may close a window, which then sends what it has kept.
void CAwaitedReplies::SendFor(EStake stake, const std::function<void()>& send) {
    // The former stake is put back, not kNone, so a nested send leaves the outer one's in force.
    const EStake former = std::exchange(m_stake, stake);
    send();
    m_stake = former;
}

bool CAwaitedReplies::HasPurchase() const {
    return Any([](const Reply& reply) { return reply.stake == EStake::kPurchase; });
}

bool CAwaitedReplies::Any(const Which& which) const {
    return std::any_of(m_replies.begin(), m_replies.end(), which);
}

bool CAwaitedReplies::Remove(const Which& which) {
    const size_t before = m_replies.size();
    m_replies.erase(std::remove_if(m_replies.begin(), m_replies.end(), which), m_replies.end());
    return m_replies.size() != before;
}

void CAwaitedReplies::Forget(const Which& which) {
    // This has to look before Remove takes the evidence away.
    if (Any([&which](const Reply& reply) { return reply.stake != EStake::kNone && which(reply); })) m_inDoubt = true;
    Remove(which);
}
