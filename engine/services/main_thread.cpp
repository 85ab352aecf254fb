#include "engine/services/main_thread.h"

#include "engine/base/inbox.h"
#include "engine/base/lasting.h"

namespace engine {
namespace {

using Queue = Inbox<std::function<void()>>;

}  // namespace

void PostToMainThread(std::function<void()> call) {
    if (call) Lasting<Queue>().Post(std::move(call));
}

void RunMainThreadQueue() {
    for (const auto& call : Lasting<Queue>().TakeAll()) call();
}

void ClearMainThreadQueue() {
    // The destructor of a dropped call may post again.
    while (!Lasting<Queue>().TakeAll().empty()) continue;
}

}  // namespace engine
