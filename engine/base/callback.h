#pragma once

#include <functional>
#include <utility>

namespace engine {

// Calls a callback that may be empty. The callback may replace or clear itself while it runs, so a copy is called.
template <class Signature, class... Arguments>
void CallCopy(std::function<Signature> callback, Arguments&&... arguments) {
    if (callback) callback(std::forward<Arguments>(arguments)...);
}

}  // namespace engine
