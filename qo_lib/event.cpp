/*
 * Registers handlers for named events and calls them in a fixed order when an event is sent.
 * Register checks the event and the handler's parameters, numbers the handler and enters it in the
 * event's sorted table; Send checks the argument count and runs through that table. A handler may
 * add or remove handlers or send the same event again. For this, each running Notify keeps a Walk
 * on the stack, linked to the outer ones, and every change to the table corrects their positions.
 */
#include "qo_lib/event.h"

#include <algorithm>
#include <iterator>

namespace qo_lib {

static_assert(std::is_trivially_destructible_v<QoEventDefine>, "objects leave their events at exit, too");

namespace {

// Must stay in ascending order for the search in Grow. The values also shape the calling order.
constexpr uint32_t kBucketCounts[] = {193,   389,   769,    1543,   3079,   6151,    12289,   24593,
                                      49157, 98317, 196613, 393241, 786433, 1572869, 3145739, 6291469};

// Whether the handler's parameters can hold the announced arguments. An unknown letter may be anything.
bool FitsSignature(const char* kinds, const char* signature) {
    // Stops at the end of the shorter text, so a handler may take fewer arguments than are sent:
    // "i" fits the signature "ds", but "p" doesn't.
    for (; *kinds && *signature; ++kinds, ++signature) {
        const char sent = std::strchr("ps", *signature)      ? 'p'
                          : std::strchr("idwcb", *signature) ? 'i'
                          : *signature == 'f'                ? 'f'
                                                             : *kinds;
        if (sent != *kinds) return false;
    }
    return true;
}

}  // namespace

// The calling order is that of a hash table: by number modulo the number of buckets, and the newest first in each
// bucket. Game rules rely on this order where several systems handle one event.
bool QoEventDefine::IsBefore(uint32_t a, uint32_t b) const {
    // With 193 buckets, 194 falls into bucket 1 and is called before 1, which shares it, and
    // before 5.
    const uint32_t bucketA = a % m_bucketCount;
    const uint32_t bucketB = b % m_bucketCount;
    return bucketA != bucketB ? bucketA < bucketB : a > b;
}

// A binary search, valid only while the table is sorted for the current bucket count. Without a
// match it gives the place to insert.
std::vector<QoEventDefine::Handler>::iterator QoEventDefine::FindPlace(uint32_t number) const {
    return std::partition_point(m_handlers->begin(), m_handlers->end(),
                                [&](const Handler& handler) { return IsBefore(handler.number, number); });
}

void QoEventDefine::Add(const Handler& handler) {
    if (!m_handlers) m_handlers = new std::vector<Handler>;
    const auto added = m_handlers->insert(FindPlace(handler.number), handler);
    const size_t place = added - m_handlers->begin();
    for (Walk* walk = m_walk; walk; walk = walk->outer) {
        // An entry inserted before the next position shifts the rest; without this step the walk
        // would call a handler twice.
        if (place < walk->next) ++walk->next;
    }
    m_newest = handler.number;
    // Sorting anew would upset the positions of running walks, so growth waits until the outermost
    // one ends.
    if (!m_walk) Grow();
}

void QoEventDefine::DelForId(uint32_t number) {
    if (!m_handlers) return;
    const auto found = FindPlace(number);
    if (found == m_handlers->end() || found->number != number) return;
    const size_t place = found - m_handlers->begin();
    m_handlers->erase(found);
    for (Walk* walk = m_walk; walk; walk = walk->outer) {
        // This also covers a handler that removes itself, as its walk has already moved past it.
        // Otherwise the following handler would be skipped.
        if (place < walk->next) --walk->next;
    }
}

void QoEventDefine::Grow() {
    if (m_handlers->size() <= m_bucketCount) return;
    // Takes the first count that is large enough: 194 handlers get 389 buckets. Beyond the last
    // count the buckets simply stay as they are.
    const auto next = std::lower_bound(std::begin(kBucketCounts), std::end(kBucketCounts), m_handlers->size());
    if (next == std::end(kBucketCounts)) return;
    m_bucketCount = *next;
    std::sort(m_handlers->begin(), m_handlers->end(),
              [this](const Handler& a, const Handler& b) { return IsBefore(a.number, b.number); });
}

QoEventDefine::Walk::Walk(QoEventDefine& sent) : event(sent), outer(sent.m_walk), newest(sent.m_newest) {
    event.m_walk = this;
}

QoEventDefine::Walk::~Walk() {
    event.m_walk = outer;
    if (!outer) event.Grow();
}

void QoEventDefine::Notify(const QoArg* cells) {
    if (!m_handlers) return;
    Walk walk(*this);
    // Uses an index and reads the size anew each time, because an insertion may move the whole
    // table.
    while (walk.next < m_handlers->size()) {
        const Handler handler = (*m_handlers)[walk.next++];  // a copy: the call may change the table
        // Numbers only rise, so a handler added during this walk has a higher one and waits for
        // the next send.
        if (handler.number <= walk.newest) handler.call(handler, cells);
    }
}

bool QoEventBroadcast::Register(QoEventDefine* event, Handler handler, const char* parameterKinds) {
    m_error.clear();
    if (!event || !handler.object || !*event->name) return false;

    const auto known = m_events.find(event->name);
    if (known != m_events.end() && known->second != event) {
        m_error = std::string("RegisterEventNotify error: QoEventDefine has same name:") + event->name;
        return false;
    }
    if (!FitsSignature(parameterKinds, event->signature)) {
        m_error = std::string("RegisterEventNotify error: handler does not take the arguments of:") + event->name;
        return false;
    }

    // Does nothing when the event is already known under its name.
    m_events.emplace(event->name, event);
    handler.number = ++m_lastId;
    event->Add(handler);
    // Gives the object the event and the number, which DelForId needs to remove the handler.
    handler.object->AddEvent(*event, handler.number);
    return true;
}

bool QoEventBroadcast::CheckSendEvent(const QoEventDefine* event, size_t count) const {
    return event && (count == 0 || count == std::strlen(event->signature));
}

bool QoEventBroadcast::Send(QoEventDefine* event, const QoArg* cells, size_t count) {
    if (!CheckSendEvent(event, count)) return false;
    event->Notify(cells);
    return true;
}

// Never destroyed, because objects may send events until the very end.
QoEventBroadcast& eventBroadcast() {
    // Created on the first call, so constructors of other static objects can use it.
    static auto& broadcast = *new QoEventBroadcast;
    return broadcast;
}

}  // namespace qo_lib
