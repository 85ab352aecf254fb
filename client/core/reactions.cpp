/*
 * Collects the reactions that features register and connects them to the event broadcast. Each
 * RegisterReactions enters itself into a sorted list. Subscribe lets each of them fill m_rows,
 * then groups the rows by event and gives each event one relay, which calls its reactions in turn.
 */
#include "client/core/reactions.h"

#include <algorithm>

#include "qo_lib/log.h"

namespace {

// By their features' names. Made on first use, since they register while the program is loaded.
std::vector<const RegisterReactions*>& Registrations() {
    static std::vector<const RegisterReactions*> registrations;
    return registrations;
}

}  // namespace

RegisterReactions::RegisterReactions(const char* feature, std::function<void(CReactions&)> fill)
    : m_feature(feature), m_fill(std::move(fill)) {
    // Inserting before the first greater name keeps the list sorted, and equal names in the order
    // of their registration.
    const auto isLater = [this](const RegisterReactions* other) { return other->m_feature > m_feature; };
    Registrations().insert(std::find_if(Registrations().begin(), Registrations().end(), isLater), this);
}

RegisterReactions::~RegisterReactions() {
    Registrations().erase(std::find(Registrations().begin(), Registrations().end(), this));
}

CReactions::CReactions() = default;
CReactions::~CReactions() = default;

bool CReactions::Subscribe() {
    for (const RegisterReactions* registration : Registrations()) registration->m_fill(*this);

    while (!m_rows.empty()) {
        qo_lib::QoEventDefine* event = m_rows.back().event;
        const auto isOfAnother = [event](const SRow& row) { return row.event != event; };
        // Moves the rows of the last row's event to the end without changing their order. Rows A1,
        // B1, A2 become B1, A1, A2; then A1 and A2 are subscribed and erased, and the next round
        // takes B1.
        const auto first = std::stable_partition(m_rows.begin(), m_rows.end(), isOfAnother);
        if (!Subscribe(*event, {first, m_rows.end()})) {
            qo_lib::qoLog().Error("a reaction does not take the arguments of '%s'", event->name);
            return false;
        }
        m_rows.erase(first, m_rows.end());
    }
    return true;
}

bool CReactions::Subscribe(qo_lib::QoEventDefine& event, const std::vector<SRow>& rows) {
    const auto takesFewer = [](const SRow& a, const SRow& b) { return a.kinds.size() < b.kinds.size(); };
    // There must be at least one row, since the result is dereferenced.
    const SRow& widest = *std::max_element(rows.begin(), rows.end(), takesFewer);
    // The broadcast gets the relay's address, so each relay is allocated on its own and stays put
    // when m_relays grows.
    CRelay& relay = *m_relays.emplace_back(std::make_unique<CRelay>());
    for (const SRow& row : rows) {
        // Each reaction's parameter kinds must be a prefix of the widest one's: beside "abc", "ab"
        // passes and "ac" fails.
        if (widest.kinds.compare(0, row.kinds.size(), row.kinds) != 0) return false;
        relay.calls.push_back(row.call);
    }
    // Listening with the widest signature fills enough cells for the narrower reactions too.
    return widest.listen(&event, &relay);
}

void CReactions::Tick() const {
    for (const std::function<void()>& tick : m_ticks) tick();
}
