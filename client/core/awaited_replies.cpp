#include "client/core/awaited_replies.h"

#include <algorithm>

void CAwaitedReplies::Add(int16_t system, int16_t reply, ERequest request, ERefusal refusal) {
    // The newer request takes the place of the older.
    const auto isPurchase = [=](const Reply& old) { return old.system == system && old.id == reply && old.ofPurchase; };
    const bool ofPurchase = m_purchasing || Any(isPurchase);
    Answer(system, reply);
    m_replies.push_back({system, reply, request, refusal, ofPurchase});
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

void CAwaitedReplies::ForgetUnimportant() {
    Forget([](const Reply& reply) { return reply.request == ERequest::kSent && !reply.ofPurchase; });
}

void CAwaitedReplies::ForgetAll() {
    ForgetSent();
    m_replies.clear();
}

bool CAwaitedReplies::Has(int16_t system, int16_t reply) const {
    return Any([=](const Reply& listed) { return listed.system == system && listed.id == reply; });
}

void CAwaitedReplies::Purchase(const std::function<void()>& send) {
    ++m_purchases;
    m_purchasing = true;
    send();
    m_purchasing = false;
}

bool CAwaitedReplies::HasPurchase() const {
    return Any([](const Reply& reply) { return reply.ofPurchase; });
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
    if (Any([&which](const Reply& reply) { return reply.ofPurchase && which(reply); })) m_inDoubt = true;
    Remove(which);
}
