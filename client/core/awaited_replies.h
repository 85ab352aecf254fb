#pragma once

#include <cstdint>
#include <vector>

// The replies that the player is waiting for: the waiting mask shows while there are any.
//
// Only a request that has gone out, or lies in the player's buffer, is listed, and a pair only once.
class CAwaitedReplies {
public:
    enum class ERequest { kSent, kBuffered };

    void Add(int16_t system, int16_t reply, ERequest request);
    bool Answer(int16_t system, int16_t command);  // for every message of a game system; true when it was awaited
    void Clear() { m_replies.clear(); }
    void MarkAllSent();
    void ForgetSent();  // their connection is gone, and no answer will come

    bool IsEmpty() const { return m_replies.empty(); }
    bool Has(int16_t system, int16_t reply) const { return Find(system, reply) != m_replies.end(); }

private:
    struct Reply {
        int16_t system;
        int16_t id;
        ERequest request;
    };

    std::vector<Reply>::const_iterator Find(int16_t system, int16_t id) const;

    std::vector<Reply> m_replies;
};
