#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>

// Named signals, on the engine's thread. They need no other service, so they work before and after the game's client.
namespace engine {

// The GL context is new. Textures and materials come back by themselves.
constexpr char kComeToForeground[] = "event_come_to_foreground";

// Hears a signal for as long as it lives: keep it as a member of whatever the call uses.
class Subscription {
public:
    struct Entry;

    Subscription() = default;
    Subscription(std::string signal, std::function<void()> call, int priority = 0);
    Subscription(Subscription&&) = default;
    Subscription& operator=(Subscription&&) = default;

private:
    std::shared_ptr<const Entry> m_entry;
};

// Calls by ascending priority, equals in the order of subscribing. A call may end or begin any subscription; a new
// one hears the signal from the next time on.
void RaiseSignal(std::string_view signal);

}  // namespace engine
