#pragma once

#include <functional>
#include <utility>

namespace engine {

// Calls a callback that may be empty, and may replace or end itself while it runs: so it is a copy that is called.
template <class Signature, class... Arguments>
void CallCopy(std::function<Signature> callback, Arguments&&... arguments) {
    if (callback) callback(std::forward<Arguments>(arguments)...);
}

}  // namespace engine
