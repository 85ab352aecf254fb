#include "client/core/awaited_replies.h"

#include <algorithm>

void CAwaitedReplies::Add(int16_t system, int16_t reply, ERequest request) {
    Answer(system, reply);  // the newer request takes the place of the older
    m_replies.push_back({system, reply, request});
}

bool CAwaitedReplies::Answer(int16_t system, int16_t command) {
    const auto found = Find(system, command);
    if (found == m_replies.end()) return false;
    m_replies.erase(found);
    return true;
}

void CAwaitedReplies::MarkAllSent() {
    for (Reply& reply : m_replies) reply.request = ERequest::kSent;
}

void CAwaitedReplies::ForgetSent() {
    const auto isSent = [](const Reply& reply) { return reply.request == ERequest::kSent; };
    m_replies.erase(std::remove_if(m_replies.begin(), m_replies.end(), isSent), m_replies.end());
}

std::vector<CAwaitedReplies::Reply>::const_iterator CAwaitedReplies::Find(int16_t system, int16_t id) const {
    return std::find_if(m_replies.begin(), m_replies.end(),
                        [=](const Reply& reply) { return reply.system == system && reply.id == id; });
}
