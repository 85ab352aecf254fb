/*
 * Keeps weak references to subscriptions in one list sorted by priority, so a subscription ends
 * when its object releases the entry, and the next new one clears away what is left.
 */
#include "engine/services/signals.h"

#include <algorithm>
#include <vector>

#include "engine/base/lasting.h"

namespace engine {

struct Subscription::Entry {
    std::string signal;
    std::function<void()> call;
    int priority;
};

namespace {

using Entries = std::vector<std::weak_ptr<const Subscription::Entry>>;  // in calling order

}  // namespace

Subscription::Subscription(std::string signal, std::function<void()> call, int priority)
    : m_entry(std::make_shared<Entry>(Entry{std::move(signal), std::move(call), priority})) {
    Entries& entries = Lasting<Entries>();
    const auto hasEnded = [](const auto& entry) { return entry.expired(); };
    entries.erase(std::remove_if(entries.begin(), entries.end(), hasEnded), entries.end());
    // No entry is null here, since the expired ones were just erased.
    const auto isLater = [priority](const auto& entry) { return entry.lock()->priority > priority; };
    entries.insert(std::find_if(entries.begin(), entries.end(), isLater), m_entry);
}

void RaiseSignal(std::string_view signal) {
    // Walks a copy, because a call may change the list. The locked entry keeps a call alive that
    // ends its own subscription.
    for (const auto& subscribed : Entries(Lasting<Entries>())) {
        const auto entry = subscribed.lock();
        if (entry && entry->signal == signal && entry->call) entry->call();
    }
}

}  // namespace engine
