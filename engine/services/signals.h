#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>

// Named signals, on the engine's thread. They need no other service, so they also work before the game's client starts
// and after it ends.
namespace engine {

// Raised when the GL context is new. Textures and materials are restored by themselves.
constexpr char kComeToForeground[] = "event_come_to_foreground";

// Hears a signal while this object exists. Keep it as a member of the object that the call uses.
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

// Calls are made by ascending priority, and equals in the order of subscribing. A call may add or end any subscription.
// A new one hears the signal from the next time on.
void RaiseSignal(std::string_view signal);

}  // namespace engine
